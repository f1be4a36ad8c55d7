import { useState } from 'react';
import { uploadHomeworkFile } from '../../core/files/upload';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useFichiers } from '../../ui/chosen-files';
import { boutonTexte } from '../../ui/classes';
import { Message } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import type { Envoi } from '../../ui/use-envoi';
import { estRevue, isCorrected, memeInstant } from '../records/answers';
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
  envoi: Envoi;
}

/** What a teacher writes on a work, kept on the device until it is saved. */
export function useReview({ travail, teacherId, changer, recharger, envoi }: Props) {
  const { submissionId, studentId, reviewedAt, reviewerNote } = travail;
  const t = textPicker(REVIEW_TEXTS, useLangueAppli());
  const [ecrit, garder, oublier] = useBrouillon<Ecrit>(`remise:${submissionId}`, () => ({}));
  const fichiers = useFichiers(1);
  const [essaye, setEssaye] = useState(false);
  /** The student may send more while the work is open: the teacher is told of them before anything is said of all. */
  const [pages, voir] = useState<readonly string[]>(travail.attachmentUrls);

  const note = ecrit.note ?? reviewerNote ?? '';
  const score = ecrit.score ?? String(travail.score ?? '');
  const lu = score.trim() ? Number(score) : null;
  const valide = lu === null || (lu >= 0 && lu <= 20); // what is no number is neither
  const [fichier] = fichiers.fichiers;
  const texteModifie = note.trim() !== (reviewerNote ?? '') || (lu !== null && lu !== travail.score);
  // Of pages that have come since the correction, the same may be true.
  const depassee = estRevue(travail, travail.kind) && !isCorrected(travail, travail.kind);
  const modifie = texteModifie || fichier !== undefined || depassee;

  function ecrire(change: Pick<Ecrit, 'note' | 'score'>) {
    const debut = ecrit.note === undefined && ecrit.score === undefined;
    garder({ ...change, ...(debut && { surCelleDu: reviewedAt }) });
    setEssaye(false);
    envoi.dire(null);
  }
  function toutReprendre() {
    garder({ note: undefined, score: undefined, surCelleDu: undefined });
    oublier();
  }

  function enregistrer() {
    if (!modifie) return;
    setEssaye(true);
    if (!valide) return;
    return envoi.envoyer(corriger, {
      reussi: ({ reviewedAt: quand, reviewerAttachmentUrl, told }) => {
        changer({
          ...travail,
          reviewerNote: note.trim() || null,
          reviewedAt: quand,
          readAt: travail.readAt ?? quand,
          reviewerAttachmentUrl: reviewerAttachmentUrl ?? travail.reviewerAttachmentUrl,
          score: lu ?? travail.score,
        });
        toutReprendre();
        fichiers.vider();
        envoi.dire('emerald', told ? t.savedNotify : t.saved);
      },
      echec: (echec) => {
        if (echec.code !== 'changed') return echec.error;
        recharger();
        return `${'now' in echec ? t.pagesEntreTemps : t.corrigeEntreTemps} ${t.rienEnregistre}`;
      },
      entreTemps: voir,
    });
  }

  async function corriger() {
    const copie = fichier && (await uploadHomeworkFile(fichier));
    if (copie && !copie.success) return { ...copie, error: copie.error || t.uploadError };
    const reviewerAttachmentUrl = copie?.url;
    const tapee = ecrit.score === undefined ? null : lu; // the mark may have been changed among the evaluations
    const review = { submissionId, studentId, teacherId, note, score: tapee, reviewerAttachmentUrl, pages };
    const res = await teacherReviewSubmission({ ...review, seenReviewedAt: reviewedAt });
    return res.success ? { ...res, reviewerAttachmentUrl } : res;
  }

  const depasse = texteModifie && ecrit.surCelleDu !== undefined && !memeInstant(ecrit.surCelleDu, reviewedAt);
  return {
    note,
    score,
    ecrire,
    fichiers,
    modifie,
    scoreInvalide: essaye && !valide,
    enregistrer,
    pages,
    voir,
    /** A correction went out from the tool; its remark takes the place of the one that is being written. */
    renvoye: (quand: string | null, remarque: string | null) =>
      garder({ surCelleDu: quand, ...(remarque && { note: undefined }) }),
    /** Somebody else has corrected the work since the typing began: the teacher sees how, and chooses. */
    change: depasse && !envoi.occupe && (
      <Message ton="amber">
        {t.corrigeEntreTemps}
        <p className="wrap-anywhere">
          <bdi>
            {[travail.score !== null && `${travail.score}/20`, reviewerNote].filter(Boolean).join(' · ') || '—'}
          </bdi>
        </p>
        <button type="button" onClick={toutReprendre} className={`${boutonTexte} -ms-2 -mb-2 text-sm`}>
          {t.reprendre}
        </button>
      </Message>
    ),
  };
}

export type ReviewEnCours = ReturnType<typeof useReview>;
