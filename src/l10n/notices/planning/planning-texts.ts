/*
 * Holds the wording of planning notices in French, English and Arabic, plus the weekday names. The
 * French objects define the shape, and the other languages are typed from them, so the compiler
 * rejects a translation that lacks a key. Sentences are functions that receive values already
 * formatted as text, apart from counts and raw minutes. Optional fragments bring their own leading
 * space or vanish when empty, which is why templates often join two placeholders without a space.
 * A separate table covers weekly slots, pace and before/after times.
 */
import { s } from '../../counts';

/** The languages of planning notices; readers of the others get French. */
export type LangueNotice = 'fr' | 'en' | 'ar';

/**
 * The pool of placeholders that sentences may draw on. Everything but the count is ready-made
 * text, so dates and durations must be formatted in the right language before they get here.
 */
interface Valeurs {
  student: string;
  /** " (subject, level)", or nothing */
  suffix: string;
  /** " (age, gender)", or nothing */
  person: string;
  /** subject and level */
  what: string;
  /**
   * A fragment such as "2 séances déplacées", without a final full stop, because the enclosing
   * sentence adds it.
   */
  changes: string;
  date: string;
  first: string;
  last: string;
  list: string;
  /**
   * Text such as "1 h 30", already produced by the language's own duration function, not a number
   * of minutes.
   */
  duration: string;
  mode: string;
  reason: string;
  /** The other teacher, or "" when unknown. */
  teacher: string;
  /**
   * Stays a number because the templates choose endings and verbs from it.
   */
  n: number;
}
/**
 * Narrows a sentence's parameter to the placeholders it uses, so a caller has to supply exactly
 * those and the compiler reports a missing one.
 */
type Avec<Cles extends keyof Valeurs> = Pick<Valeurs, Cles>;

/** "45 min", "1 h", "1 h 30" */
function dureeEnHeures(m: number): string {
  // The hour form starts at exactly 60, so 59 gives "59 min" and 60 gives "1 h".
  if (m < 60) return `${m} min`;
  // The remainder is printed only when it isn't zero: 120 gives "2 h" and 90 gives "1 h 30". It
  // isn't padded, so 65 gives "1 h 5".
  return `${Math.floor(m / 60)} h${m % 60 ? ` ${m % 60}` : ''}`;
}

/**
 * Left without "as const" so that its texts have the type string; literal types would force the
 * translations to repeat the French words.
 */
