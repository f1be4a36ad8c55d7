import { translate, type LangueTraduite, type Rule, type Treatments } from './forms';
import { traduireLibelle } from './phrases';
import {
  coursOuMatiere,
  dateEntreParentheses,
  MOTS_DES_NOTICES,
  traduireMotsDate,
  traduireNonPrecise,
  traduirePhrasesResponsable,
} from './vocabulary';

const LIGNE_HORAIRE: Rule = [
  '{heure:word} — {lecon}⟨ avec {nom}⟩',
  '{heure} — {lecon}⟨ with {nom}⟩',
  '{heure} — {lecon}⟨ مع {nom}⟩',
  '{heure} — {lecon}⟨ с {nom}⟩',
  '{heure} — {lecon}⟨ con {nom}⟩',
];
export const LECON = coursOuMatiere(['cours', 'Lesson', 'درس', 'Урок', 'Clase']);

/** One lesson of a day: "14h00 — Coran avec Ahmad". */
function traduireLigneHoraire(ligne: string, lang: LangueTraduite): string {
  return translate([LIGNE_HORAIRE], ligne, lang, { heure: traduireMotsDate, lecon: LECON }) ?? ligne;
}

/** The lessons of a day: "14h00 — Coran · 16h30 — cours (heure de Paris)". */
export function traduireHoraires(corps: string, lang: LangueTraduite): string | null {
  const [, lignes, zone] = /^(\d{1,2}[:h.]\d{2}\S* — .+) \((heure de Paris|heure locale)\)$/.exec(corps) ?? [];
  if (!lignes || !zone) return null;
  // A label may hold a " · " of its own: a new lesson begins only where a time follows.
  const traduites = lignes.split(/ · (?=\d{1,2}[:h.]\d{2}\S* — )/).map((ligne) => traduireLigneHoraire(ligne, lang));
  return `${traduites.join(' · ')} ${dateEntreParentheses(zone, lang)}`;
}

const COMPTES: readonly Rule[] = [
  ['{n:number} absence(s)', '{n} [absence|absences]', '{n} غياب', 'пропусков: {n}', '{n} [ausencia|ausencias]'],
  ['{n:number} reporté(s)', '{n} rescheduled', '{n} مؤجَّل', 'перенесено: {n}', '{n} [aplazada|aplazadas]'],
  ['moyenne {moyenne:word}', 'average {moyenne}', 'المعدل {moyenne}', 'средний балл {moyenne}', 'media {moyenne}'],
];

/** The figures of a week: "1 absence(s) · 0 reporté(s) · moyenne 15.5". */
function traduireFragmentsComptes(comptes: string, lang: LangueTraduite): string {
  return comptes
    .split(' · ')
    .map((compte) => translate(COMPTES, compte, lang) ?? compte)
    .join(' · ');
}

/** What stands for the teacher's remark when none was written: after the mark, or alone where there is no mark. */
export const REMARQUES_NOTE: readonly Rule[] = [
  [
    'Ton travail a été corrigé.',
    'Your work has been marked.',
    'تم تصحيح عملك.',
    'Ваша работа проверена.',
    'Tu trabajo ha sido corregido.',
  ],
];

function traduireRemarqueNote(remarque: string, lang: LangueTraduite): string {
  const texte = remarque.trim();
  return texte && ` ${translate(REMARQUES_NOTE, texte, lang) ?? texte}`;
}

/** How the slots of the bodies are put into the reader's language. */
export const MOTS_DU_CORPS: Treatments = {
  ...MOTS_DES_NOTICES,
  libelle: traduireLibelle,
  comptes: traduireFragmentsComptes,
  remarque: traduireRemarqueNote,
  motif: traduireNonPrecise,
  responsable: traduirePhrasesResponsable,
};
