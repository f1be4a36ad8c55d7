import type { UserNotification } from '../../core/notifications/notifications-service';
import { trueNow } from '../../core/time/true-time';
import { fuseauAppareil } from '../../core/timezone/display-timezone';
import { orienter } from '../direction';
import { traduireCorpsNotification } from './bodies';
import { estNotificationStructuree } from './planning/metadata';
import { composerNotificationPlanning, type NoticeDetail } from './planning/planning-notice';
import { traduireTitreNotification } from './titles';
import { direHeures, marquerHeures } from './whose-hours';

/** What a screen or the phone shows of a notification. */
export interface PresentationNotification {
  titre: string;
  corps: string;
  /** Only changes of a teacher's planning have details. */
  details: NoticeDetail[];
}

export function presenterNotification(
  { title, body, metadata }: Pick<UserNotification, 'title' | 'body' | 'metadata'>,
  langue: string,
  tz = fuseauAppareil(), // asked for each time: its owner may travel
): PresentationNotification {
  if (metadata && estNotificationStructuree(metadata)) {
    try {
      const notice = composerNotificationPlanning(metadata, { lang: langue, tz });
      return { titre: notice.title, corps: notice.body, details: notice.details };
    } catch {
      // The data has a shape that this version doesn't know: the stored texts still say what happened.
    }
  }
  const [corpsEcrit = '', titreEcrit = ''] = marquerHeures([body, title], metadata);
  const textes = [
    [corpsEcrit, traduireCorpsNotification(corpsEcrit, langue, title) ?? ''],
    [titreEcrit, traduireTitreNotification(titreEcrit, langue)],
  ].map(([ecrit, traduit = '']) => (traduit === ecrit ? traduit : orienter(traduit, langue)));
  const heures = { langue, zone: tz, maintenant: new Date(trueNow()), locales: false };
  const [corps = '', titre = ''] = direHeures(textes, heures);
  return { titre, corps, details: [] };
}
