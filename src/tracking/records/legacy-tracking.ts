/*
 * Turns records of no fixed shape into captions and one-line texts, and templates into a single
 * language. legacyTrackingEntries picks and orders the keys; trackingFieldLabel and
 * formatTrackingValue then ask the template first and fall back to legacyKeyLabel and
 * formatLegacyValue. The latter goes down into nested values and leaves pages and Quran passages
 * to their own formatters. "—" stands for a value that says nothing.
 */
import { isJsonObject } from '../../core/client/json-object';
import { langueConnue, textPicker } from '../../l10n/langue';
import { LEGACY_APPRECIATION_LABELS, LEGACY_PROGRAMME_LABELS, LEGACY_TRACKING_LABELS } from './legacy-tracking-texts';
import type { TrackingData } from './tracking-record';
import type { TemplateOption, TrackingTemplate, TrackingTemplateField } from './tracking-template';

/**
 * Applies to a record's own keys only; inside a nested value the same names are still written out.
 */
const LEGACY_HIDDEN_KEYS = new Set([
  'sections',
  'teacher_was_late',
  'teacher_late_minutes',
  'teacherWasLate',
  'teacherLateMinutes',
  'id',
  'course_id',
  'session_id',
  'created_at',
  'updated_at',
]);

const LEGACY_KEY_ORDER = [
  'appreciation',
  'program',
  'otherProgram',
  'level',
  'book',
  'book_number',
  'study',
  'studied',
  'studiedPages',
  'revised',
  'revisedPages',
  'revision',
  'homework',
  'homeworkPages',
  'homework_memo',
  'homework_revision',
  'consigne_ar',
  'rule_studied',
  'rule_revised',
  'rule_homework',
  'content',
  'notes',
  'studentMessage',
  'message',
  'exam',
];

/**
 * 0 and false aren't empty, nor is an object without keys.
 */
const estVide = (valeur: unknown) =>
  valeur === null || valeur === undefined || valeur === '' || (Array.isArray(valeur) && valeur.length === 0);

/** The values to show, the known ones first. Keys that begin with "_" are the app's own. */
export function legacyTrackingEntries(data: TrackingData): [string, unknown][] {
  // An unknown key gives -1 + 1 = 0, which becomes Infinity and puts it last. Equal places are
  // compared by name because Infinity - Infinity is NaN.
  const place = (cle: string) => LEGACY_KEY_ORDER.indexOf(cle) + 1 || Infinity;
  // false is dropped only at this level; inside a nested value it is written as "✗ Non".
  return Object.entries(data)
    .filter(([cle, valeur]) => !cle.startsWith('_') && !LEGACY_HIDDEN_KEYS.has(cle) && !estVide(valeur))
    .filter(([, valeur]) => valeur !== false && !(isJsonObject(valeur) && Object.keys(valeur).length === 0))
    .sort(([a], [b]) => (place(a) === place(b) ? a.localeCompare(b) : place(a) - place(b)));
}

/** The word of a table of words, or what was stored. */
function motDe(
  table: Parameters<typeof textPicker<Record<string, string>>>[0],
  cle: string,
  lang: string,
): string | null {
  // `hasOwn` keeps a stored word such as "constructor" from finding an inherited member of the
  // table.
  const mots = textPicker(table, lang);
  return Object.hasOwn(mots, cle) ? mots[cle]! : null;
}

/** A known key in the user's language, another one made readable: "next_text_book" gives "Next Text Book". */
export function legacyKeyLabel(key: string, lang: string): string {
  // "nextBook" becomes "next Book", then "next book", then "Next Book". A capital at the start
  // leaves a space in front, which the trim removes.
  const lisible = () =>
    key
      .replace(/([A-Z])/g, ' $1')
      .replaceAll('_', ' ')
      .toLowerCase()
      .replace(/(^|\s)(\S)/g, (_, avant: string, lettre: string) => avant + lettre.toUpperCase())
      .trim();
  return motDe(LEGACY_TRACKING_LABELS, key, lang) ?? lisible();
}

const OUI = { fr: '✓ Oui', en: '✓ Yes', ar: '✓ نعم', es: '✓ Sí' };
const NON = { fr: '✗ Non', en: '✗ No', ar: '✗ لا', es: '✗ No' };
const CLES_CORAN = ['surahNumber', 'surah_number', 'verseFrom', 'verse_from', 'sourate', 'juz', 'hizb'];
/**
 * The outermost value has depth 0, so anything nested at depth 5 is written as "—".
 */
const PROFONDEUR = 4;

