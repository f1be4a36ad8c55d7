import { backendClient } from '../backend-client';
import { isDecision } from '../client/network-failure';

export const BUCKETS_PRIVES = ['support-attachments', 'homework-submissions', 'corrections'];
export const SIGNATURE_TTL_S = 3600;

const ADRESSE_STOCKEE = /\/storage\/v1\/object\/(?:public|sign|authenticated)\/([^/?]+)\/([^?]+)/;

export interface ReferenceFichier {
  bucket: string;
  path: string;
}

function decoder(texte: string): string {
  try {
    return decodeURIComponent(texte);
  } catch {
    return texte;
  }
}

/** Which private file a stored address names; null for any other address. */
export function cheminDepuisUrl(adresse: string | null | undefined): ReferenceFichier | null {
  const [, bucket, path] = ADRESSE_STOCKEE.exec(adresse ?? '') ?? [];
  return bucket && path && BUCKETS_PRIVES.includes(bucket) ? { bucket, path: decoder(path) } : null;
}

export function estUrlPrivee(adresse: string | null | undefined): boolean {
  return cheminDepuisUrl(adresse) !== null;
}

/** Whether a stored address names a picture; its type says so too, where it is known. */
export function estImage(adresse: string, type = ''): boolean {
  return type.startsWith('image/') || /\.(jpe?g|png|webp|gif|heic|heif|avif|bmp)(\?|$)/i.test(adresse);
}

/** An address that opens the file for some time; null when the storage refuses. Fails when it can't say. */
export async function signer({ bucket, path }: ReferenceFichier, dureeS = SIGNATURE_TTL_S): Promise<string | null> {
  const { data, error } = await backendClient.storage.from(bucket).createSignedUrl(path, dureeS);
  if (error && !isDecision(Number(error.status) || 500)) throw error;
  return data?.signedUrl || null;
}

/** The same for a stored address: the address itself when there is nothing to sign or signing fails. */
export async function urlSignee(adresse: string, dureeS = SIGNATURE_TTL_S): Promise<string> {
  const fichier = cheminDepuisUrl(adresse);
  const signee = fichier && (await signer(fichier, dureeS).catch(() => null));
  return signee || adresse;
}
