/**
 * A table from dotted key to text, imported when Arabic is loaded.
 */
export const ar: Record<string, string> = {};
