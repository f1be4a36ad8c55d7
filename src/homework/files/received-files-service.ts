import { askSite, fetchSiteFile } from '../../core/client/ask-site';
import { Failed, siteFailure } from '../../core/client/failure';
import { ouvrirFichier } from '../../phone/files';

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

/** Shows a file, or saves it; call it in the tap itself. Rejects when the file could not be had or opened. */
export async function openReceivedFile(file: ReceivedFile, studentId: string, save: boolean): Promise<void> {
  const { id, nomFichier, typeMime } = file;
  const montrer = !save && canBeShown(file);
  const download = montrer ? '' : '&telecharger=1';
  const path = `${encodeURIComponent(id)}?eleve=${encodeURIComponent(studentId)}${download}` as const;
  const texte = montrer && typeMime.startsWith('text/') && 'text/plain;charset=utf-8'; // else Arabic is read as Latin letters
  await ouvrirFichier(
    async () =>
      new File([await fetchSiteFile(`/api/didazoz/fichiers/${path}`)], nomFichier, { type: texte || typeMime }),
    montrer,
  );
}
