/** How many bytes a value of each type takes in Exif data. */
const SIZES = [0, 1, 1, 2, 4, 8, 1, 1, 2, 4, 8, 4, 8];
/** Leads to the coordinates. */
const PLACE = 0x8825;

/** Exif data begin so in a picture of any kind. */
const EXIF = /II\*\0|MM\0\*/g;
/** Coordinates as text: in the picture's description, or in the short film that phones put behind a photo. */
const IN_WORDS = /(GPS\w*\s*=\s*["']|<[\w-]+:GPS\w*>)[\w.,:/ +-]+|[+-]\d\d\.\d{2,}[+-]\d{3}\.\d{2,}/gi;

/** The same picture without the place where it was taken: children send photos from home. It stays turned as it was. */
export async function withoutPlace(picture: Blob): Promise<Blob> {
  const bytes = new Uint8Array(await picture.arrayBuffer());
  const text = new TextDecoder('latin1').decode(bytes); // a character for each byte
  for (const { index } of text.matchAll(EXIF)) {
    try {
      emptyPlace(bytes, index);
    } catch {
      // Dots of the picture that look like it.
    }
  }
  for (const { 0: found, 1: name = '', index } of text.matchAll(IN_WORDS)) {
    bytes.fill(0x20, index + name.length, index + found.length);
  }
  const isPng = text.startsWith('PNG', 1);
  return new Blob(isPng ? [...partsOfPng(bytes)] : [bytes], { type: picture.type });
}

function emptyPlace(bytes: Uint8Array, start: number): void {
  const view = new DataView(bytes.buffer, start);
  const little = bytes[start] === 0x49;
  const short = (at: number) => view.getUint16(at, little);
  const long = (at: number) => view.getUint32(at, little);
  /** Each says what it is, its type, how many values, and the value or where it stands. */
  const entriesOf = (list: number) => Array.from({ length: short(list) }, (_, i) => list + 2 + 12 * i);

  const seen = new Set([0]);
  for (let list = long(4); !seen.has(list); list = long(list + 2 + 12 * short(list))) {
    seen.add(list);
    for (const entry of entriesOf(list).filter((one) => short(one) === PLACE)) {
      const place = long(entry + 8);
      for (const one of entriesOf(place)) {
        const size = (SIZES[short(one + 2)] ?? 0) * long(one + 4);
        const value = start + long(one + 8);
        if (size > 4) bytes.fill(0, value, value + size);
        bytes.fill(0, start + one, start + one + 12);
      }
      view.setUint16(place, 0);
    }
  }
}

/** Without its texts, which may be compressed; each part ends with its sum, which has to be right. */
function* partsOfPng(bytes: Uint8Array<ArrayBuffer>) {
  const view = new DataView(bytes.buffer);
  yield bytes.subarray(0, 8);
  for (let start = 8, end = 8; start + 12 <= bytes.length; start = end) {
    end = start + 12 + view.getUint32(start);
    const name = String.fromCharCode(...bytes.subarray(start + 4, start + 8));
    if (['tEXt', 'zTXt', 'iTXt'].includes(name)) continue;
    if (name === 'eXIf') view.setUint32(end - 4, sumOf(bytes.subarray(start + 4, end - 4)));
    yield bytes.subarray(start, end);
  }
}

/** CRC-32 */
function sumOf(bytes: Uint8Array): number {
  let sum = -1;
  for (const byte of bytes) {
    sum ^= byte;
    for (let bit = 0; bit < 8; bit++) sum = (sum >>> 1) ^ (sum & 1 && 0xedb88320);
  }
  return ~sum;
}
