/** The parts of an address of the web; null for anything else, which is neither opened nor shown. */
export function webAddress(address: string | null | undefined): URL | null {
  try {
    const url = new URL(address ?? '');
    return /^https?:$/.test(url.protocol) ? url : null;
  } catch {
    return null;
  }
}

/** A part of an address, read; one with a stray "%" stays as it is. */
export function decodedPart(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}
