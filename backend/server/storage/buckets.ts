import { Refusal } from '../http';

interface Rule {
  types: RegExp;
  maxBytes?: number;
  /** Not for students and parents. */
  teachers?: true;
}

const MIB = 1024 * 1024;
const ANY: Rule = { types: /^/ };
const PDF = /^application\/pdf$/;
// A drawing in SVG can carry a script that would run on the app's own address.
const PHOTO = /^image\/(?!svg)/;

const TYPES: Record<string, string> = {
  pdf: 'application/pdf',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  heic: 'image/heic',
  heif: 'image/heif',
  gif: 'image/gif',
  doc: 'application/msword',
  docx: 'application/vnd.openxmlformats-officedocument.wordprocessingml.document',
  odt: 'application/vnd.oasis.opendocument.text',
  rtf: 'application/rtf',
  txt: 'text/plain',
  xls: 'application/vnd.ms-excel',
  xlsx: 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet',
  ppt: 'application/vnd.ms-powerpoint',
  pptx: 'application/vnd.openxmlformats-officedocument.presentationml.presentation',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  wav: 'audio/wav',
  ogg: 'audio/ogg',
  aac: 'audio/aac',
};

const DOCUMENT = new RegExp(`^audio/|^(${Object.values(TYPES).map(escaped).join('|')}|text/rtf)$`);

function escaped(type: string): string {
  return type.replace(/[.+]/g, '\\$&');
}

/** Public buckets are the office's; files reach a private one through an upload slot of the site. */
export const BUCKETS: Record<string, { public: boolean; rules: Rule[] }> = {
  'book-files': { public: true, rules: [ANY] },
  'book-covers': { public: true, rules: [ANY] },
  'appli-bureau': { public: true, rules: [ANY] },
  'homework-submissions': {
    public: false,
    rules: [
      { types: PDF, maxBytes: 20 * MIB },
      { types: PHOTO, maxBytes: 20 * MIB },
      { types: DOCUMENT, maxBytes: 20 * MIB, teachers: true },
    ],
  },
  corrections: { public: false, rules: [{ types: PDF }] },
  'support-attachments': {
    public: false,
    rules: [
      { types: PDF, maxBytes: 5 * MIB },
      { types: /^image\/(jpeg|png|webp|heic|heif)$/, maxBytes: 1.5 * MIB },
    ],
  },
};

/** Some phones name no type for a photo: then the file's name tells it. */
export function contentTypeOf(given: string, filename = ''): string {
  const type = given.split(';')[0]!.trim().toLowerCase();
  if (type && type !== 'application/octet-stream') return type;
  return TYPES[filename.split('.').pop()!.toLowerCase()] ?? 'application/octet-stream';
}

export function extensionOf(type: string): string {
  const known = Object.entries(TYPES).find(([, name]) => name === type);
  return (
    known?.[0] ??
    (type
      .split('/')
      .pop()!
      .replace(/[^a-z\d]/g, '') ||
      'bin')
  );
}

/** Refuses what the bucket doesn't take from this owner. */
export function checkFile(bucket: string, file: { type: string; size: number; fromStudent: boolean }): void {
  const rules = BUCKETS[bucket]?.rules.filter(
    (rule) => rule.types.test(file.type) && !(rule.teachers && file.fromStudent),
  );
  if (!rules) throw new Refusal(404, 'Bucket not found', 'Dossier inconnu');
  if (rules.length === 0) throw new Refusal(415, 'invalid_mime_type', 'Format de fichier non accepté');
  if (!rules.some((rule) => file.size <= (rule.maxBytes ?? Infinity))) {
    throw new Refusal(413, 'Payload too large', 'Fichier trop lourd');
  }
}
