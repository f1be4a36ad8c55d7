/*
 * Words the resume dialog in five languages and writes the days of a pause. The French object sets
 * the shape, functions included, and the others are typed by it; sentences that hold a count or a
 * date are functions, so each language can place and inflect them in its own way. The dialog picks
 * a language through textPicker and passes in values that are already formatted: days from
 * jourDePause, lengths and slot labels as strings. The exported table comes after the five objects
 * it gathers.
 */
import { compterAr, compterRu, s } from '../../l10n/counts';
import { dateFormat } from '../../l10n/dates';
import { textPicker, type Langue } from '../../l10n/langue';
import { jourDeFrance } from '../../l10n/time-zones';

/**
 * Several keys here, such as byOffice, expired and noTeacher, are also the reason codes by which
 * motsDe looks up its text. Renaming one means renaming the code as well.
 */
const fr = {
  title: 'Reprendre la session',
  sent: 'Ta demande de reprise est envoyée. Le secrétariat la valide et tes cours sont alors reprogrammés sur les créneaux choisis.',
  noPause: "Cette session n'a pas de pause en cours.",
  byOffice: 'Le bureau a mis cette session en pause : la reprise se décide avec lui.',
  pending: 'Ta demande de pause attend encore la réponse du secrétariat.',
  approved: (date: string) => `Ta pause commence le ${date} : tu pourras demander la reprise à partir de cette date.`,
  expired: 'Le délai de 3 mois de pause est dépassé : contacte le secrétariat pour reprendre.',
  noTeacher: "Aucun professeur n'est attribué à cette session : contacte le secrétariat.",
  // The number of lessons stands after a colon, so "Cours" needs no agreement with it. The slots
  // do need it: toPick 1 gives "1 créneau" and 2 gives "2 créneaux", the "x" being passed in
  // because this plural doesn't take "s".
  summary: (lessons: number, toPick: number, length: string) =>
    `Cours à reprogrammer : ${lessons}. Choisis ${toPick} créneau${s(toPick, 'x')} par semaine de ${length}, comme avant ta pause.`,
  previous: (slots: string) => `Tes créneaux avant la pause (repérés dans la grille) : ${slots}`,
  until: (date: string) => `Reprise possible jusqu'au ${date}.`,
  pick: 'Choisis tes nouveaux créneaux',
  // n is the full number wanted, not what is left: with one of two slots picked, the sentence
  // still says 2.
  pickMissing: (n: number) => `Choisis ${n} créneau${s(n, 'x')} dans le planning.`,
  schedule: 'Mes créneaux de reprise',
  notice:
    'Le secrétariat valide la reprise ; tes cours sont alors reprogrammés à partir de la semaine suivante, sur ces créneaux.',
  send: 'Demander la reprise',
  cancel: 'Annuler',
  close: 'Fermer',
  error: 'Erreur',
};
/**
 * Carries the signatures of the functions too, which is why the translations leave their
 * parameters untyped. TypeScript accepts a function that ignores a parameter, so a translation
 * that drops a date or a count still compiles.
 */
type Textes = typeof fr;

const en: Textes = {
  title: 'Resume the session',
  sent: 'Your request to resume has been sent. The office confirms it, and your lessons are then planned again on the slots you chose.',
  noPause: 'This session has no pause in progress.',
  byOffice: 'The office has paused this session: ask the office to resume it.',
  pending: "Your pause request is still waiting for the office's answer.",
  approved: (date) => `Your pause begins on ${date}: you can ask to resume from that date on.`,
  expired: 'The 3 months of pause are over: contact the office to resume.',
  noTeacher: 'No teacher is assigned to this session: contact the office.',
  // Lessons stay behind the colon as in French, which spares "1 lessons"; the slot count relies on
  // the helper's regular ending, "1 slot" or "2 slots".
  summary: (lessons, toPick, length) =>
    `Lessons to plan again: ${lessons}. Choose ${toPick} slot${s(toPick)} of ${length} per week, as before your pause.`,
  previous: (slots) => `Your slots before the pause (marked in the schedule): ${slots}`,
  until: (date) => `You can resume until ${date}.`,
  pick: 'Pick your new slots',
  pickMissing: (n) => `Choose ${n} slot${s(n)} in the schedule.`,
  schedule: 'My resume slots',
  notice:
    'The office confirms the resumption; your lessons are then planned again from the following week on, on these slots.',
  send: 'Request to resume',
  cancel: 'Cancel',
  close: 'Close',
  error: 'Error',
};

