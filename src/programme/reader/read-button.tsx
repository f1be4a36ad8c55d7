import { BookOpen, LoaderCircle } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { webAddress } from '../../core/text/web-address';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonSecondPetit } from '../../ui/classes';
import { isAppleTouchDevice, opensInViewer, resolveShareLink, shareLinkCode } from './document-address';
import { ReaderModal } from './reader-modal';
import { readerTexts } from './reader-texts';

interface Props {
  url: string | null | undefined;
  title: string;
  className?: string;
  /** In place of the icon and "Lire": a title, a whole row. */
  children?: ReactNode;
  /** Whether the reader offers the file itself. */
  download?: boolean;
  iconOnly?: boolean;
}

/** Opens a book, a test paper or another document, in the app where it can. */
export function ReadButton(props: Props) {
  const { url, title, className = boutonSecondPetit, children, download, iconOnly = false } = props;
  const t = readerTexts(useLangueAppli());
  const [occupe, setOccupe] = useState(false);
  const [ouvert, setOuvert] = useState<{ url: string; mode: 'viewer' | 'frame' } | null>(null);

  async function ouvrir(adresse: string) {
    if (opensInViewer(adresse)) return setOuvert({ url: adresse, mode: 'viewer' });
    // Safari opens no tab after a request: there the link itself has to do.
    const code = isAppleTouchDevice() ? null : shareLinkCode(adresse);
    setOccupe(true);
    const directe = code && (await resolveShareLink(code));
    setOccupe(false);
    if (directe) setOuvert({ url: directe, mode: 'frame' });
    else window.open(adresse, '_blank', 'noopener,noreferrer');
  }

  return (
    <>
      <button
        type="button"
        title={occupe ? t.ouverture : t.lire}
        aria-label={children ? undefined : `${occupe ? t.ouverture : t.lire} — ${title}`}
        disabled={occupe || !webAddress(url)}
        onClick={() => void ouvrir(url!)}
        className={className}
      >
        {occupe ? (
          <>
            <LoaderCircle className="animate-spin" />
            {!iconOnly && (children ?? t.ouverture)}
          </>
        ) : (
          (children ?? (
            <>
              <BookOpen />
              {!iconOnly && t.lire}
            </>
          ))
        )}
      </button>
      {ouvert && <ReaderModal {...ouvert} title={title} download={download} onClose={() => setOuvert(null)} />}
    </>
  );
}
