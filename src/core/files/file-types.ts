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
