/**
 * A table from dotted key to text, imported when Spanish is loaded.
 */
export const es: Record<string, string> = {};
