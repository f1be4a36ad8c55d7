import { useState } from 'react';
import { estPanneReseau } from '../../core/client/network-failure';
import { createParentAddRequest } from '../../core/parents/parent-service';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonTexte, puce } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Champ } from '../../ui/field';
import { Message } from '../../ui/message';
import type { TextesParent } from './parent-dashboard-texts';

export const ENFANT_VIDE = { prenom: '', nom: '', genre: '', naissance: '', email: '', telephone: '', pays: '' };
type Brouillon = typeof ENFANT_VIDE;

interface Props {
  tr: TextesParent;
  /** The page keeps it: a tap beside the dialog closes it, and loses nothing. */
  enfant: Brouillon;
  modifier: (enfant: Brouillon) => void;
  onClose: () => void;
  onRequested: () => void;
}

/** The contacts that have no column of their own travel in the request's note, for the office to read. */
function noteDuBureau({ email, telephone, pays }: Brouillon): string {
  return Object.entries({ email, tél: telephone, pays })
    .filter(([, valeur]) => valeur.trim())
    .map(([nom, valeur]) => `${nom} : ${valeur.trim()}`)
    .join(' · ');
}

/** Asks the office to create a student and link it to the parent. */
export function AddChildRequestDialog({ tr, enfant, modifier, onClose, onRequested }: Props) {
  const t = useTextesAppli();
  const [occupe, setOccupe] = useState(false);
  const [erreur, setErreur] = useState<string | null>(null);
  const champ = (nom: keyof Brouillon) => ({
    value: enfant[nom],
    onChange: (e: { target: { value: string } }) => modifier({ ...enfant, [nom]: e.target.value }),
  });

  async function demander() {
    const firstName = enfant.prenom.trim();
    const lastName = enfant.nom.trim();
    if (!firstName || !lastName || !enfant.genre) return setErreur(tr.requiredFields);
    setErreur(null);
    setOccupe(true);
    const res = await createParentAddRequest({
      firstName,
      lastName,
      gender: enfant.genre,
      birthDate: enfant.naissance || undefined,
      note: noteDuBureau(enfant) || undefined,
    });
    setOccupe(false);
    if (res.ok) onRequested();
    else if (estPanneReseau(res.error)) setErreur(t.pasDeReseau);
    else setErreur(res.error ? `${tr.addError} — ${res.error}` : tr.addError);
  }

  return (
    <Dialogue
      titre={tr.addStudentTitle}
      fermer={() => !occupe && onClose()}
      pied={
        <>
          {erreur && (
            <div className="w-full">
              <Message ton="rose">{erreur}</Message>
            </div>
          )}
          <button type="button" disabled={occupe} onClick={onClose} className={boutonTexte}>
            {tr.cancel}
          </button>
          <BoutonOccupe type="button" occupe={occupe} texte={tr.save} texteOccupe={tr.adding} onClick={demander} />
        </>
      }
    >
      <div className="flex flex-col gap-4">
        <p className="text-muted">{tr.addStudentIntro}</p>
        <Message ton="blue">
          {tr.addReqInfo1} <b>{tr.addReqInfo2}</b> {tr.addReqInfo3}
        </Message>
        <div className="flex gap-3">
          <Champ libelle={tr.fFirstName} autoComplete="off" className="flex-1" {...champ('prenom')} />
          <Champ libelle={tr.fLastName} autoComplete="off" className="flex-1" {...champ('nom')} />
        </div>
        <fieldset>
          <legend className="mb-1.5 text-sm font-semibold">{tr.fGender}</legend>
          <div className="flex gap-2">
            {(['male', 'female'] as const).map((genre) => (
              <button
                key={genre}
                type="button"
                aria-pressed={enfant.genre === genre}
                onClick={() => modifier({ ...enfant, genre })}
                className={`${puce} flex-1`}
              >
                {genre === 'male' ? tr.fMale : tr.fFemale}
              </button>
            ))}
          </div>
        </fieldset>
        <Champ libelle={tr.fBirthDate} type="date" {...champ('naissance')} />
        <Champ libelle={tr.fEmail} aide={tr.fEmailHint} type="email" autoComplete="off" {...champ('email')} />
        <div className="flex gap-3">
          <Champ libelle={tr.fPhone} type="tel" autoComplete="off" className="flex-1" {...champ('telephone')} />
          <Champ libelle={tr.fCountry} autoComplete="off" className="flex-1" {...champ('pays')} />
        </div>
      </div>
    </Dialogue>
  );
}
