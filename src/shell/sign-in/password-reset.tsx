/*
 * Leads from a forgotten password to a new one in two steps, and `jeton` alone decides which is
 * shown: while it is null a link is asked for or pasted, and the token read from that link opens
 * the form for the new password. Each step checks its input before asking the site and holds its
 * own error, which vanishes with the step. The error is a key that chooses both the sentence and
 * the fields to mark.
 */
import { useState, type ReactNode } from 'react';
import { askSite } from '../../core/client/ask-site';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import type { TextesAppli } from '../../l10n/shell/textes-fr';
import { annoncer } from '../../ui/announce';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecond, boutonTexte } from '../../ui/classes';
import { Champ, ChampMotDePasse } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { lireJetonReinitialisation } from './reset-link';

/**
 * Seven characters are refused here without a request; eight go to the site, which may still call
 * them weak.
 */
const LONGUEUR_MINIMALE = 8;

/**
 * Errors are kept as keys, not sentences, so a change of language rewords one that is already
 * shown.
 */
type Texte = keyof TextesAppli['mdp'];

/** The fields that a sentence speaks of. */
const CHAMPS: Partial<Record<Texte, string[]>> = {
  forgotErr: ['email'],
  lienInvalide: ['lien'],
  resetWeak: ['motDePasse'],
  resetMismatch: ['confirmation'],
};

interface Props {
  /** What was typed as the address at the sign-in. */
  adresse: string;
  revenir: () => void;
  /** A new password stands; the address of its account, when the site told it. */
  termine: (email: string) => void;
}

/** The way to a new password: the e-mail with the link, the link pasted here, the new password. */
export function PasswordReset({ adresse, revenir, termine }: Props) {
  const t = useTextesAppli().mdp;
  // Once set, it isn't cleared. If the site then calls the token expired, the way to another link
  // is to cancel: the sign-in drops this component, and opening it again starts at the first step.
  const [jeton, setJeton] = useState<string | null>(null);
  return (
    <div className="mt-8 flex flex-col gap-5 court:mt-4 court:gap-4">
      {jeton === null ? (
        <DemandeLien adresse={adresse} suivre={setJeton} />
      ) : (
        <NouveauMotDePasse jeton={jeton} termine={termine} />
      )}
      <button type="button" onClick={revenir} className={`${boutonTexte} self-center`}>
        {t.cancel}
      </button>
    </div>
  );
}

/**
 * One form for two tasks: it asks for the e-mail until `envoye` is set, and takes the link
 * afterwards. Who already has a link can paste it without asking for another.
 */
function DemandeLien({ adresse, suivre }: { adresse: string; suivre: (jeton: string) => void }) {
  const t = useTextesAppli().mdp;
  const [envoye, setEnvoye] = useState(false);
  // The address from the sign-in is only the starting value; what is changed here doesn't go back
  // there.
  const [email, setEmail] = useState(adresse);
  const [lien, setLien] = useState('');
  const [occupe, setOccupe] = useState(false);
  const [erreur, setErreur] = useState<Texte | null>(null);

  async function demander() {
    setErreur(null);
    if (!email.trim()) return setErreur('forgotErr');
    setOccupe(true);
    // The address is sent without outer spaces and in lower case, while the field keeps what was
    // typed.
    const { ok } = await askSite('POST', '/api/auth/forgot-password', { email: email.trim().toLowerCase() });
    setOccupe(false);
    // Whatever the failure, the form stays at the request for the e-mail, so the user can send it
    // again.
    if (!ok) return setErreur('forgotErr');
    setEnvoye(true);
    annoncer(`${t.sentTitle}. ${t.sentText}`);
  }

  // Only reads the pasted text and asks the site nothing: a token that has expired passes here,
  // and is refused when the new password is saved.
  function prendreLien() {
    const jeton = lireJetonReinitialisation(lien);
    if (jeton) suivre(jeton);
    else setErreur('lienInvalide');
  }

  // What submitting the form does. Before the e-mail is sent it asks for one, so the pasted link
  // needs a button of its own below; afterwards the main button takes the link and the other goes
  // away.
  const suite = envoye ? prendreLien : demander;
  // The new key rebuilds the `details` once the e-mail is sent, this time open. A link already
  // pasted survives, as its text is held in this component's state.
  return (
    <Formulaire envoyer={suite} marques={erreur ? CHAMPS[erreur] : []}>
      <Titre texte={envoye ? t.sentText : t.forgotText} gras={envoye && t.sentTitle}>
        {t.forgotTitle}
      </Titre>
      {!envoye && (
        <Champ
          libelle="E-mail"
          name="email"
          type="email"
          autoComplete="username"
          value={email}
          onChange={(e) => setEmail(e.target.value)}
        />
      )}
      <details key={String(envoye)} open={envoye}>
        <summary className={`${boutonTexte} -mx-2`}>{t.collerLien}</summary>
        <div className="mt-2 flex flex-col gap-3">
          <Champ
            libelle={t.lienLibelle}
            name="lien"
            type="url"
            value={lien}
            onChange={(e) => setLien(e.target.value)}
            onKeyDown={(e) => {
              if (e.key !== 'Enter') return;
              e.preventDefault(); // the form itself may ask for the e-mail
              prendreLien();
            }}
          />
          {!envoye && (
            <button type="button" onClick={prendreLien} className={boutonSecond}>
              {t.continuer}
            </button>
          )}
        </div>
      </details>
      {erreur && <Message ton="rose">{t[erreur]}</Message>}
      <BoutonOccupe occupe={occupe} texte={envoye ? t.continuer : t.send} texteOccupe={t.sending} />
    </Formulaire>
  );
}