const fr = {
  admin: "l'administration",
  system: "l'administration",
  someone: "l'administration",
  // The article is part of the phrase, so it can follow "par" directly, as in the author sentence
  // below.
  student: (name: string) => `l'élève ${name}`,
  parent: (name: string) => `le parent ${name}`,
  teacher: (name: string) => `le professeur ${name}`,
  // Expects a complete noun phrase as the actor, for example "le professeur X", and not a bare
  // name.
  by: (actor: string) => `Modification effectuée par ${actor}.`,
  on: (date: string) => `le ${date}`,
  modeIndividual: 'individuel',
  modeBinome: 'binôme',
  modeGroup: 'groupe',
  male: 'garçon/homme',
  female: 'fille/femme',
  years: (age: string) => `${age} ans`,
  level: (level: string) => `niveau ${level}`,
  unknownStudent: 'votre élève',
  // Starts with a space because it is appended straight after the last listed entry: "… et 3
  // autres".
  listMore: (n: number) => ` et ${n} autre${s(n)}`,
  duration: dureeEnHeures,
  titles: {
    moved: (student: string) => `Modification de votre planning — ${student}`,
    planning: (student: string) => `Planning modifié — ${student}`,
    reported: (student: string) => `Report de cours — ${student}`,
    absent: (student: string) => `Absence de ${student}`,
    newStudent: (student: string) => `Nouvel élève : ${student}`,
    renewed: (student: string) => `Session renouvelée — ${student}`,
    added: (student: string) => `Nouveaux cours — ${student}`,
    cancelled: (student: string) => `Cours retirés — ${student}`,
    restored: (student: string) => `Cours rétablis — ${student}`,
    tIn: (student: string) => `Nouvelle session attribuée — ${student}`,
    tOut: (student: string) => `Session transférée — ${student}`,
    cIn: (student: string) => `Cours attribué — ${student}`,
    cOut: (student: string) => `Cours retiré — ${student}`,
    generic: "Information de l'administration",
  },
  bodies: {
    // The suffix follows the name with no space in the template, since it opens with its own. An
    // empty suffix therefore leaves no double space.
    planning: ({ student, suffix, changes }: Avec<'student' | 'suffix' | 'changes'>) =>
      `Le planning de ${student}${suffix} a été modifié : ${changes}.`,
    // This and the next two are fragments for the "changes" placeholder, so they have neither
    // capital nor full stop. Noun and participle both take the ending.
    moved_n: (n: number) => `${n} séance${s(n)} déplacée${s(n)}`,
    added_n: (n: number) => `${n} séance${s(n)} ajoutée${s(n)}`,
    removed_n: (n: number) => `${n} séance${s(n)} retirée${s(n)}`,
    // The form "absent(e)" covers both genders, because the student's gender isn't among the
    // values passed in.
    absent: ({ student, suffix, date, duration }: Avec<'student' | 'suffix' | 'date' | 'duration'>) =>
      `${student} sera absent(e) au cours${suffix} du ${date} (durée : ${duration}).`,
    absentCounted: 'Le cours est comptabilisé : aucune connexion nécessaire.',
    // The date phrase brings its own preposition, "le …". When it is empty, the space before it
    // goes too, leaving "Absence déclarée par …".
    absentDeclared: (on: string, actor: string) => `Absence déclarée${on && ` ${on}`} par ${actor}.`,
    // The age and gender fragment follows the name directly, like a suffix, while subject and
    // level stand after the dash. The count ends up in a sentence of its own.
    newStudent: ({
      student,
      person,
      what,
      date,
      duration,
      mode,
      n,
    }: Avec<'student' | 'person' | 'what' | 'date' | 'duration' | 'mode' | 'n'>) =>
      `${student}${person} — ${what}. Premier cours : ${date} (durée : ${duration}). Type : ${mode}. ${n} séance${s(n)} programmée${s(n)}. Consultez sa fiche pour préparer le premier cours.`,
    // Both ends of the range are always printed, so first and last must be filled even when a
    // single lesson was added.
    renewed: ({ student, suffix, n, first, last }: Avec<'student' | 'suffix' | 'n' | 'first' | 'last'>) =>
      `La session de ${student}${suffix} a été renouvelée : ${n} séance${s(n)} ajoutée${s(n)} du ${first} au ${last}.`,
    // "Cours" is the same in singular and plural, so only the participle takes the ending: "1
    // cours ajouté", "2 cours ajoutés".
    added: ({ n, student, suffix, list }: Avec<'n' | 'student' | 'suffix' | 'list'>) =>
      `${n} cours ajouté${s(n)} à votre planning pour ${student}${suffix} : ${list}.`,
    // The brackets around the reason are fixed text, so the reason passed in must not be empty.
    cancelled: ({ n, student, suffix, reason, list }: Avec<'n' | 'student' | 'suffix' | 'reason' | 'list'>) =>
      `${n} cours de ${student}${suffix} retiré${s(n)} de votre planning (${reason}) : ${list}.`,
    restored: ({ n, student, suffix, list }: Avec<'n' | 'student' | 'suffix' | 'list'>) =>
      `${n} cours de ${student}${suffix} rétabli${s(n)} dans votre planning : ${list}.`,
    // An empty teacher drops the whole bracket, because the sentence still reads well without the
    // previous teacher.
    tIn: ({ student, person, what, teacher, n }: Avec<'student' | 'person' | 'what' | 'teacher' | 'n'>) =>
      `${student}${person} — ${what} vous est confié(e)${teacher ? ` (précédemment avec ${teacher})` : ''}. ${n} cours à venir dans votre planning.`,
    // Here an unknown teacher needs a replacement, "à un autre professeur", since the sentence has
    // to name a recipient. The verb changes with the count too: 1 gives "est retiré", 3 gives
    // "sont retirés".
    tOut: ({ student, suffix, teacher, n }: Avec<'student' | 'suffix' | 'teacher' | 'n'>) =>
      `La session de ${student}${suffix} est transférée${teacher ? ` à ${teacher}` : ' à un autre professeur'}. ${n} cours à venir ${n > 1 ? 'sont retirés' : 'est retiré'} de votre planning.`,
    // The previous teacher is optional here and disappears together with the brackets when the
    // value is "".
    cIn: ({ student, suffix, date, teacher }: Avec<'student' | 'suffix' | 'date' | 'teacher'>) =>
      `Le cours de ${student}${suffix} du ${date} vous est attribué${teacher ? ` (précédemment ${teacher})` : ''}.`,
    // Like the session transfer, it falls back to "à un autre professeur" so that "est attribué"
    // isn't left without an object.
    cOut: ({ student, suffix, date, teacher }: Avec<'student' | 'suffix' | 'date' | 'teacher'>) =>
      `Le cours de ${student}${suffix} du ${date} est attribué${teacher ? ` à ${teacher}` : ' à un autre professeur'} et retiré de votre planning.`,
    reason: (reason: string) => `Motif : ${reason}.`,
  },
  reasons: {
    absence_teacher: 'absence du professeur',
    absence_student: "absence de l'élève",
    platform_issue: 'problème technique',
    bureau_error: 'erreur du bureau',
    exceptional: 'modification exceptionnelle par le bureau',
    pause: "pause de l'élève",
    suspension: 'suspension de la session',
    stopped: 'arrêt de la session',
    session_cancelled: 'annulation de la session',
    cancelled: "annulation par l'administration",
    deleted: "suppression par l'administration",
  },
  labels: {
    student: 'Élève',
    subject: 'Matière',
    level: 'Niveau',
    oldTime: 'Horaire avant le changement',
    newTime: 'Horaire après le changement',
    duration: 'Durée',
    applied: "Date d'application",
    author: 'Auteur',
    reason: 'Motif',
    declared: 'Déclarée le',
    comment: 'Commentaire',
    type: 'Type',
    first: 'Premier cours',
    age: 'Âge',
    slots: 'Créneau hebdomadaire',
    courses: 'Cours concernés',
    oldTeacher: 'Ancien professeur',
    newTeacher: 'Nouveau professeur',
    count: 'Nombre de séances',
    quranMemorized: "Mémorisation (sourates/joz')",
    quranRevision: 'Révision',
    quranTalqin: "Mode d'apprentissage (talqîn)",
    quranReading: 'Lecture',
    quranRiwaya: 'Riwaya',
    quranTajwid: 'Tajwid déjà étudié',
    quranFreq: "Fréquence d'étude",
    quranGoals: "Objectifs de l'élève",
    quranOther: "Autres informations d'inscription",
  },
};
/**
 * The contract for the other languages. A key added to the French object must be added to each
 * translation before the program compiles again, and parameter types flow from here, which is why
 * the translations don't annotate theirs.
 */
