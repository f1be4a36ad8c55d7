/*
 * Puts a stored change of a teacher's planning into a title, a body, labelled rows and a category,
 * in French, English or Arabic and on the reader's clock. The entry point reads the common data
 * into one context, looks up the kind in a table and hands the context to that kind's composer,
 * which returns sentences and keyed rows. Author and common rows are then added, and empty rows
 * dropped. Values that can't be shown as text, or weekly times that aren't whole numbers, throw,
 * so a caller must be ready for that. The only state kept between calls is a cache of date
 * formats.
 */
import { ROLES_BUREAU, type Role } from '../../core/auth/auth-user';
import type { Metadata } from '../../core/notifications/focus-links';
import { normalizeSearchText } from '../../core/text/search-match';
import { FUSEAU_REFERENCE, type HoraireHebdo, creneauParisVersLocal, partiesHoraires } from '../../core/time/paris';
import { OBJECTIFS_CORAN } from '../quran';
import {
  JOURS_NOTICE,
  type LangueNotice,
  TEXTES_NOTICE_HORAIRE,
  TEXTES_NOTICE_PLANNING,
  VALEURS_PROFIL_CORAN,
} from './planning-texts';

/**
 * Each field may be missing or null, which makes the compiler ask every reader of the stored data
 * for a fallback.
 */
type Facultatif<T> = { [Cle in keyof T]?: T[Cle] | null };

/** One lesson of a change. Dates are ISO instants, durations minutes. */
type PlanningNoticeItem = Facultatif<{
  op: 'moved' | 'added' | 'removed' | 'replacement';
  old_date: string;
  new_date: string;
  old_duration: number;
  new_duration: number;
  duration: number;
  reason: string;
}>;

/** A weekly lesson time on the Paris clock; 0 and 7 are Sunday. */
type CreneauStocke = HoraireHebdo & { duration_min?: number | null };

/** A change of a teacher's planning as the site stores it. */
export type PlanningNoticeMetadata = Facultatif<{
  tn: number | string;
  kind: string;
  actor: Facultatif<{ role: string; name: string }>;
  students: Facultatif<{ name: string }>[];
  student_name: string;
  subject: string;
  level: string | number;
  items: PlanningNoticeItem[];
  /** How many lessons are concerned, when `items` doesn't hold them all. */
  count: number;
  duration: number;
  old_duration: number;
  /** A code of `reasons`, or free text. */
  reason: string;
  updated_at: string;
  old_date: string;
  new_date: string;
  old_slots: CreneauStocke[];
  slots: CreneauStocke[];
  first_date: string;
  last_date: string;
  date: string;
  status_after: string;
  declared_at: string;
  comment: string;
  student_age: number;
  student_gender: string;
  mode: string;
  old_teacher_name: string;
  new_teacher_name: string;
  courses_count: number;
  /** Answers of the registration form. */
  quran_profile: Record<string, unknown>;
  quran_reading_level: string;
}>;

export interface NoticeDetail {
  label: string;
  value: string;
}

interface PlanningNotice {
  title: string;
  /** Lines are separated by line feeds. */
  body: string;
  details: NoticeDetail[];
  category: string;
}

/** Whether a notification carries its change as data, to be put into words here. */
export function estNotificationStructuree(
  metadata: Metadata | null | undefined,
): metadata is Metadata & PlanningNoticeMetadata {
  // The marker is accepted as a number or as text, so 1 and "1" both pass. Nothing else is checked
  // here: a notification that passes can still throw when it is composed.
  return Number(metadata?.tn) === 1 && Boolean(metadata?.kind);
}

// --- Reading the data

const RIEN = '—';

/** Text from the site; what can't be shown as text makes the whole notice unreadable. */
function texte(valeur: unknown): string {
  // Missing is not an error: it gives an empty string, which later leaves out the row or the part
  // of a sentence. The number 0 is kept, as "0".
  if (valeur === null || valeur === undefined) return '';
  if (typeof valeur !== 'string' && typeof valeur !== 'number') throw new TypeError('texte attendu');
  return String(valeur).trim();
}

function liste<T = unknown>(valeur: unknown): readonly T[] {
  // Anything but an array counts as an empty list, so callers can map and count without checks of
  // their own.
  return Array.isArray(valeur) ? valeur : [];
}

function minutes(valeur: unknown): number | null {
  // Zero, negative numbers and numbers written as text all count as unknown.
  return typeof valeur === 'number' && valeur > 0 ? valeur : null;
}

function instant(valeur: string | null | undefined): Date | null {
  // The fallback to NaN matters for null, which the Date constructor would otherwise read as 1
  // January 1970. Missing and unreadable dates both end up as null.
  const date = new Date(valeur || Number.NaN);
  return Number.isNaN(date.getTime()) ? null : date;
}