/**
 * Arabic counts need four forms: one, two, the plural for 3 to 10, and the singular again from 11.
 * The forms for one and two already say the number, so the sentences insert the result whole and
 * put no digit before it. They are in the accusative, as the object of "choose".
 */
const creneauxAr = (n: number) => compterAr(n, 'موعدًا واحدًا', 'موعدين', 'مواعيد', 'موعدًا');

const ar: Textes = {
  title: 'استئناف الجلسة',
  sent: 'أُرسل طلب الاستئناف. يصادق عليه المكتب، ثم تُعاد برمجة حصصك في المواعيد التي اخترتها.',
  noPause: 'لا يوجد إيقاف مؤقت جارٍ لهذه الجلسة.',
  byOffice: 'أوقف المكتب هذه الجلسة مؤقتًا: يُتفق معه على استئنافها.',
  pending: 'ما زال طلب الإيقاف المؤقت ينتظر رد المكتب.',
  approved: (date) => `يبدأ الإيقاف المؤقت يوم ${date}: يمكنك طلب الاستئناف ابتداءً من هذا التاريخ.`,
  expired: 'انقضت مدة الإيقاف المؤقت المحددة بـ3 أشهر: تواصل مع المكتب للاستئناف.',
  noTeacher: 'لا يوجد أستاذ مخصص لهذه الجلسة: تواصل مع المكتب.',
  // The slots go through creneauxAr, whereas the lessons remain a bare figure after the colon and
  // need none of the four forms.
  summary: (lessons, toPick, length) =>
    `الحصص التي ستُعاد برمجتها: ${lessons}. اختر ${creneauxAr(toPick)} في الأسبوع بمدة ${length}، كما كان قبل الإيقاف المؤقت.`,
  previous: (slots) => `مواعيدك قبل الإيقاف المؤقت (مميزة في الجدول): ${slots}`,
  until: (date) => `يمكن الاستئناف حتى ${date}.`,
  pick: 'اختر مواعيدك الجديدة',
  pickMissing: (n) => `اختر ${creneauxAr(n)} في الجدول.`,
  schedule: 'مواعيد استئنافي',
  notice: 'يصادق المكتب على الاستئناف، ثم تُعاد برمجة حصصك ابتداءً من الأسبوع التالي في هذه المواعيد.',
  send: 'طلب الاستئناف',
  cancel: 'إلغاء',
  close: 'إغلاق',
  error: 'خطأ',
};

/**
 * Three forms, as Russian has it: 1 слот, 2 to 4 слота, 5 слотов, and 21 goes back to слот. They
 * fit straight after "Выберите", since the accusative of this noun is the same as its nominative.
 */
const creneauxRu = (n: number) => compterRu(n, 'слот', 'слота', 'слотов');

