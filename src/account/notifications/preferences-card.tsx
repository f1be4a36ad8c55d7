/*
 * Shows a card with one switch per notification category and saves what the user changes. The
 * stored preferences are loaded for the user, and touched switches are kept apart from them and
 * laid over them for display. Nothing is written until the save button is pressed; a successful
 * save turns the displayed values into the loaded ones and forgets the touches.
 */
import { Bell } from 'lucide-react';
import { useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonTexte } from '../../ui/classes';
import { EtatListe } from '../../ui/list-state';
import { Interrupteur } from '../../ui/switch';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { SettingCard, type SettingProps } from '../profile/setting-card';
import {
  allCategories,
  fetchNotificationPrefs,
  NOTIFICATION_CATEGORIES,
  saveNotificationPrefs,
  type NotificationPrefs,
} from './preferences';
import { CATEGORY_TEXTS, NOTIFICATION_PREFS_TEXTS } from './preferences-texts';

const LU_MS = 4_000;

export function NotificationPrefsCard({ user, plie }: SettingProps & { user: AuthUser }) {
  const langue = useLangueAppli();
  const t = NOTIFICATION_PREFS_TEXTS[langue];
  const categories = textPicker(CATEGORY_TEXTS, langue);
  const etat = useDonnees(() => fetchNotificationPrefs(user.id), [user.id], ['profiles']);
  const envoi = useEnvoi();
  /** The switches that were touched and not yet saved; all others follow the profile. */
  const [choix, setChoix] = useState<Partial<NotificationPrefs>>({});
  // Stays empty until the preferences are loaded, which keeps the form hidden and so prevents a
  // save made from guesses. If `support_reply` was loaded as true and `choix` holds it as false,
  // the switch shows false while the other seven follow the profile.
  const prefs = etat.donnees && { ...etat.donnees, ...choix };

  async function enregistrer() {
    // `etat.donnees` is present here because the button is drawn only when `prefs` is. The touches
    // travel separately, so that the save can lay them over what the profile holds at that moment.
    await envoi.envoyer(() => saveNotificationPrefs(user.id, etat.donnees!, choix), {
      reussi: () => {
        // Must go with the reset of `choix`: emptying it alone would make the switches fall back
        // to the values loaded before the save.
        etat.anticiper(prefs!);
        setChoix({});
        envoi.dire('emerald', t.saved, LU_MS);
      },
    });
  }

  // The two buttons for all categories replace `choix` with all eight keys, dropping earlier
  // touches, while a single switch adds its key to those already there. The fieldset is disabled
  // during a save, because a switch touched then would be lost when success empties `choix`.
  return (
    <SettingCard plie={plie} title={t.title} icon={Bell} padded={false}>
      <p className={`px-4 text-sm text-muted ${plie ? '' : 'pt-4'}`}>{t.intro}</p>
      <div className="px-4">
        <EtatListe etat={etat}>{null}</EtatListe>
      </div>
      {prefs && (
        <fieldset disabled={envoi.occupe} className="min-w-0">
          <div className="flex flex-wrap gap-x-4 px-2">
            {[true, false].map((voulu) => (
              <button
                key={String(voulu)}
                type="button"
                className={boutonTexte}
                onClick={() => setChoix(allCategories(voulu))}
              >
                {voulu ? t.enableAll : t.disableAll}
              </button>
            ))}
          </div>
          <div className="divide-y divide-line border-y border-line">
            {NOTIFICATION_CATEGORIES.map((categorie) => {
              const [titre, quand] = categories[categorie];
              return (
                <Interrupteur
                  key={categorie}
                  libelle={titre}
                  aide={quand}
                  checked={prefs[categorie]}
                  onChange={(e) => setChoix({ ...choix, [categorie]: e.target.checked })}
                />
              );
            })}
          </div>
          <div className="flex flex-col gap-3 p-4">
            {envoi.message}
            <BoutonOccupe
              type="button"
              occupe={envoi.occupe}
              texte={t.save}
              texteOccupe={t.saving}
              onClick={enregistrer}
            />
          </div>
        </fieldset>
      )}
    </SettingCard>
  );
}
