/*
 * Covers the files of a support message before and after sending. `usePieces` uploads what is
 * chosen and reports each success through `changer`; the caller owns the list, the hook only the
 * busy flag and the refusals. `BoutonJoindre` and `PiecesChoisies` must share the state of one
 * `usePieces` call, as one adds to the list that the other shows. `AttachmentList` stands apart
 * and only reads.
 */
import { X } from 'lucide-react';
import { useEffect, useRef, useState } from 'react';
import { enFrancais } from '../../core/client/refusals';
import { formatTaille } from '../../core/files/file-size';
import { estImage } from '../../core/files/signed-files';
import { direDe } from '../../l10n/direction';
import { failureWords } from '../../l10n/shell/failure-words';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { ApercuFichier, BoutonFichiers } from '../../ui/chosen-files';
import { boutonIcone, boutonTexte } from '../../ui/classes';
import { Ouvrir } from '../../ui/stored-files';
import { MAX_FICHIERS_MESSAGE, type SupportAttachment } from './attachments';
import { attachmentTexts } from './attachments-texts';
import { uploadSupportAttachment } from './send-attachment';

type Pieces = readonly SupportAttachment[];

/** The files of a message that is being written: each is sent as soon as it is chosen. */
export function usePieces(pieces: Pieces, changer: (change: (avant: Pieces) => Pieces) => void) {
  const langue = useLangueAppli();
  const t = attachmentTexts(langue);
  const textesAppli = useTextesAppli();
  const [occupe, setOccupe] = useState(false);
  const [refus, setRefus] = useState('');
  // A ref, because `ajouter` must see the current value after an `await`; a state would be frozen
  // at the render in which the upload began.
  const affiche = useRef(true);
  useEffect(() => {
    // Strict Mode runs the cleanup and then the effect again on the same ref. Without this line it
    // would stay false and uploads would be dropped.
    affiche.current = true;
    return () => {
      affiche.current = false;
    };
  }, []);

  async function ajouter(choisis: File[]) {
    if (choisis.length === 0) return;
    // With 3 files there and 2 chosen, `place` is 1: the first is sent, and the refusals begin
    // with the limit message. `BoutonJoindre` is disabled during an upload, so no second batch
    // counts from the same `pieces`.
    const place = MAX_FICHIERS_MESSAGE - pieces.length;
    const refuses = choisis.length > place ? [t.trop(MAX_FICHIERS_MESSAGE)] : [];
    setRefus('');
    setOccupe(true);
    // One after the other, which keeps the order of choice. A file that fails doesn't stop the
    // next ones.
    for (const fichier of choisis.slice(0, place)) {
      const envoye = await uploadSupportAttachment(fichier);
      if (!affiche.current) return; // closed meanwhile: the message may be written anew by now
      // `pieces` may be out of date after the upload, for instance when a file was taken off
      // meanwhile; the function form adds to the latest list.
      if (envoye.success) changer((avant) => [...avant, envoye.attachment]);
      else {
        // The fallback stands in for an empty error, so that a failed file always leaves some
        // words.
        const mots = failureWords(envoye.error || enFrancais('envoi impossible', 'impossible'), textesAppli);
        // Refusals of the check already start with the file name, as in "a.jpg : image
        // illisible."; the name is put in front only where it is missing.
        refuses.push(mots.startsWith(fichier.name) ? mots : direDe(fichier.name, mots, langue));
      }
    }
    setOccupe(false);
    setRefus(refuses.join(' · '));
  }

  // Files are told apart by `url`, since two may share a name. This changes the list only; it
  // sends no request to delete the upload.
  const retirer = (piece: SupportAttachment) => changer((avant) => avant.filter(({ url }) => url !== piece.url));
  return { pieces, ajouter, retirer, occupe, refus };
}

/**
 * Derived from the hook, so both components follow when its result changes.
 */
export type EtatPieces = ReturnType<typeof usePieces>;

/**
 * Only a hint to the file picker, which may let other files through; `checkSupportAttachment`
 * decides. Kinds added here need its agreement.
 */
const TYPES = 'image/jpeg,image/png,image/webp,image/heic,image/heif,application/pdf';

export function BoutonJoindre({ etat, disabled = false }: { etat: EtatPieces; disabled?: boolean }) {
  const t = attachmentTexts(useLangueAppli());
  return (
    <BoutonFichiers
      texte={etat.occupe ? t.envoi : t.joindre}
      ajouter={etat.ajouter}
      accept={TYPES}
      disabled={disabled || etat.occupe || etat.pieces.length >= MAX_FICHIERS_MESSAGE}
      className={boutonTexte}
    />
  );
}

/** What is going to be sent with the message, each with a way to take it off. */
export function PiecesChoisies({ etat, disabled = false }: { etat: EtatPieces; disabled?: boolean }) {
  const t = attachmentTexts(useLangueAppli());
  // Has to stay below the hook call: React needs the same hooks at each render, also when the list
  // is empty.
  if (etat.pieces.length === 0) return null;
  return (
    <ul className="w-full divide-y divide-line rounded-control border border-line">
      {etat.pieces.map((piece) => (
        <li key={piece.url} className="flex items-center gap-3 py-1 ps-2">
          <ApercuFichier fichier={piece.url} type={piece.type} className="size-10 rounded-mark" />
          <span className="min-w-0 flex-1">
            <bdi className="block truncate text-sm">{piece.name}</bdi>
            <bdi className="block text-xs text-muted">{formatTaille(piece.size)}</bdi>
          </span>
          <button
            type="button"
            disabled={disabled}
            aria-label={`${t.retirer} : ${piece.name}`}
            onClick={() => etat.retirer(piece)}
            className={boutonIcone}
          >
            <X />
          </button>
        </li>
      ))}
    </ul>
  );
}

/** The files of a message that was sent. A tap opens one. */
export function AttachmentList({ items }: { items: Pieces }) {
  // Below, an image shows as a large preview with its name handed to `Ouvrir`, any other file as a
  // row with name and size.
  if (items.length === 0) return null;
  return (
    <ul className="flex flex-wrap gap-2">
      {items.map(({ url, name, type, size }) => (
        <li key={url} className="max-w-full">
          {estImage(url, type) ? (
            <Ouvrir
              adresse={url}
              fichier={name}
              nom={name}
              className="block overflow-hidden rounded-control border border-line"
            >
              <ApercuFichier fichier={url} type={type} className="size-28" />
            </Ouvrir>
          ) : (
            <Ouvrir
              adresse={url}
              fichier={name}
              className="flex min-h-11 items-center gap-2 rounded-control border border-line bg-surface py-1 pe-3 text-sm"
            >
              <ApercuFichier fichier={url} className="size-10 rounded-mark" />
              <span className="min-w-0">
                <bdi className="block wrap-anywhere">{name}</bdi>
                <bdi className="block text-xs text-muted">{formatTaille(size)}</bdi>
              </span>
            </Ouvrir>
          )}
        </li>
      ))}
    </ul>
  );
}
