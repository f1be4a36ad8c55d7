import { FileViewer } from '@capacitor/file-viewer';
import { Directory, Filesystem } from '@capacitor/filesystem';
import { Failed, refusal } from '../core/client/failure';
import { newUuid } from '../core/client/query';
import { nameForPhone } from './file-names';
import { MOTS_FICHIERS } from './native-files-texts';

const DOSSIER = 'ouverts';
/** What goes to the phone at once: a cheap one hasn't the memory for a whole book as text. */
const PART = 1024 * 1024;
const SANS_APPLI = 'OS-PLUG-FLVW-0010';

/** What earlier runs have opened; a viewer may still read what this one has. */
const range = Filesystem.rmdir({ path: DOSSIER, directory: Directory.Cache, recursive: true }).catch(() => {});

/** Hands a file over to the phone, and that to the app that shows such files. */
export async function voir(fichier: File): Promise<void> {
  // Another file of this name may still be on its way, or be read in the viewer.
  const cible = { path: `${DOSSIER}/${newUuid()}/${nameForPhone(fichier)}`, directory: Directory.Cache };
  await range;
  try {
    const { uri } = await Filesystem.writeFile({ ...cible, data: await partie(fichier, 0), recursive: true });
    for (let debut = PART; debut < fichier.size; debut += PART) {
      await Filesystem.appendFile({ ...cible, data: await partie(fichier, debut) });
    }
    await FileViewer.openDocumentFromLocalPath({ path: uri });
  } catch (panne) {
    console.error('[téléphone] fichier :', panne);
    const { sansAppli, impossible } = MOTS_FICHIERS[document.documentElement.lang] ?? MOTS_FICHIERS.fr!;
    throw new Failed(refusal((panne as { code?: string }).code === SANS_APPLI ? sansAppli : impossible));
  }
}

/** In base 64, as the phone takes it. */
function partie(fichier: Blob, debut: number): Promise<string> {
  return new Promise((resolve, reject) => {
    const lecteur = new FileReader();
    lecteur.onload = () => resolve(String(lecteur.result).split(',')[1] ?? '');
    lecteur.onerror = () => reject(lecteur.error);
    lecteur.readAsDataURL(fichier.slice(debut, debut + PART));
  });
}
