import { X } from 'lucide-react';
import { useId, useLayoutEffect, useRef, type ReactNode } from 'react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { boutonIcone, panneau, voile } from './classes';

interface Props {
  titre?: string;
  fermer: () => void;
  /** The buttons, which stay at the foot while the content scrolls. */
  pied?: ReactNode;
  /** Must be answered by a button: nothing else closes it but Escape. */
  question?: boolean;
  children: ReactNode;
}

/** A sheet from below on phones, a panel from tablets up. The web view keeps the focus in it and gives it back. */
export function Dialogue({ titre, fermer, pied, question = false, children }: Props) {
  const t = useTextesAppli();
  const dialogue = useRef<HTMLDialogElement>(null);
  const id = useId();

  useLayoutEffect(() => {
    const element = dialogue.current!;
    element.showModal();
    return () => element.close();
  }, []);

  return (
    <dialog
      ref={dialogue}
      role={question ? 'alertdialog' : undefined}
      aria-labelledby={titre ? `${id}-titre` : `${id}-texte`}
      className={`${voile} size-full max-h-none max-w-none text-ink backdrop:hidden`}
      onCancel={(e) => {
        e.preventDefault();
        fermer();
      }}
      onClick={(e) => !question && e.target === e.currentTarget && fermer()}
    >
      <div className={`${panneau} overflow-y-auto`}>
        <header className="flex items-start gap-2 ps-5 pe-2 pt-3">
          {titre && (
            <h2 id={`${id}-titre`} className="min-w-0 flex-1 pt-2 text-xl font-semibold">
              {titre}
            </h2>
          )}
          {!question && (
            <button type="button" aria-label={t.mdp.close} onClick={fermer} className={boutonIcone}>
              <X />
            </button>
          )}
        </header>
        <div id={`${id}-texte`} className={`overflow-y-auto px-5 py-4 ${question ? 'min-h-0' : 'min-h-32'}`}>
          {children}
        </div>
        {pied && (
          <footer className="flex flex-wrap items-center justify-end gap-3 px-5 pt-1 pb-[calc(1.25rem+env(safe-area-inset-bottom))]">
            {pied}
          </footer>
        )}
      </div>
    </dialog>
  );
}