/** A stored value of any shape as one line of text. */
export function formatLegacyValue(key: string, value: unknown, lang: string, depth = 0): string {
  if (estVide(value) || depth > PROFONDEUR) return '—';
  if (typeof value === 'boolean') return textPicker(value ? OUI : NON, lang);
  if (typeof value === 'string') {
    if (key === 'appreciation') return motDe(LEGACY_APPRECIATION_LABELS, value, lang) ?? value;
    if (key === 'program') return motDe(LEGACY_PROGRAMME_LABELS, value, lang) ?? value;
  }
  if (Array.isArray(value)) {
    // An object in a list is read as a passage or as pages, and drops out if it is neither. In
    // French, 9 to 11 followed by 14 without an end gives "de 9 à 11 · 14".
    const textes = value.map((un: unknown) =>
      isJsonObject(un)
        ? (reference(un, lang) ?? formatPageRange(un, lang))
        : formatLegacyValue(key, un, lang, depth + 1),
    );
    return textes.filter(Boolean).join(' · ') || '—';
  }
  if (!isJsonObject(value)) return String(value);
  // Has to come before the pages: in { sourate: "2", from: "1", to: "5" } the numbers are verses,
  // which formatPageRange would give as "de 1 à 5".
  if (CLES_CORAN.some((cle) => cle in value)) return formatQuranReference(value, lang) ?? '—';
  const pages = formatPageRange(value, lang);
  if (pages) return pages;
  // What is left is read key by key: { text: [{ from: "9", to: "11" }], rules: [] } gives "Texte:
  // de 9 à 11", as the empty list is left out.
  const lignes = Object.entries(value)
    .filter(([, un]) => !estVide(un))
    .map(([cle, un]) => [cle, formatLegacyValue(cle, un, lang, depth + 1)] as const)
    .filter(([, texte]) => texte && texte !== '—');
  return lignes.map(([cle, texte]) => `${legacyKeyLabel(cle, lang)}: ${texte}`).join(' • ') || '—';
}

/**
 * null means no Quran key, so the caller's `??` goes on to the pages; "" means a passage that
 * names nothing, which stops there and is filtered out.
 */
const reference = (objet: Record<string, unknown>, lang: string) =>
  CLES_CORAN.some((cle) => cle in objet) ? (formatQuranReference(objet, lang) ?? '') : null;

/**
 * The first spelling that has a value wins; undefined when none has.
 */
const premier = (objet: Record<string, unknown>, cles: string[], manque: (valeur: unknown) => boolean) =>
  cles.map((cle) => objet[cle]).find((valeur) => !manque(valeur));

const DE_A = { fr: ['de', 'à'], en: ['from', 'to'], ar: ['من', 'إلى'], es: ['de', 'a'] };

/** The forms store an empty text for what was left out. */
const absent = (valeur: unknown) => String(valeur ?? '').trim() === '';

/** "de 12 à 15 (Livre 2)"; null for what names no page. */
export function formatPageRange(objet: unknown, lang = 'fr'): string | null {
  if (!isJsonObject(objet)) return null;
  const debut = premier(objet, ['from', 'start', 'page_from', 'pageFrom'], absent);
  const fin = premier(objet, ['to', 'end', 'page_to', 'pageTo'], absent);
  // `premier` skips empty texts, so `debut ?? fin` below finds the end that is filled: { from: "",
  // to: "15" } gives "15". Equal ends are written once.
  if (absent(debut) && absent(fin)) return null;
  const suffixe = objet.label ? ` (${String(objet.label)})` : '';
  if (absent(debut) || absent(fin) || String(debut) === String(fin)) return `${String(debut ?? fin)}${suffixe}`;
  const [de, a] = textPicker(DE_A, lang);
  return `${de} ${String(debut)} ${a} ${String(fin)}${suffixe}`;
}

const MOTS_CORAN = {
  fr: { sourate: 'Sourate', versets: 'v.', pages: 'p.', juz: "Juz'", hizb: 'Hizb' },
  en: { sourate: 'Surah', versets: 'verses', pages: 'p.', juz: "Juz'", hizb: 'Hizb' },
  ar: { sourate: 'سورة', versets: 'آية', pages: 'الصفحات', juz: 'جزء', hizb: 'حزب' },
  es: { sourate: 'Sura', versets: 'v.', pages: 'p.', juz: "Juz'", hizb: 'Hizb' },
};

