/*
 * Draws a conversation's messages under day headings, beginning with the newest and adding older
 * ones as the reader scrolls up. `depuis` is the index of the first message drawn; an observer on
 * the first rows lowers it until it is 0. Two effects move the same scroll position, that of the
 * list's `offsetParent`: one makes up for rows added above, the other follows the end while the
 * reader is near it.
 */
import { memo, useEffect, useRef, useState, type RefObject } from 'react';
import { flushSync } from 'react-dom';
import { formatHeure, formatJour } from '../../l10n/dates';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { RichText } from '../../ui/rich-text-view';
import { Suite } from '../../ui/sequence';
import { AttachmentList } from '../attachments/attachments-view';
import type { Requester, SupportMessage } from './support-service';

export interface MotsDesMessages {
  moi: string;
  bureau: string;
}

interface Props {
  /** The oldest first. */
  messages: readonly SupportMessage[];
  /**
   * Messages of this role stand on the own side; those of another role get the author's name and
   * the office's label.
   */
  moi: Requester;
  mots: MotsDesMessages;
}

/** More than fit on a screen: the others wait until one scrolls up. */
const AU_DEBUT = 14;
const PAR_FOIS = 30;
/** When one of so many first ones comes into view, those before them are drawn. */
const AVANCE = 5;

/** The messages of a conversation by days, in a dialog that scrolls. */
export const Messages = memo(function Messages({ messages, moi, mots }: Props) {
  const langue = useLangueAppli();
  // An index from the start, so messages appended later are drawn without changing it. With 50
  // messages it goes from 36 to 6 to 0; with 14 or fewer it begins at 0.
  const [depuis, setDepuis] = useState(() => Math.max(0, messages.length - AU_DEBUT));
  const liste = useRef<HTMLOListElement>(null);
  useFinEnVue(liste);

  // Runs again whenever `depuis` changes, since other rows are then the first. An observer also
  // reports right after `observe`, so rows already in view bring older ones without scrolling.
  useEffect(() => {
    if (depuis === 0) return;
    const premiers = [...liste.current!.children].slice(0, AVANCE);
    const observateur = new IntersectionObserver((vus) => {
      if (!vus.some(({ isIntersecting }) => isIntersecting)) return;
      const premier = premiers[0] as HTMLElement;
      const avant = premier.getBoundingClientRect().top;
      // Drawn at once, so that the second measurement includes the new rows: if they push the row
      // from 40 to 940, `scrollTop` grows by 900.
      flushSync(() => setDepuis(Math.max(0, depuis - PAR_FOIS)));
      // What one reads stays where it is.
      premier.offsetParent!.scrollTop += premier.getBoundingClientRect().top - avant;
    });
    for (const message of premiers) observateur.observe(message);
    return () => observateur.disconnect();
  }, [depuis]);

  const jourDe = (message?: SupportMessage) => message && formatJour(message.createdAt, langue);
  return (
    <ol ref={liste} className="flex flex-col gap-4">
      {messages.slice(depuis).map((message, rang) => {
        const jour = jourDe(message);
        // The first row drawn has a heading even when the message before it, not drawn yet, is of
        // the same day.
        const nouveauJour = rang === 0 || jour !== jourDe(messages[depuis + rang - 1]);
        return (
          <li key={message.id} className="flex flex-col gap-4">
            {nouveauJour && <h3 className="text-center text-sm font-semibold text-muted">{jour}</h3>}
            <UnMessage message={message} aMoi={message.authorRole === moi} mots={mots} />
          </li>
        );
      })}
    </ol>
  );
});

interface MessageProps {
  message: SupportMessage;
  aMoi: boolean;
  mots: MotsDesMessages;
}

const UnMessage = memo(function UnMessage({ message, aMoi, mots }: MessageProps) {
  const { body, attachments, authorName, createdAt } = message;
  const heure = <bdi key="heure">{formatHeure(createdAt, useLangueAppli())}</bdi>;
  return (
    <div
      className={`flex max-w-[85%] min-w-0 flex-col gap-1 ${aMoi ? 'items-end self-end' : 'items-start self-start'}`}
    >
      <div
        dir="auto"
        className={`flex max-w-full flex-col gap-2 rounded-card px-3.5 py-2.5 wrap-anywhere ${aMoi ? 'rounded-ee-mark bg-blue-soft' : 'rounded-es-mark border border-line bg-surface'}`}
      >
        {body && (aMoi ? <p className="whitespace-pre-wrap">{body}</p> : <RichText text={body} />)}
        <AttachmentList items={attachments} />
      </div>
      <Suite
        className="text-xs text-muted"
        parties={aMoi ? [mots.moi, heure] : [authorName && <bdi key="nom">{authorName}</bdi>, mots.bureau, heure]}
      />
    </div>
  );
});

/** Keeps the newest message in sight, also above a keyboard, until one scrolls away from it. */
function useFinEnVue(liste: RefObject<HTMLElement | null>): void {
  useEffect(() => {
    const contenu = liste.current;
    const defile = contenu?.offsetParent;
    if (!contenu || !defile) return;
    // True from the start, so the observer's first report scrolls to the newest message.
    let auBout = true;
    const suivre = () => {
      // With a height of 1000, 600 of it visible, a `scrollTop` of 350 leaves 50 and still
      // follows; 340 leaves 60 and doesn't.
      auBout = defile.scrollHeight - defile.clientHeight - defile.scrollTop < 60;
    };
    const observateur = new ResizeObserver(() => {
      if (auBout) defile.scrollTop = defile.scrollHeight;
    });
    // The list grows with a new message, while its scrolling parent shrinks above a keyboard: both
    // must be watched.
    observateur.observe(contenu);
    observateur.observe(defile);
    defile.addEventListener('scroll', suivre, { passive: true });
    return () => {
      observateur.disconnect();
      defile.removeEventListener('scroll', suivre);
    };
  }, [liste]);
}
