/*
 * Holds the wording of the slot-change form in five languages. The French object sets the shape:
 * its type is what the other four must satisfy, so a text added there has to be translated before
 * the program compiles. Entries that depend on numbers, lengths or a name are functions, which
 * lets each language place and inflect them by its own grammar. Lengths and times arrive as
 * finished strings; counts arrive as numbers, because the word beside them may change. The form
 * reads one language's set from the table at the end.
 */
import { compterAr, compterRu, s } from '../../l10n/counts';
import { isoler } from '../../l10n/direction';
import type { Langue } from '../../l10n/langue';
import type { Comptes, Manque } from './slot-change-draft';

/**
 * Left without a type annotation, so that `Textes` can be read from it. The keys under `titles`
 * are kinds of request; the service compares a request's kind with `frequency_change` too.
 */
const fr = {
  titles: {
    slot_change: 'Demande de changement de créneau horaire',
    frequency_change: 'Demande de modification du nombre de cours par semaine',
  },
  // French "cours" is the same in singular and plural, so no ending is needed for any n.
  currentNumber: (n: number) => `Nombre de cours actuel : ${n} cours par semaine`,
  wantedNumber: 'Nombre de cours souhaité',
  currentMark: 'actuel',
  // The caller works out `toAdd`; nothing here checks it against the other two. From 2 to 3 with 1
  // to add reads "tu choisis 1 créneau en plus".
  more: (now: number, target: number, toAdd: number) =>
    `De ${now} à ${target} cours par semaine : tes créneaux actuels sont conservés, tu choisis ${toAdd} créneau${s(toAdd, 'x')} en plus (et tu peux aussi en modifier un si tu le souhaites).`,
  // The article takes the ordinary plural ending and the noun takes an x: "le créneau" for one,
  // "les créneaux" for two.
  fewer: (now: number, target: number, toRemove: number) =>
    `De ${now} à ${target} cours par semaine : indique le${s(toRemove)} créneau${s(toRemove, 'x')} à retirer, les autres sont conservés.`,
  sameNumber: 'Même nombre de cours : tu peux modifier un ou plusieurs créneaux ci-dessous.',
  currentSlots: 'Tes créneaux actuels',
  remaining: (n: number) => `Cours restants : ${n}`,
  // Starts in lower case, as does `reSplit`, because it continues a sentence. This one is for an
  // unchanged length, the other for a new one.
  movedAsTheyAre: (length: string) =>
    `ils seront tous déplacés sur les nouveaux créneaux, sans en perdre aucun, et avec la même durée (${length}).`,
  // Promises that no minute changes, which is true only if n times the length equals the time
  // passed in: 3 hours make 6 sessions of 30 minutes. The text does no arithmetic of its own.
  reSplit: (time: string, n: number, length: string) =>
    `ton temps restant (${time}) sera redécoupé en ${n} séance${s(n)} de ${length} — pas une minute de plus ni de moins.`,
  actions: { keep: 'Conserver', change: 'Modifier ce créneau', drop: 'Retirer' },
  length: "Durée d'une séance",
  currentLengthMark: 'actuelle',
  // Gives the same figures as `reSplit`, but as sentences that stand alone, and under the same
  // condition.
  lengthNote: (time: string, n: number, length: string) =>
    `Ton temps restant (${time}) deviendra ${n} séance${s(n)} de ${length}. Rien n'est perdu, rien n'est ajouté.`,
  nothingToPick: 'Aucun nouveau créneau à choisir',
  // Adjective and noun both take the x: "Choisis 2 nouveaux créneaux". With nothing to choose
  // there is `nothingToPick`, so this heading needs no wording for zero.
  pickHeading: (n: number, length: string) => `Choisis ${n} nouveau${s(n, 'x')} créneau${s(n, 'x')} de ${length}`,
  // The space belongs to the optional part: an empty name leaves "professeur" followed directly by
  // the dash's own space. The name goes through `isoler` with the language of the sentence, since
  // it may be written in the other direction.
  teacherPlanning: (name: string) =>
    `Planning de ton professeur${name && ` ${isoler(name, 'fr')}`} — seuls les créneaux verts sont libres.`,
  requestedSchedule: 'Mon planning demandé',
  tags: { new: 'nouveau', kept: 'conservé', removed: 'retiré' },
  reason: 'Motif (facultatif)',
  reasonExample: 'Ex. : mes horaires de travail ont changé',
  notice24h:
    "La demande est acceptée dès l'envoi, mais le changement ne prend effet qu'après un délai de 24 heures : les cours des prochaines 24 h restent à l'ancien horaire, les suivants sont replacés sur tes nouveaux créneaux.",
  cancel: 'Annuler',
  send: 'Envoyer la demande',
  error: 'Erreur',
  missing: {
    // One sentence for each reason why the request can't be sent yet. `satisfies` makes a
    // forgotten reason a type error but keeps the exact functions, so the ones without a parameter
    // are typed that way for the translations as well. A translation that needs a count here must
    // first get the parameter in French.
    nothingChanges: () => 'Choisis un autre nombre de cours, ou coche un créneau à modifier.',
    tickSlot: () => 'Coche le ou les créneaux que tu veux modifier.',
    // Going from 3 lessons to 2 gives "Indique 1 créneau à retirer (tu passes de 3 à 2 cours)."
    markRemovals: ({ toRemove, perWeekNow, target }) =>
      `Indique ${toRemove} créneau${s(toRemove, 'x')} à retirer (tu passes de ${perWeekNow} à ${target} cours).`,
    sameSlot: () => "Tu as choisi le même créneau que l'actuel : choisis un autre horaire.",
    // The count in the sentence is the whole number wanted, not what is left; progress is in the
    // brackets. With 1 of 2 chosen it still says 2, followed by (1/2).
    pickSlots: ({ toPick, picked }) =>
      `Choisis ${toPick} nouveau${s(toPick, 'x')} créneau${s(toPick, 'x')} dans le planning (${picked}/${toPick}).`,
    overlap: () => 'Deux de tes créneaux se chevauchent : choisis une autre heure ou une autre durée.',
  } satisfies Record<Manque, (comptes: Comptes & { picked: number }) => string>,
};
/**
 * Plain strings are typed as `string` here, not as the French words, so a translation may say
 * anything but can't leave out a key or change a function's parameters.
 */
