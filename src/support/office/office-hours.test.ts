/*
 * Pins the office timetable and its wording to exact values: when an office is open, when it opens
 * next, and how hours, closed days, reopening and the closed message read in the five languages.
 * The cases start from the brothers' default hours, Saturday to Wednesday from 8 to 17 on the
 * Paris clock, and change single fields where they need to. Where the current time matters it is
 * passed in, so the results don't hang on the day of the run.
 */
import { expect, it } from 'vitest';
import type { Langue } from '../../l10n/langue';
import { DEFAULT_SUPPORT_SETTINGS, isOfficeOpen, nextOfficeOpening, type OfficeHours } from './office-hours';
import {
  closedAutoReply,
  customClosedMessage,
  formatClosedDaysLine,
  formatOpeningHours,
  formatOpeningHoursDetail,
  formatReopenDate,
  formatReopenDateTime,
} from './office-words';

const office: OfficeHours = DEFAULT_SUPPORT_SETTINGS.brothers;

// Paris is at UTC+1 in December: 15:59:59Z is 16:59:59 there and still open, 16:00Z is 17:00 and
// closed, since closeHour is the first closed hour. At 07:15 the same day still counts, as 7 < 8.
// From Wednesday noon the search passes over Thursday and Friday to Saturday.
it.each([
  ['Saturday 16:59', '2025-12-20T15:59:59Z', true, '2025-12-21T07:00:00Z'],
  ['Saturday 17:00', '2025-12-20T16:00:00Z', false, '2025-12-21T07:00:00Z'],
  ['Saturday 07:15', '2025-12-20T06:15:00Z', false, '2025-12-20T07:00:00Z'],
  ['Wednesday 12:00', '2025-12-17T11:00:00Z', true, '2025-12-20T07:00:00Z'],
  ['Thursday 10:00', '2025-12-18T09:00:00Z', false, '2025-12-20T07:00:00Z'],
  ['the night of the clock change, Saturday 23:30', '2025-03-29T22:30:00Z', false, '2025-03-30T06:00:00Z'],
])('%s in Paris', (_when, now, open, opening) => {
  expect(isOfficeOpen(office, new Date(now))).toBe(open);
  // In the last row the clocks go forward during the night: 8:00 on 30 March is at UTC+2, so
  // 06:00Z. Adding whole days of 24 hours to a UTC time would miss it by an hour.
  expect(nextOfficeOpening(office, new Date(now))).toEqual(new Date(opening));
});

it('an office with one day opens again a week later; one without days never does', () => {
  const saturday = new Date('2025-12-20T09:00:00Z');
  // At 10:00 in Paris today's opening is past, so the search starts at day 1. It finds the day at
  // the last step, (6 + 7) % 7 = 6; a loop that ended at 6 would give null.
  expect(nextOfficeOpening({ ...office, openDays: [6] }, saturday)).toEqual(new Date('2025-12-27T07:00:00Z'));
  expect(isOfficeOpen({ ...office, openDays: [] }, saturday)).toBe(false);
  expect(nextOfficeOpening({ ...office, openDays: [] }, saturday)).toBeNull();
});

// Each row has the summary, the detail and the closed days. The days must come out from Saturday
// on, although openDays holds them as 0, 1, 2, 3, 6. The match is exact, down to the hyphen in
// "08h-17h" and the longer dash in "08h00–17h00".
it.each<[Langue, string, string, string]>([
  [
    'fr',
    'Ouvert Sam, Dim, Lun, Mar, Mer · 08h-17h (heure de Paris) · Fermé Jeudi et Vendredi',
    'Samedi, dimanche, lundi, mardi et mercredi · 08h00–17h00 (heure de Paris)',
    'Fermé le jeudi et le vendredi',
  ],
  [
    'en',
    'Open Sat, Sun, Mon, Tue, Wed · 08:00–17:00 (Paris time) · Closed Thursday and Friday',
    'Saturday, Sunday, Monday, Tuesday and Wednesday · 08:00–17:00 (Paris time)',
    'Closed on Thursday and Friday',
  ],
  [
    'ar',
    'مفتوح السبت, الأحد, الاثنين, الثلاثاء, الأربعاء · 08:00–17:00 (بتوقيت باريس) · مغلق الخميس والجمعة',
    'السبت، الأحد، الاثنين، الثلاثاء والأربعاء · 08:00–17:00 (بتوقيت باريس)',
    'مغلق: الخميس والجمعة',
  ],
  [
    'ru',
    'Открыто Сб, Вс, Пн, Вт, Ср · 08:00–17:00 (по парижскому времени) · Закрыто: четверг и пятница',
    'суббота, воскресенье, понедельник, вторник и среда · 08:00–17:00 (по парижскому времени)',
    'Закрыто: четверг и пятница',
  ],
  [
    'es',
    'Abierto Sáb, Dom, Lun, Mar, Mié · 08:00–17:00 (hora de París) · Cerrado jueves y viernes',
    'Sábado, domingo, lunes, martes y miércoles · 08:00–17:00 (hora de París)',
    'Cerrado el jueves y viernes',
  ],
])('the hours in “%s”', (lang, summary, detail, closed) => {
  expect(formatOpeningHours(office, lang)).toBe(summary);
  expect(formatOpeningHoursDetail(office, lang)).toBe(detail);
  expect(formatClosedDaysLine(office, lang)).toBe(closed);
});

