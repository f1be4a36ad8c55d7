/*
 * Lets a teacher handle one hand-in in two stages, chosen by `receptionStatus`. Until it is set,
 * the footer asks whether the files arrived; afterwards the form shows remark, mark and corrected
 * file, saved through `useReview`. A separate tool, drawn beside the form, sends back annotated
 * pages. All these ways of answering share one `envoi` for progress and messages, and report
 * success through `changer`. When something changed in the meantime, the work is reloaded and the
 * teacher is told.
 */
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { withFocus } from '../../core/notifications/focus-links';
import { nomDe } from '../../core/people/full-name';
import { trueNow } from '../../core/time/true-time';
import { formatRemise } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal, boutonSecond, boutonSecondPetit } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { LienAppli } from '../../ui/links';
import { Message } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { fetchCorrections } from '../correction/corrections-service';
import type { CorrectionSendPayload } from '../correction/document-correction';
import { DossierCorrection } from '../correction/dossier-correction';
import { sendCorrection } from '../correction/send-correction';
import { repondueLe } from '../records/answers';
import { fetchStudentCorrectedExams } from '../records/corrected-exams';
import type { Reception } from '../records/homework';
import { titreLisible } from '../records/titles';
import { confirmHomeworkReception, fetchMarkToSave } from './homework-review-service';
import type { ReceivedHomework } from './received-homework';
import { TravailRecu } from './received-work';
import { ReviewFields } from './review-fields';
import { REVIEW_TEXTS } from './review-texts';
import { useReview } from './use-review';

/**
 * `changer` receives the whole updated work after a success, so the screen follows without a new
 * read. `recharger` is for conflicts, when the copy held here is out of date.
 */
interface Props {
  travail: ReceivedHomework;
  teacher: AuthUser;
  /** What the teacher has said of it, for the list. */
  changer: (travail: ReceivedHomework) => void;
  recharger: () => void;
  fermer: () => void;
}

