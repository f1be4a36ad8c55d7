/*
 * Turns an office's weekly hours and its next opening into the sentences shown to users in five
 * languages. Day names come from formatting fixed dates and are joined with commas and a
 * conjunction; the opening-hours lines add the hours, padded to two digits. Reopening texts take
 * the instant from nextOfficeOpening and print it in the reference time zone, whatever zone the
 * device is in. When no opening is found, the texts built on it become shorter or empty instead of
 * naming a day. An office's own closed message is returned only when it differs from the built-in
 * ones.
 */
import { FUSEAU_REFERENCE } from '../../core/time/paris';
import { trueNow } from '../../core/time/true-time';
import { dateFormat } from '../../l10n/dates';
import { type Langue, textPicker } from '../../l10n/langue';
import { nextOfficeOpening, officeDays, type OfficeHours } from './office-hours';
import { CLOSED_NOTICE_TEXTS } from './office-texts';

/**
 * Two formatters keyed by length; dayName picks one with its length argument, whose type is
 * derived from these keys.
 */
const WEEKDAY = { long: dateFormat({ weekday: 'long' }), short: dateFormat({ weekday: 'short' }) };

/** "samedi" and "Sam" for 6; Arabic has no short names. */
function dayName(day: number, lang: Langue, length: keyof typeof WEEKDAY): string {
  // Days count from 0 for Sunday, so 0 gives 2023-01-01 and 6 gives 2023-01-07, a Saturday. The
  // fixed zero before the digit works because day + 1 stays between 1 and 7.
  const name = WEEKDAY[length](`2023-01-0${day + 1}`, lang); // that month began on a Sunday
  // Short names lose the abbreviation dot and gain a capital, so "sam." becomes "Sam". Long names
  // keep the case the locale gives them, and callers capitalise where they need it.
  return length === 'long' ? name : capital(name.replace('.', ''));
}

/**
 * Only the first character changes, so a whole joined list can be passed in; an empty text stays
 * empty.
 */
const capital = (text: string) => text.charAt(0).toUpperCase() + text.slice(1);
const twoDigits = (hour: number) => String(hour).padStart(2, '0');

/**
 * The spaces belong to each conjunction because join adds none. The Arabic one has no space after
 * it, as that word is written attached to the next.
 */
const AND: Record<Langue, string> = { fr: ' et ', en: ' and ', ar: ' و', ru: ' и ', es: ' y ' };

export function joinWithConjunction(items: readonly string[], lang: Langue): string {
  // Everything but the last item is joined by commas, with the Arabic comma for Arabic. The
  // conjunction then attaches the last one, so three items give "a, b et c".
  const first = items.slice(0, -1).join(lang === 'ar' ? '، ' : ', ');
  // A list of one has an empty first part, which filter(Boolean) drops, so a single day comes back
  // without a conjunction. An empty list gives an empty string.
  return [first, ...items.slice(-1)].filter(Boolean).join(AND[lang]);
}

/**
 * The Russian word for closed carries its colon here, because formatOpeningHours puts just a space
 * between that word and the days.
 */
const SUMMARY: Record<Langue, { open: string; closed: string; everyDay: string; noDay: string }> = {
  fr: { open: 'Ouvert', closed: 'Fermé', everyDay: 'Tous les jours', noDay: 'Aucun jour' },
  en: { open: 'Open', closed: 'Closed', everyDay: 'every day', noDay: '' },
  ar: { open: 'مفتوح', closed: 'مغلق', everyDay: 'كل الأيام', noDay: '' },
  ru: { open: 'Открыто', closed: 'Закрыто:', everyDay: 'ежедневно', noDay: '' },
  es: { open: 'Abierto', closed: 'Cerrado', everyDay: 'todos los días', noDay: '' },
};

