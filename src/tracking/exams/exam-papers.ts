import type { PartieExamen } from '../../l10n/exams';
import type { LibraryBook } from '../../programme/library/library-catalogue';
import type { TestsDuNiveau } from '../../programme/panel/fiche-preparation';

/** Its half of the level, where the paper doesn't name one: one without a kind stands among those of the level's end. */
const parSonGenre = (genre: LibraryBook['testType'], { testType }: LibraryBook) =>
  (testType ?? 'final_level') === genre;

/** The papers for a part of a level: first those for a first attempt, then those to sit it again. */
export function sujetsDeLaPartie(tests: TestsDuNiveau, partie: PartieExamen) {
  const { premiere, deuxieme, autres, rattrapage } = tests;
  const premiers = {
    first_half: [...premiere, ...autres.filter((sujet) => parSonGenre('mid_level', sujet))],
    second_half: [...deuxieme, ...autres.filter((sujet) => parSonGenre('final_level', sujet))],
    level_exam: [...premiere, ...deuxieme, ...autres],
  }[partie];
  // A paper to sit it again that names no half serves for either.
  const sert = ({ bookPart }: LibraryBook) => !bookPart || partie === 'level_exam' || bookPart === partie;
  return { premiers, rattrapages: rattrapage.filter(sert) };
}

/** The only paper for a first attempt is the one that is meant. */
export function sujetPropose(tests: TestsDuNiveau, partie: PartieExamen): LibraryBook | null {
  const { premiers } = sujetsDeLaPartie(tests, partie);
  return premiers.length === 1 ? premiers[0]! : null;
}
