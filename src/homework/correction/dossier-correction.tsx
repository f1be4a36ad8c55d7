import { ArrowLeft } from 'lucide-react';
import { Suspense, useId, useLayoutEffect, useRef } from 'react';
import { createPortal } from 'react-dom';
import type { Result } from '../../core/client/query';
import { useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonIcone } from '../../ui/classes';
import { Chargement } from '../../ui/list-state';
import type { CorrectionSendPayload, DocumentCorrection } from './document-correction';

export interface DossierProps {
  open: boolean;
  /** The tool never closes itself. */
  onClose: () => void;
  title: string;
  subtitle?: string;
  /** The work's files in order, as they are stored. */
  fileUrls: readonly string[];
  /** For students: no tools, nothing to send. */
  readOnly?: boolean;
  /** Earlier corrections of this work, the newest first. */
  history?: readonly DocumentCorrection[];
  /** Sends the correction, through `sendCorrection`; the tool waits for it. */
  onSend?: (payload: CorrectionSendPayload) => Promise<Result>;
  sendLabel?: string;
  /** Of the annotated PDF, without ".pdf"; the title unless told. */
  downloadName?: string;
  /** What the teacher said, for the student to read above the pages. */
  teacherNote?: string | null;
  teacherNoteLabel?: string;
  lang?: string;
}

/**
 * A handed-in work as one document over the whole screen: to be marked and sent back, or to be read.
 *
 *   <DossierCorrection open={ouvert} onClose={fermer} title={titre} fileUrls={remise.attachmentUrls} onSend={envoyer} />
 */
export function DossierCorrection(props: DossierProps) {
  return props.open ? <Cadre {...props} /> : null;
}

function Cadre({ onClose, title, lang = 'fr' }: DossierProps) {
  const t = useTextesAppli();
  const dialogue = useRef<HTMLDialogElement>(null);
  const id = useId();
  useLayoutEffect(() => {
    const element = dialogue.current!;
    element.showModal();
    return () => element.close();
  }, []);
  return createPortal(
    <dialog
      ref={dialogue}
      lang={lang}
      dir={lang === 'ar' ? 'rtl' : 'ltr'}
      aria-labelledby={id}
      className="fixed inset-0 z-20 flex size-full max-h-none max-w-none flex-col bg-surface text-ink"
      onCancel={(e) => {
        e.preventDefault();
        onClose();
      }}
    >
      <header className="flex items-center gap-1 border-b border-line p-2">
        <button type="button" aria-label={t.retour} onClick={onClose} className={boutonIcone}>
          <ArrowLeft className="rtl:-scale-x-100" />
        </button>
        <h2 id={id} className="text-md font-semibold">
          <bdi>{title}</bdi>
        </h2>
      </header>
      <div className="grid flex-1 place-items-center bg-neutral-line">
        <Suspense>
          <Chargement />
        </Suspense>
      </div>
    </dialog>,
    document.body,
  );
}