const ru: Textes = {
  title: 'Возобновить сессию',
  sent: 'Ваш запрос на возобновление отправлен. Администрация подтвердит его, и уроки будут заново запланированы на выбранные слоты.',
  noPause: 'У этой сессии нет текущей паузы.',
  byOffice: 'Эту сессию приостановил офис: о возобновлении договоритесь с ним.',
  pending: 'Ваш запрос на паузу ещё ожидает ответа администрации.',
  // The date is put after a colon because the formatter writes the weekday in the nominative;
  // straight after "с" it would need another case. The deadline below is built the same way.
  approved: (date) => `Начало паузы: ${date}. С этого дня можно будет запросить возобновление.`,
  expired: 'Срок паузы в 3 месяца истёк: свяжитесь с администрацией, чтобы возобновить занятия.',
  noTeacher: 'За этой сессией не закреплён преподаватель: свяжитесь с администрацией.',
  summary: (lessons, toPick, length) =>
    `Уроков к переносу: ${lessons}. Выберите ${creneauxRu(toPick)} в неделю по ${length}, как до паузы.`,
  previous: (slots) => `Ваши слоты до паузы (отмечены в расписании): ${slots}`,
  until: (date) => `Возобновить можно не позднее: ${date}.`,
  pick: 'Выберите новые слоты',
  pickMissing: (n) => `Выберите ${creneauxRu(n)} в расписании.`,
  schedule: 'Мои слоты возобновления',
  notice: 'Администрация подтверждает возобновление; затем уроки заново планируются со следующей недели на эти слоты.',
  send: 'Запросить возобновление',
  cancel: 'Отмена',
  close: 'Закрыть',
  error: 'Ошибка',
};

const es: Textes = {
  title: 'Reanudar la sesión',
  sent: 'Tu solicitud de reanudación se ha enviado. La secretaría la valida y tus clases se reprograman entonces en las franjas elegidas.',
  noPause: 'Esta sesión no tiene ninguna pausa en curso.',
  byOffice: 'La secretaría ha puesto esta sesión en pausa: la reanudación se acuerda con ella.',
  pending: 'Tu solicitud de pausa aún espera la respuesta de la secretaría.',
  approved: (date) => `Tu pausa empieza el ${date}: podrás solicitar la reanudación a partir de esa fecha.`,
  expired: 'El plazo de 3 meses de pausa ha vencido: contacta con la secretaría para reanudar.',
  noTeacher: 'Esta sesión no tiene profesor asignado: contacta con la secretaría.',
  // "franja" takes a plain "s", so no ending is passed to the helper: 2 gives "2 franjas".
  summary: (lessons, toPick, length) =>
    `Clases por reprogramar: ${lessons}. Elige ${toPick} franja${s(toPick)} por semana de ${length}, como antes de tu pausa.`,
  previous: (slots) => `Tus franjas antes de la pausa (marcadas en el horario): ${slots}`,
  until: (date) => `Puedes reanudar hasta el ${date}.`,
  pick: 'Elige tus nuevas franjas horarias',
  pickMissing: (n) => `Elige ${n} franja${s(n)} en el horario.`,
  schedule: 'Mis franjas de reanudación',
  notice:
    'La secretaría valida la reanudación; tus clases se reprograman entonces a partir de la semana siguiente, en estas franjas.',
  send: 'Solicitar la reanudación',
  cancel: 'Cancelar',
  close: 'Cerrar',
  error: 'Error',
};

/**
 * A language added to Langue must get its entry here, and one in LOCALES as well, since the two
 * tables are looked up separately.
 */
export const RESUME_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };

/**
 * Full locales settle the order of the words: en-GB puts the day before the month, as in "Monday 2
 * March", where American English would turn them round.
 */
const LOCALES = { fr: 'fr-FR', en: 'en-GB', ar: 'ar', ru: 'ru-RU', es: 'es-ES' };

/**
 * The zone is fixed to Paris, so a reader elsewhere sees the same day as the office. An instant of
 * 23:30 UTC on 1 March is already 00:30 on 2 March in Paris, and is written as the 2nd. No year is
 * shown.
 */
const formatJourDePause = dateFormat(
  { timeZone: 'Europe/Paris', weekday: 'long', day: 'numeric', month: 'long' },
  (lang) => textPicker(LOCALES, lang),
);

/** "lundi 2 mars": a day of a pause, which is the same day in every zone. */
export const jourDePause = (valeur: string | null | undefined, langue: Langue) =>
  jourDeFrance(formatJourDePause(valeur, langue), langue);
