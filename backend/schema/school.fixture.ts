/*
 * Fills a new database with a small cast of people, two sessions and four lessons, and lets a test
 * run SQL as one of them. openSchool writes the rows through db.full, while ask goes through db.as
 * with claims built for the named person. The clock handed to the database reads a local variable
 * that setTime changes, so time moves only when a test says so.
 */
import type { Claims } from '../server/context';
import type { Database, Row } from '../server/database';
import { openDatabase } from '../server/open-database';

export const NOW = Date.parse('2026-03-10T12:00:00Z'); // a Tuesday

/** Readable keys: `id('p', 3)`. */
export const id = (kind: 'person' | 'session' | 'lesson' | 'other', n: number) =>
  `${{ person: 'a', session: 'b', lesson: 'c', other: 'd' }[kind]}0000000-0000-4000-8000-${String(n).padStart(12, '0')}`;

/**
 * The order counts: PEOPLE numbers the ids by position, so admin ends in 1 and parent in 8. A name
 * put in the middle shifts the ids after it.
 */
const ROLES = {
  admin: 'admin',
  agent: 'agent_female',
  prof: 'teacher',
  otherProf: 'teacher',
  student: 'student',
  classmate: 'student',
  stranger: 'student',
  parent: 'parent',
} as const;
export type Person = keyof typeof ROLES;
export const PEOPLE = Object.fromEntries(Object.keys(ROLES).map((name, i) => [name, id('person', i + 1)])) as Record<
  Person,
  string
>;

/** The pair session of student and classmate with prof, and the stranger's with otherProf. */
export const PAIR = id('session', 1);
export const STRANGE = id('session', 2);
export const LESSONS = {
  done: id('lesson', 1),
  late: id('lesson', 2),
  next: id('lesson', 3),
  strange: id('lesson', 4),
};

export interface School {
  db: Database;
  /** What a person gets: rows, or the code and the message of the refusal. */
  ask(who: Person, sql: string, params?: unknown[]): Promise<Row[] | string>;
  /** Another instant for everything that follows. */
  setTime(now: string | number): void;
}

export async function openSchool(): Promise<School> {
  let now = NOW;
  // The clock is a closure over now, not a copy, which is what lets setTime act on a database
  // already open.
  const db = await openDatabase({ clock: () => now });
  await db.full(async (tx) => {
    for (const [name, role] of Object.entries(ROLES)) {
      await tx.query(
        `insert into profiles (id, first_name, role, country, phone, email) values ($1, $2, $3, 'FRANCE', '1', $4)`,
        [PEOPLE[name as Person], name, role, `${name}@x.test`],
      );
    }
    await tx.query('insert into parent_children (parent_id, child_id) values ($1, $2)', [
      PEOPLE.parent,
      PEOPLE.student,
    ]);
    // dow 4 at 18:00 is the Thursday slot: the lesson of 12 March at 17:00Z starts at 18:00 French
    // winter time.
    await tx.query(
      `insert into sessions (id, student_id, teacher_id, subject, mode, weekly_slots) values
        ($1, $3, $4, 'Coran', 'binome', '[{"dow": 4, "hour": 18, "minute": 0, "duration_min": 60}]'),
        ($2, $5, $6, 'Coran', 'individuel', null)`,
      [PAIR, STRANGE, PEOPLE.student, PEOPLE.prof, PEOPLE.stranger, PEOPLE.otherProf],
    );
    await tx.query('insert into session_students values ($1, $2)', [PAIR, PEOPLE.classmate]);
    // Seen from NOW, done was held the day before, late ended seven hours ago but is still
    // scheduled, and next is two days ahead.
    await tx.query(
      `insert into courses (id, session_id, course_date, duration_min, status) values
        ($1, $5, '2026-03-09T17:00Z', 60, 'done'), ($2, $5, '2026-03-10T04:00Z', 60, 'scheduled'),
        ($3, $5, '2026-03-12T17:00Z', 60, 'scheduled'), ($4, $6, '2026-03-12T17:00Z', 60, 'scheduled')`,
      [LESSONS.done, LESSONS.late, LESSONS.next, LESSONS.strange, PAIR, STRANGE],
    );
  });
  return {
    db,
    ask: (who, sql, params) =>
      db
        .as(claimsOf(who), (tx) => tx.query(sql, params))
        .catch((error: Error & { code?: string }) => {
          // Any failure becomes a string, a mistake in the SQL as well as a refusal, so a test
          // should compare the code and not just the type.
          return `${error.code} ${error.message}`;
        }),
    setTime: (time) => (now = typeof time === 'string' ? Date.parse(time) : time),
  };
}

const claimsOf = (who: Person): Claims => ({
  sub: PEOPLE[who],
  role: 'authenticated',
  aal: 'aal1',
  session_id: id('other', 0),
  exp: 0,
});
