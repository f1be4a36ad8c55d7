/*
 * Throws on every call, so a caller never gets a zone.
 */
import type { DisplayTimezone } from './display-timezone';

export function useDisplayTimezone(): DisplayTimezone {
  throw new Error('…');
}
