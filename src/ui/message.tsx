import { CircleAlert, CircleCheck, Info, TriangleAlert } from 'lucide-react';
import { useCallback, useEffect, useRef, useState, type ReactNode } from 'react';
import { failureWords } from '../l10n/shell/failure-words';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { annoncer } from './announce';
import { boutonSecondPetit, message } from './classes';
import { glisserVers } from './glide';
import { BoutonRecharger } from './missing-part';
import { FOND, TRAIT } from './tones';

const SIGNES = { blue: Info, emerald: CircleCheck, amber: TriangleAlert, rose: CircleAlert };
type Ton = keyof typeof SIGNES;

interface MessageProps {
  ton: Ton;
  /** It has come with what the user did, and is read out. A refusal always is; for the others `useMessage` says so. */
  nouveau?: boolean;
  children: ReactNode;
}

/**
 * What an action led to, where the action was: news, success, a rule, a refusal. The error of a request that got no
 * answer is said in the user's words.
 */
export function Message({ ton, nouveau = false, children }: MessageProps) {
  const t = useTextesAppli();
  const Signe = SIGNES[ton];
  const texte = typeof children === 'string' ? failureWords(children, t) : children;
  const boite = useRef<HTMLDivElement>(null);
  const aDire = nouveau && ton !== 'rose' && (typeof texte !== 'string' || texte);
  useEffect(() => {
    if (aDire) annoncer(boite.current!);
  }, [aDire]);
  return (
    <div ref={boite} role={ton === 'rose' ? 'alert' : undefined} className={`${message} ${FOND[ton]} ${TRAIT[ton]}`}>
      <Signe />
      {/* Some refusals are French in every language. */}
      <div dir={typeof texte === 'string' ? 'auto' : undefined} className="min-w-0 flex-1 whitespace-pre-line">
        {texte}
        {children === 'incomplete' && (
          <div className="mt-2">
            <BoutonRecharger className={boutonSecondPetit} />
          </div>
        )}
      </div>
    </div>
  );
}

/**
 * The message that a screen or dialog has to show now, and the function that sets it:
 *
 *   const [message, dire] = useMessage();
 *   dire('emerald', t.envoye, 5_000); // goes after five seconds; without a time it stays
 *   dire('rose', res.error || t.erreur);
 *   dire(null);
 */
export function useMessage(): [ReactNode, (ton: Ton | null, texte?: ReactNode, dureeMs?: number) => void] {
  const [dit, setDit] = useState<{ ton: Ton; texte: ReactNode; dureeMs?: number } | null>(null);
  useEffect(() => {
    if (!dit?.dureeMs) return;
    const minuteur = setTimeout(() => setDit(null), dit.dureeMs);
    return () => clearTimeout(minuteur);
  }, [dit]);
  const dire = useCallback(
    (ton: Ton | null, texte?: ReactNode, dureeMs?: number) => setDit(ton && { ton, texte, dureeMs }),
    [],
  );
  return [
    dit && (
      <Message ton={dit.ton} nouveau>
        {dit.texte}
      </Message>
    ),
    dire,
  ];
}

const montrer = (element: HTMLElement | null) => void (element && glisserVers(element, 'nearest'));

/** Brings a message into view that stands away from the button that led to it. */
export function MessageEnVue({ message }: { message: ReactNode }) {
  return (
    message && (
      <div ref={montrer} className="scroll-mt-20 scroll-mb-24">
        {message}
      </div>
    )
  );
}
