import { BACKEND_URL } from '../../settings';
import { backendClient } from '../backend-client';
import { isDecision } from '../client/network-failure';
import { storedUserId } from '../client/stored-sign-in';
import { decodedPart } from '../text/web-address';
import { elapsedSince } from '../time/true-time';

export const BUCKETS_PRIVES = ['support-attachments', 'homework-submissions', 'corrections'];
const SIGNATURE_TTL_S = 3600;
/** For so long a file has one address, which then still opens it for as long again. */
const ADRESSE_STABLE_MS = (SIGNATURE_TTL_S * 1000) / 2;

/** Whether an address that was signed then is still the one to show, for so long at least. */
export function estActuelle(depuis: number, encoreMs = 0): boolean {
  return elapsedSince(depuis) < ADRESSE_STABLE_MS - encoreMs;
}

const ADRESSE_STOCKEE = /\/storage\/v1\/object\/(?:public|sign|authenticated)\/([^/?]+)\/([^?]+)/;

export interface ReferenceFichier {
  bucket: string;
  path: string;
}

/** Which private file a stored address names; null for any other address. */
export function cheminDepuisUrl(adresse: string | null | undefined): ReferenceFichier | null {
  const [, bucket, path] = ADRESSE_STOCKEE.exec(adresse ?? '') ?? [];
  return bucket && path && BUCKETS_PRIVES.includes(bucket) ? { bucket, path: decodedPart(path) } : null;
}

export function estUrlPrivee(adresse: string | null | undefined): boolean {
  return cheminDepuisUrl(adresse) !== null;
}

/** The centre keeps its private files itself: their addresses lead there, whatever host somebody has written before them. */
export function adresseDuCentre(adresse: string): string {
  return estUrlPrivee(adresse) ? BACKEND_URL + adresse.slice(adresse.search(ADRESSE_STOCKEE)) : adresse;
}

/** Whether a stored address names a picture; its type says so too, where it is known. */
export function estImage(adresse: string, type = ''): boolean {
  return type.startsWith('image/') || /\.(jpe?g|png|webp|gif|heic|heif|avif|bmp)(\?|$)/i.test(adresse);
}

const signees = new Map<string, { depuis: number; adresse: Promise<string | null> }>();

/**
 * An address that opens the file for half an hour at least; null when the storage refuses. Fails when it can't say. The
 * web view keeps what it has downloaded by its address: photos that are looked at twice come once.
 */
export async function signer(fichier: ReferenceFichier): Promise<string | null> {
  const cle = `${storedUserId()} ${fichier.bucket}/${fichier.path}`;
  let signee = signees.get(cle);
  if (!signee || !estActuelle(signee.depuis)) {
    signee = { depuis: Date.now(), adresse: demanderAdresse(fichier) };
    signees.set(cle, signee);
  }
  const adresse = await signee.adresse.catch((panne: unknown) => {
    signees.delete(cle);
    throw panne;
  });
  if (!adresse) signees.delete(cle);
  return adresse;
}

async function demanderAdresse({ bucket, path }: ReferenceFichier): Promise<string | null> {
  const { data, error } = await backendClient.storage.from(bucket).createSignedUrl(path, SIGNATURE_TTL_S);
  if (error && !isDecision(Number(error.status) || 500)) throw error;
  return data?.signedUrl || null;
}

/** The same for a stored address: it stays as it is when there is nothing to sign or signing fails. */
export async function urlSignee(adresse: string): Promise<string> {
  const fichier = cheminDepuisUrl(adresse);
  const signee = fichier && (await signer(fichier).catch(() => null));
  return signee || adresseDuCentre(adresse);
}