/** "Ouvert Sam, Dim, Lun, Mar, Mer · 08h-17h (heure de Paris) · Fermé Jeudi et Vendredi" */
export function formatOpeningHours(office: OfficeHours, lang: Langue = 'fr'): string {
  const { open, closed, everyDay, noDay } = SUMMARY[lang];
  const openDays = officeDays(office, true).map((day) => dayName(day, lang, 'short'));
  // Seven open days collapse into one phrase. With none, the joined list is empty and noDay takes
  // its place.
  const days = openDays.length === 7 ? everyDay : openDays.join(', ') || noDay;
  const [from, to] = [twoDigits(office.openHour), twoDigits(office.closeHour)];
  // Hours 8 and 17 read "08h-17h" in French and "08:00–17:00" elsewhere. The minutes are fixed
  // text, so the hours are expected to be whole numbers.
  const hours = lang === 'fr' ? `${from}h-${to}h` : `${from}:00–${to}:00`;
  const closedDays = officeDays(office, false).map((day) => dayName(day, lang, 'long'));
  // French capitalises each closed day and puts "et" between all of them; the other languages use
  // commas before the last.
  const rest = lang === 'fr' ? closedDays.map(capital).join(AND.fr) : joinWithConjunction(closedDays, lang);
  // Without a closed day rest is empty, and so is the third part; the filter below then removes it
  // together with its separator.
  const parts = [`${open} ${days}`, `${hours} (${CLOSED_NOTICE_TEXTS[lang].paris})`, rest && `${closed} ${rest}`];
  return parts.filter(Boolean).join(' · ');
}

/** "Samedi, dimanche, lundi, mardi et mercredi · 08h00–17h00 (heure de Paris)" */
export function formatOpeningHoursDetail(office: OfficeHours, lang: Langue = 'fr'): string {
  const days = joinWithConjunction(
    officeDays(office, true).map((day) => dayName(day, lang, 'long')),
    lang,
  );
  const colon = lang === 'fr' ? 'h' : ':';
  const hours = [office.openHour, office.closeHour].map((hour) => `${twoDigits(hour)}${colon}00`).join('–');
  // The capital goes on the joined list, not on each day, so only the first name changes: "Samedi,
  // dimanche et lundi".
  return `${lang === 'fr' || lang === 'es' ? capital(days) : days} · ${hours} (${CLOSED_NOTICE_TEXTS[lang].paris})`;
}

const CLOSED_ON: Record<Langue, string> = {
  fr: 'Fermé ',
  en: 'Closed on ',
  ar: 'مغلق: ',
  ru: 'Закрыто: ',
  es: 'Cerrado el ',
};

/** "Fermé le jeudi et le vendredi"; "" when it is open every day. */
export function formatClosedDaysLine(office: OfficeHours, lang: Langue = 'fr'): string {
  // The article is added to each day before joining, since French repeats it after the conjunction
  // too.
  const days = officeDays(office, false).map((day) => (lang === 'fr' ? 'le ' : '') + dayName(day, lang, 'long'));
  return days.length === 0 ? '' : CLOSED_ON[lang] + joinWithConjunction(days, lang);
}

const REOPENING: Record<Langue, [locale: string, at: string]> = {
  fr: ['fr-FR', ' à '],
  en: ['en-US', ' at '],
  ar: ['ar-EG', ' الساعة '],
  ru: ['ru-RU', ' в '],
  es: ['es-ES', ' a las '],
};
/**
 * timeZone is spread in last, so the options of a caller can't replace it. An opening at 08:00 in
 * the reference zone reads as 08:00 on a device set to another one.
 */
const paris = (date: Date, locale: string, options: Intl.DateTimeFormatOptions) =>
  new Intl.DateTimeFormat(locale, { ...options, timeZone: FUSEAU_REFERENCE }).format(date);

/** "samedi 20 décembre à 08h00" */
export function formatReopenDate(date: Date, lang: Langue = 'fr'): string {
  const [locale, at] = REOPENING[lang];
  const day = paris(date, locale, { weekday: 'long', day: '2-digit', month: 'long' });
  // English takes its date from en-US but its time from en-GB, which gives "17:00" where en-US
  // would give "05:00 PM".
  const time = paris(date, lang === 'en' ? 'en-GB' : locale, { hour: '2-digit', minute: '2-digit' });
  // French turns "08:00" into "08h00". The test is on the locale string, so it has to stay equal
  // to the one in REOPENING.
  return day + at + (locale === 'fr-FR' ? time.replace(':', 'h') : time);
}

/** "samedi 20 déc., 08:00" */
export function formatReopenDateTime(date: Date, lang: Langue = 'fr'): string {
  // Date and time come from a single formatter call here, so the locale itself decides the
  // punctuation between them and the kind of clock, unlike in formatReopenDate.
  return paris(date, REOPENING[lang][0], {
    weekday: 'long',
    day: '2-digit',
    month: 'short',
    hour: '2-digit',
    minute: '2-digit',
  });
}

