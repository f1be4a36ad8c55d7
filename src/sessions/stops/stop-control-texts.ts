/*
 * Holds the wording shown around ending a session for good or undoing that end, in five languages.
 * The French table sets the shape and the other four are checked against it, so a key added or
 * renamed in French has to follow in each of them before the code compiles. Inside a table, the
 * blocks for the two requests have the same keys, which lets one piece of code read either of
 * them. Nearly everything is a ready string; only the sentence about the last charge is a
 * function, because its grammar depends on a number and on whether a date is known. The tables
 * leave here together, as one record keyed by language.
 */
import { s } from '../../l10n/counts';
import type { Langue } from '../../l10n/langue';

/** Between "<b>" and "</b>": bold. */
const fr = {
  askStop: 'Arrêt (définitif)',
  stopPendingBadge: 'Arrêt définitif en attente bureau',
  resumePendingBadge: "Annulation de l'arrêt en attente bureau",
  noRenewal: 'Arrêt définitif validé : dernière session',
  reactivateRenewal: "Annuler l'arrêt : continuer mes cours",
  whatHappens: 'Arrêt = fin définitive de la session',
  officeReceivesValidates: 'Le bureau reçoit ta demande et la valide.',
  canCancel: "Tu peux <b>annuler ta demande</b> tant qu'elle n'a pas été validée par le bureau.",
  /** The two requests that are made here; the rules above are those of both. */
  stop: {
    title: 'Arrêter définitivement les cours',
    youWill: "Tu vas demander l'ARRÊT DÉFINITIF des cours pour\u00a0:",
    rules: [
      "Une fois <b>validée</b>, l'arrêt prend effet après le préavis de 7 jours. Tous les cours prévus dans ta session doivent être effectués jusqu'au bout : ils ne sont pas supprimés (si la fin de session tombe dans les 7 jours, un dernier renouvellement a lieu et reste dû). Une fois le dernier cours effectué, la session se termine, ne se renouvelle plus, ton créneau est définitivement libéré et les prélèvements s'arrêtent.",
      '<b>Contrairement à une pause, tu ne pourras pas reprendre cette session plus tard : pour revenir, il faudra une nouvelle inscription.</b>',
    ],
    reasonPlaceholder: "Ex : changement d'organisation, fin de programme, déménagement…",
    sent: 'Demande envoyée au bureau.',
    confirmCancel: {
      titre: "Annuler ta demande d'arrêt définitif ?",
      texte: 'La session continuera à se renouveler automatiquement.',
    },
    cancelled: 'Demande annulée.',
  },
  resume: {
    title: "Annuler l'arrêt et continuer",
    youWill: 'Tu vas demander la <b>réactivation</b> du renouvellement pour\u00a0:',
    rules: [
      'Une fois <b>validée</b>, le renouvellement automatique reprend, le créneau reste réservé et les prélèvements automatiques redémarrent.',
    ],
    reasonPlaceholder: 'Ex : je souhaite continuer finalement…',
    sent: "Demande d'annulation de l'arrêt envoyée au bureau.",
    confirmCancel: { titre: 'Annuler ta demande ?', texte: "L'arrêt définitif restera effectif." },
    cancelled: "Demande annulée : l'arrêt reste effectif.",
  },
  lastChargeTitle: 'Un dernier prélèvement reste dû',
  // Builds the sentence from three parts: the opening chosen by n, the amount in bold, and a date
  // that may be absent. The singular opening serves whatever is not above 1, so a count of 0 would
  // also read as one session; call it only when something is due. montant and date go in as they
  // come, so the caller formats them for the language first. A null or empty date drops its whole
  // fragment, including the leading space and the comma, and the sentence runs straight on to "à
  // la date prévue".
  lastCharge: (n: number, montant: string, date: string | null) =>
    `${n > 1 ? `${n} sessions ont déjà été effectuées sans avoir été prélevées` : 'Une session a déjà été effectuée sans avoir été prélevée'} : <b>${montant}</b> seront prélevés pour la régulariser${date ? ` le ${date},` : ''} à la date prévue. Votre abonnement s'arrêtera ensuite — aucun prélèvement immédiat, aucun montant au prorata.`,
};
/**
 * Taken from the French object without "as const", so each text is typed as string and not as its
 * exact French wording, which is what lets a translation differ. The compiler checks keys and the
 * parameters of lastCharge, but not lengths: rules is a plain string array, so a rule added to one
 * language and forgotten in another raises no error. Compare the five lists by hand when a rule
 * changes; at present stop has two entries and resume has one in each table.
 */
type Textes = typeof fr;

