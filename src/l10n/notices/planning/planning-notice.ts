/*
 * Turns the metadata of a planning change into a notice in the reader's language: a title, a body,
 * labelled detail rows and a category. The kind picks a composing function from a table, with a
 * generic one for unknown kinds. Names are isolated for text direction before any sentence is
 * built, and the composer's result is then completed with the author and an application date. Body
 * and row values go through the hour wording together and are split apart again by position. The
 * category can also be computed alone from the same metadata.
 */
import { FUSEAU_REFERENCE } from '../../../core/time/paris';
import { trueNow } from '../../../core/time/true-time';
import { isoler, orienter } from '../../direction';
import { direHeures } from '../whose-hours';
import type { Contenu, Contexte, Lignes } from './content';
import { formatDateHeureNotice, langueNotice, RIEN } from './dates';
import { libelleAuteurNotice, libelleEleveNotice, libelleMatiereNotice, parenthese } from './labels';
import {
  coursAjoutes,
  coursRecu,
  coursReporte,
  coursRetablis,
  coursRetires,
  coursTransfere,
  eleveAbsent,
  planningModifie,
} from './lesson-changes';
import { liste, type PlanningNoticeItem, type PlanningNoticeMetadata, texte } from './metadata';
import { type LangueNotice, TEXTES_NOTICE_HORAIRE, TEXTES_NOTICE_PLANNING } from './planning-texts';
import { creneauxModifies, nouvelEleve, sessionRecue, sessionRenouvelee, sessionTransferee } from './session-changes';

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

interface Sorte {
  /**
   * Also compared by identity further down, so wrapping one of these functions would change the
   * category and author rules.
   */
  composer: (c: Contexte) => Contenu;
  categorie: string;
  /** Each sentence on a line of its own. */
  enLignes?: boolean;
}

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
  // The array must be new on each call, because the caller pushes the author sentence onto it.
  composer: ({ t }) => ({ titre: t.titles.generic, phrases: [], lignes: {} }),
  categorie: 'admin_info',
};

export function categorieNotificationPlanning({ kind, items }: PlanningNoticeMetadata): string {
  const { composer, categorie } = SORTES.get(kind) ?? AUTRE_SORTE;
  const [item, ...autres] = liste<PlanningNoticeItem>(items);
  // One moved item gives 'course_modified'; two moved items, or one added item, keep the table's
  // category.
  return composer === planningModifie && item?.op === 'moved' && autres.length === 0 ? 'course_modified' : categorie;
}

function detailsDe(lignes: Lignes, { t, h }: Contexte): NoticeDetail[] {
  // The two duration labels come from the hours table, so both sources are merged before the
  // lookup by key.
  const libelles = { ...t.labels, durBefore: h.durBefore, durAfter: h.durAfter };
  return Object.entries(lignes)
    .filter(([, value]) => value && value !== RIEN)
    .map(([cle, value]) => ({ label: libelles[cle as keyof Lignes], value }));
}

/** The names and remarks of the data keep their own order inside the sentences. */
function isolerNoms(m: PlanningNoticeMetadata, langue: LangueNotice): PlanningNoticeMetadata {
  const isole = <T>(valeur: T) => (typeof valeur === 'string' ? isoler(valeur, langue) : valeur) as T;
  // A known code stays bare because it serves as a lookup key; only free text is isolated. The
  // French keys stand for every language, since the tables share one shape.
  const estCode = typeof m.reason === 'string' && m.reason in TEXTES_NOTICE_PLANNING.fr.reasons;
  return {
    ...m,
    student_name: isole(m.student_name),
    students: m.students?.map((eleve) => ({ ...eleve, name: isole(eleve.name) })),
    actor: m.actor && { ...m.actor, name: isole(m.actor.name) },
    old_teacher_name: isole(m.old_teacher_name),
    new_teacher_name: isole(m.new_teacher_name),
    subject: isole(m.subject),
    level: isole(m.level),
    reason: estCode ? m.reason : isole(m.reason),
  };
}

/** Puts a change into words for the teacher. Throws when its data can't be read. */
export function composerNotificationPlanning(
  donnees: PlanningNoticeMetadata,
  { lang, tz, maintenant = new Date(trueNow()) }: { lang: string; tz: string; maintenant?: Date },
): PlanningNotice {
  const langue = langueNotice(lang);
  const m = isolerNoms(donnees, langue);
  const t = TEXTES_NOTICE_PLANNING[langue];
  const h = TEXTES_NOTICE_HORAIRE[langue];
  const items = liste<PlanningNoticeItem>(m.items);
  const student = libelleEleveNotice(m, t);
  const subject = libelleMatiereNotice(m.subject, langue);
  const level = texte(m.level);
  const niveau = level && t.level(level);
  const author = libelleAuteurNotice(m.actor, t);
  // The count is never below 1: a count of 5 with 3 items gives 5, and no count with no items
  // gives 1. A blank time zone falls back to the reference zone.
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
  if (composer !== eleveAbsent) phrases.push(t.by(author));

  // Key order is row order. The composer's rows may replace the first three, while the author
  // value set last wins.
  const details = detailsDe({ student, subject, level, ...lignes, author }, c);
  // Rows no longer carry their key, so the translated label tells whether the composer already
  // gave an application date.
  if (!details.some(({ label }) => label === t.labels.applied)) {
    details.push(...detailsDe({ applied: formatDateHeureNotice(m.updated_at, c) }, c));
  }
  const textes = [phrases.join(enLignes ? '\n' : ' '), ...details.map(({ value }) => value)];
  // Relies on one result per input, in the same order: index 0 is the body, and the rest line up
  // with the detail rows.
  const [corps = '', ...valeurs] = direHeures(textes, { langue, zone: c.zone, maintenant, locales: true });
  return {
    title: orienter(titre, langue),
    body: orienter(corps, langue),
    details: details.map(({ label }, rang) => ({ label, value: valeurs[rang]! })),
    category: categorieNotificationPlanning(m),
  };
}
