import { trueNow } from '../time/true-time';

/** The end of September in Paris: from then on nobody is shown a Zoom address. */
export const FIN_CONTACT_ZOOM = '2026-09-30T22:00:00.000Z';

export function contactZoomVisible(maintenant = new Date(trueNow())): boolean {
  return maintenant.getTime() < Date.parse(FIN_CONTACT_ZOOM);
}