function dureeElementNotice(item: PlanningNoticeItem | undefined, m: PlanningNoticeMetadata): number | null {
  // The lesson's own new duration goes before its general one, and that before the one of the
  // whole change. Only null or undefined passes on to the next: a stored 0 stops the search and
  // gives null.
  return minutes(item?.new_duration ?? item?.duration ?? m.duration);
}

// --- Dates and weekly times

interface Lecteur {
  /**
   * What every date and weekly time needs to be written for one reader. The context of the
   * composers extends it, so they can pass their context straight to the format functions.
   */
  langue: LangueNotice;
  zone: string;
  maintenant: Date;
}

function langueNotice(lang: string): LangueNotice {
  // Readers of any other language get the French wording.
  return lang === 'ar' || lang === 'en' ? lang : 'fr';
}

/** Digits stay Latin in Arabic, as in the weekly times beside them. */
const LOCALES_NOTICE: Record<LangueNotice, string> = { fr: 'fr-FR', en: 'en-GB', ar: 'ar-EG-u-nu-latn' };

const JOUR: Intl.DateTimeFormatOptions = { weekday: 'long', day: 'numeric', month: 'long' };
/**
 * The h23 cycle writes midnight as 00, not 24, in each of the languages.
 */
const DATE_HEURE: Intl.DateTimeFormatOptions = { ...JOUR, hour: '2-digit', minute: '2-digit', hourCycle: 'h23' };

/**
 * Kept for the life of the module, since building a date format costs far more than using one.
 */
const formats = new Map<string, Intl.DateTimeFormat>();

function formatDe(langue: LangueNotice, zone: string, options: Intl.DateTimeFormatOptions): Intl.DateTimeFormat {
  // The hour option is enough to tell the two formats apart: it is "2-digit" with a time and
  // undefined, hence empty in the key, for a day alone.
  const cle = [langue, zone, options.hour].join();
  let format = formats.get(cle);
  if (!format) {
    // The constructor throws a RangeError for a time zone that it doesn't know.
    try {
      format = new Intl.DateTimeFormat(LOCALES_NOTICE[langue], { ...options, timeZone: zone });
    } catch {
      format = formatDe(langue, FUSEAU_REFERENCE, options); // a zone that this device doesn't know
    }
    // The fallback is stored under the zone that was asked for, so an unknown zone fails once per
    // language and format, not at each date.
    formats.set(cle, format);
  }
  return format;
}

function formatDateHeureNotice(valeur: string | null | undefined, { langue, zone }: Lecteur): string {
  const date = instant(valeur);
  return date ? formatDe(langue, zone, DATE_HEURE).format(date) : RIEN;
}

function formatJourNotice(valeur: string | null | undefined, { langue, zone }: Lecteur): string {
  const date = instant(valeur);
  return date ? formatDe(langue, zone, JOUR).format(date) : RIEN;
}

const virgule = (langue: LangueNotice) => (langue === 'ar' ? '، ' : ', ');

/** The first `max` dates in order of time, and how many there are besides. */
function listeDatesNotice(valeurs: (string | null | undefined)[], max: number, lecteur: Lecteur): string {
  // Missing dates are dropped before counting. ISO instants of the same form sort in time order as
  // plain text, so nothing is parsed here.
  const dates = valeurs.filter(Boolean).sort();
  const ecrites = dates.slice(0, max).map((date) => formatDateHeureNotice(date, lecteur));
  const reste = dates.length - ecrites.length;
  const suite = reste > 0 ? TEXTES_NOTICE_PLANNING[lecteur.langue].listMore(reste) : '';
  // The sum is made before the fallback applies, so the dash appears only when there is no date at
  // all.
  return ecrites.join(virgule(lecteur.langue)) + suite || RIEN;
}

/** "mardi 17:30" */
function libelleHebdo({ dow, hour, minute }: HoraireHebdo, langue: LangueNotice): string {
  // Padding gives "09:05" for hour 9 and minute 5.
  return `${JOURS_NOTICE[langue][dow]} ${[hour, minute].map((n) => String(n).padStart(2, '0')).join(':')}`;
}

/** A weekly time on the reader's clock, as it stands in the week of a date, else at its next occurrence. */
function libelleCreneauNotice(creneau: CreneauStocke, lecteur: Lecteur, reference?: string | null): string {
  const { dow, hour, minute } = creneau;
  // A slot with a missing or fractional part would give a wrong time that looks right, so it stops
  // the whole notice.
  if (![dow, hour, minute].every(Number.isInteger)) throw new TypeError('créneau illisible');
  const { langue, zone, maintenant } = lecteur;
  // Days to go until the slot's weekday, from 0 to 6. On a Thursday (4), a Tuesday slot (2) gives
  // (2 - 4 + 7) % 7 = 5 days, and a Sunday stored as 7 gives 3, the same as one stored as 0.
  const prochain = new Date(maintenant.getTime() + ((dow - maintenant.getDay() + 7) % 7) * 86_400_000);
  // The date matters because the gap between Paris and the reader's zone can change with the
  // seasons. The remainder turns Sunday 7 into 0, and the weekday is taken from the converted
  // time, since a late lesson can fall on the next day elsewhere.
  return libelleHebdo(creneauParisVersLocal(dow % 7, hour, minute, zone, instant(reference) ?? prochain), langue);
}

