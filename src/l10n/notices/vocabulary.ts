/*
 * Translates the words that notices share: subjects, dates and hours, the session, a missing
 * reason and the sentences about who pays. Tables hold one row per French term and one column per
 * language, and whole words or rules are looked up in them. The date path first rewrites numeric
 * forms into French words, then translates those words, and last adapts the word order to Spanish
 * or Russian. Text that isn't recognised, or a language without translations, keeps its French
 * wording. MOTS_DES_NOTICES gathers these functions under the names by which rule tables call
 * them.
 */
import { LANGUES_APPLI } from '../langue';
import { translate, type LangueTraduite, type Rule, type Treatments } from './forms';

/** Stored texts are French: French readers, and unknown languages, see them as they are. */
export function estLangueTraduite(lang: unknown): lang is LangueTraduite {
  // As a type guard it also lets the code after it use the language as a key of the tables below.
  return lang === 'en' || lang === 'ar' || lang === 'ru' || lang === 'es';
}

/** Subjects as they stand inside a sentence; a label of its own begins with a capital. */
const MATIERES_NOTICES: readonly Rule[] = [
  ['langue arabe', 'Arabic', 'اللغة العربية', 'арабский язык', 'lengua árabe'],
  ['coran', 'Quran', 'القرآن', 'Коран', 'Corán'],
  ['tajwid', 'Tajwid', 'التجويد', 'таджвид', 'Taywid'],
  ['tajwîd', 'Tajwid', 'التجويد', 'таджвид', 'Taywid'],
];

/**
 * French stands first and in lower case, because traduireMot compares lowercased words with it.
 * The columns follow the order of LANGUES_APPLI, whose index selects the translation.
 */
const JOURS_SEMAINE: readonly Rule[] = [
  ['lundi', 'Monday', 'الاثنين', 'понедельник', 'lunes'],
  ['mardi', 'Tuesday', 'الثلاثاء', 'вторник', 'martes'],
  ['mercredi', 'Wednesday', 'الأربعاء', 'среда', 'miércoles'],
  ['jeudi', 'Thursday', 'الخميس', 'четверг', 'jueves'],
  ['vendredi', 'Friday', 'الجمعة', 'пятница', 'viernes'],
  ['samedi', 'Saturday', 'السبت', 'суббота', 'sábado'],
  ['dimanche', 'Sunday', 'الأحد', 'воскресенье', 'domingo'],
];

/** In Russian as after the day's number. */
const MOIS_ANNEE: readonly Rule[] = [
  ['janvier', 'January', 'يناير', 'января', 'enero'],
  ['février', 'February', 'فبراير', 'февраля', 'febrero'],
  ['mars', 'March', 'مارس', 'марта', 'marzo'],
  ['avril', 'April', 'أبريل', 'апреля', 'abril'],
  ['mai', 'May', 'مايو', 'мая', 'mayo'],
  ['juin', 'June', 'يونيو', 'июня', 'junio'],
  ['juillet', 'July', 'يوليو', 'июля', 'julio'],
  ['août', 'August', 'أغسطس', 'августа', 'agosto'],
  ['septembre', 'September', 'سبتمبر', 'сентября', 'septiembre'],
  ['octobre', 'October', 'أكتوبر', 'октября', 'octubre'],
  ['novembre', 'November', 'نوفمبر', 'ноября', 'noviembre'],
  ['décembre', 'December', 'ديسمبر', 'декабря', 'diciembre'],
];

function traduireMot(mots: readonly Rule[], mot: string, lang: LangueTraduite): string | undefined {
  const bas = mot.trim().toLowerCase();
  // An unknown word gives undefined, which lets callers chain another table or fall back to the
  // original.
  return mots.find(([fr]) => fr === bas)?.[LANGUES_APPLI.indexOf(lang)];
}

export function traduireMatiere(matiere: string, lang: string): string {
  // The fallback is the text as received: ' Hadith ' keeps its spaces, while ' TAJWÎD ' is found
  // and comes back clean of them.
  return (estLangueTraduite(lang) && traduireMot(MATIERES_NOTICES, matiere, lang)) || matiere;
}

/** A treatment for what is a subject or, in any letter case, the word "cours", whose renderings are given. */
export function coursOuMatiere(cours: Rule) {
  // The given renderings of "cours" are tried first, then the subjects; a text that is neither is
  // returned unchanged.
  return (texte: string, lang: LangueTraduite) => traduireMot([cours], texte, lang) ?? traduireMatiere(texte, lang);
}

/** "de Corán"; a subject that has no Spanish name stands without "de". */
function matiereAvecDe(matiere: string): string {
  const nom = traduireMot(MATIERES_NOTICES, matiere, 'es');
  return nom ? `de ${nom}` : matiere;
}