/**
 * The annotation makes a missing key an error, and a misspelt one too, since this is an object
 * literal. Bold marks are ordinary characters to the compiler, so keep both halves of a pair
 * within one string when rewording. The typographic apostrophe in "7 days’ notice" does not end
 * the single-quoted string; a straight one would have to be escaped.
 */
const en: Textes = {
  askStop: 'Stop (final)',
  stopPendingBadge: 'Final stop pending office',
  resumePendingBadge: 'Stop cancellation pending office',
  noRenewal: 'Final stop validated: last session',
  reactivateRenewal: 'Cancel the stop: keep my lessons',
  whatHappens: 'Stop = final end of the session',
  officeReceivesValidates: 'The office receives your request and confirms it.',
  canCancel: 'You can <b>cancel your request</b> as long as the office has not confirmed it.',
  stop: {
    title: 'Stop lessons for good',
    youWill: 'You are about to ask for the FINAL STOP of the lessons for:',
    rules: [
      'Once <b>confirmed</b>, the stop takes effect after 7 days’ notice. All lessons planned in your session have to be held to the last one: they are not removed (if the end of the session falls within the 7 days, a last renewal takes place and remains due). After the last lesson the session ends and no longer renews, your slot is released for good and payments stop.',
      '<b>Unlike after a pause, you cannot resume this session later: to come back, you will have to enrol again.</b>',
    ],
    reasonPlaceholder: 'E.g. change of plans, end of programme, moving house…',
    sent: 'Request sent to the office.',
    confirmCancel: {
      titre: 'Cancel your request for a final stop?',
      texte: 'The session will go on renewing automatically.',
    },
    cancelled: 'Request cancelled.',
  },
  resume: {
    title: 'Cancel the stop and continue',
    youWill: 'You are about to ask for the <b>reactivation</b> of the renewal for:',
    rules: [
      'Once <b>confirmed</b>, the automatic renewal resumes, the slot stays reserved and automatic payments start again.',
    ],
    reasonPlaceholder: 'E.g. I would like to continue after all…',
    sent: 'Request to cancel the stop sent to the office.',
    confirmCancel: { titre: 'Cancel your request?', texte: 'The final stop will remain in effect.' },
    cancelled: 'Request cancelled: the stop remains in effect.',
  },
  lastChargeTitle: 'A last payment remains due',
  // n is tested twice here, once for the subject and once for the pronoun, and both tests must use
  // the same limit. With n = 3, montant "€90" and date "5 May" it gives "3 sessions have already
  // been held without being charged: <b>€90</b> will be charged to settle them on 5 May, on the
  // scheduled date." With date null, "them" is followed directly by "on the scheduled date". The
  // parameters need no types of their own, as they take them from the French function.
  lastCharge: (n, montant, date) =>
    `${n > 1 ? `${n} sessions have already been held` : 'One session has already been held'} without being charged: <b>${montant}</b> will be charged to settle ${n > 1 ? 'them' : 'it'}${date ? ` on ${date},` : ''} on the scheduled date. Your subscription will then end — no immediate charge, no prorated amount.`,
};

/**
 * Arabic reads from right to left, but the strings are stored in reading order, and an editor may
 * display the bold marks and digits in a different place from where they stand. Move text by its
 * logical order and check that each opening mark still comes before its closing one. Nothing here
 * sets the direction of the text; that is left to whatever displays it.
 */
