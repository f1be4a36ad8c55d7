/*
 * Shows for one lesson either a small button that asks for its confirmation to be reopened, or a
 * line saying that this was asked. The lesson and the device's own record decide at first. Once a
 * request succeeds, a local flag takes over, while a failed one leaves the button with its message
 * below.
 */
import { useMemo, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import type { Course } from '../../core/lessons/course';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecondPetit } from '../../ui/classes';
import { useEnvoi } from '../../ui/use-envoi';
import { attendReouverture, requestValidationUnlock } from './unlock-request';
import { VALIDATIONS_TEXTS } from './validations-page-texts';

/** Asks the office to reopen a lesson whose time to be confirmed is over, or says that it was asked. */
export function DemandeDeReouverture({ cours, prof }: { cours: Course; prof: AuthUser }) {
  const textes = textPicker(VALIDATIONS_TEXTS, useLangueAppli());
  const attend = useMemo(() => attendReouverture(cours), [cours]); // asks the device
  // While `cours` stays the same object, the memo above doesn't look at the device again, so
  // without this flag the button would stay after a success.
  const [demandee, setDemandee] = useState(false);
  const { occupe, message, envoyer } = useEnvoi();
  if (demandee || attend) return <p className="text-sm">{textes.unlockRequested}</p>;
  return (
    <>
      <BoutonOccupe
        type="button"
        occupe={occupe}
        texte={textes.unlockRequestBtn}
        texteOccupe="…"
        onClick={() => envoyer(() => requestValidationUnlock(cours, prof), { reussi: () => setDemandee(true) })}
        className={boutonSecondPetit}
      />
      {message && <div className="basis-full">{message}</div>}
    </>
  );
}
