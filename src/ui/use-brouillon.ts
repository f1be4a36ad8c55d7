import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { draftKey, filledUp, forgetDraft, keepDraft, readDraft } from '../core/client/kept-drafts';
import { newUuid } from '../core/client/query';
import { storedUserId } from '../core/client/stored-sign-in';
import { direSansPlace } from './no-room';

/**
 * What is written in a long form: a state that is there again after the form was closed, or the phone has ended the app,
 * for whoever wrote it, also after another sign-in. The last function forgets it, once it is saved. All tabs of a browser
 * share it: what is written without a tap, in an effect, must be the same in each, or they would answer each other for ever.
 *
 *   const [ecrit, ecrire, oublier] = useBrouillon(`confirmation:${cours.id}`, () => ({ note: '', minutes: 0 }));
 *   ecrire({ note });
 *   ecrire(({ pages }) => ({ pages: [...pages, page] })); // after an answer: more may have been written meanwhile
 */
export function useBrouillon<T extends object>(
  nom: string,
  vide: () => T,
): [T, (change: Partial<T> | ((avant: T) => Partial<T>)) => void, () => void] {
  const [userId] = useState(storedUserId); // whoever began it, should the session end meanwhile
  const cle = draftKey(nom, userId);
  const [ecrit, setEcrit] = useState<T>(() => filledUp(vide(), readDraft(cle)));
  const dernier = useRef(ecrit);
  const ecrire = useCallback(
    (change: Partial<T> | ((avant: T) => Partial<T>)) => {
      const nouveau = typeof change === 'function' ? change(dernier.current) : change;
      dernier.current = { ...dernier.current, ...nouveau };
      setEcrit(dernier.current);
      if (!keepDraft(cle, dernier.current)) direSansPlace();
    },
    [cle],
  );
  const oublier = useCallback(() => forgetDraft(cle), [cle]);
  const suivre = useEffectEvent(({ key }: StorageEvent) => {
    if (key !== cle) return;
    dernier.current = filledUp(vide(), readDraft(cle));
    setEcrit(dernier.current);
  });
  // The same form in another tab of the browser: what was sent or given up there isn't to be sent from here.
  useEffect(() => {
    window.addEventListener('storage', suivre);
    return () => window.removeEventListener('storage', suivre);
  }, []);
  return [ecrit, ecrire, oublier];
}

/**
 * For what can ask for several things: one id for all tries to ask for the same, kept like a draft.
 *
 *   const [idPour, oublierIds] = useIds(`absence:${cours.id}`);
 *   await requestRattrapage({ id: idPour(creneau), … });
 */
export function useIds(nom: string): [(quoi: string) => string, () => void] {
  const [ids, garder, oublier] = useBrouillon(`ids:${nom}`, (): Record<string, string> => ({}));
  const idPour = (quoi: string) => {
    const id = ids[quoi] ?? newUuid();
    garder({ [quoi]: id });
    return id;
  };
  return [idPour, oublier];
}
