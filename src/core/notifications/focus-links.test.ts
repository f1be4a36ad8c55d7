/*
 * Checks how notification links are built, completed from metadata, stripped of host and language,
 * and refused when they would lead out of the app. The functions are pure, so tables of inputs and
 * expected results are enough.
 */
import { expect, it } from 'vitest';
import {
  cheminDeLien,
  lienCibleDeNotification,
  localizeNotifLink,
  stripNotifLocale,
  withFocus,
  withFocusMeta,
} from './focus-links';

// 0 is a real target and stays, while null and empty values are left out. Unless encoded, 'a&b=c'
// would be read as a second parameter.
it.each<[string, string | number | null, Record<string, unknown> | undefined, string]>([
  ['/my-homework', 0, undefined, '/my-homework?focus=0'],
  [
    '/fr/students/9?x=1',
    'r1',
    { section: 'attestations', vide: '' },
    '/fr/students/9?x=1&focus=r1&section=attestations',
  ],
  ['/my-books', null, {}, '/my-books'],
  ['/my-books', 'a&b=c', undefined, '/my-books?focus=a%26b%3Dc'],
])('withFocus %s %s', (path, focus, params, expected) => {
  expect(withFocus(path, focus, params)).toBe(expected);
});

it('withFocusMeta repeats the target and keeps the rest', () => {
  expect(withFocusMeta({ kind: 'k' }, 12, 'course')).toEqual({ kind: 'k', focus_id: '12', focus_kind: 'course' });
  expect(withFocusMeta(null, '')).toEqual({});
});

// `attendance_alert` serves as the target when there is no `focus_id`, and a target already in the
// link wins over the metadata.
it.each([
  ['/my-tracking', { attendance_alert: 'a1' }, '/my-tracking?focus=a1'],
  ['/x?focus=1', { focus_id: '2' }, '/x?focus=1'],
  ['/x', null, '/x'],
  [null, { focus_id: '2' }, null],
])('lienCibleDeNotification %s', (link, metadata, expected) => {
  expect(lienCibleDeNotification(link, metadata)).toBe(expected);
});

// Only a whole language segment is removed, so '/french' stays. '/fr//evil.example' turns into an
// outside address once its prefix is gone, which is why `cheminDeLien` has to test the stripped
// path.
it.each([
  ['https://site.example/ar/my-books?focus=2', '/my-books?focus=2', '/my-books?focus=2'],
  ['https://site.example', '/', '/'],
  ['fr', '/', '/'],
  ['/es?x=1', '/?x=1', '/?x=1'],
  ['/french', '/french', '/french'],
  ['//evil.example', '//evil.example', null],
  ['/fr//evil.example', '//evil.example', null],
  ['https://site.example//evil.example', '//evil.example', null],
  ['/\\evil.example', '/\\evil.example', null],
  ['/fr/\t/evil.example', '/\t/evil.example', null],
  ['javascript:alert(1)', '/javascript:alert(1)', '/javascript:alert(1)'],
])('%j leads to %j and opens %j', (link, path, opened) => {
  expect(stripNotifLocale(link)).toBe(path);
  expect(cheminDeLien(link)).toBe(opened);
});

// An unknown language becomes French and an empty link the fallback; the root path adds no slash
// after the language.
it.each([
  ['', 'de', '/fr/my-notifications'],
  ['/fr/my-books', 'ar', '/ar/my-books'],
  ['/en', 'es', '/es'],
])('localizeNotifLink %j %s', (link, lang, expected) => {
  expect(localizeNotifLink(link, lang)).toBe(expected);
});
