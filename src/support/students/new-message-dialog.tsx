/*
 * Lets someone write a first message to the office for a student, with a subject and attachments,
 * or points them to the dashboard when the request belongs there. The draft lives in
 * `useMessageEcrit` and each field writes its change back through `ecrire`. The chosen category,
 * together with the student's sessions, decides whether the form is shown, shown with a notice, or
 * replaced by a link. `envoyer` turns the draft into a conversation; clearing, reloading and
 * closing wait for its success.
 */
import { Send } from 'lucide-react';
import { afficherAlerte } from '../../core/alerts';
import { useActingFor } from '../../core/parents/acting-for';
import { fetchStudentSessions } from '../../core/sessions/sessions-service';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonPrincipal } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { LuEnFamille } from '../../ui/family-reads';
import { Champ, ChampListe, ChampTexte } from '../../ui/field';
import { LienAppli } from '../../ui/links';
import { Message } from '../../ui/message';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { attachmentTexts } from '../attachments/attachments-texts';
import { BoutonJoindre, PiecesChoisies } from '../attachments/attachments-view';
import { createStudentThread } from '../conversations/support-service';
import { useMessageEcrit } from '../conversations/use-written-message';
import { type Bureau, EtatBureau } from '../office/etat-bureau';
import { closedAutoReply } from '../office/office-words';
import { TEXTES_SUPPORT_ELEVE } from './student-support-texts';
import {
  askedOnHome,
  isSessionRequest,
  SELECTABLE_SUPPORT_CATEGORIES,
  SUPPORT_CATEGORIES,
  type SupportCategory,
} from './support-categories';

interface Props {
  studentId: string;
  /**
   * Null is accepted: the message can still be sent, but no closing-hours notice follows it.
   */
  bureau: Bureau | null;
  /**
   * Awaited after a successful send and before the dialog closes; the student page passes its
   * list's reload here.
   */
  envoye: () => Promise<void>;
  fermer: () => void;
}

/** Begins a conversation with the office. What the user may ask for a session is asked for on the home instead. */
export function NewMessageDialog({ studentId, bureau, envoye, fermer }: Props) {
  const langue = useLangueAppli();
  const { t } = useLang();
  const envoi = useEnvoi();
  // The starting draft. An empty category means that no subject is chosen yet and matches the
  // first `<option>` of the list.
  const vide = { category: '' as SupportCategory | '', precision: '' };
  // The student page uses the same `nouveau:` key to bring back a pending message and to carry
  // over one begun in a closed conversation. Change the key in all these places together, or they
  // will no longer refer to the same draft.
  const { ecrit, ecrire, pieces, idPour, vider, contenu } = useMessageEcrit(`nouveau:${studentId}`, vide);
  const { category, precision, texte } = ecrit;
  const personnes = useActingFor();
  const { donnees: sessions } = useDonnees(() => fetchStudentSessions(studentId), [studentId]);
  // `none` shows the plain form, `some` adds a notice above it, and `all` replaces both the fields
  // and the send button. Until the sessions are loaded the answer is `none`, so the form stays
  // usable meanwhile.
  const accueil = sessions && isSessionRequest(category) ? askedOnHome(category, sessions, personnes) : 'none';
  const ailleurs = accueil === 'all';
  // Spaces alone don't count as an answer. The category `other` also needs its precision: with a
  // message typed but a precision of two spaces, the button stays disabled.
  const complet = category && texte.trim() && (category !== 'other' || precision.trim());

  function envoyer() {
    // The button is already disabled without a category; this check also removes the empty string
    // from the type, so that `category` can index `SUPPORT_CATEGORIES` below.
    if (!category) return;
    // For `other` the user's own words become the subject; otherwise it is the category's fixed
    // entry, which the student page passes through `translateSupportCategory` for display.
    const subject = category === 'other' ? precision.trim() : SUPPORT_CATEGORIES[category];
    // Needed before the message id, which is derived from this one and the draft's contents.
    const threadId = idPour(category, subject);
    const message = { id: idPour(threadId, ...contenu), body: texte, attachments: ecrit.pieces };
    // `id` comes from the spread and belongs to the message, while `threadId` identifies the
    // conversation, so the two ids travel side by side.
    const fil = { ...message, threadId, subject, category, categoryOther: precision };
    return envoi.envoyer(() => createStudentThread(studentId, fil), {
      reussi: async () => {
        // Runs only once the send has succeeded, so a failed attempt leaves the draft in place to
        // be sent again.
        vider();
        await envoye();
        fermer();
        // Comes after closing, so the notice isn't shown over the form. It needs a known office
        // state: with `bureau` null nothing is said.
        if (bureau && !bureau.ouvert) afficherAlerte(closedAutoReply(bureau.heures, langue));
      },
    });
  }

  return (
    <Dialogue
      titre={t('stu.sup.newMessage')}
      fermer={fermer}
      envoi={envoi}
      message={envoi.message || (pieces.refus && <Message ton="rose">{pieces.refus}</Message>)}
      annuler={t('btn.cancel')}
      oublier={vider}
      pied={
        ailleurs ? (
          <LienAppli href={`/${langue}/dashboard`} className={boutonPrincipal}>
            {t('stu.sup.goToSessions')}
          </LienAppli>
        ) : (
          <BoutonOccupe
            type="button"
            occupe={envoi.occupe}
            disabled={!complet || pieces.occupe}
            icone={<Send className="rtl:-scale-x-100" />}
            texte={t('stu.sup.send')}
            texteOccupe={t('stu.sup.sending')}
            onClick={envoyer}
          />
        )
      }
    >
      <div className="flex flex-col gap-4">
        <ChampListe
          libelle={`${t('stu.sup.requestSubject')} *`}
          required
          value={category}
          onChange={(e) => ecrire({ category: e.target.value as SupportCategory })}
        >
          <option value="">{t('stu.sup.selectSubject')}</option>
          {SELECTABLE_SUPPORT_CATEGORIES.map((key) => (
            <option key={key} value={key}>
              {t(`stu.sup.cat.${key}`)}
            </option>
          ))}
        </ChampListe>
        {category === 'other' && (
          <Champ
            libelle={`${t('stu.sup.precise')} *`}
            required
            placeholder={t('stu.sup.preciseHolder')}
            value={precision}
            onChange={(e) => ecrire({ precision: e.target.value })}
          />
        )}
        {accueil === 'some' && <Message ton="blue">{TEXTES_SUPPORT_ELEVE[langue].ownOnHome}</Message>}
        {ailleurs ? (
          <Message ton="amber">
            <p className="font-semibold">{t('stu.sup.sessionOnlyTitle')}</p>
            <p>{t('stu.sup.sessionOnlyMsg')}</p>
          </Message>
        ) : (
          <>
            <LuEnFamille eleve={studentId} />
            <ChampTexte
              libelle={`${t('stu.sup.yourMessage')} *`}
              required
              placeholder={t('stu.sup.describeRequest')}
              rows={5}
              value={texte}
              onChange={(e) => ecrire({ texte: e.target.value })}
            />
            <PiecesChoisies etat={pieces} />
            <div>
              <BoutonJoindre etat={pieces} />
              <p className="text-sm text-muted">{attachmentTexts(langue).aide}</p>
            </div>
          </>
        )}
        <EtatBureau bureau={bureau} siFerme />
      </div>
    </Dialogue>
  );
}
