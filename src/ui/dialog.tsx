import { ArrowLeft, X } from 'lucide-react';
import { useEffect, useId, useLayoutEffect, useRef, type ReactNode, type SyntheticEvent } from 'react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { Annonces } from './announce';
import { boutonIcone, boutonTexte, panneau, voile } from './classes';
import type { Envoi } from './use-envoi';

interface Props {
  titre?: string;
  /** Under the title: whose lesson, which session. */
  sousTitre?: ReactNode;
  fermer: () => void;
  /** The way back to the step or the list before, beside the title; Escape takes it, too. */
  retour?: () => void;
  /** What Escape does, where it is something else. */
  echap?: () => void;
  /**
   * What it sends. Until the answer nothing closes it and its fields are off; then the message is shown. Closed by hand
   * after a success, it goes on at once with what follows.
   */
  envoi?: Envoi;
  /** It is sending, where `envoi` doesn't say so. */
  occupe?: boolean;
  /** What is chosen, missing or went wrong: above the buttons, in sight however far one has scrolled. */
  message?: ReactNode;
  /** The word on the button that leaves things as they are, before the others at the foot. */
  annuler?: string;
  /** That button also gives up what was typed; closed in another way, the dialog finds it again. See `useBrouillon`. */
  oublier?: () => void;
  /** The buttons, the main one last; they stay at the foot while the content scrolls. */
  pied?: ReactNode;
  /** Must be answered by a button: nothing else closes it but Escape. See `confirmer`. */
  question?: boolean;
  /** Wider from tablets up, for a week side by side. */
  large?: boolean;
  /** Over the whole screen of a phone, its content without margins: a camera. */
  plein?: boolean;
  children: ReactNode;
}

/** React hands on what happens in a dialog that stands inside another. */
const estDIci = (e: SyntheticEvent) => (e.target as Element).closest('dialog') === e.currentTarget;

/** Also what was typed before the dialog was opened again. */
const tientUnTexte = (dialogue: Element) =>
  [...dialogue.querySelectorAll<HTMLInputElement>('textarea, input[type=text], input:not([type])')].some(
    ({ value }) => value.trim() !== '',
  );

/**
 * A sheet from below on phones, a panel from tablets up. The web view keeps the focus in it and gives it back.
 * A tap beside it closes it, unless something is typed or was chosen in its fields.
 */
