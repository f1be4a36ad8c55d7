import type { Evaluation, EvaluationFields } from '../../programme/grades/evaluations-service';
import {
  type ExamPart,
  LIVRES_MEDINE,
  NIVEAUX_NUVREL,
  PROGRAMMES_PROPOSES_NOTE,
  STUDY_PROGRAMS,
} from '../../programme/levels/study-programs';
import type { TextesEvaluations } from './evaluations-texts';

/** The marks of an exam as the teacher types them. */
export interface BrouillonNote {
  programId: string;
  /** The free name of the programme "other". */
  programLabel: string;
  level: string;
  examDate: string;
  examPart: ExamPart | null;
  written: string;
  oral: string;
  comment: string;
}

export function brouillonNeuf(aujourdhui: string): BrouillonNote {
  return {
    programId: '',
    programLabel: '',
    level: '',
    examDate: aujourdhui,
    examPart: null,
    written: '',
    oral: '',
    comment: '',
  };
}

export function brouillonDe(evaluation: Evaluation): BrouillonNote {
  const { programId, programLabel, level, examDate, examPart, writtenScore, oralScore, comment } = evaluation;
  return {
    programId,
    programLabel: programLabel ?? '',
    level: level ?? '',
    examDate,
    examPart,
    written: String(writtenScore ?? ''),
    oral: String(oralScore ?? ''),
    comment: comment ?? '',
  };
}

/** The programmes to choose from; that of the mark being changed stays one of them. */
export function programmesProposes(actuel = ''): string[] {
  const connus = STUDY_PROGRAMS.map(({ id }) => id).filter(
    (id) => PROGRAMMES_PROPOSES_NOTE.includes(id) || id === actuel,
  );
  return !actuel || connus.includes(actuel) ? connus : [...connus, actuel];
}

const NIVEAUX: Record<string, readonly string[]> = {
  nuvrel: NIVEAUX_NUVREL,
  medina: LIVRES_MEDINE.map((livre) => `medina_livre_${livre}`),
};

/** The levels to choose from, with the one that is stored; null where the level is a free text. */
export function niveauxProposes(programId: string, stocke: string | null): readonly string[] | null {
  const niveaux = partieRequise(programId) ? NIVEAUX[programId]! : null;
  return !niveaux || !stocke || niveaux.includes(stocke) ? niveaux : [...niveaux, stocke];
}

/** Programmes with levels of their own have exams in two halves. */
export function partieRequise(programId: string): boolean {
  return Object.hasOwn(NIVEAUX, programId);
}

const lireNote = (texte: string) => (texte.trim() ? Number(texte) : null);

/** The first thing that is missing or wrong, by its text, with the fields that it speaks of. */
export function probleme(
  note: BrouillonNote,
  aujourdhui: string,
): { texte: keyof TextesEvaluations; champs: (keyof BrouillonNote)[] } | null {
  const { programId, programLabel, examDate, examPart } = note;
  if (!programId) return { texte: 'errProgram', champs: ['programId'] };
  if (programId === 'other' && !programLabel.trim()) return { texte: 'errOther', champs: ['programLabel'] };
  if (!examDate || examDate > aujourdhui) return { texte: 'errDate', champs: ['examDate'] };
  if (partieRequise(programId) && !examPart) return { texte: 'errPart', champs: ['examPart'] };
  const notes = (['written', 'oral'] as const).map((champ) => ({ champ, valeur: lireNote(note[champ]) }));
  if (notes.every(({ valeur }) => valeur === null)) return { texte: 'errScore', champs: ['written', 'oral'] };
  const fausses = notes.filter(({ valeur }) => valeur !== null && !(valeur >= 0 && valeur <= 20));
  return fausses.length > 0 ? { texte: 'errRange', champs: fausses.map(({ champ }) => champ) } : null;
}

export function champsDe(note: BrouillonNote): EvaluationFields {
  return {
    programId: note.programId,
    programLabel: note.programId === 'other' ? note.programLabel.trim() : null,
    level: note.level.trim() || null,
    examDate: note.examDate,
    writtenScore: lireNote(note.written),
    oralScore: lireNote(note.oral),
    comment: note.comment.trim() || null,
    examPart: note.examPart,
  };
}
