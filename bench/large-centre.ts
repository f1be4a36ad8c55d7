/*
 * Fills an empty backend with a whole centre and measures how long its database works while the
 * app starts for four kinds of people. The rows go in by one SQL script; after that the engine's
 * transaction method is wrapped by a clock. Each person then signs in several times in a fresh
 * browser context, the clock being reset before each start. The cheapest start is the result.
 */
import type { Browser } from 'playwright-core';
import { createAccount } from '../backend/server/auth/accounts';
import { createBackend, type Backend } from '../backend/server/backend';
import { serve } from '../backend/server/server';
import { PASSWORD, signIn } from '../e2e/phone';
import { builtApp } from '../scripts/built-app';

/**
 * 200 teachers with 25 students each; a student has four sessions of 25 lessons, the last one running. In every fourth
 * session the next student learns, too.
 */
const STUDENTS = 5000;

/**
 * Picked for their data: student1 learns alone, student3 shares sessions with student4, parent1
 * has student1 and student2 as children, and teacher1 has 25 students, from student200 to
 * student5000.
 */
const ACCOUNTS = { student: 'student1', pair: 'student3', parent: 'parent1', teacher: 'teacher1' };
type Who = keyof typeof ACCOUNTS;

/**
 * Ids are hashes of numbered names, so each statement can compute those of another. Block 3 starts
 * 30 days ago and block 0 starts 210 days ago, each 60 days long. Lessons come every 58 hours, so
 * the last of 25 begins 58 days and 9 hours after the start, within its block; 5000 × 4 × 25 makes
 * 500,000. Divisions are whole: students 200 and 1400 of one teacher get day 1 at 8 and day 0 at
 * 9, so a teacher's weekly slots do not collide. The pairs must exist before the update that marks
 * their sessions.
 */
const CENTRE = `
  insert into profiles (id, email, first_name, last_name, role, gender, country, preferred_lang)
  select md5('teacher' || n)::uuid, 'teacher' || n || '@nuvrel.test', 'Prof', n::text, 'teacher', 'male', 'EGYPT', 'fr' from generate_series(1, 200) n
  union all
  select md5('student' || n)::uuid, 'student' || n || '@nuvrel.test', 'Élève', n::text, 'student', 'female', 'FRANCE', 'fr' from generate_series(1, ${STUDENTS}) n
  union all
  select md5('parent' || n)::uuid, 'parent' || n || '@nuvrel.test', 'Parent', n::text, 'parent', 'female', 'FRANCE', 'fr' from generate_series(1, ${STUDENTS / 2}) n;

  insert into parent_children (parent_id, child_id)
  select md5('parent' || (n + 1) / 2)::uuid, md5('student' || n)::uuid from generate_series(1, ${STUDENTS}) n;

  insert into sessions (id, parent_session_id, ref, student_id, teacher_id, subject, mode, status, payment_status, start_date, end_date, weekly_slots)
  select md5('session' || n || '/' || block)::uuid, case when block > 0 then md5('session' || n || '/' || block - 1)::uuid end,
    'G-' || n || '/' || block, md5('student' || n)::uuid, md5('teacher' || 1 + n % 200)::uuid, 'Coran', 'individuel',
    case block when 3 then 'active' else 'ended' end, 'paid', start, start + 60,
    jsonb_build_array(jsonb_build_object('dow', n / 200 % 7, 'hour', 8 + n / 1400, 'minute', 0, 'duration_min', 60))
  from generate_series(1, ${STUDENTS}) n, generate_series(0, 3) block, lateral (select current_date - 30 + 60 * (block - 3) as start) s;

  insert into session_students (session_id, student_id)
  select md5('session' || n || '/' || block)::uuid, md5('student' || n + member)::uuid
  from generate_series(3, ${STUDENTS}, 4) n, generate_series(0, 3) block, generate_series(0, 1) member;
  update sessions set mode = 'binome' where id in (select session_id from session_students);

  insert into courses (session_id, course_date, duration_min, status)
  select id, at, 60, case when at < now() then 'done' else 'scheduled' end
  from sessions, generate_series(0, 24) n, lateral (select start_date + n * interval '58 hours' + interval '9 hours' as at) l
  where ref like 'G-%';

  insert into rattrapage_requests (original_course_id, student_id, requested_date, status)
  select c.id, s.student_id, course_date + interval '1 day', case when random() < 0.5 then 'accepted' else 'cancelled' end
  from courses c join sessions s on s.id = c.session_id where random() < 0.1;

  insert into daily_tracking (course_id, student_id, created_by, data)
  select c.id, m.student_id, s.teacher_id, '{"v": 2}' from courses c join sessions s on s.id = c.session_id
    left join session_students m using (session_id)
  where ref like 'G-%/3' and c.status = 'done';

  insert into course_student_absences (course_id, student_id, status)
  select c.id, student_id, 'present' from courses c join session_students using (session_id) where c.status = 'done';

  insert into payments (student_id, session_id, amount, status, due_date)
  select student_id, id, 80, 'paid', start_date from sessions where ref like 'G-%';

  insert into book_homeworks (title, created_by, teacher_id, student_id, course_at)
  select 'Leçon ' || n, teacher_id, teacher_id, student_id, start_date + n from sessions, generate_series(1, 10) n where ref like 'G-%';

  insert into notifications (user_id, category, title, is_read, created_at)
  select id, 'course', 'Nouveau devoir', n > 3, now() - n * interval '1 day' from profiles, generate_series(1, 20) n where email like '%@nuvrel.test';

  insert into audit_log (action_type, entity_type, entity_id)
  select 'course_update', 'session', id from sessions, generate_series(1, 10) where ref like 'G-%';
`;

