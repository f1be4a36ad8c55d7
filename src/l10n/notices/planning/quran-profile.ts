/*
 * Turns a student's stored answers about the Quran into short lines of text for a notice, in
 * French, English or Arabic. A table of wordings, keyed by the codes that the answers hold, is
 * picked once by language; small local helpers then turn codes, booleans, free text and lists into
 * words. Those helpers give an empty string for an answer that they can't express, and the joined
 * lines drop such parts. Nothing is kept between calls: nouvelEleve spreads the result among its
 * own lines.
 */
import { OBJECTIFS_CORAN } from '../../quran';
import type { Lignes } from './content';
import { libelle, lire } from './labels';
import { liste, type PlanningNoticeMetadata, texte } from './metadata';
import type { LangueNotice } from './planning-texts';

/**
 * The inner keys are the codes found in the stored answers, so renaming one breaks its lookup.
 * Booleans are keyed by their written form, 'true' and 'false'. completed_hifz has no 'false'
 * wording on purpose of the lookup: that answer then adds nothing to the line.
 */
const coranFr = {
  qiraa: {
    hafs: 'Hafs',
    warsh: 'Warsh',
    qalun: 'Qâlûn',
    unknown: 'non précisée',
  },
  revision: {
    very_good: 'très bonne',
    good: 'bonne',
    average: 'moyenne',
    weak: 'faible',
  },
  freq: {
    daily: 'quotidienne',
    several_week: 'plusieurs fois/semaine',
    once_week: 'une fois/semaine',
    occasional: 'occasionnelle',
  },
  memoHow: {
    teacher: 'avec un professeur (talqîn)',
    self: 'en autodidacte',
    both: 'les deux',
  },
  yes: 'oui',
  no: 'non',
  autres: {
    memo_started: { true: 'mémorisation commencée', false: 'mémorisation pas encore commencée' },
    currently_with_teacher: {
      true: 'étudie actuellement avec un professeur',
      false: "n'étudie pas actuellement avec un professeur",
    },
    tajwid_apply: {
      easily: 'applique le tajwid facilement',
      partially: 'applique le tajwid partiellement',
      no: "n'applique pas le tajwid",
    },
    completed_hifz: { true: 'a terminé la mémorisation complète du Coran' },
    arabic_how: 'Lecture arabe : ',
  },
};

/**
 * Typing each language by the shape of the French table makes a key that is missing from a
 * translation a compile error.
 */
const VALEURS_PROFIL_CORAN: Record<LangueNotice, typeof coranFr> = {
  fr: coranFr,
  en: {
    qiraa: {
      hafs: 'Hafs',
      warsh: 'Warsh',
      qalun: 'Qalun',
      unknown: 'unspecified',
    },
    revision: {
      very_good: 'very good',
      good: 'good',
      average: 'average',
      weak: 'weak',
    },
    freq: {
      daily: 'daily',
      several_week: 'several times/week',
      once_week: 'once/week',
      occasional: 'occasional',
    },
    memoHow: {
      teacher: 'with a teacher (talqin)',
      self: 'self-taught',
      both: 'both',
    },
    yes: 'yes',
    no: 'no',
    autres: {
      memo_started: { true: 'memorisation started', false: 'memorisation not started yet' },
      currently_with_teacher: {
        true: 'currently studying with a teacher',
        false: 'not currently studying with a teacher',
      },
      tajwid_apply: {
        easily: 'applies tajwid easily',
        partially: 'applies tajwid partially',
        no: 'does not apply tajwid',
      },
      completed_hifz: { true: 'completed the full memorisation of the Quran' },
      arabic_how: 'Arabic reading: ',
    },
  },
  ar: {
    qiraa: {
      hafs: 'حفص',
      warsh: 'ورش',
      qalun: 'قالون',
      unknown: 'غير محددة',
    },
    revision: {
      very_good: 'ممتازة',
      good: 'جيدة',
      average: 'متوسطة',
      weak: 'ضعيفة',
    },
    freq: {
      daily: 'يوميًا',
      several_week: 'عدة مرات أسبوعيًا',
      once_week: 'مرة أسبوعيًا',
      occasional: 'أحيانًا',
    },
    memoHow: {
      teacher: 'بمعية أستاذ (تلقين)',
      self: 'ذاتيًا',
      both: 'الاثنان معًا',
    },
    yes: 'نعم',
    no: 'لا',
    autres: {
      memo_started: { true: 'بدأ الحفظ', false: 'لم يبدأ الحفظ بعد' },
      currently_with_teacher: { true: 'يدرس حاليًا مع أستاذ', false: 'لا يدرس حاليًا مع أستاذ' },
      tajwid_apply: {
        easily: 'يطبق أحكام التجويد بسهولة',
        partially: 'يطبق أحكام التجويد جزئيًا',
        no: 'لا يطبق أحكام التجويد',
      },
      completed_hifz: { true: 'أتمّ حفظ القرآن كاملًا' },
      arabic_how: 'قراءة العربية: ',
    },
  },
};

