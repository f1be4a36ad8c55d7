/*
 * Covers the window with a modal dialog that shows one document, in the PDF viewer or in a plain
 * frame, under a header with its title and links. The dialog is opened by hand once it is mounted,
 * and it leaves when the parent stops rendering it: Escape, the close button and a click beside
 * the sheet just call onClose. If the viewer can't show the pages, it asks this component for what
 * to put in their place, and a retry from there mounts a new viewer.
 */
import { BookOpen, Download, ExternalLink, RotateCw, X } from 'lucide-react';
import { useId, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { isBrowserOffline } from '../../core/offline/offline-status';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { surTelephone } from '../../phone/phone';
import { Annonces } from '../../ui/announce';
import { boutonIcone, boutonSecond, boutonTexte } from '../../ui/classes';
import { PartieManquante } from '../../ui/missing-part';
import { withDownloadFlag } from './document-address';
import { PdfViewer } from './pdf-viewer';
import { readerTexts } from './reader-texts';

interface Props {
  url: string;
  title: string;
  onClose: () => void;
  /**
   * True when left out, and also when a caller passes undefined on, as ReadButton does.
   */
  download?: boolean;
  /**
   * 'frame' leaves the display to the browser, so neither the page tools nor the failure notice
   * below exist there.
   */
  mode?: 'viewer' | 'frame';
}

const lien =
  'inline-flex min-h-11 min-w-11 shrink-0 items-center justify-center gap-1.5 rounded-control px-2 text-sm font-semibold text-muted transition-colors active:bg-neutral-soft';

/** A document over the whole window, laid out from left to right in every language. */
export function ReaderModal({ url, title, onClose, download = true, mode = 'viewer' }: Props) {
  const t = readerTexts(useLangueAppli());
  const commun = useTextesAppli();
  const dialogue = useRef<HTMLDialogElement>(null);
  // Serves as the viewer's key. Going from 1 to 2 drops the failed viewer with its state and
  // mounts another, which loads the same address from the beginning.
  const [essai, setEssai] = useState(1);
  const id = useId();

  // showModal() rather than the `open` attribute, as only the call makes the rest of the page
  // inert and lifts the dialog above it.
  useLayoutEffect(() => {
    const element = dialogue.current!;
    // The earlier value is kept and put back on closing, because something else may already have
    // set one.
    const { overflow } = document.body.style;
    document.body.style.overflow = 'hidden';
    element.showModal();
    return () => {
      // Closing before the element is removed lets the browser give the focus back to what had it
      // before, such as the button that opened the reader.
      element.close();
      document.body.style.overflow = overflow;
    };
  }, []);

  // Shared by the link in the header and the one in the failure notice. With noopener the opened
  // page gets no handle on this one.
  const nouvelOnglet = { 'data-nom': title, href: url, target: '_blank', rel: 'noopener noreferrer' };
  // Receives the failure text of useDocument by way of the viewer. 'incomplete' is a code, set
  // when the worker's script could not be fetched whole, and has a notice of its own; other values
  // are shown as they are, in brackets.
  const secours = (panne: string) =>
    panne === 'incomplete' ? (
      <div dir="auto">
        <PartieManquante />
      </div>
    ) : (
      <div className="flex max-w-md flex-col items-center gap-3 text-center" dir="auto">
        <p role="alert">
          {t.impossible} (<bdi>{panne}</bdi>).
        </p>
        {isBrowserOffline() && <p className="text-muted">{commun.pasDeReseau}</p>}
        <div className="flex flex-wrap justify-center gap-3">
          <button type="button" onClick={() => setEssai(essai + 1)} className={boutonTexte}>
            <RotateCw />
            {commun.reessayer}
          </button>
          <a {...nouvelOnglet} className={boutonSecond}>
            <ExternalLink />
            {t.onglet}
          </a>
        </div>
      </div>
    );

  return createPortal(
    <dialog
      ref={dialogue}
      dir="ltr"
      aria-labelledby={id}
      className="fixed inset-0 z-20 flex size-full max-h-none max-w-none animate-fade justify-center bg-ink/50 text-ink backdrop:hidden lg:p-4"
      onCancel={(e) => {
        // Without this the browser would close the dialog by itself while React still has it
        // mounted.
        e.preventDefault();
        onClose();
      }}
      onClick={(e) => e.target === e.currentTarget && onClose()}
    >
      <Annonces />
      <div className="flex size-full max-w-5xl flex-col overflow-x-hidden overflow-y-auto bg-surface lg:rounded-sheet">
        <header className="flex flex-wrap items-center gap-x-2 border-b border-line ps-4 pe-1 pt-[env(safe-area-inset-top)]">
          <BookOpen className="text-blue" />
          <h2 id={id} className="my-2 line-clamp-3 flex-1 basis-24 text-sm font-semibold">
            <bdi>{title}</bdi>
          </h2>
          <div className="ms-auto flex gap-1">
            {!surTelephone() && (
              <a {...nouvelOnglet} className={lien}>
                <ExternalLink />
                <span className="max-sm:sr-only">{t.onglet}</span>
              </a>
            )}
            {download && (
              <a href={withDownloadFlag(url)} download data-nom={title} className={lien}>
                <Download />
                <span className="max-sm:sr-only">{t.telecharger}</span>
              </a>
            )}
            <button type="button" aria-label={t.fermer} onClick={onClose} className={boutonIcone}>
              <X />
            </button>
          </div>
        </header>
        {mode === 'frame' ? (
          <iframe src={url} title={title} className="flex-1" />
        ) : (
          <PdfViewer key={essai} url={url} title={title} fallback={secours} />
        )}
      </div>
    </dialog>,
    document.body,
  );
}
