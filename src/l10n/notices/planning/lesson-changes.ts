/*
 * Words the notices about dated lessons: moved, postponed, missed, added, removed, restored or
 * passed between teachers. Each exported function takes a `Contexte` and returns a title,
 * sentences and rows by label, and changes nothing it is given. Dates go through the formatters of
 * `dates`, which use the reader's language and zone and write a dash for a missing date. Only
 * `eleveAbsent` names the author in its own sentences.
 */
import { FUSEAU_REFERENCE } from '../../../core/time/paris';
import { heuresDeCours } from '../../../core/time/weekly-times';
import { avecMotif, changementDeDuree, type Contenu, type Contexte, lignesAvantApres, type Lignes } from './content';
import {
  formatDateHeureNotice,
  formatJourNotice,
  instant,
  libelleHebdo,
  listeDatesNotice,
  RIEN,
  virgule,
} from './dates';
import { ecrireDuree, libelle, libelleAuteurNotice } from './labels';
import { dureeElementNotice, minutes, type PlanningNoticeItem, texte } from './metadata';

export function planningModifie(c: Contexte): Contenu {
  const { items, m, t, h, student, suffix } = c;
  const deplaces = items.filter((item) => item.op === 'moved');
  const ajoutes = items.filter((item) => item.op === 'added');
  const retires = items.filter((item) => item.op === 'removed');
  const [deplace] = deplaces;
  // Exactly one moved lesson and no added or removed one gets the notice of a single move. A
  // replacement isn't counted, so one moved lesson beside a replacement still comes here.
  if (deplace && deplaces.length + ajoutes.length + retires.length === 1) return coursDeplace(deplace, c);

  const changes = [
    deplaces.length > 0 ? t.bodies.moved_n(deplaces.length) : '',
    ajoutes.length > 0 ? t.bodies.added_n(ajoutes.length) : '',
    retires.length > 0 ? t.bodies.removed_n(retires.length) : '',
  ];
  // When no item is moved, added or removed, the sentence speaks of `n` moved lessons, and `n` is
  // at least one.
  const changement = changes.filter(Boolean).join(virgule(c.langue)) || t.bodies.moved_n(c.n);
  const phrases = [t.bodies.planning({ student, suffix, changes: changement })];
  const lignes: Lignes = {};

  // Removed lessons have no say in when the new planning starts. A missing or unreadable date
  // becomes an empty array, which `flatMap` drops.
  const dates = [...deplaces, ...ajoutes].flatMap(({ new_date }) => instant(new_date) ?? []);
  dates.sort((a, b) => a.getTime() - b.getTime());
  const [premiere] = dates;
  if (premiere && dates.length > 1) {
    // The old time is that of the first moved item as stored, not the earliest one; with additions
    // alone it is a dash.
    const avant = formatDateHeureNotice(deplace?.old_date, c);
    const applied = formatJourNotice(premiere.toISOString(), c);
    phrases.push(h.from(applied));
    // The same Paris time each week is one weekly slot, also when the clocks change in between.
    if (heuresDeCours(dates, FUSEAU_REFERENCE).length === 1) {
      // Grouped again in the reader's zone, where one Paris slot can have two times: 17:30 in
      // Paris on 24 and 31 March 2026 is 12:30, then 11:30 in New York.
      lignes.newTime = libelleHebdo(heuresDeCours(dates, c.zone), c.langue);
      phrases.push(...lignesAvantApres(avant, lignes.newTime, h));
    }
    Object.assign(lignes, { oldTime: avant, applied });
  }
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
  const reason = libelle(t.reasons, item.reason || m.reason);
  const duree = dureeElementNotice(item, m);
  const ancienneDuree = minutes(item.old_duration);
  const oldTime = formatDateHeureNotice(item.old_date, c);
  const newTime = formatDateHeureNotice(item.new_date, c);
  // Compared as instants, since the same moment can be spelled with "Z" or "+00:00". With the time
  // unchanged and 45 minutes turned into 60, the notice speaks of the duration instead of
  // repeating one time twice.
  const memeHeure = instant(item.old_date)?.getTime() === instant(item.new_date)?.getTime();
  if (memeHeure && duree && ancienneDuree && duree !== ancienneDuree) {
    const { phrases, lignes } = changementDeDuree(ancienneDuree, duree, h);
    return avecMotif({ titre, phrases: [h.courseOf(newTime), ...phrases], lignes }, reason, t);
  }
  const lignes = { oldTime, newTime, duration: ecrireDuree(duree, t) };
  return avecMotif({ titre, phrases: lignesAvantApres(oldTime, newTime, h), lignes }, reason, t);
}

