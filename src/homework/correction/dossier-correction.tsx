import { ArrowLeft } from 'lucide-react';
import { Suspense, useLayoutEffect, useRef, useState } from 'react';
import { createPortal } from 'react-dom';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { Annonces } from '../../ui/announce';
import { boutonIcone } from '../../ui/classes';
import { Chargement } from '../../ui/list-state';
import { surDemande } from '../../ui/on-demand';
import type { CorrectionDraftKey, CorrectionSendPayload, DocumentCorrection } from './document-correction';
import type { Sent } from './send-correction';

export interface DossierProps {
  open: boolean;
  /** The tool never closes itself. */
  onClose: () => void;
  title: string;
  subtitle?: string;
  /** The work's files in order, as they are stored. Until it closes, the tool keeps to those of its opening. */
  fileUrls: readonly string[];
  /** For students: no tools, nothing to send. */
  readOnly?: boolean;
  /** Earlier corrections of this work, the newest first. */
  history?: readonly DocumentCorrection[];
  /** Sends the correction, through `sendCorrection`; the tool waits for it. */
  onSend?: (payload: CorrectionSendPayload) => Promise<Sent>;
  sendLabel?: string;
  /** Of the annotated PDF, without ".pdf"; the title unless told. */
  downloadName?: string;
  /** Also keeps the marks with the backend under this key until they are sent; no screen does so yet. */
  draft?: CorrectionDraftKey;
  /** What the teacher said, for the student to read above the pages. */
  teacherNote?: string | null;
  teacherNoteLabel?: string;
}

const ReadingTool = surDemande(() => import('./reading-tool'));
const MarkingTool = surDemande(() => import('./marking-tool'));

/**
 * A handed-in work as one document over the whole screen: to be marked and sent back, or to be read.
 *
 *   <DossierCorrection open={ouvert} onClose={fermer} title={titre} fileUrls={remise.attachmentUrls} onSend={envoyer} />
 */
export function DossierCorrection(props: DossierProps) {
  return props.open ? <Screen {...props} /> : null;
}

function Screen(props: DossierProps) {
  const { onClose, title, readOnly = false } = props;
  const langue = useLangueAppli();
  /** The student may add a page meanwhile: who is at work on these goes on undisturbed. */
  const [fileUrls] = useState(props.fileUrls);
  const dialogue = useRef<HTMLDialogElement>(null);
  useLayoutEffect(() => {
    const element = dialogue.current!;
    element.showModal();
    return () => element.close();
  }, []);
  const Tool = readOnly ? ReadingTool : MarkingTool;
  return createPortal(
    <dialog
      ref={dialogue}
      lang={langue}
      dir={langue === 'ar' ? 'rtl' : 'ltr'}
      aria-label={title}
      className="fixed inset-0 z-20 size-full max-h-none max-w-none bg-surface text-ink"
      onCancel={(e) => {
        if (e.target !== e.currentTarget) return; // a dialog inside this one
        e.preventDefault();
        onClose();
      }}
    >
      <Annonces />
      <Suspense fallback={<Opening {...props} />}>
        <Tool {...props} fileUrls={fileUrls} />
      </Suspense>
    </dialog>,
    document.body,
  );
}

/** While the tool's own code is on its way. */
function Opening({ onClose, title }: DossierProps) {
  const t = useTextesAppli();
  return (
    <div className="flex size-full flex-col">
      <header className="flex items-center gap-2 border-b border-line p-1">
        <button type="button" aria-label={t.retour} onClick={onClose} className={boutonIcone}>
          <ArrowLeft className="rtl:-scale-x-100" />
        </button>
        <h2 className="flex text-md font-semibold">
          <bdi className="truncate">{title}</bdi>
        </h2>
      </header>
      <div className="grid flex-1 place-items-center bg-neutral-line">
        <Chargement />
      </div>
    </div>
  );
}
