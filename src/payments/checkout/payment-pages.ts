import { jetonAcces } from '../../core/client/access-token';
import { askSite } from '../../core/client/ask-site';
import { mayBeDone, refusal, siteFailure } from '../../core/client/failure';
import { askForPage, type SitePage } from '../../core/client/site-page';
import type { Langue } from '../../l10n/langue';
import { SITE_BUREAU } from '../../phone/site-addresses';
import { PAYMENTS_TEXTS } from '../invoices/payments-texts';
import type { PlanType } from '../subscriptions/subscriptions-service';
import { CHECKOUT_TEXTS } from './checkout-texts';

export const PAYMENT_METHODS = ['stripe', 'paypal', 'wise'] as const;
export type PaymentMethod = (typeof PAYMENT_METHODS)[number];

// The amount is the site's own: it is only told what is paid. Each gives the address of the next page.

/** An invoice; by card, in the rhythm chosen for what follows. */
export async function invoicePage(
  method: PaymentMethod,
  invoice: { paymentId: string; locale: Langue; planType?: PlanType },
): Promise<SitePage> {
  const sansRaison = `Erreur ${method}`;
  const { paymentId, locale } = invoice;
  if (method !== 'wise') {
    return askForPage(`/api/${method}/checkout`, invoice, sansRaison, CHECKOUT_TEXTS[locale].noUrl);
  }
  const reponse = await askSite('POST', '/api/wise/instructions', { paymentId, locale });
  if (!reponse.ok || reponse.answer.error) return siteFailure(reponse, sansRaison);
  return { success: true, url: `${SITE_BUREAU}/${locale}/wise-instructions/${paymentId}` };
}

/** A card subscription that waits for its first payment. */
export function subscriptionPage(subscriptionId: string, locale: Langue): Promise<SitePage> {
  const t = PAYMENTS_TEXTS[locale];
  return askForPage('/api/stripe/subscription/checkout', { subscriptionId, locale }, t.cantStartSub);
}

/** Where the card of a subscription is changed. */
export async function cardPage(subscriptionId: string, locale: Langue): Promise<SitePage> {
  const t = PAYMENTS_TEXTS[locale];
  if (!(await jetonAcces())) return refusal(t.sessionExpired);
  const page = await askForPage('/api/stripe/portal', { subscriptionId, locale }, '');
  if (page.success || mayBeDone(page)) return page;
  return refusal(t.portalUnavailable + (page.error ? ` (${page.error})` : '.'));
}
