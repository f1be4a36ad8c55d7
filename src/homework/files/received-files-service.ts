import { askSite, fetchSiteFile } from '../../core/client/ask-site';
import { Failed, siteFailure } from '../../core/client/failure';

/** A file that a teacher has handed out in the virtual classroom; the web site holds it. */
export interface ReceivedFile {
  id: string;
  nomFichier: string;
  typeMime: string;
  /** In bytes. */
  taille: number;
  recuLe: string;
  /** The first opening by the student. */
  vuLe: string | null;
  professeur: string | null;
  coursTitre: string | null;
}

export async function fetchReceivedFiles(studentId: string): Promise<ReceivedFile[]> {
  const asked = await askSite('GET', `/api/didazoz/fichiers?eleve=${encodeURIComponent(studentId)}`);
  if (!asked.ok) throw new Failed(siteFailure(asked));
  return Array.isArray(asked.answer.fichiers) ? (asked.answer.fichiers as ReceivedFile[]) : [];
}

/** What a browser may show on the app's own address; in all other types a script could stand. */
const A_MONTRER = /^(application\/pdf|image\/(jpe?g|png|gif|webp|avif|bmp|heic|heif)|audio\/[\w.+-]+|text\/plain)$/;

export function canBeShown({ typeMime }: Pick<ReceivedFile, 'typeMime'>): boolean {
  return A_MONTRER.test(typeMime.split(';')[0]!.trim().toLowerCase());
}

const ADRESSE_MS = 60_000;

/**
 * Shows a file in a new tab, or saves it: always when it can't be shown, or there is no tab. Call it in the tap itself,
 * or the browser opens none. Rejects when the file could not be had.
 */
export async function openReceivedFile(file: ReceivedFile, studentId: string, save: boolean): Promise<void> {
  const onglet = save || !canBeShown(file) ? null : window.open('', '_blank');
  try {
    const download = onglet ? '' : '&telecharger=1';
    const path = `${encodeURIComponent(file.id)}?eleve=${encodeURIComponent(studentId)}${download}` as const;
    const content = await fetchSiteFile(`/api/didazoz/fichiers/${path}`);
    const texte = file.typeMime.startsWith('text/') && 'text/plain;charset=utf-8'; // else Arabic is read as Latin letters
    const type = onglet ? texte || file.typeMime : 'application/octet-stream';
    const adresse = URL.createObjectURL(new Blob([content], { type }));
    setTimeout(() => URL.revokeObjectURL(adresse), ADRESSE_MS);
    if (onglet) onglet.location.href = adresse;
    else Object.assign(document.createElement('a'), { href: adresse, download: file.nomFichier }).click();
  } catch (failure) {
    onglet?.close();
    throw failure;
  }
}
