/*
 * Tests the translation tables as a whole instead of sentence by sentence. From each rule's French
 * form it generates sample texts, then checks that the rule is the first to match them and that
 * its translations leave no slot open. The second part feeds long repetitive texts, many derived
 * from the same forms, to the translating functions and limits their time. A rule added to one of
 * these tables is therefore covered by both parts without a new test.
 */
import { describe, expect, it } from 'vitest';
import { FRAGMENTS_HORAIRE, traduireCorpsNotification } from './bodies';
import { MOTIFS_CORPS } from './body-rules';
import { translate, type Rule } from './forms';
import { REGLES_CORPS_BUREAU, REGLES_TITRE_BUREAU, translateOfficeMessage } from './office-messages';
import { traduireConsigne, traduireLibelle } from './phrases';
import { MOTIFS_TITRES, traduireTitreNotification } from './titles';

const TABLES = {
  MOTIFS_TITRES,
  MOTIFS_CORPS,
  FRAGMENTS_HORAIRE,
  REGLES_TITRE_BUREAU,
  REGLES_CORPS_BUREAU,
} satisfies Record<string, readonly Rule[]>;

/** A French text of the form, with every optional part, or with none. */
function exemple(forme: string, entier: boolean): string {
  // A number slot becomes 7, another slot its own name in angle brackets, which can be traced into
  // the translation.
  let texte = forme.replace(/\{(\w+)(?::(\w+))?\}/g, (_, nom: string, genre) =>
    genre === 'number' ? '7' : `<${nom}>`,
  );
  // The pattern matches groups with no group inside, so nested ones are resolved from the inside
  // out. 'non précisé⟨.⟩' gives 'non précisé.' when full and 'non précisé' otherwise; of '⟨a|b⟩'
  // the short form takes b.
  while (texte.includes('⟨')) {
    texte = texte.replace(/⟨([^⟨⟩]*)⟩/g, (_, partie: string) => partie.split('|')[entier ? 0 : 1] ?? '');
  }
  return texte;
}

describe.each(Object.entries(TABLES))('%s', (_nom, regles: readonly Rule[]) => {
  it('each rule finds its own text and fills every slot that it promises', () => {
    for (const regle of regles) {
      for (const entier of [true, false]) {
        const texte = exemple(regle[0]!, entier);
        // Order counts: an earlier, broader rule that also matches the text would be found first
        // and fail the identity check.
        expect(regles.find((autre) => translate([autre], texte, 'en') !== null)).toBe(regle);
        // The columns after the French one are expected in the order en, ar, ru, es.
        regle.slice(1).forEach((_, rang) => {
          const traduit = translate([regle], texte, (['en', 'ar', 'ru', 'es'] as const)[rang]!)!;
          expect(traduit).not.toMatch(/[{}⟨⟩[\]|]|undefined/);
          // A translation may leave out a slot, but may not show one that this French text doesn't
          // contain.
          const tenus = new Set(texte.match(/<\w+>/g));
          for (const mot of traduit.match(/<\w+>/g) ?? []) expect(tenus).toContain(mot);
        });
      }
    }
  });
});

describe('a hostile text of 10,000 characters', () => {
  const LONGUEUR = 10_000;
  // repeat() truncates its fractional count, hence the extra one before cutting: three characters
  // are repeated 3,334 times, to 10,002, then cut to 10,000.
  const repete = (texte: string) => texte.repeat(LONGUEUR / texte.length + 1).slice(0, LONGUEUR);

  /** Texts that nearly are the form: one slot swallows what should follow it, again and again. */
  function presque(forme: string): string[] {
    // Keeps the fixed wording between the slots; each piece in turn is then repeated to fill the
    // middle.
    const fixes = exemple(forme, true).split(/7|<\w+>/);
    return fixes.flatMap((suite, rang) => {
      const debut = fixes.slice(0, rang).join('1');
      const fin = fixes.slice(rang).join('1');
      const milieu = repete(`1${suite || 'a'}`).slice(0, LONGUEUR - debut.length - fin.length);
      // Three endings: broken off, complete, and cut nine characters short, so that a match can
      // fail very late, where backtracking costs most.
      return [`${debut}${milieu}`, `${debut}${milieu}${fin}`, `${debut}${milieu}${fin} `.replace(/.{9}$/, '')];
    });
  }

  const formes = Object.values(TABLES).flatMap((regles) => regles.map(([forme]) => forme!));
  const textes = [
    ...['a', ' ', '\n', '7', 'a ', '7 ', '. (', ' · ', ' — ', '« ', 'a\n', '14h00 — a · ', '7 absence(s) · '].map(
      repete,
    ),
    ...['1er mars à ', 'lundi ', 'Niveau ', 'Niveau 1 Page 1 ', 'Examen du niveau '].map(repete),
    `${repete('14h00 — a · ').slice(0, -24)}14h00 — a (heure de Paris)`,
    formes
      .map((forme) => exemple(forme, true))
      .join(' ')
      .slice(0, LONGUEUR),
    ...formes.flatMap(presque),
  ];

  it.each<[string, (texte: string) => unknown]>([
    ['as a title', (texte) => traduireTitreNotification(texte, 'ar')],
    ['as a body', (texte) => traduireCorpsNotification(texte, 'ar', null)],
    ['as homework', (texte) => traduireCorpsNotification(texte, 'es', 'Nouveau devoir')],
    ['as a test', (texte) => traduireCorpsNotification(texte, 'es', '📝 Nouveau test à faire')],
    ['as a label', (texte) => traduireLibelle(texte, 'es')],
    ['as an instruction', (texte) => traduireConsigne(`Préparez « ${texte}`, 'es')],
    ['as an office message', (texte) => translateOfficeMessage({ title: texte, body: texte }, 'fr', 'ru')],
  ])('takes a few milliseconds %s', (_ou, traduire) => {
    // One run under 10 ms clears a text; it counts as slow only if all 30 runs take longer.
    const lents = textes.filter((texte) => {
      // The best of many runs: the machine may be busy with something else.
      for (let essai = 0; essai < 30; essai++) {
        const debut = performance.now();
        traduire(texte);
        if (performance.now() - debut < 10) return false;
      }
      return true;
    });
    // Comparing with an empty list makes a failure name the slow texts, shortened to 80
    // characters.
    expect(lents.map((texte) => texte.slice(0, 80))).toEqual([]);
  });
});