type Textes = typeof fr;

const en: Textes = {
  titles: {
    slot_change: 'Request to change a time slot',
    frequency_change: 'Request to change the number of lessons per week',
  },
  // Unlike the French "cours", the English noun changes, so it takes an ending from n.
  currentNumber: (n) => `Current number of lessons: ${n} lesson${s(n)} per week`,
  wantedNumber: 'Number of lessons wanted',
  currentMark: 'current',
  // "lessons" is fixed in the plural, which fits as long as the target is 2 or more. `fewer` can
  // go down to 1 and therefore gives the noun an ending.
  more: (now, target, toAdd) =>
    `From ${now} to ${target} lessons per week: your current slots are kept, you choose ${toAdd} more slot${s(toAdd)} (and you can also change one if you wish).`,
  // Two counts decide the endings: the target for "lesson", the number to remove for "slot". From
  // 3 to 1 reads "1 lesson per week: mark the slots".
  fewer: (now, target, toRemove) =>
    `From ${now} to ${target} lesson${s(target)} per week: mark the slot${s(toRemove)} to remove, the others are kept.`,
  sameNumber: 'Same number of lessons: you can change one or more slots below.',
  currentSlots: 'Your current slots',
  remaining: (n) => `Lessons left: ${n}`,
  movedAsTheyAre: (length) =>
    `they will all move to the new slots, none will be lost, and they keep the same length (${length}).`,
  reSplit: (time, n, length) =>
    `your remaining time (${time}) will be split into ${n} lesson${s(n)} of ${length} — not a minute more or less.`,
  actions: { keep: 'Keep', change: 'Change this slot', drop: 'Remove' },
  length: 'Length of a lesson',
  currentLengthMark: 'current',
  lengthNote: (time, n, length) =>
    `Your remaining time (${time}) will become ${n} lesson${s(n)} of ${length}. Nothing is lost, nothing is added.`,
  nothingToPick: 'No new slot to choose',
  pickHeading: (n, length) => `Choose ${n} new slot${s(n)} of ${length}`,
  // English puts the name in brackets; they are inside the optional part, so an empty name leaves
  // no empty pair.
  teacherPlanning: (name) =>
    `Your teacher's schedule${name && ` (${isoler(name, 'en')})`} — only the green slots are free.`,
  requestedSchedule: 'My requested schedule',
  tags: { new: 'new', kept: 'kept', removed: 'removed' },
  reason: 'Reason (optional)',
  reasonExample: 'E.g. my working hours have changed',
  notice24h:
    'The request is accepted as soon as it is sent, but the change only takes effect after 24 hours: the lessons of the next 24 hours stay at the old time, the later ones move to your new slots.',
  cancel: 'Cancel',
  send: 'Send the request',
  error: 'Error',
  missing: {
    nothingChanges: () => 'Choose another number of lessons, or mark a slot to change.',
    tickSlot: () => 'Mark the slot or slots that you want to change.',
    // Here too the two nouns follow different numbers: from 3 to 1 it is "2 slots" but "1 lesson".
    markRemovals: ({ toRemove, perWeekNow, target }) =>
      `Mark ${toRemove} slot${s(toRemove)} to remove (you go from ${perWeekNow} to ${target} lesson${s(target)}).`,
    sameSlot: () => 'You have chosen the same slot as the current one: choose another time.',
    pickSlots: ({ toPick, picked }) => `Choose ${toPick} new slot${s(toPick)} in the schedule (${picked}/${toPick}).`,
    overlap: () => 'Two of your slots overlap: choose another time or another length.',
  },
};

