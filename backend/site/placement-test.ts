import { hhmm } from '../../src/core/time/paris';
import { refusDesCreneaux, toDbSlots } from '../../src/sessions/slots/weekly-slots';
import { writeAudit } from './audit';
import { refuse, text, texts, type Routes, type Visit } from './route';
import { hoursOf, inHours, readSlots, taken } from './session-slots';

interface Registration {
  id: string;
  student: string;
  teacher: string;
  state: 'todo' | 'sent' | 'done';
  /**
   * True from the release of the slot until new slots are stored, which fills slot_reclaimed_at.
   */
  released: boolean;
  slots: { dow: number; hour: number; minute: number }[];
  minutes: number;
}

/**
 * The registration that these paths speak of: that of the student who is named. A guess where nobody is: that of the
 * caller; for a parent who is asked for no test, that of the child who is. A test that is assessed asks nothing of
 * anybody any more.
 */
const REGISTRATION = `registration_requests where id = (
  select id from registration_requests where test_state is not null and student_id in (select site.people($1))
    and ($2 = '' or student_id::text = $2)
  order by test_state = 'done', student_id <> $1, created_at desc limit 1)`;

/**
 * A studentId in the body wins over the one in the address. The empty string means that nobody is
 * named, which the SQL tests with $2 = ''.
 */
const named = ({ body, url }: Visit) => text(body.studentId ?? url.searchParams.get('studentId'));

/**
 * Undefined where no registration matches, also when the named student is not among site.people of
 * the caller. Null columns get defaults here, so callers can count on a list of slots and on a
 * duration, 60 minutes if none is stored.
 */
async function registrationOf(visit: Visit): Promise<Registration | undefined> {
  const [registration] = await visit.tx.query<Registration>(
    `select id, student_id as student, teacher_id as teacher, test_state as state,
       slot_released_at is not null and slot_reclaimed_at is null as released,
       coalesce(weekly_slots, '[]') as slots, coalesce(duration_min, 60) as minutes
     from ${REGISTRATION}`,
    [visit.person.id, named(visit)],
  );
  return registration;
}

export const placementRoutes: Routes = {
  'GET inscription/eval-submission': async (visit) => {
    const [test] = await visit.tx.query(
      `select true as found, student_id as "studentId", test_state as state, paid, test_url as "testUrl", test_title as "testTitle",
         jsonb_array_length(coalesce(test_files, '[]')) as "filesCount", submitted_at as "submittedAt",
         slot_released_at as "slotReleasedAt", slot_reclaimed_at as "slotReclaimedAt"
       from ${REGISTRATION}`,
      [visit.person.id, named(visit)],
    );
    return test ?? { found: false };
  },

  'POST inscription/eval-submission': async (visit) => {
    const { tx, body, origin, clock } = visit;
    const registration = await registrationOf(visit);
    if (registration?.state !== 'todo') return refuse(409, "Aucun test n'est attendu.");
    const files = texts(body.files);
    const message = text(body.message);
    const stored = files.every((file) => file.startsWith(`${origin}/storage/v1/object/public/homework-submissions/`));
    // "every" is true for an empty list, so the count is checked by itself: 1 to 20 files pass,
    // with a message of up to 2000 characters.
    if (files.length === 0 || files.length > 20 || message.length > 2000 || !stored) refuse(400, 'Demande invalide');
    await tx.query(
      `update registration_requests set test_state = 'sent', test_files = $2::jsonb, test_message = $3, submitted_at = $4
       where id = $1`,
      [registration.id, JSON.stringify(files), message || null, new Date(clock())],
    );
    return { ok: true };
  },

  'GET inscription/reclaim-slot': async (visit) => {
    const registration = await registrationOf(visit);
    if (!registration?.released) return { found: false };
    const { teacher, slots, minutes } = registration;
    // Within this path the name hides the function above. Without a profile it is undefined, and
    // spreading that below adds no field.
    const [named] = await visit.tx.query(
      `select trim(concat_ws(' ', first_name, last_name)) as "teacherName" from profiles where id = $1`,
      [teacher],
    );
    const busy = await taken(visit.tx, registration);
    return {
      found: true,
      expectedSlots: Math.max(1, slots.length),
      durationMin: minutes,
      previousSlots: slots.map(({ dow, hour, minute }) => ({ day_of_week: dow, start_hour: hour, start_min: minute })),
      busy: busy.map(({ dow, hour, minute, durationMin }) => ({
        dayOfWeek: dow,
        startTime: hhmm(hour, minute),
        durationMin,
        kind: 'course',
      })),
      ...named,
      ...(await hoursOf(visit.tx, teacher)),
    };
  },

  'POST inscription/reclaim-slot': async (visit) => {
    const { tx, body, clock } = visit;
    const registration = await registrationOf(visit);
    if (!registration?.released) return refuse(409, "Aucun créneau n'est à choisir.");
    const { id, student, teacher, state, slots, minutes } = registration;
    if (state === 'todo') refuse(409, 'test_first');
    const wanted = readSlots(body.slots);
    // Each slot must last as long as the registration says: with 60 minutes stored, a slot of 45
    // is refused.
    const asExpected = wanted.every(({ durationMin }) => durationMin === minutes);
    if (wanted.length !== Math.max(1, slots.length) || !asExpected) refuse(400, 'Demande invalide');
    // The teacher's hours are looked up only if the wanted slots raise no objection against those
    // already taken.
    const free = !refusDesCreneaux(wanted, await taken(tx, registration)) && (await inHours(tx, teacher, wanted));
    if (!free) refuse(409, 'slot_taken');
    // Filling slot_reclaimed_at ends the released state, so a later choice stops at the 409 above.
    await tx.query('update registration_requests set weekly_slots = $2::jsonb, slot_reclaimed_at = $3 where id = $1', [
      id,
      JSON.stringify(toDbSlots(wanted)),
      new Date(clock()),
    ]);
    await writeAudit(visit, 'eval_test_slot_reclaimed', { type: 'user', id: student }, { slots: toDbSlots(wanted) });
    return { ok: true };
  },
};
