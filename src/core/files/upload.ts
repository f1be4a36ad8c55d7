import { BACKEND_URL } from '../../settings';
import { jetonAcces } from '../client/access-token';
import { askSite, type SiteAnswer } from '../client/ask-site';
import { type Failure, failureOf, refusal, siteFailure } from '../client/failure';
import { enFrancais } from '../client/refusals';
import { FILE_LIMIT, timedFetch } from '../client/timed-request';
import { contentTypeOf } from './file-types';
import { COTE_PAGE, PHOTO_MAX, redrawPhoto } from './redraw-photo';
import { withoutPlace } from './without-place';

export type UploadResult = { success: true; url: string } | Failure;

/**
 * Sends a file to the place in the storage that the site has handed out for it, and gives the address to store: private
 * files are shown through `useSignataire`.
 *
 *   const place = await askSite('POST', '/api/corrections/upload', { studentId });
 *   const sent = place.ok ? await uploadToPlace(place, pdf, 'corrections') : …
 */
export async function uploadToPlace({ answer }: SiteAnswer, file: Blob, bucket: string): Promise<UploadResult> {
  const { path, token, publicUrl, signedUrl, bucket: given = bucket } = answer as Record<string, string | undefined>;
  const address =
    signedUrl || (path && token && `${BACKEND_URL}/storage/v1/object/upload/sign/${given}/${path}?token=${token}`);
  if (!address || !publicUrl) return refusal('');
  // Some phones name no type for a photo; the place has the right ending.
  const type = contentTypeOf(file.type, publicUrl);
  const failure = await put(address, file, type);
  return failure ?? { success: true, url: publicUrl };
}

/** Whoever sends a file, and wherever: a picture doesn't tell where it was taken. */
const asSent = (file: Blob, type: string) => (type.startsWith('image/') ? withoutPlace(file) : file);

/**
 * Null when the file is there, else what went wrong. The answer can get lost after the file has arrived: sent again, by
 * this or by the web view itself, it is refused as a duplicate.
 */
async function put(address: string, file: Blob, type: string, again = true): Promise<Failure | null> {
  try {
    const request = {
      method: 'PUT',
      headers: { 'content-type': type, 'x-upsert': 'false' },
      body: await asSent(file, type),
    };
    const response = await timedFetch(address, request, FILE_LIMIT);
    if (response.ok) return null;
    const { statusCode } = (await response.json().catch(() => ({}))) as { statusCode?: unknown };
    if (statusCode === '409') return null;
    if (!again || response.status < 500) {
      return siteFailure({ status: response.status, answer: {} }, `Téléversement échoué (${response.status})`);
    }
  } catch (failure) {
    const tooSlow = failure instanceof DOMException && failure.name === 'TimeoutError';
    if (!again || tooSlow) return failureOf(failure);
  }
  return put(address, file, type, false);
}

// --- Files of homework, exams, corrections and testimonials

const TAILLE_MAX = 20 * 1024 * 1024;

const EXTENSIONS_ELEVE = 'pdf png jpg jpeg webp heic heif gif'.split(' ');

/** What a teacher may send to a student. */
export const EXTENSIONS_FICHIER_PROFESSEUR = [
  ...EXTENSIONS_ELEVE,
  ...'doc docx odt rtf txt xls xlsx ppt pptx mp3 m4a wav ogg aac'.split(' '),
];

/** The same for a file picker. */
export const ACCEPT_FICHIER_PROFESSEUR = EXTENSIONS_FICHIER_PROFESSEUR.map((extension) => `.${extension}`).join();

interface Options {
  /** A teacher's file for a student: also documents and recordings. */
  documentsProfesseur?: boolean;
}

function refus({ name, type, size }: File, { documentsProfesseur }: Options): string | null {
  if (size === 0) return enFrancais('Ce fichier est vide.', 'empty'); // as a download leaves it that was cut off
  if (size > TAILLE_MAX) return enFrancais('Fichier trop lourd (max 20 Mo)', 'heavy');
  const extension = name.includes('.') ? name.split('.').pop()!.toLowerCase() : '';
  if (documentsProfesseur) {
    const accepte =
      EXTENSIONS_FICHIER_PROFESSEUR.includes(extension) || /^(application\/pdf$|image\/|audio\/)/.test(type);
    return accepte
      ? null
      : enFrancais('Formats acceptés : PDF, image, document Word / Excel / PowerPoint, texte ou audio.', 'wrong_kind');
  }
  const accepte = EXTENSIONS_ELEVE.includes(extension) || /^(application\/pdf$|image\/)/.test(type);
  return accepte ? null : enFrancais('Formats acceptés : PDF ou image.', 'wrong_kind');
}

