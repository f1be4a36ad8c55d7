import { useRef } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Champ } from '../../ui/field';
import { MotifFacultatif } from '../../ui/optional-reason';
import { TuileFichier } from '../../ui/stored-files';
import { useBrouillon } from '../../ui/use-brouillon';
import { FeuilleDePages } from '../pages/pages-sheet';
import { type ExamToSend, sendCorrectedExam } from './corrected-exams-service';
import { EXAMS_TO_SEND_TEXTS } from './exams-to-send-texts';
import type { PaperStudent } from './paper-students';

/** Whose paper goes back, and to which exam; one held in class has no hand-in. */
export type ExamSendTarget = Pick<
  ExamToSend,
  'studentId' | 'studentName' | 'subject' | 'examDate' | 'returnedAt' | 'score' | 'studentPhotoUrls'
> &
  Record<'title' | 'homeworkId' | 'submissionId', string | null> &
  Partial<Pick<PaperStudent, 'markedBy'>>;

interface Props {
  cible: ExamSendTarget;
  teacher: { id: string; name: string };
  /** To the choice of the student. */
  retour?: () => void;
  envoye: () => void;
  fermer: () => void;
}

const RETOUR = 'corrigé ';
/** The name of that form. */
export const retourDe = ({ submissionId, studentId }: Pick<ExamSendTarget, 'submissionId' | 'studentId'>) =>
  RETOUR + (submissionId ?? studentId);
export const estRetour = (nom: string) => nom.startsWith(RETOUR);

/** Photographs a corrected paper and sends it. */
export function CorrectedExamCapture({ cible, teacher, retour, envoye, fermer }: Props) {
  const { studentId, studentName, title, homeworkId, submissionId, returnedAt, studentPhotoUrls } = cible;
  const t = textPicker(EXAMS_TO_SEND_TEXTS, useLangueAppli());
  const matiere = useSubjectLabel();
  /** Papers that another device has sent back meanwhile: told of them, the teacher may send this one all the same. */
  const connues = useRef<string[]>([]);
  const nom = retourDe(cible);
  // Kept like the pages: the phone may end the app behind its own camera.
  const [{ sujet, jour, note }, ecrire] = useBrouillon(nom, () => ({
    /** Null: as it is stored, in French, whatever is shown. */
    sujet: null as string | null,
    jour: cible.examDate,
    note: '',
  }));
  return (
    <FeuilleDePages
      nom={nom}
      titre={studentName}
      sousTitre={t.pages}
      retour={retour}
      textePhoto={t.takePhoto}
      texteFichiers={t.fromGallery}
      texteEnvoyer={t.send}
      sansPage={t.noPhoto}
      aide={t.checkBefore}
      remettre={async (photoUrls, essai) => {
        const remise = await sendCorrectedExam({
          ...essai,
          studentId,
          teacher,
          photoUrls,
          homeworkId,
          submissionId,
          subject: sujet === null ? cible.subject : sujet.trim() || null,
          title,
          examDate: jour,
          teacherNote: note.trim() || null,
          returnedAt,
          studentPhotoUrls,
          known: connues.current,
        });
        if ('now' in remise) connues.current = remise.now;
        return remise;
      }}
      remis={envoye}
      fermer={fermer}
    >
      <div className="flex flex-wrap gap-3">
        <Champ
          libelle={t.subject}
          value={sujet ?? matiere(cible.subject)}
          onChange={(e) => ecrire({ sujet: e.target.value })}
          className="flex-1 basis-32"
        />
        <Champ
          type="date"
          libelle={t.examDate}
          value={jour}
          onChange={(e) => ecrire({ jour: e.target.value })}
          className="flex-1 basis-32"
        />
      </div>
      <div>
        <MotifFacultatif
          libelle={t.note}
          placeholder={t.notePlaceholder}
          value={note}
          onChange={(e) => ecrire({ note: e.target.value })}
        />
      </div>
      {studentPhotoUrls.length > 0 && (
        <div className="flex flex-col gap-1.5">
          <h3 className="text-sm font-semibold">{t.studentCopy}</h3>
          <ul className="flex flex-wrap gap-2">
            {studentPhotoUrls.map((adresse, i) => (
              <li key={adresse} className="w-16">
                <TuileFichier adresse={adresse} rang={i + 1} />
              </li>
            ))}
          </ul>
        </div>
      )}
    </FeuilleDePages>
  );
}
