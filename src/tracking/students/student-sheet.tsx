/*
 * Picks what to show of one student: the marks in a dialog of their own, the lesson history or the
 * level panel in a shared frame titled with the name.
 */
import { StudentLevelPanel } from '../../programme/panel/student-level-panel';
import { Dialogue } from '../../ui/dialog';
import { StudentTrackingHistory } from '../history/student-tracking-history';
import { StudentEvaluationsDialog } from './student-evaluations-dialog';
import type { VoletEleve } from './student-row';

interface Props {
  eleve: { id: string; nom: string };
  quoi: VoletEleve;
  /** Of the marks, the one that opens at once. */
  noteVisee?: string;
  teacherId: string;
  fermer: () => void;
}

/** What a student's row leads to. */
export default function StudentSheet({ eleve: { id, nom }, quoi, noteVisee, teacherId, fermer }: Props) {
  // Returns before the shared frame, as the marks' component takes its own onClose.
  if (quoi === 'notes') {
    const marks = { studentId: id, studentName: nom, teacherId, noteVisee };
    return <StudentEvaluationsDialog {...marks} onClose={fermer} />;
  }
  // With 'notes' gone, whatever is not 'suivi' gets the level panel; a new VoletEleve value would
  // land there too.
  return (
    <Dialogue titre={nom} fermer={fermer}>
      {quoi === 'suivi' ? (
        <StudentTrackingHistory studentId={id} />
      ) : (
        <StudentLevelPanel studentId={id} actorId={teacherId} canGrade />
      )}
    </Dialogue>
  );
}
