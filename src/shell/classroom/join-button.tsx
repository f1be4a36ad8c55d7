/*
 * Asks the site for the room of a lesson when pressed, then either opens it through the native
 * bridge or shows the reason under the button. The service answers with an address or a reason
 * code, and the words for that code are chosen only at rendering.
 */
import { CircleAlert, Video } from 'lucide-react';
import { useState } from 'react';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { pontNatif } from '../../phone/pont-natif';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal } from '../../ui/classes';
import { demanderSalle, RAISON_PANNE, RAISON_RESEAU } from './classroom-service';

interface Props {
  coursId: string;
  professeur: boolean;
  libelle?: string;
  /** The button's own class string; the main button unless told. */
  className?: string;
  /** On the lapis panel the reason is written in light. */
  surLapis?: boolean;
}

/** Opens the virtual classroom of a lesson, or says why it stays closed. */
export function BoutonRejoindre({ coursId, professeur, libelle, className = boutonPrincipal, surLapis }: Props) {
  const t = useTextesAppli();
  const [occupe, setOccupe] = useState(false);
  // Null means that there is nothing to report. An empty code is still a refusal, hence the
  // comparison with null below instead of a truth test.
  const [raison, setRaison] = useState<string | null>(null);

  async function rejoindre() {
    // Takes the old reason away first, so it does not stand beside the busy button during a new
    // attempt.
    setRaison(null);
    setOccupe(true);
    const salle = await demanderSalle(coursId);
    setOccupe(false);
    if ('url' in salle) pontNatif.ouvrirClasse(salle.url);
    else setRaison(salle.raison);
  }

  const texteRaison = (code: string) => {
    if (code === RAISON_RESEAU) return t.rejoindreReseau;
    if (code === RAISON_PANNE) return t.serviceEnPanne;
    // Own keys only: a code such as "constructor" would otherwise find an inherited property.
    // Codes without a text get the general message.
    return Object.hasOwn(t.raisons, code) ? t.raisons[code as keyof typeof t.raisons] : t.rejoindreEchec;
  };

  return (
    <div className="min-w-0">
      <BoutonOccupe
        type="button"
        occupe={occupe}
        icone={<Video />}
        texte={libelle ?? (professeur ? t.rejoindreProf : t.rejoindreEleve)}
        texteOccupe={t.ouverture}
        onClick={rejoindre}
        className={`${className} w-full sm:w-auto @max-[16rem]:px-2`}
      />
      {raison !== null && (
        <p role="alert" className={`mt-2 flex items-start gap-1.5 text-sm ${surLapis ? 'text-white' : 'text-alert'}`}>
          <CircleAlert className="mt-px size-4" />
          {texteRaison(raison)}
        </p>
      )}
    </div>
  );
}
