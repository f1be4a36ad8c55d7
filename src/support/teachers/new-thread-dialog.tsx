/*
 * Shows the form with which a teacher opens a conversation: subject, category, first message and
 * attachments. What is typed lives in the written-message hook under the key 'nouveau', and the
 * first gap in it is worked out anew at each render. Sending creates the thread and its first
 * message in one call, then empties the form, lets the page open the conversation, and closes the
 * dialog, in that order.
 */
import { Send } from 'lucide-react';
import { useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { BoutonOccupe } from '../../ui/busy-button';
import { Dialogue } from '../../ui/dialog';
import { Champ, ChampListe, ChampTexte } from '../../ui/field';
import { Formulaire } from '../../ui/form';
import { Message } from '../../ui/message';
import { useEnvoi } from '../../ui/use-envoi';
import { attachmentTexts } from '../attachments/attachments-texts';
import { BoutonJoindre, PiecesChoisies } from '../attachments/attachments-view';
import { createTeacherThread } from '../conversations/support-service';
import { useMessageEcrit } from '../conversations/use-written-message';
import { type Bureau, EtatBureau } from '../office/etat-bureau';
import { closedAutoReply } from '../office/office-words';
import { TEXTES_SUPPORT_PROFESSEUR } from './teacher-support-texts';

/**
 * Exported because the teacher's page sets the same limit on replies, so that a first message and
 * a later one may be equally long.
 */
export const LONGUEUR_MESSAGE = 1000;
const LONGUEUR_SUJET = 120;
const LONGUEUR_PRECISION = 80;

/**
 * The keys of the French texts are the list of categories: one added there is accepted here too.
 * The select draws its options from the same texts in the reader's language.
 */
type Categorie = keyof typeof TEXTES_SUPPORT_PROFESSEUR.fr.categories;

interface Props {
  teacherId: string;
  /**
   * Null when nothing is known of the office's hours; the notice that it is closed is then left
   * out after sending.
   */
  bureau: Bureau | null;
  /** Opens the new conversation. */
  envoye: (threadId: string) => Promise<void>;
  fermer: () => void;
}

/** Begins a teacher's conversation with the office. */
export function NewThreadDialog({ teacherId, bureau, envoye, fermer }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(TEXTES_SUPPORT_PROFESSEUR, langue);
  const envoi = useEnvoi();
  // The assertion lets the category take any of the keys; the start value alone would be inferred
  // as a plain string.
  const vide = { sujet: '', categorie: 'support' as Categorie, precision: '' };
  const { ecrit, ecrire, pieces, idPour, vider, contenu } = useMessageEcrit('nouveau', vide);
  // True from the first attempt to send. Until then nothing is marked or complained of, although
  // the gaps are already known.
  const [essaye, setEssaye] = useState(false);

  const { sujet, categorie, precision, texte } = ecrit;
  // The order is that of the fields on the screen, and only the first gap is reported. With a
  // blank subject and no message, the subject alone is marked. The detail counts only for the
  // category 'other', and the message is missing only if every part of its content is empty, so
  // one filled part will do.
  const manques = [
    !sujet.trim() && { champ: 'sujet', texte: t.errSubject },
    categorie === 'other' && !precision.trim() && { champ: 'precision', texte: t.errOther },
    contenu.every((partie) => !partie) && { champ: 'texte', texte: t.errMessage },
  ];
  // Undefined when all three entries are false, which means that the form may go.
  const [manque] = manques.filter((un) => un !== false);

  async function envoyer() {
    setEssaye(true);
    // An upload that still runs stops the sending as well, since the message would leave without
    // that file. The button is disabled meanwhile, but a form can also be submitted with the Enter
    // key.
    if (manque || pieces.occupe) return;
    // Blanks around the subject or the detail are cut first, so that they make no difference to
    // the id that is asked for.
    const threadId = idPour(sujet.trim(), categorie, precision.trim());
    // The message's id is asked for with the thread's id as well as the content, so the thread's
    // has to come first.
    const message = { id: idPour(threadId, ...contenu), body: texte, attachments: ecrit.pieces };
    const fil = { ...message, threadId, subject: sujet, category: categorie, categoryOther: precision };
    await envoi.envoyer(() => createTeacherThread(teacherId, fil), {
      reussi: async () => {
        setEssaye(false); // the fields are empty until the conversation is there
        vider();
        // Waited for before closing: the page reads its list again in there, and the dialog stays
        // until the conversation can be shown.
        await envoye(threadId);
        fermer();
        if (bureau && !bureau.ouvert) afficherAlerte(closedAutoReply(bureau.heures, langue));
      },
    });
  }

  // Goes away by itself as soon as the field is filled, since the gap is recomputed at each
  // render.
  const incomplet = essaye && manque ? manque.texte : null;
  // A gap in the form comes before a refused attachment, and hides the message of the last sending
  // too.
  const refus = incomplet ?? pieces.refus;
  return (
    <Formulaire envoyer={envoyer} marques={essaye && manque ? [manque.champ] : []}>
      <Dialogue
        titre={t.newThread}
        fermer={fermer}
        envoi={envoi}
        message={(!incomplet && envoi.message) || (refus && <Message ton="rose">{refus}</Message>)}
        annuler={t.cancel}
        oublier={vider}
        pied={
          <BoutonOccupe
            type="submit"
            occupe={envoi.occupe}
            disabled={pieces.occupe}
            icone={<Send className="rtl:-scale-x-100" />}
            texte={t.submit}
            texteOccupe={t.sending}
          />
        }
      >
        <div className="flex flex-col gap-4">
          <Champ
            name="sujet"
            libelle={`${t.subject} *`}
            maxLength={LONGUEUR_SUJET}
            value={sujet}
            onChange={(e) => ecrire({ sujet: e.target.value })}
          />
          <ChampListe
            libelle={t.category}
            value={categorie}
            onChange={(e) => ecrire({ categorie: e.target.value as Categorie })}
          >
            {Object.entries(t.categories).map(([cle, nom]) => (
              <option key={cle} value={cle}>
                {nom}
              </option>
            ))}
          </ChampListe>
          {categorie === 'other' && (
            <Champ
              name="precision"
              libelle={`${t.categoryOther} *`}
              maxLength={LONGUEUR_PRECISION}
              value={precision}
              onChange={(e) => ecrire({ precision: e.target.value })}
            />
          )}
          <ChampTexte
            name="texte"
            libelle={`${t.firstMessage} *`}
            rows={5}
            maxLength={LONGUEUR_MESSAGE}
            value={texte}
            onChange={(e) => ecrire({ texte: e.target.value })}
          />
          <PiecesChoisies etat={pieces} />
          <div>
            <BoutonJoindre etat={pieces} />
            <p className="text-sm text-muted">{attachmentTexts(langue).aide}</p>
          </div>
          <EtatBureau bureau={bureau} siFerme />
        </div>
      </Dialogue>
    </Formulaire>
  );
}