/**
 * The forms are for one, for two, for 3 to 10 and for 11 upwards, as Arabic grammar wants. The
 * dual is in the form used after a preposition or as an object, so the result fits there and not
 * as the subject of a sentence.
 */
const coursAr = (n: number) => compterAr(n, 'حصة واحدة', 'حصتين', 'حصص', 'حصة');
/**
 * The same four forms for "new slot", adjective included. They are worded as the object of
 * "choose", which is how the heading and the `pickSlots` message use them.
 */
const nouveauxAr = (n: number) => compterAr(n, 'موعدًا جديدًا واحدًا', 'موعدين جديدين', 'مواعيد جديدة', 'موعدًا جديدًا');

const ar: Textes = {
  titles: { slot_change: 'طلب تغيير موعد الحصة', frequency_change: 'طلب تغيير عدد الحصص في الأسبوع' },
  // The noun stands in the label and the number after the colon, so nothing has to agree with n.
  currentNumber: (n) => `عدد الحصص الحالي: ${n} في الأسبوع`,
  wantedNumber: 'عدد الحصص المطلوب',
  currentMark: 'الحالي',
  // The first number stays a bare digit and the noun follows the target. The additional slots have
  // forms of their own, because "additional" has to agree as well.
  more: (now, target, toAdd) =>
    `من ${now} إلى ${coursAr(target)} في الأسبوع: تبقى مواعيدك الحالية كما هي، وتختار ${compterAr(toAdd, 'موعدًا إضافيًا واحدًا', 'موعدين إضافيين', 'مواعيد إضافية', 'موعدًا إضافيًا')} (ويمكنك أيضًا تغيير أحدها إن أردت).`,
  // No number is written for the slots to remove, so one test is enough: singular for 1, plural
  // for the rest, 2 included.
  fewer: (now, target, toRemove) =>
    `من ${now} إلى ${coursAr(target)} في الأسبوع: حدد ${toRemove === 1 ? 'الموعد المراد إزالته' : 'المواعيد المراد إزالتها'}، وتبقى المواعيد الأخرى كما هي.`,
  sameNumber: 'نفس عدد الحصص: يمكنك تغيير موعد أو أكثر أدناه.',
  currentSlots: 'مواعيدك الحالية',
  remaining: (n) => `الحصص المتبقية: ${n}`,
  movedAsTheyAre: (length) => `ستُنقل كلها إلى المواعيد الجديدة دون فقدان أي حصة، وبالمدة نفسها (${length}).`,
  // The preposition before the count is what `coursAr` is worded for; the same holds in `more` and
  // `fewer`.
  reSplit: (time, n, length) =>
    `سيُقسَّم وقتك المتبقي (${time}) إلى ${coursAr(n)} بمدة ${length} — دون زيادة دقيقة أو نقصانها.`,
  actions: { keep: 'الاحتفاظ به', change: 'تغيير هذا الموعد', drop: 'إزالة' },
  length: 'مدة الحصة',
  currentLengthMark: 'الحالية',
  lengthNote: (time, n, length) => `سيصبح وقتك المتبقي (${time}) ${coursAr(n)} بمدة ${length}. لا يضيع شيء ولا يُضاف شيء.`,
  nothingToPick: 'لا يوجد موعد جديد لاختياره',
  pickHeading: (n, length) => `اختر ${nouveauxAr(n)} بمدة ${length}`,
  // As in French, the name follows the noun without brackets, and disappears with its space when
  // it is empty.
  teacherPlanning: (name) => `جدول أستاذك${name && ` ${isoler(name, 'ar')}`} — المواعيد الخضراء فقط هي المتاحة.`,
  requestedSchedule: 'جدولي المطلوب',
  tags: { new: 'جديد', kept: 'محفوظ', removed: 'مُزال' },
  reason: 'السبب (اختياري)',
  reasonExample: 'مثال: تغيّرت ساعات عملي',
  notice24h:
    'يُقبل الطلب فور إرساله، لكن التغيير لا يسري إلا بعد 24 ساعة: تبقى حصص الـ24 ساعة القادمة في موعدها القديم، وتُنقل الحصص التالية إلى مواعيدك الجديدة.',
  cancel: 'إلغاء',
  send: 'إرسال الطلب',
  error: 'خطأ',
  missing: {
    nothingChanges: () => 'اختر عددًا آخر من الحصص، أو حدد موعدًا لتغييره.',
    tickSlot: () => 'حدد الموعد أو المواعيد التي تريد تغييرها.',
    // The slots are the object of the verb and get their own forms without "new"; the target
    // follows a preposition and can use `coursAr`.
    markRemovals: ({ toRemove, perWeekNow, target }) =>
      `حدد ${compterAr(toRemove, 'موعدًا واحدًا', 'موعدين', 'مواعيد', 'موعدًا')} للإزالة (تنتقل من ${perWeekNow} إلى ${coursAr(target)}).`,
    sameSlot: () => 'اخترت نفس الموعد الحالي: اختر وقتًا آخر.',
    pickSlots: ({ toPick, picked }) => `اختر ${nouveauxAr(toPick)} في الجدول (${picked}/${toPick}).`,
    overlap: () => 'يتداخل اثنان من مواعيدك: اختر وقتًا آخر أو مدة أخرى.',
  },
};

