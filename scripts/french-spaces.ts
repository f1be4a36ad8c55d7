import type { Plugin } from 'vite';
import { boundSpaces } from '../src/l10n/french-spaces.ts';

const TABLES_OF_TEXTS = /\/src\/(?!l10n\/notices\/).*(texts|textes-\w+|dictionary-\w+)\.ts$/;

/**
 * The tables are written with plain spaces: this binds them in the texts as the app reads them. Each takes the place of
 * one, so that no line moves.
 */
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
