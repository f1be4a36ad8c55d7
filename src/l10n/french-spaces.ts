/** French sets ! ? : ; and « » off by a space, at which no line may break. */
export const boundSpaces = (text: string) => text.replace(/ (?=[!?:;»])|(?<=«) /g, '\u00a0');
