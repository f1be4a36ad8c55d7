/**
 * A table from dotted key to text, imported when Russian is loaded.
 */
export const ru: Record<string, string> = {};
