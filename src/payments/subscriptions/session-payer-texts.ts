/*
 * Holds the wording for taking up a session's automatic charge in five languages. Components index
 * SESSION_PAYER_TEXTS with the app's language and read plain fields from it. The long descriptions
 * of the plans are kept apart and reached through planDescription. The French object sets the
 * shape of the four others, so the type check finds a text that one of them lacks.
 */
import { fiveLangs, textPicker, type FiveLangLabel, type Langue } from '../../l10n/langue';
import type { PlanType } from './subscriptions-service';

/**
 * Left without "as const" on purpose of typing: the values count as plain strings, so the
 * translations fit the type derived from them. The keys under plans have to cover PlanType,
 * because the dialog looks its titles up by plan.
 */
const fr = {
  handoverTitle: 'Souscrivez pour devenir responsable de la session',
  title: 'Mettez en place le prélèvement automatique',
  explanation:
    "Aucun prélèvement aujourd'hui : le premier aura lieu à la prochaine échéance de la session, puis à chaque renouvellement.",
  handoverNote: "Tant que ce n'est pas fait, l'ancien responsable reste en charge.",
  handoverTag: 'Relais de responsable',
  handoverInvoices: 'Ces paiements à venir seront aussi à votre charge :',
  subscribe: 'Souscrire',
  dialogTitle: 'Choisissez votre mode de prélèvement',
  day: 'Jour du prélèvement',
  continue: 'Continuer',
  failure: "Impossible d'ouvrir la souscription",
  plans: { '4weeks': 'Paiement toutes les 4 semaines', monthly: 'Prélèvement mensuel à date fixe' },
};
/**
 * A key added to the French texts stops the four others from compiling until they have it too, and
 * a key that French lacks is refused in them.
 */
type Textes = typeof fr;

/**
 * The explanation says in each language that nothing is charged today and that the first charge
 * falls on the next due date; a change to that timing has to be carried into all five.
 * handoverInvoices ends in a colon everywhere because Handover puts the list right under it.
 */
const en: Textes = {
  handoverTitle: "Subscribe to become the session's payer",
  title: 'Set up the automatic charge',
  explanation: "No charge today: the first one takes place at the session's next due date, then at each renewal.",
  handoverNote: 'Until it is done, the previous payer remains in charge.',
  handoverTag: 'Payer handover',
  handoverInvoices: 'These upcoming payments will be yours too:',
  subscribe: 'Subscribe',
  dialogTitle: 'Choose your charge mode',
  day: 'Charge day',
  continue: 'Continue',
  failure: 'Unable to open the subscription',
  plans: { '4weeks': 'Payment every 4 weeks', monthly: 'Monthly charge on a fixed date' },
};

/**
 * Right-to-left text stored in reading order, so an editor may show the quotes and commas around
 * it in unexpected places. The number of weeks is written with the digit 4, as in the other
 * languages.
 */
const ar: Textes = {
  handoverTitle: 'اشترك لتصبح المسؤول عن دفع الجلسة',
  title: 'فعّل الخصم التلقائي',
  explanation: 'لا خصم اليوم: يتم الأول عند الاستحقاق القادم للجلسة، ثم عند كل تجديد.',
  handoverNote: 'ما لم يتم ذلك، يبقى المسؤول السابق هو من يدفع.',
  handoverTag: 'انتقال المسؤولية',
  handoverInvoices: 'وتنتقل إليك أيضًا هذه المدفوعات القادمة:',
  subscribe: 'اشترك',
  dialogTitle: 'اختر طريقة الخصم',
  day: 'يوم الخصم',
  continue: 'متابعة',
  failure: 'تعذّر فتح الاشتراك',
  plans: { '4weeks': 'الدفع كل 4 أسابيع', monthly: 'خصم شهري في تاريخ ثابت' },
};

/**
 * The button's verb stands without its noun, which handoverTitle does name, so it is understood
 * from the card around it. The reader is addressed with the polite form, as in French.
 */
const ru: Textes = {
  handoverTitle: 'Оформите подписку, чтобы платить за сессию',
  title: 'Подключите автоматическое списание',
  explanation: 'Сегодня списания нет: первое будет в следующий срок оплаты сессии, затем при каждом продлении.',
  handoverNote: 'Пока это не сделано, платит прежний плательщик.',
  handoverTag: 'Смена плательщика',
  handoverInvoices: 'Эти предстоящие платежи тоже перейдут к вам:',
  subscribe: 'Оформить',
  dialogTitle: 'Выберите способ списания',
  day: 'День списания',
  continue: 'Продолжить',
  failure: 'Не удалось открыть оформление подписки',
  plans: { '4weeks': 'Оплата каждые 4 недели', monthly: 'Ежемесячное списание в определённый день' },
};