/** One work: first whether its files have arrived, then what the teacher says of it. */
export function ReviewDialog({ travail, teacher, changer, recharger, fermer }: Props) {
  const { submissionId, studentId, studentName, kind, subject, receptionStatus, attachmentUrls } = travail;
  const langue = useLangueAppli();
  const t = textPicker(REVIEW_TEXTS, langue);
  const matiere = useSubjectLabel();
  const envoi = useEnvoi();
  /** The answer that was tapped. */
  const [tapee, setTapee] = useState<Reception | null>(null);
  const [outil, setOutil] = useState(false);
  /** When the answer was given that stood there as the tool was opened. */
  const [vueDu, setVueDu] = useState<string | null>(null);
  // Given the same `envoi` as the reception buttons, so saving the form and confirming reception
  // share one busy state and one message.
  const review = useReview({ travail, teacherId: teacher.id, changer, recharger, envoi });

  const examen = kind === 'examen';
  const genre = examen ? 'exam' : 'homework';
  const titre = titreLisible(travail.homeworkTitle, langue);
  // Read again when the hand-in changes or when either table is reported as changed.
  const corrections = useDonnees(
    () => fetchCorrections(genre, submissionId),
    [submissionId],
    ['document_corrections', 'book_homework_submissions'], // the feed tells of an answer by the hand-in alone
  );

  // Papers that went back in class for this homework. One that carries a `submissionId` is left
  // out.
  const papiers = useDonnees(
    async () => {
      // Ordinary homework skips the request and gets an empty list.
      const rendus = examen ? await fetchStudentCorrectedExams(studentId) : [];
      return rendus.filter((papier) => papier.homeworkId === travail.homeworkId && !papier.submissionId);
    },
    [submissionId],
    ['corrected_exams'],
  ).donnees;

  // Asked for exams that have a mark; a mark of 0 counts, since the test is against null.
  // `travail.score` is among the dependencies, so a newly saved mark triggers the question again.
  // The id that comes back makes the dialog show `Passage`.
  const aEnregistrer = useDonnees(
    async () => (examen && travail.score !== null ? fetchMarkToSave(travail, teacher.id) : null),
    [submissionId, travail.score],
    ['student_evaluations'],
  ).donnees;

  // The answer's date is captured at opening and kept while the tool is open. Read at sending time
  // instead, it would include an answer that arrived during the work, and the teacher would
  // overwrite it without being told.
  function ouvrirOutil() {
    review.voir(attachmentUrls);
    setVueDu(repondueLe(travail));
    setOutil(true);
  }

  // The tapped answer is stored before sending, so that the right button shows the busy text.
  // `review.pages` goes along to tell the server which pages this answer is about.
  function confirmer(status: Reception) {
    setTapee(status);
    const reception = { submissionId, studentId, teacherId: teacher.id, status, pages: review.pages };
    return envoi.envoyer(() => confirmHomeworkReception(reception), {
      // An earlier `readAt` is kept; otherwise the corrected clock gives the time, not the
      // device's own.
      reussi: () =>
        changer({ ...travail, receptionStatus: status, readAt: travail.readAt ?? new Date(trueNow()).toISOString() }),
      echec: (echec) => {
        // Failures other than a conflict show their own text and reload nothing. In a conflict,
        // `now` in the reply means the pages changed; without it, the reception had been answered
        // differently.
        if (echec.code !== 'changed') return echec.error;
        recharger();
        return 'now' in echec ? `${t.pagesEntreTemps} ${t.rienEnregistre}` : t.receptionEntreTemps;
      },
      entreTemps: review.voir,
    });
  }

  // Sends the annotated pages and returns the result to the tool, with an error text added in a
  // conflict.
  async function renvoyer({ note, ...marques }: CorrectionSendPayload) {
    const { homeworkId, homeworkTitle: title } = travail;
    const res = await sendCorrection({
      ...marques,
      note,
      kind: genre,
      sourceId: submissionId,
      studentId,
      teacher: { id: teacher.id, name: nomDe(teacher) },
      title,
      seenAnswerAt: vueDu,
      studentLink: examen ? '/my-exams' : '/my-homework',
      ...(examen && { exam: { homeworkId, subject } }),
    });
    // Tested before `success`, or a conflict would leave through the general failure below without
    // its explanation. Example: opened with no answer, `vueDu` is null; a reply with `now` at
    // 10:05 stores 10:05, and the next attempt sends that as the answer seen.
    if ('now' in res) {
      setVueDu(res.now); // told of it, the teacher may send all the same
      recharger();
      return { ...res, error: `${t.corrigeEntreTemps} ${t.rienEnregistre}` };
    }
    if (!res.success) return res;
    const { correctedAt, correctedUrl, note: dite } = res.correction;
    // Mirrors the stored correction in the list. An empty note keeps the earlier remark, because
    // `||` passes over an empty string, while the corrected file is replaced.
    changer({
      ...travail,
      reviewedAt: correctedAt,
      readAt: travail.readAt ?? correctedAt,
      reviewerAttachmentUrl: correctedUrl,
      reviewerNote: dite || travail.reviewerNote,
    });
    // The form's state is told too, since the tool has just changed the remark and the answer's
    // date behind it.
    review.renvoye(correctedAt, dite);
    // Put in front to keep the latest-first order on which `TravailRecu` relies when it takes the
    // first entry.
    corrections.anticiper([res.correction, ...(corrections.donnees ?? [])]);
    envoi.dire('emerald', t.correctedReturnedNotify);
    return res;
  }

  // Both buttons are disabled during a send, but just the tapped one shows as busy. With type
  // "button" they do not submit the surrounding form.
  const bouton = (status: Reception, texte: string, className: string) => (
    <BoutonOccupe
      type="button"
      occupe={envoi.occupe && tapee === status}
      disabled={envoi.occupe}
      texte={texte}
      texteOccupe={t.saving}
      onClick={() => confirmer(status)}
      className={className}
    />
  );
  // The form encloses the dialog so that the save button in its footer submits it. The name
  // 'score' in `marques` must match the field's name in `ReviewFields`.
  return (
    <>
      <Formulaire envoyer={review.enregistrer} marques={review.scoreInvalide ? ['score'] : []}>
        <Dialogue
          titre={studentName}
          sousTitre={<Suite parties={[<bdi key="titre">{titre}</bdi>, matiere(subject)]} />}
          fermer={fermer}
          envoi={envoi}
          message={
            receptionStatus ? (
              review.change ||
              (aEnregistrer && (
                <>
                  {envoi.message}
                  <Passage noteId={aEnregistrer} />
                </>
              ))
            ) : (
              <>
                <div>
                  <h3 className="font-semibold">{t.confirmReceptionTitle}</h3>
                  <p className="text-sm text-muted">{t.confirmReceptionHint}</p>
                </div>
                {envoi.message}
              </>
            )
          }
          annuler={receptionStatus ? t.close : undefined}
          pied={
            receptionStatus ? (
              <BoutonOccupe
                occupe={envoi.occupe}
                disabled={!review.modifie}
                texte={t.saveCorrection}
                texteOccupe={t.saving}
              />
            ) : (
              <>
                {bouton('incomplete', t.incompleteReceived, `${boutonSecond} max-sm:w-full`)}
                {bouton('complete', t.allReceived, boutonPrincipal)}
              </>
            )
          }
        >
          <div className="flex flex-col gap-4">
            <TravailRecu
              travail={travail}
              corrections={corrections.donnees}
              papiers={papiers ?? []}
              ouvrir={ouvrirOutil}
            />
            {receptionStatus && <ReviewFields travail={travail} review={review} />}
          </div>
        </Dialogue>
      </Formulaire>
      <DossierCorrection
        open={outil}
        onClose={() => setOutil(false)}
        title={`${examen ? t.kindExam : t.kindHomework} · ${titre}`}
        subtitle={[studentName, matiere(subject), `${t.sent} ${formatRemise(travail.submittedAt, langue)}`]
          .filter(Boolean)
          .join(' · ')}
        fileUrls={attachmentUrls}
        history={corrections.donnees ?? []}
        onSend={renvoyer}
        downloadName={`${studentName} - ${titre} - corrige`}
      />
    </>
  );
}

/** The mark closes a level: where the student's level is raised, and the way to it. */
function Passage({ noteId }: { noteId: string }) {
  // The dialog shows this once reception is settled and `review.change` has nothing to say, as
  // that message takes precedence.
  const t = textPicker(REVIEW_TEXTS, useLangueAppli());
  return (
    <Message ton="amber">
      <p>{t.passage}</p>
      <LienAppli href={withFocus('/my-students', noteId)} className={`${boutonSecondPetit} mt-2`}>
        {t.ouvrirNote}
      </LienAppli>
    </Message>
  );
}
