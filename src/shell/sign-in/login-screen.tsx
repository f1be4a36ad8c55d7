/*
 * Signs the user in, and shows one of three things in the same place: the password reset if
 * `oubli` is set, else the second factor if `codeDu` is, else the form. The address, the password
 * and the error live in this component, so they outlast a visit to the other two. A successful
 * sign-in changes nothing here: the root replaces this screen once the auth context has a user.
 */
import { Globe } from 'lucide-react';
import { Suspense, useState, type FormEvent } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import { signInExpired } from '../../core/client/stored-sign-in';
import { chiffresLatins } from '../../core/text/digits';
import { NOMS_LANGUES } from '../../l10n/langue';
import { useChoisirLangue, useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { Annonces } from '../../ui/announce';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonTexte } from '../../ui/classes';
import { Champ, ChampMotDePasse } from '../../ui/field';
import { ChoixLangue } from '../../ui/language-select';
import { PartieAttendue } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { surDemande } from '../../ui/on-demand';
import { LogoAppli, NomMarque } from '../brand';

/**
 * `surDemande` is given a module with a `default`, so the named export is put under that name.
 * Neither part is needed for an ordinary sign-in.
 */
const PasswordReset = surDemande(() => import('./password-reset').then((m) => ({ default: m.PasswordReset })));
const SecondFactor = surDemande(() => import('./second-factor').then((m) => ({ default: m.SecondFactor })));

/**
 * From an outcome of `login` to the key of its text. A refused and a closed sign-in read the same
 * to the user.
 */
const ERREURS = {
  refused: 'identifiantsFaux',
  closed: 'identifiantsFaux',
  busy: 'tropDeConnexions',
  down: 'serviceEnPanne',
  unreached: 'pasDeReseau',
  incomplete: 'incomplete',
} as const;

/** `preparer` loads what comes after the sign-in, while the user types. */
export function LoginScreen({ preparer }: { preparer: () => void }) {
  const { login } = useAuth();
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const choisir = useChoisirLangue();
  const [email, setEmail] = useState('');
  const [motDePasse, setMotDePasse] = useState('');
  const [occupe, setOccupe] = useState(false);
  const [erreur, setErreur] = useState<(typeof ERREURS)[keyof typeof ERREURS] | null>(null);
  const [oubli, setOubli] = useState(false);
  const [change, setChange] = useState(false);
  // Read once, when the screen appears: the notice doesn't depend on what the store says later.
  const [expiree] = useState(signInExpired);
  /** The password was right, the code of the second factor is due. */
  const [codeDu, setCodeDu] = useState(false);

  async function entrer(evenement: FormEvent) {
    evenement.preventDefault();
    // Enter can submit the form again while the first request is still under way.
    if (occupe) return;
    setErreur(null);
    // Being offline is told at once, without a request. `onLine` may be true with no way through,
    // which is why "unreached" exists as well.
    if (!navigator.onLine) return setErreur('pasDeReseau');
    setOccupe(true);
    // Spaces around the address are dropped, but the password goes as typed, since they may belong
    // to it.
    let issue = await login(email.trim(), motDePasse);
    // The office writes passwords with 0 to 9; on an Arabic keyboard their digits are others, and dots hide it.
    const latin = chiffresLatins(motDePasse);
    // The typed form goes first, so a password that really holds such digits still works. The
    // second try needs a refusal and a text that the conversion changed: "١٢٣" is tried again as
    // "123", while a refused "123" costs one request only.
    if (issue === 'refused' && latin !== motDePasse) issue = await login(email.trim(), latin);
    setOccupe(false);
    // "code" swaps the form for the second factor. "done" and "expired" leave no error; the type
    // checks that each other outcome has its entry in ERREURS.
    if (issue === 'code') setCodeDu(true);
    else if (issue !== 'done' && issue !== 'expired') setErreur(ERREURS[issue]);
  }

  // Clears the error first, or it would still stand there on the way back.
  function ouvrirOubli() {
    setErreur(null);
    setOubli(true);
  }

  // The reset may have been for another account than the address typed here, so the site's address
  // replaces it; an empty one means that it wasn't told, and the typed one stays. The password
  // field is emptied because it may hold the old one.
  function termine(adresse: string) {
    setOubli(false);
    setChange(true);
    if (adresse) setEmail(adresse);
    setMotDePasse('');
  }

  // React's `onFocus` bubbles, so `preparer` runs each time a field or button of the form takes
  // the focus, and has to bear repeated calls. One message shows at a time: an error hides both
  // notices, and a finished reset hides the one about the expired sign-in.
  return (
    <main className="mx-auto flex min-h-dvh max-w-md flex-col px-6 pt-[calc(1.5rem+env(safe-area-inset-top))] pb-[calc(1rem+env(safe-area-inset-bottom))]">
      <Annonces />
      <div className="headpiece khatam flex flex-col items-center px-6 pt-14 pb-10 court:py-5">
        <LogoAppli className="size-16 court:size-10" />
        <h1 className="mt-5 flex flex-col-reverse items-center gap-1.5 text-center court:mt-2">
          <NomMarque arabe="text-2xl font-semibold" latin="text-sm font-semibold text-blue-line" />
        </h1>
      </div>

      {oubli ? (
        <Suspense fallback={<PartieAttendue />}>
          <PasswordReset adresse={email} revenir={() => setOubli(false)} termine={termine} />
        </Suspense>
      ) : codeDu ? (
        <Suspense fallback={<PartieAttendue />}>
          <SecondFactor
            revenir={(issue) => {
              // Any way back leads to the form, with the address and password still filled in.
              // Only "closed" brings a message along.
              setCodeDu(false);
              if (issue === 'closed') setErreur(ERREURS.closed);
            }}
          />
        </Suspense>
      ) : (
        <form onSubmit={entrer} onFocus={preparer} className="mt-8 flex flex-col gap-5 court:mt-4 court:gap-4">
          <p className="text-center text-balance text-muted">{t.connexionInvite}</p>
          <Champ
            libelle={t.email}
            type="email"
            autoComplete="username"
            required
            value={email}
            onChange={(e) => setEmail(e.target.value)}
          />
          <ChampMotDePasse
            libelle={t.motDePasse}
            autoComplete="current-password"
            required
            value={motDePasse}
            onChange={(e) => setMotDePasse(e.target.value)}
          />
          {expiree && !change && !erreur && (
            <Message ton="amber" nouveau>
              {t.raisons.missing_auth}
            </Message>
          )}
          {change && !erreur && (
            <Message ton="emerald" nouveau>
              {t.mdp.resetDone}
            </Message>
          )}
          {erreur && <Message ton="rose">{erreur === 'incomplete' ? erreur : t[erreur]}</Message>}
          <BoutonOccupe occupe={occupe} texte={t.seConnecter} texteOccupe={t.connexionEnCours} />
          <button type="button" onClick={ouvrirOubli} className={`${boutonTexte} self-center`}>
            {t.mdp.forgotTitle}
          </button>
        </form>
      )}

      <div className="mt-auto flex justify-center pt-6">
        <ChoixLangue choisir={(choix) => void choisir(choix).catch(() => setErreur('incomplete'))}>
          <Globe className="text-muted" />
          <span className="font-normal text-muted">{t.langue}</span>
          {NOMS_LANGUES[langue]}
        </ChoixLangue>
      </div>
    </main>
  );
}
