import { decodedPart } from '../../core/text/web-address';

/** The name by which a file is told from the others; none where it is an id that nobody can tell from another. */
export function fileLabel(storedUrl: string): string {
  const name = decodedPart(storedUrl.split('?')[0]!.split('/').pop() || 'fichier');
  return UUID.test(name) ? '' : name.slice(-60);
}

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/i;

export function isPdf(address: string): boolean {
  return /\.pdf$/i.test(address.split(/[?#]/)[0]!);
}
