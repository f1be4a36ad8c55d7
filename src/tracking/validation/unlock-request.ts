import type { AuthUser } from '../../core/auth/auth-user';
import { backendClient } from '../../core/backend-client';
import { jsonObject } from '../../core/client/json-object';
import type { Result } from '../../core/client/query';
import { writeNow } from '../../core/client/write-now';
import { keep, readKeptRecord } from '../../core/device-storage';
import type { Course } from '../../core/lessons/course';
import { officeTaskNotice } from '../../core/notifications/create-notifications';
import { withFocus } from '../../core/notifications/focus-links';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { nomDe } from '../../core/people/full-name';
import { momentCourtDuBureau } from '../../core/time/office-dates';
import { trueNow } from '../../core/time/true-time';

const CLE = 'unlock_requests';

/** The lessons for which this device has asked, by id. */
function demandesDeReouverture(): Record<string, unknown> {
  return jsonObject(readKeptRecord(CLE)) ?? {};
}

/** Whether the office has yet to answer. A lesson that it has reopened, and that is locked again, can be asked for anew. */
export function attendReouverture({ id, unlockRequestedAt, validationUnlockedUntil }: Course): boolean {
  if (validationUnlockedUntil) return Date.parse(unlockRequestedAt ?? '') > Date.parse(validationUnlockedUntil);
  return Boolean(unlockRequestedAt || demandesDeReouverture()[id]);
}

/** Asks the office to reopen the confirmation of a lesson: marks the lesson, and tells it. */
export async function requestValidationUnlock(cours: Course, prof: AuthUser): Promise<Result> {
  const { id, date, studentName, subject, validationUnlockedUntil } = cours;
  const nom = nomDe(prof) || prof.email || 'professeur';
  const avis = officeTaskNotice(prof.gender, {
    category: 'request',
    severity: 'warning',
    title: `Demande de déverrouillage — ${nom}`,
    body: `Cours du ${momentCourtDuBureau(new Date(date))} (heure de Paris) avec ${studentName} — ${subject}. Le professeur demande l'ouverture exceptionnelle de la confirmation (6 h).`,
    link: withFocus(`/fr/unvalidated-courses?q=${encodeURIComponent(nom)}`, id),
    taskKey: `unlock_request:${id}`,
  });
  const marque = { unlock_requested_at: new Date(trueNow()).toISOString(), unlock_requested_by: prof.id };
  const dejaOuvert = validationUnlockedUntil ? `,unlock_requested_at.lte.${validationUnlockedUntil}` : '';
  const marquage = backendClient
    .from('courses')
    .update(marque)
    .eq('id', id)
    .or(`unlock_requested_at.is.null${dejaOuvert}`);
  const ligne = { table: 'courses', id, unlock_requested_by: prof.id } as const;
  const marquee = await writeAndTell(ligne, avis, () => writeNow(marquage)); // one marked before is asked for
  if (!marquee.success) return marquee;
  keep(CLE, { ...demandesDeReouverture(), [id]: true });
  return { success: true };
}
