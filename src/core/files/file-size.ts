const KIO = 1024;
const MIO = KIO * KIO;

/** "512 o", "200 Ko", "1.5 Mo", in every language. */
export function formatTaille(octets: number): string {
  if (octets < KIO) return `${octets} o`;
  return octets < MIO ? `${Math.round(octets / KIO)} Ko` : `${(octets / MIO).toFixed(1)} Mo`;
}
