import { useBrouillon } from '../../ui/use-brouillon';

interface ExamensPrevus {
  /** The students who don't get one. */
  sans: readonly string[];
  /** Each planned for one student, see `examenDe`: it isn't planned again. */
  prevus: readonly string[];
}

/** What was planned while a lesson was being written about: it stays so until the lesson is confirmed. */
export const useExamensPrevus = (courseId: string) =>
  useBrouillon(`examens:${courseId}`, (): ExamensPrevus => ({ sans: [], prevus: [] }));