type TextesNotice = typeof fr;

/**
 * Word order and agreement differ from French, so each template places the shared placeholders for
 * itself; only the keys and parameters have to match.
 */
const en: TextesNotice = {
  admin: 'the administration',
  system: 'the administration',
  someone: 'the administration',
  // No article here, unlike French, so that "by student X" reads correctly after the author
  // sentence's "by".
  student: (name) => `student ${name}`,
  parent: (name) => `parent ${name}`,
  teacher: (name) => `teacher ${name}`,
  by: (actor) => `Change made by ${actor}.`,
  on: (date) => `on ${date}`,
  modeIndividual: 'individual',
  modeBinome: 'pair',
  modeGroup: 'group',
  male: 'male',
  female: 'female',
  years: (age) => `${age} years old`,
  level: (level) => `level ${level}`,
  unknownStudent: 'your student',
  // "More" doesn't vary with the number, so no ending is needed; the leading space is still
  // required.
  listMore: (n) => ` and ${n} more`,
  duration: dureeEnHeures,
  titles: {
    moved: (student) => `Schedule change — ${student}`,
    planning: (student) => `Schedule updated — ${student}`,
    reported: (student) => `Course postponed — ${student}`,
    absent: (student) => `${student} will be absent`,
    newStudent: (student) => `New student: ${student}`,
    renewed: (student) => `Session renewed — ${student}`,
    added: (student) => `New courses — ${student}`,
    cancelled: (student) => `Courses removed — ${student}`,
    restored: (student) => `Courses restored — ${student}`,
    tIn: (student) => `New session assigned — ${student}`,
    tOut: (student) => `Session transferred — ${student}`,
    cIn: (student) => `Course assigned — ${student}`,
    cOut: (student) => `Course removed — ${student}`,
    generic: 'Information from the administration',
  },
  bodies: {
    // The suffix comes after "schedule" and not after the name, because the possessive must touch
    // the name: "X's schedule (subject, level) was changed".
    planning: ({ student, suffix, changes }) => `${student}'s schedule${suffix} was changed: ${changes}.`,
    moved_n: (n) => `${n} session${s(n)} moved`,
    added_n: (n) => `${n} session${s(n)} added`,
    removed_n: (n) => `${n} session${s(n)} removed`,
    // The date follows a fixed "on", so it must come without a preposition, unlike the phrase
    // given to the declaration sentence below.
    absent: ({ student, suffix, date, duration }) =>
      `${student} will be absent from the course${suffix} on ${date} (duration: ${duration}).`,
    absentCounted: 'The course is counted: no need to connect.',
    // The first argument already contains "on", as built by the function of that name above; an
    // empty one leaves "Absence declared by …".
    absentDeclared: (on, actor) => `Absence declared${on && ` ${on}`} by ${actor}.`,
    newStudent: ({ student, person, what, date, duration, mode, n }) =>
      `${student}${person} — ${what}. First course: ${date} (duration: ${duration}). Type: ${mode}. ${n} session${s(n)} scheduled. Open the student file to prepare the first course.`,
    renewed: ({ student, suffix, n, first, last }) =>
      `${student}'s session${suffix} was renewed: ${n} session${s(n)} added from ${first} to ${last}.`,
    // The reverse of the French agreement: the noun takes the ending and the participle stays as
    // it is, "2 courses added".
    added: ({ n, student, suffix, list }) =>
      `${n} course${s(n)} added to your schedule for ${student}${suffix}: ${list}.`,
    cancelled: ({ n, student, suffix, reason, list }) =>
      `${n} course${s(n)} of ${student}${suffix} removed from your schedule (${reason}): ${list}.`,
    restored: ({ n, student, suffix, list }) =>
      `${n} course${s(n)} of ${student}${suffix} restored in your schedule: ${list}.`,
    tIn: ({ student, person, what, teacher, n }) =>
      `${student}${person} — ${what} is now assigned to you${teacher ? ` (previously with ${teacher})` : ''}. ${n} upcoming course${s(n)} in your schedule.`,
    // One choice supplies both the noun ending and the verb, so they can't disagree: 1 gives
    // "course is removed", 3 gives "courses are removed".
    tOut: ({ student, suffix, teacher, n }) =>
      `${student}'s session${suffix} is transferred${teacher ? ` to ${teacher}` : ' to another teacher'}. ${n} upcoming course${n > 1 ? 's are' : ' is'} removed from your schedule.`,
    cIn: ({ student, suffix, date, teacher }) =>
      `${student}'s course${suffix} on ${date} is assigned to you${teacher ? ` (previously ${teacher})` : ''}.`,
    // The fallback and the named teacher each begin with a space and "to", so either can follow
    // "assigned" directly.
    cOut: ({ student, suffix, date, teacher }) =>
      `${student}'s course${suffix} on ${date} is assigned${teacher ? ` to ${teacher}` : ' to another teacher'} and removed from your schedule.`,
    reason: (reason) => `Reason: ${reason}.`,
  },
  reasons: {
    absence_teacher: 'teacher absence',
    absence_student: 'student absence',
    platform_issue: 'technical issue',
    bureau_error: 'office error',
    exceptional: 'exceptional change by the office',
    pause: "student's pause",
    suspension: 'session suspended',
    stopped: 'session stopped',
    session_cancelled: 'session cancelled',
    cancelled: 'cancelled by the administration',
    deleted: 'removed by the administration',
  },
  labels: {
    student: 'Student',
    subject: 'Subject',
    level: 'Level',
    oldTime: 'Time before the change',
    newTime: 'Time after the change',
    duration: 'Duration',
    applied: 'Applied on',
    author: 'Author',
    reason: 'Reason',
    declared: 'Declared on',
    comment: 'Comment',
    type: 'Type',
    first: 'First course',
    age: 'Age',
    slots: 'Weekly slot',
    courses: 'Courses',
    oldTeacher: 'Previous teacher',
    newTeacher: 'New teacher',
    count: 'Sessions',
    quranMemorized: "Memorised (surahs/juz')",
    quranRevision: 'Revision',
    quranTalqin: 'Learning method (talqin)',
    quranReading: 'Reading',
    quranRiwaya: 'Riwaya',
    quranTajwid: 'Tajwid already studied',
    quranFreq: 'Study frequency',
    quranGoals: "Student's goals",
    quranOther: 'Other registration details',
  },
};

