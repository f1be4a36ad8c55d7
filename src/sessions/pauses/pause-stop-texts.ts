/*
 * Holds the words that pause requests and stop requests share, in five languages, and hands them
 * out as one table keyed by language code. The French object is written first and its inferred
 * type is the pattern that the other four must fit, so a key added in French has to be added to
 * each translation before the code compiles. PauseStopDialog reads its buttons and its reason
 * label from here through textPicker, and SessionPauseControl takes the wording for cancelling a
 * request. The comparison is kept as rows of three cells, whose meaning rests on position alone.
 */
import type { Langue } from '../../l10n/langue';

/** What the requests for a pause and for a stop say alike, and how the two differ. */
const fr = {
  button: 'Pause ou arrêt ?',
  title: 'Pause ou arrêt : quelle différence ?',
  notice:
    "Dans les deux cas, le bureau valide ta demande et un préavis de 7 jours s'applique : les cours prévus pendant ces 7 jours ont lieu normalement.",
  pause: 'Pause (temporaire)',
  stop: 'Arrêt (définitif)',
  /** What it is about, then the pause, then the stop. */
  rows: [
    ['Durée', 'Temporaire : 3 mois maximum', 'Définitif'],
    [
      'Tes cours restants',
      'Interrompus mais CONSERVÉS : ils restent à effectuer',
      "TOUS effectués jusqu'au bout : ils ne sont jamais supprimés",
    ],
    [
      'Ta session',
      'Suspendue : tu la retrouves telle quelle',
      'Se termine après le dernier cours et ne se renouvelle plus',
    ],
    [
      'Ton créneau',
      'Libéré pendant la pause : à la reprise, tu choisis un nouveau créneau (validé par le bureau)',
      'Définitivement libéré à la fin de la session',
    ],
    [
      'Paiement',
      'Prélèvement suspendu pendant la pause',
      'Plus aucun renouvellement (un dernier reste dû si la fin tombe dans les 7 jours de préavis)',
    ],
    [
      'Reprendre plus tard',
      'Oui : la même session reprend avec les cours restants',
      'Non : pour revenir, il faudra une nouvelle inscription',
    ],
  ],
  summary:
    'Pause = interruption temporaire, cours restants conservés, reprise possible. Arrêt = fin définitive, tous les cours effectués, pas de renouvellement, aucune reprise.',
  close: "J'ai compris",
  paySession: 'Régler ma session',
  cancelMyRequest: 'Annuler ma demande',
  reasonLabel: 'Motif (facultatif)',
  cancel: 'Annuler',
  confirmRequest: 'Confirmer la demande',
  cancelledRequest: 'Demande annulée.',
  error: 'Erreur',
};
/**
 * Without "as const", TypeScript widens the French values: each text becomes string and rows
 * becomes string[][]. The compiler therefore reports a missing or misspelt key, but neither a row
 * with two cells nor a table with five rows. Both have to be checked by eye whenever the table
 * changes.
 */
type Textes = typeof fr;

/**
 * Each row keeps the French order: subject, pause, stop. Swapping two cells would still compile
 * and would tell the student the opposite, for instance that a stop lasts 3 months at most. The 7
 * days and the 3 months are plain words here, whereas the rules shown in the pause dialog get
 * their figures from PAUSE_DELAY_DAYS and PAUSE_MAX_DURATION_DAYS. A change to those constants
 * leaves these sentences as they are.
 */
