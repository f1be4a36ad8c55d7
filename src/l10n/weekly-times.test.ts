/*
 * Checks weekly lesson times that are fixed in Paris and read in another zone, around the weeks
 * when clocks change. A Paris slot goes through heuresHebdo, which gives its hours, and
 * ecrireHebdo, which puts them into words; the first table also takes it through semaineVersFuseau
 * and back. Every case passes its own day, so the results do not depend on when the tests run.
 */
import { expect, it } from 'vitest';
import { hhmm, type HoraireHebdo } from '../core/time/paris';
import { creneauVersParis, heuresHebdo, semaineVersFuseau } from '../core/time/weekly-times';
import type { Langue } from './langue';
import { ecrireHebdo } from './weekly-times';

const midi = (jour: string) => new Date(`${jour}T12:00Z`);
/** As it is read, wherever its lines break. */
const ecrire = (creneau: HoraireHebdo, zone: string, jour: string, langue: Langue) =>
  ecrireHebdo(heuresHebdo(creneau, zone, midi(jour)), langue).replaceAll('\u00a0', ' ');

const VENDREDI = { dow: 5, hour: 17, minute: 10 };

// Friday at 17:10 in Paris: as it stands in a week to choose from, and as it is written.
it.each([
  ['Europe/Paris', '2027-03-23', '17:10', 'Vendredi 17:10'],
  ['America/Montreal', '2027-03-01', '11:10', 'Vendredi 11:10 (12:10 dès le 19 mars)'],
  ['America/Montreal', '2027-03-16', '11:10', 'Vendredi 12:10 (11:10 dès le 2 avril)'],
  ['America/Montreal', '2027-10-24', '11:10', 'Vendredi 11:10 (12:10 dès le 5 novembre · 11:10 dès le 12 novembre)'],
  ['Asia/Dubai', '2027-03-10', '20:10', 'Vendredi 20:10 (19:10 dès le 2 avril)'],
  ['Asia/Dubai', '2027-03-23', '19:10', 'Vendredi 20:10 (19:10 dès le 2 avril)'],
  ['Africa/Algiers', '2027-03-23', '16:10', 'Vendredi 17:10 (16:10 dès le 2 avril)'],
  ['Africa/Cairo', '2027-03-10', '18:10', 'Vendredi 18:10 (17:10 dès le 2 avril)'],
  ['Africa/Cairo', '2027-10-22', '18:10', 'Vendredi 18:10 (17:10 dès le 29 octobre · 18:10 dès le 5 novembre)'],
  ['Europe/Moscow', '2027-03-23', '18:10', 'Vendredi 19:10 (18:10 dès le 2 avril)'],
  ['Australia/Sydney', '2027-03-20', '03:10', 'Samedi 03:10 (02:10 dès le 3 avril · 01:10 dès le 10 avril)'],
])('%s on %s', (zone, jour, choisie, ecrite) => {
  const semaine = { availability: [], booked: [], prayers: [], highlight: [VENDREDI] };
  // The week to choose from shows a single hour, which may differ from the first one written: in
  // the second Dubai row it is 19:10, while the text begins with 20:10.
  const [vue] = semaineVersFuseau(semaine, zone, midi(jour)).highlight;
  expect(hhmm(vue!.hour, vue!.minute)).toBe(choisie);
  // The way back has to give the same Paris slot, or a displayed hour would stand for another
  // lesson time.
  expect(creneauVersParis(vue!, zone, midi(jour))).toEqual(VENDREDI);
  expect(ecrire(VENDREDI, zone, jour, 'fr')).toBe(ecrite);
});

/**
 * Late enough to cross midnight in Dubai: 21:30 in Paris is 00:30 on Tuesday at three hours'
 * difference but 23:30 on Monday at two, so the bracket needs its day name.
 */
const TARD = { dow: 1, hour: 21, minute: 30 };

it.each<[string, HoraireHebdo, Langue, string]>([
  ['another hour', VENDREDI, 'en', 'Friday 20:10 (19:10 from 2 April)'],
  ['another hour', VENDREDI, 'ar', 'الجمعة 20:10 (19:10 ابتداءً من 2 أبريل)'],
  ['another hour', VENDREDI, 'ru', 'пятница 20:10 (19:10 с 2 апреля)'],
  ['another hour', VENDREDI, 'es', 'Viernes 20:10 (19:10 desde el 2 de abril)'],
  ['another day', TARD, 'fr', 'Mardi 00:30 (lundi 23:30 dès le 29 mars)'],
  ['another day', TARD, 'en', 'Tuesday 00:30 (Monday 23:30 from 29 March)'],
])('says %s: %o in %s', (_cas, creneau, langue, ecrite) => {
  expect(ecrire(creneau, 'Asia/Dubai', '2027-03-22', langue)).toBe(ecrite);
});

it.each<Langue>(['fr', 'en', 'ar', 'ru', 'es'])(
  'has no piece too long for a phone with large letters: %s',
  (langue) => {
    // Only ordinary spaces split here. The no-break spaces stay inside a piece, so "(lundi 23:30"
    // counts as one of 12 characters.
    const morceaux = ecrireHebdo(heuresHebdo(TARD, 'Asia/Dubai', midi('2027-03-22')), langue).split(' ');
    expect(morceaux.filter((morceau) => morceau.length > 19)).toEqual([]);
  },
);
