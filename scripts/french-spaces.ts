import type { Plugin } from 'vite';

const TABLES_OF_TEXTS = /\/src\/(?!l10n\/notices\/).*(texts|textes-\w+|dictionary-\w+)\.ts$/;

/** French sets ! ? : ; and « » off by a space, at which no line may break: the tables are written with a plain one. */
const boundSpaces = (text: string) => text.replace(/ (?=[!?:;»])|(?<=«) /g, '\u00a0');

/** Puts these spaces into the texts as the app reads them; each takes the place of one, so that no line moves. */
export function frenchSpaces(): Plugin {
  return {
    name: 'french-spaces',
    transform(code, id) {
      if (!TABLES_OF_TEXTS.test(id)) return null;
      let bound = code;
      JSON.stringify(this.parse(code), (_, node) => {
        if (node?.type === 'TemplateElement' || (node?.type === 'Literal' && typeof node.value === 'string')) {
          bound = bound.slice(0, node.start) + boundSpaces(code.slice(node.start, node.end)) + bound.slice(node.end);
          return null;
        }
        return typeof node === 'bigint' ? null : node;
      });
      return { code: bound, map: null };
    },
  };
}
