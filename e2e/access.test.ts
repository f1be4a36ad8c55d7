/*
 * Walks through the sections of several accounts and screen sizes, and lets axe-core and a width
 * check judge each one. A second test repeats the walk with doubled letters, and a third goes from
 * signing in to a dialog and back by keys alone. The walks share `findings`, which waits until a
 * section stands still before it looks, and `everySection`, which does the tapping.
 */
import { readFileSync } from 'node:fs';
import { createRequire } from 'node:module';
import type { AxeResults } from 'axe-core';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, phones, signIn } from './phone';

const phone = phones();
/**
 * The library's source as text, since it has to run inside the page and not in the test.
 */
const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8');

/** What an automatic check has to say of the page, and whether it can be scrolled sideways. */
async function findings(page: Page): Promise<string[]> {
  // A check made too early would judge a half-drawn page: first the heading must exist, then the
  // loading sign must be gone.
  await page.locator('main h1').first().waitFor({ state: 'attached' });
  await page.locator('main [role=status] .animate-spin').first().waitFor({ state: 'detached' });
  await page.evaluate(axe);
  const { violations } = await page.evaluate(() =>
    (globalThis as unknown as { axe: { run(): Promise<AxeResults> } }).axe.run(),
  );
  // One line per element at fault, its markup cut to 160 characters to keep a failure readable.
  const found = violations.flatMap((rule) => rule.nodes.map((node) => `${rule.id}: ${node.html.slice(0, 160)}`));
  // Content 340 px wide in a window of 320 gives 20, and with it a finding; 0 means that nothing
  // sticks out.
  const wide = await page.evaluate(() => document.documentElement.scrollWidth - document.documentElement.clientWidth);
  return wide > 0 ? [...found, `the page is ${wide} px too wide`] : found;
}

async function everySection(page: Page, check: (section: string) => Promise<void>): Promise<void> {
  // The list is fixed before the first tap, but each button is looked up again by its position
  // when tapped, so the bar must keep its order.
  const buttons = await bar(page).getByRole('button').all();
  for (const button of buttons) {
    await button.click();
    await check((await button.textContent()) ?? '');
  }
}

it.each([
  ['eleve', {}],
  ['prof', {}],
  ['parent.eleve', {}],
  ['eleve', { viewport: { width: 320, height: 640 } }],
  ['prof', { viewport: { width: 320, height: 640 } }],
  ['eleve', { viewport: { width: 1280, height: 800 } }],
])('%s can reach everything: %j', async (account, options) => {
  const page = await phone({ reducedMotion: 'reduce', ...options });
  expect(await findings(page)).toEqual([]);
  await signIn(page, account);
  await page.getByRole('navigation').nth(1).waitFor();
  // Findings are gathered by section and compared at the end, so one bad section doesn't hide
  // those after it.
  const all: Record<string, string[]> = {};
  await everySection(page, async (section) => {
    all[section] = await findings(page);
  });
  if (account === 'parent.eleve') {
    await page.getByRole('button', { name: 'Mon espace' }).click();
    await bar(page).getByRole('button', { name: 'Accueil' }).click();
    await page.getByRole('link', { name: 'Mes enfants' }).click();
    await page.getByRole('button', { name: "Demander l'ajout d'un étudiant" }).click();
    all['Mes enfants'] = await findings(page);
  }
  expect(Object.entries(all).filter(([, found]) => found.length > 0)).toEqual([]);
});

it('keeps its width, and everything within reach, when the letters are twice as large', async () => {
  const page = await phone({ reducedMotion: 'reduce', viewport: { width: 320, height: 640 } });
  // Sizes given relative to the root's letters double with it, on the narrowest screen of these
  // tests.
  await page.addStyleTag({ content: 'html { font-size: 200% }' });
  expect(await findings(page)).toEqual([]);
  await signIn(page, 'parent.eleve');
  await page.getByRole('button', { name: 'Mon espace' }).click();
  await everySection(page, async () => expect(await findings(page)).toEqual([]));
  await bar(page).getByRole('button', { name: 'Accueil' }).click();
  await page.getByRole('link', { name: 'Mes enfants' }).click();
  await page.getByRole('button', { name: "Demander l'ajout d'un étudiant" }).click();
  // Filling and tapping fail if the field or button can't be scrolled into view or is covered,
  // which is the point here.
  await page.getByLabel('Pays (facultatif)').fill('France');
  await page.getByRole('button', { name: 'Annuler' }).click();
});

it('works by keyboard alone', async () => {
  const page = await phone();
  await page.getByRole('textbox', { name: 'E-mail' }).waitFor();
  // One Tab must lead to the e-mail field and the next to the password, so nothing may come before
  // or between them.
  await page.keyboard.press('Tab');
  await page.keyboard.type('parent@nuvrel.test');
  await page.keyboard.press('Tab');
  await page.keyboard.type('nuvrel-demo');
  await page.keyboard.press('Enter');
  // Looks before each Tab, so an element that already has the focus needs none. After 40 looks
  // without success it gives up, which also ends a focus trapped elsewhere.
  const focus = async (name: string | RegExp) => {
    const wanted = page.getByRole('button', { name }).or(page.getByRole('link', { name })).first();
    await wanted.waitFor();
    for (let i = 0; i < 40; i += 1) {
      if (await wanted.evaluate((element) => element === document.activeElement)) return;
      await page.keyboard.press('Tab');
    }
    throw new Error(`${name} can't be reached`);
  };
  await focus('Mes enfants');
  await page.keyboard.press('Enter');
  await focus("Demander l'ajout d'un étudiant");
  await page.keyboard.press('Enter');
  await page.getByRole('dialog').waitFor();
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // Read only once the dialog is gone: the focus must return to the button that opened it, or a
  // keyboard user would have to start over.
  const back = await page.evaluate(() => document.activeElement?.textContent);
  expect(back).toBe("Demander l'ajout d'un étudiant");
});
