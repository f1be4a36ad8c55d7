import { createHash, createHmac, timingSafeEqual } from 'node:crypto';
import type { Claims } from '../context';

const HEADER = base64url({ alg: 'HS256', typ: 'JWT' });

function base64url(value: object): string {
  return Buffer.from(JSON.stringify(value)).toString('base64url');
}

function signatureOf(text: string, secret: string): Buffer {
  return createHmac('sha256', secret).update(text).digest();
}

/** A signed token of three parts; `exp` is in seconds. */
export function sign<T extends { exp: number }>(claims: T, secret: string): string {
  const text = `${HEADER}.${base64url(claims)}`;
  return `${text}.${signatureOf(text, secret).toString('base64url')}`;
}

/** What a token says, or null when it was not signed here or is past its time. */
export function unsign(token: string, secret: string, now: number): Record<string, unknown> | null {
  const [header, body, signature, ...more] = token.split('.');
  if (!header || !body || !signature || more.length > 0) return null;
  const given = Buffer.from(signature, 'base64url');
  const right = signatureOf(`${header}.${body}`, secret);
  if (given.length !== right.length || !timingSafeEqual(given, right)) return null;
  const claims = JSON.parse(Buffer.from(body, 'base64url').toString()) as Record<string, unknown>;
  return typeof claims.exp === 'number' && claims.exp * 1000 > now ? claims : null;
}

export function signToken(claims: Claims, secret: string): string {
  return sign(claims, secret);
}

/** The claims of an access token; null for every other one, also for the addresses of stored files. */
export function readToken(token: string, secret: string, now: number): Claims | null {
  const claims = unsign(token, secret, now);
  return claims?.role === 'authenticated' && typeof claims.sub === 'string' ? (claims as unknown as Claims) : null;
}

/** Random tokens are kept as hashes: who reads the tables can't use them. */
export function tokenHash(token: string): string {
  return createHash('sha256').update(token).digest('hex');
}