/**
 * Has its own duration function and mostly leaves counted nouns unchanged, so the shared plural
 * helper isn't used here.
 */
const ar: TextesNotice = {
  admin: 'الإدارة',
  system: 'الإدارة',
  someone: 'الإدارة',
  student: (name) => `الطالب ${name}`,
  parent: (name) => `ولي الأمر ${name}`,
  teacher: (name) => `الأستاذ ${name}`,
  by: (actor) => `تم التعديل من طرف ${actor}.`,
  on: (date) => `بتاريخ ${date}`,
  modeIndividual: 'فردي',
  modeBinome: 'ثنائي',
  modeGroup: 'جماعي',
  male: 'ذكر',
  female: 'أنثى',
  years: (age) => `${age} سنة`,
  level: (level) => `المستوى ${level}`,
  unknownStudent: 'طالبك',
  // The conjunction is a prefix in Arabic and is written against the number, so there must be no
  // space between them.
  listMore: (n) => ` و${n} أخرى`,
  // Replaces the shared French and English helper, because Arabic has separate words for one hour,
  // two hours and several hours.
  duration: (m) => {
    const heures = Math.floor(m / 60);
    // Returning here for less than an hour also guarantees that the array index further down is
    // never negative.
    if (m < 60) return `${m} دقيقة`;
    // Mixed durations use the abbreviated units, which avoids agreement with the number: 90 gives
    // 1 and 30, each followed by its short unit.
    if (m % 60) return `${heures} س ${m % 60} د`;
    // Whole hours only. 60 picks index 0, the singular; 120 picks index 1, the dual; 180 finds
    // nothing at index 2 and falls back to "3" with the plural.
    return ['ساعة', 'ساعتان'][heures - 1] ?? `${heures} ساعات`;
  },
  titles: {
    moved: (student) => `تعديل في جدولك — ${student}`,
    planning: (student) => `تغيير في الجدول — ${student}`,
    reported: (student) => `تأجيل درس — ${student}`,
    absent: (student) => `غياب ${student}`,
    newStudent: (student) => `طالب جديد: ${student}`,
    renewed: (student) => `تجديد الجلسة — ${student}`,
    added: (student) => `دروس جديدة — ${student}`,
    cancelled: (student) => `إلغاء دروس — ${student}`,
    restored: (student) => `استئناف الدروس — ${student}`,
    tIn: (student) => `جلسة جديدة مسندة إليك — ${student}`,
    tOut: (student) => `نقل الجلسة إلى أستاذ آخر — ${student}`,
    cIn: (student) => `درس مسند إليك — ${student}`,
    cOut: (student) => `درس نُقل إلى أستاذ آخر — ${student}`,
    generic: 'إشعار من الإدارة',
  },
  bodies: {
    planning: ({ student, suffix, changes }) => `تم تعديل جدول ${student}${suffix}: ${changes}.`,
    // The counted noun keeps a single form whatever the number, here and in the next two
    // fragments.
    moved_n: (n) => `نُقلت ${n} حصة`,
    added_n: (n) => `أُضيفت ${n} حصة`,
    removed_n: (n) => `حُذفت ${n} حصة`,
    absent: ({ student, suffix, date, duration }) =>
      `${student} سيغيب عن الدرس${suffix} بتاريخ ${date} (المدة: ${duration}).`,
    absentCounted: 'الدرس محتسب: لا حاجة للاتصال.',
    // The date phrase brings its own preposition here as well, and its space disappears with it
    // when it is empty.
    absentDeclared: (on, actor) => `تم التصريح بالغياب${on && ` ${on}`} من طرف ${actor}.`,
    newStudent: ({ student, person, what, date, duration, mode, n }) =>
      `${student}${person} — ${what}. الدرس الأول: ${date} (المدة: ${duration}). النوع: ${mode}. ${n} حصة مبرمجة. راجع ملف الطالب لتحضير الدرس الأول.`,
    renewed: ({ student, suffix, n, first, last }) =>
      `تم تجديد جلسة ${student}${suffix}: أُضيفت ${n} حصة من ${first} إلى ${last}.`,
    added: ({ n, student, suffix, list }) => `أُضيف ${n} درس إلى جدولك للطالب ${student}${suffix}: ${list}.`,
    cancelled: ({ n, student, suffix, reason, list }) =>
      `أُلغي ${n} درس للطالب ${student}${suffix} من جدولك (${reason}): ${list}.`,
    restored: ({ n, student, suffix, list }) => `أُعيد ${n} درس للطالب ${student}${suffix} إلى جدولك: ${list}.`,
    tIn: ({ student, person, what, teacher, n }) =>
      `${student}${person} — ${what} أصبح من طلابك${teacher ? ` (كان مع ${teacher})` : ''}. ${n} درس قادم في جدولك.`,
    // Unlike French and English, the closing sentence doesn't branch on the count, because the
    // verb comes before the number and keeps one form.
    tOut: ({ student, suffix, teacher, n }) =>
      `جلسة ${student}${suffix} نُقلت${teacher ? ` إلى ${teacher}` : ' إلى أستاذ آخر'}. حُذف ${n} درس قادم من جدولك.`,
    cIn: ({ student, suffix, date, teacher }) =>
      `درس ${student}${suffix} بتاريخ ${date} أُسند إليك${teacher ? ` (كان مع ${teacher})` : ''}.`,
    // The conjunction before the last verb is attached to it, so the teacher phrase must end
    // without a trailing space of its own.
    cOut: ({ student, suffix, date, teacher }) =>
      `درس ${student}${suffix} بتاريخ ${date} أُسند${teacher ? ` إلى ${teacher}` : ' إلى أستاذ آخر'} وحُذف من جدولك.`,
    reason: (reason) => `السبب: ${reason}.`,
  },
  reasons: {
    absence_teacher: 'غياب الأستاذ',
    absence_student: 'غياب الطالب',
    platform_issue: 'مشكلة تقنية',
    bureau_error: 'خطأ من المكتب',
    exceptional: 'تعديل استثنائي من طرف الإدارة',
    pause: 'توقف مؤقت للطالب',
    suspension: 'تعليق الجلسة',
    stopped: 'إيقاف الجلسة',
    session_cancelled: 'إلغاء الجلسة',
    cancelled: 'إلغاء من الإدارة',
    deleted: 'حذف من الإدارة',
  },
  labels: {
    student: 'الطالب',
    subject: 'المادة',
    level: 'المستوى',
    oldTime: 'الموعد قبل التغيير',
    newTime: 'الموعد بعد التغيير',
    duration: 'المدة',
    applied: 'تاريخ التطبيق',
    author: 'من طرف',
    reason: 'السبب',
    declared: 'تاريخ التصريح',
    comment: 'ملاحظة',
    type: 'النوع',
    first: 'الدرس الأول',
    age: 'العمر',
    slots: 'الموعد الأسبوعي',
    courses: 'الدروس المعنية',
    oldTeacher: 'الأستاذ السابق',
    newTeacher: 'الأستاذ الجديد',
    count: 'عدد الحصص',
    quranMemorized: 'الحفظ (السور/الأجزاء)',
    quranRevision: 'المراجعة',
    quranTalqin: 'التلقين',
    quranReading: 'القراءة',
    quranRiwaya: 'الرواية',
    quranTajwid: 'التجويد',
    quranFreq: 'وتيرة الدراسة',
    quranGoals: 'أهداف الطالب',
    quranOther: 'معلومات أخرى من الاستمارة',
  },
};

