/*
 * Composes the title, sentences and detail lines of notices about a student's session: a new
 * student, a renewal, changed weekly slots, and a session received from or handed to another
 * teacher. Each function reads the shared context and returns a Contenu without changing the
 * context. Sentences may use a placeholder for a missing value, whereas the detail lines are given
 * the bare value. The two transfers also pass their content through avecMotif with the stored
 * reason.
 */
import { avecMotif, changementDeDuree, type Contenu, type Contexte, lignesAvantApres } from './content';
import { formatDateHeureNotice, formatJourNotice, libelleCreneauxNotice, RIEN } from './dates';
import { ecrireAge, ecrireDuree, libelleModeNotice, parenthese } from './labels';
import { type CreneauStocke, dureeElementNotice, liste, minutes, texte } from './metadata';
import { lignesProfilCoran } from './quran-profile';

export function nouvelEleve(c: Contexte): Contenu {
  const { items, m, t, n, student, what } = c;
  // The date stored for the whole notice wins; the first item's date stands in when it is missing
  // or empty.
  const premier = m.first_date || items[0]?.new_date;
  const first = formatDateHeureNotice(premier, c);
  const duration = ecrireDuree(dureeElementNotice(items[0], m), t);
  const mode = libelleModeNotice(m.mode, t);
  const age = ecrireAge(m.student_age, t);
  // Only these two values are used as keys of the texts; another or a missing gender is left out
  // of the parenthesis.
  const genre = m.student_gender === 'male' || m.student_gender === 'female' ? t[m.student_gender] : '';
  const person = parenthese(age, genre);
  const slots = libelleCreneauxNotice(m.slots, c, premier);
  return {
    titre: t.titles.newStudent(student),
    phrases: [t.bodies.newStudent({ student, person, what, date: first, duration: duration || RIEN, mode, n })],
    lignes: { age, type: mode, first, duration, slots, count: String(n), ...lignesProfilCoran(m, c.langue) },
  };
}

export function sessionRenouvelee(c: Contexte): Contenu {
  const { items, m, t, n, student, suffix } = c;
  const premier = m.first_date || items[0]?.new_date;
  // Falls back from the stored date to the last item's, then to the first date, so a renewal with
  // a single known date begins and ends on it.
  const dernier = m.last_date || items.at(-1)?.new_date || premier;
  const slots = libelleCreneauxNotice(m.slots, c, premier);
  const bornes = { first: formatJourNotice(premier, c), last: formatJourNotice(dernier, c) };
  return {
    titre: t.titles.renewed(student),
    phrases: [t.bodies.renewed({ student, suffix, n, ...bornes })],
    lignes: { slots, first: formatDateHeureNotice(premier, c), count: String(n) },
  };
}

/**
 * Picks one of three notices, in this order: another number of weekly slots (rhythm), the same
 * slots with another duration (planning), or other slots. The order matters: going from one slot
 * to two is told as a rhythm even if the duration changed too.
 */
export function creneauxModifies(c: Contexte): Contenu {
  const { m, t, h, student } = c;
  const debut = m.first_date;
  const anciens = liste<CreneauStocke>(m.old_slots);
  const nouveaux = liste<CreneauStocke>(m.slots);
  const avant = libelleCreneauxNotice(anciens, c, debut, true);
  const apres = libelleCreneauxNotice(nouveaux, c, debut);
  // The first slot speaks for all of them; the duration of the whole notice is used when that slot
  // has none.
  const dureeAvant = minutes(anciens[0]?.duration_min) ?? minutes(m.old_duration);
  const dureeApres = minutes(nouveaux[0]?.duration_min) ?? minutes(m.duration);
  // Stays falsy unless both durations are known and differ, so 45 to 60 minutes counts as a change
  // and unknown to 60 doesn't.
  const duree = dureeAvant && dureeApres && dureeAvant !== dureeApres && changementDeDuree(dureeAvant, dureeApres, h);

  const applied = formatJourNotice(debut, c);
  const aPartirDe = debut ? [h.from(applied)] : [];
  if (anciens.length !== nouveaux.length) {
    // A side without a duration borrows the other's, and 60 serves when neither is known: one slot
    // of 30 minutes becoming two without a duration reads as 30 on both sides.
    const oldTime = h.perWeek(anciens.length, dureeAvant ?? dureeApres ?? 60);
    const newTime = h.perWeek(nouveaux.length, dureeApres ?? dureeAvant ?? 60) + (apres && ` — ${apres}`);
    const phrases = [...aPartirDe, ...lignesAvantApres(oldTime, newTime, h)];
    return { titre: h.titleRhythm(student), phrases, lignes: { oldTime, newTime, applied } };
  }
  // The old label is built again without the last argument that avant was given, so both sides are
  // made alike and equality means that the slots read the same.
  if (duree && libelleCreneauxNotice(anciens, c, debut) === apres) {
    const phrases = [...aPartirDe, ...duree.phrases];
    return { titre: t.titles.planning(student), phrases, lignes: { ...duree.lignes, applied } };
  }
  const phrases = [...aPartirDe, ...lignesAvantApres(avant || RIEN, apres || RIEN, h)];
  // Slots and duration may change together: the duration's sentences then follow those about the
  // slots.
  if (duree) phrases.push(...duree.phrases);
  return { titre: h.titleSlots(student), phrases, lignes: { oldTime: avant, newTime: apres, applied } };
}

export function sessionRecue(c: Contexte): Contenu {
  const { m, t, student, what } = c;
  const teacher = texte(m.old_teacher_name);
  // A missing or non-numeric count becomes 0 instead of NaN; the string '3' becomes 3.
  const n = Number(m.courses_count) || 0;
  const person = parenthese(ecrireAge(m.student_age, t));
  const contenu: Contenu = {
    titre: t.titles.tIn(student),
    phrases: [t.bodies.tIn({ student, person, what, teacher, n })],
    lignes: { oldTeacher: teacher, slots: libelleCreneauxNotice(m.slots, c), count: String(n) },
  };
  return avecMotif(contenu, texte(m.reason), t);
}

export function sessionTransferee(c: Contexte): Contenu {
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