/** "Réouverture : samedi 20 décembre à 08h00 (heure de Paris)"; "" when nobody knows the day. */
export function reopeningLine(office: OfficeHours, lang: Langue, now = new Date(trueNow())): string {
  // Renamed to note because paris is already the formatting function above.
  const { reopen, paris: note } = CLOSED_NOTICE_TEXTS[lang];
  const opening = nextOfficeOpening(office, now);
  return opening ? `${reopen} : ${formatReopenDate(opening, lang)} (${note})` : '';
}

/** What stands in the settings until an office writes words of its own. */
const BUILT_IN = new Set([
  'Le bureau est actuellement fermé. Nous reviendrons vers vous dès la prochaine ouverture.',
  'The office is currently closed. We will get back to you at the next opening.',
  'المكتب مغلق حالياً. سنعود إليك في وقت الفتح القادم.',
  `Le bureau est actuellement fermé.

Comment nous joindre :
📧 Par email : {email}
⏰ Ou pendant les heures d'ouverture : {horaires}

{reouverture}`,
  `The office is currently closed.

How to reach us:
📧 By email: {email}
⏰ Or during opening hours: {horaires}

{reouverture}`,
  `المكتب مغلق حالياً.

طرق التواصل معنا:
📧 عبر البريد الإلكتروني: {email}
⏰ أو خلال ساعات العمل: {horaires}

{reouverture}`,
  `Le bureau est actuellement fermé.

Cependant, vous pouvez tout de même nous envoyer un message. Celui-ci sera traité à partir du {date_reouverture}, à la réouverture du bureau.

Nous vous rappelons que toutes les demandes doivent être effectuées directement depuis votre compte étudiant (absence, modification de cours, demande d'arrêt, etc.).

Merci de votre compréhension.`,
]);

/** What the office itself says while it is closed, if anything. */
export function customClosedMessage(office: OfficeHours, lang: Langue = 'fr'): string | null {
  // An empty Russian message borrows the French one, so an untouched French built-in text also
  // counts as no message for Russian readers. No Spanish message is passed, and what Spanish
  // readers get is left to textPicker.
  const { closedMessageFr: fr, closedMessageEn: en, closedMessageAr: ar, closedMessageRu: ru } = office;
  const message = textPicker({ fr, en, ar, ru: ru || fr }, lang);
  // Normalised for the comparison only: a built-in text saved with \r\n line ends or outer spaces
  // would otherwise pass for the office's own words.
  const text = message.trim().replaceAll('\r\n', '\n');
  // Returns the message as it was stored, not the normalised copy, with placeholders such as
  // {email} still in it. A blank message gives null as well.
  return text && !BUILT_IN.has(text) ? message : null;
}

/** The last line names the day. */
const AUTO_REPLIES: Record<Langue, (reopening: string) => string> = {
  fr: (reopening: string) => `Le bureau est actuellement fermé.

✅ Votre message a bien été envoyé et sera lu à la prochaine ouverture du bureau.
Vous recevrez une réponse à partir du ${reopening}.`,
  en: (reopening: string) => `The office is currently closed.

✅ Your message has been sent and will be read at the next opening.
You will receive a reply from ${reopening}.`,
  ar: (reopening: string) => `المكتب مغلق حالياً.

✅ تم إرسال رسالتك وستُقرأ عند الفتح القادم للمكتب.
ستصلك إجابة ابتداءً من ${reopening}.`,
  ru: (reopening: string) => `Офис сейчас закрыт.

✅ Ваше сообщение отправлено и будет прочитано, как только офис откроется.
Ответ придёт после открытия: ${reopening}.`,
  es: (reopening: string) => `La secretaría está cerrada en este momento.

✅ Tu mensaje se ha enviado y se leerá en la próxima apertura de la secretaría.
Recibirás una respuesta a partir del ${reopening}.`,
};

/** The answer to what is sent to a closed office. */
export function closedAutoReply(office: OfficeHours, lang: Langue = 'fr', now = new Date(trueNow())): string {
  const opening = nextOfficeOpening(office, now);
  const reply = AUTO_REPLIES[lang](
    opening ? `${formatReopenDate(opening, lang)} (${CLOSED_NOTICE_TEXTS[lang].paris})` : '',
  );
  // Without an opening the reply was built with no day, so its last line is cut off at the final
  // line break. This works only while each text in AUTO_REPLIES keeps the day on a last line of
  // its own.
  return opening ? reply : reply.slice(0, reply.lastIndexOf('\n'));
}
