/*
 * Turns the TOTP second factor of an account on and off. Enabling starts with an enrolment, whose
 * QR code Verification shows; it stores the hashed recovery codes, then checks the six digits, and
 * Codes shows the plain codes until they are confirmed as saved. The states inscription and codes
 * decide which of these steps is on screen. A note on the device holds the factor's id from before
 * the check until that confirmation, so that an app started again can tell that the codes may have
 * gone unread and make new ones.
 */
import { Download, ShieldCheck } from 'lucide-react';
import { useEffect, useEffectEvent, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { refusal } from '../../core/client/failure';
import { forget, keep, readKept } from '../../core/device-storage';
import { chiffresSeuls } from '../../core/text/digits';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { direSansFichier, ouvrirFichier } from '../../phone/files';
import { BoutonOccupe } from '../../ui/busy-button';
import { SectionCard } from '../../ui/cards';
import { boutonPrincipal, boutonSecond, boutonSecondPetit } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { BoutonCopier } from '../../ui/copy-button';
import { Dialogue } from '../../ui/dialog';
import { Champ } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { generateRecoveryCodes, saveRecoveryCodes } from './recovery-codes';
import {
  activeFactor,
  enrollTotp,
  listMfaFactors,
  unenrollMfaFactor,
  verifyTotpCode,
  type TotpEnrollment,
} from './two-factor-service';
import { TWO_FACTOR_TEXTS } from './two-factor-texts';

/** What the authenticator calls this account. */
const NOM = 'Nuvrel';
/** The factor whose recovery codes were not put in a safe place yet. */
const CODES_A_LIRE = 'nuvrel:mfa-codes-unread';

/** The second factor of the account that is signed in. */
export function TwoFactorCard({ user }: { user: AuthUser }) {
  const t = TWO_FACTOR_TEXTS[useLangueAppli()];
  const etat = useDonnees(listMfaFactors, [user.id], ['profiles']);
  const envoi = useEnvoi();
  // Stays set while the codes are shown, which keeps perdus false during the whole enrolment.
  const [inscription, setInscription] = useState<TotpEnrollment | null>(null);
  // The plain codes, in memory only; not null exactly while they are on screen.
  const [codes, setCodes] = useState<string[] | null>(null);
  // Undefined until the list has been read, so nothing is replaced while it is unknown whether a
  // factor exists.
  const facteur = etat.donnees && activeFactor(etat.donnees);

  /** The phone has ended the app while the codes stood there. They are kept nowhere: new ones take their place. */
  const perdus = !!facteur && !inscription && !codes && readKept(CODES_A_LIRE) === facteur.id;
  // An effect event sees the current user and envoi without making them dependencies, so the
  // effect below follows perdus alone.
  const remplacer = useEffectEvent(() => {
    const nouveaux = generateRecoveryCodes();
    // The new codes appear only once their hashes are stored, for until then they would open
    // nothing. If storing fails, the device note stays and the next mount tries again.
    return envoi.envoyer(() => saveRecoveryCodes(user.id, nouveaux), { reussi: () => setCodes(nouveaux) });
  });
  useEffect(() => {
    // Success sets codes, which turns perdus false again, so this doesn't repeat itself.
    if (perdus) void remplacer();
  }, [perdus]);

  const commencer = () =>
    envoi.envoyer(() => enrollTotp(NOM), {
      dit: '', // nothing is active yet
      // Opens Verification, since codes is still null at this point.
      reussi: ({ data }) => setInscription(data),
      echec: 'Erreur enrôlement',
    });

  async function desactiver(factorId: string) {
    if (!(await confirmer({ titre: t.disableConfirm, bouton: t.disable }))) return;
    await envoi.envoyer(() => unenrollMfaFactor(factorId), {
      dit: t.disabledOk,
      // Takes the factor out of the list at hand, so the title and button change without a new
      // read. The list is there, as the button is rendered only with it.
      reussi: () => etat.anticiper(etat.donnees!.filter(({ id }) => id !== factorId)),
      echec: t.disableError,
    });
  }

  return (
    <SectionCard title={facteur ? t.enabledTitle : t.title} icon={ShieldCheck}>
      <div className="flex flex-col items-start gap-3">
        {etat.erreur && <LigneErreur recharger={etat.recharger} />}
        {!etat.donnees && !etat.erreur && <Chargement texte={t.loading} />}
        {etat.donnees && (
          <>
            <p className="text-sm text-muted">{facteur ? t.protectedBy(facteur.friendly_name || 'TOTP') : t.intro}</p>
            {!inscription && envoi.message}
            <BoutonOccupe
              type="button"
              occupe={envoi.occupe}
              texte={facteur ? t.disable : t.enable}
              texteOccupe={facteur ? t.disable : t.enable}
              className={boutonSecond}
              onClick={() => (facteur ? desactiver(facteur.id) : commencer())}
            />
          </>
        )}
      </div>
      {inscription && !codes && (
        <Verification
          user={user}
          inscription={inscription}
          fermer={() => {
            // Has to be cleared here: perdus can't become true while an enrolment is open.
            setInscription(null);
            // If it did count, the new list holds the factor, the device note still names it and
            // perdus turns true: remplacer then makes and shows new codes.
            void etat.recharger(); // a code whose answer was lost may have counted
          }}
          verifie={(nouveaux) => {
            const { factorId: id } = inscription;
            // Adds the factor in the shape the list has, now verified, so the card shows it as
            // active without another read. NOM is the name that protectedBy then displays.
            etat.anticiper([{ id, factor_type: 'totp', status: 'verified', friendly_name: NOM }, ...etat.donnees!]);
            // Swaps Verification for Codes; inscription stays until those are closed.
            setCodes(nouveaux);
          }}
        />
      )}
      {codes && (
        <Codes
          codes={codes}
          email={user.email}
          fermer={() => {
            // Must go before both states are emptied. With the note still there, the next render
            // would find perdus true and replace the codes that were just saved.
            forget(CODES_A_LIRE);
            setCodes(null);
            setInscription(null);
            // Shown only now, because the card hides its message while an enrolment is open.
            envoi.dire('emerald', t.enabledOk);
          }}
        />
      )}
    </SectionCard>
  );
}

interface VerificationProps {
  user: AuthUser;
  inscription: TotpEnrollment;
  fermer: () => void;
  /**
   * Called only after the code was accepted, with the plain codes whose hashes are already stored.
   */
  verifie: (codes: string[]) => void;
}

function Verification({ user, inscription, fermer, verifie }: VerificationProps) {
  const t = TWO_FACTOR_TEXTS[useLangueAppli()];
  // Separate from the card's own, so a wrong code is reported in the dialog.
  const envoi = useEnvoi();
  const [code, setCode] = useState('');
  // Made once when the dialog opens, not at each typed digit. Each try stores these same codes
  // again, so those shown at the end are the ones that work.
  const [codes] = useState(() => generateRecoveryCodes());

  async function activer() {
    // The field keeps digits only and cuts after six, so just a shorter entry ends here: "12 34"
    // becomes "1234" and is refused.
    if (code.length !== 6) return envoi.dire('rose', t.codeRequired);
    await envoi.envoyer(
      async () => {
        const { factorId } = inscription;
        // Another phone may have begun anew: its codes stay.
        if (!(await listMfaFactors()).some(({ id }) => id === factorId)) return refusal(t.replaced, 'replaced');
        // The codes first: there is never a factor without codes that work.
        const gardes = await saveRecoveryCodes(user.id, codes);
        // Written before the check, since the app may end between an accepted code and the display
        // of the codes. Should the check fail, the note does nothing: perdus also needs an active
        // factor with this id.
        keep(CODES_A_LIRE, factorId);
        // When the hashes could not be stored, that failure is the answer and the code isn't sent
        // at all.
        return gardes.success ? verifyTotpCode(factorId, code) : gardes;
      },
      {
        reussi: () => verifie(codes),
        // A wrong code gets its own text. Other failures keep theirs, with the same text in
        // reserve for one that has none.
        echec: (echec) => (echec.code === 'mfa_verification_failed' ? t.codeInvalid : echec.error || t.codeInvalid),
      },
    );
  }

  return (
    <Formulaire envoyer={activer}>
      <Dialogue
        titre={t.title}
        fermer={fermer}
        envoi={envoi}
        annuler={t.cancel}
        pied={
          <BoutonOccupe
            occupe={envoi.occupe}
            disabled={code.length !== 6}
            texte={t.verifyEnable}
            texteOccupe={t.verifyEnable}
          />
        }
      >
        <div className="flex flex-col gap-4">
          <div>
            <h3 className="font-semibold">{t.step1}</h3>
            <p className="text-sm text-muted">{t.step1Hint}</p>
          </div>
          <img src={inscription.qrCode} alt={t.qrAlt} className="size-44 self-center" />
          <div>
            <h3 className="text-sm font-semibold">{t.orManual}</h3>
            <div className="flex items-center gap-3">
              <code dir="ltr" className="min-w-0 flex-1 font-sans break-all select-all">
                {inscription.secret}
              </code>
              <BoutonCopier contenu={inscription.secret} texte={t.copy} fait={t.copied} className={boutonSecondPetit} />
            </div>
          </div>
          <Champ
            libelle={t.step2}
            required
            inputMode="numeric"
            autoComplete="one-time-code"
            dir="ltr"
            placeholder="123456"
            value={code}
            onChange={(e) => setCode(chiffresSeuls(e.target.value).slice(0, 6))}
          />
        </div>
      </Dialogue>
    </Formulaire>
  );
}

/** They are shown this once: only the button that says so closes them. */
function Codes({ codes, email, fermer }: { codes: string[]; email: string; fermer: () => void }) {
  const t = TWO_FACTOR_TEXTS[useLangueAppli()];

  function telecharger() {
    // One code per line under the header, ending in a line break.
    const texte = `${t.codesFileHeader}\n${codes.join('\n')}\n`;
    // The address in the name keeps the files of several accounts apart.
    const fichier = new File([texte], `nuvrel-recovery-codes-${email}.txt`, { type: 'text/plain' });
    // A failure is only reported; the dialog stays open, and the codes can still be copied.
    void ouvrirFichier(() => fichier).catch(direSansFichier);
  }

  // The empty echap makes Escape do nothing. Closing deletes the device note, and after that these
  // codes can't be brought back.
  return (
    <Dialogue
      titre={t.savedCodesTitle}
      fermer={fermer}
      echap={() => {}}
      question
      pied={
        <button type="button" className={`${boutonPrincipal} w-full`} onClick={fermer}>
          {t.iSaved}
        </button>
      }
    >
      <div className="flex flex-col gap-4">
        <p className="text-muted">{t.savedCodesHint}</p>
        <ul dir="ltr" className="grid grid-cols-2 gap-px overflow-hidden rounded-card border border-line bg-line">
          {codes.map((code) => (
            <li key={code} className="bg-surface px-2 py-2.5 text-center font-semibold select-all">
              {code}
            </li>
          ))}
        </ul>
        <div className="flex flex-wrap gap-2 *:flex-1">
          <BoutonCopier contenu={codes.join('\n')} texte={t.copy} fait={t.copied} />
          <button type="button" className={boutonSecond} onClick={telecharger}>
            <Download />
            {t.downloadTxt}
          </button>
        </div>
      </div>
    </Dialogue>
  );
}
