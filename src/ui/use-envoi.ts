import { useEffect, useMemo, useState, type ReactNode } from 'react';
import { type Failure, failureOf, mayBeDone } from '../core/client/failure';
import type { Result } from '../core/client/query';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { annoncer } from './announce';
import { useMessage } from './message';

interface Suite<R> {
  /** Which of several it is about: a line's id. */
  pour?: string;
  /** Said when it is done. Without `lecture`, it stands beside what follows. */
  dit?: string | ((reponse: Extract<R, { success: true }>) => string);
  /** How long that is read before `reussi`; who closes the dialog meanwhile has read it. */
  lecture?: number;
  /** Closes the dialog, reloads the list. All stays off until a promise that it returns is kept. */
  reussi?: (reponse: Extract<R, { success: true }>) => unknown;
  /** Where a failure has no words of its own, or in their place. Those of a missing answer are the app's. */
  echec?: string | ((echec: Extract<R, { success: false }>) => ReactNode);
  /** Somebody else has changed what the form was filled in for: it takes over what is true now, and keeps what was typed. */
  entreTemps?: (maintenant: Extract<R, { now: unknown }>['now']) => void;
}

export interface Envoi {
  /** From the tap until the answer, and until what follows a success is there. */
  occupe: boolean;
  /** It is done, and being read. */
  fait: boolean;
  /** What `occupe` and `message` are about. */
  pour: string | null;
  message: ReactNode;
  dire: ReturnType<typeof useMessage>[1];
  envoyer: <R extends Result<string>>(appel: () => Promise<R>, suite?: Suite<R>) => Promise<R | Failure>;
  /** What follows a success, now. */
  finir: () => void;
}

/**
 * Everything that is sent: a form, a request, a withdrawal. It says what went wrong and keeps what was typed.
 *
 *   const envoi = useEnvoi();
 *   const noter = () => envoi.envoyer(() => rateCourse(note), { echec: t.error, reussi: onClose });
 *
 * `<Dialogue envoi={envoi}>` shows the message, and stays open until the answer. Elsewhere both are drawn by hand.
 */
export function useEnvoi(): Envoi {
  const { echecGeneral, faitGeneral } = useTextesAppli();
  const [message, dire] = useMessage();
  const [etat, setEtat] = useState<Etat>(null);
  const [pour, setPour] = useState<string | null>(null);
  const { envoyer, finir, ouvrir } = useMemo(
    () => suivreEnvoi({ dire, echecGeneral, faitGeneral, changer: setEtat, sujet: setPour }),
    [dire, echecGeneral, faitGeneral],
  );
  useEffect(ouvrir, [ouvrir]);
  return { occupe: etat === 'envoi', fait: etat === 'fait', pour, message, dire, envoyer, finir };
}

type Etat = 'envoi' | 'fait' | null;

interface Ecran {
  dire: Envoi['dire'];
  echecGeneral: string;
  faitGeneral: string;
  changer: (etat: Etat) => void;
  sujet: (pour: string | null) => void;
}

/** The life of the hook on one screen, in one language. */
export function suivreEnvoi({ dire, changer, sujet, echecGeneral, faitGeneral }: Ecran) {
  let ouvert = true;
  let lu = () => {};

  const envoyer: Envoi['envoyer'] = async (appel, { pour = null, dit, lecture, reussi, echec, entreTemps } = {}) => {
    dire(null);
    sujet(pour);
    changer('envoi');
    try {
      const reponse = await appel().catch((panne: unknown) => {
        console.error('[envoi] interrompu :', panne);
        return failureOf(panne);
      });
      if (!reponse.success) {
        if ('now' in reponse) entreTemps?.(reponse.now as never);
        const { error } = reponse;
        const mots = typeof echec === 'function' && !mayBeDone(reponse) ? echec(reponse as never) : error;
        dire('rose', mots || (typeof echec === 'string' && echec) || echecGeneral);
        return reponse;
      }
      const mots = typeof dit === 'function' ? dit(reponse as never) : dit;
      annoncer(mots ?? faitGeneral); // also where the dialog closes at once
      if (mots) dire('emerald', mots);
      if (lecture) {
        changer('fait');
        await new Promise<void>((resolve) => {
          lu = resolve;
          setTimeout(resolve, lecture);
        });
      }
      const suite = ouvert && reussi?.(reponse as never);
      if (suite instanceof Promise) await suite;
      return reponse;
    } finally {
      changer(null);
    }
  };
  return {
    envoyer,
    finir: () => lu(),
    /** The screen stands; gives the function that ends it. */
    ouvrir: () => {
      ouvert = true;
      return () => {
        ouvert = false;
      };
    },
  };
}
