import { useEffect, useRef } from 'react';
import { estDuBureau } from '../../core/auth/auth-user';
import { backendClient } from '../../core/backend-client';
import { safeQuery } from '../../core/client/query';
import { ecritureImmediate } from '../../core/client/write-now';
import { fetchUserNotifications } from '../../core/notifications/notifications-service';
import type { Langue } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import type { TextesAppli } from '../../l10n/shell/textes-fr';
import { leTelephone } from '../../phone/phone';
import { pontNatif, type NotificationLocale } from '../../phone/pont-natif';
import { WEB_PUSH_KEY } from '../../settings';
import { fetchStudentThreads, fetchTeacherThreads } from '../../support/conversations/support-service';
import { type Lecteur, lienDAvis } from '../app-links';
import { jetonRetenu, oublierJeton, retenirJeton } from './push-token';
import { enregistrerAlertesVues, lireAlertesVues } from './seen-alerts';

const PERIODE_ALERTES = 120_000;
const SEUIL_ALERTES_GROUPEES = 3;

interface AlerteAppareil extends NotificationLocale {
  cle: string;
}

/** New things reach the phone as push messages or, where there are none, as notices that the app itself raises. */
export function useAlertesAppareil({ id, role, alsoStudent }: Lecteur): void {
  const langue = useLangueAppli();
  const textes = useTextesAppli();
  const present = useRef({ langue, textes });
  useEffect(() => {
    present.current = { langue, textes };
  });

  useEffect(() => {
    let arrete = false;
    let occupe = false;

    async function sonder() {
      if (arrete || occupe) return;
      occupe = true;
      try {
        const alertes = await lireAlertes({ id, role, alsoStudent }, present.current);
        if (!arrete) signaler(id, alertes, present.current.textes);
      } catch {
        // Nothing could be read: the next poll sees the same news.
      }
      occupe = false;
    }

    function arreter() {
      arrete = true;
      clearInterval(minuteur);
      window.removeEventListener('online', sonder);
    }

    const minuteur = setInterval(sonder, PERIODE_ALERTES);
    window.addEventListener('online', sonder);
    void enregistrerAppareil().then((enregistre) => enregistre && arreter());
    void leTelephone().then(({ notifications }) => {
      // A browser could show nothing of what a poll finds.
      if (!notifications) return arreter();
      pontNatif.preparerNotifications();
      void sonder();
    });
    return arreter;
  }, [id, role, alsoStudent]);
}

/** True once the backend has answered that it knows the device. */
async function enregistrerAppareil(): Promise<boolean> {
  const jeton = await pontNatif.jetonNotifications();
  if (!jeton) return false;
  const appel = ecritureImmediate(backendClient.rpc('enregistrer_appareil_push', { p_jeton: jeton }));
  const { success } = await safeQuery(appel);
  if (success) retenirJeton(jeton);
  return success;
}

/** At the sign-out: this device gets no more messages for this user. */
export async function retirerAppareil(): Promise<void> {
  const duNavigateur =
    WEB_PUSH_KEY && import('../../account/notifications/web-push').then((push) => push.disablePush());
  await Promise.all([retirerTelephone(), duNavigateur]);
}

/** Without an answer, the phone's token stays to be given back. */
async function retirerTelephone(): Promise<void> {
  const jeton = jetonRetenu();
  if (!jeton) return;
  const { error } = await ecritureImmediate(backendClient.rpc('retirer_appareil_push', { p_jeton: jeton }));
  if (!error) oublierJeton();
}

/** News by notifications and in the talks with the office. All or nothing: half of it would make the rest news later. */
async function lireAlertes(
  lecteur: Lecteur,
  { langue, textes }: { langue: Langue; textes: TextesAppli },
): Promise<AlerteAppareil[]> {
  const lectures = [alertesDesNotifications(lecteur, langue), alertesDuSupport(lecteur, textes)];
  return (await Promise.all(lectures)).flat();
}

async function alertesDesNotifications(lecteur: Lecteur, langue: Langue): Promise<AlerteAppareil[]> {
  const [{ presenterNotification }, notifications] = await Promise.all([
    import('../../l10n/notices/presentation'),
    fetchUserNotifications(lecteur.id, { folder: 'unread', limit: 30, viewerRole: lecteur.role }),
  ]);
  return notifications.map((n) => {
    const { titre, corps } = presenterNotification(n, langue);
    const lien = lienDAvis(n, lecteur) ?? '/my-notifications';
    return { cle: `n:${n.id}`, titre: titre || 'Nuvrel', corps, lien };
  });
}

async function alertesDuSupport(lecteur: Lecteur, t: TextesAppli): Promise<AlerteAppareil[]> {
  if (estDuBureau(lecteur.role)) return [];
  const prof = lecteur.role === 'teacher';
  const fils = await (prof ? fetchTeacherThreads : fetchStudentThreads)(lecteur.id);
  const link = prof ? '/my-support' : '/support';
  return fils
    .filter(({ unreadForStudent }) => unreadForStudent)
    .map(({ id, lastMessageAt, subject }) => ({
      // Each answer is news of its own.
      cle: `s:${id}:${lastMessageAt}`,
      titre: t.appareil.support,
      corps: subject,
      lien: lienDAvis({ link, metadata: null }, lecteur) ?? link,
    }));
}

function signaler(utilisateurId: string, alertes: AlerteAppareil[], textes: TextesAppli): void {
  const cle = `appli_alertes_vues_${utilisateurId}`;
  const vues = lireAlertesVues(cle);
  const nouvelles = alertes.filter((alerte) => !vues?.has(alerte.cle));
  if (vues && nouvelles.length === 0) return;
  enregistrerAlertesVues(cle, new Set([...(vues ?? []), ...nouvelles.map((alerte) => alerte.cle)]));
  // What was there before the app came to this device is no news.
  if (!vues) return;
  if (nouvelles.length > SEUIL_ALERTES_GROUPEES) {
    const corps = textes.appareil.plusieurs(nouvelles.length);
    pontNatif.notifier({ titre: 'Nuvrel', corps, lien: '/my-notifications' });
  } else {
    for (const { titre, corps, lien } of nouvelles) pontNatif.notifier({ titre, corps, lien });
  }
}
