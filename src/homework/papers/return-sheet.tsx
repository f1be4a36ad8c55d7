import { useRef } from 'react';
import { jourParis } from '../../core/time/paris';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Champ } from '../../ui/field';
import { MotifFacultatif } from '../../ui/optional-reason';
import { TuileFichier } from '../../ui/stored-files';
import { useBrouillon } from '../../ui/use-brouillon';
import { useDonnees } from '../../ui/use-donnees';
import { examenNomme, type ExamenChoisi, QuelExamen, useExamenNomme } from '../exams/which-exam';
import { FeuilleDePages } from '../pages/pages-sheet';
import { type ExamToSend, fetchExamsToName, sendCorrectedExam } from './corrected-exams-service';
import { EXAMS_TO_SEND_TEXTS } from './exams-to-send-texts';
import { markedBy, type PaperStudent } from './paper-students';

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
  /** With who gives its mark, once it is known which exam it answers. */
  envoye: (cible: ExamSendTarget) => void;
  fermer: () => void;
}

const RETOUR = 'corrigé ';
/** The name of that form. */
export const retourDe = ({ submissionId, studentId }: Pick<ExamSendTarget, 'submissionId' | 'studentId'>) =>
  RETOUR + (submissionId ?? studentId);
export const estRetour = (nom: string) => nom.startsWith(RETOUR);

/** Photographs a corrected paper and sends it. */
export function CorrectedExamCapture({ cible, teacher, retour, envoye, fermer }: Props) {
  const { studentId, studentName, submissionId, returnedAt, studentPhotoUrls } = cible;
  const t = textPicker(EXAMS_TO_SEND_TEXTS, useLangueAppli());
  const matiere = useSubjectLabel();
  /** Papers that another device has sent back meanwhile: told of them, the teacher may send this one all the same. */
  const connues = useRef<string[]>([]);
  const nom = retourDe(cible);
  // Kept like the pages: the phone may end the app behind its own camera.
  const [{ sujet, jour, note, examen }, ecrire] = useBrouillon(nom, () => ({
    /** Null: as it is stored, in French, whatever is shown. */
    sujet: null as string | null,
    jour: cible.examDate,
    note: '',
    examen: null as ExamenChoisi,
  }));
  /** Pages that were handed in name their exam themselves. */
  const examens = useDonnees(
    async () => (submissionId ? [] : fetchExamsToName(studentId, teacher.id)),
    [studentId, submissionId, teacher.id],
    ['book_homeworks', 'corrected_exams'],
  );
  const { nomme, manque } = useExamenNomme(examens, examen);
  const subject = nomme?.subject ?? cible.subject;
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
      manque={manque}
      remettre={async (photoUrls, essai) => {
        const remise = await sendCorrectedExam({
          ...essai,
          studentId,
          teacher,
          photoUrls,
          homeworkId: nomme?.id ?? cible.homeworkId,
          submissionId,
          subject: sujet === null ? subject : sujet.trim() || null,
          title: nomme?.title ?? cible.title,
          examDate: jour,
          teacherNote: note.trim() || null,
          returnedAt,
          studentPhotoUrls,
          known: connues.current,
        });
        if ('now' in remise) connues.current = remise.now;
        return remise;
      }}
      remis={() => envoye({ ...cible, markedBy: markedBy(cible, nomme, teacher.id) })}
      fermer={fermer}
    >
      <QuelExamen
        examens={examens}
        choisi={examen}
        choisir={(choisi) => {
          const prevu = examenNomme(choisi, [])?.courseAt;
          ecrire({ examen: choisi, jour: prevu ? jourParis(new Date(prevu)) : cible.examDate });
        }}
      />
      <div className="flex flex-wrap gap-3">
        <Champ
          libelle={t.subject}
          value={sujet ?? matiere(subject)}
          onChange={(e) => ecrire({ sujet: e.target.value })}
          className="flex-1 basis-36"
        />
        <Champ
          type="date"
          libelle={t.examDate}
          value={jour}
          onChange={(e) => ecrire({ jour: e.target.value })}
          className="flex-1 basis-36"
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
