import { useEffect, useEffectEvent, useRef } from 'react';
import { draftKey, filledUp, forgetDraft, keepDraft, readDraft } from '../../core/client/kept-drafts';
import { newUuid } from '../../core/client/query';
import { useBrouillon } from '../../ui/use-brouillon';
import type { SupportAttachment } from '../attachments/attachments';
import { usePieces } from '../attachments/attachments-view';
import { fetchThreadMessages, type SupportThread } from './support-service';

/** The draft's name, by its conversation's id or what stands for a new one. */
const brouillonDe = (nom: string) => `support:${nom}`;
const VIDE = { texte: '', pieces: [] as readonly SupportAttachment[], ids: {} as Record<string, string> };

const contenuDe = ({ texte, pieces }: typeof VIDE) => [texte.trim(), ...pieces.map(({ url }) => url)];

/**
 * A message that is being written, kept until it is sent; `plus` are further fields of its form. `idPour` gives one id to
 * all tries to send the same: what was changed after a lost answer is another message.
 */
export function useMessageEcrit<T extends object>(nom: string, plus: T) {
  const [ecrit, ecrire, oublier] = useBrouillon(brouillonDe(nom), () => ({ ...VIDE, ...plus }));
  const pieces = usePieces(ecrit.pieces, (change) => ecrire((avant) => ({ ...avant, pieces: change(avant.pieces) })));
  const idPour = (...quoi: string[]) => {
    const cle = quoi.join('\n');
    const id = ecrit.ids[cle] ?? newUuid();
    ecrire((avant) => ({ ...avant, ids: { ...avant.ids, [cle]: id } }));
    return id;
  };
  /** The next one begins empty. */
  const vider = () => {
    ecrire({ ...VIDE, ...plus });
    oublier();
  };
  const contenu = contenuDe(ecrit);
  return { ecrit, ecrire, pieces, idPour, vider, contenu };
}

/** What was being written when the office closed a conversation goes on in a new message, after what is begun there. */
export function reprendreEcrit(ferme: string, nouveau: string): void {
  const [de, a] = [ferme, nouveau].map((nom) => draftKey(brouillonDe(nom))) as [string, string];
  if (!readDraft(de)) return;
  const [reste, debut] = [de, a].map((cle) => filledUp(VIDE, readDraft(cle))) as [typeof VIDE, typeof VIDE];
  const texte = [debut.texte, reste.texte].filter(Boolean).join('\n\n');
  keepDraft(a, { ...debut, texte, pieces: [...debut.pieces, ...reste.pieces] });
  forgetDraft(de);
}

/**
 * The phone may have ended the app between a new conversation and its first message, which then stands nowhere but in its
 * form: `reprendre` opens it. One that has arrived all the same is forgotten there.
 */
export function useMessageEnSuspens(
  nouveau: string,
  fils: readonly SupportThread[] | null,
  reprendre: () => void,
): void {
  const trouve = useRef(false);
  const chercher = useEffectEvent(async () => {
    if (trouve.current) return;
    const cle = draftKey(brouillonDe(nouveau));
    const ecrit = filledUp(VIDE, readDraft(cle)) as typeof VIDE;
    const fil = fils?.find(({ id }) => Object.values(ecrit.ids).includes(id));
    if (!fil) return;
    trouve.current = true; // who closes the form again isn't asked twice
    const message = ecrit.ids[[fil.id, ...contenuDe(ecrit)].join('\n')];
    if ((await fetchThreadMessages(fil.id)).some(({ id }) => id === message)) forgetDraft(cle);
    else reprendre();
  });
  useEffect(() => {
    void chercher().catch(() => {}); // the words stay where they are
  }, [fils]);
}
