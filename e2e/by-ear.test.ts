/*
 * Polls the browser's accessibility tree for the text of its status regions, and expects there the
 * messages of a sent e-mail, of a coming lesson and of its beginning. The tree is read through a
 * CDP session, which Firefox doesn't offer, so the test is skipped there.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { FIREFOX } from './firefox';
import { moveDate } from './move-date';
import { phones, signIn } from './phone';

const phone = phones();

/** What a screen reader says by itself, wherever the focus is. */
async function heard(page: Page): Promise<string> {
  const devtools = await page.context().newCDPSession(page);
  const { nodes } = await devtools.send('Accessibility.getFullAXTree');
  await devtools.detach();
  const of = new Map(nodes.map((node) => [node.nodeId, node]));
  // Only StaticText nodes give words: a parent's name may repeat the text of its children, and
  // reading names at each level would say it twice. An id that isn't in the tree gives an empty
  // string.
  const words = (id: string): string => {
    const node = of.get(id);
    if (!node) return '';
    return node.role?.value === 'StaticText' ? String(node.name?.value) : (node.childIds ?? []).map(words).join('');
  };
  return nodes.flatMap((node) => (node.role?.value === 'status' ? [words(node.nodeId)] : [])).join('\n');
}

it.skipIf(FIREFOX)('says that an e-mail was sent and that a lesson opens and begins', async () => {
  const page = await phone();
  await page.getByRole('button', { name: 'Mot de passe oublié ?' }).click();
  await page.getByRole('textbox', { name: 'E-mail', exact: true }).fill('eleve@nuvrel.test');
  await page.getByRole('button', { name: 'Envoyer' }).click();
  await expect.poll(() => heard(page)).toContain('Email envoyé');
  await page.getByRole('button', { name: 'Annuler' }).click();
  await signIn(page, 'eleve');
  await expect.poll(() => heard(page)).toMatch(/Votre cours commence dans \d+\smin/);
  await page.evaluate(moveDate, 15 * 60_000);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await expect.poll(() => heard(page)).toContain("C'est l'heure de votre cours");
});
