/*
 * Runs a group lesson's absence from two sides: a payer who isn't the one away declares it and
 * moves the lesson, then a classmate reads the notice. It has a backend and site of its own,
 * because the change of payer in beforeAll would alter the group for other journeys. Both phones
 * are pointed at that site, and the database is read at the end to see who was marked absent.
 */
import { afterAll, beforeAll, expect, it } from 'vitest';
import { lessonId, sessionId } from '../backend/demo/lessons';
import { person } from '../backend/demo/people';
import { type Backend, createBackend } from '../backend/server/backend';
import { serve } from '../backend/server/server';
import { builtApp } from '../scripts/built-app';
import { phones, signIn } from './phone';

const phone = phones();

// Other journeys know the group as one of its students pays for it.
let backend: Backend;
let site: Awaited<ReturnType<typeof serve>>;
beforeAll(async () => {
  backend = await createBackend({ demo: true });
  // Port 0 lets the system pick a free port, so this server can run beside the shared one. The app
  // comes from the folder that the common setup has built.
  site = await serve(backend, { port: 0, fallback: builtApp('.cache/e2e') });
  const pay = 'update sessions set payer_student_id = $2 where id = $1';
  await backend.db.full((tx) => tx.query(pay, [sessionId('tajwid-groupe'), person('karim')]));
});
afterAll(async () => {
  await site.close();
  await backend.close();
});

it('who only pays for a group says who will be away, and the others read that their lesson has moved', async () => {
  // The port exists only once beforeAll has run, so the address can't be a constant at the top.
  const baseURL = `http://127.0.0.1:${site.port}`;
  const payer = await phone({ baseURL });
  await signIn(payer, 'dette');
  await payer.getByRole('button', { name: 'Faire une démarche' }).click();
  await payer.getByRole('button', { name: 'NVR-1075' }).click();
  await payer.getByRole('button', { name: 'Déclarer une absence' }).click();
  // Late in the evening, tomorrow's lesson is too near to be moved.
  await payer.getByRole('button', { name: 'Ahmad Mansour' }).nth(2).click();
  await payer.getByRole('dialog', { name: 'Qui sera absent ?' }).getByRole('button', { name: 'Rayan Cherif' }).click();
  await payer.getByRole('dialog', { name: 'Déclarer une absence' }).getByText('Rayan Cherif').waitFor();
  await payer.getByRole('button', { name: 'Demander un rattrapage' }).click();
  await payer.getByRole('tabpanel').getByRole('button').first().click();
  await payer.getByRole('button', { name: 'Envoyer la demande' }).click();
  await payer.getByText('Demande acceptée : le cours est déplacé.').waitFor();

  const classmate = await phone({ baseURL });
  await signIn(classmate, 'adulte');
  await classmate.getByRole('button', { name: 'Notifications' }).click();
  // The notice speaks of another student without saying who asked.
  await classmate.getByText(/has been moved to .*, at the request of another student/).waitFor();
  const absent = await backend.db.full((tx) =>
    tx.query(`select student_id from course_student_absences where course_id = $1 and status <> 'present'`, [
      lessonId('tajwid-groupe', '0/2'),
    ]),
  );
  // Comparing the whole list also proves that neither the payer nor the classmate was marked
  // absent.
  expect(absent).toEqual([{ student_id: person('rayan') }]);
});
