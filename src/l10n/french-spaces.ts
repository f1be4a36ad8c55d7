/** No line breaks before the ! ? : ; of French and inside its « », nor between hours or minutes and their number. */
export const boundSpaces = (text: string) => text.replace(/ (?=[!?:;»]|(?:min|мин|h|ч)(?!\p{L}))|(?<=«) /gu, '\u00a0');
