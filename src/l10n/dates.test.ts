/*
 * Checks the locale chosen for a language code and the text written for dates, instants and
 * unreadable values. Expected hours and days depend on the device's zone, which the last test
 * changes midway to show that a cached format isn't reused wrongly.
 */
import { expect, it, vi } from 'vitest';
import { formatDateHeure, formatDateLongue, formatHeure, formatJour, intlLocale } from './dates';

it.each([
  ['EN-gb', 'en-US'],
  ['ar', 'ar-EG'],
  ['pt', 'fr-FR'],
  ['', 'fr-FR'],
  [undefined, 'fr-FR'],
])('writes %s dates as %s', (lang, locale) => {
  expect(intlLocale(lang)).toBe(locale);
});

// The tests run in New York.
it.each([
  ['a calendar date is that day in every zone', '2026-12-13', 'dim. 13 décembre 2026'],
  ['an instant is the day it has here', '2026-12-13T03:00:00Z', 'sam. 12 décembre 2026'],
  ['unreadable', 'demain', ''],
  ['missing', null, ''],
])('long date: %s', (_cas, valeur, attendu) => {
  expect(formatDateLongue(valeur, 'fr')).toBe(attendu);
});

// The patterns leave the separator before the time open, and `\s` also accepts a no-break space
// before PM.
it.each([
  ['fr', '2026-12-13T18:05:00Z', /^dim\. 13 déc\..* 13:05$/],
  ['en', '2026-12-13T18:05:00Z', /^Sun, Dec 13.* 01:05\sPM$/],
  ['ru', 'x', /^$/],
])('date and time in %s', (lang, valeur, attendu) => {
  expect(formatDateHeure(valeur, lang)).toMatch(attendu);
});

it.each([
  ['the same day here, though not in UTC', '2026-12-13T03:00:00Z', 'aujourd’hui', '22:00'],
  ['the day before', '2026-12-12T04:59:00Z', 'hier', '23:59'],
  ['earlier', '2026-12-10T15:00:00Z', 'jeu. 10 déc.', '10:00'],
  ['unreadable', 'x', '', ''],
])('a day as a heading: %s', (_cas, valeur, jour, heure) => {
  // Now is 23:00 on 12 December in New York, so 04:59Z on the 12th, 23:59 on the 11th there, is
  // yesterday.
  expect(formatJour(valeur, 'fr', Date.parse('2026-12-13T04:00:00Z'))).toBe(jour);
  expect(formatHeure(valeur, 'fr')).toBe(heure);
});

it.each([
  ['Europe/Paris', 'Africa/Algiers', '10:10'],
  ['Europe/Athens', 'Africa/Cairo', '11:10'],
  ['Africa/Algiers', 'Europe/Paris', '11:10'],
])('after a flight from %s to %s, a lesson after the clocks have changed is at %s', (from, to, hour) => {
  vi.stubEnv('TZ', from);
  formatHeure('2027-03-31T09:10:00Z', 'fr');
  formatHeure('2027-03-24T09:10:00Z', 'fr');
  vi.stubEnv('TZ', to);
  // Athens and Cairo share their January and July offsets; only April's tells their cache keys
  // apart. Without it, the Athens format would answer 12:10.
  expect(formatHeure('2027-03-31T09:10:00Z', 'fr')).toBe(hour);
  vi.unstubAllEnvs();
});
