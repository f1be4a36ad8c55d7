/*
 * Drives one lesson move through the browser while its first POST is troubled, then reads the
 * outcome from two sides: the form, opened again, and what the office was told. The name that
 * moveLesson returns links the two halves, since the reopened form has to show a group of that
 * name.
 */
import { expect, it } from 'vitest';
import { person } from '../backend/demo/people';
import { moveLesson, phones, signIn, toldOffice, troubleOnce } from './phone';

const phone = phones();

it('moves a lesson once on the clock of the phone, though the answer is lost after two taps', async () => {
  const page = await phone({ timezoneId: 'Africa/Cairo' });
  await signIn(page, 'parent.eleve');
  await page.getByRole('button', { name: 'Mon espace' }).click();
  const ouvrir = async () => {
    await page.getByRole('button', { name: 'Faire une démarche' }).click();
    await page.getByRole('button', { name: 'NVR-1118' }).click();
    await page.getByRole('button', { name: 'Changer mon créneau' }).click();
  };
  await ouvrir();
  const envoyer = page.getByRole('button', { name: 'Envoyer la demande' });
  expect(await envoyer.isDisabled()).toBe(true);
  const choisi = await moveLesson(page);

  await troubleOnce(page, 'POST', '/slot-change/create');
  await envoyer.dblclick();
  await page.getByRole('dialog').getByText("C'est fait.").waitFor();
  // The button must have left the page before the form is opened again, otherwise the group
  // awaited below could still be the one in the first form.
  await envoyer.waitFor({ state: 'detached' });
  await ouvrir();
  await page.getByRole('radiogroup', { name: choisi }).waitFor();
  const told = async () =>
    (await toldOffice()).filter(({ kind, studentId }) => kind === 'slot_change' && studentId === person('youssef'));
  await expect.poll(told).toHaveLength(1);
});
