/*
 * Turns the record of a lesson read from a programme's books into labelled lines of text. Loose
 * values first become trimmed strings, where empty means nothing to say; parts that were unticked
 * are read as empty; lines without a value are dropped at the end. The record's fields are not
 * trusted to have their expected type, so a wrong one gives an empty text and no error. The order
 * of the lines is fixed in `readingLines`.
 */
import { isJsonObject, jsonObject } from '../../core/client/json-object';
import { textPicker } from '../../l10n/langue';
import { programLevelLabel } from '../../programme/levels/program-levels';
import { EXAM_RESULTS, motDe, programmeLabel } from '../editors/suivi-lecture';
import type { PageRange, TrackingData } from '../records/tracking-record';

const fr = {
  program: 'Programme',
  level: 'Niveau',
  book_number: 'Numéro du livre',
  study: 'Étude du jour',
  revision: 'Révision',
  homework: 'Devoir',
  text: 'livre de texte (pages)',
  rules: 'livre de règles (pages)',
  exam_done: 'Examen effectué',
  next_text_book_title: 'Manuel attribué (texte)',
  next_rules_book_title: 'Manuel attribué (règles)',
  exam_next: 'Examen prévu au prochain cours',
  comments: 'Commentaires du professeur',
};
type Mots = typeof fr;
const en: Mots = {
  program: 'Programme',
  level: 'Level',
  book_number: 'Book number',
  study: 'Studied today',
  revision: 'Revision',
  homework: 'Homework',
  text: 'text book (pages)',
  rules: 'rules book (pages)',
  exam_done: 'Exam taken',
  next_text_book_title: 'Assigned book (text)',
  next_rules_book_title: 'Assigned book (rules)',
  exam_next: 'Exam next lesson',
  comments: "Teacher's comments",
};
const ar: Mots = {
  program: 'البرنامج',
  level: 'المستوى',
  book_number: 'رقم الكتاب',
  study: 'ما تمّت دراسته اليوم',
  revision: 'المراجعة',
  homework: 'الواجب',
  text: 'كتاب النصوص (الصفحات)',
  rules: 'كتاب القواعد (الصفحات)',
  exam_done: 'الامتحان المُجرى',
  next_text_book_title: 'الكتاب المُسند (النصوص)',
  next_rules_book_title: 'الكتاب المُسند (القواعد)',
  exam_next: 'امتحان في الحصة القادمة',
  comments: 'ملاحظات الأستاذ',
};
const MOTS = { fr, en, ar };

/**
 * One line to show. The same `cle` can occur several times, as for the text and rules books of one
 * part, so it doesn't identify a line by itself.
 */
export interface LigneDeLecture {
  /** The key of the record that it comes from. */
  cle: string;
  libelle: string;
  /**
   * Not empty: `readingLines` drops lines that have nothing to say.
   */
  valeur: string;
}

/**
 * Anything but a string or a number becomes ''. The number 0 becomes '0', which still counts as
 * filled in.
 */
const texte = (valeur: unknown) =>
  typeof valeur === 'string' || typeof valeur === 'number' ? String(valeur).trim() : '';

/** Whether a record that isn't structured was written as pages read in a programme's books. */
export function isReadingProgramme(data: TrackingData): boolean {
  return texte(data.program) !== '';
}

/** A part that was filled in and unticked again keeps its data, but says nothing of the lesson. */
export function isUnticked({ sections }: TrackingData, part: string): boolean {
  // A record without `sections` has nothing unticked, so all its parts speak. Where `sections`
  // exists, a part needs exactly `true`: with `{ study: true }`, `revision` counts as unticked.
  return isJsonObject(sections) && sections[part] !== true;
}

/** "9 → 11 · 14 → ?" */
export function joinPageRanges(pages: unknown): string {
  // The cast checks nothing, hence the `?.` on each range below: a null entry gives two empty ends
  // and is filtered out.
  const plages = Array.isArray(pages) ? (pages as PageRange[]) : [];
  return plages
    .map((plage) => [texte(plage?.from), texte(plage?.to)])
    .filter(([de, a]) => de || a)
    .map(([de, a]) => `${de || '?'} → ${a || '?'}`)
    .join(' · ');
}

/** What a reading programme's record says, line by line. The instruction in Arabic stands apart. */
export function readingLines(data: TrackingData, lang: string): LigneDeLecture[] {
  const mots = textPicker(MOTS, lang);
  // An empty level stays '' and isn't handed to `programLevelLabel`, so its line drops out.
  const niveau = (valeur: unknown) => texte(valeur) && programLevelLabel(texte(valeur), lang);
  // An unticked part, or one that holds no object, becomes `{}`, so that its fields can be read
  // below without further checks.
  const dite = (part: string) => (isUnticked(data, part) ? null : jsonObject(data[part])) ?? {};
  const [passe, prochain] = [dite('exam_done'), dite('exam_next')];
  const resultat = EXAM_RESULTS.find(({ id }) => id === passe.result);
  const livres = passe.result === 'reussi' ? passe : {}; // chosen before the result was changed: not given
  // A result that isn't in `EXAM_RESULTS` is shown as it was written. A missing level leaves a
  // dash, a missing result is filtered out below.
  const examen = [niveau(passe.level) || '—', resultat ? motDe(resultat, lang) : texte(passe.result)];

  // Key, label, value, in the order of display. Study, revision and homework give two lines each,
  // one per book. An exam part without any field gives '' rather than a lone dash.
  const lignes: [string, string, string][] = [
    ['program', mots.program, programmeLabel(texte(data.program), lang)],
    ['level', mots.level, niveau(data.level)],
    ['book_number', mots.book_number, texte(data.book_number)],
    ...(['study', 'revision', 'homework'] as const).flatMap((part) =>
      (['text', 'rules'] as const).map((livre): [string, string, string] => [
        part,
        `${mots[part]} — ${mots[livre]}`,
        joinPageRanges(dite(part)[livre]),
      ]),
    ),
    ['exam_done', mots.exam_done, Object.keys(passe).length > 0 ? examen.filter(Boolean).join(' — ') : ''],
    ['exam_done', mots.next_text_book_title, texte(livres.next_text_book_title)],
    ['exam_done', mots.next_rules_book_title, texte(livres.next_rules_book_title)],
    ['exam_next', mots.exam_next, niveau(prochain.level)],
    ['comments', mots.comments, isUnticked(data, 'comments') ? '' : texte(data.comments)],
  ];
  return lignes.flatMap(([cle, libelle, valeur]) => (valeur ? [{ cle, libelle, valeur }] : []));
}
