/*
 * Runs the same two tests on the shell's texts in five languages. The function entrees flattens
 * each table into pairs of dotted path and text, so that nested groups are covered and a failure
 * names its path.
 */
import { describe, expect, it } from 'vitest';
import { ar } from './textes-ar';
import { en } from './textes-en';
import { es } from './textes-es';
import { fr } from './textes-fr';
import { ru } from './textes-ru';

type Entree = string | ((valeur: number) => string) | { [cle: string]: Entree } | null;

function entrees(table: Entree, chemin = ''): [string, string | ((valeur: number) => string)][] {
  if (table === null) return []; // French needs none
  if (typeof table !== 'object') return [[chemin, table]];
  return Object.entries(table).flatMap(([cle, entree]) => entrees(entree, `${chemin}.${cle}`));
}

describe.each(Object.entries({ fr, en, ar, ru, es }))('texts in %s', (_langue, table) => {
  const toutes = entrees(table as unknown as Entree);

  it('show the value that they are given', () => {
    const avecValeur = toutes.filter((entree) => typeof entree[1] === 'function');
    // Keeps the loop below from passing on an empty list.
    expect(avecValeur.length).toBeGreaterThan(10);
    for (const [cle, texte] of avecValeur) {
      for (const valeur of [3, 27]) {
        // The lookarounds refuse a value inside a longer number: 3 is not found in 13 or 30.
        expect((texte as (v: number) => string)(valeur), cle).toMatch(new RegExp(`(?<!\\d)${valeur}(?!\\d)`));
      }
    }
  });

  it('are never blank, apart from the name of an open page', () => {
    expect(toutes.filter(([, texte]) => texte === '').map(([cle]) => cle)).toEqual(['.sections.page']);
  });
});
