import { useEffect, useState, type ReactNode } from 'react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonDanger, boutonTexte } from './classes';
import { Dialogue } from './dialog';

interface Question {
  /** The question itself. */
  titre: string;
  /** One sentence on what follows. */
  texte?: ReactNode;
  /** Named after the act: "Cancel the request", never "Yes". */
  bouton: string;
  /** "Back" unless told. */
  retour?: string;
}
type Posee = Question & { cle: number; repondre: (oui: boolean) => void };

const EVENEMENT = 'nuvrel:confirmer';
/** An impatient tap was meant for what stood there before. */
const ATTENTE_MS = 1_000;
let posees = 0;

/**
 * Asks before a loss, from any function:
 *
 *   if (!(await confirmer({ titre: t.annulerTitre, texte: t.annulerTexte, bouton: t.annuler }))) return;
 */
export function confirmer(question: Question): Promise<boolean> {
  return new Promise((repondre) => {
    const posee = new CustomEvent<Posee>(EVENEMENT, {
      detail: { ...question, cle: (posees += 1), repondre },
      cancelable: true,
    });
    if (window.dispatchEvent(posee)) repondre(false); // nobody is there to show it
  });
}

/** Shows the questions of `confirmer`; stands once, in the shell. */
export function Confirmations() {
  const [enAttente, setEnAttente] = useState<Posee[]>([]);

  useEffect(() => {
    const entendre = (evenement: Event) => {
      evenement.preventDefault();
      setEnAttente((avant) => [...avant, (evenement as CustomEvent<Posee>).detail]);
    };
    window.addEventListener(EVENEMENT, entendre);
    return () => window.removeEventListener(EVENEMENT, entendre);
  }, []);

  const question = enAttente[0];
  if (!question) return null;
  const repondre = (oui: boolean) => {
    question.repondre(oui);
    setEnAttente((avant) => avant.slice(1));
  };
  return <QuestionPosee key={question.cle} {...question} repondre={repondre} />;
}

function QuestionPosee({ titre, texte, bouton, retour, repondre }: Posee) {
  const t = useTextesAppli();
  const [pret, setPret] = useState(false);
  useEffect(() => {
    const minuteur = setTimeout(() => setPret(true), ATTENTE_MS);
    return () => clearTimeout(minuteur);
  }, []);
  return (
    <Dialogue
      titre={titre}
      fermer={() => repondre(false)}
      question
      pied={
        <>
          <button type="button" onClick={() => repondre(false)} className={boutonTexte}>
            {retour ?? t.retour}
          </button>
          <button type="button" disabled={!pret} onClick={() => repondre(true)} className={boutonDanger}>
            {bouton}
          </button>
        </>
      }
    >
      {texte && <p className="text-muted">{texte}</p>}
    </Dialogue>
  );
}
