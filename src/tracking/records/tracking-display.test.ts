import { expect, it } from 'vitest';
import { programLevelLabel, saffLevelLabel, trackingLevelLabel } from '../../programme/levels/program-levels';
import {
  formatLegacyValue,
  formatTrackingValue,
  legacyKeyLabel,
  legacyTrackingEntries,
  localizeTemplate,
  trackingFieldLabel,
} from './legacy-tracking';
import { appreciationLabel, trackingLabel } from './tracking-labels';
import type { TrackingV2 } from './tracking-record';
import { buildTrackingSections, quranEntryLines, rangeText } from './tracking-sections';
import { mapTemplate } from './tracking-template';

it.each([
  [trackingLabel('memo', 'ru'), 'Mémorisation'],
  [appreciationLabel('very_good', 'ar'), 'جيد جدا'],
  [appreciationLabel('very_good', 'ru'), 'Très bien'],
  [appreciationLabel('fairly_good', 'en'), 'fairly_good'],
  [saffLevelLabel('saff1_f2'), '1re année · 2e semestre'],
  [saffLevelLabel('saff1_f2', 'ar'), 'الصف الأول · الفصل الدراسي الثاني'],
  [saffLevelLabel('saff7_f1'), ''],
  [trackingLevelLabel('13', 'ru'), 'Programme complété'],
  [trackingLevelLabel('7', 'en'), 'Level 7'],
  [trackingLevelLabel('14', 'fr'), '14'],
  [trackingLevelLabel('saff2_f1', 'ru'), '2e année · 1er semestre'],
  [programLevelLabel(4, 'ru'), 'Niveau 4'],
  [programLevelLabel(null, 'fr'), '—'],
  [programLevelLabel(20, 'fr'), '20'],
  [rangeText(5, 5), '5'],
  [rangeText(5, ''), '5'],
  [rangeText('', null), ''],
])('%s', (lu, attendu) => {
  expect(lu).toBe(attendu);
});

it.each([
  [{ surah: 1, verseFrom: '1', verseTo: '7', appreciation: 'good' }, 'Sourate : الفاتحة (1) · Versets 1 → 7 · Bien'],
  [{ surah: 78, surahTo: 114, verseFrom: '1', verseTo: '6' }, 'Sourates : النبأ (78) verset 1 → الناس (114) verset 6'],
  [{ surah: 2, surahTo: 2, verseFrom: '3' }, 'Sourate : البقرة (2) · Versets 3'],
  [{ surahTo: 114, juz: '30' }, "Sourates : … → الناس (114) · Partie (juz') 30"],
  [{ juz: '30' }, "Partie (juz') 30"],
])('the passage %j', (entree, attendu) => {
  expect(quranEntryLines([{}, entree], 'Mémorisation', 'fr').map(({ valeur }) => valeur)).toEqual([attendu]);
});

it('shows an Arabic lesson section by section, and nothing that was not filled in', () => {
  const record: TrackingV2 = {
    v: 2,
    kind: 'arabe',
    appreciation: 'good',
    program: 'برنامج الأطفال (لغتي)',
    level: 'saff1_f1',
    today: {
      text: { pages: [{ from: 3 }] },
      rules: { rule: 'الفاعل', pages: [{ from: 12, to: 14 }, {}, { from: 20, to: 20 }] },
    },
    homework: { text: { pages: [{}] }, rules: {} },
    exam: { title: ' Unité 2 ', appreciation: 'excellent' },
    remarks: ' Bravo ',
    studentMessage: 'Relis la page 12',
  };
  const lignes = buildTrackingSections(record, 'fr').map(({ section, lignes: l }) => [
    section,
    ...l.map(({ titre, valeur }) => `${titre}: ${valeur}`),
  ]);
  expect(lignes).toEqual([
    [
      '',
      'Appréciation générale: Bien',
      'Programme étudié: برنامج الأطفال (لغتي)',
      "Niveau de l'étudiant: 1re année · 1er semestre",
    ],
    [
      "Ce que tu as étudié aujourd'hui",
      'Livre principal (Lughati): Pages 3',
      'Livre de règles: Règle / chapitre : الفاعل · Pages 12 → 14 · 20',
    ],
    ["Examen (s'il y en a un)", 'Leçon ou unité évaluée: Unité 2 · Excellent'],
    ['Remarques du professeur', ': Bravo', ': Relis la page 12'],
  ]);
});

