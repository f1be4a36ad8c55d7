import type { AuthUser } from '../../core/auth/auth-user';
import { backendClient } from '../../core/backend-client';
import type { Row } from '../../core/client/database';
import { backendFailure, Failed } from '../../core/client/failure';
import { safeQuery, type Result } from '../../core/client/query';
import { lignesOuEchec } from '../../core/client/read-rows';
import { ecritureImmediate, readNow, writeNow } from '../../core/client/write-now';
import { officeTaskNotice } from '../../core/notifications/create-notifications';
import { withFocusMeta } from '../../core/notifications/focus-links';
import { tell, writeAndTell } from '../../core/notifications/kept-notices';
import { sameValue } from '../../core/offline/merge';
import { type Overtaken, overtaken } from '../../core/offline/since-filled-in';
import { fullName } from '../../core/people/full-name';

const COLUMNS =
  'id, first_name, last_name, email, gender, dossier_no, phone, zoom_email, country, nationality' as const;

/** What people change of their own profile; the office keeps the rest. */
export type ProfileSettings = Pick<Row<'profiles'>, 'phone' | 'country' | 'nationality' | 'zoom_email'>;
export type Profile = ProfileSettings &
  Pick<Row<'profiles'>, 'id' | 'first_name' | 'last_name' | 'email' | 'gender' | 'dossier_no'>;

/** Rejects when it could not be read. An account without a profile gets one, as a student. */
export async function fetchProfile(user: AuthUser): Promise<Profile> {
  const [profile] = await lignesOuEchec(backendClient.from('profiles').select(COLUMNS).eq('id', user.id));
  if (profile) return profile;
  const { id, email, firstName, lastName } = user;
  const { data, error, status } = await ecritureImmediate(
    backendClient
      .from('profiles')
      .insert({ id, email, first_name: firstName, last_name: lastName, role: 'student' })
      .select(COLUMNS)
      .single(),
  );
  if (error) throw new Failed(backendFailure({ error, status }));
  return data;
}

/** What was typed, in the form in which it is stored: only what differs from the profile. */
export function changesOf(
  profile: ProfileSettings,
  typed: Partial<Record<keyof ProfileSettings, string>>,
): Partial<ProfileSettings> {
  const changes: Partial<ProfileSettings> = {};
  for (const [name, text] of Object.entries(typed) as [keyof ProfileSettings, string | undefined][]) {
    if (text === undefined) continue;
    const value = (name === 'country' ? text.toUpperCase() : text).trim() || null;
    if (value !== (profile[name]?.trim() || null)) changes[name] = value;
  }
  return changes;
}

/** What the changed fields were filled in for; with another Zoom address, also whose it is. */
type Before = Pick<Profile, 'id'> & Partial<Profile>;

/** On a line slower than this, the change goes without a look at what others wrote. */
export const LOOK_MS = 5_000;

/** Writes the changed fields. The office hears of another Zoom address, so that the teacher knows before the lesson. */
export async function saveProfile(
  before: Before,
  changes: Partial<ProfileSettings>,
): Promise<Result | Overtaken<Profile>> {
  const { id } = before;
  const names = Object.keys(changes) as (keyof ProfileSettings)[];
  const now = await readNow(backendClient.from('profiles').select(COLUMNS).eq('id', id), LOOK_MS);
  const profile = now.success && now.data?.[0];
  const isKnown = (name: keyof ProfileSettings, value: string | null) =>
    [before[name], changes[name]].some((known) => sameValue(known || null, value || null));
  if (profile && !names.every((name) => isKnown(name, profile[name]))) return overtaken(profile);
  const update = backendClient.from('profiles').update(changes).eq('id', id);
  if (changes.zoom_email === undefined) return safeQuery(update);

  const write = () => writeNow(update);
  const notice = zoomNotice(before, changes.zoom_email);
  if (changes.zoom_email) return writeAndTell({ table: 'profiles', id, zoom_email: changes.zoom_email }, notice, write);
  const cleared = await write();
  if (cleared.success) void tell(notice);
  return cleared;
}

function zoomNotice({ id, first_name, last_name, email, gender, zoom_email }: Before, address: string | null) {
  const name = fullName(first_name, last_name) || email || 'Un élève';
  return officeTaskNotice(gender ?? null, {
    category: 'system',
    severity: 'warning',
    title: 'Adresse Zoom modifiée par un élève',
    body: `${name} a modifié son adresse Zoom : ${address ?? '(vide)'}. Merci d'en informer son professeur avant le prochain cours.`,
    link: `/students/${id}`,
    metadata: withFocusMeta(
      { studentId: id, newZoomEmail: address ?? '', previousZoomEmail: zoom_email?.trim() || null },
      id,
      'student',
    ),
  });
}
