import { leTelephone } from './phone';

/** One step back in the app; false where there is none. */
type Revenir = () => boolean;
let revenirIci: Revenir = () => false;

/** What the way back does while no dialog is open; gives a remover. */
export function surRetour(revenir: Revenir): () => void {
  revenirIci = revenir;
  return () => {
    if (revenirIci === revenir) revenirIci = () => false;
  };
}

/**
 * From now on the app answers the phone's back key, and a browser's Back: the dialog on top as to Escape, else the shell.
 * From the home and the sign-in the user leaves; on a phone the app stays open behind the others, with all that was typed.
 */
export async function ecouterRetour(): Promise<void> {
  const { retour } = await leTelephone();
  retour?.surTouche(() => {
    const dessus = document.elementFromPoint(innerWidth / 2, innerHeight / 2)?.closest('dialog');
    if (!dessus) return revenirIci();
    dessus.dispatchEvent(new Event('cancel', { cancelable: true }));
    return true;
  });
}
