/** The name by which a file is told from the others; none where it is an id that nobody can tell from another. */
export function fileLabel(storedUrl: string): string {
  const name = storedUrl.split('?')[0]!.split('/').pop() || 'fichier';
  let read = name;
  try {
    read = decodeURIComponent(name);
  } catch {
    // A name with a stray "%" stays as it is.
  }
  return UUID.test(read) ? '' : read.slice(-60);
}

const UUID = /^[\da-f]{8}(-[\da-f]{4}){3}-[\da-f]{12}/i;

export function isPdf(address: string): boolean {
  return /\.pdf$/i.test(address.split(/[?#]/)[0]!);
}
