/**
 * A table from dotted key to text, imported when French is loaded.
 */
export const fr: Record<string, string> = {};
