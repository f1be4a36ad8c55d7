/*
 * Checks a parent's view of a child's sessions in three stages on one page: a failed load, the
 * rating of a lesson, and the history of a renewed session. The failure comes from an intercepted
 * request, which is released before the retry. The rating is measured by comparing counts taken
 * before and after it, so it doesn't depend on how many lessons the demo data holds.
 */
import { expect, it } from 'vitest';
import { DEMO } from '../backend/demo/demo';
import { phones, signIn } from './phone';

const phone = phones();

it('shows a parent the sessions of the child, never "none" for what could not be read, and rates a lesson', async () => {
  const page = await phone();
  await signIn(page, 'parent');
  const lessons = '**/rest/v1/courses*';
  await page.route(lessons, (route) => route.fulfill({ status: 503 }));
  await page.getByRole('button', { name: 'Adam Benali' }).click();
  await page.getByRole('link', { name: 'Mes sessions' }).click();
  await page.getByText('Mise à jour impossible').waitFor();
  expect(await page.getByText('Aucune session active').count()).toBe(0);
  // Four figures stand as dashes while they are unknown; a zero would claim something that was
  // never read.
  expect(await page.getByText('—', { exact: true }).count()).toBe(4);

  await page.unroute(lessons);
  await page.getByRole('button', { name: 'Réessayer' }).click();
  await page.getByText('NVR-1102').waitFor();
  await page.getByRole('listitem').filter({ hasText: 'NVR-1088' }).getByRole('button', { name: 'Détail' }).click();
  const sheet = page.getByRole('dialog', { name: 'Langue arabe' });
  const toRate = sheet.getByRole('button', { name: 'Noter' });
  await toRate.first().waitFor();
  // Taken before the rating: with 3 lessons to rate, 2 must be left afterwards, and one more must
  // read as rated.
  const count = await toRate.count();
  const rated = await sheet.getByText('Noté').count();
  await toRate.first().click();
  const dialog = page.getByRole('dialog', { name: 'Noter le cours' });
  // The form may hold several groups of stars, and each gets its own 5/5.
  for (const stars of await dialog.getByRole('radio', { name: '5/5' }).all()) await stars.check();
  await dialog.getByRole('button', { name: 'Envoyer' }).click();
  await dialog.waitFor({ state: 'detached' });
  await expect.poll(() => toRate.count()).toBe(count - 1);
  expect(await sheet.getByText('Noté').count()).toBe(rated + 1);
  await sheet.getByRole('button', { name: 'Fermer' }).click();

  const detail = { sessionId: DEMO.session, sessionRef: 'NVR-1102', subject: 'Coran' };
  await page.evaluate((asked) => dispatchEvent(new CustomEvent('open-session-history', { detail: asked })), detail);
  const history = page.getByRole('dialog', { name: 'Historique — Coran' });
  await history.getByText('Précédente : NVR-1041').waitFor();
  expect(await history.getByText('Session renouvelée automatiquement').count()).toBe(1);
});
