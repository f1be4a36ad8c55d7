/*
 * Checks how an unsuccessful answer turns into a code and words: the backend's through safeQuery,
 * the site's through siteFailure. Where the answer settles nothing, the code also stands in for
 * the words.
 */
import { expect, it } from 'vitest';
import { siteFailure } from './failure';
import { safeQuery } from './query';

/**
 * The default code stands in no table of backendFailure, so such a case ends as 'refused' unless
 * its words match a pattern.
 */
const refused = (status: number, message: string, code = 'P0001') =>
  Promise.resolve({ data: null, error: { message, code }, status });

it.each([
  ['nobody answers in time', new Promise<never>(() => {}), 'no_answer', 'no_answer'],
  ['the network fails', refused(0, 'TypeError: Failed to fetch', ''), 'no_answer', 'no_answer'],
  ['the backend is in trouble', refused(503, 'upstream connect error', ''), 'unavailable', 'unavailable'],
  ['the sign-in ran out', refused(401, 'JWT expired', 'PGRST301'), 'unavailable', 'unavailable'],
  ['a rule refuses', refused(400, 'Session terminée.'), 'refused', 'Session terminée.'],
  ['row access refuses', refused(403, 'new row violates row-level security policy', '42501'), 'refused', ''],
  ['a web server finds it too large', refused(413, '<html>413 Request Entity Too Large'), 'refused', ''],
  ['a key refuses', refused(409, 'duplicate key', '23505'), 'duplicate', 'duplicate key'],
  ['an older table', refused(400, "Could not find the 'x' column", 'PGRST204'), 'missing_column', expect.any(String)],
])('says why a query failed: %s', async (_case, query, code, error) => {
  // The limit of 1 ms ends the query that never settles; the others are settled already, and their
  // callbacks run before the timer can.
  expect(await safeQuery(query, 1)).toEqual({ success: false, code, error });
});

it.each([
  [null, {}, 'no_answer', 'no_answer'],
  [504, { error: 'Gateway Timeout' }, 'unavailable', 'unavailable'],
  [409, { error: 'Ce créneau est pris.' }, 'refused', 'Ce créneau est pris.'],
  [404, {}, 'refused', 'Erreur 404'],
])('says why the site did not do it: %s %j', (status, answer, code, error) => {
  expect(siteFailure({ status, answer })).toEqual({ success: false, code, error });
});
