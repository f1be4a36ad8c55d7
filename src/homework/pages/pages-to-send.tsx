/*
 * Draws the pages of a form as a grid of numbered tiles that ends in a tile for the next photo,
 * with a button for choosing files below. The list lives in the `Pages` object: the buttons call
 * its `ajouter` and `retirer`, and the page it holds in `echouee` gets the alert mark. Nothing is
 * sent from here; during sending, `occupe` disables adding and takes the removal buttons away,
 * while a page can still be opened large.
 */
import { Camera, CircleAlert, X } from 'lucide-react';
import { useState } from 'react';
import { estImage } from '../../core/files/signed-files';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { ApercuFichier, BoutonFichiers, type Fichier } from '../../ui/chosen-files';
import { boutonTexte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { PAGE_N, LienFichier } from '../../ui/stored-files';
import type { Pages } from './use-pages';

/**
 * As many columns as fit, each at least 5.25rem wide. A list 20rem wide gets three: they need
 * 16.75rem with their two gaps, and a fourth would need 22.5rem.
 */
const grille = 'grid grid-cols-[repeat(auto-fill,minmax(5.25rem,1fr))] gap-2';
/**
 * Used for both forms of the last tile, the camera button and `BoutonFichiers`; its 3/4 ratio is
 * that of the page previews, which keeps the rows even.
 */
const tuilePhoto =
  'flex aspect-3/4 flex-col items-center justify-center gap-2 rounded-control border border-dashed border-blue bg-blue-soft p-1 text-center text-sm font-semibold text-blue active:bg-blue-line disabled:opacity-50';

interface Props {
  /** From `usePages`. */
  pages: Pages;
  /** Opens the app's own camera. Without it, the phone's own takes the photos. */
  photographier?: () => void;
  /** On the tile that takes the next photo. */
  textePhoto?: string;
  /** On the way to the phone's files. */
  texteFichiers: string;
  /** While they are sent. */
  occupe: boolean;
}

/** The pages that a form is going to send, in their order. A tap shows one large; the one that failed is marked. */
export function PagesAEnvoyer({ pages, photographier, textePhoto, texteFichiers, occupe }: Props) {
  const t = useTextesAppli();
  // A label from the form wins, even an empty one, since `??` passes over null and undefined only.
  // Otherwise it is `declencher` for the first page and `encore` from then on.
  const photo = textePhoto ?? (pages.pages.length > 0 ? t.photo.encore : t.photo.declencher);
  return (
    <div className="flex flex-col items-start gap-1">
      <ol className={`${grille} w-full`}>
        {pages.pages.map((page, i) => (
          <TuilePage
            key={typeof page === 'string' ? page : `${page.name} ${page.size} ${page.lastModified}`}
            page={page}
            rang={i + 1}
            echouee={page === pages.echouee}
            retirer={() => pages.retirer(page)}
            occupe={occupe}
          />
        ))}
        <li>
          {photographier ? (
            <button type="button" disabled={occupe} onClick={photographier} className={`${tuilePhoto} w-full`}>
              <Camera />
              {photo}
            </button>
          ) : (
            <BoutonFichiers photo texte={photo} ajouter={pages.ajouter} disabled={occupe} className={tuilePhoto} />
          )}
        </li>
      </ol>
      <BoutonFichiers
        texte={texteFichiers}
        ajouter={pages.ajouter}
        disabled={occupe}
        className={`${boutonTexte} -ms-2`}
      />
    </div>
  );
}

interface PageProps {
  /**
   * A string is the address of a page stored before; otherwise it is a file of this device, still
   * to be sent.
   */
  page: Fichier;
  rang: number;
  /**
   * For a file, `===` compares the object itself, so another one with the same name and size is
   * not marked.
   */
  echouee: boolean;
  retirer: () => void;
  occupe: boolean;
}

function TuilePage({ page, rang, echouee, retirer, occupe }: PageProps) {
  const t = useTextesAppli();
  const nom = PAGE_N[useLangueAppli()](rang);
  // The parent's keys come from the page and not from its rank, so this stays with its page when
  // an earlier one is removed and the ranks move up.
  const [grande, setGrande] = useState(false);
  return (
    <li className="relative">
      <button
        type="button"
        aria-label={nom}
        aria-invalid={echouee || undefined}
        onClick={() => setGrande(true)}
        className="block w-full overflow-hidden rounded-control border border-line aria-invalid:border-2 aria-invalid:border-alert"
      >
        <ApercuFichier fichier={page} className="aspect-3/4 w-full" />
      </button>
      <span className="pointer-events-none absolute start-1.5 bottom-1.5 flex min-w-6 items-center justify-center gap-1 rounded-full border border-line bg-surface px-1.5 text-xs/5.5 font-semibold">
        {echouee && <CircleAlert className="size-4 text-alert" />}
        {rang}
      </span>
      {!occupe && (
        <button
          type="button"
          aria-label={`${t.photo.retirer} : ${nom}`}
          onClick={retirer}
          className="absolute end-0 top-0 grid size-11 place-items-center rounded-control"
        >
          <span className="grid size-6 place-items-center rounded-full border border-line bg-surface">
            <X className="size-4" />
          </span>
        </button>
      )}
      {grande && (
        <Dialogue titre={nom} fermer={() => setGrande(false)}>
          {typeof page === 'string' && !estImage(page) ? (
            <LienFichier adresse={page} nom={nom} />
          ) : (
            <ApercuFichier fichier={page} className="min-h-40 w-full rounded-control" />
          )}
          {typeof page !== 'string' && !page.type.startsWith('image/') && (
            <p className="pt-3 text-center text-sm text-muted wrap-anywhere">
              <bdi>{page.name}</bdi>
            </p>
          )}
        </Dialogue>
      )}
    </li>
  );
}