it('lists what a template left, the known keys first', () => {
  const data = {
    notes: 'x',
    appreciation: 'good',
    zeta: 0,
    alpha: 'a',
    __teacher_was_late: true,
    _draft: 'y',
    sections: {},
    homework_memo: false,
  };
  expect(legacyTrackingEntries(data).map(([cle]) => cle)).toEqual(['appreciation', 'notes', 'alpha', 'zeta']);
});

it.each<[string, unknown, string, string]>([
  ['notes', true, 'ru', '✓ Oui'],
  ['appreciation', 'to_improve', 'ar', 'بحاجة للتحسين'],
  ['program', 'medine', 'fr', 'medine'],
  ['program', 'constructor', 'fr', 'constructor'],
  [
    'pages',
    [
      { from: 3, to: 5 },
      { from: 9, to: 9 },
    ],
    'fr',
    'de 3 à 5 · 9',
  ],
  ['x', { juz: "Juz' 30" }, 'ar', 'جزء 30'],
  ['x', { hizb: 12, pageFrom: 40, pageTo: 40 }, 'fr', 'Hizb 12 • p. 40'],
  ['x', { sourate: 2, from: 1, to: 5 }, 'fr', 'Sourate 2 • v. 1 → 5'],
  ['x', { surah: 18, kind: 'surah', sourate: 18, pageFrom: 293, pageTo: 301 }, 'fr', 'Sourate 18 • p. 293 → 301'],
  ['x', { study: { text: [{ from: 1, to: 4 }] }, homework: {} }, 'fr', 'Pages étudiées: Texte: de 1 à 4'],
  ['x', { a: { b: { c: { d: { e: 'trop loin' } } } } }, 'fr', '—'],
])('%s %j in %s reads "%s"', (cle, valeur, lang, attendu) => {
  expect(formatLegacyValue(cle, valeur, lang)).toBe(attendu);
});

it('reads the fields of a template in the language of the reader', () => {
  const template = mapTemplate({
    id: 't',
    name: null,
    name_fr: 'Suivi',
    name_en: null,
    name_ar: 'متابعة',
    name_ru: null,
    name_es: null,
    subject_match: null,
    fields: [
      {
        id: 'f1',
        type: 'select',
        label: 'Rythme',
        label_ru: 'Темп',
        options: ['Lent', { id: 'vite', fr: 'Rapide', ar: 'سريع' }],
      },
      { id: 'notes', type: 'number', options: ['1'] },
    ],
    is_active: true,
    is_default: null,
    display_order: null,
  });
  const localise = localizeTemplate(template, 'es');
  expect(localise.name).toBe('متابعة');
  expect(localise.fields[0]).toMatchObject({
    label: 'Rythme',
    options: [
      { value: 'opt_0', label: 'Lent' },
      { value: 'vite', label: 'Rapide' },
    ],
  });
  expect(localise.fields[1]).not.toHaveProperty('options');
  expect(formatTrackingValue('f1', ['vite', 'f_x7k2', 'opt_0'], template, 'ar')).toBe('سريع · Lent');
  expect(formatTrackingValue('f1', 'f_x7k2', template, 'fr')).toBe('—');
  expect([trackingFieldLabel('f1', template, 'ru'), trackingFieldLabel('notes', template, 'en')]).toEqual([
    'Темп',
    'Teacher notes',
  ]);
  expect(legacyKeyLabel('next_text_book_id', 'fr')).toBe('Next Text Book Id');
});
