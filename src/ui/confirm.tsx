import { useEffect, useState } from 'react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonDanger, boutonTexte } from './classes';
import { Dialogue } from './dialog';

interface Question {
  /** The question itself. */
  titre: string;
  /** One sentence on what follows. */
  texte?: string;
  /** Named after the act: "Cancel the request", never "Yes". */
  bouton: string;
  /** "Back" unless told. */
  retour?: string;
}
type Posee = Question & { repondre: (oui: boolean) => void };

const EVENEMENT = 'nuvrel:confirmer';

/**
 * Asks before a loss, from any function:
 *
 *   if (!(await confirmer({ titre: t.annulerTitre, texte: t.annulerTexte, bouton: t.annuler }))) return;
 */
export function confirmer(question: Question): Promise<boolean> {
  return new Promise((repondre) => {
    const posee = new CustomEvent<Posee>(EVENEMENT, { detail: { ...question, repondre }, cancelable: true });
    if (window.dispatchEvent(posee)) repondre(false); // nobody is there to show it
  });
}

/** Shows the questions of `confirmer`; stands once, in the shell. */
export function Confirmations() {
  const t = useTextesAppli();
  const [posees, setPosees] = useState<Posee[]>([]);

  useEffect(() => {
    const entendre = (evenement: Event) => {
      evenement.preventDefault();
      setPosees((avant) => [...avant, (evenement as CustomEvent<Posee>).detail]);
    };
    window.addEventListener(EVENEMENT, entendre);
    return () => window.removeEventListener(EVENEMENT, entendre);
  }, []);

  const question = posees[0];
  if (!question) return null;
  const repondre = (oui: boolean) => {
    question.repondre(oui);
    setPosees((avant) => avant.slice(1));
  };
  return (
    <Dialogue
      key={question.titre}
      titre={question.titre}
      fermer={() => repondre(false)}
      question
      pied={
        <>
          <button type="button" onClick={() => repondre(false)} className={boutonTexte}>
            {question.retour ?? t.retour}
          </button>
          <button type="button" onClick={() => repondre(true)} className={boutonDanger}>
            {question.bouton}
          </button>
        </>
      }
    >
      {question.texte && <p className="text-muted">{question.texte}</p>}
    </Dialogue>
  );
}
