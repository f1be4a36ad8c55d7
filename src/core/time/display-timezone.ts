/*
 * Describes the time zone in which a person sees times: the zone, whether it is the reference one,
 * and whether it came from the reference, the profile or the device.
 */
import type { Role } from '../auth/auth-user';

export interface DisplayTimezone {
  tz: string;
  /** True exactly when tz is Paris. */
  isReference: boolean;
  source: 'reference' | 'profile' | 'device';
}

interface Personne {
  /**
   * Any text is accepted, so the compiler won't catch an unknown role.
   */
  role?: Role | string | null;
  profileTimezone?: string | null;
}

export function fuseauAppareil(): string {
  throw new Error('…');
}

export function fuseauUtilisateur(personne: Personne): string {
  throw new Error('…');
}

export function estFuseauReference(zone: string | null | undefined): boolean {
  throw new Error('…');
}

export function resolveDisplayTimezone(personne: Personne & { deviceTimezone?: string | null }): DisplayTimezone {
  throw new Error('…');
}

export function timezoneLabel(fuseau: Pick<DisplayTimezone, 'isReference'>, lang: string): string {
  throw new Error('…');
}

export function libelleDecalageUtc(zone: string, maintenant = new Date()): string {
  throw new Error('…');
}

export function libelleFuseau(zone: string, maintenant = new Date()): string {
  throw new Error('…');
}
