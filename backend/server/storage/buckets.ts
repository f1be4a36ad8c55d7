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

/**
 * The types that people hand in, with the endings of their files: the first one is given to new files. A browser may
 * show these on the app's own address, so nothing that can carry a script stands here: no web page, no drawing in SVG.
 */
const TYPES = new Map(
  Object.entries({
    'application/pdf': 'pdf',
    'image/jpeg': 'jpg jpeg',
    'image/jpg': 'jpg',
    'image/png': 'png',
    'image/webp': 'webp',
    'image/heic': 'heic',
    'image/heif': 'heif',
    'image/gif': 'gif',
    'image/avif': 'avif',
    'image/bmp': 'bmp',
    'image/tiff': 'tiff tif',
    'application/msword': 'doc',
    'application/vnd.openxmlformats-officedocument.wordprocessingml.document': 'docx',
    'application/vnd.oasis.opendocument.text': 'odt',
    'application/rtf': 'rtf',
    'text/rtf': 'rtf',
    'text/plain': 'txt',
    'application/vnd.ms-excel': 'xls',
    'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet': 'xlsx',
    'application/vnd.ms-powerpoint': 'ppt',
    'application/vnd.openxmlformats-officedocument.presentationml.presentation': 'pptx',
    'audio/mpeg': 'mp3',
    'audio/mp3': 'mp3',
    'audio/mp4': 'm4a',
    'audio/x-m4a': 'm4a',
    'audio/wav': 'wav',
    'audio/x-wav': 'wav',
    'audio/wave': 'wav',
    'audio/ogg': 'ogg oga opus',
    'audio/opus': 'opus',
    'audio/aac': 'aac',
    'audio/webm': 'weba',
    'audio/flac': 'flac',
    'audio/x-flac': 'flac',
    'audio/amr': 'amr',
    'audio/3gpp': '3gp',
    'audio/x-ms-wma': 'wma',
    'audio/aiff': 'aiff aif',
    'audio/x-aiff': 'aiff',
    'audio/x-caf': 'caf',
  }).map(([type, endings]) => [type, endings.split(' ')]),
);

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

/** Some phones name no type for a photo, or one of their own: then the file's name tells it. */
export function contentTypeOf(given: string, filename = ''): string {
  const type = given.split(';')[0]!.trim().toLowerCase();
  if (isKnown(type)) return type;
  const ending = filename.split('.').pop()!.toLowerCase();
  for (const [known, endings] of TYPES) if (endings.includes(ending)) return known;
  return type || 'application/octet-stream';
}

export const isKnown = (type: string) => TYPES.has(type);

export const endingOf = (type: string) => TYPES.get(type)?.[0] ?? 'bin';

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