function libelleCreneauxNotice(creneaux: unknown, lecteur: Lecteur, reference?: string | null): string {
  // No slots give an empty string, not a dash; callers rely on this to leave the text out or to
  // put their own dash.
  return liste<CreneauStocke>(creneaux)
    .map((creneau) => libelleCreneauNotice(creneau, lecteur, reference))
    .join(virgule(lecteur.langue));
}

// --- People, subjects and reasons

type Textes = (typeof TEXTES_NOTICE_PLANNING)[LangueNotice];
type TextesHoraire = (typeof TEXTES_NOTICE_HORAIRE)[LangueNotice];

function lire(libelles: Record<string, string>, code: string): string | undefined {
  // Only the object's own keys count, so a stored text such as "constructor" doesn't pick up an
  // inherited member.
  return Object.hasOwn(libelles, code) ? libelles[code] : undefined;
}

/** The label of a code; what is no code is shown as it stands. */
function libelle(libelles: Record<string, string>, code: unknown): string {
  // Free text and codes that have no label yet both come back as they are, and a missing code as
  // an empty string.
  const lu = texte(code);
  return lire(libelles, lu) ?? lu;
}

function libelleEleveNotice({ students, student_name }: PlanningNoticeMetadata, t: Textes): string {
  // Blank names are dropped before counting, so one real name beside an empty one is still a
  // single student.
  const noms = (students ?? []).map(({ name }) => texte(name)).filter(Boolean);
  // Several listed names win over the single name field; with one or none, the single field comes
  // first, then the listed name, then the wording for an unknown student.
  return noms.length > 1 ? noms.join(' & ') : texte(student_name) || noms[0] || t.unknownStudent;
}

/**
 * Words looked for within a subject. The order decides when a subject holds more than one: with
 * both "coran" and "tajwid" it gets the label of the first.
 */
const MATIERES_AR = [
  ['arabe', 'اللغة العربية'],
  ['coran', 'القرآن الكريم'],
  ['tajwid', 'التجويد'],
  ['tajweed', 'التجويد'],
] as const;

function libelleMatiereNotice(matiere: unknown, langue: LangueNotice): string {
  const stockee = texte(matiere);
  // Only Arabic has its own labels here; French and English readers see the subject as stored.
  if (langue !== 'ar') return stockee;
  const cherchee = normalizeSearchText(stockee);
  return MATIERES_AR.find(([mot]) => cherchee.includes(mot))?.[1] ?? stockee;
}

/** " (a, b)", or nothing */
function parenthese(...parties: string[]): string {
  const ecrites = parties.filter(Boolean).join(', ');
  // An empty list gives an empty string, without the leading space, so the result can be appended
  // to any sentence.
  return ecrites && ` (${ecrites})`;
}

function libelleAuteurNotice(auteur: PlanningNoticeMetadata['actor'], t: Textes): string {
  const nom = texte(auteur?.name);
  const role = auteur?.role;
  // These role codes are also the keys of their wordings. Without a name there is nothing to put
  // in them, hence the neutral wording.
  if (role === 'student' || role === 'parent' || role === 'teacher') return nom ? t[role](nom) : t.someone;
  // Office staff are named by function, with the name in brackets when it is known. A missing or
  // unknown role is shown as the system.
  return ROLES_BUREAU.includes(role as Role) ? t.admin + parenthese(nom) : t.system;
}

function libelleModeNotice(mode: unknown, t: Textes): string {
  if (mode === 'binome') return t.modeBinome;
  // A missing or unknown mode is announced as individual.
  return mode === 'groupe' ? t.modeGroup : t.modeIndividual;
}

/**
 * Only a real number counts as an age; text, null and undefined leave it out.
 */
const ecrireAge = (age: unknown, t: Textes) => (typeof age === 'number' ? t.years(String(age)) : '');
const ecrireDuree = (duree: number | null, t: Textes) => (duree ? t.duration(duree) : '');

// --- One function for each kind of change

interface Contexte extends Lecteur {
  m: PlanningNoticeMetadata;
  t: Textes;
  h: TextesHoraire;
  items: readonly PlanningNoticeItem[];
  /** How many lessons are concerned, at least one. */
  n: number;
  student: string;
  /** " (subject, level)", or nothing */
  suffix: string;
  /** "subject, level" */
  what: string;
}

/** Values by label, in the order of the screen; a row without a value is left out. */
type Lignes = Partial<Record<keyof Textes['labels'] | 'durBefore' | 'durAfter', string>>;