/** "Sourate 2 • v. 1 → 5"; null for what names no passage. */
export function formatQuranReference(objet: unknown, lang: string): string | null {
  if (!isJsonObject(objet)) return null;
  // Numbers become texts, so 0 is "0" and passes the plain truth tests below.
  const lire = (...cles: string[]) => {
    const valeur = premier(objet, cles, absent);
    return absent(valeur) ? null : String(valeur);
  };
  const mots = textPicker(MOTS_CORAN, lang);
  const [pageDebut, pageFin] = [lire('pageFrom', 'page_from'), lire('pageTo', 'page_to')];
  // Pages 3 and 5 give " • p. 3 → 5", 3 and 3 only " • p. 3", and an end of 5 alone " • p. ? → 5".
  const suite = pageFin && pageFin !== pageDebut ? ` → ${pageFin}` : '';
  const pages = pageDebut || pageFin ? ` • ${mots.pages} ${pageDebut ?? '?'}${suite}` : '';

  // A juz or hizb takes precedence over a surah. The stored word is cut off first, so "Juz' 30"
  // doesn't repeat it; a `kind` without a number gives null.
  for (const genre of ['juz', 'hizb'] as const) {
    if (objet.kind !== genre && !lire(genre)) continue;
    const numero = (lire(genre) ?? '').replace(genre === 'juz' ? /^juz'?\s*/i : /^hizb\s*/i, '').trim();
    return numero ? `${mots[genre]} ${numero}${pages}` : null;
  }
  const sourate = lire('surahNumber', 'surah_number', 'surah', 'sourate');
  const [de, a] = [lire('verseFrom', 'verse_from', 'from'), lire('verseTo', 'verse_to', 'to')];
  // A last verse or last page alone names no passage. A surah alone is written without verses,
  // while surah 2 from verse 1 gives "Sourate 2 • v. 1 → ?".
  if (!sourate && !de && !pageDebut) return null;
  if (sourate && !de && !a) return `${mots.sourate} ${sourate}${pages}`;
  return `${mots.sourate} ${sourate ?? '?'} • ${mots.versets} ${de ?? '?'} → ${a ?? '?'}${pages}`;
}

/** The id of an option that the template no longer has says nothing to a reader. */
export function looksLikeOptionId(value: unknown): boolean {
  return typeof value === 'string' && /^f_[a-z0-9]+$/i.test(value);
}

const champDe = (template: TrackingTemplate | null | undefined, fieldId: string) =>
  template?.fields.find(({ id }) => id === fieldId);
/**
 * `||` also passes over an empty translation, on to French, English and then Arabic.
 */
const textOption = (option: TemplateOption, lang: string) =>
  option[langueConnue(lang)] || option.fr || option.en || option.ar;

export function formatTrackingValue(
  fieldId: string,
  value: unknown,
  template: TrackingTemplate | null | undefined,
  lang: string,
): string {
  // Ids are compared as texts, so a stored 3 finds the option "3".
  const options = champDe(template, fieldId)?.options ?? [];
  const resoudre = (un: unknown) => {
    const option = options.find(({ id }) => id === String(un));
    return (option && textOption(option, lang)) || (looksLikeOptionId(un) ? '—' : formatLegacyValue(fieldId, un, lang));
  };
  // Only a field with options has its list resolved one by one; any other list goes whole to
  // formatLegacyValue. Ids without an option drop out of the joined text.
  if (options.length === 0 || !Array.isArray(value)) return estVide(value) ? '—' : resoudre(value);
  return (
    value
      .map(resoudre)
      .filter((texte) => texte && texte !== '—')
      .join(' · ') || '—'
  );
}

export function trackingFieldLabel(
  fieldId: string,
  template: TrackingTemplate | null | undefined,
  lang: string,
): string {
  // A key that the template doesn't have, or whose label is empty in every language, is named by
  // legacyKeyLabel.
  const label = champDe(template, fieldId)?.label;
  return label?.[langueConnue(lang)] || label?.fr || label?.en || label?.ar || legacyKeyLabel(fieldId, lang);
}

export interface LocalizedTemplateField extends Pick<
  TrackingTemplateField,
  'id' | 'type' | 'required' | 'min' | 'max'
> {
  label: string;
  /** Of a "select" field. */
  options?: { value: string; label: string }[];
}

export interface LocalizedTemplate extends Pick<TrackingTemplate, 'id' | 'subjectMatch' | 'isActive' | 'isDefault'> {
  name: string;
  fields: LocalizedTemplateField[];
}

/**
 * Tries Arabic before English, unlike textOption, and gives the id itself when there is no text.
 */
export function templateOptionText(field: TrackingTemplateField, optionId: string, lang: string): string {
  const option = field.options?.find(({ id }) => id === optionId);
  return (option && (option[langueConnue(lang)] || option.fr || option.ar || option.en)) || optionId;
}

/**
 * `value` keeps the option's id and only the label is translated, so an answer doesn't depend on
 * the language. Other types of field get no `options` key at all.
 */
export function localizeTemplateField(field: TrackingTemplateField, lang: string): LocalizedTemplateField {
  const { id, type, label, required, min, max, options } = field;
  return {
    id,
    type,
    label: label[langueConnue(lang)] || label.fr || label.ar || label.en,
    required,
    min,
    max,
    ...(type === 'select' &&
      options && { options: options.map((o) => ({ value: o.id, label: templateOptionText(field, o.id, lang) })) }),
  };
}

/** Teachers fill it in: its name is Arabic wherever there is one. */
export function localizeTemplate(template: TrackingTemplate, lang: string): LocalizedTemplate {
  // `lang` reaches the fields only; the name doesn't depend on it.
  const { id, name, subjectMatch, fields, isActive, isDefault } = template;
  return {
    id,
    name: name.ar || name.fr,
    subjectMatch,
    fields: fields.map((champ) => localizeTemplateField(champ, lang)),
    isActive,
    isDefault,
  };
}
