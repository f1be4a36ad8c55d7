/*
 * Pins down which zone a person lives in, which one the screens show and from what source, and how
 * a zone is named. Blank and unknown zones must fall through to the next choice.
 */
import { expect, it } from 'vitest';
import { fuseauUtilisateur, libelleFuseau, resolveDisplayTimezone } from './display-timezone';

const APPAREIL = 'America/New_York'; // set for all tests

it.each([
  ['agent_female', 'Asia/Dubai', 'Europe/Paris'],
  ['student', 'Asia/Dubai', 'Asia/Dubai'],
  ['student', '  ', APPAREIL],
  ['student', 'Maroc', APPAREIL], // no clock knows this zone
  [null, null, APPAREIL],
])('a %s with the profile zone "%s" lives in %s', (role, profileTimezone, attendu) => {
  expect(fuseauUtilisateur({ role, profileTimezone })).toBe(attendu);
});

// A teacher's blank profile gives way to the device, a student's device goes before the profile,
// and Paris serves when both are missing.
it.each([
  ['admin', 'Asia/Dubai', 'Asia/Tokyo', 'Europe/Paris', 'reference'],
  ['teacher', 'Asia/Dubai', 'Asia/Tokyo', 'Asia/Dubai', 'profile'],
  ['teacher', ' ', 'Africa/Casablanca', 'Africa/Casablanca', 'device'],
  ['student', 'Asia/Dubai', 'Asia/Tokyo', 'Asia/Tokyo', 'device'],
  ['student', 'Europe/Paris', null, 'Europe/Paris', 'profile'],
  ['parent', null, null, 'Europe/Paris', 'reference'],
])('shows a %s (profile %s, device %s) the times of %s', (role, profileTimezone, deviceTimezone, tz, source) => {
  const isReference = tz === 'Europe/Paris';
  expect(resolveDisplayTimezone({ role, profileTimezone, deviceTimezone })).toEqual({ tz, isReference, source });
});

// The date is fixed in January because New York would read UTC-04:00 in summer. An unknown zone
// keeps its name, but gets no offset.
it.each([
  ['America/New_York', 'New York (UTC-05:00)'],
  ['Asia/Kolkata', 'Kolkata (UTC+05:30)'],
  ['UTC', 'UTC (UTC+00:00)'],
  ['Maroc', 'Maroc (UTC)'],
])('names %s', (zone, attendu) => {
  expect(libelleFuseau(zone, new Date('2025-01-15T12:00Z'))).toBe(attendu);
});
