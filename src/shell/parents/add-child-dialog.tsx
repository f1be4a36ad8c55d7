/*
 * Collects a child's details in a dialog and sends them as a request to add a student. The fields
 * edit one draft held by useBrouillon, and each change goes through brouillonDEnfant, which gives
 * the draft a new id. demander checks the draft, trims it and sends it through useEnvoi. Success
 * drops the draft and tells the page that opened the dialog; a failure leaves both the words and
 * their id in place.
 */
import { useState } from 'react';
import { newUuid } from '../../core/client/query';
import { createParentAddRequest } from '../../core/parents/parent-service';
import { BoutonOccupe } from '../../ui/busy-button';
import { Puces } from '../../ui/choice';
import { Dialogue } from '../../ui/dialog';
import { Champ } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { useBrouillon } from '../../ui/use-brouillon';
import { useEnvoi } from '../../ui/use-envoi';
import type { TextesParent } from './parent-dashboard-texts';

const VIDE = { prenom: '', nom: '', genre: '', naissance: '', email: '', telephone: '', pays: '' };
/** These words have one id, however often they are sent. */
const brouillonDEnfant = (ecrit: Partial<typeof VIDE> = {}) => ({ ...VIDE, ...ecrit, id: newUuid() });
type Brouillon = ReturnType<typeof brouillonDEnfant>;

interface Props {
  tr: TextesParent;
  onClose: () => void;
  onRequested: () => void;
}

/** The contacts that have no column of their own travel in the request's note, for the office to read. */
function noteDuBureau({ email, telephone, pays }: Brouillon): string {
  // The keys serve as labels, and blank values drop out. No email, a phone of ' 0612 ' and the
  // country 'Maroc' give 'tél : 0612 · pays : Maroc'; three blanks give an empty string, which
  // demander sends as undefined.
  return Object.entries({ email, tél: telephone, pays })
    .filter(([, valeur]) => valeur.trim())
    .map(([nom, valeur]) => `${nom} : ${valeur.trim()}`)
    .join(' · ');
}

function probleme(enfant: Brouillon) {
  // A value of spaces alone counts as missing. The result names a text of tr and the fields to
  // mark, or is null when the draft can be sent.
  const champs = (['prenom', 'nom', 'genre'] as const).filter((nom) => !enfant[nom].trim());
  return champs.length > 0 ? ({ texte: 'requiredFields', champs } as const) : null;
}

/** Asks the office to create a student and link it to the parent. */
export function AddChildRequestDialog({ tr, onClose, onRequested }: Props) {
  const [enfant, modifier, oublier] = useBrouillon('enfant', brouillonDEnfant);
  const [essaye, setEssaye] = useState(false);
  const envoi = useEnvoi();
  // Nothing is marked before the first attempt. From then on the check runs at each render, so a
  // mark goes away as soon as its field is filled.
  const manque = essaye ? probleme(enfant) : null;
  // The spread brings the old id along, but brouillonDEnfant writes its new one last. Changed
  // words are thus a new request, while a second attempt with unchanged words repeats the same id.
  const ecrire = (nom: keyof typeof VIDE, valeur: string) => modifier(brouillonDEnfant({ ...enfant, [nom]: valeur }));
  const champ = (nom: keyof typeof VIDE) => ({
    name: nom,
    value: enfant[nom],
    onChange: (e: { target: { value: string } }) => ecrire(nom, e.target.value),
  });

  function demander() {
    setEssaye(true);
    // Checks the draft directly: in this render essaye still has its old value, so on the first
    // attempt manque is null even when fields are empty.
    if (probleme(enfant)) return;
    const demande = {
      id: enfant.id,
      firstName: enfant.prenom.trim(),
      lastName: enfant.nom.trim(),
      gender: enfant.genre,
      birthDate: enfant.naissance || undefined,
      note: noteDuBureau(enfant) || undefined,
    };
    return envoi.envoyer(() => createParentAddRequest(demande), {
      // The draft is dropped here and not on failure, so another try sends the same request again.
      reussi: () => {
        oublier();
        onRequested();
      },
      echec: ({ error }) => (error ? `${tr.addError} — ${error}` : tr.addError),
    });
  }

  return (
    <Formulaire envoyer={demander} marques={manque?.champs}>
      <Dialogue
        titre={tr.addStudentTitle}
        fermer={onClose}
        envoi={envoi}
        message={manque && <Message ton="rose">{tr[manque.texte]}</Message>}
        annuler={tr.cancel}
        oublier={oublier}
        pied={<BoutonOccupe occupe={envoi.occupe} texte={tr.save} texteOccupe={tr.adding} />}
      >
        <div className="flex flex-col gap-4">
          <p className="text-muted">{tr.addStudentIntro}</p>
          <Message ton="blue">
            {tr.addReqInfo1} <b>{tr.addReqInfo2}</b> {tr.addReqInfo3}
          </Message>
          <div className="flex flex-wrap gap-3">
            <Champ libelle={tr.fFirstName} autoComplete="off" className="flex-1 basis-32" {...champ('prenom')} />
            <Champ libelle={tr.fLastName} autoComplete="off" className="flex-1 basis-32" {...champ('nom')} />
          </div>
          <Puces
            libelle={tr.fGender}
            name="genre"
            options={[
              { valeur: 'male', texte: tr.fMale },
              { valeur: 'female', texte: tr.fFemale },
            ]}
            valeur={enfant.genre}
            changer={(genre) => ecrire('genre', genre)}
          />
          <Champ libelle={tr.fBirthDate} type="date" {...champ('naissance')} />
          <Champ libelle={tr.fEmail} aide={tr.fEmailHint} type="email" autoComplete="off" {...champ('email')} />
          <div className="flex flex-wrap gap-3">
            <Champ
              libelle={tr.fPhone}
              type="tel"
              autoComplete="off"
              className="flex-1 basis-32"
              {...champ('telephone')}
            />
            <Champ libelle={tr.fCountry} autoComplete="off" className="flex-1 basis-32" {...champ('pays')} />
          </div>
        </div>
      </Dialogue>
    </Formulaire>
  );
}