/**
 * The record type demands an entry for each language code, so widening the language type fails to
 * compile until its texts exist here.
 */
export const TEXTES_NOTICE_PLANNING: Record<LangueNotice, TextesNotice> = { fr, en, ar };

/**
 * Serves as the shape of the hours table, in the same way as the French object above. The composer
 * reads its duration labels under the row keys durBefore and durAfter, so these names must stay in
 * step with the rows.
 */
const horaireFr = {
  titleSlots: (student: string) => `Créneau de la semaine modifié — ${student}`,
  titleRhythm: (student: string) => `Rythme de la session modifié — ${student}`,
  before: 'Horaire avant le changement',
  after: 'Horaire après le changement',
  durBefore: 'Durée avant le changement',
  durAfter: 'Durée après le changement',
  from: (day: string) => `À partir du ${day}`,
  later: 'À fixer ultérieurement',
  courseOf: (date: string) => `Séance du ${date}`,
  // Stays in minutes at any length: 90 gives "90 min", where the duration function of the main
  // table gives "1 h 30".
  minutes: (minutes: number) => `${minutes} min`,
  // Takes raw numbers, first the lessons per week and then the minutes of each; swapping them
  // would still compile.
  perWeek: (n: number, minutes: number) => `${n} séance${s(n)} par semaine, ${minutes} min`,
};

