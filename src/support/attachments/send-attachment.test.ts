import { expect, it } from 'vitest';
import { checkSupportAttachment } from './send-attachment';

const MIB = 1024 * 1024;

// A photo that has to be made smaller needs a browser: here it counts as one that can't be read.
it.each([
  ['a.jpg', 'image/jpeg', 1.5 * MIB, null],
  ['a.jpg', 'image/jpeg', 1.5 * MIB + 1, 'a.jpg : image illisible.'],
  ['b.HEIC', '', 10, 'b.HEIC : image illisible.'],
  ['c.pdf', '', 5 * MIB, null],
  ['c.pdf', 'application/pdf', 0, 'c.pdf : fichier vide.'],
  ['c.pdf', 'application/pdf', 5 * MIB + 1, 'c.pdf : PDF trop volumineux (max 5.0 Mo).'],
  ['c.pdf', 'application/pdf', 25 * MIB + 1, 'c.pdf : fichier trop volumineux (max 25.0 Mo).'],
  ['d.docx', 'application/msword', 10, 'd.docx : format non accepté (photos JPEG/PNG/WebP ou PDF).'],
])('%s (%s) of %i bytes', async (name, type, size, error) => {
  const checked = await checkSupportAttachment(new File([new Uint8Array(size)], name, { type }));
  expect(checked.success ? null : checked.error).toBe(error);
});
