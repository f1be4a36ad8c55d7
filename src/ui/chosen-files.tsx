import { Camera, FileText, Paperclip, X } from 'lucide-react';
import { useLayoutEffect, useState } from 'react';
import { formatTaille } from '../core/files/file-size';
import { estImage } from '../core/files/signed-files';
import { useAdresseSignee } from '../core/files/use-signataire';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { annoncer } from './announce';
import { boutonIcone, boutonSecond } from './classes';

/** A file chosen now, or the stored address of one that was sent before. */
export type Fichier = File | string;

/** A file that is chosen a second time is another object, for some web views with another time of change. */
const cleDe = (fichier: Fichier) => (typeof fichier === 'string' ? fichier : `${fichier.name} ${fichier.size}`);

/** The files that a form is going to send: each once, `max` at most, in the order in which they were chosen. */
export function useFichiers<T extends Fichier = File>(max = Infinity, debut: readonly T[] = []) {
  const avec = (avant: readonly T[], choisis: readonly T[]) =>
    choisis
      .reduce((liste, un) => (liste.some((autre) => cleDe(autre) === cleDe(un)) ? liste : [...liste, un]), avant)
      .slice(0, max);
  const [fichiers, setFichiers] = useState(() => avec([], debut));
  return {
    fichiers,
    ajouter: (choisis: readonly T[]) => setFichiers((avant) => avec(avant, choisis)),
    retirer: (fichier: T) => setFichiers((avant) => avant.filter((autre) => autre !== fichier)),
    vider: () => setFichiers([]),
  };
}

interface BoutonProps {
  texte: string;
  ajouter: (choisis: File[]) => void;
  /** The types offered, as in `accept` of a file field. */
  accept?: string;
  /** Opens the camera at the back of the phone. */
  photo?: boolean;
  /** One file only. */
  unSeul?: boolean;
  disabled?: boolean;
  className?: string;
}

/** Opens the phone's files, or its camera. */
export function BoutonFichiers(props: BoutonProps) {
  const { texte, ajouter, photo = false, unSeul = false, disabled, className = boutonSecond } = props;
  const { accept = photo ? 'image/*' : 'image/*,application/pdf' } = props;
  return (
    <label
      className={`${className} relative cursor-pointer outline-offset-2 outline-blue has-focus-visible:outline-3 has-disabled:cursor-default has-disabled:opacity-50`}
    >
      {photo ? <Camera /> : <Paperclip />}
      {texte}
      <input
        type="file"
        accept={accept}
        capture={photo ? 'environment' : undefined}
        multiple={!unSeul}
        disabled={disabled}
        className="sr-only"
        onChange={(e) => {
          const choisis = [...(e.target.files ?? [])];
          annoncer(choisis.map(({ name }) => name).join(', ')); // the field itself stays empty, and would say so
          ajouter(choisis);
          e.target.value = ''; // the same file may be chosen again after it was taken off
        }}
      />
    </label>
  );
}

interface ListeProps {
  fichiers: readonly File[];
  retirer: (fichier: File) => void;
  /** While they are sent. */
  occupe?: boolean;
}

/** What is going to be sent, each file with its size and a way to take it off. */
export function FichiersChoisis({ fichiers, retirer, occupe }: ListeProps) {
  const t = useTextesAppli();
  if (fichiers.length === 0) return null;
  return (
    <ul className="divide-y divide-line rounded-control border border-line">
      {fichiers.map((fichier) => (
        <li key={cleDe(fichier)} className="flex items-center gap-3 py-1 ps-2">
          <ApercuFichier fichier={fichier} className="size-11 rounded-mark" />
          <span className="min-w-0 flex-1">
            <span className="line-clamp-2 text-sm wrap-anywhere">
              <bdi>{fichier.name}</bdi>
            </span>
            <span className="text-xs text-muted">
              <bdi>{formatTaille(fichier.size)}</bdi>
            </span>
          </span>
          <button
            type="button"
            disabled={occupe}
            onClick={() => retirer(fichier)}
            aria-label={`${t.photo.retirer} : ${fichier.name}`}
            className={`${boutonIcone} disabled:opacity-50`}
          >
            <X />
          </button>
        </li>
      ))}
    </ul>
  );
}

interface ApercuProps {
  fichier: Fichier;
  /** Its type, where it is stored beside the address: the address may not end as a picture's does. */
  type?: string;
  className: string;
}

/** The picture itself; a sheet of paper for other files, and for pictures that the phone can't draw. */
export function ApercuFichier({ fichier, type, className }: ApercuProps) {
  const image = useImage(fichier, type);
  const [illisible, setIllisible] = useState<string | null>(null);
  if (image && image !== illisible) {
    return (
      <img
        src={image}
        alt=""
        crossOrigin="anonymous" // as the correction tool, which then finds it in the web view's cache
        loading="lazy"
        onError={() => setIllisible(image)}
        className={`${className} shrink-0 object-cover`}
      />
    );
  }
  return (
    <span className={`${className} grid shrink-0 place-items-center bg-neutral-soft text-neutral-ink`}>
      <FileText />
    </span>
  );
}

/** The address under which a file can be drawn now; null for what is no picture. */
function useImage(fichier: Fichier, type = ''): string | null {
  const stockee = useAdresseSignee(typeof fichier === 'string' && estImage(fichier, type) ? fichier : null);
  const [image, setImage] = useState<string | null>(null);
  // Before it is painted: it would flash up as a sheet of paper.
  useLayoutEffect(() => {
    if (typeof fichier === 'string' || !fichier.type.startsWith('image/')) return;
    const adresse = URL.createObjectURL(fichier);
    setImage(adresse);
    return () => {
      setImage(null);
      URL.revokeObjectURL(adresse);
    };
  }, [fichier]);
  return typeof fichier === 'string' ? stockee : image;
}