/** What one start of the app costs the database, in a centre with half a million lessons. */
export async function largeCentre(browser: Browser, folder: string): Promise<Record<Who, number>> {
  // Its own backend, without the demo option, so that the other scenarios' rows do not count.
  const backend = await createBackend();
  // In the replica role PostgreSQL skips ordinary triggers and foreign key checks, which would
  // otherwise run for each of these many rows. The role must be set back before the app is served.
  // The final analyze gives the query planner statistics that fit the new tables.
  await backend.db.engine.exec(
    `set session_replication_role = replica; ${CENTRE} set session_replication_role = default; analyze`,
  );
  const site = await serve(backend, { port: 0, fallback: builtApp(folder) });
  const spent = { student: 0, pair: 0, parent: 0, teacher: 0 };
  // Installed after the loading, so that the bulk insert is not in the count.
  const clock = databaseClock(backend);
  for (const who of Object.keys(ACCOUNTS) as Who[]) {
    const email = `${ACCOUNTS[who]}@nuvrel.test`;
    const [account] = await backend.db.full((tx) =>
      tx.query<{ id: string }>('select id from profiles where email = $1', [email]),
    );
    // Profiles exist for the whole centre, but only these four people get a password. The account
    // takes over the id of the profile.
    await createAccount(backend.db, { id: account!.id, email, password: PASSWORD });
    const starts: number[] = [];
    for (let i = 0; i < 5; i += 1) {
      // Also drops what creating the account or the previous start has added.
      clock.restart();
      // A fresh context keeps nothing from the previous start, so the app has to ask for its data
      // again.
      const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
      const page = await context.newPage();
      await page.goto(`http://127.0.0.1:${site.port}/`);
      await signIn(page, ACCOUNTS[who]);
      // A fixed wait for the requests after the sign-in; database work that begins later is not
      // counted.
      await page.waitForTimeout(3000);
      starts.push(clock.spent());
      await context.close();
    }
    // Disturbance only adds time, so the least is nearest to the real cost: 420, 380, 510, 395 and
    // 401 ms give 380.
    spent[who] = Math.min(...starts);
  }
  await site.close();
  await backend.close();
  return spent;
}

/** The time that the database works, without what its callers wait for their turn. */
function databaseClock({ db }: Backend) {
  let spent = 0;
  const { engine } = db;
  // Kept and bound before the method is replaced; the wrapper would otherwise call itself.
  const transaction = engine.transaction.bind(engine);
  engine.transaction = (work) =>
    transaction(async (tx) => {
      // Taken inside the callback, which runs once the transaction has its turn, so the queue
      // before it is left out. Opening and committing are left out too.
      const start = performance.now();
      try {
        // The await matters: without it the finally block would run before the work is done and
        // add next to nothing. A failing transaction still counts, and its error goes on to the
        // caller.
        return await work(tx);
      } finally {
        spent += performance.now() - start;
      }
    });
  // Functions rather than a value, because a copied number would stay at zero. The void keeps
  // restart from returning the assigned 0.
  return { restart: () => void (spent = 0), spent: () => spent };
}