/**
 * What a composer hands back. The sentences must be a fresh array, because the entry point appends
 * the author to it.
 */
interface Contenu {
  titre: string;
  phrases: string[];
  lignes: Lignes;
}

function avecMotif({ titre, phrases, lignes }: Contenu, reason: string, t: Textes): Contenu {
  // An empty reason adds no sentence; its row is still set, and goes when the empty rows are
  // filtered out.
  return { titre, phrases: reason ? [...phrases, t.bodies.reason(reason)] : phrases, lignes: { ...lignes, reason } };
}

function lignesAvantApres(avant: string, apres: string, h: TextesHoraire): string[] {
  return [`${h.before}: ${avant}`, `${h.after}: ${apres}`];
}

/**
 * Gives sentences and rows without a title, since the same wording serves a single lesson and a
 * weekly slot.
 */
function changementDeDuree(avant: number, apres: number, h: TextesHoraire): Omit<Contenu, 'titre'> {
  const [durBefore, durAfter] = [h.minutes(avant), h.minutes(apres)];
  return {
    phrases: [`${h.durBefore}: ${durBefore}`, `${h.durAfter}: ${durAfter}`],
    lignes: { durBefore, durAfter },
  };
}

function planningModifie(c: Contexte): Contenu {
  const { items, m, t, h, student, suffix } = c;
  // Sorted by operation, so that each group gets its own count. Items with another operation take
  // no part in the counts of the sentence.
  const deplaces = items.filter((item) => item.op === 'moved');
  const ajoutes = items.filter((item) => item.op === 'added');
  const retires = items.filter((item) => item.op === 'removed');
  const [deplace] = deplaces;
  // One move and nothing else is told as that lesson's old and new time. A single addition or
  // removal goes on to the summary below.
  if (deplace && deplaces.length + ajoutes.length + retires.length === 1) return coursDeplace(deplace, c);

  // Two moves and one removal give two parts, joined by a comma; the empty middle one is filtered
  // out.
  const changes = [
    deplaces.length > 0 ? t.bodies.moved_n(deplaces.length) : '',
    ajoutes.length > 0 ? t.bodies.added_n(ajoutes.length) : '',
    retires.length > 0 ? t.bodies.removed_n(retires.length) : '',
  ];
  // When no item falls in one of the three groups, the total of the context is announced as moves.
  const changement = changes.filter(Boolean).join(virgule(c.langue)) || t.bodies.moved_n(c.n);
  const phrases = [t.bodies.planning({ student, suffix, changes: changement })];
  const lignes: Lignes = {};

  // An unreadable date becomes an empty array, which flatMap drops, so the rest is sorted and
  // counted on real dates only.
  const dates = [...deplaces, ...ajoutes].flatMap(({ new_date }) => instant(new_date) ?? []);
  dates.sort((a, b) => a.getTime() - b.getTime());
  const [premiere] = dates;
  // With fewer than two dates there is no series to describe, and the count sentence stands alone.
  if (premiere && dates.length > 1) {
    const avant = formatDateHeureNotice(deplace?.old_date, c);
    const applied = formatJourNotice(premiere.toISOString(), c);
    phrases.push(h.from(applied));
    // The same Paris time each week is one weekly slot, also when the clocks change in between.
    const horaires = new Set(dates.map((date) => libelleHebdo(partiesHoraires(date, FUSEAU_REFERENCE), 'fr')));
    // Lessons at 16:30 UTC in winter and 15:30 UTC in summer are both 17:30 in Paris, so the set
    // holds one entry. With several entries no single new time would be true, and it is left out.
    if (horaires.size === 1) {
      // The comparison was made on the Paris clock, but the reader sees the time in their own
      // zone, taken at the first date.
      lignes.newTime = libelleHebdo(partiesHoraires(premiere, c.zone), c.langue);
      phrases.push(...lignesAvantApres(avant, lignes.newTime, h));
    }
    Object.assign(lignes, { oldTime: avant, applied });
  }
  // The duration shown is that of the first moved lesson, or else of the first added one.
  const duration = ecrireDuree(dureeElementNotice(deplace ?? ajoutes[0], m), t);
  return {
    titre: t.titles.planning(student),
    phrases,
    lignes: { ...lignes, duration, count: String(items.length || c.n) },
  };
}

