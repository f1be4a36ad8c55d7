import { contentTypeOf, endingOf, isKnown } from '../core/files/file-types';

/** In a file system 255 bytes, of which an Arabic letter takes two. */
const LONGEST = 80;

/** Under which a phone can store a file. By the ending it finds the app that opens it. */
export function nameForPhone({ name, type }: Pick<File, 'name' | 'type'>): string {
  const safe = name.replace(/[\\/:*?"<>|#\p{Cc}]+/gu, '_').replace(/^\.+/, '') || 'document';
  const kind = contentTypeOf(type, safe);
  const whole = isKnown(contentTypeOf('', safe)) || !isKnown(kind) ? safe : `${safe}.${endingOf(kind)}`;
  return whole.slice(-LONGEST).replace(/\.\w+$/, (ending) => ending.toLowerCase());
}
