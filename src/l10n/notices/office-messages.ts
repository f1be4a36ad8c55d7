/*
 * Translates messages written by the office, where known sentences may be mixed with free text.
 * The title is matched against one table and each body line against another, both through
 * `translate`, so one unknown line does not stop its neighbours from being translated. Lines that
 * no rule takes are kept as typed, and the result is labelled with the reader's language only if
 * something really changed. Rules here have four entries, French, English, Arabic and Russian, and
 * therefore no language outside those may reach `translate`.
 */
import { translate, type LangueTraduite, type Rule } from './forms';
import { MOTS_DES_NOTICES } from './vocabulary';

// The office writes to Arabic, English and Russian readers in their language; Spanish readers get the French.
type LangueBureau = Exclude<LangueTraduite, 'es'>;

/**
 * Guards the four-entry rules below as well as narrowing the type. `translate` picks a rendering
 * by the language's index in LANGUES_APPLI, and Spanish would point past the end of a rule,
 * leaving `render` with undefined. Accepting another language here requires a rendering at the
 * matching index in every rule of both tables.
 */
function langueBureauTraduite(lang: string): lang is LangueBureau {
  return lang === 'en' || lang === 'ar' || lang === 'ru';
}

/**
 * Titles hold no slot or optional part, so each one matches only a title with exactly the same
 * text, accents and capitals included. The French is written with straight apostrophes because the
 * line is normalised to them before it is compared; a form typed with ’ would never match.
 */
export const REGLES_TITRE_BUREAU: readonly Rule[] = [
  [
    "Changement exceptionnel d'horaire",
    'Exceptional schedule change',
    'تغيير استثنائي في الموعد',
    'Разовое изменение расписания',
  ],
  [
    'Cours avancé de 15 minutes',
    'Lesson brought forward by 15 minutes',
    'تقديم الحصة 15 دقيقة',
    'Урок перенесён на 15 минут раньше',
  ],
  [
    'Cours retardé de 15 minutes',
    'Lesson delayed by 15 minutes',
    'تأخير الحصة 15 دقيقة',
    'Урок перенесён на 15 минут позже',
  ],
  ['Votre cours est reporté', 'Your lesson is postponed', 'تم تأجيل حصتك', 'Ваш урок перенесён'],
  ['Absence de votre professeur', "Your teacher's absence", 'غياب أستاذك', 'Отсутствие вашего преподавателя'],
  ['Information importante', 'Important information', 'معلومة مهمة', 'Важная информация'],
  [
    '⚠️ Alerte : compte en attente de paiement',
    '⚠️ Alert: account awaiting payment',
    '⚠️ تنبيه: الحساب في انتظار الدفع',
    '⚠️ Внимание: счёт ожидает оплаты',
  ],
  ["Vacances de l'institut", 'Institute holidays', 'عطلة المعهد', 'Каникулы института'],
  [
    "Information importante concernant votre demande d'arrêt",
    'Important information about your stop request',
    'معلومة مهمة بخصوص طلب التوقف',
    'Важная информация о вашей заявке на прекращение занятий',
  ],
];

/**
 * Each rule must take a whole trimmed line. "Votre cours du lundi 1er mars à 14h00 est reporté."
 * gives date "lundi 1er mars" and heure "14h00", each then put into the language by the treatment
 * of its name. The closing dates are called debut and fin because two slots of one name would
 * overwrite each other, and `:date` lends them the date treatment. Parts without a number follow
 * the French order; Arabic puts the verb before the date, hence ⟨2:…⟩ for "avancé|retardé" and
 * ⟨1:…⟩ for the optional date.
 */
