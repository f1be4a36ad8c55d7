import { useState } from 'react';
import { uploadHomeworkFile } from '../../core/files/upload';
import { textPicker } from '../../l10n/langue';
import { useLang } from '../../l10n/site/lang-provider';
import { useFichiers } from '../../ui/chosen-files';
import { boutonTexte } from '../../ui/classes';
import { Message, type useMessage } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import { teacherReviewSubmission } from './homework-review-service';
import type { ReceivedHomework } from './received-homework';
import { REVIEW_TEXTS } from './review-texts';

/** What was typed; a field that wasn't touched shows what is stored. */
interface Ecrit {
  note?: string;
  score?: string;
  /** When the correction was written that stood there as the typing began. */
  surCelleDu?: string | null;
}

interface Props {
  travail: ReceivedHomework;
  teacherId: string;
  changer: (travail: ReceivedHomework) => void;
  recharger: () => void;
  dire: ReturnType<typeof useMessage>[1];
}

/** What a teacher writes on a work, kept on the device until it is saved. */
export function useReview({ travail, teacherId, changer, recharger, dire }: Props) {
  const { submissionId, studentId, reviewedAt, reviewerNote } = travail;
  const { lang } = useLang();
  const t = textPicker(REVIEW_TEXTS, lang);
  const [ecrit, garder, oublier] = useBrouillon<Ecrit>(`remise:${submissionId}`, () => ({}));
  const fichiers = useFichiers(1);
  const [occupe, setOccupe] = useState(false);
  const [essaye, setEssaye] = useState(false);

  const note = ecrit.note ?? reviewerNote ?? '';
  const score = ecrit.score ?? String(travail.score ?? '');
  const lu = score.trim() ? Number(score) : null;
  const valide = lu === null || (lu >= 0 && lu <= 20); // what is no number is neither
  const [fichier] = fichiers.fichiers;
  const texteModifie = note.trim() !== (reviewerNote ?? '') || (lu !== null && lu !== travail.score);
  const modifie = texteModifie || fichier !== undefined;

  function ecrire(change: Ecrit) {
    garder({ surCelleDu: reviewedAt, ...ecrit, ...change });
    setEssaye(false);
    dire(null);
  }
  function toutReprendre() {
    garder({ note: undefined, score: undefined, surCelleDu: undefined });
    oublier();
  }

  async function enregistrer() {
    if (occupe || !modifie) return;
    setEssaye(true);
    dire(null);
    if (!valide) return;
    setOccupe(true);
    const erreur = await envoyer();
    setOccupe(false);
    if (erreur !== null) dire('rose', erreur || t.genericError);
  }

  /** Gives the words of a failure. */
  async function envoyer(): Promise<string | null> {
    const envoi = fichier && (await uploadHomeworkFile(fichier));
    if (envoi && !envoi.success) return envoi.error || t.uploadError;
    const reviewerAttachmentUrl = envoi?.url;
    const res = await teacherReviewSubmission({
      submissionId,
      studentId,
      teacherId,
      note,
      reviewerAttachmentUrl,
      score: lu,
      seenReviewedAt: reviewedAt,
    });
    if (!res.success) {
      if (!('changed' in res)) return res.error;
      recharger();
      return t.corrigeEntreTemps;
    }
    changer({
      ...travail,
      reviewerNote: note.trim() || null,
      reviewedAt: res.reviewedAt,
      readAt: travail.readAt ?? res.reviewedAt,
      reviewerAttachmentUrl: reviewerAttachmentUrl ?? travail.reviewerAttachmentUrl,
      score: lu ?? travail.score,
    });
    toutReprendre();
    fichiers.vider();
    dire('emerald', res.told ? t.savedNotify : t.saved);
    return null;
  }

  const depasse = texteModifie && ecrit.surCelleDu !== undefined && ecrit.surCelleDu !== reviewedAt;
  return {
    note,
    score,
    ecrire,
    fichiers,
    occupe,
    modifie,
    scoreInvalide: essaye && !valide,
    enregistrer,
    /** Somebody else has corrected the work since the typing began: the teacher sees how, and chooses. */
    change: depasse && !occupe && (
      <Message ton="amber">
        {t.corrigeEntreTemps}
        <p dir="auto" className="wrap-anywhere">
          {[travail.score !== null && `${travail.score}/20`, reviewerNote].filter(Boolean).join(' · ') || '—'}
        </p>
        <button type="button" onClick={toutReprendre} className={`${boutonTexte} -ms-2 -mb-2 text-sm`}>
          {t.reprendre}
        </button>
      </Message>
    ),
  };
}

export type ReviewEnCours = ReturnType<typeof useReview>;