function coursDeplace(item: PlanningNoticeItem, c: Contexte): Contenu {
  const { m, t, h } = c;
  const titre = t.titles.moved(c.student);
  // The reason of the lesson itself goes before the one given for the whole change.
  const reason = libelle(t.reasons, item.reason || m.reason);
  const duree = dureeElementNotice(item, m);
  const ancienneDuree = minutes(item.old_duration);
  const oldTime = formatDateHeureNotice(item.old_date, c);
  const newTime = formatDateHeureNotice(item.new_date, c);
  // Compared as instants, since the same moment can be written in more than one ISO form.
  const memeHeure = instant(item.old_date)?.getTime() === instant(item.new_date)?.getTime();
  // A lesson that keeps its start and goes from 60 to 45 minutes is told as a change of length;
  // "before" and "after" with the same time would say nothing. Both durations must be known for
  // that.
  if (memeHeure && duree && ancienneDuree && duree !== ancienneDuree) {
    const { phrases, lignes } = changementDeDuree(ancienneDuree, duree, h);
    return avecMotif({ titre, phrases: [h.courseOf(newTime), ...phrases], lignes }, reason, t);
  }
  const lignes = { oldTime, newTime, duration: ecrireDuree(duree, t) };
  return avecMotif({ titre, phrases: lignesAvantApres(oldTime, newTime, h), lignes }, reason, t);
}

function coursReporte(c: Contexte): Contenu {
  const { items, m, t, h } = c;
  const remplacement = items.find((item) => item.op === 'replacement');
  // The date on the change itself goes before the one of the replacement lesson. Without either,
  // the lesson is announced as put off until later.
  const nouvelle = m.new_date || remplacement?.new_date;
  const oldTime = formatDateHeureNotice(m.old_date || items.find((item) => item.old_date)?.old_date, c);
  const newTime = nouvelle ? formatDateHeureNotice(nouvelle, c) : h.later;
  const duration = ecrireDuree(dureeElementNotice(remplacement ?? items[0], m), t);
  const contenu: Contenu = {
    titre: t.titles.reported(c.student),
    phrases: lignesAvantApres(oldTime, newTime, h),
    lignes: { oldTime, newTime, duration },
  };
  return avecMotif(contenu, libelle(t.reasons, m.reason), t);
}

/**
 * Chooses between three accounts: another number of lessons a week, another length only, or other
 * weekly times. The number is checked first, so a change of both number and times is told as a
 * change of rhythm.
 */
function creneauxModifies(c: Contexte): Contenu {
  const { m, t, h, student } = c;
  const debut = m.first_date;
  const anciens = liste<CreneauStocke>(m.old_slots);
  const nouveaux = liste<CreneauStocke>(m.slots);
  // Both lists are converted for the same date. With different dates, a clock change alone could
  // make equal slots look different and upset the comparison below.
  const avant = libelleCreneauxNotice(anciens, c, debut);
  const apres = libelleCreneauxNotice(nouveaux, c, debut);
  // The first slot speaks for all of them; the duration of the whole change steps in when it has
  // none.
  const dureeAvant = minutes(anciens[0]?.duration_min) ?? minutes(m.old_duration);
  const dureeApres = minutes(nouveaux[0]?.duration_min) ?? minutes(m.duration);
  // Holds the ready sentences and rows, or something falsy when a duration is unknown or both are
  // equal, so it also serves as the condition below.
  const duree = dureeAvant && dureeApres && dureeAvant !== dureeApres && changementDeDuree(dureeAvant, dureeApres, h);

  const applied = formatJourNotice(debut, c);
  // Without a first date the sentence is left out, rather than written with a dash.
  const aPartirDe = debut ? [h.from(applied)] : [];
  if (anciens.length !== nouveaux.length) {
    // An unknown duration borrows the one from the other side, and 60 stands in when neither is
    // known. From one slot of 45 minutes to two without a duration, both lines are written with
    // 45.
    const oldTime = h.perWeek(anciens.length, dureeAvant ?? dureeApres ?? 60);
    const newTime = h.perWeek(nouveaux.length, dureeApres ?? dureeAvant ?? 60) + (apres && ` — ${apres}`);
    const phrases = [...aPartirDe, ...lignesAvantApres(oldTime, newTime, h)];
    return { titre: h.titleRhythm(student), phrases, lignes: { oldTime, newTime, applied } };
  }
  // The slots read the same on both sides, so only the length is worth telling.
  if (duree && avant === apres) {
    const phrases = [...aPartirDe, ...duree.phrases];
    return { titre: t.titles.planning(student), phrases, lignes: { ...duree.lignes, applied } };
  }
  const phrases = [...aPartirDe, ...lignesAvantApres(avant || RIEN, apres || RIEN, h)];
  if (duree) phrases.push(...duree.phrases);
  // The rows take the bare lists: an empty one drops its row, while the sentences above needed a
  // dash in its place.
  return { titre: h.titleSlots(student), phrases, lignes: { oldTime: avant, newTime: apres, applied } };
}

