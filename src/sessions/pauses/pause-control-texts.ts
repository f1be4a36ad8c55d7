/*
 * Holds the wording for asking for a pause and for resuming afterwards, in five languages, as one
 * table keyed by language code. French sets the shape: its inferred type is imposed on the other
 * four, so a key missing or added in one of them doesn't compile. The entries are finished strings
 * except for the rules, which are built at each call from a number of days and a number of months.
 * Those numbers come from the caller; nothing here ties them to the limits in pause-service.ts, 7
 * days of delay and 90 days of pause.
 */
import type { Langue } from '../../l10n/langue';

/** Between "<b>" and "</b>": bold. */
const fr = {
  askPause: 'Pause (temporaire)',
  pausePending: 'Pause temporaire en attente bureau',
  untilAnswered: "Tant que le bureau n'a pas répondu, les cours et les prélèvements continuent.",
  pauseEffectiveOn: 'Pause prend effet le',
  askResume: 'Reprendre la même session',
  delayExceeded: 'Délai 3 mois dépassé',
  resumePending: 'Reprise en attente bureau',
  youWillPause: 'Tu vas demander une PAUSE TEMPORAIRE sur\u00a0:',
  rulesTitle: 'Pause = interruption temporaire, ta session est conservée',
  // Called with 7 and 3, the first sentence says "7 jours après ta demande" and the fourth "3 mois
  // maximum". The longest pause is kept in days (90) in pause-service.ts, so the caller has to
  // bring it to months. delayExceeded takes no number: its 3 months are written out in each
  // language and have to be changed by hand together with the limit.
  rules: (jours: number, mois: number) => [
    `La pause prend effet <b>${jours} jours après ta demande</b> (le temps que le bureau valide et prévienne ton professeur).`,
    `<b>Les cours prévus pendant ces ${jours} jours sont maintenus</b> : tu dois les suivre normalement.`,
    'À partir de la date de pause, tes cours restants sont interrompus mais PAS perdus : ils restent à effectuer. Ton créneau est libéré pendant la pause : à la reprise, tu choisis un nouveau créneau, validé par le bureau.',
    `Tu auras <b>${mois} mois maximum</b> pour demander la reprise : tu retrouves la même session avec les cours qu'il te restait. Au-delà, ils sont perdus.`,
    '<b>Si la session est déjà payée, le prélèvement est suspendu pendant toute la durée de la pause.</b>',
  ],
  reasonPlaceholder: 'Ex : voyage, indisponibilité familiale, examens…',
  confirmCancel: {
    titre: 'Annuler ta demande de pause temporaire ?',
    texte: 'Tu pourras en refaire une plus tard si besoin.',
  },
  askedElsewhere:
    'Une pause a été demandée entre-temps pour cette session, sur un autre appareil : elle attend la réponse du bureau.',
  sentPause: 'Demande de pause temporaire envoyée au bureau.',
  sentResume: 'Demande de reprise envoyée au bureau.',
};
/**
 * As fr is not declared "as const", its values count as plain strings and not as the French
 * literals; otherwise no translation would fit. The parameter types of rules come along too, which
 * is why the other languages leave them out.
 */
type Textes = typeof fr;

/**
 * Two entries are open at the end: pauseEffectiveOn stops where a date can follow, and
 * youWillPause at a colon, so that what is set after it needs no inflection. askResume is quoted
 * word for word in the pause_acceptee message of pause-stop-conflicts.ts, in all five languages:
 * reword both together, or the message names a label that is no longer there.
 */