/**
 * The parameters of the translated functions get their types from the French object, so changing a
 * signature there affects all three languages.
 */
export const TEXTES_NOTICE_HORAIRE: Record<LangueNotice, typeof horaireFr> = {
  fr: horaireFr,
  en: {
    titleSlots: (student) => `Weekly slot changed — ${student}`,
    titleRhythm: (student) => `Session pace changed — ${student}`,
    before: 'Time before the change',
    after: 'Time after the change',
    durBefore: 'Duration before the change',
    durAfter: 'Duration after the change',
    from: (day) => `From ${day}`,
    later: 'To be announced',
    courseOf: (date) => `Lesson on ${date}`,
    minutes: (minutes) => `${minutes} min`,
    // Uses the same plural helper as French, but only on the noun, since English has no agreement
    // to add elsewhere.
    perWeek: (n, minutes) => `${n} lesson${s(n)} per week, ${minutes} min`,
  },
  ar: {
    titleSlots: (student) => `تغيير في الموعد الأسبوعي — ${student}`,
    titleRhythm: (student) => `تغيير في وتيرة الجلسة — ${student}`,
    before: 'الموعد قبل التغيير',
    after: 'الموعد بعد التغيير',
    durBefore: 'المدة قبل التغيير',
    durAfter: 'المدة بعد التغيير',
    from: (day) => `ابتداءً من ${day}`,
    later: 'يُحدَّد لاحقًا',
    courseOf: (date) => `حصة ${date}`,
    minutes: (minutes) => `${minutes} دقيقة`,
    // Arabic counts take the plural noun from 2 to 10 here and the singular otherwise: 3 uses the
    // plural, 1 and 11 the singular. The word for minutes doesn't vary.
    perWeek: (n, minutes) => `${n} ${n >= 2 && n <= 10 ? 'حصص' : 'حصة'} في الأسبوع، ${minutes} دقيقة`,
  },
};

/** Sunday first. */
export const JOURS_NOTICE: Record<LangueNotice, readonly string[]> = {
  fr: ['dimanche', 'lundi', 'mardi', 'mercredi', 'jeudi', 'vendredi', 'samedi'],
  en: ['Sunday', 'Monday', 'Tuesday', 'Wednesday', 'Thursday', 'Friday', 'Saturday'],
  ar: ['الأحد', 'الاثنين', 'الثلاثاء', 'الأربعاء', 'الخميس', 'الجمعة', 'السبت'],
};
