/*
 * Shows the editable part of a review and keeps no state of its own: values come from the `review`
 * object, and each keystroke or chosen file goes back to it. The dialog draws it once reception
 * has been answered.
 */
import { CircleAlert } from 'lucide-react';
import { useSignataire } from '../../core/files/use-signataire';
import { webAddress } from '../../core/text/web-address';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonFichiers, FichiersChoisis } from '../../ui/chosen-files';
import { boutonTexte } from '../../ui/classes';
import { Champ, ChampTexte } from '../../ui/field';
import type { ReceivedHomework } from './received-homework';
import { REVIEW_TEXTS } from './review-texts';
import type { ReviewEnCours } from './use-review';

/** Remark, mark and corrected file. */
export function ReviewFields({ travail, review }: { travail: ReceivedHomework; review: ReviewEnCours }) {
  // The score is held as the text typed, so an empty or unfinished entry can stay in the field.
  // `ecrire` takes just the field that changed.
  const { note, score, ecrire, fichiers, scoreInvalide } = review;
  const t = textPicker(REVIEW_TEXTS, useLangueAppli());
  const resoudre = useSignataire();
  // The stored reference is resolved first, then checked as a web address. If either step yields
  // nothing, `deposee` is undefined and no link to the earlier file is drawn.
  const deposee = webAddress(resoudre(travail.reviewerAttachmentUrl))?.href;
  // One corrected file at most: with none chosen, the add button and the link to the file already
  // sent are offered; once one is chosen both disappear, and removing it brings them back.
  return (
    <>
      <ChampTexte
        libelle={t.reviewLabel}
        placeholder={t.reviewPh}
        value={note}
        onChange={(e) => ecrire({ note: e.target.value })}
      />
      <div className="flex flex-wrap items-end gap-x-4 gap-y-1.5">
        <Champ
          name="score"
          type="number"
          inputMode="decimal"
          libelle={t.scoreLabel}
          placeholder="—"
          apres={<span className="text-muted">/ 20</span>}
          value={score}
          onChange={(e) => ecrire({ score: e.target.value })}
          className="w-[9rem]"
        />
        <p className="flex-1 basis-40 text-sm text-muted">
          {travail.kind === 'examen' ? t.scoreHint : t.scoreHintDevoir}
        </p>
        {scoreInvalide && (
          <p role="alert" className="flex basis-full gap-1.5 text-sm text-alert">
            <CircleAlert className="mt-px size-4" />
            {t.scoreInvalid}
          </p>
        )}
      </div>
      <div className="flex flex-col items-start">
        <FichiersChoisis {...fichiers} />
        {fichiers.fichiers.length === 0 && (
          <BoutonFichiers
            unSeul
            texte={t.correctedFileLabel}
            ajouter={fichiers.ajouter}
            className={`${boutonTexte} -ms-2`}
          />
        )}
        {deposee && fichiers.fichiers.length === 0 && (
          <a href={deposee} target="_blank" rel="noopener noreferrer" className={`${boutonTexte} -ms-2 text-sm`}>
            {t.correctionAlready}
          </a>
        )}
      </div>
    </>
  );
}
