/*
 * Plays support conversations from both ends: the user's side through the pages, the office's
 * through HTTP requests that answer sends with a token of its own. The first journey takes a
 * message with a large photo through a slow line, a cut, a reload and two troubled requests, then
 * expects one conversation with three messages. The second goes the plain way, from a missing
 * subject to the reply. As answer picks the conversation written in last, each call has to follow
 * the message it is meant for.
 */
import { readFile } from 'node:fs/promises';
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { bar, PASSWORD, phones, signIn, slowLine, troubleOnce } from './phone';

const phone = phones();

/** Somebody in the office answers the conversation that was written in last, or closes it. */
async function answer({ request }: Page, body: string | null): Promise<void> {
  const key = { apikey: 'local-public-key' };
  const data = { email: 'agent@nuvrel.test', password: PASSWORD };
  const signedIn = await request.post('/auth/v1/token?grant_type=password', { headers: key, data });
  const { access_token } = (await signedIn.json()) as { access_token: string };
  // The agent's own token goes on these requests, so the thread is read and changed as the office,
  // whoever is signed in on the page.
  const headers = { ...key, authorization: `Bearer ${access_token}` };
  // Newest first and limited to one row. At least one conversation must exist by now, as thread.id
  // is read below without a check.
  const newest = '/rest/v1/support_threads?select=id&order=last_message_at.desc&limit=1';
  const [thread] = (await (await request.get(newest, { headers })).json()) as [{ id: string }];
  // A null body takes the second branch and closes the thread without writing anything in it. An
  // empty string would do the same, being falsy.
  const answered = body
    ? await request.post('/api/support/reply', { headers, data: { threadId: thread.id, body } })
    : await request.patch(`/rest/v1/support_threads?id=eq.${thread.id}`, { headers, data: { status: 'closed' } });
  expect(answered.ok()).toBe(true);
}

it('a photo of 8 MB reaches a closed office once, whatever gets lost, and its answer the open conversation', async () => {
  const page = await phone();
  // The real settings are fetched and only open_days is emptied, so the office is closed on
  // whatever day the test runs while the rest stays as served.
  await page.route('**/rest/v1/support_settings*', async (route) => {
    const settings = (await (await route.fetch()).json()) as object;
    await route.fulfill({ json: { ...settings, open_days: [] } });
  });
  await signIn(page, 'eleve');
  const setLine = await slowLine(page);

  const write = async () => {
    await bar(page).getByText('Support').click();
    await page.getByText('Support fermé').first().waitFor();
    await page.getByRole('button', { name: 'Nouveau message' }).first().click();
  };
  await write();
  const form = page.getByRole('dialog', { name: 'Nouveau message' });
  const send = form.getByRole('button', { name: 'Envoyer' });
  await form.getByLabel('Sujet de la demande').selectOption('Déclarer une absence');
  await form.getByRole('link', { name: 'Aller à mon accueil' }).waitFor();
  await form.getByLabel('Sujet de la demande').selectOption('Problème de paiement');
  await send.press('Enter'); // still off, it leads to what is missing
  // Typed with no field named, so the words reach the message only if the Enter above has moved
  // the focus there.
  await page.keyboard.type('Ma carte est refusée.');
  await setLine('slow');
  // What stands behind its end belongs to no picture.
  const buffer = Buffer.concat([await readFile('src/ui/icon.png'), Buffer.alloc(8_000_000)]);
  await form.locator('input[type=file]').setInputFiles({ name: 'carte.png', mimeType: 'image/png', buffer });
  // isDisabled answers at once instead of waiting, so this reads the button before the photo is
  // listed. The file goes in as carte.png and counts as ready when carte.jpg appears.
  expect(await send.isDisabled()).toBe(true);
  await form.getByText('carte.jpg').waitFor();

  await setLine('cut');
  await send.click();
  await form.getByText('Pas de connexion internet.').waitFor();
  await setLine('slow');
  // With 'commit' the reload returns as soon as the new document starts to arrive, rather than
  // waiting for a load event on the slow line.
  await page.reload({ waitUntil: 'commit' }); // the phone has ended the app
  await write();
  // Nothing is attached a second time: the photo has to come back by itself after the reload.
  await form.getByText('carte.jpg').waitFor();
  // Trouble is set twice and a double tap follows, yet a single row may be found in the list
  // below.
  for (let lost = 0; lost < 2; lost++) await troubleOnce(page, 'POST', '/rest/v1/support_');
  await send.dblclick();
  await page.getByText('Votre message a bien été envoyé').waitFor();
  await page.getByRole('button', { name: 'Fermer' }).last().click();

  const rows = page.getByRole('tabpanel').getByRole('button', { name: 'Problème de paiement' });
  expect(await rows.count()).toBe(1);
  await rows.click();
  const talk = page.getByRole('dialog', { name: 'Problème de paiement' });
  // Keeps the list items that name a sender, Vous or Bureau. Three are expected at the end: the
  // first message, the office's answer and one Merci, though that was tapped twice.
  const messages = talk.getByRole('listitem').filter({ hasText: /Vous|Bureau/ });
  await talk.getByText('Ma carte est refusée.').waitFor();
  await talk.getByRole('link', { name: 'carte.jpg' }).waitFor();
  // Sent with asterisks and awaited without them, so the conversation has to render the emphasis
  // instead of showing the marks.
  await answer(page, 'Essayez avec une **autre** carte.');
  await talk.getByText('Essayez avec une autre carte.').waitFor();
  await talk.getByLabel('Tapez votre message...').fill('Merci');
  await talk.getByRole('button', { name: 'Envoyer' }).dblclick();
  await page.getByText('Votre message a bien été envoyé').waitFor();
  await page.getByRole('button', { name: 'Fermer' }).last().click();
  await talk.getByText('Merci').waitFor();
  expect(await messages.count()).toBe(3);

  await talk.getByLabel('Tapez votre message...').fill('Et par virement ?');
  // The office closes the conversation while a reply is typed but unsent. Those words have to turn
  // up in the new message form that is opened from it.
  await answer(page, null);
  await talk.getByRole('button', { name: 'Nouveau message' }).click();
  expect(await form.getByLabel('Votre message').inputValue()).toBe('Et par virement ?');
});

it('a teacher writes to the office and reads its answer', async () => {
  const page = await phone();
  await signIn(page, 'prof2');
  await bar(page).getByText('الدعم').click();
  await page.getByRole('button', { name: 'محادثة جديدة' }).click();
  const form = page.getByRole('dialog', { name: 'محادثة جديدة' });
  // Sent empty on purpose, to see the subject asked for before anything is filled in.
  await form.getByRole('button', { name: 'إرسال' }).click();
  await form.getByText('الموضوع مطلوب.').waitFor();
  await form.getByLabel('الموضوع').fill('انقطاع الإنترنت');
  await form.getByLabel('رسالتك').fill('سأتأخر عشر دقائق.');
  await form.getByRole('button', { name: 'إرسال' }).click();
  const talk = page.getByRole('dialog', { name: 'انقطاع الإنترنت' });
  await talk.getByText('سأتأخر عشر دقائق.').waitFor();
  await answer(page, 'أخبرنا الطالب.');
  await talk.getByText('أخبرنا الطالب.').waitFor();
});