/** What the site says of a refused password → the text that explains it. */
const REFUS: Readonly<Record<string, Texte | undefined>> = {
  expired: 'resetExpired',
  invalid: 'resetExpired',
  weak: 'resetWeak',
};

/**
 * Holds the token only to send it along with the password; the site judges both together.
 */
function NouveauMotDePasse({ jeton, termine }: { jeton: string; termine: (email: string) => void }) {
  const t = useTextesAppli().mdp;
  const [motDePasse, setMotDePasse] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [occupe, setOccupe] = useState(false);
  const [erreur, setErreur] = useState<Texte | null>(null);

  async function enregistrer() {
    setErreur(null);
    // Length comes before equality, so two short passwords that differ are first reported as weak.
    if (motDePasse.length < LONGUEUR_MINIMALE) return setErreur('resetWeak');
    if (motDePasse !== confirmation) return setErreur('resetMismatch');
    setOccupe(true);
    const { answer } = await askSite('POST', '/api/auth/reset-password', { token: jeton, password: motDePasse });
    setOccupe(false);
    // Success is what the answer itself says, and nothing but `true` counts. An address that isn't
    // a string becomes '', which the sign-in reads as "keep the typed one". An unknown reason, or
    // none at all, finds no entry in REFUS and gives "resetFailed".
    if (answer.ok === true) termine(typeof answer.email === 'string' ? answer.email : '');
    else setErreur(REFUS[String(answer.error)] ?? 'resetFailed');
  }

  return (
    <Formulaire envoyer={enregistrer} marques={erreur ? CHAMPS[erreur] : []}>
      <Titre texte={t.resetText}>{t.resetTitle}</Titre>
      <ChampMotDePasse
        libelle={t.newPwd}
        name="motDePasse"
        autoComplete="new-password"
        value={motDePasse}
        onChange={(e) => setMotDePasse(e.target.value)}
      />
      <ChampMotDePasse
        libelle={t.confirmPwd}
        name="confirmation"
        autoComplete="new-password"
        value={confirmation}
        onChange={(e) => setConfirmation(e.target.value)}
      />
      {erreur && <Message ton="rose">{t[erreur]}</Message>}
      <BoutonOccupe occupe={occupe} texte={t.resetSave} texteOccupe={t.sending} />
    </Formulaire>
  );
}

/**
 * `gras` may be false so that a caller can write `envoye && t.sentTitle`; then no bold line is
 * drawn.
 */
function Titre({ children, gras, texte }: { children: ReactNode; gras?: string | false; texte: string }) {
  return (
    <div>
      <h2 className="text-xl font-semibold">{children}</h2>
      {gras && <p className="mt-2 font-semibold">{gras}</p>}
      <p className="mt-1 text-muted">{texte}</p>
    </div>
  );
}
