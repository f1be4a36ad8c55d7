import { createHmac, randomBytes, timingSafeEqual } from 'node:crypto';
import { renderSVG } from 'uqr';

// RFC 6238 as every authenticator app speaks it: SHA-1, six digits, steps of 30 seconds.
const STEP_MS = 30_000;
const ALPHABET = 'ABCDEFGHIJKLMNOPQRSTUVWXYZ234567';

/** 160 random bits in base 32, as a person can type them. */
export function newTotpSecret(): string {
  return Array.from(randomBytes(32), (byte) => ALPHABET[byte % 32]).join('');
}

export function totpCode(secret: string, now: number): string {
  return codeOfStep(secret, Math.floor(now / STEP_MS));
}

/** Whether a code is that of the present time step, or of a neighbour for a clock that is a little off. */
export function isTotpCode(secret: string, code: string, now: number): boolean {
  if (!/^\d{6}$/.test(code)) return false;
  const present = Math.floor(now / STEP_MS);
  const same = (step: number) => timingSafeEqual(Buffer.from(codeOfStep(secret, step)), Buffer.from(code));
  return [present, present - 1, present + 1].some(same);
}

export function totpUri(secret: string, email: string): string {
  const query = new URLSearchParams({ secret, issuer: 'Nuvrel', algorithm: 'SHA1', digits: '6', period: '30' });
  return `otpauth://totp/Nuvrel:${encodeURIComponent(email)}?${query}`;
}

/** The address as an image for the authenticator app's camera. */
export function totpPicture(uri: string): string {
  // The client library puts the text into a data address, where a "#" would end it.
  return renderSVG(uri, { whiteColor: 'white', blackColor: 'black' });
}

function codeOfStep(secret: string, step: number): string {
  const counter = Buffer.alloc(8);
  counter.writeBigUInt64BE(BigInt(step));
  const mac = createHmac('sha1', fromBase32(secret)).update(counter).digest();
  const offset = mac.readUInt8(mac.length - 1) & 0xf;
  return String((mac.readUInt32BE(offset) & 0x7fffffff) % 1_000_000).padStart(6, '0');
}

function fromBase32(text: string): Buffer {
  const bits = Array.from(text, (letter) => ALPHABET.indexOf(letter).toString(2).padStart(5, '0')).join('');
  return Buffer.from(bits.match(/.{8}/g)?.map((byte) => Number.parseInt(byte, 2)) ?? []);
}
