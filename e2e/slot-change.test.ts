import { expect, it } from 'vitest';
import { person } from '../backend/demo/people';
import { phones, signIn } from './phone';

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
  const jour = page.getByRole('tabpanel');
  const heure = jour.getByRole('button').first();
  const choisi = `${await jour.getByRole('heading').textContent()} ${await heure.textContent()}`;
  await heure.click();

  await page.request.put('/local/faults', { data: { match: 'slot-change/create', drop: 'after' } });
  await envoyer.dblclick();
  await envoyer.waitFor({ state: 'detached' });
  await ouvrir();
  await page.getByRole('radiogroup', { name: choisi }).waitFor();
  const sent = (await (await page.request.get('/local/sent')).json()) as {
    kind: string;
    data: { kind?: string; studentId?: string };
  }[];
  const asked = sent.filter(({ kind, data }) => kind === 'notice' && data.kind === 'slot_change');
  expect(asked.filter(({ data }) => data.studentId === person('youssef'))).toHaveLength(1);
});
