import { MessageCircle, Send } from 'lucide-react';
import { useEffect, useEffectEvent, useRef, type Ref } from 'react';
import { afficherAlerte } from '../../core/alerts';
import type { Result } from '../../core/client/query';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { annoncer } from '../../ui/announce';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { EmptyState } from '../../ui/empty-state';
import { LuEnFamille } from '../../ui/family-reads';
import { ChampTexte } from '../../ui/field';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { type Envoi, useEnvoi } from '../../ui/use-envoi';
import { BoutonJoindre, PiecesChoisies } from '../attachments/attachments-view';
import { type Bureau, EtatBureau } from '../office/etat-bureau';
import { closedAutoReply } from '../office/office-words';
import { Messages, type MotsDesMessages } from './messages';
import {
  fetchThreadMessages,
  markThreadReadForStudent,
  type Requester,
  type SupportMessage,
  type SupportThread,
  type Written,
} from './support-service';
import { useMessageEcrit } from './use-written-message';

export interface MotsDeConversation extends MotsDesMessages {
  aucun: string;
  ecrire: string;
  envoyer: string;
  envoi: string;
  fermee: string;
  nouveau: string;
}

interface Props {
  fil: SupportThread;
  /** The student whose conversation it is. */
  eleve?: string;
  /** On whose side the user stands. */
  moi: Requester;
  titre: string;
  sousTitre: string;
  mots: MotsDeConversation;
  /** The greatest length of an answer. */
  max?: number;
  bureau: Bureau | null;
  repondre: (message: Written) => Promise<Result>;
  /** Begins another conversation, once the office has closed this one. */
  nouveau: () => void;
  fermer: () => void;
}

/** One conversation with the office, from its newest message on. What arrives shows while it is open. */
export function Conversation(props: Props) {
  const { fil, moi, titre, sousTitre, mots, bureau, nouveau, fermer } = props;
  const etat = useDonnees(() => fetchThreadMessages(fil.id), [fil.id], ['support_messages']);
  const envoi = useEnvoi();
  const fin = useRef<HTMLDivElement>(null);

  const { id, unreadForStudent } = fil;
  const { donnees: lus } = etat;
  useEffect(() => {
    if (unreadForStudent && lus) void markThreadReadForStudent(id);
  }, [id, unreadForStudent, lus]);

  // An answer of the office is read out when it comes, not those that stood there at the opening.
  const connus = useRef<number>(null);
  useEffect(() => {
    if (!lus) return;
    const dernier = lus.at(-1);
    if (connus.current !== null && lus.length > connus.current && dernier!.authorRole !== moi) annoncer(dernier!.body);
    connus.current = lus.length;
  }, [lus, moi]);

  const envoyee = async () => {
    await etat.recharger();
    fin.current?.scrollIntoView({ block: 'end' });
  };
  return (
    <Dialogue
      titre={titre}
      sousTitre={sousTitre}
      fermer={fermer}
      occupe={envoi.occupe}
      message={envoi.message}
      pied={
        fil.status === 'closed' ? (
          <>
            <p className="w-full text-sm">{mots.fermee}</p>
            <button type="button" onClick={nouveau} className={boutonPrincipal}>
              {mots.nouveau}
            </button>
          </>
        ) : (
          <Reponse {...props} envoi={envoi} envoyee={envoyee} lus={lus} />
        )
      }
    >
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      {!etat.donnees && !etat.erreur && <Chargement />}
      {etat.donnees?.length === 0 && <EmptyState icon={MessageCircle} title={mots.aucun} dansUneCarte />}
      {etat.donnees && etat.donnees.length > 0 && <Messages messages={etat.donnees} moi={moi} mots={mots} />}
      <Fin ref={fin} bureau={bureau} />
    </Dialogue>
  );
}

function Fin({ ref, bureau }: { ref: Ref<HTMLDivElement>; bureau: Bureau | null }) {
  return (
    <div ref={ref} className="pt-4 empty:hidden">
      <EtatBureau bureau={bureau} siFerme />
    </div>
  );
}

/** The answer that is being written. It stands apart, so that typing draws no message anew. */
function Reponse({ fil, eleve, mots, max, bureau, repondre, envoi, envoyee, lus }: Props & ReponseProps) {
  const langue = useLangueAppli();
  const { ecrit, ecrire, pieces, idPour, vider, contenu } = useMessageEcrit(fil.id, {});
  const vide = contenu.every((partie) => !partie);

  // It stands there already: its answer was lost, or the phone has ended the app. What else belongs to it is done now, once.
  const essai = ecrit.ids[contenu.join('\n')];
  const arrive = !envoi.occupe && lus?.some(({ id }) => id === essai);
  /** Tried here, or before the phone ended the app. Another tab of the browser completes its own. */
  const siens = useRef(new Set(Object.values(ecrit.ids)));
  const achever = useEffectEvent(() => {
    if (!essai || !siens.current.has(essai)) return;
    void envoyer();
    siens.current.delete(essai); // once
  });
  useEffect(() => {
    if (arrive) achever();
  }, [arrive]);

  function envoyer() {
    const message = { id: idPour(...contenu), body: ecrit.texte, attachments: ecrit.pieces };
    siens.current.add(message.id);
    return envoi.envoyer(() => repondre(message), {
      reussi: async () => {
        vider();
        if (bureau && !bureau.ouvert) afficherAlerte(closedAutoReply(bureau.heures, langue));
        await envoyee();
      },
    });
  }

  return (
    <>
      {pieces.refus && (
        <div className="w-full">
          <Message ton="rose">{pieces.refus}</Message>
        </div>
      )}
      {eleve && <LuEnFamille eleve={eleve} />}
      <ChampTexte
        libelle={mots.ecrire}
        libelleCache
        placeholder={mots.ecrire}
        rows={2}
        maxLength={max}
        readOnly={envoi.occupe}
        value={ecrit.texte}
        onChange={(e) => ecrire({ texte: e.target.value })}
        className="w-full"
      />
      <PiecesChoisies etat={pieces} disabled={envoi.occupe} />
      <BoutonJoindre etat={pieces} disabled={envoi.occupe} />
      <BoutonOccupe
        type="button"
        occupe={envoi.occupe}
        disabled={vide || pieces.occupe}
        icone={<Send className="rtl:-scale-x-100" />}
        texte={mots.envoyer}
        texteOccupe={mots.envoi}
        onClick={envoyer}
      />
    </>
  );
}

interface ReponseProps {
  envoi: Envoi;
  /** Shows what was sent. */
  envoyee: () => Promise<void>;
  lus: readonly SupportMessage[] | null;
}