export function coursReporte(c: Contexte): Contenu {
  const { items, m, t, h } = c;
  const remplacement = items.find((item) => item.op === 'replacement');
  // Only the notice itself or a replacement gives the new date. The `new_date` of a moved item
  // isn't read, and without a date the text says that it comes later.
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

export function eleveAbsent(c: Contexte): Contenu {
  const { items, m, t, student, suffix } = c;
  const date = formatDateHeureNotice(m.date || items[0]?.old_date, c);
  // An unknown duration stays empty for the row, which is then left out, while the sentence needs
  // a dash in its place.
  const duration = ecrireDuree(dureeElementNotice(items[0], m), t);
  const declared = formatDateHeureNotice(m.declared_at, c);
  const phrases = [t.bodies.absent({ student, suffix, date, duration: duration || RIEN })];
  if (m.status_after === 'absent_unjustified') phrases.push(t.bodies.absentCounted);
  phrases.push(t.bodies.absentDeclared(m.declared_at ? t.on(declared) : '', libelleAuteurNotice(m.actor, t)));
  return {
    titre: t.titles.absent(student),
    phrases,
    lignes: { oldTime: date, duration, declared, comment: texte(m.comment) },
  };
}

/** The dates of the lessons: a few for the sentence, more for the row below it. */
function datesDesCours(c: Contexte, laquelle: 'old_date' | 'new_date'): { list: string; courses: string } {
  const dates = c.items.map((item) => item[laquelle]);
  // Five lessons give three dates and "2 more" in the sentence, and all five in the row.
  return { list: listeDatesNotice(dates, 3, c), courses: listeDatesNotice(dates, 6, c) };
}

export function coursAjoutes(c: Contexte): Contenu {
  const { items, m, t, n, student, suffix } = c;
  const { list, courses } = datesDesCours(c, 'new_date');
  return {
    titre: t.titles.added(student),
    phrases: [t.bodies.added({ n, student, suffix, list })],
    lignes: { duration: ecrireDuree(dureeElementNotice(items[0], m), t), courses },
  };
}

export function coursRetires(c: Contexte): Contenu {
  const { m, t, n, student, suffix } = c;
  const { list, courses } = datesDesCours(c, 'old_date');
  // Without a reason, the sentence and the row both give the general one for a cancellation.
  const reason = libelle(t.reasons, m.reason) || t.reasons.cancelled;
  return {
    titre: t.titles.cancelled(student),
    phrases: [t.bodies.cancelled({ n, student, suffix, reason, list })],
    lignes: { reason, courses },
  };
}

export function coursRetablis(c: Contexte): Contenu {
  const { t, n, student, suffix } = c;
  const { list, courses } = datesDesCours(c, 'new_date');
  return {
    titre: t.titles.restored(student),
    phrases: [t.bodies.restored({ n, student, suffix, list })],
    lignes: { courses },
  };
}

export function coursRecu(c: Contexte): Contenu {
  const { items, m, t, student, suffix } = c;
  const date = formatDateHeureNotice(items[0]?.new_date, c);
  const teacher = texte(m.old_teacher_name);
  return {
    titre: t.titles.cIn(student),
    phrases: [t.bodies.cIn({ student, suffix, date, teacher })],
    lignes: { newTime: date, oldTeacher: teacher },
  };
}

export function coursTransfere(c: Contexte): Contenu {
  const { items, m, t, student, suffix } = c;
  // The lesson's date is in `new_date` here too, but its row is the old time, as this teacher
  // loses the lesson.
  const date = formatDateHeureNotice(items[0]?.new_date, c);
  const teacher = texte(m.new_teacher_name);
  return {
    titre: t.titles.cOut(student),
    phrases: [t.bodies.cOut({ student, suffix, date, teacher })],
    lignes: { oldTime: date, newTeacher: teacher },
  };
}
