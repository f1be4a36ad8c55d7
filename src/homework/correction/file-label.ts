/** The name by which a file is told from the others. */
export function fileLabel(storedUrl: string): string {
  const name = storedUrl.split('?')[0]!.split('/').pop() || 'fichier';
  let read = name;
  try {
    read = decodeURIComponent(name);
  } catch {
    // A name with a stray "%" stays as it is.
  }
  return read.slice(-60);
}

export function isPdf(address: string): boolean {
  return /\.pdf$/i.test(address.split(/[?#]/)[0]!);
}