const ar: Textes = {
  askStop: 'إنهاء نهائي',
  stopPendingBadge: 'إنهاء نهائي بانتظار المكتب',
  resumePendingBadge: 'إلغاء الإنهاء بانتظار المكتب',
  noRenewal: 'تم اعتماد الإنهاء النهائي: الجلسة الأخيرة',
  reactivateRenewal: 'إلغاء الإنهاء: مواصلة حصصي',
  whatHappens: 'الإنهاء = نهاية نهائية للجلسة',
  officeReceivesValidates: 'يستلم المكتب طلبك ويعتمده.',
  canCancel: 'يمكنك <b>إلغاء طلبك</b> ما دام المكتب لم يعتمده.',
  stop: {
    title: 'إنهاء الحصص نهائيًا',
    youWill: 'ستطلب الإنهاء النهائي للحصص لـ:',
    rules: [
      'بعد <b>اعتماده</b>، يسري الإنهاء بعد إشعار مسبق مدته 7 أيام. يجب أن تُقام كل الحصص المقررة في جلستك حتى آخرها: لا تُحذف (إذا وقعت نهاية الجلسة ضمن الأيام السبعة، يحصل تجديد أخير ويبقى مستحقًا). وبعد آخر حصة تنتهي الجلسة ولا تتجدد، ويُتاح موعدك لغيرك نهائيًا وتتوقف الاقتطاعات.',
      '<b>بخلاف الإيقاف المؤقت، لن تتمكن من استئناف هذه الجلسة لاحقًا: للعودة يلزم تسجيل جديد.</b>',
    ],
    reasonPlaceholder: 'مثال: تغيّر في التنظيم، نهاية البرنامج، انتقال إلى سكن آخر…',
    sent: 'تم إرسال الطلب إلى الإدارة.',
    confirmCancel: { titre: 'إلغاء طلب الإنهاء النهائي؟', texte: 'ستستمر الجلسة في التجدد تلقائيًا.' },
    cancelled: 'تم إلغاء الطلب.',
  },
  resume: {
    title: 'إلغاء الإنهاء والمواصلة',
    youWill: 'ستطلب <b>إعادة تفعيل</b> التجديد لـ:',
    rules: ['بعد <b>اعتماده</b>، يُستأنف التجديد التلقائي ويبقى الموعد محجوزًا وتُستأنف الاقتطاعات التلقائية.'],
    reasonPlaceholder: 'مثال: أرغب في المواصلة في النهاية…',
    sent: 'أُرسل طلب إلغاء الإنهاء إلى المكتب.',
    confirmCancel: { titre: 'إلغاء طلبك؟', texte: 'سيبقى الإنهاء النهائي ساريًا.' },
    cancelled: 'أُلغي الطلب: يبقى الإنهاء ساريًا.',
  },
  lastChargeTitle: 'يبقى اقتطاع أخير مستحقًا',
  // The number stands in brackets after a fixed plural noun, because an Arabic noun changes its
  // form with the count: there is a dual for 2, a plural for 3 to 10 and a singular again from 11.
  // With n = 2 the opening reads "أُقيمت جلسات (2)", and the same wording holds for 5 or 12. The
  // date fragment ends with the Arabic comma, so it should not be copied from a table that uses
  // the Latin one.
  lastCharge: (n, montant, date) =>
    `${n > 1 ? `أُقيمت جلسات (${n}) دون اقتطاع ثمنها` : 'أُقيمت جلسة دون اقتطاع ثمنها'}: سيُقتطع <b>${montant}</b> لتسويتها${date ? ` يوم ${date}،` : ''} في التاريخ المقرر. ثم يتوقف اشتراكك — لا اقتطاع فوري ولا مبلغ بالتناسب.`,
};

/**
 * These texts address the reader with the polite "вы" and its forms, as in "Вы можете" and "ваше
 * время". New strings should keep to that, since an informal one would stand out beside them.
 */
const ru: Textes = {
  askStop: 'Остановка (окончательно)',
  stopPendingBadge: 'Окончательная остановка ожидает офис',
  resumePendingBadge: 'Отмена остановки ожидает офис',
  noRenewal: 'Остановка подтверждена: последняя сессия',
  reactivateRenewal: 'Отменить остановку: продолжить занятия',
  whatHappens: 'Остановка = окончательное завершение сессии',
  officeReceivesValidates: 'Офис получает ваш запрос и подтверждает его.',
  canCancel: 'Вы можете <b>отменить запрос</b>, пока офис его не подтвердил.',
  stop: {
    title: 'Окончательно прекратить занятия',
    youWill: 'Вы запрашиваете ОКОНЧАТЕЛЬНУЮ ОСТАНОВКУ занятий для:',
    rules: [
      'После <b>подтверждения</b> остановка вступает в силу через 7 дней. Все уроки, назначенные в сессии, проводятся до конца: они не удаляются (если конец сессии приходится на эти 7 дней, происходит последнее продление, и его нужно оплатить). После последнего урока сессия заканчивается и больше не продлевается, ваше время окончательно освобождается, а списания прекращаются.',
      '<b>В отличие от паузы, возобновить эту сессию позже нельзя: чтобы вернуться, нужна новая запись.</b>',
    ],
    reasonPlaceholder: 'Например: изменение планов, окончание программы, переезд…',
    sent: 'Запрос отправлен администрации.',
    confirmCancel: {
      titre: 'Отменить запрос на окончательную остановку?',
      texte: 'Сессия и дальше будет продлеваться автоматически.',
    },
    cancelled: 'Запрос отменён.',
  },
  resume: {
    title: 'Отменить остановку и продолжить',
    youWill: 'Вы запрашиваете <b>возобновление</b> продления для:',
    rules: [
      'После <b>подтверждения</b> автоматическое продление возобновляется, время остаётся за вами, а автоматические списания начинаются снова.',
    ],
    reasonPlaceholder: 'Например: всё-таки хочу продолжить…',
    sent: 'Запрос на отмену остановки отправлен в офис.',
    confirmCancel: { titre: 'Отменить запрос?', texte: 'Окончательная остановка останется в силе.' },
    cancelled: 'Запрос отменён: остановка остаётся в силе.',
  },
  lastChargeTitle: 'Остаётся последнее списание',
  // The count comes last, after a colon, so that "сессий" can stay in one form. Placed before the
  // noun, it would need three: 1 сессия, 2 сессии, 5 сессий, with 21 going back to the first. With
  // n = 5 the opening is "Уже проведено сессий без списания: 5", and a full stop follows, as the
  // colon is already used. n also picks the pronoun, "их" or "её". The date has no preposition:
  // Russian puts it in the genitive, so the caller must pass it in that case.
  lastCharge: (n, montant, date) =>
    `${n > 1 ? `Уже проведено сессий без списания: ${n}` : 'Одна сессия уже проведена, но не оплачена'}. <b>${montant}</b> будет списано для ${n > 1 ? 'их' : 'её'} оплаты${date ? ` ${date},` : ''} в запланированную дату. Затем подписка закончится — без немедленного списания и без пропорциональной суммы.`,
};