const en: Textes = {
  button: 'Pause or stop?',
  title: 'Pause or stop: what is the difference?',
  notice:
    'In both cases the office confirms your request and 7 days’ notice applies: the lessons planned in these 7 days take place as usual.',
  pause: 'Pause (temporary)',
  stop: 'Stop (final)',
  rows: [
    ['Duration', 'Temporary: 3 months at most', 'Final'],
    [
      'Your remaining lessons',
      'Interrupted but KEPT: they are still to be held',
      'ALL held to the last one: they are never removed',
    ],
    ['Your session', 'Suspended: you find it again as it was', 'Ends after the last lesson and no longer renews'],
    [
      'Your slot',
      'Released during the pause: when you resume, you choose a new slot (confirmed by the office)',
      'Released for good at the end of the session',
    ],
    [
      'Payment',
      'Payments suspended during the pause',
      'No more renewals (a last one remains due if the end falls within the 7 days’ notice)',
    ],
    [
      'Resuming later',
      'Yes: the same session goes on with the remaining lessons',
      'No: to come back, you will have to enrol again',
    ],
  ],
  summary:
    'Pause = temporary interruption, remaining lessons kept, can be resumed. Stop = final end, all lessons held, no renewal, no resuming.',
  close: 'Got it',
  paySession: 'Pay my session',
  cancelMyRequest: 'Cancel my request',
  reasonLabel: 'Reason (optional)',
  cancel: 'Cancel',
  confirmRequest: 'Confirm request',
  cancelledRequest: 'Request cancelled.',
  error: 'Error',
};

/**
 * The cells stand in the same order as in French, subject then pause then stop; the right-to-left
 * direction belongs to the display, so the arrays must not be turned round. The notice period is
 * written both as the digit 7 and as the word for seven, and the payment row has the word alone,
 * so searching for the digit doesn't find each place. The pause title needs no bracket, as its
 * adjective already says that it is temporary.
 */
const ar: Textes = {
  button: 'إيقاف مؤقت أم إنهاء؟',
  title: 'إيقاف مؤقت أم إنهاء: ما الفرق؟',
  notice:
    'في الحالتين يعتمد المكتب طلبك ويسري إشعار مسبق مدته 7 أيام: تُقام الحصص المقررة خلال هذه الأيام السبعة بشكل عادي.',
  pause: 'إيقاف مؤقت',
  stop: 'إنهاء نهائي',
  rows: [
    ['المدة', 'مؤقت: 3 أشهر كحد أقصى', 'نهائي'],
    ['حصصك المتبقية', 'متوقفة لكنها محفوظة: يبقى عليك حضورها', 'تُقام كلها حتى آخر حصة: لا تُحذف أبدًا'],
    ['جلستك', 'معلّقة: تجدها كما كانت', 'تنتهي بعد آخر حصة ولا تتجدد'],
    [
      'موعدك',
      'يُتاح لغيرك أثناء الإيقاف: عند الاستئناف تختار موعدًا جديدًا (يعتمده المكتب)',
      'يُتاح لغيرك نهائيًا عند نهاية الجلسة',
    ],
    [
      'الدفع',
      'الاقتطاع معلّق أثناء الإيقاف',
      'لا تجديد بعد الآن (يبقى تجديد أخير مستحقًا إذا وقعت النهاية ضمن أيام الإشعار السبعة)',
    ],
    ['الاستئناف لاحقًا', 'نعم: تُستأنف الجلسة نفسها بالحصص المتبقية', 'لا: للعودة يلزم تسجيل جديد'],
  ],
  summary:
    'الإيقاف المؤقت = انقطاع مؤقت، الحصص المتبقية محفوظة، والاستئناف ممكن. الإنهاء = نهاية نهائية، تُقام كل الحصص، لا تجديد ولا استئناف.',
  close: 'فهمت',
  paySession: 'دفع جلستي',
  cancelMyRequest: 'إلغاء طلبي',
  reasonLabel: 'السبب (اختياري)',
  cancel: 'إلغاء',
  confirmRequest: 'تأكيد الطلب',
  cancelledRequest: 'تم إلغاء الطلب.',
  error: 'خطأ',
};

/**
 * Addresses the reader with the formal "вы", where French says "tu", and leaves the possessive out
 * of most row subjects. The nouns after the figures are declined to suit them: "7 дней", and "3
 * месяцев" after "не более". Putting another number in may call for another ending, for instance
 * "1 месяца", so the figure can't be replaced on its own.
 */
