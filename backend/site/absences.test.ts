import { afterAll, beforeAll, expect, it } from 'vitest';
import { DEMO } from '../demo/demo';
import { lessonId } from '../demo/lessons';
import { createBackend, type Backend } from '../server/backend';
import { PASSWORD, signedIn } from '../server/testing';

const MISSED = lessonId('coran-adam', '0/1');

let backend: Backend;
beforeAll(async () => {
  backend = await createBackend({ settings: { demoPassword: PASSWORD }, demo: true });
}, 60_000);
afterAll(() => backend.close());

const rows = <T>(sql: string, ...values: unknown[]) => backend.db.full((tx) => tx.query<T>(sql, values));

async function ask(account: string, path: string, body: object): Promise<number> {
  const { data } = await (await signedIn(backend, `${account}@nuvrel.test`)).auth.getSession();
  const headers = { authorization: `Bearer ${data.session!.access_token}` };
  const request = new Request(`http://127.0.0.1/api/${path}`, { method: 'POST', headers, body: JSON.stringify(body) });
  return (await backend.handle(request)).status;
}

it('takes an absence from the student or a parent, as long as the lesson has not begun', async () => {
  const declare = (account: string, courseId: string) => ask(account, 'student/declare-absence', { courseId });
  expect(await declare('adulte', DEMO.coursImminent)).toBe(403);
  expect(await declare('prof', DEMO.coursImminent)).toBe(403);
  expect(await declare('parent', DEMO.coursImminent)).toBe(200);
  expect(await declare('eleve', DEMO.coursImminent)).toBe(409);
  expect(await declare('adulte', DEMO.coursEnDirect)).toBe(409);
});

it('accepts a make-up by itself only where the teacher is free', async () => {
  const request = async (at: string) => {
    const [made] = await rows<{ id: string }>(
      `insert into rattrapage_requests (original_course_id, student_id, requested_date, requested_duration_min, mode)
       select $1, $2, ${at}, 60, 'reschedule' from courses where id = $3 returning id`,
      MISSED,
      DEMO.eleve,
      lessonId('coran-youssef', '0/1'),
    );
    return made!.id;
  };
  const accept = (account: string, requestId: string) => ask(account, 'rattrapage/auto-accept', { requestId });
  const taken = await request(`course_date + interval '44 minutes'`);
  expect(await accept('eleve', taken)).toBe(409);
  const free = await request(`course_date + interval '3 hours'`);
  expect(await accept('adulte', free)).toBe(403);
  expect(await accept('parent', free)).toBe(200);
  const states = await rows(`select status from rattrapage_requests where id in ($1, $2) order by status`, taken, free);
  expect(states).toEqual([{ status: 'accepted' }, { status: 'pending' }]);
});
