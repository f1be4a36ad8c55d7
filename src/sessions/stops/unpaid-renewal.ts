/*
 * Keeps the explanation of why an unpaid renewed session blocks a pause or a stop, and hands it
 * out in one language as plain text. The same string serves as the refusal of a stop request and
 * as the body of the on-screen notice.
 */
import { fiveLangs, textPicker } from '../../l10n/langue';

/** Two paragraphs, with an empty line between them. */
const UNPAID_RENEWAL_TEXTS = fiveLangs(
  `Votre session a été automatiquement renouvelée, mais elle n'est pas encore payée. Vous devez d'abord procéder au paiement de cette session avant de pouvoir effectuer une demande de pause ou d'arrêt.

Aucune demande de pause ou d'arrêt ne pourra être acceptée tant que la session renouvelée n'aura pas été entièrement payée.`,
  `Your session was renewed automatically, but it has not been paid yet. You first have to pay for this session before you can ask for a pause or a stop.

No request for a pause or a stop can be accepted until the renewed session has been paid in full.`,
  `تم تجديد جلستك تلقائيًا، لكنها لم تُدفع بعد. عليك أولًا دفع هذه الجلسة قبل أن تتمكن من طلب إيقاف مؤقت أو إنهاء.

لا يمكن قبول أي طلب إيقاف مؤقت أو إنهاء ما لم تُدفع الجلسة المجددة بالكامل.`,
  `Ваша сессия была автоматически продлена, но ещё не оплачена. Прежде чем запросить паузу или остановку, нужно оплатить эту сессию.

Ни один запрос на паузу или остановку не будет принят, пока продлённая сессия не оплачена полностью.`,
  `Tu sesión se ha renovado automáticamente, pero todavía no está pagada. Primero tienes que pagar esta sesión para poder solicitar una pausa o una baja.

No se podrá aceptar ninguna solicitud de pausa o de baja hasta que la sesión renovada esté pagada por completo.`,
);

/**
 * The notice splits the result at "\n\n" and leaves out the first paragraph for readers who do not
 * pay. The blank line must therefore stay truly empty, and the second paragraph must make sense
 * alone.
 */
export function unpaidRenewalText(lang?: string): string {
  return textPicker(UNPAID_RENEWAL_TEXTS, lang);
}