export function Dialogue(props: Props) {
  const { titre, envoi, occupe = envoi?.occupe ?? false, question = false, large, plein, children } = props;
  const message = props.message || envoi?.message;
  const fait = envoi?.fait ?? false;
  const fermer = fait ? envoi!.finir : props.fermer;
  const retour = props.retour && (fait ? fermer : props.retour);
  const echap = fait ? fermer : (props.echap ?? retour ?? fermer);
  const dialogue = useRef<HTMLDialogElement>(null);
  const contenu = useRef<HTMLDivElement>(null);
  const rempli = useRef(false);
  const id = useId();

  useLayoutEffect(() => {
    const element = dialogue.current!;
    element.showModal();
    return () => element.close();
  }, []);

  useEffect(() => {
    const texte = contenu.current!;
    // Keys scroll from what has the focus: where there are only words, they have it themselves.
    const motsSeuls = !texte.querySelector('a, button, input, select, textarea, summary');
    if (motsSeuls && texte.scrollHeight > texte.clientHeight) texte.tabIndex = 0;
    else texte.removeAttribute('tabindex');
  });

  return (
    <dialog
      ref={dialogue}
      role={question ? 'alertdialog' : undefined}
      aria-labelledby={titre ? `${id}-titre` : `${id}-texte`}
      aria-describedby={question && titre ? `${id}-texte` : undefined}
      className={`${voile} size-full max-h-none max-w-none text-ink backdrop:hidden`}
      onInput={(e) => {
        rempli.current ||= estDIci(e);
      }}
      onCancel={(e) => {
        if (e.target !== e.currentTarget) return; // a choice of files was left, or a dialog inside this one
        e.preventDefault();
        // When asked again and again, the web view closes it all the same: a question must come after that, on top.
        if (!occupe) setTimeout(echap);
      }}
      // Asked to close again and again, the web view does so by itself.
      onClose={() => dialogue.current?.showModal()}
      onClick={(e) => {
        const choix = (e.target as Element).closest('[aria-pressed]'); // a time, a mark
        if (choix) rempli.current ||= estDIci(e);
        else if (e.target !== e.currentTarget || question || occupe) return;
        else if (fait || !(rempli.current || tientUnTexte(e.currentTarget))) fermer();
      }}
    >
      <div
        className={`${panneau} overflow-y-auto ${large ? 'sm:max-w-4xl' : 'sm:max-w-lg'} ${plein ? 'h-full max-sm:max-h-full max-sm:rounded-none max-sm:pt-[env(safe-area-inset-top)]' : ''}`}
      >
        <EnTete {...props} id={`${id}-titre`} occupe={occupe} retour={retour} fermer={fermer} />
        <div
          ref={contenu}
          id={`${id}-texte`}
          // What runs under the title ends at a line.
          onScroll={({ target, currentTarget: texte }) =>
            target === texte && texte.previousElementSibling?.toggleAttribute('data-defile', texte.scrollTop > 0)
          }
          className={`@container relative -outline-offset-3 ${plein ? 'mt-2 min-h-[min(--spacing(40),25dvh)] flex-1 overflow-hidden' : 'overflow-y-auto px-5 py-4'} ${question ? 'min-h-0' : 'min-h-32'}`}
        >
          {envoi ? (
            <fieldset disabled={occupe || fait} className="contents">
              {children}
            </fieldset>
          ) : (
            children
          )}
        </div>
        <Pied {...props} message={message} occupe={occupe} fait={fait} fermer={fermer} />
        <Annonces bientotFerme={fait} />
      </div>
    </dialog>
  );
}

type PropsEnTete = Pick<Props, 'titre' | 'sousTitre' | 'question' | 'occupe' | 'retour' | 'fermer'> & { id: string };

/** What the dialog is about, between the two ways out of it. */
function EnTete({ id, titre, sousTitre, question, occupe, retour, fermer }: PropsEnTete) {
  const t = useTextesAppli();
  return (
    <header
      className={`flex items-start gap-1 border-b border-transparent pe-2 pt-3 data-defile:border-line ${retour ? 'ps-2' : 'ps-5'}`}
    >
      {retour && (
        <button type="button" aria-label={t.retour} disabled={occupe} onClick={retour} className={boutonIcone}>
          <ArrowLeft className="rtl:-scale-x-100" />
        </button>
      )}
      <div className="min-w-0 flex-1 pt-2">
        {titre && (
          <h2 id={id} className="text-xl font-semibold">
            <bdi>{titre}</bdi>
          </h2>
        )}
        {sousTitre && <p className="text-sm text-muted">{sousTitre}</p>}
      </div>
      {!question && (
        <button type="button" aria-label={t.mdp.close} disabled={occupe} onClick={fermer} className={boutonIcone}>
          <X />
        </button>
      )}
    </header>
  );
}

type PropsPied = Pick<Props, 'message' | 'annuler' | 'oublier' | 'pied' | 'question' | 'occupe' | 'fermer'> & {
  fait: boolean;
};

function Pied({ message, annuler, oublier, pied, question, occupe, fait, fermer }: PropsPied) {
  if (!message && !annuler && !pied) return null;
  return (
    <footer
      className={`flex flex-col gap-3 px-5 pb-[calc(1.25rem+env(safe-area-inset-bottom))] ${question ? 'pt-1' : 'border-t border-line pt-3'}`}
    >
      {message}
      <div
        className={`flex flex-wrap items-center justify-end gap-3 ${question ? '' : 'max-sm:*:last:flex-1 max-sm:*:last:basis-36'}`}
      >
        {annuler && (
          <button
            type="button"
            disabled={occupe}
            onClick={() => {
              if (!fait) oublier?.();
              fermer();
            }}
            className={boutonTexte}
          >
            {annuler}
          </button>
        )}
        {pied}
      </div>
    </footer>
  );
}