const en: Textes = {
  askPause: 'Pause (temporary)',
  pausePending: 'Temporary pause pending office',
  untilAnswered: 'Until the office answers, lessons and payments go on.',
  pauseEffectiveOn: 'Pause takes effect on',
  askResume: 'Resume the same session',
  delayExceeded: '3-month deadline exceeded',
  resumePending: 'Resume pending office',
  youWillPause: 'You are about to ask for a TEMPORARY PAUSE of:',
  rulesTitle: 'Pause = temporary interruption, your session is kept',
  // The type asks for an array of strings, not for a number of them, so a sentence dropped in one
  // language would still compile. The order is the same in all five: start, lessons until then,
  // lessons left and slot, time limit, payments. "days" and "months" are fixed plurals: right for
  // 7 and 3, not for 1.
  rules: (jours, mois) => [
    `The pause takes effect <b>${jours} days after your request</b> (the time for the office to confirm it and tell your teacher).`,
    `<b>The lessons planned in these ${jours} days are maintained</b>: you have to attend them as usual.`,
    'From the date of the pause on, your remaining lessons are interrupted but NOT lost: they are still to be held. Your slot is released during the pause: when you resume, you choose a new slot, confirmed by the office.',
    `You will have <b>${mois} months at most</b> to ask to resume: you find the same session again with the lessons you had left. After that they are lost.`,
    '<b>If the session is already paid, payments are suspended for the whole length of the pause.</b>',
  ],
  reasonPlaceholder: 'E.g. travel, family matters, exams…',
  confirmCancel: {
    titre: 'Cancel your request for a temporary pause?',
    texte: 'You can make another one later if you need to.',
  },
  askedElsewhere:
    'A pause was asked for this session in the meantime, on another device: it awaits the office’s answer.',
  sentPause: 'Request for a temporary pause sent to the office.',
  sentResume: 'Request to resume sent to the office.',
};

/**
 * Plain strings in reading order, with no mark of direction: the Latin digits put into them keep
 * their own left-to-right order when shown.
 */
const ar: Textes = {
  askPause: 'إيقاف مؤقت',
  pausePending: 'إيقاف مؤقت بانتظار المكتب',
  untilAnswered: 'إلى أن يرد المكتب، تستمر الحصص والاقتطاعات.',
  pauseEffectiveOn: 'يبدأ الإيقاف في',
  askResume: 'استئناف الجلسة نفسها',
  delayExceeded: 'تم تجاوز مهلة 3 أشهر',
  resumePending: 'الاستئناف قيد مراجعة الإدارة',
  youWillPause: 'ستطلب إيقافًا مؤقتًا لـ:',
  rulesTitle: 'الإيقاف المؤقت = انقطاع مؤقت، وجلستك محفوظة',
  // The counted nouns stand in the plural that Arabic uses after 3 to 10, which suits 7 days and 3
  // months. From 11 on the noun takes another form, so a delay of 14 days would need a new wording
  // and not just a new number.
  rules: (jours, mois) => [
    `يبدأ الإيقاف المؤقت <b>بعد ${jours} أيام من طلبك</b> (ريثما يعتمده المكتب ويُعلم أستاذك).`,
    `<b>تبقى الحصص المقررة خلال هذه الأيام الـ${jours} قائمة</b>: عليك حضورها بشكل عادي.`,
    'ابتداءً من تاريخ الإيقاف، تتوقف حصصك المتبقية لكنها لا تضيع: يبقى عليك حضورها. يُتاح موعدك لغيرك أثناء الإيقاف: عند الاستئناف تختار موعدًا جديدًا يعتمده المكتب.',
    `سيكون لديك <b>${mois} أشهر كحد أقصى</b> لطلب الاستئناف: تجد الجلسة نفسها بالحصص التي بقيت لك. وبعد ذلك تضيع.`,
    '<b>إذا كانت الجلسة مدفوعة، يُعلَّق الاقتطاع طوال مدة الإيقاف المؤقت.</b>',
  ],
  reasonPlaceholder: 'مثال: سفر، ظرف عائلي، امتحانات…',
  confirmCancel: { titre: 'إلغاء طلب الإيقاف المؤقت؟', texte: 'يمكنك تقديم طلب آخر لاحقًا عند الحاجة.' },
  askedElsewhere: 'طُلب إيقاف مؤقت لهذه الجلسة في هذه الأثناء من جهاز آخر، وهو بانتظار رد المكتب.',
  sentPause: 'أُرسل طلب الإيقاف المؤقت إلى المكتب.',
  sentResume: 'أُرسل طلب الاستئناف إلى المكتب.',
};

/**
 * Addresses the reader with the polite "вы" where the French has "tu".
 */
