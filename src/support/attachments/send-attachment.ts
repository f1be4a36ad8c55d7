/*
 * Checks a chosen file and uploads it in two steps: the site is first asked for a place, then the
 * file is sent there. The first failure ends the path and is returned as a `Failure`. Photos may
 * be replaced by a redrawn file on the way, and everything after the check works with that one.
 */
import { askSite } from '../../core/client/ask-site';
import { type Failure, refusal, siteFailure } from '../../core/client/failure';
import { enFrancais, type RefusalCode } from '../../core/client/refusals';
import { formatTaille } from '../../core/files/file-size';
import { COTE_MESSAGE, PHOTO_MAX, redrawPhoto } from '../../core/files/redraw-photo';
import { uploadToPlace } from '../../core/files/upload';
import type { SupportAttachment } from './attachments';

const MIB = 1024 * 1024;
const TAILLE_MAX_FICHIER = 25 * MIB;
export const TAILLE_MAX_PDF = 5 * MIB;

type AttachmentCheck = { success: true; file: File } | Failure;

/** The file as it can be sent, photos made small enough; or why it can't. */
export async function checkSupportAttachment(file: File): Promise<AttachmentCheck> {
  const { name, type, size } = file;
  const refuse = (why: string, code: RefusalCode) => refusal(enFrancais(`${name} : ${why}`, code));
  if (size === 0) return refuse('fichier vide.', 'empty');
  // Comes before the PDF limit, so a PDF just over 25 MiB gets this message and not the one about
  // 5 MiB.
  if (size > TAILLE_MAX_FICHIER)
    return refuse(`fichier trop volumineux (max ${formatTaille(TAILLE_MAX_FICHIER)}).`, 'heavy');
  // The name counts too, as a file can come with an empty type.
  if (type === 'application/pdf' || /\.pdf$/i.test(name)) {
    if (size > TAILLE_MAX_PDF) return refuse(`PDF trop volumineux (max ${formatTaille(TAILLE_MAX_PDF)}).`, 'heavy');
    return { success: true, file };
  }
  // Some phones name no type for their own photos.
  if (!type.startsWith('image/') && !/\.hei[cf]$/i.test(name)) {
    return refuse('format non accepté (photos JPEG/PNG/WebP ou PDF).', 'wrong_kind');
  }
  try {
    // A JPEG or WebP of at most `PHOTO_MAX` goes out untouched. Other images, such as a small PNG
    // or a 10-byte HEIC, are redrawn whatever their size.
    const legere = size <= PHOTO_MAX && /^image\/(jpeg|webp)$/.test(type);
    const photo = legere ? file : await redrawPhoto(file, COTE_MESSAGE);
    if (photo.size > PHOTO_MAX) return refuse('image trop volumineuse même compressée.', 'heavy');
    return { success: true, file: photo };
  } catch {
    // Turns a failed redraw into a refusal, so callers have one kind of result to handle.
    return refuse('image illisible.', 'unreadable');
  }
}

/** Sends a file for a message that is still being written. */
export async function uploadSupportAttachment(
  file: File,
): Promise<{ success: true; attachment: SupportAttachment } | Failure> {
  const checked = await checkSupportAttachment(file);
  if (!checked.success) return checked;
  // Taken from the checked file, not from `file`: a redrawn photo differs in size, and the request
  // and the stored attachment must describe what is sent.
  const { name, type, size } = checked.file;
  const place = await askSite('POST', '/api/support/upload', { filename: name, contentType: type, size });
  if (!place.ok) return siteFailure(place, `Envoi refusé (${place.status})`);
  const sent = await uploadToPlace(place, checked.file, 'support-attachments');
  return sent.success ? { success: true, attachment: { url: sent.url, name, type, size } } : sent;
}
