import { askSite } from '../../core/client/ask-site';
import { type Failure, refusal, siteFailure } from '../../core/client/failure';
import { formatTaille } from '../../core/files/file-size';
import { uploadToPlace } from '../../core/files/upload';
import type { SupportAttachment } from './attachments';

const MIB = 1024 * 1024;
const TAILLE_MAX_FICHIER = 25 * MIB;
export const TAILLE_MAX_PDF = 5 * MIB;
const TAILLE_MAX_IMAGE = 1.5 * MIB;
const DIMENSION_MAX_IMAGE = 1600;

type AttachmentCheck = { success: true; file: File } | Failure;

/** The file as it can be sent, photos made small enough; or why it can't. */
export async function checkSupportAttachment(file: File): Promise<AttachmentCheck> {
  const { name, type, size } = file;
  const refuse = (why: string) => refusal(`${name} : ${why}`);
  if (size > TAILLE_MAX_FICHIER) return refuse(`fichier trop volumineux (max ${formatTaille(TAILLE_MAX_FICHIER)}).`);
  if (type === 'application/pdf' || /\.pdf$/i.test(name)) {
    if (size > TAILLE_MAX_PDF) return refuse(`PDF trop volumineux (max ${formatTaille(TAILLE_MAX_PDF)}).`);
    return { success: true, file };
  }
  // Some phones name no type for their own photos.
  if (!type.startsWith('image/') && !/\.hei[cf]$/i.test(name)) {
    return refuse('format non accepté (photos JPEG/PNG/WebP ou PDF).');
  }
  try {
    const photo = await compressSupportPhoto(file);
    if (photo.size > TAILLE_MAX_IMAGE) return refuse('image trop volumineuse même compressée.');
    return { success: true, file: photo };
  } catch {
    return refuse('image illisible.');
  }
}

async function compressSupportPhoto(file: File): Promise<File> {
  if (file.size <= TAILLE_MAX_IMAGE && /^image\/(jpeg|webp)$/.test(file.type)) return file;
  const picture = await createImageBitmap(file);
  const scale = Math.min(1, DIMENSION_MAX_IMAGE / Math.max(picture.width, picture.height));
  const [width, height] = [picture.width, picture.height].map((side) => Math.max(1, Math.round(side * scale)));
  const canvas = new OffscreenCanvas(width!, height!);
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'white'; // what is transparent would else turn black
  context.fillRect(0, 0, width!, height!);
  context.drawImage(picture, 0, 0, width!, height!);
  picture.close();
  let jpeg: Blob;
  let quality = 0.82;
  do {
    jpeg = await canvas.convertToBlob({ type: 'image/jpeg', quality });
    quality -= 0.12;
  } while (jpeg.size > TAILLE_MAX_IMAGE && quality > 0.33);
  const name = file.name.replace(/\.[^.]*$/, '') || 'photo';
  return new File([jpeg], `${name}.jpg`, { type: 'image/jpeg' });
}

/** Sends a file for a message that is still being written. */
export async function uploadSupportAttachment(
  file: File,
): Promise<{ success: true; attachment: SupportAttachment } | Failure> {
  const checked = await checkSupportAttachment(file);
  if (!checked.success) return checked;
  const { name, type, size } = checked.file;
  const place = await askSite('POST', '/api/support/upload', { filename: name, contentType: type, size });
  if (!place.ok) return siteFailure(place, `Envoi refusé (${place.status})`);
  const sent = await uploadToPlace(place, checked.file, 'support-attachments');
  return sent.success ? { success: true, attachment: { url: sent.url, name, type, size } } : sent;
}
