import type { PartieExamen } from '../../l10n/exams';
import type { LibraryBook } from '../../programme/library/library-catalogue';
import type { TestsDuNiveau } from '../../programme/panel/fiche-preparation';

/** The papers for a part of a level: first those for a first attempt, then those to sit it again. */
export function sujetsDeLaPartie(tests: TestsDuNiveau, partie: PartieExamen) {
  const { premiere, deuxieme, autres, rattrapage } = tests;
  const premiers = {
    first_half: premiere,
    second_half: deuxieme,
    level_exam: [...premiere, ...deuxieme, ...autres],
  }[partie];
  return { premiers, rattrapages: rattrapage.filter(({ bookPart }) => partie === 'level_exam' || bookPart === partie) };
}

/** The only paper for a first attempt is the one that is meant. */
export function sujetPropose(tests: TestsDuNiveau, partie: PartieExamen): LibraryBook | null {
  const { premiers } = sujetsDeLaPartie(tests, partie);
  return premiers.length === 1 ? premiers[0]! : null;
}