/**
 * The forms are for 1, for 2 to 4 and for 5 upwards; Russian goes by the last digits, so 21 takes
 * the first form again and 11 the third. The sentences write no digit beside the result, so the
 * number has to be part of it.
 */
const coursRu = (n: number) => compterRu(n, 'урок', 'урока', 'уроков');
/**
 * The adjective has to change with the noun, and not in the same way: 2 and 5 share "новых" but
 * differ in "слота" and "слотов".
 */
const nouveauxRu = (n: number) => compterRu(n, 'новый слот', 'новых слота', 'новых слотов');
/**
 * Shared opening of `more` and `fewer`. The preposition "до" asks for the genitive, where 2 to 4
 * take "уроков" too, so `coursRu` would give the wrong form: it is "до 3 уроков", but "3 урока"
 * alone. The single test suits weekly numbers up to 20.
 */
const jusquaRu = (now: number, target: number) => `С ${now} до ${target} ${target === 1 ? 'урока' : 'уроков'} в неделю`;

const ru: Textes = {
  titles: {
    slot_change: 'Запрос на изменение времени уроков',
    frequency_change: 'Запрос на изменение количества уроков в неделю',
  },
  currentNumber: (n) => `Сейчас: ${coursRu(n)} в неделю`,
  wantedNumber: 'Желаемое количество уроков',
  currentMark: 'сейчас',
  more: (now, target, toAdd) =>
    `${jusquaRu(now, target)}: текущие слоты сохраняются, вы выбираете ещё ${compterRu(toAdd, 'слот', 'слота', 'слотов')} (и при желании можете изменить один из текущих).`,
  // Like the Arabic text, it names no number of slots and needs just singular or plural.
  fewer: (now, target, toRemove) =>
    `${jusquaRu(now, target)}: укажите ${toRemove === 1 ? 'слот' : 'слоты'} для удаления, остальные сохраняются.`,
  sameNumber: 'То же количество уроков: ниже можно изменить один или несколько слотов.',
  currentSlots: 'Ваши текущие слоты',
  // A label with the number after it avoids agreement with n.
  remaining: (n) => `Осталось уроков: ${n}`,
  movedAsTheyAre: (length) =>
    `все они будут перенесены на новые слоты, ни один не пропадёт, длительность останется прежней (${length}).`,
  // After "на" the count is in the accusative, which for this noun looks like the nominative, so
  // `coursRu` fits unchanged. The same is true after "в" in `lengthNote`.
  reSplit: (time, n, length) =>
    `оставшееся время (${time}) будет разделено на ${coursRu(n)} по ${length} — ни минутой больше, ни минутой меньше.`,
  actions: { keep: 'Оставить', change: 'Изменить', drop: 'Удалить' },
  length: 'Длительность урока',
  currentLengthMark: 'текущая',
  lengthNote: (time, n, length) =>
    `Оставшееся время (${time}) превратится в ${coursRu(n)} по ${length}. Ничего не теряется и не добавляется.`,
  nothingToPick: 'Новых слотов выбирать не нужно',
  pickHeading: (n, length) => `Выберите ${nouveauxRu(n)} по ${length}`,
  // The brackets around the name vanish with it, as in English.
  teacherPlanning: (name) =>
    `Расписание вашего преподавателя${name && ` (${isoler(name, 'ru')})`} — свободны только зелёные слоты.`,
  requestedSchedule: 'Моё желаемое расписание',
  tags: { new: 'новый', kept: 'сохранён', removed: 'удалён' },
  reason: 'Причина (необязательно)',
  reasonExample: 'Например: изменился мой рабочий график',
  notice24h:
    'Запрос принимается сразу после отправки, но изменение вступает в силу только через 24 часа: уроки ближайших 24 часов остаются в прежнее время, последующие переносятся на новые слоты.',
  cancel: 'Отмена',
  send: 'Отправить запрос',
  error: 'Ошибка',
  missing: {
    nothingChanges: () => 'Выберите другое количество уроков или отметьте слот, который нужно изменить.',
    tickSlot: () => 'Отметьте слот или слоты, которые хотите изменить.',
    // Lesson numbers are set out as "было уроков: 3, станет: 2", so just the slots need a counted
    // form.
    markRemovals: ({ toRemove, perWeekNow, target }) =>
      `Отметьте ${compterRu(toRemove, 'слот', 'слота', 'слотов')} для удаления (было уроков: ${perWeekNow}, станет: ${target}).`,
    sameSlot: () => 'Вы выбрали тот же слот, что и сейчас: выберите другое время.',
    // The counted phrase gives the total to choose and the brackets the progress, with the same
    // two numbers as in the other languages.
    pickSlots: ({ toPick, picked }) => `Выберите ${nouveauxRu(toPick)} в расписании (${picked}/${toPick}).`,
    overlap: () => 'Два ваших слота пересекаются: выберите другое время или другую длительность.',
  },
};

