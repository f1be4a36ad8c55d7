/*
 * Pins down how a refusal is read and how long an authorisation lasts. The table feeds differently
 * shaped refusals to a pure function; the second test wraps a fake sender that notes the x-forcage
 * header of each request, so no backend is needed.
 */
import { expect, it } from 'vitest';
import { lireBlocage, regleForcee, sousForcage, withForcingHeader } from '../client/forcing';

it.each<[string, unknown, ReturnType<typeof lireBlocage>]>([
  ['not an object', 'FORCABLE:x', null],
  ['no rule named', { message: 'Refus', hint: 'forcable' }, null],
  [
    'a marker in the hint',
    { message: 'Refus', hint: 'FORCABLE:CRENEAU_PROF_OCCUPE' },
    { regle: 'creneau_prof_occupe', forcable: true, message: 'Refus' },
  ],
  [
    'a marker in the details',
    { error: 'Refus', hint: 'Voir le bureau', details: 'Bloque:session_terminee_figee' },
    { regle: 'session_terminee_figee', forcable: false, message: 'Refus' },
  ],
  [
    'a result record',
    { success: false, error: 'Refus', blocage: { regle: 'r' } },
    { regle: 'r', forcable: true, message: 'Refus' },
  ],
  [
    'its message comes first, and it may forbid forcing',
    { message: 'M', error: 'E', blocage: { regle: 'r', forcable: false } },
    { regle: 'r', forcable: false, message: 'M' },
  ],
  [
    'the other way round in a "forcage" record',
    { message: 'M', error: 'E', forcage: { regle: 'r' } },
    { regle: 'r', forcable: true, message: 'E' },
  ],
])('reads the rule of a refusal: %s', (_cas, refus, attendu) => {
  expect(lireBlocage(refus)).toEqual(attendu);
});

it('requests carry the authorisations only while a forced operation runs', async () => {
  const entetes: (string | null)[] = [];
  const envoyer = withForcingHeader(async (input, init) => {
    entetes.push(new Request(input, init).headers.get('x-forcage'));
    return new Response();
  });
  const adresse = 'http://backend.test/rest/v1/courses';

  await envoyer(adresse);
  await sousForcage(['a1'], ['r1'], async () => {
    // The inner operation adds to the outer one: its requests carry a1 and a2, with the repeated
    // a1 listed once.
    await sousForcage(['a1', 'a2'], ['r2'], () => envoyer(adresse, { headers: { apikey: 'k' } }));
    // The inner operation is over here, so r2 is no longer forced, while r1 still is.
    expect([regleForcee('r1'), regleForcee('r2')]).toEqual([true, false]);
    await envoyer(new Request(adresse, { headers: { apikey: 'k' } }));
    // Failing on purpose shows that a rejected operation gives up its authorisations too: the
    // request after it has no header again.
    throw new Error('refus');
  }).catch(() => {});
  await envoyer(adresse);

  expect(entetes).toEqual([null, 'a1,a2', 'a1', null]);
  expect(regleForcee('r1')).toBe(false);
});
