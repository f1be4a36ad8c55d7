/*
 * Renders the tracking forms to static markup and compares what their fields hold with what the
 * record holds. `remplis` reads the values out of the HTML and `valeurs` flattens a record into
 * its values; both sides are sorted, so order doesn't matter, but a value that is lost, added or
 * doubled does. The records come from the demo data, with a few written here in older or odd
 * shapes. All forms are drawn in Arabic, so choices shown as words are expected in that language.
 */
import type { ReactElement } from 'react';
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it, vi } from 'vitest';
import { planLessons } from '../../../backend/demo/lessons';
import { timesAround } from '../../../backend/demo/times';
import { trackingRows } from '../../../backend/demo/trackings';
import { EnLangue } from '../../l10n/shell/en-langue';
import { localizeTemplate } from '../records/legacy-tracking';
import { appreciationLabel } from '../records/tracking-labels';
import { isTrackingV2, type TrackingData, type TrackingV2 } from '../records/tracking-record';
import { mapTemplate, type TemplateRow } from '../records/tracking-template';
import { SuiviEditor } from './suivi-editor';
import { SuiviLectureForm } from './suivi-lecture-editor';
import { TemplateTrackingForm } from './template-tracking-form';

// The app's client looks for one as soon as it is loaded.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));
// A page draws what is folded away right after the rest; here all stands at once.
vi.mock('react', async (real) => ({ ...(await real<object>()), useDeferredValue: <T,>(value: T) => value }));

/**
 * A fixed instant, so that the demo lessons don't hang on the day the tests run.
 */
const { lessons } = planLessons(timesAround(new Date('2027-01-04T18:00:00Z')));
const rows = trackingRows(lessons);
const stockes = rows.daily_tracking!.map(({ data }) => data as TrackingData);

/** What the fields of a form hold: typed, chosen out of a list, ticked. */
function remplis(forme: ReactElement): string[] {
  const html = renderToStaticMarkup(<EnLangue langue="ar">{forme}</EnLangue>);
  const champs =
    /<input(?! type="(?:radio|checkbox))[^>]* value="([^"]+)"|<option value="([^"]+)" selected=""|<input type="(?:radio|checkbox)"[^>]* checked=""[^>]*>(?:<span[^>]*>)?([^<]+)|<textarea[^>]*>([^<]+)|الجزء (\d+)/g;
  // Each alternative of the pattern has one group, so the only one filled is the value sought. The
  // groups need at least one character: empty fields and the empty choice of a list don't appear,
  // while "0" does, being a non-empty string.
  return [...html.matchAll(champs)].map((trouve) => trouve.slice(1).find(Boolean)!).sort();
}

/** Every value inside a record. */
function valeurs(data: unknown): string[] {
  // Keys are dropped and null or undefined gives nothing: { memo: [{ surah: 200, verseFrom: 12 }],
  // review: null } becomes ['200', '12'].
  if (typeof data !== 'object' || data === null) return data === undefined || data === null ? [] : [String(data)];
  return Object.values(data).flatMap(valeurs);
}

const marques = new Set(['excellent', 'very_good', 'good', 'average', 'insufficient']);
/**
 * A mark is stored by its key but read from the page as its label, so the record's side is
 * translated before comparing.
 */
const enMots = (valeur: string) => (marques.has(valeur) ? appreciationLabel(valeur, 'ar') : valeur);

/**
 * A static render fires no events and runs no effects; this catches a form that calls onChange
 * while it is being drawn.
 */
const jamais = () => expect.fail('changed by itself');
/**
 * Values that the forms don't offer: a surah beyond the 114, a surah that is no number, and level
 * '13', which editor-fields leaves out of its list. They must still be shown, or the next save
 * could lose them.
 */
const anciens: TrackingData[] = [
  { v: 2, kind: 'arabe', program: 'كتاب قديم', level: '13', today: null, homework: { rules: { rule: 'الباب ٣' } } },
  { v: 2, kind: 'arabe', program: 'برنامج المدينة', level: 'saff3_f2', today: {}, exam: { title: 'الوحدة ٢' } },
  { v: 2, kind: 'coran', today: { memo: [{ surah: 200, surahTo: 'x', verseFrom: 12 }], review: null } },
];

it('shows all that structured records hold, and leaves them as they are', () => {
  const structures = [...stockes, ...anciens].filter((data) => isTrackingV2(data)) as unknown as TrackingV2[];
  // At most three come from `anciens`, so at least 18 are demo records.
  expect(structures.length).toBeGreaterThan(20);
  for (const record of structures) {
    const avant = structuredClone(record);
    // These three are no fields of the form, so their values aren't expected on the page.
    const { v: _, kind: __, studentMessage: ___, ...contenu } = record as TrackingV2 & TrackingData;
    expect(remplis(<SuiviEditor value={record} onChange={jamais} />)).toEqual(valeurs(contenu).map(enMots).sort());
    expect(record).toEqual(avant);
  }
});

it("shows the values of a template's fields, in the shapes of older records too", () => {
  const { fields } = localizeTemplate(mapTemplate(rows.tracking_templates![0] as unknown as TemplateRow), 'ar');
  const forme = (values: TrackingData) => <TemplateTrackingForm fields={fields} values={values} onChange={jamais} />;
  const stocke = stockes.find(({ portions }) => portions)!;
  const cases = ['عن ظهر قلب', 'أنجز الواجب'];
  expect(remplis(forme(stocke))).toEqual(['1', '16', '582', '583', 'opt_0', '2', ...cases].sort());
  // A bare string for tajwid still ticks its choice and a lone `from` still fills its field, while
  // the text in portions and the null show nothing.
  expect(remplis(forme({ portions: 'An-Naba', pages: { from: 582 }, tajwid: 'f_1', mistakes: null }))).toEqual([
    '582',
    'f_1',
  ]);
});

it('shows the ticked parts of a reading programme, also of one that is no longer offered', () => {
  const forme = (value: TrackingData) => <SuiviLectureForm value={value} onChange={jamais} />;
  // The mark would show as a label instead of its key, and the flags of `sections` are no field
  // values. The flags are given anew below, all five switched on.
  const { appreciation: _, sections: __, ...stocke } = stockes.find(({ consigne_ar }) => consigne_ar)!;
  const sections = { study: true, homework: true, exam_done: true, exam_next: true, comments: true };
  expect(remplis(forme({ ...stocke, sections }))).toEqual(valeurs(stocke).sort());

  const examens = {
    exam_done: { level: '2', result: 'reussi', next_text_book_id: 'livre-3', next_text_book_title: 'Niveau 3' },
    exam_next: { level: '13' },
  };
  // 'reussi' is read as its Arabic label. The book counts by its id, the value of the option; its
  // title is merely the option's text and so isn't expected.
  expect(remplis(forme({ program: 'nuvrel', level: -1, sections, ...examens }))).toEqual(
    ['nuvrel', '-1', '2', 'ناجح', 'livre-3', '13'].sort(),
  );
  // The same exams are passed in and their sections are on, yet none of their values is expected
  // with this programme.
  expect(
    remplis(forme({ program: 'saoudien_enfants', book_number: 4, sections, comments: 'ممتاز', ...examens })),
  ).toEqual(['saoudien_enfants', '4', 'ممتاز'].sort());
});
