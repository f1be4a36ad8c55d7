/*
 * Holds the words of the payment dialog in five languages, one table for each. The French table
 * sets the shape, the other four have to match it, and CHECKOUT_TEXTS joins them by language code.
 * CheckoutDialog picks its table by the app's language, hands plans to PlanChoice and reads
 * methods by payment method.
 */
import type { Langue } from '../../l10n/langue';

/**
 * The keys under methods are values of PaymentMethod, by which MethodButton looks up its title and
 * hint, so they cannot be renamed here alone. The monthly hint offers the days 1-28, which every
 * month has, February included.
 */
const fr = {
  title: 'Choisir le mode de paiement',
  amountDue: 'Montant à régler :',
  cycle: "Cycle de prélèvement de l'abonnement",
  plans: {
    '4weeks': {
      title: 'Toutes les 4 semaines',
      hint: 'Aligné sur le rythme des sessions — prélèvement à chaque renouvellement.',
    },
    monthly: {
      title: 'Tous les mois à date fixe',
      hint: 'Prélevé une fois par mois — vous choisirez le jour du prélèvement (1-28) sur la page de paiement, il devient la date de référence des prélèvements suivants.',
    },
  },
  continue: 'Continuer vers le paiement sécurisé',
  fees: 'frais',
  amount: 'Montant :',
  paypalFees: 'frais PayPal',
  secure: 'Tous les paiements sont sécurisés et chiffrés.',
  noUrl: 'URL de paiement manquante',
  methods: {
    stripe: { title: 'Carte bancaire', hint: 'Visa, Mastercard, AmEx · paiement immédiat sécurisé' },
    paypal: { title: 'PayPal', hint: 'Compte PayPal ou carte · sans saisie de coordonnées' },
    wise: { title: 'Virement bancaire', hint: 'IBAN Wise · validation sous 1-2 jours ouvrés' },
  },
};
/**
 * Without "as const" the texts widen to string, so a translation may use other words but needs the
 * same keys; one left out or added does not compile.
 */
type Textes = typeof fr;

/**
 * Nothing falls back to French here, so the table has to be complete. The texts amount and
 * amountDue bring their own colon, since the dialog adds none before the figure.
 */
const en: Textes = {
  title: 'Choose how to pay',
  amountDue: 'Amount to pay :',
  cycle: 'Billing cycle of the subscription',
  plans: {
    '4weeks': { title: 'Every 4 weeks', hint: 'In step with the sessions — charged at each renewal.' },
    monthly: {
      title: 'Every month on a fixed date',
      hint: 'Charged once a month — you choose the day of the charge (1-28) on the payment page; later charges follow it.',
    },
  },
  continue: 'Continue to secure payment',
  fees: 'fee',
  amount: 'Amount :',
  paypalFees: 'PayPal fee',
  secure: 'All payments are secure and encrypted.',
  noUrl: 'The payment address is missing',
  methods: {
    stripe: { title: 'Bank card', hint: 'Visa, Mastercard, AmEx · immediate secure payment' },
    paypal: { title: 'PayPal', hint: 'PayPal account or card · no details to type' },
    wise: { title: 'Bank transfer', hint: 'Wise IBAN · confirmed within 1-2 working days' },
  },
};

/**
 * Ranges are written in words, "من 1 إلى 28", because digits joined by a hyphen can be displayed
 * the other way round in right-to-left text.
 */
const ar: Textes = {
  title: 'اختر طريقة الدفع',
  amountDue: 'المبلغ المطلوب :',
  cycle: 'دورة خصم الاشتراك',
  plans: {
    '4weeks': { title: 'كل 4 أسابيع', hint: 'متزامن مع الجلسات — يُخصم عند كل تجديد.' },
    monthly: {
      title: 'كل شهر في تاريخ ثابت',
      hint: 'يُخصم مرة في الشهر — تختار يوم الخصم (من 1 إلى 28) في صفحة الدفع، ويصبح تاريخ الخصومات التالية.',
    },
  },
  continue: 'المتابعة إلى الدفع الآمن',
  fees: 'رسوم',
  amount: 'المبلغ :',
  paypalFees: 'رسوم PayPal',
  secure: 'جميع المدفوعات آمنة ومشفَّرة.',
  noUrl: 'عنوان صفحة الدفع مفقود',
  methods: {
    stripe: { title: 'بطاقة بنكية', hint: 'Visa وMastercard وAmEx · دفع فوري آمن' },
    paypal: { title: 'PayPal', hint: 'حساب PayPal أو بطاقة · دون إدخال بيانات' },
    wise: { title: 'تحويل بنكي', hint: 'IBAN من Wise · تأكيد خلال يوم أو يومي عمل' },
  },
};

/**
 * The two fee texts stand in different places: fees after the rate beside the price, as in "+3%
 * комиссия", and paypalFees inside the sum, before the rate in brackets.
 */
const ru: Textes = {
  title: 'Выберите способ оплаты',
  amountDue: 'Сумма к оплате :',
  cycle: 'Периодичность списаний подписки',
  plans: {
    '4weeks': { title: 'Каждые 4 недели', hint: 'В ритме сессий — списание при каждом продлении.' },
    monthly: {
      title: 'Каждый месяц в определённый день',
      hint: 'Списание раз в месяц — день списания (1-28) вы выберете на странице оплаты, по нему пойдут следующие списания.',
    },
  },
  continue: 'Перейти к защищённой оплате',
  fees: 'комиссия',
  amount: 'Сумма :',
  paypalFees: 'комиссия PayPal',
  secure: 'Все платежи защищены и зашифрованы.',
  noUrl: 'Нет адреса страницы оплаты',
  methods: {
    stripe: { title: 'Банковская карта', hint: 'Visa, Mastercard, AmEx · мгновенная защищённая оплата' },
    paypal: { title: 'PayPal', hint: 'Счёт PayPal или карта · без ввода данных' },
    wise: { title: 'Банковский перевод', hint: 'IBAN Wise · подтверждение за 1-2 рабочих дня' },
  },
};

/**
 * The dialog writes the second colon of the sum itself, as in "comisión de PayPal (3%) :", so
 * paypalFees ends without one.
 */
const es: Textes = {
  title: 'Elige la forma de pago',
  amountDue: 'Importe a pagar :',
  cycle: 'Ciclo de cobro de la suscripción',
  plans: {
    '4weeks': { title: 'Cada 4 semanas', hint: 'Al ritmo de las sesiones — se cobra en cada renovación.' },
    monthly: {
      title: 'Cada mes en una fecha fija',
      hint: 'Se cobra una vez al mes — eliges el día del cobro (1-28) en la página de pago, y será la fecha de los cobros siguientes.',
    },
  },
  continue: 'Continuar al pago seguro',
  fees: 'comisión',
  amount: 'Importe :',
  paypalFees: 'comisión de PayPal',
  secure: 'Todos los pagos son seguros y están cifrados.',
  noUrl: 'Falta la dirección de pago',
  methods: {
    stripe: { title: 'Tarjeta bancaria', hint: 'Visa, Mastercard, AmEx · pago inmediato y seguro' },
    paypal: { title: 'PayPal', hint: 'Cuenta de PayPal o tarjeta · sin escribir datos' },
    wise: { title: 'Transferencia bancaria', hint: 'IBAN de Wise · validación en 1-2 días laborables' },
  },
};

/**
 * Record asks for a table for each Langue: a lookup by the app's language needs no check for
 * undefined, and a new language does not compile until its table is added.
 */
export const CHECKOUT_TEXTS: Record<Langue, Textes> = { fr, en, ar, ru, es };