const ru: Textes = {
  askPause: 'Пауза (временно)',
  pausePending: 'Временная пауза ожидает офис',
  untilAnswered: 'Пока офис не ответит, уроки и списания продолжаются.',
  pauseEffectiveOn: 'Пауза вступает в силу',
  askResume: 'Возобновить ту же сессию',
  delayExceeded: 'Срок в 3 месяца истёк',
  resumePending: 'Возобновление ожидает администрацию',
  youWillPause: 'Вы запрашиваете ВРЕМЕННУЮ ПАУЗУ для:',
  rulesTitle: 'Пауза = временный перерыв, сессия сохраняется',
  // Russian nouns change with the number before them: "дней" fits 7 and "месяца" fits 3. A limit
  // of 6 months would need "месяцев" in the fourth sentence, and a delay of 3 days "дня" in the
  // first two.
  rules: (jours, mois) => [
    `Пауза вступает в силу <b>через ${jours} дней после запроса</b> (за это время офис подтвердит её и предупредит преподавателя).`,
    `<b>Уроки, назначенные на эти ${jours} дней, сохраняются</b>: их нужно посещать как обычно.`,
    'С даты паузы оставшиеся уроки прерываются, но НЕ теряются: их ещё предстоит провести. На время паузы ваше время освобождается: при возобновлении вы выбираете новое, его подтверждает офис.',
    `Запросить возобновление можно <b>не позднее чем через ${mois} месяца</b>: вы вернётесь к той же сессии с оставшимися уроками. После этого они теряются.`,
    '<b>Если сессия уже оплачена, списания приостанавливаются на всё время паузы.</b>',
  ],
  reasonPlaceholder: 'Например: поездка, семейные обстоятельства, экзамены…',
  confirmCancel: { titre: 'Отменить запрос на временную паузу?', texte: 'При необходимости можно будет подать новый.' },
  askedElsewhere: 'Тем временем для этой сессии уже запросили паузу с другого устройства: запрос ждёт ответа офиса.',
  sentPause: 'Запрос на временную паузу отправлен в офис.',
  sentResume: 'Запрос на возобновление отправлен в офис.',
};

/**
 * The office is "la secretaría" throughout, as in the Spanish conflict messages, so that the
 * reader meets one name for it.
 */
const es: Textes = {
  askPause: 'Pausa (temporal)',
  pausePending: 'Pausa temporal pendiente de la secretaría',
  untilAnswered: 'Hasta que la secretaría responda, las clases y los cobros continúan.',
  pauseEffectiveOn: 'La pausa empieza el',
  askResume: 'Reanudar la misma sesión',
  delayExceeded: 'Plazo de 3 meses superado',
  resumePending: 'Reanudación pendiente de la secretaría',
  youWillPause: 'Vas a solicitar una PAUSA TEMPORAL de:',
  rulesTitle: 'Pausa = interrupción temporal, tu sesión se conserva',
  // "días" and "meses" fit any number from 2 up.
  rules: (jours, mois) => [
    `La pausa empieza <b>${jours} días después de tu solicitud</b> (el tiempo de que la secretaría la valide y avise a tu profesor).`,
    `<b>Las clases previstas en esos ${jours} días se mantienen</b>: tienes que asistir con normalidad.`,
    'A partir de la fecha de la pausa, tus clases restantes se interrumpen pero NO se pierden: quedan por dar. Tu franja horaria se libera durante la pausa: al reanudar eliges una nueva, validada por la secretaría.',
    `Tendrás <b>${mois} meses como máximo</b> para solicitar la reanudación: recuperas la misma sesión con las clases que te quedaban. Después se pierden.`,
    '<b>Si la sesión ya está pagada, el cobro se suspende durante toda la pausa.</b>',
  ],
  reasonPlaceholder: 'Ej.: viaje, motivos familiares, exámenes…',
  confirmCancel: {
    titre: '¿Cancelar tu solicitud de pausa temporal?',
    texte: 'Podrás hacer otra más adelante si lo necesitas.',
  },
  askedElsewhere:
    'Entretanto se ha solicitado una pausa para esta sesión desde otro dispositivo: espera la respuesta de la secretaría.',
  sentPause: 'Solicitud de pausa temporal enviada a la secretaría.',
  sentResume: 'Solicitud de reanudación enviada a la secretaría.',
};

/**
 * The names of the constants double as language codes, so renaming one changes its key. A code
 * added to Langue stops the build here until its texts exist.
 */
export const PAUSE_CONTROL_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
