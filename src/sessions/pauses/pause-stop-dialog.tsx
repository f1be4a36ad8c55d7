import type { ReactNode } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { BoutonOccupe } from '../../ui/busy-button';
import { carte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Repliable } from '../../ui/folding';
import { Message } from '../../ui/message';
import { MotifFacultatif } from '../../ui/optional-reason';
import { SousTitreDeSession, type SessionAChanger } from '../slots/session-lines';
import { PAUSE_STOP_TEXTS } from './pause-stop-texts';

interface Props {
  titre: string;
  session: SessionAChanger;
  /** In whose name it is asked. */
  studentId: string;
  /** "You are about to ask for … of:"; the session's subject follows. */
  annonce: string;
  rulesTitle: string;
  rules: readonly string[];
  /** A main button's class, by what it leads to. */
  bouton?: string;
  reasonPlaceholder: string;
  motif: string;
  changerMotif: (motif: string) => void;
  occupe: boolean;
  message: ReactNode;
  envoyer: () => unknown;
  fermer: () => void;
  /** Between the announcement and the rules, folded: they say the same. */
  comparaison?: ReactNode;
  /** After the rules. */
  children?: ReactNode;
}

/** States the rules of a pause, a stop or a reactivation before it is asked for. */
export function PauseStopDialog(props: Props) {
  const { titre, session, occupe, fermer, motif, changerMotif } = props;
  const t = textPicker(PAUSE_STOP_TEXTS, useLangueAppli());
  const { mdp } = useTextesAppli();
  return (
    <Dialogue
      titre={titre}
      sousTitre={<SousTitreDeSession session={session} />}
      fermer={fermer}
      occupe={occupe}
      message={props.message}
      annuler={t.cancel}
      pied={
        <BoutonOccupe
          type="button"
          occupe={occupe}
          texte={t.confirmRequest}
          texteOccupe={mdp.sending}
          className={props.bouton}
          onClick={props.envoyer}
        />
      }
    >
      <div className="flex flex-col gap-5">
        <p>
          {renderBoldMarkup(props.annonce)} <b>{session.subject}</b>.
        </p>
        {props.comparaison && (
          <section className={carte}>
            <Repliable titre={t.button}>{props.comparaison}</Repliable>
          </section>
        )}
        <Message ton="blue">
          <p className="font-semibold">{props.rulesTitle}</p>
          <ul className="mt-2 flex list-disc flex-col gap-1.5 ps-4">
            {props.rules.map((regle) => (
              <li key={regle}>{renderBoldMarkup(regle)}</li>
            ))}
          </ul>
        </Message>
        {props.children}
        <MotifFacultatif
          eleve={props.studentId}
          libelle={t.reasonLabel}
          placeholder={props.reasonPlaceholder}
          disabled={occupe}
          value={motif}
          onChange={(e) => changerMotif(e.target.value)}
        />
      </div>
    </Dialogue>
  );
}
