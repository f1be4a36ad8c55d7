import { type Langue, langueConnue, pickLangText, textPicker } from '../../l10n/langue';
import { ORDINAUX_AR } from '../../l10n/counts';
import { APPRECIATION_LEVELS } from './appreciation';
import { PROGRAM_LEVELS, SAFF_LEVELS } from './program-levels';

const fr = {
  program: 'Programme étudié',
  level: "Niveau de l'étudiant",
  todayArabe: "Ce que tu as étudié aujourd'hui",
  todayCoran: "Ce que tu as récité aujourd'hui",
  homeworkArabe: 'À faire à la maison pour le prochain cours',
  homeworkCoran: 'À faire pour le prochain cours',
  text: 'Livre de texte',
  rules: 'Livre de règles',
  memo: 'Mémorisation',
  review: 'Révision',
  mainBook: 'Livre principal (Lughati)',
  yearSemester: 'Année et semestre',
  exam: "Examen (s'il y en a un)",
  examTitle: 'Leçon ou unité évaluée',
  examResult: 'Résultat',
  rule: 'Règle / chapitre',
  pages: 'Pages',
  surah: 'Sourate',
  juz: "Partie (juz')",
  verses: 'Versets',
  surahs: 'Sourates',
  verse: 'verset',
  oneSurah: 'Une sourate',
  surahRange: 'De sourate à sourate',
  surahFrom: 'De la sourate',
  surahTo: 'À la sourate',
  startVerse: 'Verset de début',
  endVerse: 'Verset de fin',
  optional: 'facultatif',
  wholeSurahs: 'Sourates entières',
  from: 'de',
  to: 'à',
  remarks: 'Remarques du professeur',
  nothing: 'Rien de renseigné',
  wholeSurah: 'Sourate entière',
  choose: '— Choisir —',
  appreciation: 'Appréciation générale',
  addRange: 'Ajouter des pages',
  addSurah: 'Ajouter une sourate',
  removeRange: 'Retirer',
};
type Textes = typeof fr;
const en: Textes = {
  program: 'Programme',
  level: 'Student level',
  todayArabe: 'What you studied today',
  todayCoran: 'What you recited today',
  homeworkArabe: 'Homework for the next lesson',
  homeworkCoran: 'For the next lesson',
  text: 'Text book',
  rules: 'Rules book',
  memo: 'Memorisation',
  review: 'Revision',
  mainBook: 'Main book (Lughati)',
  yearSemester: 'Year and semester',
  exam: 'Test (if any)',
  examTitle: 'Lesson or unit tested',
  examResult: 'Result',
  rule: 'Rule / chapter',
  pages: 'Pages',
  surah: 'Surah',
  juz: "Part (juz')",
  verses: 'Verses',
  surahs: 'Surahs',
  verse: 'verse',
  oneSurah: 'One surah',
  surahRange: 'Surah to surah',
  surahFrom: 'From surah',
  surahTo: 'To surah',
  startVerse: 'Starting verse',
  endVerse: 'Ending verse',
  optional: 'optional',
  wholeSurahs: 'Whole surahs',
  from: 'from',
  to: 'to',
  remarks: "Teacher's remarks",
  nothing: 'Nothing recorded',
  wholeSurah: 'Whole surah',
  choose: '— Select —',
  appreciation: 'Overall appreciation',
  addRange: 'Add pages',
  addSurah: 'Add a surah',
  removeRange: 'Remove',
};
const ar: Textes = {
  program: 'البرنامج المدروس',
  level: 'مستوى الطالب',
  todayArabe: 'ما درسته اليوم',
  todayCoran: 'ما تلوته اليوم',
  homeworkArabe: 'الواجب المنزلي للحصة القادمة',
  homeworkCoran: 'المطلوب للحصة القادمة',
  text: 'كتاب النصوص',
  rules: 'كتاب القواعد',
  memo: 'الحفظ',
  review: 'المراجعة',
  mainBook: 'الكتاب الأساسي (لغتي)',
  yearSemester: 'الصف والفصل الدراسي',
  exam: 'الاختبار (إن وُجد)',
  examTitle: 'الدرس أو الوحدة المختبَرة',
  examResult: 'النتيجة',
  rule: 'القاعدة / الباب',
  pages: 'الصفحات',
  surah: 'السورة',
  juz: 'الجزء',
  verses: 'الآيات',
  surahs: 'السور',
  verse: 'آية',
  oneSurah: 'سورة واحدة',
  surahRange: 'من سورة إلى سورة',
  surahFrom: 'من سورة',
  surahTo: 'إلى سورة',
  startVerse: 'آية البداية',
  endVerse: 'آية النهاية',
  optional: 'اختياري',
  wholeSurahs: 'السور كاملة',
  from: 'من',
  to: 'إلى',
  remarks: 'ملاحظات الأستاذ',
  nothing: 'لا شيء مسجل',
  wholeSurah: 'السورة كاملة',
  choose: '— اختر —',
  appreciation: 'التقدير العام',
  addRange: 'إضافة صفحات',
  addSurah: 'إضافة سورة',
  removeRange: 'حذف',
};
const es: Textes = {
  program: 'Programa estudiado',
  level: 'Nivel del alumno',
  todayArabe: 'Lo que has estudiado hoy',
  todayCoran: 'Lo que has recitado hoy',
  homeworkArabe: 'Para hacer en casa antes de la próxima clase',
  homeworkCoran: 'Para la próxima clase',
  text: 'Libro de textos',
  rules: 'Libro de reglas',
  memo: 'Memorización',
  review: 'Repaso',
  mainBook: 'Libro principal (Lughati)',
  yearSemester: 'Curso y semestre',
  exam: 'Examen (si lo hay)',
  examTitle: 'Lección o unidad evaluada',
  examResult: 'Resultado',
  rule: 'Regla / capítulo',
  pages: 'Páginas',
  surah: 'Sura',
  juz: "Parte (yuz')",
  verses: 'Aleyas',
  surahs: 'Suras',
  verse: 'aleya',
  oneSurah: 'Una sura',
  surahRange: 'De sura a sura',
  surahFrom: 'Desde la sura',
  surahTo: 'Hasta la sura',
  startVerse: 'Aleya inicial',
  endVerse: 'Aleya final',
  optional: 'opcional',
  wholeSurahs: 'Suras completas',
  from: 'de',
  to: 'a',
  remarks: 'Observaciones del profesor',
  nothing: 'Nada indicado',
  wholeSurah: 'Sura completa',
  choose: '— Elegir —',
  appreciation: 'Valoración general',
  addRange: 'Añadir páginas',
  addSurah: 'Añadir una sura',
  removeRange: 'Quitar',
};

