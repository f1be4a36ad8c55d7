/** A corrected paper that is to go back. */
export interface NewCorrectedExam {
  /** One for all tries of one form. */
  id: string;
  studentId: string;
  teacher: { id: string; name: string };
  /** The stored addresses of its pages, in their order. */
  photoUrls: string[];
  /** The exam that it answers, where one was set. */
  homeworkId: string | null;
  /** Without it, the paper was written in class. */
  submissionId: string | null;
  subject: string | null;
  title: string | null;
  /** A day; today when it is empty. */
  examDate: string;
  teacherNote: string | null;
  /** When it was first tried: one instant for all tries of one form. */
  at: string;
  /** What the teacher has seen of the hand-in: its pages, and when an earlier paper went back. */
  studentPhotoUrls?: readonly string[];
  returnedAt?: string | null;
  /** Papers that have gone back since, and of which the teacher was told. */
  known?: readonly string[];
}

/** All papers of one form have its id, but for the last part. */
const DERNIERE_PARTIE = 12;
const sansDerniere = (id: string) => id.slice(0, -DERNIERE_PARTIE);
export const idSuivant = (id: string) => {
  const rang = (Number.parseInt(id.slice(-DERNIERE_PARTIE), 16) + 1) % 16 ** DERNIERE_PARTIE;
  return sansDerniere(id) + rang.toString(16).padStart(DERNIERE_PARTIE, '0');
};
export const deCeFormulaire = (copy: { id: string }, id: string) => sansDerniere(copy.id) === sansDerniere(id);