/** What the student answered in the registration form about the Quran. */
export function lignesProfilCoran(
  { quran_profile, quran_reading_level }: PlanningNoticeMetadata,
  langue: LangueNotice,
): Lignes {
  // Without a profile each answer reads as undefined, so the lines below need no null checks of
  // their own.
  const p = quran_profile ?? {};
  const v = VALEURS_PROFIL_CORAN[langue];
  // An answer that is no text is left out: the notice doesn't depend on the form.
  const ecrit = (valeur: unknown) => (typeof valeur === 'string' || typeof valeur === 'number' ? texte(valeur) : '');
  // Empty parts go first, so that an unanswered question leaves no stray separator.
  const joindre = (parties: string[]) => parties.filter(Boolean).join('، ');
  // Strict comparison keeps "not answered" apart from "no": undefined, null or the string 'false'
  // give an empty string.
  const ouiNon = (valeur: unknown) => (valeur === true ? v.yes : valeur === false ? v.no : '');
  // String() lets a boolean find its key: true becomes 'true'. A missing answer becomes
  // 'undefined', which is no key of these tables, and ends as an empty string.
  const phrase = (phrases: Record<string, string>, valeur: unknown) => lire(phrases, String(valeur)) ?? '';

  // The three lists become one, in the order surahs, juz, hizb; entries that are no text become
  // empty and are dropped when joined.
  const memorise = [p.memorized_surahs, p.memorized_juz, p.memorized_hizb].flatMap((noms) => liste(noms).map(ecrit));
  const tajwid = [p.tajwid_level, p.tajwid_books, p.tajwid_ijaza].map(ecrit).filter(Boolean);
  // A goal with a known id gets its label in the language; another one is shown as it was stored.
  const objectifs = liste(p.goals).map((id) => OBJECTIFS_CORAN.find((o) => o.id === id)?.[langue] ?? ecrit(id));
  // Worked out beforehand because its prefix ("Arabic reading: ") may only appear when a value
  // follows it.
  const lectureArabe = libelle(v.memoHow, ecrit(p.arabic_how));
  // Memorised parts win over memorized_any: "no" appears only when the joined list is empty and
  // the answer is false. The qiraa 'other' shows what was typed, or else the "unspecified"
  // wording. Tajwid details need a yes: level, books and ijaza follow it as "yes · …", while false
  // gives "no" alone. goals_other is shown only beside at least one listed goal.
  return {
    quranMemorized: joindre(memorise) || (p.memorized_any === false ? v.no : ''),
    quranRevision: libelle(v.revision, ecrit(p.revision_level)),
    quranTalqin: ouiNon(p.talqin),
    quranReading: ecrit(quran_reading_level),
    quranRiwaya: p.qiraa === 'other' ? ecrit(p.qiraa_other) || v.qiraa.unknown : libelle(v.qiraa, ecrit(p.qiraa)),
    quranFreq: libelle(v.freq, ecrit(p.study_frequency)),
    quranTajwid: p.tajwid_studied === true ? [v.yes, ...tajwid].join(' · ') : ouiNon(p.tajwid_studied),
    quranGoals: objectifs.length > 0 ? joindre([...objectifs, ecrit(p.goals_other)]) : '',
    quranOther: joindre([
      phrase(v.autres.memo_started, p.memo_started),
      libelle(v.memoHow, ecrit(p.memo_how)),
      phrase(v.autres.currently_with_teacher, p.currently_with_teacher),
      phrase(v.autres.tajwid_apply, p.tajwid_apply),
      phrase(v.autres.completed_hifz, p.completed_hifz),
      lectureArabe && v.autres.arabic_how + lectureArabe,
    ]),
  };
}
