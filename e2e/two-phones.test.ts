/*
 * Sets two signed-in screens against the same record, lets one save first, and looks at what the
 * other is told and what it keeps of its typing. The later screen has to start from the old state,
 * so its form is opened, or its draft written, before the first one saves. The small helpers take
 * the page as their first argument, which shows at each step whose turn it is. The journeys cover
 * a family's requests, a teacher's board and a student's mark.
 */
import type { Page } from 'playwright-core';
import { expect, it } from 'vitest';
import { moveLesson, phones, signIn } from './phone';

const phone = phones();

/** The mother's phone, and the child's. */
async function family(): Promise<[Page, Page]> {
  const [mother, child] = [await phone(), await phone()];
  await Promise.all([signIn(mother, 'parent'), signIn(child, 'eleve')]);
  // The mother's account has more than one child, so one is chosen here. The child's own screen
  // needs no such step.
  await mother.getByRole('button', { name: 'Adam Benali' }).click();
  return [mother, child];
}

const ask = async (page: Page, session: string, what: string) => {
  await page.getByRole('button', { name: 'Faire une démarche' }).click();
  await page.getByRole('button', { name: session }).click();
  await page.getByRole('button', { name: what }).click();
};
/**
 * The default is the button of the slot and absence forms; the pause, the board and the mark pass
 * the name of their own.
 */
const send = (page: Page, name = 'Envoyer la demande') => page.getByRole('button', { name }).click();
/**
 * With first() the wait is over only when no dialog is left on the page, because the locator would
 * move on to the next one.
 */
const closed = (page: Page) => page.getByRole('dialog').first().waitFor({ state: 'detached' });
/**
 * A button and a field share this name: the button has to be pressed before the label leads to a
 * field that can be filled.
 */
const reason = async (page: Page, name: string, text: string) => {
  await page.getByRole('button', { name }).click();
  await page.getByLabel(name).fill(text);
};

it('tells the second phone of a family what the first has changed, and keeps what was typed there', async () => {
  const [mother, child] = await family();

  // The weekly times: each moves another one.
  const move = async (page: Page, slot: number, day: string) => {
    await ask(page, 'NVR-1102', 'Changer mon créneau');
    await page.getByRole('radiogroup').nth(slot).getByText('Modifier ce créneau').click();
    await page.getByRole('tab', { name: day }).click();
    return moveLesson(page, slot);
  };
  // Slot 0 goes to Tuesday on the mother's phone and slot 1 to Wednesday on the child's, neither
  // of them sent yet. As the slots differ, both changes can hold, and the child's form is expected
  // to show both in the end.
  const [tuesday, wednesday] = await Promise.all([move(mother, 0, 'Mar'), move(child, 1, 'Mer')]);
  await reason(mother, 'Motif (facultatif)', 'Sport');
  await send(child);
  await closed(child);
  // This try ends in an alert, because the child's change came first. The form then takes in the
  // Wednesday time and keeps 'Sport', so the mother can send again without typing anything anew.
  await send(mother);
  await mother.getByRole('alert').getByText("Quelqu'un d'autre a changé ceci entre-temps").waitFor();
  await mother.getByRole('radiogroup', { name: wednesday }).waitFor();
  expect(await mother.getByLabel('Motif (facultatif)').inputValue()).toBe('Sport');
  await send(mother);
  await closed(mother);
  await ask(child, 'NVR-1102', 'Changer mon créneau');
  await child.getByRole('radiogroup', { name: tuesday }).waitFor();
  await child.getByRole('radiogroup', { name: wednesday }).waitFor();
  await child.reload();

  // One lesson, made up for once.
  const makeUp = async (page: Page) => {
    await ask(page, 'NVR-1102', 'Déclarer une absence');
    // Both phones have to land on the same lesson here, or there would be no conflict to show.
    await page.getByRole('dialog').getByRole('button', { name: /Ahmad/ }).last().click();
    await page.getByRole('button', { name: 'Demander un rattrapage' }).click();
    await page.getByRole('button', { name: 'Semaine suivante' }).click();
    await page.getByRole('tabpanel').getByRole('button').first().click();
  };
  await Promise.all([makeUp(mother), makeUp(child)]);
  await reason(mother, 'Motif (facultatif)', 'Mariage');
  await send(child);
  await closed(child);
  // The mother hasn't sent anything yet: the news has to reach her open form by itself. Her reason
  // stays readable while the send button goes.
  await mother.getByText("Ce cours n'est plus prévu.").waitFor();
  expect(await mother.getByLabel('Motif (facultatif)').inputValue()).toBe('Mariage');
  expect(await mother.getByRole('button', { name: 'Envoyer la demande' }).count()).toBe(0);
  await mother.reload();
  // One pause, of the sister's session: the mother also has a tablet.
  const tablet = await phone();
  await signIn(tablet, 'parent');
  for (const page of [mother, tablet]) await page.getByRole('button', { name: 'Lina Benali' }).click();
  const choices = (page: Page) => ask(page, 'NVR-1115', 'Demander un arrêt ou une pause');
  const pause = (page: Page) => page.getByRole('button', { name: 'Pause (temporaire)' }).click();
  await choices(mother);
  const cancel = mother.getByRole('button', { name: 'Annuler ma demande' });
  await cancel.click(); // the demo's own request
  // The first click brings up a second button of the same name, and nth(1) is that one. The
  // earlier request has to be withdrawn before the pause can be chosen.
  await cancel.nth(1).click();
  await pause(mother);
  await choices(tablet);
  await pause(tablet);
  await reason(mother, 'Motif (facultatif)', 'Voyage');
  await send(tablet, 'Confirmer la demande');
  // Under the mother's form the answer stands as well, before she sends.
  for (const page of [tablet, mother]) await page.getByText('Pause temporaire en attente bureau').waitFor();
  await send(mother, 'Confirmer la demande');
  // Sending in spite of the notice has to name the pause already asked for, and leave 'Voyage' in
  // its field.
  await mother.getByText('Une pause a été demandée entre-temps pour cette session').waitFor();
  expect(await mother.getByLabel('Motif (facultatif)').inputValue()).toBe('Voyage');
});

