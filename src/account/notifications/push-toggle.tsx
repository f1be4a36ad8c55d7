/*
 * Lets a user turn push notifications on or off for the browser in use, and send a test once they
 * are on. It first works out which card applies: none on the phone, then no support, then
 * permission refused, and otherwise the switch. Turning on or off goes through the web push
 * module, after which the permission is read again. Both actions share one sending state, so they
 * never run side by side from the buttons.
 */
import { BellRing } from 'lucide-react';
import { useEffect, useState } from 'react';
import type { AuthUser } from '../../core/auth/auth-user';
import { askSite } from '../../core/client/ask-site';
import { siteResult } from '../../core/notifications/create-notifications';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { surTelephone } from '../../phone/phone';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecond, boutonTexte } from '../../ui/classes';
import { useEnvoi } from '../../ui/use-envoi';
import { SettingCard, type SettingProps } from '../profile/setting-card';
import { PUSH_TEXTS } from './push-texts';
import {
  disablePush,
  enablePush,
  isIosDevice,
  isPushSubscribed,
  isPushSupported,
  isStandaloneDisplay,
  pushPermission,
} from './web-push';

/** Messages to this browser. The phone's package has its own, and no such card. */
export function PushToggle({ user, plie }: SettingProps & { user: AuthUser }) {
  const t = PUSH_TEXTS[useLangueAppli()];
  // The function is passed uncalled, so React runs it for the first render only; later readings
  // are made in `basculer`.
  const [permission, setPermission] = useState(pushPermission);
  const [abonne, setAbonne] = useState(false);
  const envoi = useEnvoi();
  useEffect(() => {
    // Until this answers, the card shows notifications as off. A failed lookup also gives false,
    // so the promise needs no catch.
    void isPushSubscribed().then(setAbonne);
  }, []);
  // Must stay below the hooks: React needs them called in the same order on each render.
  if (surTelephone()) return null;

  const iphone = isIosDevice() && !isStandaloneDisplay() && !abonne && <p className="text-sm">{t.iphoneHint}</p>;
  const carte = { plie, icon: BellRing };
  // Tested before the refusal, because without support the permission is 'unsupported' and not
  // 'denied'. The iPhone hint is repeated here, since opening the app from the home screen may be
  // what brings the support.
  if (!isPushSupported()) {
    return (
      <SettingCard {...carte} title={t.unsupportedTitle}>
        <p className="text-sm text-muted">{t.unsupportedBody}</p>
        {iphone}
      </SettingCard>
    );
  }
  if (permission === 'denied') {
    return (
      <SettingCard {...carte} title={t.deniedTitle}>
        <p className="text-sm text-muted">{t.deniedBody}</p>
      </SettingCard>
    );
  }

  async function basculer() {
    // The action, the message and the new state all depend on the same `abonne` of this render, so
    // they agree with each other.
    await envoi.envoyer(() => (abonne ? disablePush() : enablePush(user.id)), {
      dit: abonne ? t.disabled : t.enabled,
      reussi: () => setAbonne(!abonne),
    });
    // Runs after a failure too: if the user has just refused the browser's prompt, the next render
    // shows the card for blocked notifications.
    setPermission(pushPermission());
  }

  async function essayer() {
    const message = { title: '🔔 Nuvrel', body: t.testBody, url: '/my-notifications', tag: 'test-notification' };
    // The 'essai' mark tells which button shows as busy; the other action leaves it null. A reply
    // without a usable number counts as 0 devices.
    await envoi.envoyer(
      async () => siteResult(await askSite('POST', '/api/push/send', { userIds: [user.id], ...message })),
      { pour: 'essai', reussi: ({ answer }) => envoi.dire('emerald', t.sent(Number(answer.sent) || 0)) },
    );
  }

  return (
    <SettingCard {...carte} title={t.title}>
      <div className="flex flex-col items-start gap-3">
        <p className="text-sm text-muted">{abonne ? t.on : t.off}</p>
        {iphone}
        <div className="flex flex-wrap gap-2">
          {abonne && (
            <BoutonOccupe
              type="button"
              title={t.testTitle}
              occupe={envoi.occupe && envoi.pour === 'essai'}
              disabled={envoi.occupe}
              texte={t.test}
              texteOccupe={t.test}
              className={boutonSecond}
              onClick={essayer}
            />
          )}
          <BoutonOccupe
            type="button"
            occupe={envoi.occupe && envoi.pour === null}
            disabled={envoi.occupe}
            texte={abonne ? t.disable : t.enable}
            texteOccupe={abonne ? t.disable : t.enable}
            className={abonne ? boutonTexte : boutonSecond}
            onClick={basculer}
          />
        </div>
        {envoi.message}
      </div>
    </SettingCard>
  );
}
