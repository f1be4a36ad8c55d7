/*
 * Shows a button that unfolds into a form with two password fields, checks them on the spot and
 * hands the new password to changePassword. Both the local checks and the refusals of the sign-in
 * service are turned into keys of PROFILE_TEXTS, so they end in the same translated texts. A local
 * problem also names the field to mark and stops the sending. What was typed lives in the
 * component's state alone and is emptied on cancel and after success.
 */
import { KeyRound } from 'lucide-react';
import { useState } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { boutonSecond, boutonTexte } from '../../ui/classes';
import { ChampMotDePasse } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { useEnvoi } from '../../ui/use-envoi';
import { PROFILE_TEXTS } from '../profile/profile-texts';
import { changePassword } from './change-password';

/**
 * Compared with the string's length, so in UTF-16 units, where many emoji count as two; the upper
 * limit is in bytes.
 */
const LE_MOINS = 8;
/** More bytes the sign-in service doesn't take: 36 Arabic letters. */
const LE_PLUS_OCTETS = 72;

/**
 * Lists only keys whose text is a plain string. With keyof, the function under "changed" would
 * come in and t[…] would no longer be a string.
 */
type Probleme = 'pwdTooShort' | 'pwdTooLong' | 'pwdWeak' | 'pwdMismatch' | 'pwdSame' | 'pwdSignInAgain';

/** What the sign-in service refuses → the text that explains it. */
const REFUS: Readonly<Record<string, Probleme | undefined>> = {
  weak_password: 'pwdWeak',
  validation_failed: 'pwdTooLong',
  same_password: 'pwdSame',
  reauthentication_needed: 'pwdSignInAgain',
};

/** Changes the password of the account that is signed in. */
export function PasswordCard() {
  const { t: site } = useLang();
  const t = PROFILE_TEXTS[useLangueAppli()];
  // Its message is rendered both in the form and beside the button, so the word of success
  // outlives the form.
  const envoi = useEnvoi();
  const [ouvert, setOuvert] = useState(false);
  const [nouveau, setNouveau] = useState('');
  const [confirmation, setConfirmation] = useState('');
  // Holds the name attributes of the fields to mark; they must match those of the inputs below.
  const [marques, setMarques] = useState<string[]>([]);

  // Leaves the message alone, since it also runs after a success that has to stay readable.
  function fermer() {
    setOuvert(false);
    setNouveau('');
    setConfirmation('');
    setMarques([]);
  }

  // Gives the first problem with the field it belongs to. Length comes before the comparison, so
  // two equal but short entries are called too short.
  function probleme(): [Probleme, string] | null {
    if (nouveau.length < LE_MOINS) return ['pwdTooShort', 'nouveau'];
    // 40 Arabic letters have a length of 40 but take 80 bytes, so length alone would let them
    // through.
    if (new TextEncoder().encode(nouveau).length > LE_PLUS_OCTETS) return ['pwdTooLong', 'nouveau'];
    return nouveau === confirmation ? null : ['pwdMismatch', 'confirmation'];
  }

  async function enregistrer() {
    const manque = probleme();
    // Set at each try, which also takes away the mark of a problem solved since.
    setMarques(manque ? [manque[1]] : []);
    if (manque) return envoi.dire('rose', t[manque[0]]);
    await envoi.envoyer(() => changePassword(nouveau), {
      dit: site('stu.prof.saved'),
      reussi: fermer,
      echec: ({ code, error }) => {
        // A code without an entry in REFUS, such as "unavailable", falls back to the failure's own
        // error.
        const texte = REFUS[code];
        return texte ? t[texte] : error;
      },
    });
  }

  return (
    <SectionCard title={site('stu.prof.password')} icon={KeyRound}>
      <div className="flex flex-col items-start gap-4">
        {ouvert ? (
          <Formulaire envoyer={enregistrer} marques={marques}>
            <fieldset disabled={envoi.occupe} className="flex w-full min-w-0 flex-col gap-4">
              <ChampMotDePasse
                libelle={site('stu.prof.newPwd')}
                name="nouveau"
                required
                autoComplete="new-password"
                value={nouveau}
                onChange={(e) => setNouveau(e.target.value)}
              />
              <ChampMotDePasse
                libelle={site('stu.prof.confirmPwd')}
                name="confirmation"
                required
                autoComplete="new-password"
                value={confirmation}
                onChange={(e) => setConfirmation(e.target.value)}
              />
              {envoi.message}
              <div className="flex gap-3">
                <button type="button" className={boutonTexte} onClick={fermer}>
                  {site('btn.cancel')}
                </button>
                <div className="grid flex-1">
                  <BoutonOccupe
                    occupe={envoi.occupe}
                    disabled={!nouveau || !confirmation}
                    texte={site('btn.save')}
                    texteOccupe={site('btn.loading')}
                  />
                </div>
              </div>
            </fieldset>
          </Formulaire>
        ) : (
          <>
            {envoi.message}
            <button
              type="button"
              className={boutonSecond}
              onClick={() => {
                // Removes what the last try left, so the form doesn't open under an old message.
                envoi.dire(null);
                setOuvert(true);
              }}
            >
              {site('stu.prof.password')}
            </button>
          </>
        )}
      </div>
    </SectionCard>
  );
}