/** The word for a session, with its subject when there is one. */
export const MOT_SESSION: Record<LangueTraduite, (matiere?: string | null) => string> = {
  // In each language a blank subject counts as none, so ' ' gives the bare word without a dangling
  // space.
  en: (matiere) => (matiere?.trim() ? `${traduireMatiere(matiere, 'en')} session` : 'session'),
  ar: (matiere) => (matiere?.trim() ? `جلسة ${traduireMatiere(matiere, 'ar')}` : 'جلستك'),
  ru: (matiere) => (matiere?.trim() ? `сессия (${traduireMatiere(matiere, 'ru')})` : 'сессия'),
  es: (matiere) => (matiere?.trim() ? `sesión ${matiereAvecDe(matiere)}` : 'sesión'),
};

/**
 * Non-capturing, so that patterns built from it keep their group numbers. The closing lookahead
 * refuses a longer word: "mardi" isn't found in "mardis".
 */
const unDe = (mots: readonly Rule[], rang = 0) => `(?:${mots.map((mot) => mot[rang]).join('|')})(?!\\w)`;
/**
 * The lookbehind stops a match from starting inside a longer number, such as the 27 of 2027.
 */
const JOUR = '(?<!\\w)(\\d{1,2})';
const MOT_DATE = new RegExp(`(?<!\\w)${unDe([...JOURS_SEMAINE, ...MOIS_ANNEE])}`, 'gi');
/**
 * The month is only looked at, not consumed: "1er mars" becomes "1 mars", while "1er cours" stays.
 */
const PREMIER_DU_MOIS = new RegExp(`${JOUR}er(?= ${unDe(MOIS_ANNEE)})`, 'gi');
/**
 * Expects exactly one word between the day and "à", in the letters of any script, because the
 * month is already translated by then.
 */
const JOUR_A_HEURE = new RegExp(`${JOUR} (\\p{L}+) à (?=\\d{1,2}[:h]\\d{2})`, 'gu');
/**
 * Looks for Spanish month names, so it can only work after the words have been translated.
 */
const JOUR_MOIS_ESPAGNOL = new RegExp(`${JOUR} (?=${unDe(MOIS_ANNEE, LANGUES_APPLI.indexOf('es'))})`, 'g');

/** After a preposition its ending would be another: "среда 23 декабря" becomes "23 декабря (среда)". */
const RUSSE = LANGUES_APPLI.indexOf('ru');
/**
 * The first group is the weekday, the second the day and month with an optional year.
 */
const JOUR_RUSSE = new RegExp(
  `(${unDe(JOURS_SEMAINE, RUSSE)}) (\\d{1,2} ${unDe(MOIS_ANNEE, RUSSE)}(?: \\d{4})?)`,
  'gi',
);

const AVANT_HEURE: Record<LangueTraduite, string> = { en: 'at', ar: 'الساعة', ru: 'в', es: 'a las' };
const HEURE_DE_PARIS: Record<LangueTraduite, string> = {
  en: '(Paris time)',
  ar: '(بتوقيت باريس)',
  ru: '(по парижскому времени)',
  es: '(hora de París)',
};
const HEURE_LOCALE: Record<LangueTraduite, string> = {
  en: '(local time)',
  ar: '(بالتوقيت المحلي)',
  ru: '(по местному времени)',
  es: '(hora local)',
};

/**
 * Needs two digits for the minutes: "9h05" matches, "14h" doesn't.
 */
const HEURE_FRANCAISE = /(?<!\w)(\d{1,2})h(\d{2})(?!\w)/g;
/**
 * Groups 1 to 3 are year, month and day; groups 4 to 6 are day, month and optional year. The outer
 * guards keep it from taking a piece of a longer run of digits, slashes or hyphens.
 */
const DATE_CHIFFREE = /(?<![\w/-])(?:(\d{4})-(\d{2})-(\d{2})|(\d{2})\/(\d{2})(?:\/(\d{4}))?)(?![\w/-])/g;

/** "06/01" means another day to Americans, and "18h00" nothing outside France: "6 janvier", "18:00". */
function sansChiffresFrancais(texte: string): string {
  return texte
    .replace(HEURE_FRANCAISE, '$1:$2')
    .replace(DATE_CHIFFREE, (date: string, an1 = '', mois1 = '', jour1 = '', jour2 = '', mois2 = '', an2 = '') => {
      // Only one alternative matches, so the other's groups arrive undefined and default to ''.
      // "06/01" gives index 0 and "6 janvier"; "15/20" gives index 19, finds no month and stays as
      // written. The result is French on purpose of the next step, which translates month names.
      const mois = MOIS_ANNEE[Number(mois1 || mois2) - 1]?.[0];
      return mois ? `${Number(jour1 || jour2)} ${mois} ${an1 || an2}`.trim() : date;
    });
}