/**
 * "Baja" is the word for the stop throughout this table and "secretaría" the one for the office,
 * with the reader addressed as "tú". Participles agree with these feminine nouns, as in
 * "validada", so replacing a noun means changing the words that depend on it too.
 */
const es: Textes = {
  askStop: 'Baja (definitiva)',
  stopPendingBadge: 'Baja definitiva pendiente de la secretaría',
  resumePendingBadge: 'Anulación de la baja pendiente de la secretaría',
  noRenewal: 'Baja definitiva validada: última sesión',
  reactivateRenewal: 'Anular la baja: seguir con mis clases',
  whatHappens: 'Baja = fin definitivo de la sesión',
  officeReceivesValidates: 'La secretaría recibe tu solicitud y la valida.',
  canCancel: 'Puedes <b>cancelar tu solicitud</b> mientras la secretaría no la haya validado.',
  stop: {
    title: 'Dejar las clases definitivamente',
    youWill: 'Vas a solicitar la BAJA DEFINITIVA de las clases de:',
    rules: [
      'Una vez <b>validada</b>, la baja tiene efecto tras el preaviso de 7 días. Todas las clases previstas en tu sesión deben darse hasta el final: no se suprimen (si el final de la sesión cae dentro de los 7 días, hay una última renovación y queda por pagar). Tras la última clase la sesión termina y ya no se renueva, tu franja horaria queda liberada definitivamente y los cobros se detienen.',
      '<b>A diferencia de una pausa, no podrás retomar esta sesión más tarde: para volver hará falta una nueva inscripción.</b>',
    ],
    reasonPlaceholder: 'Ej.: cambio de organización, fin de programa, mudanza…',
    sent: 'Solicitud enviada a la secretaría.',
    confirmCancel: {
      titre: '¿Cancelar tu solicitud de baja definitiva?',
      texte: 'La sesión seguirá renovándose automáticamente.',
    },
    cancelled: 'Solicitud cancelada.',
  },
  resume: {
    title: 'Anular la baja y continuar',
    youWill: 'Vas a solicitar la <b>reactivación</b> de la renovación de:',
    rules: [
      'Una vez <b>validada</b>, la renovación automática se reanuda, la franja horaria sigue reservada y los cobros automáticos vuelven a empezar.',
    ],
    reasonPlaceholder: 'Ej.: al final quiero continuar…',
    sent: 'Solicitud de anulación de la baja enviada a la secretaría.',
    confirmCancel: { titre: '¿Cancelar tu solicitud?', texte: 'La baja definitiva seguirá en vigor.' },
    cancelled: 'Solicitud cancelada: la baja sigue en vigor.',
  },
  lastChargeTitle: 'Queda un último cobro pendiente',
  // The opening is chosen by n > 1, while the ending of "regularizarla" is left to the shared
  // s(n), the only use of that helper here. With n = 1 and date "5 de mayo", the opening is "Una
  // sesión ya se ha dado" and the date fragment is " el 5 de mayo,", followed by "en la fecha
  // prevista".
  lastCharge: (n, montant, date) =>
    `${n > 1 ? `${n} sesiones ya se han dado` : 'Una sesión ya se ha dado'} sin haberse cobrado: se cobrarán <b>${montant}</b> para regularizarla${s(n)}${date ? ` el ${date},` : ''} en la fecha prevista. Tu suscripción terminará después — ningún cobro inmediato, ningún importe prorrateado.`,
};

/**
 * Record asks for an entry for each member of Langue, so a language added to that type stops the
 * build here until it has a complete table. The short names of the constants double as the
 * language codes, so renaming one changes its key.
 */
export const STOP_CONTROL_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