/**
 * Speaks to the reader informally ("Suscríbete", "Elige"), and the Spanish plan descriptions below
 * do the same; a new text should keep to that form.
 */
const es: Textes = {
  handoverTitle: 'Suscríbete para ser quien paga la sesión',
  title: 'Activa el cobro automático',
  explanation:
    'Hoy no se cobra nada: el primer cobro será en el próximo vencimiento de la sesión y después en cada renovación.',
  handoverNote: 'Mientras no se haga, sigue pagando la persona anterior.',
  handoverTag: 'Relevo de pago',
  handoverInvoices: 'Estos próximos pagos también correrán a tu cargo:',
  subscribe: 'Suscribirse',
  dialogTitle: 'Elige la forma de cobro',
  day: 'Día del cobro',
  continue: 'Continuar',
  failure: 'No se pudo abrir la suscripción',
  plans: { '4weeks': 'Pago cada 4 semanas', monthly: 'Cobro mensual en una fecha fija' },
};

/**
 * The Record type asks for an entry for each Langue, so a lookup with the app's language needs no
 * fallback.
 */
export const SESSION_PAYER_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };

/**
 * The texts go by position: French, English, Arabic, Russian, Spanish. All are strings, so two in
 * the wrong order would still compile and show the wrong language. The monthly text also warns of
 * the gap between sessions and charges and of a possible last charge after a stop; the user reads
 * it before choosing.
 */
const PLAN_DESCRIPTIONS: Record<PlanType, FiveLangLabel> = {
  '4weeks': fiveLangs(
    'Paiement toutes les 4 semaines : vous êtes prélevé à chaque renouvellement de session. Chaque prélèvement correspond exactement à une nouvelle session de 4 semaines — vos paiements et vos sessions restent synchronisés.',
    'Payment every 4 weeks: you are charged at each session renewal. Each charge matches exactly one new 4-week session — your payments and your sessions stay in step.',
    'الدفع كل 4 أسابيع: يُخصم منك عند كل تجديد للجلسة. كل خصم يقابل تمامًا جلسة جديدة من 4 أسابيع — فتبقى مدفوعاتك وجلساتك متزامنة.',
    'Оплата каждые 4 недели: списание происходит при каждом продлении сессии. Каждое списание точно соответствует новой сессии из 4 недель — ваши платежи и сессии идут вместе.',
    'Pago cada 4 semanas: se te cobra en cada renovación de la sesión. Cada cobro corresponde exactamente a una nueva sesión de 4 semanas: tus pagos y tus sesiones van a la par.',
  ),
  monthly: fiveLangs(
    "Prélèvement mensuel à date fixe : votre prélèvement sera effectué chaque mois à la date choisie. Cette date peut être différente de la date de renouvellement de votre session de 4 semaines. Il peut donc y avoir un décalage entre vos sessions et vos prélèvements. Si vous arrêtez votre abonnement alors qu'une session a déjà été effectuée mais n'a pas encore été prélevée, un dernier prélèvement pourra être effectué afin de régulariser cette session.",
    'Monthly charge on a fixed date: you are charged each month on the chosen date. This date may differ from the renewal date of your 4-week session, so there may be a gap between your sessions and your charges. If you stop your subscription when a session has already taken place but has not been charged yet, one last charge may be taken to settle that session.',
    'خصم شهري في تاريخ ثابت: يُخصم منك كل شهر في التاريخ المختار. قد يختلف هذا التاريخ عن تاريخ تجديد جلستك ذات الأسابيع الأربعة، فقد يكون هناك فارق بين جلساتك والخصومات. وإذا أوقفت اشتراكك بعد جلسة أُنجزت ولم تُخصم بعد، فقد يتم خصم أخير لتسوية تلك الجلسة.',
    'Ежемесячное списание в определённый день: деньги списываются каждый месяц в выбранный день. Он может не совпадать с датой продления вашей 4-недельной сессии, поэтому между сессиями и списаниями возможно расхождение. Если вы остановите подписку, когда сессия уже прошла, но ещё не оплачена, может быть сделано последнее списание за неё.',
    'Cobro mensual en una fecha fija: se te cobra cada mes en la fecha elegida. Esta fecha puede ser distinta de la de renovación de tu sesión de 4 semanas, así que puede haber un desfase entre tus sesiones y tus cobros. Si detienes tu suscripción cuando una sesión ya se ha dado pero aún no se ha cobrado, podrá hacerse un último cobro para regularizarla.',
  ),
};

/**
 * Gives the hint shown under a plan's title in the charge dialog. The language is typed as any
 * string, so the compiler does not stop an unknown code here; what comes back for one is up to
 * textPicker.
 */
export function planDescription(plan: PlanType, lang: string): string {
  return textPicker(PLAN_DESCRIPTIONS[plan], lang);
}
