import { expect, it } from 'vitest';
import { phones, signIn } from './phone';

const phone = phones();

it('moves a child’s lesson once though its answer is lost, then takes an absence that the quota leaves uncovered', async () => {
  const page = await phone({ timezoneId: 'America/Montreal' });
  await signIn(page, 'parent');
  await page.getByRole('button', { name: 'Lina Benali' }).click();
  const ouvrir = async () => {
    await page.getByRole('button', { name: 'Faire une démarche' }).click();
    await page.getByRole('button', { name: /Coran · NVR-1115/ }).click();
    await page.getByRole('button', { name: 'Déclarer une absence' }).click();
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /Mariam Hassan/ })
      .last()
      .click();
  };
  const fermee = () => page.getByRole('dialog').first().waitFor({ state: 'detached' });
  const avis = async () => {
    const sent = (await (await page.request.get('/local/sent')).json()) as {
      kind: string;
      data: { details?: string };
    }[];
    return sent
      .filter(({ kind, data }) => kind === 'notice' && data.details?.includes('Fête de l’école'))
      .map(({ data }) => data.details);
  };

  await ouvrir();
  await page.getByText('0/1').waitFor();
  await page.getByRole('button', { name: 'Demander un rattrapage' }).click();
  await page.getByRole('button', { name: 'Semaine suivante' }).click();
  await page.getByRole('tabpanel').getByRole('button').first().click();
  await page.getByRole('button', { name: 'Motif (facultatif)' }).click();
  await page.getByLabel('Motif (facultatif)').fill('Fête de l’école');
  await page.request.put('/local/faults', { data: { match: 'POST /rest/v1/rattrapage_requests', drop: 'after' } });
  await page.getByRole('button', { name: 'Envoyer la demande' }).dblclick();
  await page.getByText('Demande envoyée.').waitFor();
  await fermee();
  expect(await avis()).toEqual([expect.stringMatching(/^Demande de rattrapage → .* \(motif : Fête de l’école\)$/)]);

  await ouvrir();
  await page.getByText('votre quota de rattrapage est dépassé').waitFor();
  await page.getByRole('button', { name: 'Déclarer une absence non rattrapable' }).dblclick();
  await page.getByRole('alertdialog').getByRole('button', { name: 'Déclarer une absence non rattrapable' }).click();
  await page.getByText('Votre absence a bien été enregistrée.').waitFor();
  await page.getByRole('button', { name: 'Fermer' }).last().click();
  await fermee();
  expect(await avis()).toHaveLength(1);
});