function eleveAbsent(c: Contexte): Contenu {
  const { items, m, t, student, suffix } = c;
  // The date of the absence goes before that of the first lesson listed.
  const date = formatDateHeureNotice(m.date || items[0]?.old_date, c);
  const duration = ecrireDuree(dureeElementNotice(items[0], m), t);
  const declared = formatDateHeureNotice(m.declared_at, c);
  const phrases = [t.bodies.absent({ student, suffix, date, duration: duration || RIEN })];
  // The sentence about counting the lesson is added only for this one status.
  if (m.status_after === 'absent_unjustified') phrases.push(t.bodies.absentCounted);
  // The author is named within this sentence, which is why the entry point doesn't add its own
  // author line for this kind.
  phrases.push(t.bodies.absentDeclared(m.declared_at ? t.on(declared) : '', libelleAuteurNotice(m.actor, t)));
  return {
    titre: t.titles.absent(student),
    phrases,
    lignes: { oldTime: date, duration, declared, comment: texte(m.comment) },
  };
}

function nouvelEleve(c: Contexte): Contenu {
  const { items, m, t, n, student, what } = c;
  // The same first date serves the sentence, the row and the conversion of the weekly slots, so
  // the three agree on the clock.
  const premier = m.first_date || items[0]?.new_date;
  const first = formatDateHeureNotice(premier, c);
  const duration = ecrireDuree(dureeElementNotice(items[0], m), t);
  const mode = libelleModeNotice(m.mode, t);
  const age = ecrireAge(m.student_age, t);
  const genre = m.student_gender === 'male' || m.student_gender === 'female' ? t[m.student_gender] : '';
  const person = parenthese(age, genre);
  const slots = libelleCreneauxNotice(m.slots, c, premier);
  return {
    titre: t.titles.newStudent(student),
    phrases: [t.bodies.newStudent({ student, person, what, date: first, duration: duration || RIEN, mode, n })],
    lignes: { age, type: mode, first, duration, slots, count: String(n), ...lignesProfilCoran(m, c.langue) },
  };
}

/** What the student answered in the registration form about the Quran. */
function lignesProfilCoran(
  { quran_profile, quran_reading_level }: PlanningNoticeMetadata,
  langue: LangueNotice,
): Lignes {
  // A notice without a profile goes through the same steps and gets empty strings, which are
  // dropped with the other empty rows.
  const p = quran_profile ?? {};
  const v = VALEURS_PROFIL_CORAN[langue];
  const joindre = (parties: string[]) => parties.filter(Boolean).join('، ');
  // Only true and false are answers. Anything else means that the question was left open, and must
  // not read as "no".
  const ouiNon = (valeur: unknown) => (valeur === true ? v.yes : valeur === false ? v.no : '');
  // Unlike the label lookup, this one hides what it doesn't know. The value is turned into text
  // first, so a boolean answer is looked up as "true" or "false".
  const phrase = (phrases: Record<string, string>, valeur: unknown) => lire(phrases, String(valeur)) ?? '';

  // Surahs, juz and hizb run together into one list, in this order; an answer that isn't a list
  // adds nothing.
  const memorise = [p.memorized_surahs, p.memorized_juz, p.memorized_hizb].flatMap((noms) => liste(noms).map(texte));
  const tajwid = [p.tajwid_level, p.tajwid_books, p.tajwid_ijaza].map(texte).filter(Boolean);
  // A goal that isn't in the app's list is shown as it was stored.
  const objectifs = liste(p.goals).map((id) => OBJECTIFS_CORAN.find((o) => o.id === id)?.[langue] ?? texte(id));
  const lectureArabe = libelle(v.memoHow, p.arabic_how);
  // A list of what was memorised wins over the yes-or-no answer, and "no" appears only for an
  // explicit false. Details of tajwid follow "yes" only if it was studied.
  return {
    quranMemorized: joindre(memorise) || (p.memorized_any === false ? v.no : ''),
    quranRevision: libelle(v.revision, p.revision_level),
    quranTalqin: ouiNon(p.talqin),
    quranReading: texte(quran_reading_level),
    quranRiwaya: p.qiraa === 'other' ? texte(p.qiraa_other) || v.qiraa.unknown : libelle(v.qiraa, p.qiraa),
    quranFreq: libelle(v.freq, p.study_frequency),
    quranTajwid: p.tajwid_studied === true ? [v.yes, ...tajwid].join(' · ') : ouiNon(p.tajwid_studied),
    quranGoals: objectifs.length > 0 ? joindre([...objectifs, texte(p.goals_other)]) : '',
    quranOther: joindre([
      phrase(v.autres.memo_started, p.memo_started),
      libelle(v.memoHow, p.memo_how),
      phrase(v.autres.currently_with_teacher, p.currently_with_teacher),
      phrase(v.autres.tajwid_apply, p.tajwid_apply),
      phrase(v.autres.completed_hifz, p.completed_hifz),
      lectureArabe && v.autres.arabic_how + lectureArabe,
    ]),
  };
}

