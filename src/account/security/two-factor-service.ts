import { renewAfterRefusal } from '../../core/client/access-token';
import { sansRelache } from '../../core/client/essential-code';
import { Failed, type Failure } from '../../core/client/failure';
import type { Result } from '../../core/client/query';
import { authFailure } from './auth-failure';

/** The sign-in client is heavy, and few come here. */
const sesFacteurs = sansRelache(() =>
  import('../../core/auth/account-client').then(({ authClient }) => authClient.mfa),
);

export interface MfaFactor {
  id: string;
  factor_type: string;
  status: string;
  friendly_name?: string;
}

export interface TotpEnrollment {
  factorId: string;
  /** The address of a picture. */
  qrCode: string;
  secret: string;
}

/** Rejects when they could not be read. */
export async function listMfaFactors(): Promise<MfaFactor[]> {
  const { data, error } = await (await sesFacteurs()).listFactors();
  if (error) throw new Failed(authFailure(error) as Failure);
  return data.all;
}

export const activeFactor = (factors: readonly MfaFactor[]) =>
  factors.find(({ status, factor_type }) => status === 'verified' && factor_type === 'totp');

/** Begins a factor that counts once its first code is verified. Those begun before and given up go. */
export async function enrollTotp(
  friendlyName = 'Nuvrel Authenticator',
): Promise<{ success: true; data: TotpEnrollment } | Failure<string>> {
  const mfa = await sesFacteurs();
  for (const { id, status } of await listMfaFactors()) {
    if (status !== 'verified') await mfa.unenroll({ factorId: id });
  }
  // Without an issuer the authenticator shows the service's address.
  const { data, error } = await mfa.enroll({ factorType: 'totp', friendlyName, issuer: 'Nuvrel' });
  if (error) return authFailure(error);
  return { success: true, data: { factorId: data.id, qrCode: data.totp.qr_code, secret: data.totp.secret } };
}

/** From now on each sign-in asks for a code. */
export async function verifyTotpCode(factorId: string, code: string): Promise<Result<string>> {
  const mfa = await sesFacteurs();
  const { error } = await mfa.challengeAndVerify({ factorId, code });
  if (!error) return { success: true };
  // Its answer may have been lost, this time or the last: the factor then counts, and the session has to follow.
  const factors = await listMfaFactors().catch(() => []);
  if (activeFactor(factors)?.id !== factorId) return authFailure(error);
  // The lost answer held the session's new token, and the old one may end it: the same code gives another.
  const again = await mfa.challengeAndVerify({ factorId, code });
  if (again.error) await renewAfterRefusal();
  return { success: true };
}

export async function unenrollMfaFactor(factorId: string): Promise<Result<string>> {
  const { error } = await (await sesFacteurs()).unenroll({ factorId });
  return !error || error.code === 'mfa_factor_not_found' ? { success: true } : authFailure(error);
}
