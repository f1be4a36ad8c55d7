/*
 * Settings card that shows a user's calendar address and can replace it. The address is derived
 * from the loaded token, so loading, copying, opening and renewing all hang on that one value.
 * Renewal asks for confirmation, sends the request and feeds the new token back into the same
 * state, from which the address is built again.
 */
import { CalendarPlus, RotateCw } from 'lucide-react';
import type { AuthUser } from '../../core/auth/auth-user';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { siteDuRole } from '../../phone/site-addresses';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonTexte } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { BoutonCopier } from '../../ui/copy-button';
import { Champ } from '../../ui/field';
import { Repliable } from '../../ui/folding';
import { EtatListe } from '../../ui/list-state';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { SettingCard, type SettingProps } from '../profile/setting-card';
import { fetchCalendarToken, renewCalendarToken } from './calendar-service';
import { CALENDAR_TEXTS } from './calendar-texts';

/** The address with which calendar programs follow a user's lessons. */
export function CalendarLinkCard({ user, plie }: SettingProps & { user: AuthUser }) {
  const t = CALENDAR_TEXTS[useLangueAppli()];
  const etat = useDonnees(() => fetchCalendarToken(user.id), [user.id], ['calendar_tokens']);
  const envoi = useEnvoi();
  // Empty until a token is there, which also hides the instructions and the renewal below. With
  // one it is the site of the user's role, then `/api/calendar/` and the token, so the token is
  // the only part that a renewal changes.
  const adresse = etat.donnees ? `${siteDuRole(user.role)}/api/calendar/${etat.donnees}` : '';

  // Nothing is sent unless the user confirms. On success the returned token goes straight into
  // `etat`; without that step the card would go on offering the previous address to copy.
  async function renouveler() {
    if (!(await confirmer({ titre: t.regen, texte: t.regenConfirm, bouton: t.regen }))) return;
    await envoi.envoyer(() => renewCalendarToken(user.id), { reussi: ({ data }) => etat.anticiper(data) });
  }

  // The field is read-only but selects its whole content on focus, so the address can also be
  // copied by hand. The list state wraps only the address and its buttons; the part after it
  // depends on `adresse` instead. `envoi` supplies both the message above the renewal button and
  // its busy state, so a failed request is reported where it was made.
  return (
    <SettingCard plie={plie} title={t.title} icon={CalendarPlus} padded={false}>
      <div className={`flex flex-col gap-3 px-4 pb-4 ${plie ? '' : 'pt-4'}`}>
        <p className="text-sm text-muted">{t.intro}</p>
        <EtatListe etat={etat}>
          <Champ libelle={t.linkLabel} type="url" readOnly value={adresse} onFocus={(e) => e.currentTarget.select()} />
          <div className="flex flex-wrap items-center gap-x-3 gap-y-2">
            <BoutonCopier contenu={adresse} texte={t.copy} fait={t.copied} />
            <a href={adresse} className={boutonTexte}>
              {t.open}
            </a>
          </div>
        </EtatListe>
      </div>
      {adresse && (
        <>
          <div className="border-y border-line">
            <Repliable titre={t.howTitle}>
              <ul className="flex list-disc flex-col gap-2 ps-5 text-sm">
                {[t.howGoogle, t.howApple, t.howOutlook].map((ligne) => (
                  <li key={ligne}>{ligne}</li>
                ))}
              </ul>
              <p className="mt-2 text-sm text-muted">{t.refreshNote}</p>
            </Repliable>
          </div>
          <div className="flex flex-col items-start gap-2 p-4">
            <p className="text-sm text-muted">{t.regenHint}</p>
            {envoi.message}
            <BoutonOccupe
              type="button"
              occupe={envoi.occupe}
              icone={<RotateCw />}
              texte={t.regen}
              texteOccupe={t.regen}
              className={`${boutonTexte} -mx-2`}
              onClick={renouveler}
            />
          </div>
        </>
      )}
    </SettingCard>
  );
}
