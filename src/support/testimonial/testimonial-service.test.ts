/*
 * Tests reading, saving and deleting a testimonial against a test backend, with the office's
 * notifications read straight from the database. Each test starts signed in, connected, and
 * without a testimonial or a notice of one. The saves state which version was seen, and the tests
 * change that version behind the service's back, or lose the answer, to see what comes of it.
 */
import { afterAll, beforeAll, beforeEach, expect, it } from 'vitest';
import { openTestPage } from '../../../testing/test-page';
import type { Testimonial, TestimonialText } from './testimonial-service';

let page: Awaited<ReturnType<typeof openTestPage>>;
let service: typeof import('./testimonial-service');
let userId: string;

beforeAll(async () => {
  page = await openTestPage();
  // Loaded only once the test page is open; the import at the top is of types alone and loads
  // nothing.
  service = await import('./testimonial-service');
});
afterAll(() => page.backend.close());

const sql = (query: string, values: unknown[] = []) => page.backend.db.full((tx) => tx.query(query, values));
/**
 * Several recipients of the same notice count once, as only distinct texts are read.
 */
const avis = () =>
  sql(`select distinct body from notifications where title like '%témoignage à valider' order by body`).then((lus) =>
    lus.map(({ body }) => body),
  );

/**
 * The blanks around the name and the quote are there on purpose: the first test expects them to be
 * gone after saving.
 */
const TEXTE: TestimonialText = {
  authorName: ' Adam ',
  location: '',
  quote: ' Je lis enfin tout seul, merci ! ',
  gender: 'male',
  rating: 5,
  title: '',
  photoUrl: null,
  consent: true,
};

beforeEach(async () => {
  userId = await page.signIn('eleve@nuvrel.test');
  // Undoes a connection that an earlier test has cut, before the clearing up below.
  page.reconnect();
  await sql('delete from student_testimonials where user_id = $1', [userId]);
  await sql(`delete from notifications where title like '%témoignage à valider'`);
});

const lire = () => service.fetchMyTestimonial(userId);
/**
 * By default a first testimonial with a new id: nothing seen, and the text above with just the
 * given fields changed.
 */
const enregistrer = (dit: Partial<TestimonialText> = {}, vu: Testimonial | null = null, id = crypto.randomUUID()) =>
  service.saveTestimonial({ ...TEXTE, ...dit }, { userId, id, vu });
const decider = (status: string) =>
  sql('update student_testimonials set status = $2 where user_id = $1', [userId, status]);

it('tells the office of a first testimonial and of one made again, not of a change while it waits', async () => {
  expect(await enregistrer()).toEqual({ success: true });
  const premier = await lire();
  expect(premier).toMatchObject({ authorName: 'Adam', quote: 'Je lis enfin tout seul, merci !', status: 'pending' });
  await expect.poll(avis).toEqual(['Adam a soumis un témoignage (5★).']);

  // Without a rating the notice would read differently, so one sent by mistake here would show up
  // as a second text.
  expect(await enregistrer({ rating: null }, premier)).toEqual({ success: true });
  await decider('rejected');
  // Whoever hasn't seen the refusal is told first.
  expect(await enregistrer({}, premier)).toMatchObject({ code: 'changed', now: { status: 'rejected' } });
  // Neither the change while it waited nor the refused attempt has told the office anything.
  expect(await avis()).toHaveLength(1);
  expect(await enregistrer({ rating: null }, await lire())).toEqual({ success: true });
  await expect.poll(avis).toEqual(['Adam a soumis un témoignage (5★).', 'Adam a soumis un témoignage.']);
  // The id is still the first one: a testimonial made again is the same row, back to pending.
  expect(await lire()).toMatchObject({ id: premier!.id, status: 'pending', rating: null });
});

it('covers nothing that another phone has written meanwhile', async () => {
  await enregistrer();
  const vu = await lire();
  const quote = 'Écrit longuement sur l’autre téléphone.';
  await sql('update student_testimonials set quote = $2 where user_id = $1', [userId, quote]);
  // Two outdated views: the text before the change, and a form that believes there is none yet.
  // Both get the current quote back.
  for (const ancien of [vu, null]) {
    expect(await enregistrer({ title: 'Merci' }, ancien)).toMatchObject({ code: 'changed', now: { quote } });
  }
  // With a fresh reading the same change goes through.
  expect(await enregistrer({ quote, title: 'Merci' }, await lire())).toEqual({ success: true });
});

it('leaves a published testimonial as it is, and says so', async () => {
  await enregistrer();
  const vu = await lire();
  await decider('approved');
  const publie = { success: false, error: expect.stringContaining('est publié') };
  // The view is outdated as well, but the answer has to name the publication and not just a
  // change.
  expect(await enregistrer({ quote: 'Autre chose, après la publication.' }, vu)).toMatchObject(publie);
  expect(await service.deleteTestimonial({ id: vu!.id, userId })).toMatchObject(publie);
  expect(await lire()).toMatchObject({ quote: vu!.quote, status: 'approved' });
});

it('deletes one, also a second time', async () => {
  await enregistrer();
  const { id } = (await lire())!;
  expect(await service.deleteTestimonial({ id, userId })).toEqual({ success: true });
  expect(await lire()).toBeNull();
  // Nothing left to delete counts as success, so a repeated tap doesn't end in an error.
  expect(await service.deleteTestimonial({ id, userId })).toEqual({ success: true });
});

it('is saved once, and told of once, whatever answer gets lost', async () => {
  // Chosen beforehand, so that a repeated sending can be known by its id.
  const id = crypto.randomUUID();
  await page.loseAnswers('POST /rest/v1/student_testimonials', 1);
  expect(await enregistrer({}, null, id)).toEqual({ success: true });

  // The reading in the next call is an argument and runs before the save, so it still gets its
  // answer; only the change goes without one.
  page.cutAfter('PATCH', 'student_testimonials');
  expect(await enregistrer({ quote: 'Je lis enfin tout seul, et sans peur.' }, await lire(), id)).toMatchObject({
    code: 'no_answer',
  });
  page.reconnect();
  // A new reading takes in whatever the unanswered change has left behind, and the next change
  // then succeeds.
  expect(await enregistrer({ quote: 'Je lis enfin tout seul, et avec joie.' }, await lire(), id)).toEqual({
    success: true,
  });
  expect(await lire()).toMatchObject({ id, quote: 'Je lis enfin tout seul, et avec joie.' });
  await expect.poll(avis).toHaveLength(1);
});

it('fails when it could not be read: a form for a first one would cover what is there', async () => {
  await page.breakDown('GET /rest/v1/student_testimonials');
  // Null would mean that there is no testimonial, so a failed reading has to throw instead.
  await expect(lire()).rejects.toThrow();
  expect(await enregistrer()).toMatchObject({ success: false, code: 'unavailable' });
});