const ru: Textes = {
  button: 'Пауза или остановка?',
  title: 'Пауза или остановка: в чём разница?',
  notice:
    'В обоих случаях офис подтверждает запрос, и действует срок уведомления 7 дней: уроки, назначенные на эти 7 дней, проходят как обычно.',
  pause: 'Пауза (временно)',
  stop: 'Остановка (окончательно)',
  rows: [
    ['Срок', 'Временно: не более 3 месяцев', 'Окончательно'],
    [
      'Оставшиеся уроки',
      'Прерваны, но СОХРАНЕНЫ: их ещё предстоит провести',
      'ВСЕ проводятся до конца: они никогда не удаляются',
    ],
    [
      'Сессия',
      'Приостановлена: вы вернётесь к ней в том же виде',
      'Заканчивается после последнего урока и больше не продлевается',
    ],
    [
      'Время уроков',
      'Освобождается на время паузы: при возобновлении вы выбираете новое время (его подтверждает офис)',
      'Окончательно освобождается в конце сессии',
    ],
    [
      'Оплата',
      'Списания приостановлены на время паузы',
      'Продлений больше нет (последнее оплачивается, если конец приходится на 7 дней уведомления)',
    ],
    [
      'Возобновить позже',
      'Да: та же сессия продолжается с оставшимися уроками',
      'Нет: чтобы вернуться, нужна новая запись',
    ],
  ],
  summary:
    'Пауза = временный перерыв, оставшиеся уроки сохраняются, возобновление возможно. Остановка = окончательное завершение, все уроки проводятся, без продления и возобновления.',
  close: 'Понятно',
  paySession: 'Оплатить сессию',
  cancelMyRequest: 'Отменить мой запрос',
  reasonLabel: 'Причина (необязательно)',
  cancel: 'Отмена',
  confirmRequest: 'Подтвердить запрос',
  cancelledRequest: 'Запрос отменён.',
  error: 'Ошибка',
};

/**
 * A stop is called "baja" here, and button, title, stop and summary all use that word; a new text
 * should keep to it so that the reader recognises the same choice. Its gender shows in the table
 * too: the duration reads "Definitiva" to agree with "baja", where French has the masculine
 * "Définitif".
 */
const es: Textes = {
  button: '¿Pausa o baja?',
  title: 'Pausa o baja: ¿cuál es la diferencia?',
  notice:
    'En los dos casos la secretaría valida tu solicitud y se aplica un preaviso de 7 días: las clases previstas en esos 7 días se dan con normalidad.',
  pause: 'Pausa (temporal)',
  stop: 'Baja (definitiva)',
  rows: [
    ['Duración', 'Temporal: 3 meses como máximo', 'Definitiva'],
    [
      'Tus clases restantes',
      'Interrumpidas pero CONSERVADAS: quedan por dar',
      'TODAS se dan hasta el final: nunca se suprimen',
    ],
    ['Tu sesión', 'Suspendida: la recuperas tal como estaba', 'Termina tras la última clase y ya no se renueva'],
    [
      'Tu franja horaria',
      'Liberada durante la pausa: al reanudar eliges una nueva (validada por la secretaría)',
      'Liberada definitivamente al final de la sesión',
    ],
    [
      'Pago',
      'Cobro suspendido durante la pausa',
      'Ninguna renovación más (queda una última por pagar si el final cae dentro de los 7 días de preaviso)',
    ],
    [
      'Retomar más tarde',
      'Sí: la misma sesión continúa con las clases restantes',
      'No: para volver hará falta una nueva inscripción',
    ],
  ],
  summary:
    'Pausa = interrupción temporal, clases restantes conservadas, reanudación posible. Baja = fin definitivo, todas las clases dadas, sin renovación ni reanudación.',
  close: 'Entendido',
  paySession: 'Pagar mi sesión',
  cancelMyRequest: 'Cancelar mi solicitud',
  reasonLabel: 'Motivo (opcional)',
  cancel: 'Cancelar',
  confirmRequest: 'Confirmar la solicitud',
  cancelledRequest: 'Solicitud cancelada.',
  error: 'Error',
};

/**
 * The shorthand keys double as the language codes, so renaming one of the objects above would
 * break the lookup by Langue. Record demands an entry for each member of Langue: a sixth language
 * added to that type stops the compilation here until its texts exist.
 */
export const PAUSE_STOP_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
