import { isKnown } from '../../../src/core/files/file-types';
import { Refusal } from '../http';

interface Rule {
  types: RegExp;
  maxBytes?: number;
  /** Not for students and parents. */
  teachers?: true;
}

const MIB = 1024 * 1024;
const PDF = /^application\/pdf$/;
const PHOTO = /^image\//;
const ANY = /^/;

/** Public buckets are the office's; files reach a private one through an upload slot of the site. */
export const BUCKETS: Record<string, { public: boolean; rules: Rule[]; maxAge?: number }> = {
  'book-files': { public: true, rules: [{ types: ANY }], maxAge: 3600 },
  'book-covers': { public: true, rules: [{ types: ANY }], maxAge: 3600 },
  'appli-bureau': { public: true, rules: [{ types: ANY }] }, // says which version is the newest: always asked again
  'homework-submissions': {
    public: false,
    rules: [
      { types: PDF, maxBytes: 20 * MIB },
      { types: PHOTO, maxBytes: 20 * MIB },
      { types: ANY, maxBytes: 20 * MIB, teachers: true },
    ],
  },
  corrections: { public: false, rules: [{ types: PDF }] },
  'support-attachments': {
    public: false,
    rules: [
      { types: PDF, maxBytes: 5 * MIB },
      { types: /^image\/(jpe?g|png|webp|heic|heif)$/, maxBytes: 1.5 * MIB },
    ],
  },
};

/** Refuses what the bucket doesn't take from this owner. */
export function checkFile(bucket: string, file: { type: string; size: number; fromStudent: boolean }): void {
  const place = BUCKETS[bucket];
  if (!place?.rules) throw new Refusal(404, 'Bucket not found', 'Dossier inconnu');
  const rules = place.rules.filter((rule) => rule.types.test(file.type) && !(rule.teachers && file.fromStudent));
  if (rules.length === 0 || !(place.public || isKnown(file.type))) {
    throw new Refusal(415, 'invalid_mime_type', 'Format de fichier non accepté');
  }
  if (!rules.some((rule) => file.size <= (rule.maxBytes ?? Infinity))) {
    throw new Refusal(413, 'Payload too large', 'Fichier trop lourd');
  }
}
