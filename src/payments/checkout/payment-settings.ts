/*
 * Reads two single-row settings, in both cases the row with id 1, and fills in fallback values
 * where the row or a usable value is absent. The fee goes through the query cache and is kept for
 * five minutes; the transfer settings are read at each call. A failed read ends in defaults in
 * both loaders, so the result alone doesn't show whether the database answered.
 */
import { backendClient } from '../../core/backend-client';
import { dedupeFetch, invalidateDedupe } from '../../core/cache/query-cache';
import { lignesOuEchec } from '../../core/client/read-rows';

export interface PaymentSettings {
  /** What PayPal takes, in per cent. */
  paypalFeePct: number;
  updatedAt: string | null;
}

export const DEFAULT_PAYMENT_SETTINGS: PaymentSettings = { paypalFeePct: 7.5, updatedAt: null };

const CINQ_MINUTES = 5 * 60_000;
const CLE = 'payment-settings:';

/** The last known ones, or the usual fee, where they could not be read. `force` reads them anew. */
export function loadPaymentSettings(force = false): Promise<PaymentSettings> {
  // Has to come before the fetch, under the same key, or an answer kept from the last five minutes
  // could serve a forced call.
  if (force) invalidateDedupe(CLE);
  // The catch stands outside the cached call, so the default goes to the caller and isn't what
  // `lireReglages` hands to the cache.
  return dedupeFetch(CLE, lireReglages, CINQ_MINUTES).catch(() => DEFAULT_PAYMENT_SETTINGS);
}

async function lireReglages(): Promise<PaymentSettings> {
  const [ligne] = await lignesOuEchec(
    backendClient.from('payment_settings').select('paypal_fee_pct, updated_at').eq('id', 1),
  );
  if (!ligne) throw new Error('payment_settings: no row');
  const { paypal_fee_pct: frais, updated_at: updatedAt } = ligne;
  // Only a number counts: 0 stays 0, while null or the text '5' gives 7.5.
  return { paypalFeePct: typeof frais === 'number' ? frais : DEFAULT_PAYMENT_SETTINGS.paypalFeePct, updatedAt };
}

/** How the centre takes bank transfers. */
export interface WiseSettings {
  isEnabled: boolean;
  iban: string | null;
  bic: string | null;
  beneficiaryName: string | null;
  beneficiaryAddress: string | null;
  bankName: string | null;
  bankAddress: string | null;
  defaultCurrency: string;
  referencePrefix: string;
  paymentDelayDays: number;
  amountTolerancePct: number;
  instructionsNote: string | null;
  updatedAt: string | null;
}

/** Transfers are off unless they could be read as on. */
export async function loadWiseSettings(): Promise<WiseSettings> {
  const [ligne] = await lignesOuEchec<Record<string, unknown>>(
    backendClient.from('wise_settings').select('*').eq('id', 1),
  ).catch(() => []);
  const texte = (colonne: string) => (ligne?.[colonne] as string | null | undefined) ?? null;
  // `||` replaces empty and zero values too: an empty currency becomes EUR, a delay of 0 becomes 7
  // days.
  return {
    isEnabled: Boolean(ligne?.is_enabled),
    iban: texte('iban'),
    bic: texte('bic'),
    beneficiaryName: texte('beneficiary_name'),
    beneficiaryAddress: texte('beneficiary_address'),
    bankName: texte('bank_name'),
    bankAddress: texte('bank_address'),
    defaultCurrency: texte('default_currency') || 'EUR',
    referencePrefix: texte('reference_prefix') || 'NVR',
    paymentDelayDays: Number(ligne?.payment_delay_days) || 7,
    amountTolerancePct: Number(ligne?.amount_tolerance_pct) || 0,
    instructionsNote: texte('instructions_note'),
    updatedAt: texte('updated_at'),
  };
}