function sessionRenouvelee(c: Contexte): Contenu {
  const { items, m, t, n, student, suffix } = c;
  const premier = m.first_date || items[0]?.new_date;
  // Falls back on the last item as stored, then on the first date, so a renewal of one lesson
  // starts and ends on the same day.
  const dernier = m.last_date || items.at(-1)?.new_date || premier;
  const slots = libelleCreneauxNotice(m.slots, c, premier);
  const bornes = { first: formatJourNotice(premier, c), last: formatJourNotice(dernier, c) };
  return {
    titre: t.titles.renewed(student),
    phrases: [t.bodies.renewed({ student, suffix, n, ...bornes })],
    lignes: { slots, first: formatDateHeureNotice(premier, c), count: String(n) },
  };
}

/** The dates of the lessons: a few for the sentence, more for the row below it. */
function datesDesCours(c: Contexte, laquelle: 'old_date' | 'new_date'): { list: string; courses: string } {
  const dates = c.items.map((item) => item[laquelle]);
  // With eight lessons the sentence names three and mentions five more, while the row names six
  // and mentions two more.
  return { list: listeDatesNotice(dates, 3, c), courses: listeDatesNotice(dates, 6, c) };
}

function coursAjoutes(c: Contexte): Contenu {
  const { items, m, t, n, student, suffix } = c;
  const { list, courses } = datesDesCours(c, 'new_date');
  return {
    titre: t.titles.added(student),
    phrases: [t.bodies.added({ n, student, suffix, list })],
    lignes: { duration: ecrireDuree(dureeElementNotice(items[0], m), t), courses },
  };
}

function coursRetires(c: Contexte): Contenu {
  const { m, t, n, student, suffix } = c;
  const { list, courses } = datesDesCours(c, 'old_date');
  // A cancellation always gives a reason in its sentence, the general one when none was stored.
  const reason = libelle(t.reasons, m.reason) || t.reasons.cancelled;
  return {
    titre: t.titles.cancelled(student),
    phrases: [t.bodies.cancelled({ n, student, suffix, reason, list })],
    lignes: { reason, courses },
  };
}

function coursRetablis(c: Contexte): Contenu {
  const { t, n, student, suffix } = c;
  const { list, courses } = datesDesCours(c, 'new_date');
  return {
    titre: t.titles.restored(student),
    phrases: [t.bodies.restored({ n, student, suffix, list })],
    lignes: { courses },
  };
}

function sessionRecue(c: Contexte): Contenu {
  const { m, t, student, what } = c;
  const teacher = texte(m.old_teacher_name);
  // Zero when the number is missing or isn't a number; the lesson total of the context is not used
  // here, as it is at least one.
  const n = Number(m.courses_count) || 0;
  const person = parenthese(ecrireAge(m.student_age, t));
  const contenu: Contenu = {
    titre: t.titles.tIn(student),
    phrases: [t.bodies.tIn({ student, person, what, teacher, n })],
    lignes: { oldTeacher: teacher, slots: libelleCreneauxNotice(m.slots, c), count: String(n) },
  };
  // The reason is shown as typed, without a lookup among the codes.
  return avecMotif(contenu, texte(m.reason), t);
}

function sessionTransferee(c: Contexte): Contenu {
  const { m, t, student, suffix } = c;
  const teacher = texte(m.new_teacher_name);
  const n = Number(m.courses_count) || 0;
  const contenu: Contenu = {
    titre: t.titles.tOut(student),
    phrases: [t.bodies.tOut({ student, suffix, teacher, n })],
    lignes: { newTeacher: teacher, count: String(n) },
  };
  return avecMotif(contenu, texte(m.reason), t);
}

function coursRecu(c: Contexte): Contenu {
  const { items, m, t, student, suffix } = c;
  const date = formatDateHeureNotice(items[0]?.new_date, c);
  const teacher = texte(m.old_teacher_name);
  return {
    titre: t.titles.cIn(student),
    phrases: [t.bodies.cIn({ student, suffix, date, teacher })],
    lignes: { newTime: date, oldTeacher: teacher },
  };
}

function coursTransfere(c: Contexte): Contenu {
  const { items, m, t, student, suffix } = c;
  const date = formatDateHeureNotice(items[0]?.new_date, c);
  const teacher = texte(m.new_teacher_name);
  return {
    titre: t.titles.cOut(student),
    phrases: [t.bodies.cOut({ student, suffix, date, teacher })],
    lignes: { oldTime: date, newTeacher: teacher },
  };
}

// --- The whole notice

interface Sorte {
  /**
   * Also compared by identity: the entry point and the category function single out two composers
   * this way.
   */
  composer: (c: Contexte) => Contenu;
  categorie: string;
  /** Each sentence on a line of its own. */
  enLignes?: boolean;
}

/**
 * The key type is open, so a missing kind can be looked up as well and simply finds nothing.
 */
