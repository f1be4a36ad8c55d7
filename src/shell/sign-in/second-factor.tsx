/*
 * Runs the second step of a sign-in as one form with two modes, chosen by `secours`: the
 * authenticator's code or a recovery code. Submitting the form and typing the sixth digit both
 * lead to `envoyer`, which checks the input, calls `finishLogin` and sorts its outcome. Most
 * failures stay here as a message; 'expired' and 'closed' go to the parent through `revenir`.
 * Success changes no view here.
 */
import { useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { useAuth } from '../../core/auth/auth-context';
import type { LoginOutcome } from '../../core/auth/sign-in';
import { chiffresLatins, chiffresSeuls } from '../../core/text/digits';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonTexte } from '../../ui/classes';
import { Champ } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { SECOND_FACTOR_TEXTS } from './second-factor-texts';

/** The account's own language comes with the sign-in. */
const A_REACTIVER = Object.fromEntries(
  Object.entries(SECOND_FACTOR_TEXTS).map(([langue, { aReactiver }]) => [langue, aReactiver]),
);

/** "k7m2q9xt4b" → "K7M2Q-9XT4B" */
function codeDeSecours(saisi: string): string {
  // `chiffresLatins` has to come before the filter, which drops whatever is not 0-9 or A-Z by
  // then. Spaces and hyphens go too, so "k7m2q 9xt4b" and "K7M2Q-9XT4B" give the same code.
  const signes = chiffresLatins(saisi)
    .toUpperCase()
    .replace(/[^0-9A-Z]/g, '');
  // The hyphen follows the fifth sign whatever the length: "K7M2" becomes "K7M2-". Length is not
  // checked here.
  return `${signes.slice(0, 5)}-${signes.slice(5)}`;
}

/** After the password: the code of the authenticator, or a recovery code where the phone is lost. */
export function SecondFactor({ revenir }: { revenir: (issue?: LoginOutcome) => void }) {
  const { finishLogin } = useAuth();
  const app = useTextesAppli();
  const t = SECOND_FACTOR_TEXTS[useLangueAppli()];
  const [secours, setSecours] = useState(false);
  const [code, setCode] = useState('');
  const [occupe, setOccupe] = useState(false);
  // The text itself, not a code. Only the two wrong-code texts mark the field; a network or
  // service message leaves it unmarked.
  const [erreur, setErreur] = useState<string | null>(null);

  // The field passes `saisi` itself because `setCode` takes effect at the next render: at the
  // sixth digit, `code` here still holds the old value.
  async function envoyer(saisi = code) {
    if (occupe) return;
    setErreur(null);
    // An `onLine` of false is enough to stop, but true doesn't prove that the server can be
    // reached, hence 'unreached' below.
    if (!navigator.onLine) return setErreur(app.pasDeReseau);
    // "12345" sent with Enter is refused here without a request. A recovery code only has to be
    // more than blanks.
    if (secours ? !saisi.trim() : saisi.length !== 6) return setErreur(secours ? t.secoursFaux : t.codeFaux);
    setOccupe(true);
    const issue = await finishLogin(secours ? codeDeSecours(saisi) : saisi, secours ? 'recovery' : 'code');
    setOccupe(false);
    if (issue === 'done' && secours) afficherAlerte(A_REACTIVER, { auDebut: true });
    // The parent gets the reason here, whereas the cancel button calls `revenir` without one.
    if (issue === 'expired' || issue === 'closed') revenir(issue);
    if (issue === 'unreached') setErreur(app.pasDeReseau);
    if (issue === 'busy') setErreur(app.tropDeConnexions);
    if (issue === 'down') setErreur(app.serviceEnPanne);
    if (issue === 'incomplete') setErreur(issue);
    if (issue === 'refused') setErreur(secours ? t.secoursFaux : t.codeFaux);
    // The next try has another code. One copied from paper may have a single wrong letter.
    if (!secours && (issue === 'refused' || issue === 'busy')) setCode('');
  }

  // Code and error belong to the mode being left. The buttons that call this are disabled during a
  // request, so the mode stays put until the answer.
  function passer(versSecours: boolean) {
    setSecours(versSecours);
    setCode('');
    setErreur(null);
  }

  // Shared by both fields. Their different `key`s make React mount a new input on a switch, so
  // `autoFocus` acts again and no browser state carries over.
  const champ = { name: 'code', value: code, readOnly: occupe, autoFocus: true, dir: 'ltr', required: true };
  return (
    <div className="mt-8 flex flex-col gap-5 court:mt-4 court:gap-4">
      <Formulaire envoyer={() => envoyer()} marques={erreur === t.codeFaux || erreur === t.secoursFaux ? ['code'] : []}>
        <p className="text-center text-balance text-muted">{secours ? t.secoursInvite : t.codeInvite}</p>
        {secours ? (
          <Champ
            {...champ}
            key="secours"
            libelle={t.secours}
            autoComplete="off"
            autoCapitalize="characters"
            spellCheck={false}
            onChange={(e) => setCode(e.target.value)}
          />
        ) : (
          <Champ
            {...champ}
            key="code"
            libelle={t.code}
            inputMode="numeric"
            autoComplete="one-time-code"
            onChange={(e) => {
              // Cutting comes after `chiffresSeuls`, so a pasted "123 456" keeps its six digits; a
              // `maxLength` of 6 would count the space.
              const saisi = chiffresSeuls(e.target.value).slice(0, 6);
              setCode(saisi);
              // A seventh digit is cut off and leaves `saisi` equal to `code`, so the same code
              // isn't sent twice.
              if (saisi.length === 6 && saisi !== code) void envoyer(saisi);
            }}
          />
        )}
        {erreur && <Message ton="rose">{erreur}</Message>}
        <BoutonOccupe occupe={occupe} texte={app.seConnecter} texteOccupe={app.connexionEnCours} />
      </Formulaire>
      <div className="flex flex-wrap justify-between gap-x-4">
        <button
          type="button"
          disabled={occupe}
          className={boutonTexte}
          onClick={() => (secours ? passer(false) : revenir())}
        >
          {secours ? app.retour : app.mdp.cancel}
        </button>
        {!secours && (
          <button type="button" disabled={occupe} className={boutonTexte} onClick={() => passer(true)}>
            {t.telephonePerdu}
          </button>
        )}
      </div>
    </div>
  );
}