const es: Textes = {
  titles: {
    slot_change: 'Solicitud de cambio de franja horaria',
    frequency_change: 'Solicitud de cambio del número de clases por semana',
  },
  // "clase" and "franja" are feminine and take a plain s, so the Spanish texts use the ending
  // helper without a second argument.
  currentNumber: (n) => `Número de clases actual: ${n} clase${s(n)} por semana`,
  wantedNumber: 'Número de clases deseado',
  currentMark: 'actual',
  // As in English, the plural "clases" is fixed here and rests on a target of at least 2.
  more: (now, target, toAdd) =>
    `De ${now} a ${target} clases por semana: tus franjas actuales se conservan y eliges ${toAdd} franja${s(toAdd)} más (y también puedes modificar una si lo deseas).`,
  // Article and noun change together: "la franja" for one, "las franjas" for more. The target has
  // its own ending, since it may be 1.
  fewer: (now, target, toRemove) =>
    `De ${now} a ${target} clase${s(target)} por semana: indica la${s(toRemove)} franja${s(toRemove)} que quieres retirar, las demás se conservan.`,
  sameNumber: 'Mismo número de clases: puedes modificar una o varias franjas aquí debajo.',
  currentSlots: 'Tus franjas actuales',
  remaining: (n) => `Clases restantes: ${n}`,
  movedAsTheyAre: (length) =>
    `todas pasarán a las nuevas franjas, sin perder ninguna y con la misma duración (${length}).`,
  // Lower case again, to continue a sentence; the capital is in `lengthNote`.
  reSplit: (time, n, length) =>
    `tu tiempo restante (${time}) se dividirá en ${n} clase${s(n)} de ${length} — ni un minuto más ni menos.`,
  actions: { keep: 'Conservar', change: 'Modificar esta franja horaria', drop: 'Retirar' },
  length: 'Duración de una clase',
  currentLengthMark: 'actual',
  lengthNote: (time, n, length) =>
    `Tu tiempo restante (${time}) se convertirá en ${n} clase${s(n)} de ${length}. No se pierde ni se añade nada.`,
  nothingToPick: 'Ninguna franja nueva que elegir',
  // Adjective and noun take the same ending: "Elige 2 nuevas franjas".
  pickHeading: (n, length) => `Elige ${n} nueva${s(n)} franja${s(n)} de ${length}`,
  teacherPlanning: (name) =>
    `Horario de tu profesor${name && ` ${isoler(name, 'es')}`} — solo las franjas verdes están libres.`,
  requestedSchedule: 'Mi horario solicitado',
  tags: { new: 'nueva', kept: 'conservada', removed: 'retirada' },
  reason: 'Motivo (opcional)',
  reasonExample: 'Ej.: mi horario de trabajo ha cambiado',
  notice24h:
    'La solicitud se acepta en cuanto se envía, pero el cambio solo entra en vigor al cabo de 24 horas: las clases de las próximas 24 h se mantienen en el horario anterior y las siguientes pasan a tus nuevas franjas.',
  cancel: 'Cancelar',
  send: 'Enviar la solicitud',
  error: 'Error',
  missing: {
    nothingChanges: () => 'Elige otro número de clases o marca una franja para modificarla.',
    tickSlot: () => 'Marca la franja o las franjas que quieres modificar.',
    // From 3 to 1 reads "Indica 2 franjas que retirar (pasas de 3 a 1 clase)."
    markRemovals: ({ toRemove, perWeekNow, target }) =>
      `Indica ${toRemove} franja${s(toRemove)} que retirar (pasas de ${perWeekNow} a ${target} clase${s(target)}).`,
    sameSlot: () => 'Has elegido la misma franja que la actual: elige otra hora.',
    pickSlots: ({ toPick, picked }) =>
      `Elige ${toPick} nueva${s(toPick)} franja${s(toPick)} en el horario (${picked}/${toPick}).`,
    overlap: () => 'Dos de tus franjas se solapan: elige otra hora u otra duración.',
  },
};

/**
 * Keyed by the language type, so a language added there is a type error here until it has its
 * texts, and a lookup needs no fallback.
 */
export const SLOT_CHANGE_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
