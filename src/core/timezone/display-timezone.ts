/*
 * Chooses the zone in which a person reads times, and writes zones out as labels. Zones from a
 * profile or a device pass one check, which turns blank or unknown names into null, so that the
 * next choice applies; Paris is the last resort. The labels take the offset at a given moment, by
 * default the corrected present.
 */
import { estDuBureau } from '../auth/auth-user';
import { decalageUtcMinutes, FUSEAU_REFERENCE, hhmm } from '../time/paris';
import { trueNow } from '../time/true-time';

export interface DisplayTimezone {
  tz: string;
  /** True exactly when tz is Paris. */
  isReference: boolean;
  source: 'reference' | 'profile' | 'device';
}

interface Personne {
  role?: string | null;
  profileTimezone?: string | null;
}

export function fuseauAppareil(): string {
  try {
    return new Intl.DateTimeFormat().resolvedOptions().timeZone || FUSEAU_REFERENCE;
  } catch {
    return FUSEAU_REFERENCE;
  }
}

/**
 * `Intl.DateTimeFormat` throws a RangeError for a zone it doesn't know; the object itself is of no
 * interest.
 */
function fuseauConnu(zone: string): boolean {
  try {
    return Boolean(new Intl.DateTimeFormat('en-US', { timeZone: zone }));
  } catch {
    return false;
  }
}

/** Zones of profiles are free text: one that no clock knows counts as none, or every date of the screen would fail. */
function fuseauUtilisable(zone: string | null | undefined): string | null {
  const nom = zone?.trim();
  return nom && fuseauConnu(nom) ? nom : null;
}

export function estFuseauReference(zone: string | null | undefined): boolean {
  return zone === FUSEAU_REFERENCE;
}

/**
 * Here the profile goes before the device for everyone outside the office, not just for teachers.
 */
export function fuseauUtilisateur({ role, profileTimezone }: Personne): string {
  return estDuBureau(role) ? FUSEAU_REFERENCE : (fuseauUtilisable(profileTimezone) ?? fuseauAppareil());
}

/** The office sees Paris time; teachers the zone of their profile, everybody else that of the device. */
export function resolveDisplayTimezone({
  role,
  profileTimezone,
  deviceTimezone,
}: Personne & { deviceTimezone?: string | null }): DisplayTimezone {
  const fuseau = (tz: string, source: DisplayTimezone['source']) => ({
    tz,
    isReference: estFuseauReference(tz),
    source,
  });
  if (estDuBureau(role)) return fuseau(FUSEAU_REFERENCE, 'reference');
  const zones = { profile: fuseauUtilisable(profileTimezone), device: fuseauUtilisable(deviceTimezone) };
  for (const source of role === 'teacher' ? (['profile', 'device'] as const) : (['device', 'profile'] as const)) {
    if (zones[source]) return fuseau(zones[source], source);
  }
  return fuseau(FUSEAU_REFERENCE, 'reference');
}

/** "UTC-05:00" */
export function libelleDecalageUtc(zone: string, maintenant = new Date(trueNow())): string {
  if (!fuseauConnu(zone)) return 'UTC';
  const decalage = decalageUtcMinutes(zone, maintenant);
  // The sign is set apart before the division: -210 minutes gives 210, so 3 and 30, where rounding
  // -3.5 down would give -4.
  const minutes = Math.abs(decalage);
  return `UTC${decalage < 0 ? '-' : '+'}${hhmm(Math.floor(minutes / 60), minutes % 60)}`;
}

/** "New York (UTC-05:00)" */
export function libelleFuseau(zone: string, maintenant = new Date(trueNow())): string {
  // The last part names the city: "America/Argentina/Buenos_Aires" becomes "Buenos Aires".
  const ville = (zone.split('/').at(-1) || zone).replaceAll('_', ' ');
  return `${ville} (${libelleDecalageUtc(zone, maintenant)})`;
}
