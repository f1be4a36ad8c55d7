import { backendClient } from '../../core/backend-client';
import type { Result } from '../../core/client/query';
import { writeNow } from '../../core/client/write-now';
import { trueNow } from '../../core/time/true-time';

/** Without those that look alike on paper: O and 0, I and 1. */
const SYMBOLS = '23456789ABCDEFGHJKLMNPQRSTUVWXYZ';
const COUNT = 8;
const LENGTH = 10;

/** "K7M2Q-9XT4B": each gives back one lost phone. */
export function generateRecoveryCodes(count = COUNT): string[] {
  return Array.from({ length: count }, () => {
    const code = randomText(LENGTH);
    return `${code.slice(0, 5)}-${code.slice(5)}`;
  });
}

function randomText(length: number): string {
  // 32 of them: each comes as often as the others.
  return Array.from(crypto.getRandomValues(new Uint8Array(length)), (byte) => SYMBOLS[byte % 32]).join('');
}

/** "salt:hash", as the backend reads it when a code is used. */
async function hashOf(code: string): Promise<string> {
  const salt = randomText(16);
  const hash = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(salt + code));
  return `${salt}:${Array.from(new Uint8Array(hash), (byte) => byte.toString(16).padStart(2, '0')).join('')}`;
}

/** The codes themselves are kept nowhere: who reads the tables can't use them. */
export async function saveRecoveryCodes(userId: string, codes: readonly string[]): Promise<Result> {
  const recovery_codes = await Promise.all(codes.map(hashOf));
  const mfa_enabled_at = new Date(trueNow()).toISOString();
  return writeNow(backendClient.from('profiles').update({ recovery_codes, mfa_enabled_at }).eq('id', userId));
}
