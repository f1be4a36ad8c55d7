import { distincts } from '../../core/client/read-rows';
import { matchesSearch } from '../../core/text/search-match';
import { jourCivil } from '../../core/time/paris';
import { isCorrected } from '../records/answers';
import type { HomeworkKind, HomeworkSubmission } from '../records/homework';

/** A student's hand-in, as its teacher finds it. */
export interface ReceivedHomework extends Omit<HomeworkSubmission, 'id'> {
  submissionId: string;
  homeworkId: string;
  homeworkTitle: string;
  kind: HomeworkKind;
  subject: string | null;
  pageFrom: number | null;
  pageTo: number | null;
  courseAt: string | null;
  studentId: string;
  studentName: string;
  /** Null again once more pages have come. */
  readAt: string | null;
  /** Its mark among the student's marks, as far as that was read. */
  evaluationId: string | null;
}

export interface Filtres {
  genre: HomeworkKind | null;
  etat: 'pending' | 'done' | null;
  recherche: string;
  /** Days, both included; empty for none. */
  du: string;
  au: string;
}

export const SANS_FILTRE: Filtres = { genre: null, etat: null, recherche: '', du: '', au: '' };

/** The works that pass all filters; a hand-in's day is the one that is shown, that of `zone`. */
export function filtrer(travaux: readonly ReceivedHomework[], filtres: Filtres, zone: string): ReceivedHomework[] {
  const { genre, etat, recherche, du, au } = filtres;
  return travaux.filter((travail) => {
    const jour = du || au ? jourCivil(new Date(travail.submittedAt), zone) : '';
    return (
      (!genre || travail.kind === genre) &&
      (!etat || isCorrected(travail, travail.kind) === (etat === 'done')) &&
      (!du || jour >= du) &&
      (!au || jour <= au) &&
      matchesSearch(recherche, [travail.studentName])
    );
  });
}

export interface StudentHomeworkGroup {
  studentId: string;
  studentName: string;
  subjects: string[];
  /** Of the latest hand-in. */
  lastDate: string;
  /** How many are still to be corrected. */
  pendingCount: number;
  /** The latest first. */
  items: ReceivedHomework[];
}

/** Works that come the latest first, student by student: who handed in last is first, too. */
export function parEleve(travaux: readonly ReceivedHomework[]): StudentHomeworkGroup[] {
  return distincts(travaux.map(({ studentId }) => studentId)).map((studentId) => {
    const items = travaux.filter((travail) => travail.studentId === studentId);
    return {
      studentId,
      studentName: items[0]!.studentName,
      subjects: distincts(items.map(({ subject }) => subject)),
      lastDate: items[0]!.submittedAt,
      pendingCount: items.filter((travail) => !isCorrected(travail, travail.kind)).length,
      items,
    };
  });
}