it('lets a teacher choose where the phone and the tablet have changed the same words of a board', async () => {
  const [mobile, tablet] = [await phone(), await phone()];
  const board = (page: Page) => page.getByRole('listitem').filter({ hasText: 'في البيت' });
  const edit = (page: Page) => board(page).getByRole('button', { name: 'تعديل' }).click();
  for (const page of [mobile, tablet]) {
    await signIn(page, 'prof2');
    await page.getByText('صفحات أخرى').click();
    await page.getByRole('link', { name: 'مكتبتي' }).click();
    await page.getByRole('tab', { name: 'سبورات الحصص' }).click();
    await edit(page);
  }
  const notes = (page: Page) => page.getByLabel('ملاحظات للطالب (اختياري)');
  const title = (page: Page) => page.getByLabel('العنوان (اختياري)');
  await notes(mobile).fill('Téléphone');
  await mobile.keyboard.press('Escape'); // the back key gives nothing up
  // Opened again before the tablet saves, so the phone's draft still rests on the older board.
  await edit(mobile);
  // Both screens change the notes, but only the tablet changes the title. Once the phone has
  // chosen its own text, the form should hold 'Au marché' from the tablet and 'Téléphone' from the
  // phone.
  await notes(tablet).fill('Tablette');
  await title(tablet).fill('Au marché');
  await send(tablet, 'حفظ');
  await closed(tablet);
  await send(mobile, 'حفظ');
  await mobile.getByText('عُدّلت هذه السبورة على جهاز آخر').waitFor();
  await mobile.getByText('Tablette').waitFor();
  await mobile.getByRole('button', { name: 'الاحتفاظ بنصّي' }).click();
  expect([await title(mobile).inputValue(), await notes(mobile).inputValue()]).toEqual(['Au marché', 'Téléphone']);
  // The choice only settles what stands in the form; the board still has to be saved.
  await send(mobile, 'حفظ');
  await closed(mobile);
});

it('keeps what the tablet has saved of a mark, and what was typed on the phone', async () => {
  const [mobile, tablet] = [await phone(), await phone()];
  const marks = (page: Page) => page.getByRole('button', { name: 'علامة', exact: true }).click();
  // Found by words of its comment. The new comment, 'Bon niveau de lecture', contains them too, so
  // the locator fits before and after the change.
  const mark = (page: Page) => page.getByRole('dialog').getByRole('listitem').filter({ hasText: 'niveau de lecture' });
  const oral = (page: Page) => page.getByLabel('العلامة شفوي');
  const comment = mobile.getByLabel('ملاحظة (اختيارية)');
  for (const page of [mobile, tablet]) {
    await signIn(page, 'prof2');
    await page.getByRole('link', { name: 'طلابي' }).click();
    await page.getByRole('group').filter({ hasText: 'Adam Benali' }).locator('summary').click();
    await marks(page);
    await mark(page).getByRole('button', { name: 'تعديل' }).click();
  }
  await comment.fill('Bon niveau de lecture');
  await mobile.keyboard.press('Escape');
  await oral(tablet).fill('18');
  await send(tablet, 'حفظ');
  await mark(tablet).getByText('18').waitFor();
  // Only the list of marks is opened, without pressing تعديل again: the change left with Escape
  // has to come back open, comment included.
  await marks(mobile);
  await oral(mobile).fill('19');
  // The first save is met by an alert that names the tablet's 18, with 19 and the comment left in
  // their fields. The second goes through, and the tablet has to show 19 without a reload.
  await send(mobile, 'حفظ');
  await mobile.getByRole('alert').getByText('18').waitFor();
  expect([await oral(mobile).inputValue(), await comment.inputValue()]).toEqual(['19', 'Bon niveau de lecture']);
  await send(mobile, 'حفظ');
  await mark(tablet).getByText('19').waitFor();
});
