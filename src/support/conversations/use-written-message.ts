import { newUuid } from '../../core/client/query';
import { useBrouillon } from '../../ui/use-brouillon';
import type { SupportAttachment } from '../attachments/attachments';
import { usePieces } from '../attachments/attachments-view';

const VIDE = { texte: '', pieces: [] as readonly SupportAttachment[], ids: {} as Record<string, string> };

/**
 * A message that is being written, kept until it is sent; `plus` are further fields of its form. `idPour` gives one id to
 * all tries to send the same: what was changed after a lost answer is another message.
 */
export function useMessageEcrit<T extends object>(nom: string, plus: T) {
  const [ecrit, ecrire, oublier] = useBrouillon(`support:${nom}`, () => ({ ...VIDE, ...plus }));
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
