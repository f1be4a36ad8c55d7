import type { Role } from '../../core/auth/auth-user';
import { fetchUserNotificationsOrThrow, type UserNotification } from '../../core/notifications/notifications-service';
import { useDonnees } from '../../ui/use-donnees';

/** One more than the counter can name, so that "99+" is true. */
export const LIMITE_NON_LUES = 100;

export function chargerNonLues(utilisateurId: string, role: Role): Promise<UserNotification[]> {
  return fetchUserNotificationsOrThrow(utilisateurId, { folder: 'unread', limit: LIMITE_NON_LUES, viewerRole: role });
}

/** How many notifications wait; the last known number while they can't be read. */
export function useNotificationsNonLues(utilisateurId: string, role: Role): { nombre: number; recharger: () => void } {
  const { donnees, recharger } = useDonnees(
    async () => (await chargerNonLues(utilisateurId, role)).length,
    [utilisateurId, role],
  );
  return { nombre: donnees ?? 0, recharger };
}
