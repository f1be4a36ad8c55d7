import { jourParis } from '../../core/time/paris';
import { moyenne } from './grade-scale';
import { type LevelId, partieCloture, partieDExamen, rangNiveau, STUDY_PROGRAMS } from './study-programs';

/** Out of 20: from this mark on, a level's exam is passed. */
export const NOTE_MIN_NIVEAU = 16;

/** Since this day the backend itself says which exams have moved a student on. */
const DEBUT_PASSAGE_AUTOMATIQUE = '2026-07-12';

/** Sorts after every day. */
const SANS_DATE = '9999-12-31';

/** An exam as the backend stores it, with its two marks. */
export interface ParcoursEvaluation {
  program_id: string | null;
  program_label: string | null;
  level: string | null;
  exam_date: string | null;
  written: number | null;
  oral: number | null;
  is_level_exam: boolean | null;
  level_validated: boolean | null;
  exam_part: string | null;
  created_at: string | null;
}

type Matiere = 'arabic' | 'quran';

interface Niveau {
  cle: string;
  programme_id: string | null;
  programme: string | null;
  niveau: LevelId;
  rang: number | null;
  matiere: Matiere | null;
  premiereDate: string | null;
  marques: { date: string; note: number | null; examenDeNiveau: boolean }[];
}

export interface NiveauAcquis extends Pick<Niveau, 'programme_id' | 'programme' | 'niveau' | 'rang' | 'matiere'> {
  /** The mark that passed the level, and its day. */
  note: number;
  date: string;
}

/** The Paris day of a date or time; null when there is none. */
export function dateParis(valeur: string | null | undefined): string | null {
  if (!valeur) return null;
  if (/^\d{4}-\d{2}-\d{2}$/.test(valeur)) return valeur;
  return jourParis(new Date(valeur)) || valeur.slice(0, 10);
}

const MOTS_CORAN = /قرآن|قران|coran|quran|تجويد|tajwid|tajweed|tuhfa|jazar/i;

function matiereEvaluation({ program_id, program_label }: ParcoursEvaluation): Matiere | null {
  const connu = STUDY_PROGRAMS.find(({ id }) => id === program_id);
  if (connu?.matiere) return connu.matiere;
  return MOTS_CORAN.test(`${program_label ?? ''} ${connu ? '' : (program_id ?? '')}`) ? 'quran' : null;
}

/** Free programmes are told apart by their names. */
function cleProgramme({ program_id, program_label }: ParcoursEvaluation): string {
  return program_id && program_id !== 'other' ? program_id : `${program_id ?? ''}|${(program_label ?? '').trim()}`;
}

const auCentieme = (note: number) => Math.round((note + Number.EPSILON) * 100) / 100;

function estExamenDeNiveau(evaluation: ParcoursEvaluation): boolean {
  const { is_level_exam, exam_part, level_validated, created_at } = evaluation;
  const valide = level_validated === true && (!created_at || created_at.slice(0, 10) >= DEBUT_PASSAGE_AUTOMATIQUE);
  return is_level_exam === true || valide || partieCloture(partieDExamen(exam_part));
}

/** The exams of each level, in the order in which the levels are followed. */
function niveauxSuivis(evaluations: readonly ParcoursEvaluation[]): Niveau[] {
  const niveaux = new Map<string, Niveau>();
  for (const evaluation of [...evaluations].sort((a, b) => comparer(a.exam_date ?? '', b.exam_date ?? ''))) {
    const niveau = (evaluation.level ?? '').trim();
    if (!niveau) continue;
    const cle = cleProgramme(evaluation);
    const place = JSON.stringify([cle, niveau]);
    const suivi = niveaux.get(place) ?? {
      cle,
      programme_id: evaluation.program_id || null,
      programme: evaluation.program_label || null,
      niveau,
      rang: rangNiveau(niveau),
      matiere: matiereEvaluation(evaluation),
      premiereDate: null,
      marques: [],
    };
    const date = dateParis(evaluation.exam_date) ?? '';
    if (!suivi.premiereDate || date < suivi.premiereDate) suivi.premiereDate = date;
    suivi.marques.push({
      date,
      note: moyenne([evaluation.written, evaluation.oral]),
      examenDeNiveau: estExamenDeNiveau(evaluation),
    });
    niveaux.set(place, suivi);
  }
  return ordonner([...niveaux.values()]);
}

const comparer = (a: string, b: string) => (a < b ? -1 : Number(a > b));

function ordonner(niveaux: Niveau[]): Niveau[] {
  const debuts = new Map<string, string>();
  for (const { cle, premiereDate } of niveaux) {
    const date = premiereDate || SANS_DATE;
    if (date < (debuts.get(cle) ?? '~')) debuts.set(cle, date);
  }
  return niveaux.sort((a, b) => {
    if (a.cle !== b.cle) return comparer(debuts.get(a.cle)!, debuts.get(b.cle)!) || comparer(a.cle, b.cle);
    if (a.rang !== null && b.rang !== null && a.rang !== b.rang) return a.rang - b.rang;
    return comparer(a.premiereDate || SANS_DATE, b.premiereDate || SANS_DATE);
  });
}

/** The levels that a student has passed: each since the day of its best exam, of equal ones the latest. */
export function niveauxAcquisDepuisEvaluations(evaluations: readonly ParcoursEvaluation[]): NiveauAcquis[] {
  return niveauxSuivis(evaluations).flatMap(({ programme_id, programme, niveau, rang, matiere, marques }) => {
    const [acquise] = marques
      .flatMap(({ date, note, examenDeNiveau }) =>
        examenDeNiveau && note !== null && note >= NOTE_MIN_NIVEAU ? [{ date, note }] : [],
      )
      .sort((a, b) => b.note - a.note || comparer(b.date, a.date));
    if (!acquise) return [];
    return { programme_id, programme, niveau, rang, matiere, note: auCentieme(acquise.note), date: acquise.date };
  });
}