const SORTES = new Map<unknown, Sorte>([
  ['planning_changed', { composer: planningModifie, categorie: 'planning', enLignes: true }],
  ['course_modified', { composer: planningModifie, categorie: 'planning', enLignes: true }],
  ['course_reported', { composer: coursReporte, categorie: 'report', enLignes: true }],
  ['slots_changed', { composer: creneauxModifies, categorie: 'planning', enLignes: true }],
  ['student_absent', { composer: eleveAbsent, categorie: 'absence' }],
  ['session_new', { composer: nouvelEleve, categorie: 'new_student' }],
  ['session_renewed', { composer: sessionRenouvelee, categorie: 'new_course' }],
  ['courses_added', { composer: coursAjoutes, categorie: 'new_course' }],
  ['courses_cancelled', { composer: coursRetires, categorie: 'admin_info' }],
  ['courses_restored', { composer: coursRetablis, categorie: 'admin_info' }],
  ['teacher_change_in', { composer: sessionRecue, categorie: 'teacher_change' }],
  ['teacher_change_out', { composer: sessionTransferee, categorie: 'teacher_change' }],
  ['course_teacher_in', { composer: coursRecu, categorie: 'teacher_change' }],
  ['course_teacher_out', { composer: coursTransfere, categorie: 'teacher_change' }],
]);

/** A kind that a newer site has added. */
const AUTRE_SORTE: Sorte = {
  // Gives only a general title; the author and the common rows are still added by the entry point.
  composer: ({ t }) => ({ titre: t.titles.generic, phrases: [], lignes: {} }),
  categorie: 'admin_info',
};

export function categorieNotificationPlanning({ kind, items }: PlanningNoticeMetadata): string {
  const { composer, categorie } = SORTES.get(kind) ?? AUTRE_SORTE;
  const [item, ...autres] = liste<PlanningNoticeItem>(items);
  // A single moved lesson gets its own category whichever of the two planning kinds was stored.
  // All items count here, so a second one of any operation brings back the category of the table.
  return composer === planningModifie && item?.op === 'moved' && autres.length === 0 ? 'course_modified' : categorie;
}

function detailsDe(lignes: Lignes, { t, h }: Contexte): NoticeDetail[] {
  const libelles = { ...t.labels, durBefore: h.durBefore, durAfter: h.durAfter };
  // The rows keep the order in which their keys were set, so the order inside each composer is the
  // order on screen. Empty strings and dashes are dropped here, and composers needn't check for
  // them.
  return Object.entries(lignes)
    .filter(([, value]) => value && value !== RIEN)
    .map(([cle, value]) => ({ label: libelles[cle as keyof Lignes], value }));
}

/** Puts a change into words for the teacher. Throws when its data can't be read. */
export function composerNotificationPlanning(
  m: PlanningNoticeMetadata,
  { lang, tz, maintenant = new Date() }: { lang: string; tz: string; maintenant?: Date },
): PlanningNotice {
  const langue = langueNotice(lang);
  const t = TEXTES_NOTICE_PLANNING[langue];
  const h = TEXTES_NOTICE_HORAIRE[langue];
  const items = liste<PlanningNoticeItem>(m.items);
  const student = libelleEleveNotice(m, t);
  const subject = libelleMatiereNotice(m.subject, langue);
  const level = texte(m.level);
  const niveau = level && t.level(level);
  const author = libelleAuteurNotice(m.actor, t);
  // A blank time zone falls back on the reference zone. The number of lessons is the larger of the
  // stored count and the items: a count of 8 with 3 items gives 8, and neither gives 1. The
  // subject shows a dash when unknown in the full description, but is left out of the bracketed
  // one.
  const c: Contexte = {
    langue,
    zone: tz.trim() || FUSEAU_REFERENCE,
    maintenant,
    m,
    t,
    h,
    items,
    n: Math.max(Number(m.count) || 0, items.length) || 1,
    student,
    suffix: parenthese(subject, niveau),
    what: [subject || RIEN, niveau].filter(Boolean).join(', '),
  };

  const { composer, enLignes } = SORTES.get(m.kind) ?? AUTRE_SORTE;
  const { titre, phrases, lignes } = composer(c);
  // Appended to the composer's own array, and therefore the last sentence.
  if (composer !== eleveAbsent) phrases.push(t.by(author));

  // Who and what come first, then the rows of the kind, then the author. A composer that set one
  // of the shared keys would replace its value, except for the author, which is spread last.
  const details = detailsDe({ student, subject, level, ...lignes, author }, c);
  // The check is made on the finished rows, where an unreadable start date has already gone. In
  // that case, or when the kind has no such row, the time of the update is shown under the same
  // label, at the end.
  if (!details.some(({ label }) => label === t.labels.applied)) {
    details.push(...detailsDe({ applied: formatDateHeureNotice(m.updated_at, c) }, c));
  }
  return {
    title: titre,
    body: phrases.join(enLignes ? '\n' : ' '),
    details,
    category: categorieNotificationPlanning(m),
  };
}
