import { CircleCheck, Eye, PencilLine, TriangleAlert } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { nomDe } from '../../core/people/full-name';
import { textPicker } from '../../l10n/langue';
import { useLang } from '../../l10n/site/lang-provider';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal, boutonSecond } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Formulaire } from '../../ui/form';
import { useMessage } from '../../ui/message';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { fetchCorrections } from '../correction/corrections-service';
import type { CorrectionSendPayload } from '../correction/document-correction';
import { DossierCorrection } from '../correction/dossier-correction';
import { sendCorrection } from '../correction/send-correction';
import type { Reception } from '../hand-in/homework';
import { TuileFichier } from '../pages/stored-files';
import { confirmHomeworkReception } from './homework-review-service';
import { type ReceivedHomework, titreLisible } from './received-homework';
import { ReviewFields } from './review-fields';
import { REVIEW_TEXTS } from './review-texts';
import { formatRemise } from './student-works';
import { useReview } from './use-review';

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
  const { lang } = useLang();
  const t = textPicker(REVIEW_TEXTS, lang);
  const matiere = useSubjectLabel(lang);
  const [message, dire] = useMessage();
  const [confirme, setConfirme] = useState<Reception | null>(null);
  const [outil, setOutil] = useState(false);
  const review = useReview({ travail, teacherId: teacher.id, changer, recharger, dire });

  const examen = kind === 'examen';
  const genre = examen ? 'exam' : 'homework';
  const titre = titreLisible(travail.homeworkTitle, lang);
  const corrections = useDonnees(() => fetchCorrections(genre, submissionId), [submissionId], ['document_corrections']);
  const [derniere] = corrections.donnees ?? [];

  async function confirmer(status: Reception) {
    dire(null);
    setConfirme(status);
    const res = await confirmHomeworkReception({ submissionId, studentId, teacherId: teacher.id, status });
    setConfirme(null);
    if (res.success) {
      return changer({ ...travail, receptionStatus: status, readAt: travail.readAt ?? new Date().toISOString() });
    }
    if (!('changed' in res)) return dire('rose', res.error || t.genericError);
    recharger();
    dire('amber', t.receptionEntreTemps);
  }

  async function renvoyer({ note, ...marques }: CorrectionSendPayload) {
    const { homeworkId, homeworkTitle: title, submittedAt } = travail;
    const res = await sendCorrection({
      ...marques,
      note,
      kind: genre,
      sourceId: submissionId,
      studentId,
      teacher: { id: teacher.id, name: nomDe(teacher) },
      title,
      originalUrls: attachmentUrls,
      submittedAt,
      studentLink: examen ? '/my-exams' : '/my-homework',
      ...(examen && { exam: { homeworkId, subject } }),
    });
    if (!res.success) return res;
    const { correctedAt, correctedUrl, note: dite } = res.correction;
    changer({
      ...travail,
      reviewedAt: correctedAt,
      readAt: travail.readAt ?? correctedAt,
      reviewerAttachmentUrl: correctedUrl,
      reviewerNote: dite || travail.reviewerNote,
    });
    if (dite) review.ecrire({ note: undefined });
    corrections.anticiper([res.correction, ...(corrections.donnees ?? [])]);
    dire('emerald', t.correctedReturnedNotify);
    return res;
  }

  const bouton = (status: Reception, texte: string, className: string) => (
    <BoutonOccupe
      type="button"
      occupe={confirme === status}
      disabled={confirme !== null}
      texte={texte}
      texteOccupe={t.saving}
      onClick={() => confirmer(status)}
      className={className}
    />
  );
  return (
    <Formulaire envoyer={review.enregistrer} marques={review.scoreInvalide ? ['score'] : []}>
      <Dialogue
        titre={studentName}
        sousTitre={<Suite parties={[<bdi key="titre">{titre}</bdi>, matiere(subject)]} />}
        fermer={fermer}
        occupe={confirme !== null || review.occupe}
        message={
          receptionStatus ? (
            review.change || message
          ) : (
            <>
              <div>
                <h3 className="font-semibold">{t.confirmReceptionTitle}</h3>
                <p className="text-sm text-muted">{t.confirmReceptionHint}</p>
              </div>
              {message}
            </>
          )
        }
        annuler={receptionStatus ? t.close : undefined}
        pied={
          receptionStatus ? (
            <BoutonOccupe
              occupe={review.occupe}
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
          <dl className="grid grid-cols-[auto_1fr] gap-x-4 gap-y-1">
            <dt className="text-muted">{t.courseConcerned}</dt>
            <dd>{formatRemise(travail.courseAt, lang) || '—'}</dd>
            <dt className="text-muted">{t.sentOn}</dt>
            <dd>{formatRemise(travail.submittedAt, lang)}</dd>
          </dl>
          {attachmentUrls.length > 0 && (
            <>
              <ul aria-label={t.studentFiles(attachmentUrls.length)} className="flex flex-wrap gap-2">
                {attachmentUrls.map((adresse, i) => (
                  <li key={adresse} className="w-20">
                    <TuileFichier adresse={adresse} rang={i + 1} nom={t.openFile(i + 1)} />
                  </li>
                ))}
              </ul>
              <div>
                <button type="button" onClick={() => setOutil(true)} className={`${boutonSecond} w-full`}>
                  <PencilLine />
                  {t.openWork(attachmentUrls.length)}
                </button>
                {corrections.donnees?.length === 0 && <p className="pt-1.5 text-sm text-muted">{t.openWorkHint}</p>}
              </div>
            </>
          )}
          {(receptionStatus || derniere?.sentAt) && (
            <ul className="flex flex-col gap-1">
              {receptionStatus === 'complete' && <Fait>{t.receptionOk}</Fait>}
              {receptionStatus === 'incomplete' && (
                <li className="flex gap-2 text-amber-ink">
                  <TriangleAlert className="mt-0.5" />
                  {t.receptionIncomplete}
                </li>
              )}
              {derniere?.sentAt && (
                <Fait>
                  {t.correctedReturnedOn(formatRemise(derniere.sentAt, lang))}
                  {derniere.viewedAt && <Eye aria-label={t.vueParEleve} className="ms-2 inline size-4" />}
                </Fait>
              )}
            </ul>
          )}
          {travail.content && (
            <div>
              <h3 className="text-muted">{t.studentMessage}</h3>
              <p dir="auto" className="whitespace-pre-line wrap-anywhere">
                {travail.content}
              </p>
            </div>
          )}
          {receptionStatus && <ReviewFields travail={travail} review={review} />}
        </div>
        <DossierCorrection
          open={outil}
          onClose={() => setOutil(false)}
          lang={lang}
          title={`${examen ? t.kindExam : t.kindHomework} · ${titre}`}
          subtitle={[studentName, matiere(subject), `${t.sent} ${formatRemise(travail.submittedAt, lang)}`]
            .filter(Boolean)
            .join(' · ')}
          fileUrls={attachmentUrls}
          history={corrections.donnees ?? []}
          onSend={renvoyer}
          downloadName={`${studentName} - ${titre} - corrige`}
        />
      </Dialogue>
    </Formulaire>
  );
}

function Fait({ children }: { children: ReactNode }) {
  return (
    <li className="flex gap-2 text-emerald-ink">
      <CircleCheck className="mt-0.5" />
      <span>{children}</span>
    </li>
  );
}
