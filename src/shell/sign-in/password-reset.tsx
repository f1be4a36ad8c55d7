import { useState, type FormEvent, type ReactNode } from 'react';
import { timedFetch } from '../../core/client/timed-request';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import type { TextesAppli } from '../../l10n/shell/textes-fr';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecond, boutonTexte } from '../../ui/classes';
import { Champ } from '../../ui/field';
import { Message } from '../../ui/message';
import { lireJetonReinitialisation } from './reset-link';

const LONGUEUR_MINIMALE = 8;
const LIMITE_MS = 20_000;

interface Props {
  fermer: () => void;
  /** A new password stands; the address of its account, when the site told it. */
  termine: (email: string) => void;
}

/** The way to a new password: the e-mail with the link, the link pasted here, the new password. */
export function PasswordReset({ fermer, termine }: Props) {
  const t = useTextesAppli().mdp;
  const [etape, setEtape] = useState<'email' | 'envoye' | 'nouveau'>('email');
  const [email, setEmail] = useState('');
  const [lien, setLien] = useState('');
  const [jeton, setJeton] = useState('');
  const [motDePasse, setMotDePasse] = useState('');
  const [confirmation, setConfirmation] = useState('');
  const [occupe, setOccupe] = useState(false);
  const [erreur, setErreur] = useState<keyof TextesAppli['mdp'] | null>(null);

  async function demanderLien() {
    setOccupe(true);
    const envoye = await envoyer('/api/auth/forgot-password', { email: email.trim().toLowerCase() });
    setOccupe(false);
    if (envoye?.ok) setEtape('envoye');
    else setErreur('forgotErr');
  }

  function prendreLien() {
    const lu = lireJetonReinitialisation(lien);
    if (!lu) return setErreur('lienInvalide');
    setErreur(null);
    setJeton(lu);
    setEtape('nouveau');
  }

  async function enregistrer() {
    if (motDePasse.length < LONGUEUR_MINIMALE) return setErreur('resetWeak');
    if (motDePasse !== confirmation) return setErreur('resetMismatch');
    setOccupe(true);
    const reponse = await envoyer('/api/auth/reset-password', { token: jeton, password: motDePasse });
    const resultat = (await reponse?.json().catch(() => null)) as {
      ok?: unknown;
      error?: string;
      email?: string;
    } | null;
    setOccupe(false);
    if (resultat?.ok === true) termine(resultat.email ?? '');
    else setErreur(REFUS[resultat?.error ?? ''] ?? 'resetFailed');
  }

  const suite = { email: demanderLien, envoye: prendreLien, nouveau: enregistrer }[etape];
  function soumettre(evenement: FormEvent) {
    evenement.preventDefault();
    if (occupe) return;
    setErreur(null);
    void suite();
  }

  const champLien = (
    <Champ libelle={t.lienLibelle} type="url" inputMode="url" value={lien} onChange={(e) => setLien(e.target.value)} />
  );
  const bouton = (texte: string) => <BoutonOccupe occupe={occupe} texte={texte} texteOccupe={t.sending} />;

  return (
    <form onSubmit={soumettre} className="mt-8 flex flex-col gap-5">
      {etape === 'email' && (
        <>
          <Titre texte={t.forgotText}>{t.forgotTitle}</Titre>
          <Champ
            libelle="E-mail"
            type="email"
            autoComplete="username"
            required
            value={email}
            onChange={(e) => setEmail(e.target.value)}
          />
          <Replie titre={t.collerLien}>
            {champLien}
            <button type="button" onClick={prendreLien} className={boutonSecond}>
              {t.continuer}
            </button>
          </Replie>
          {erreur && <Message ton="rose">{t[erreur]}</Message>}
          {bouton(t.send)}
        </>
      )}
      {etape === 'envoye' && (
        <>
          <Titre texte={t.sentText} gras={t.sentTitle}>
            {t.forgotTitle}
          </Titre>
          <Replie titre={t.collerLien} ouvert>
            {champLien}
          </Replie>
          {erreur && <Message ton="rose">{t[erreur]}</Message>}
          {bouton(t.continuer)}
        </>
      )}
      {etape === 'nouveau' && (
        <>
          <Titre texte={t.resetText}>{t.resetTitle}</Titre>
          <Champ
            libelle={t.newPwd}
            type="password"
            autoComplete="new-password"
            required
            value={motDePasse}
            onChange={(e) => setMotDePasse(e.target.value)}
          />
          <Champ
            libelle={t.confirmPwd}
            type="password"
            autoComplete="new-password"
            required
            value={confirmation}
            onChange={(e) => setConfirmation(e.target.value)}
          />
          {erreur && <Message ton="rose">{t[erreur]}</Message>}
          {bouton(t.resetSave)}
        </>
      )}
      <button type="button" onClick={fermer} className={`${boutonTexte} self-center`}>
        {t.cancel}
      </button>
    </form>
  );
}

/** What the site says of a refused password → the text that explains it. */
const REFUS: Readonly<Record<string, keyof TextesAppli['mdp'] | undefined>> = {
  expired: 'resetExpired',
  invalid: 'resetExpired',
  weak: 'resetWeak',
};

function envoyer(chemin: string, corps: object): Promise<Response | null> {
  const options = { method: 'POST', headers: { 'Content-Type': 'application/json' }, body: JSON.stringify(corps) };
  return timedFetch(chemin, options, LIMITE_MS).catch(() => null);
}

function Titre({ children, gras, texte }: { children: ReactNode; gras?: string; texte: string }) {
  return (
    <div>
      <h2 className="text-xl font-semibold">{children}</h2>
      {gras && <p className="mt-2 font-semibold">{gras}</p>}
      <p className="mt-1 text-muted">{texte}</p>
    </div>
  );
}

function Replie({ titre, ouvert, children }: { titre: string; ouvert?: boolean; children: ReactNode }) {
  return (
    <details open={ouvert}>
      <summary className={`${boutonTexte} -mx-2`}>{titre}</summary>
      <div className="mt-2 flex flex-col gap-3">{children}</div>
    </details>
  );
}