/** The words of a structured record; there are no Russian ones. */
export const TRACKING_V2_LABELS = { fr, en, ar, es };

export function trackingLabel(key: keyof Textes, lang: string): string {
  return textPicker(TRACKING_V2_LABELS, lang)[key];
}

/** The word of an appreciation, in the languages that have one. */
export function appreciationLabel(key: string, lang: string): string {
  const connue = APPRECIATION_LEVELS.find(({ cle }) => cle === key);
  return connue ? textPicker<string>(connue, lang) : key;
}

const SPECIAL_LEVEL_LABELS: Partial<Record<string, Record<'fr' | 'en' | 'ar' | 'es', string>>> = {
  '-2': { fr: 'Tamhidi A', en: 'Tamhidi A', ar: 'تمهيدي أ', es: 'Tamhidi A' },
  '-1': { fr: 'Tamhidi B', en: 'Tamhidi B', ar: 'تمهيدي ب', es: 'Tamhidi B' },
  13: { fr: 'Programme complété', en: 'Program completed', ar: 'البرنامج مكتمل', es: 'Programa completado' },
};
const NIVEAU = { fr: 'Niveau', en: 'Level', ar: 'المستوى', es: 'Nivel' };

/** "1re année · 2e semestre"; empty for what is no level of the children's programme. */
export function saffLevelLabel(key: string, lang = 'fr'): string {
  const niveau = SAFF_LEVELS.find((connu) => connu.key === key);
  if (!niveau) return '';
  const { saff, fasl } = niveau;
  return pickLangText(
    lang,
    `${saff}${saff === 1 ? 're' : 'e'} année · ${fasl === 1 ? '1er' : '2e'} semestre`,
    `Grade ${saff} · semester ${fasl}`,
    `الصف ${ORDINAUX_AR[saff - 1]} · الفصل الدراسي ${ORDINAUX_AR[fasl - 1]}`,
    `${saff}-й класс · ${fasl}-й семестр`,
    `${saff}.º curso · ${fasl}.º semestre`,
  );
}

/** The level that a structured record names. */
export function trackingLevelLabel(level: string | number | null | undefined, lang: string): string {
  const texte = String(level ?? '').trim();
  const langue: Langue = lang === 'ru' ? 'fr' : langueConnue(lang);
  const nomme = SPECIAL_LEVEL_LABELS[texte];
  if (nomme) return textPicker(nomme, langue);
  if (/^([1-9]|1[0-2])$/.test(texte)) return `${textPicker(NIVEAU, langue)} ${texte}`;
  return saffLevelLabel(texte, langue) || texte;
}

/** A student's level in the centre's programme. */
export function programLevelLabel(value: number | string | null | undefined, lang: string): string {
  if (value === null || value === undefined) return '—';
  const niveau = PROGRAM_LEVELS.find((connu) => connu.value === Number(value));
  if (!niveau) return String(value);
  return lang === 'ar' || lang === 'en' ? niveau[lang] : niveau.fr;
}
