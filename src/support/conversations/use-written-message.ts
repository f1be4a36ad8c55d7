import { draftKey, filledUp, forgetDraft, keepDraft, readDraft } from '../../core/client/kept-drafts';
import { newUuid } from '../../core/client/query';
import { useBrouillon } from '../../ui/use-brouillon';
import type { SupportAttachment } from '../attachments/attachments';
import { usePieces } from '../attachments/attachments-view';

/** The draft's name, by its conversation's id or what stands for a new one. */
const brouillonDe = (nom: string) => `support:${nom}`;
const VIDE = { texte: '', pieces: [] as readonly SupportAttachment[], ids: {} as Record<string, string> };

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
  const contenu = [ecrit.texte.trim(), ...ecrit.pieces.map(({ url }) => url)];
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