export const REGLES_CORPS_BUREAU: readonly Rule[] = [
  ['As salam alaykom,', 'As salam alaykom,', 'السلام عليكم ورحمة الله،', 'Ас-саляму алейкум,'],
  ["L'équipe de l'Institut Nuvrel", 'The Nuvrel Institute team', 'فريق معهد نوفريل', 'Команда института Нуврел'],
  ['BarakAllahu fikom.', 'BarakAllahu fikom.', 'بارك الله فيكم.', 'БаракАллаху фикум.'],
  [
    'Nous ⟨vous informons|tenons à vous informer⟩ que votre cours du {date} à {heure} est exceptionnellement déplacé.',
    'We inform you that your lesson of {date} at {heure} is exceptionally moved.',
    'نعلمكم بأن حصتكم يوم {date} الساعة {heure} قد نُقلت بصفة استثنائية.',
    'Сообщаем, что ваш урок {date} в {heure} разово перенесён.',
  ],
  ['Ancien horaire : {valeur}', 'Previous time: {valeur}', 'الموعد السابق: {valeur}', 'Прежнее время: {valeur}'],
  ['Nouvel horaire : {valeur}', 'New time: {valeur}', 'الموعد الجديد: {valeur}', 'Новое время: {valeur}'],
  ['Nouvelle date : {date}', 'New date: {date}', 'التاريخ الجديد: {date}', 'Новая дата: {date}'],
  [
    "Si ce changement n'est pas possible pour vous, merci de nous contacter via le support.",
    'If this change is not possible for you, please contact us through the support.',
    'إذا لم يكن هذا التغيير ممكنًا لكم، فالرجاء التواصل معنا عبر الدعم.',
    'Если это изменение вам не подходит, свяжитесь с нами через поддержку.',
  ],
  [
    'Nous tenons à vous informer que, dû à la prière en Égypte, votre cours⟨ du {date}⟩ a été ⟨avancé|retardé⟩ de 15 minutes.',
    'We inform you that, because of the prayer in Egypt, your lesson⟨ of {date}⟩ has been ⟨brought forward|delayed⟩ by 15 minutes.',
    'نعلمكم بأنه بسبب الصلاة في مصر، تم ⟨2:تقديم|تأخير⟩ حصتكم⟨1: يوم {date}⟩ بمقدار 15 دقيقة.',
    'Сообщаем, что из-за молитвы в Египте ваш урок⟨ {date}⟩ перенесён на 15 минут ⟨раньше|позже⟩.',
  ],
  [
    'Votre cours du {date} à {heure} est reporté.',
    'Your lesson of {date} at {heure} is postponed.',
    'تم تأجيل حصتكم يوم {date} الساعة {heure}.',
    'Ваш урок {date} в {heure} перенесён.',
  ],
  [
    'Si cette date ne vous convient pas, contactez-nous via le support.',
    'If this date does not suit you, contact us through the support.',
    'إذا لم يناسبكم هذا التاريخ، فتواصلوا معنا عبر الدعم.',
    'Если эта дата вам не подходит, свяжитесь с нами через поддержку.',
  ],
  [
    'Nous sommes désolés, mais votre professeur sera absent le {date}.',
    'We are sorry, but your teacher will be absent on {date}.',
    'نعتذر، سيكون أستاذكم غائبًا يوم {date}.',
    'К сожалению, ваш преподаватель будет отсутствовать {date}.',
  ],
  [
    'Le cours est automatiquement reprogrammé en fin de session.',
    'The lesson is automatically rescheduled at the end of the session.',
    'تتم إعادة برمجة الحصة تلقائيًا في نهاية الجلسة.',
    'Урок автоматически переносится на конец сессии.',
  ],
  [
    'Vous avez toujours la possibilité de le programmer à une autre date, si vous le souhaitez, directement depuis votre compte.',
    'You can still schedule it on another date, if you wish, directly from your account.',
    'يمكنكم دائمًا برمجتها في تاريخ آخر، إن شئتم، مباشرة من حسابكم.',
    'При желании вы можете назначить его на другую дату прямо из своего аккаунта.',
  ],
  [
    "Nous tenons à attirer votre attention sur le fait que votre compte est actuellement en attente de paiement. Merci de régulariser votre situation dans les meilleurs délais afin d'éviter la suspension de votre session.",
    'We would like to draw your attention to the fact that your account is currently awaiting payment. Please settle your situation as soon as possible to avoid the suspension of your session.',
    'نلفت انتباهكم إلى أن حسابكم في انتظار الدفع حاليًا. يرجى تسوية وضعكم في أقرب وقت لتفادي تعليق جلستكم.',
    'Обращаем ваше внимание: ваш счёт ожидает оплаты. Пожалуйста, урегулируйте ситуацию как можно скорее, чтобы избежать приостановки сессии.',
  ],
  [
    "Si vous rencontrez des difficultés particulières, n'hésitez pas à nous contacter afin que nous puissions trouver ensemble une solution adaptée.",
    'If you are facing particular difficulties, do not hesitate to contact us so that we can find a suitable solution together.',
    'إذا كنتم تواجهون صعوبات خاصة، فلا تترددوا في التواصل معنا لنجد معًا حلاً مناسبًا.',
    'Если у вас возникли особые трудности, свяжитесь с нами — вместе мы найдём подходящее решение.',
  ],
  [
    "L'institut sera fermé du {debut} au {fin}.",
    'The institute will be closed from {debut:date} to {fin:date}.',
    'سيكون المعهد مغلقًا من {debut:date} إلى {fin:date}.',
    'Институт будет закрыт с {debut:date} по {fin:date}.',
  ],
  [
    'Les cours reprendront le {date}.',
    'Lessons will resume on {date}.',
    'تستأنف الدروس يوم {date}.',
    'Занятия возобновятся {date}.',
  ],
  // The letter to a student who has asked to stop.
  [
    "Nous avons bien pris en compte votre demande d'arrêt et nous sommes sincèrement désolés de votre départ.",
    'We have duly taken note of your stop request, and we are sincerely sorry to see you leave.',
    'لقد أخذنا طلب توقفكم بعين الاعتبار، ونأسف بصدق لمغادرتكم.',
    'Мы приняли к сведению вашу заявку на прекращение занятий и искренне сожалеем о вашем уходе.',
  ],
  [
    "Nous espérons que cette décision n'est pas liée à une négligence de notre part, à une difficulté rencontrée au sein de notre institut ou à un problème avec votre professeur.",
    'We hope this decision is not due to any negligence on our part, to a difficulty you encountered at our institute, or to a problem with your teacher.',
    'نأمل ألا يكون هذا القرار ناتجًا عن تقصير من جانبنا، أو عن صعوبة واجهتموها في معهدنا، أو عن مشكلة مع أستاذكم.',
    'Надеемся, что это решение не связано с небрежностью с нашей стороны, с трудностями, с которыми вы столкнулись в нашем институте, или с проблемой с вашим преподавателем.',
  ],
  [
    "Afin de nous permettre de mieux comprendre votre décision et d'améliorer continuellement la qualité de notre enseignement et de notre accompagnement, nous vous serions reconnaissants de bien vouloir nous indiquer la raison de votre arrêt.",
    'To help us better understand your decision and continuously improve the quality of our teaching and support, we would be grateful if you could tell us the reason why you are stopping.',
    'ولكي نفهم قراركم بشكل أفضل ونواصل تحسين جودة تعليمنا ومرافقتنا، نكون ممتنين لو تفضلتم بإخبارنا بسبب توقفكم.',
    'Чтобы лучше понять ваше решение и постоянно повышать качество нашего обучения и сопровождения, мы будем признательны, если вы сообщите нам причину прекращения занятий.',
  ],
  [
    "Votre retour est important pour nous et nous aidera à identifier d'éventuelles difficultés afin d'y remédier.",
    'Your feedback is important to us and will help us identify any difficulties so that we can address them.',
    'رأيكم مهم بالنسبة إلينا، وسيساعدنا على تحديد الصعوبات المحتملة من أجل معالجتها.',
    'Ваш отзыв важен для нас и поможет нам выявить возможные трудности, чтобы их устранить.',
  ],
  [
    'Nous vous remercions par avance pour votre réponse et pour la confiance que vous nous avez accordée.',
    'Thank you in advance for your reply and for the trust you have placed in us.',
    'نشكركم مسبقًا على ردكم وعلى الثقة التي منحتمونا إياها.',
    'Заранее благодарим вас за ответ и за оказанное нам доверие.',
  ],
  ["L'équipe Nuvrel", 'The Nuvrel team', 'فريق نوفريل', 'Команда Нуврел'],
];

