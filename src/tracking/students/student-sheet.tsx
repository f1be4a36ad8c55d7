import { nomDe } from '../../core/people/full-name';
import type { TeacherStudent } from '../../core/sessions/sessions-service';
import { useLang } from '../../l10n/site/lang-provider';
import { StudentLevelPanel } from '../../programme/panel/student-level-panel';
import { Dialogue } from '../../ui/dialog';
import { StudentTrackingHistory } from '../history/student-tracking-history';
import { StudentEvaluationsDialog } from './student-evaluations-dialog';
import { type VoletEleve } from './student-row';

interface Props {
  eleve: TeacherStudent;
  quoi: VoletEleve;
  teacherId: string;
  fermer: () => void;
}

/** What a student's row leads to. */
export default function StudentSheet({ eleve, quoi, teacherId, fermer }: Props) {
  const { lang } = useLang();
  const nom = nomDe(eleve);
  if (quoi === 'notes') {
    return <StudentEvaluationsDialog studentId={eleve.id} studentName={nom} teacherId={teacherId} onClose={fermer} />;
  }
  return (
    <Dialogue titre={nom} fermer={fermer}>
      {quoi === 'suivi' ? (
        <StudentTrackingHistory studentId={eleve.id} lang={lang} />
      ) : (
        <StudentLevelPanel studentId={eleve.id} actorId={teacherId} canGrade lang={lang} />
      )}
    </Dialogue>
  );
}
