import { useState } from 'react';
import { onAppResume, pageHidden } from '../../core/client/app-resume';
import type { SitePage } from '../../core/client/site-page';
import { dropTableResponses } from '../../core/offline/response-cache';
import { pontNatif } from '../../phone/pont-natif';
import { useEnvoi, type Envoi } from '../../ui/use-envoi';
import { noterDepart } from './left-to-pay';

export interface PaymentPage {
  /** What the user is on the way to pay: an invoice's id, a subscription's. */
  enCours: string | null;
  envoi: Envoi;
  /** Asks for a payment page and goes there. All stays off until the user is back, and has seen what was paid. */
  aller: (quoi: string, demander: () => Promise<SitePage>, echec?: string) => Promise<SitePage>;
}

/** The one way out of the app to a student's payment; `partir` closes what is open, `relire` reads what is owed anew. */
export function usePaymentPage(eleve: string, partir: () => void, relire: () => Promise<unknown>): PaymentPage {
  const envoi = useEnvoi();
  const [enCours, setEnCours] = useState<string | null>(null);

  const aller: PaymentPage['aller'] = async (quoi, demander, echec) => {
    setEnCours(quoi);
    const page = await envoi.envoyer(demander, {
      echec,
      dit: '', // nothing is paid yet
      reussi: async ({ url }) => {
        partir();
        // Who comes back and can't read what is owed would be asked for the same money again.
        await dropTableResponses('payments');
        if (!pontNatif.ouvrirPage(url)) return;
        noterDepart({ eleve, quoi });
        await retour();
        await relire();
      },
    });
    setEnCours(null);
    return page;
  };
  return { enCours, envoi, aller };
}

/** By then a page has opened, or never will: somebody who still looks at the app may try again. */
const JAMAIS_PARTI_MS = 10_000;

/** Kept once the app is in view again. */
function retour(): Promise<void> {
  return new Promise((resolve) => {
    const finir = () => {
      clearTimeout(minuteur);
      oublier();
      resolve();
    };
    const oublier = onAppResume(finir);
    const minuteur = setTimeout(() => pageHidden() || finir(), JAMAIS_PARTI_MS);
  });
}