it('the answer of a closed office says whose hour it names', () => {
  // The time is a Thursday, a closed day. `$` holds the note on Paris time to the very end of the
  // answer, right after the hour.
  expect(closedAutoReply(office, 'ru', new Date('2025-12-18T09:00:00Z'))).toMatch(
    / в 08:00 \(по парижскому времени\)\.$/,
  );
});

it('open every day', () => {
  const always = { ...office, openDays: [0, 1, 2, 3, 4, 5, 6] };
  // Called without a language, the formatters answer in French. With no closed day the last part
  // of the summary drops out, and the closed line is empty.
  expect(formatOpeningHours(always)).toBe('Ouvert Tous les jours · 08h-17h (heure de Paris)');
  expect(formatOpeningHours(always, 'en')).toBe('Open every day · 08:00–17:00 (Paris time)');
  expect(formatClosedDaysLine(always)).toBe('');
});

it.each<[Langue, string, string]>([
  ['fr', 'samedi 20 décembre à 08h00', 'samedi 20 déc., 08:00'],
  ['en', 'Saturday, December 20 at 08:00', 'Saturday, Dec 20, 08:00 AM'],
  ['ar', 'السبت، ٢٠ ديسمبر الساعة ٠٨:٠٠ ص', 'السبت، ٢٠ ديسمبر، ٠٨:٠٠ ص'],
  ['es', 'sábado, 20 de diciembre a las 08:00', 'sábado, 20 dic, 08:00'],
  ['ru', 'суббота, 20 декабря в 08:00', 'суббота, 20 дек., 08:00'],
])('the next opening in “%s”', (lang, day, short) => {
  // 07:00Z is 08:00 in Paris, the hour that both forms must show.
  const opening = new Date('2025-12-20T07:00:00Z');
  expect(formatReopenDate(opening, lang)).toBe(day);
  expect(formatReopenDateTime(opening, lang)).toBe(short);
  // Asked on Thursday the 18th, the office opens next on that same Saturday the 20th. The answer
  // has to name it in the long form on its fourth line.
  expect(closedAutoReply(office, lang, new Date('2025-12-18T09:00:00Z')).split('\n')[3]).toContain(day);
});

// Null means that the office has no words of its own and the built-in notice applies. Default
// words, blanks and a known built-in text count as such, even with \r\n or spaces at the end.
// Otherwise the reader's language wins; French stands in where that field is blank or, as for
// Spanish, doesn't exist.
it.each<[string, Partial<OfficeHours>, Langue, string | null]>([
  ['the words of the settings as they came', {}, 'fr', null],
  ['blanks', { closedMessageFr: ' \n ' }, 'fr', null],
  [
    'a built-in text with other line ends',
    {
      closedMessageFr: `Le bureau est actuellement fermé.\r\n\r\nComment nous joindre :\r\n📧 Par email : {email}\r\n⏰ Ou pendant les heures d'ouverture : {horaires}\r\n\r\n{reouverture}  `,
    },
    'fr',
    null,
  ],
  ['a Russian reader without Russian words', { closedMessageFr: 'Congés', closedMessageRu: '' }, 'ru', 'Congés'],
  ['a Spanish reader', { closedMessageFr: 'Congés' }, 'es', 'Congés'],
  ['an English reader', { closedMessageFr: 'Congés', closedMessageEn: 'Holidays' }, 'en', 'Holidays'],
])('what the office says itself: %s', (_case, own, lang, message) => {
  // Each row is laid over the default office, so the fields that it doesn't name keep their
  // default words.
  expect(customClosedMessage({ ...office, ...own }, lang)).toBe(message);
});