/** Puts the French dates and hours of a text into the language: "mardi 1er mars à 14h30 (heure de Paris)". */
export function traduireMotsDate(texte: string, lang: string): string {
  if (!estLangueTraduite(lang)) return texte;
  // Each step relies on the one before. In English "mardi 1er mars à 14h30" becomes "mardi 1er
  // mars à 14:30", then "mardi 1 mars à 14:30", "Tuesday 1 March à 14:30" and finally "Tuesday 1
  // March at 14:30". Removing "er" after the translation would fail, since its pattern looks for
  // French months.
  const traduit = sansChiffresFrancais(texte)
    .replace(PREMIER_DU_MOIS, '$1')
    .replace(MOT_DATE, (mot) => traduireMot(JOURS_SEMAINE, mot, lang) ?? traduireMot(MOIS_ANNEE, mot, lang) ?? mot)
    .replace(JOUR_A_HEURE, `$1 $2 ${AVANT_HEURE[lang]} `);
  // Functions, so that only the chosen language's replacement runs. The Spanish "de" has to come
  // after the hour's preposition: in "3 de marzo à" two words would separate the day from "à", and
  // that pattern allows one.
  const accorde = {
    es: () => traduit.replace(JOUR_MOIS_ESPAGNOL, '$1 de '),
    ru: () => traduit.replace(JOUR_RUSSE, (_, jour: string, date: string) => `${date} (${jour.toLowerCase()})`),
    en: () => traduit,
    ar: () => traduit,
  };
  // The mention is replaced as a whole, parentheses included; "heure de Paris" without them stays
  // French.
  return accorde[lang]()
    .replaceAll('(heure de Paris)', HEURE_DE_PARIS[lang])
    .replaceAll('(heure locale)', HEURE_LOCALE[lang]);
}

export function dateEntreParentheses(texte: string, lang: string): string {
  // The parentheses are added before translating, so a bare "heure de Paris" becomes a mention
  // that can be recognised.
  return traduireMotsDate(`(${texte})`, lang);
}

/**
 * The full stop is optional and carried over: it appears in the translation when the French text
 * has it.
 */
const NON_PRECISE: Rule = ['non précisé⟨.⟩', 'not specified⟨.⟩', 'غير محدد⟨.⟩', 'не указана⟨.⟩', 'no especificado⟨.⟩'];

/** A reason given by the office: only the missing one is translated. */
export function traduireNonPrecise(texte: string, lang: string): string {
  const motif = texte.trim();
  // The reason comes back trimmed in each language, French included, even when nothing is
  // translated.
  return (estLangueTraduite(lang) && translate([NON_PRECISE], motif, lang)) || motif;
}

/**
 * Alternatives correspond by position across the columns: "binôme", second in French, selects
 * "pair" in English. Reordering them in one language would change the meaning there.
 */
const PHRASES_RESPONSABLE: readonly Rule[] = [
  [
    "Tant que vous n'avez pas souscrit votre abonnement, ⟨l'ancien responsable|{nom}⟩ reste officiellement responsable du ⟨groupe|binôme⟩ et continue d'être prélevé pour l'abonnement. Le changement de responsable ne sera effectif qu'une fois votre abonnement souscrit.",
    'Until you subscribe, ⟨the previous payer|{nom}⟩ remains the official payer for the ⟨group|pair⟩ and keeps being charged for the subscription. The change of payer only takes effect once your subscription is active.',
    'ما دمت لم تشترك بعد، يبقى ⟨المسؤول السابق|{nom}⟩ المسؤول الرسمي عن ⟨المجموعة|الثنائي⟩ ويستمر الخصم من حسابه. لن يسري تغيير المسؤول إلا بعد اشتراكك.',
    'Пока вы не оформите подписку, ⟨прежний ответственный|{nom}⟩ остаётся официальным ответственным за ⟨группу|пару⟩ и продолжает оплачивать подписку. Смена ответственного вступит в силу только после оформления вашей подписки.',
    'Mientras no contrates tu suscripción, ⟨el anterior responsable|{nom}⟩ sigue siendo oficialmente el responsable ⟨del grupo|del binomio⟩ y se le sigue cobrando la suscripción. El cambio de responsable solo será efectivo una vez contratada tu suscripción.',
  ],
  [
    "Sans abonnement, aucun prélèvement automatique n'est possible sur votre compte : les renouvellements devront être réglés manuellement.",
    'Without a subscription, no automatic charge is possible on your account: renewals will have to be paid manually.',
    'بدون اشتراك، لا يمكن أي خصم تلقائي من حسابك: يجب تسديد التجديدات يدويًا.',
    'Без подписки автоматическое списание с вашего счёта невозможно: продления нужно будет оплачивать вручную.',
    'Sin suscripción, no es posible ningún cobro automático en tu cuenta: las renovaciones deberán pagarse manualmente.',
  ],
];

/** What a notice tells a new payer about the time before the subscription. */
export function traduirePhrasesResponsable(phrase: string, lang: string): string {
  // The sentence has to match a rule as it is worded; otherwise it is returned in French.
  return (estLangueTraduite(lang) && translate(PHRASES_RESPONSABLE, phrase, lang)) || phrase;
}

/** The treatments that the tables of notices share. */
export const MOTS_DES_NOTICES: Treatments = {
  date: traduireMotsDate,
  heure: traduireMotsDate,
  limite: traduireMotsDate,
  matiere: traduireMatiere,
  matiereAvecDe,
  // Adapts the argument order: a treatment receives the text and then the language, whereas
  // MOT_SESSION is indexed by language first.
  session: (matiere, lang) => MOT_SESSION[lang](matiere),
};
