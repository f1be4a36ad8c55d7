/*
 * Builds small pictures of several kinds by hand, each with a place and without, and expects
 * `withoutPlace` to turn the first into the second byte for byte. One Exif block, in either byte
 * order, is wrapped as the kind needs it; other cases carry coordinates as text.
 */
import { crc32 } from 'node:zlib';
import { expect, it } from 'vitest';
import { withoutPlace } from './without-place';

/** Numbers of one, two or four bytes. */
type Numbers = [bytes: number, value: number][];

/**
 * Positions count from the byte order mark: the list is at 8, its entries at 10 and 22, its end at
 * 34. The place therefore begins at 38, which the second entry holds.
 */
const TURNED: Numbers = [
  [2, 42],
  [4, 8],
  [2, 2],
  ...([
    [2, 0x112],
    [2, 3],
    [4, 1],
    [2, 6],
    [2, 0],
  ] as Numbers), // it lies on its side
  ...([
    [2, 0x8825],
    [2, 4],
    [4, 1],
    [4, 38],
  ] as Numbers),
  [4, 0],
];
/**
 * From 38, the list takes 2 + 2 × 12 + 4 = 30 bytes, so its values begin at 68. They are
 * fractions: 48/1, 51/1 and 2944/100 = 29.44.
 */
const PLACE: Numbers = [
  [2, 2],
  ...([
    [2, 1],
    [2, 2],
    [4, 2],
    [1, 0x4e],
    [3, 0],
  ] as Numbers), // north
  ...([
    [2, 2],
    [2, 5],
    [4, 3],
    [4, 68],
  ] as Numbers),
  [4, 0],
  ...[48, 1, 51, 1, 2944, 100].map((value): [number, number] => [4, value]),
];

function exif(order: 'II' | 'MM', withPlace: boolean): Buffer {
  // Without the place each number is zero, the count of entries too, but keeps its width: nothing
  // behind it moves.
  const place = PLACE.map(([bytes, value]): [number, number] => [bytes, withPlace ? value : 0]);
  const numbers = [...TURNED, ...place].map(([bytes, value]) => {
    const number = Buffer.alloc(bytes);
    if (order === 'II') number.writeUIntLE(value, 0, bytes);
    else number.writeUIntBE(value, 0, bytes);
    return number;
  });
  return Buffer.concat([Buffer.from(order), ...numbers]);
}

const bytes = (...parts: (string | Buffer)[]) =>
  Buffer.concat(parts.map((part) => (typeof part === 'string' ? Buffer.from(part, 'latin1') : part)));

function partOfPng(name: string, data: Buffer): Buffer {
  const [size, sum] = [Buffer.alloc(4), Buffer.alloc(4)];
  size.writeUInt32BE(data.length);
  // Covers name and data, not the size. It comes from zlib, so it also checks the sum that
  // `withoutPlace` works out itself.
  sum.writeUInt32BE(crc32(bytes(name, data)));
  return bytes(size, name, data, sum);
}

const inWords = (withPlace: boolean, latitude = withPlace ? '48,51.49N' : ' '.repeat(9)) =>
  bytes(`<rdf:Description exif:GPSLatitude="${latitude}"><exif:GPSLongitude>${latitude}</exif:GPSLongitude>`);

// In the JPEG, `II*\0 dots` only looks like Exif: ` dot`, read as a position, lies far behind the
// end, and these bytes must stay.
it.each<[string, (withPlace: boolean) => Buffer]>([
  ['a JPEG', (place) => bytes('\xff\xd8\xff\xe1\0\x64Exif\0\0', exif('MM', place), '\xff\xdaII*\0 dots')],
  ['a WebP', (place) => bytes('RIFF\0\0\0\0WEBPEXIF\x5c\0\0\0', exif('II', place))],
  ['a HEIC', (place) => bytes('\0\0\0\x18ftypheic', '\0\0\0\x06Exif\0\0', exif('MM', place), inWords(place))],
  ['a TIFF', (place) => exif('II', place)],
  ['a description', (place) => bytes('\xff\xd8\xff\xe1\0\x64http://ns.adobe.com/xap/1.0/\0', inWords(place))],
  ['a film behind the photo', (place) => bytes('\xff\xd9©xyz', place ? '+48.8577+002.3522/' : `${' '.repeat(17)}/`)],
  [
    'a PNG, with its texts',
    (place) =>
      bytes(
        '\x89PNG\r\n\x1a\n',
        partOfPng('eXIf', exif('MM', place)),
        place ? partOfPng('zTXt', inWords(place)) : '',
        partOfPng('IEND', bytes()),
      ),
  ],
])('%s loses the place and nothing else', async (_kind, picture) => {
  const sent = await withoutPlace(new Blob([new Uint8Array(picture(true))], { type: 'image/x' }));
  expect(sent.type).toBe('image/x');
  expect(Buffer.from(await sent.arrayBuffer()).toString('latin1')).toBe(picture(false).toString('latin1'));
});
