/*
 * Checks how a stored subject becomes a label and how whole words are found. The table covers both
 * sources of labels, the office's catalogue and the built-in ones, and which of them answers when.
 */
import { describe, expect, it } from 'vitest';
import { localizeSubject, regexMotEntier, type ManagedSubject } from './subjects';

/**
 * Without an English or Spanish name, a label in either language falls back to nameFr.
 */
const HIFZ: ManagedSubject = {
  id: '1',
  key: 'hifz',
  nameFr: 'Mémorisation',
  nameEn: '',
  nameAr: 'الحفظ',
  nameRu: 'Заучивание',
  nameEs: '',
  durationMin: 30,
  sortOrder: 0,
  isActive: false,
  createdAt: '2026-01-01T00:00:00Z',
};

describe('localizeSubject', () => {
  it.each([
    ['built-in, trimmed', ' Coran ', 'en', [], 'Quran'],
    ['built-in with an accent', 'Tajwîd', 'es', [], 'Taywid'],
    ['an unknown language is French', 'arabe', 'de', [], 'Langue arabe'],
    ['built-in where the catalogue has no match', 'arabe', 'ru', [HIFZ], 'Арабский язык'],
    ['in French a loaded catalogue alone answers', 'arabe', 'fr', [HIFZ], 'arabe'],
    ['by key, French where the name is missing', 'hifz', 'en', [HIFZ], 'Mémorisation'],
    ['by French name in any case', 'mémorisation', 'ru', [HIFZ], 'Заучивание'],
    ['by Arabic name', 'الحفظ', 'fr', [HIFZ], 'Mémorisation'],
    ['a key counts only as written', 'HIFZ', 'ar', [HIFZ], 'HIFZ'],
    ['nothing stored', null, 'ar', [HIFZ], ''],
  ])('%s', (_cas, texte, lang, catalogue, attendu) => {
    expect(localizeSubject(texte, lang, catalogue)).toBe(attendu);
  });
});

it('finds whole words of any script only', () => {
  const texte = 'Coran, le coran. Coranique 2Coran éCoran';
  // A plain \b would take é for a boundary and replace the last word too; here any letter or digit
  // that touches prevents a match.
  expect(texte.replace(regexMotEntier('Coran'), '*')).toBe('*, le *. Coranique 2Coran éCoran');
  expect('Tajwid et tajwîd'.replace(regexMotEntier('Tajw[iî]d'), '*')).toBe('* et *');
});