/** One line of a message: as the rule that is the whole line says, else as written. */
function traduireLigneBureau(ligne: string, lang: LangueBureau, regles: readonly Rule[]): string {
  // Spaces around a sentence must not prevent a match, so a translated line loses them while an
  // unknown one is returned with them. This copy also serves as the source of the slots: they are
  // cut from it at positions found in the normalised text, which works because one apostrophe
  // replaces one character. A replacement of another length would shift every slot after it.
  const texte = ligne.trim();
  // Blank lines separate paragraphs and go back unchanged, without trying the rules.
  if (!texte) return ligne;
  // Both apostrophes are typed; what the slots hold keeps its own.
  return translate(regles, texte.replaceAll('’', "'"), lang, MOTS_DES_NOTICES, texte) ?? ligne;
}

/**
 * An office message with the lines that the app knows in the reader's language, and the language that it is then in:
 * the reader's as soon as one line is.
 */
export function translateOfficeMessage<M extends { title: string; body: string }>(
  message: M,
  sourceLang: string,
  uiLang: string,
): M & { lang: string } {
  // French, Spanish and unknown interface languages stop here, as does a message already in the
  // reader's language. Past this point sourceLang is not used to choose rules: the forms are
  // French whatever it says, so lines in another language simply match nothing.
  if (!langueBureauTraduite(uiLang) || uiLang === sourceLang) return { ...message, lang: sourceLang };
  const title = traduireLigneBureau(message.title, uiLang, REGLES_TITRE_BUREAU);
  // Splitting on both kinds of line end keeps a stray \r out of the lines that are returned as
  // typed. The array is kept for the comparison by rank below.
  const lignes = message.body.split(/\r?\n/);
  // A sentence is recognised only when it stands on a single line; one broken over two lines is
  // not put back together.
  const traduites = lignes.map((ligne) => traduireLigneBureau(ligne, uiLang, REGLES_CORPS_BUREAU));
  // Compares the texts, not whether a rule matched. A message whose only known line is "As salam
  // alaykom," is identical in English, so it keeps its source language.
  if (title === message.title && traduites.every((ligne, rang) => ligne === lignes[rang])) {
    // Returns the body as it came, with its own line ends, which the join below would turn into
    // \n.
    return { ...message, lang: sourceLang };
  }
  // Other fields, such as an id, pass through the spread; title, body and lang must come after it
  // to replace the old values. The label covers the whole message, even where some lines are still
  // as the office wrote them.
  return { ...message, title, body: traduites.join('\n'), lang: uiLang };
}
