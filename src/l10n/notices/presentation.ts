import type { UserNotification } from '../../core/notifications/notifications-service';
import { fuseauAppareil } from '../../core/time/display-timezone';
import { orienter } from '../direction';
import { traduireCorpsNotification } from './bodies';
import { estNotificationStructuree } from './planning/metadata';
import { composerNotificationPlanning, type NoticeDetail } from './planning/planning-notice';
import { traduireTitreNotification } from './titles';

/** What a screen or the phone shows of a notification. */
export interface PresentationNotification {
  titre: string;
  corps: string;
  /** Only changes of a teacher's planning have details. */
  details: NoticeDetail[];
}

const FUSEAU_APPAREIL = fuseauAppareil();

export function presenterNotification(
  { title, body, metadata }: Pick<UserNotification, 'title' | 'body' | 'metadata'>,
  langue: string,
  tz = FUSEAU_APPAREIL,
): PresentationNotification {
  if (metadata && estNotificationStructuree(metadata)) {
    try {
      const notice = composerNotificationPlanning(metadata, { lang: langue, tz });
      return { titre: notice.title, corps: notice.body, details: notice.details };
    } catch {
      // The data has a shape that this version doesn't know: the stored texts still say what happened.
    }
  }
  const titre = traduireTitreNotification(title, langue);
  const corps = traduireCorpsNotification(body, langue, title) ?? '';
  return {
    titre: titre === title ? titre : orienter(titre, langue),
    corps: corps === body ? corps : orienter(corps, langue),
    details: [],
  };
}