/** The photo of a page as it is sent: families pay for each megabyte, and so does whoever opens it. */
async function allegee(file: File, { documentsProfesseur }: Options): Promise<File> {
  const photo = contentTypeOf(file.type, file.name).startsWith('image/');
  if (documentsProfesseur || !photo || file.size <= PHOTO_MAX) return file;
  return redrawPhoto(file, COTE_PAGE).catch(() => file); // what the phone can't draw
}

/** After a failure the user tries again with the same files: those that have arrived aren't sent a second time. */
const arrivedFiles = new WeakMap<File, string>();
export const addressOf = (file: File) => arrivedFiles.get(file);
/** Of a file that had arrived before the app was ended. */
export const noteArrival = (file: File, address: string) => void arrivedFiles.set(file, address);

/** Sends a file and gives the address to store; by the site itself where the storage can't be reached. */
export async function uploadHomeworkFile(file: File | null | undefined, options: Options = {}): Promise<UploadResult> {
  if (!file) return refusal(enFrancais('Aucun fichier', 'incomplete_form'));
  const refuse = refus(file, options);
  if (refuse) return refusal(refuse);
  const known = addressOf(file);
  if (known) return { success: true, url: known };
  if (!(await jetonAcces())) return refusal(enFrancais('Session expirée. Reconnecte-toi.', 'signed_out'));

  const light = await allegee(file, options);
  const place = await placeFor(light);
  if (place.status === null) return siteFailure(place);
  let sent = await uploadToPlace(place, light, 'homework-submissions');
  if (!sent.success) sent = await sendByForm(light);
  if (sent.success) arrivedFiles.set(file, sent.url);
  return sent;
}

/** A dead line takes the whole time of a request; one that fails before that was cut, and the next may get through. */
const CUT_WITHIN = 5_000;

async function placeFor({ name, type }: File): Promise<SiteAnswer> {
  const ask = () => askSite('POST', '/api/homework/upload', { filename: name, contentType: type });
  const begun = performance.now();
  const place = await ask();
  const wasCut = place.status === null && performance.now() - begun < CUT_WITHIN;
  return wasCut ? ask() : place;
}

async function sendByForm(file: File): Promise<UploadResult> {
  const form = new FormData();
  form.append('file', await asSent(file, contentTypeOf(file.type, file.name)), file.name);
  const asked = await askSite('POST', '/api/homework/upload', form, FILE_LIMIT);
  const { url } = asked.answer;
  if (asked.ok && typeof url === 'string' && url) return { success: true, url };
  const tooHeavy = enFrancais(
    "Fichier trop lourd pour l'envoi. Réessayez avec une photo de moindre résolution.",
    'heavy',
  );
  return asked.status === 413 ? refusal(tooHeavy) : siteFailure(asked);
}

export type UploadedFiles =
  | { success: true; files: { url: string; name: string }[] }
  /** The first file that failed, and why; nothing after it was sent. */
  | (Failure & { file: File; name: string });

/**
 * Sends files one after another, in the order in which the pages were chosen. All are checked before the first leaves:
 * on a slow line, the others would take minutes.
 */
export async function uploadHomeworkFiles(files: readonly File[], options: Options = {}): Promise<UploadedFiles> {
  const failed = (file: File, why: Failure) => ({ ...why, file, name: file.name });
  for (const file of files) {
    const refuse = refus(file, options);
    if (refuse) return failed(file, refusal(refuse));
  }
  const sent: { url: string; name: string }[] = [];
  for (const file of files) {
    const result = await uploadHomeworkFile(file, options);
    if (!result.success) return failed(file, result);
    sent.push({ url: result.url, name: file.name });
  }
  return { success: true, files: sent };
}
