import { useState } from 'react';
import type { Role } from '../../core/auth/auth-user';
import { dedupeFetch, storedValue } from '../../core/cache/query-cache';
import { fetchUserNotifications, type UserNotification } from '../../core/notifications/notifications-service';
import { useDonnees } from '../../ui/use-donnees';

/** One more than the counter can name, so that "99+" is true. */
const LIMITE_NON_LUES = 100;

export async function chargerNonLues(utilisateurId: string, role: Role): Promise<UserNotification[]> {
  const options = { folder: 'unread', limit: LIMITE_NON_LUES, viewerRole: role };
  const notifications = await fetchUserNotifications(utilisateurId, options);
  // Without network the stored answer still holds those that were read since.
  return notifications.filter((n) => !n.isRead);
}

/** How many notifications wait; the last known number until they are read, also that of the last start. */
export function useNotificationsNonLues(utilisateurId: string, role: Role): { nombre: number; recharger: () => void } {
  const cle = `notifications:non-lues:${utilisateurId}`;
  const compter = async () => (await chargerNonLues(utilisateurId, role)).length;
  const { donnees, recharger } = useDonnees(() => dedupeFetch(cle, compter), [utilisateurId, role], ['notifications']);
  const [connu] = useState(() => storedValue<number>((une) => une === cle) ?? 0);
  return { nombre: donnees ?? connu, recharger };
}
