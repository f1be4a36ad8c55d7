/*
 * Checks that a lookup falls back to French both when a language is unknown and when a table lacks
 * it.
 */
import { expect, it } from 'vitest';
import { textPicker } from './langue';
import { rescheduleReasonLabel } from './reschedule-reasons';
import { timezoneLabel } from './time-zones';

// 'constructor' is a property every plain object inherits, so a lookup without the check of known
// codes would return a function here.
it.each([
  ['en', 'Hello'],
  ['es', 'Bonjour'],
  ['de', 'Bonjour'],
  ['constructor', 'Bonjour'],
  [undefined, 'Bonjour'],
])('a table in two languages, asked for %s', (langue, attendu) => {
  expect(textPicker({ fr: 'Bonjour', en: 'Hello' }, langue)).toBe(attendu);
});

it('says why a lesson was moved, in French for an unknown language', () => {
  expect(['en', 'de'].map((lang) => rescheduleReasonLabel('moved', lang))).toEqual(['Course moved', 'Cours déplacé']);
  // A lesson without a reason gives an empty string, not a fallback text.
  expect(rescheduleReasonLabel(null, 'fr')).toBe('');
});

it('says whose time it is', () => {
  expect(timezoneLabel({ isReference: true }, 'es')).toBe('hora de Francia');
  expect(timezoneLabel({ isReference: false }, 'de')).toBe('');
});
