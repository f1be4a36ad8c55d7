import { useState, type ReactNode } from 'react';
import type { Result } from '../../core/client/query';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useEnvoi } from '../../ui/use-envoi';
import { UnpaidRenewalNotice } from '../stops/unpaid-renewal-notice';
import type { PauseOrStop } from './pause-or-stop-service';
import { conflictText, type PauseStopConflict } from './pause-stop-conflicts';
import { PAUSE_STOP_TEXTS } from './pause-stop-texts';

const SUCCES_MS = 5_000;
const ERREUR_MS = 12_000;

interface Demandes {
  /** From the tap until the state is there that the request led to. */
  occupe: boolean;
  message: ReactNode;
  /** Whether a pause or a stop can be asked for now; if not, it says why. */
  permise: (conflit: PauseStopConflict | null) => boolean;
  /** Sends a request and tells what became of it; true when it is made. */
  faire: (demande: () => Promise<Result>, reussite: string) => Promise<boolean>;
  /** The same for a request that a dialog of its own has sent. */
  reussir: (reussite: string) => void;
}

/** What a control asks the office for, one request at a time. */
export function useRequest(etat: PauseOrStop, recharger: () => void): Demandes {
  const langue = useLangueAppli();
  const { occupe, message, dire, envoyer } = useEnvoi();
  const [depasse, setDepasse] = useState<PauseOrStop | null>(null);

  function permise(conflit: PauseStopConflict | null): boolean {
    dire(null);
    if (etat.unpaid) dire('amber', <UnpaidRenewalNotice session={etat} onFermer={() => dire(null)} />);
    else if (conflit) dire('rose', conflictText(conflit, langue), ERREUR_MS);
    return !etat.unpaid && !conflit;
  }

  function reussir(reussite: string) {
    setDepasse(etat);
    dire('emerald', reussite, SUCCES_MS);
    recharger();
  }

  async function faire(demande: () => Promise<Result>, reussite: string): Promise<boolean> {
    const resultat = await envoyer(demande, { reussi: () => reussir(reussite) });
    if (!resultat.success) dire('rose', resultat.error || textPicker(PAUSE_STOP_TEXTS, langue).error, ERREUR_MS);
    return resultat.success;
  }

  return { occupe: occupe || depasse === etat, message, permise, faire, reussir };
}
