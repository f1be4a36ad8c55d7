/*
 * Holds the wording of a page about confirming lessons, in French, English, Arabic and Russian, as
 * plain constants without placeholders or logic. The French object comes first because its shape
 * becomes the type that the other three must fulfil. All four leave through one table keyed by
 * language, from which a page takes one set of texts and reads its strings by key.
 */
import type { Langue } from '../../l10n/langue';

/**
 * A key added, renamed or removed here must be changed in the other three languages too, or they
 * no longer compile. The 6 hours and the 1st of the month are mere words in these strings: nothing
 * here ties them to a computed deadline, so a changed rule means editing each translation by hand.
 */
const fr = {
  rule: "⚠ Règle : chaque cours doit être confirmé dans les 6 HEURES qui suivent sa fin. Passé ce délai, la confirmation est verrouillée : le cours reste « Non confirmé » et n'est pas comptabilisé dans votre salaire. En cas exceptionnel, demandez l'ouverture du cours avec le bouton dédié — le bureau décide.",
  lockedPill: 'Non confirmé — verrouillé',
  unlockRequestBtn: "Demander l'ouverture exceptionnelle",
  unlockRequested: 'Demande envoyée au bureau — vous serez notifié de sa décision.',
  unlockedPill: "Déverrouillé jusqu'au",
  historyTitle: 'Historique par mois',
  historyIntro:
    'Le 1er de chaque mois, la liste « à valider » repart de zéro : les cours du mois précédent (confirmés ou non) sont archivés ici, mois par mois.',
  countValidated: 'confirmé(s)',
  countUnconfirmed: 'non confirmé(s)',
  status: 'Statut',
  confirmedAt: 'Confirmé le',
  note: 'Note',
};
/**
 * Taken from the value without `as const`, so each property is a plain string: translations are
 * held to the same keys, not to the same words.
 */
type Textes = typeof fr;

const en: Textes = {
  rule: '⚠ Rule: each lesson must be confirmed within 6 HOURS of its end. After that the confirmation is locked: the lesson stays “Not confirmed” and does not count in your salary. In exceptional cases, ask for the lesson to be reopened with the button for it — the office decides.',
  lockedPill: 'Not confirmed — locked',
  unlockRequestBtn: 'Ask for an exceptional opening',
  unlockRequested: 'Request sent to the office — you will be told of its decision.',
  unlockedPill: 'Open until',
  historyTitle: 'History by month',
  historyIntro:
    'On the 1st of each month the list “To validate” starts from zero: the lessons of the month before (confirmed or not) are kept here, month by month.',
  countValidated: 'confirmed',
  countUnconfirmed: 'not confirmed',
  status: 'Status',
  confirmedAt: 'Confirmed',
  note: 'Note',
};

const ar: Textes = {
  rule: '⚠ قاعدة: يجب تأكيد كل حصة خلال 6 ساعات من انتهائها. بعد ذلك يُغلق التأكيد: تبقى الحصة « غير مؤكدة » ولا تُحتسب في راتبك. في الحالات الاستثنائية، اطلب فتح الحصة بالزر المخصص — والمكتب يقرر.',
  lockedPill: 'غير مؤكد — مغلق',
  unlockRequestBtn: 'طلب فتح استثنائي',
  unlockRequested: 'أُرسل الطلب إلى المكتب — وستُبلَّغ بقراره.',
  unlockedPill: 'مفتوح حتى',
  historyTitle: 'السجل حسب الشهر',
  historyIntro:
    'في اليوم الأول من كل شهر، تعود قائمة « بانتظار التحقق » إلى الصفر: تُؤرشف حصص الشهر السابق (المؤكدة وغير المؤكدة) هنا، شهرًا بشهر.',
  countValidated: 'مؤكدة',
  countUnconfirmed: 'غير مؤكدة',
  status: 'الحالة',
  confirmedAt: 'التأكيد',
  note: 'ملاحظة',
};

const ru: Textes = {
  rule: '⚠ Правило: каждый урок нужно подтвердить в течение 6 ЧАСОВ после его окончания. Затем подтверждение закрывается: урок остаётся «Не подтверждён» и не учитывается в вашей зарплате. В исключительном случае попросите открыть урок отдельной кнопкой — решает офис.',
  lockedPill: 'Не подтверждён — закрыт',
  unlockRequestBtn: 'Попросить открыть в порядке исключения',
  unlockRequested: 'Запрос отправлен в офис — вам сообщат о решении.',
  unlockedPill: 'Открыт до',
  historyTitle: 'История по месяцам',
  historyIntro:
    '1-го числа каждого месяца список «К подтверждению» начинается с нуля: уроки прошлого месяца (подтверждённые и нет) хранятся здесь, по месяцам.',
  countValidated: 'подтверждено',
  countUnconfirmed: 'не подтверждено',
  status: 'Статус',
  confirmedAt: 'Подтверждён',
  note: 'Заметка',
};

/**
 * French is the one entry sure to be there. Any other language may be undefined by this type, even
 * those listed now, so a lookup by `Langue` needs a fallback such as `VALIDATIONS_TEXTS[langue] ??
 * VALIDATIONS_TEXTS.fr`.
 */
export const VALIDATIONS_TEXTS: Partial<Record<Langue, Textes>> & { fr: Textes } = { fr, en, ar, ru };
