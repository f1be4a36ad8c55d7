import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

interface Spoilt {
  /** What stands in place of all that the shared cache has kept. */
  copy: string;
  /** Another version of the app has kept it. */
  version?: string;
}

/** Runs in the page. */
function spoilCopies({ copy, version }: Spoilt): number {
  const keys = Object.keys(localStorage).filter((key) => key.startsWith('nuvrel:dedupe:'));
  for (const key of keys) localStorage.setItem(key, copy);
  const owner = localStorage.getItem('__dedupe_owner')!;
  if (version) localStorage.setItem('__dedupe_owner', owner.replace(/[\d.]+$/, version));
  return keys.length;
}

/** Signed in, with the copies from which the next first frame is drawn. */
async function usedPhone(): Promise<Page> {
  const page = await phone();
  page.removeAllListeners('pageerror'); // a copy may break a frame, not the app
  await signIn(page, 'dette');
  await page.waitForFunction(() => Object.keys(localStorage).some((key) => key.includes(':session-steps:')));
  return page;
}

it.each<[string, Spoilt, number]>([
  ['of a former version', { copy: '{}', version: '1.0.0' }, 1],
  ['whose fields are missing', { copy: '{}' }, 2],
  ['that are no JSON', { copy: '[{"id":' }, 1],
])('starts with copies %s, signed in, and sends what waits', async (which, spoilt, starts) => {
  const page = await usedPhone();
  await page.getByRole('button', { name: 'Mon profil' }).click();
  await page.getByLabel('Nationalité', { exact: true }).fill(which);
  await page.context().setOffline(true);
  await page.getByRole('button', { name: 'Enregistrer', exact: true }).click();
  await page.getByText('Profil mis à jour').waitFor();
  expect(await page.evaluate(spoilCopies, spoilt)).toBeGreaterThan(3);
  await page.context().setOffline(false);

  let started = 0;
  page.on('load', () => (started += 1));
  const sent = page.waitForRequest((request) => request.method() === 'PATCH');
  await page.goto('/');
  await page.getByRole('link', { name: 'Mes sessions' }).waitFor();
  expect((await sent).postDataJSON()).toMatchObject({ nationality: which });
  expect(started).toBe(starts);
});

it('says so when starting once more doesn’t help', async () => {
  const page = await usedPhone();
  const kept = await page.evaluate(() => ({ ...localStorage }) as Record<string, string>);
  let started = 0;
  page.on('load', () => (started += 1));
  await page.addInitScript((all) => {
    for (const [key, value] of Object.entries(all)) {
      localStorage.setItem(key, key.startsWith('nuvrel:dedupe:') ? '{}' : value);
    }
  }, kept);
  await page.reload();
  await page.getByText("Cette page n'a pas pu s'afficher dans l'application.").waitFor();
  await page.getByRole('button', { name: 'Réessayer' }).waitFor();
  expect(started).toBe(2);
});
