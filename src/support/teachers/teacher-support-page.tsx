/*
 * Lists a teacher's conversations with the office, page by page, and shows over them either one
 * conversation or the form for a new one. The state holds only the id of the open conversation and
 * whether the form is open; the conversation itself is looked up in the list that was read. Hence
 * a new thread has to be in the list before its id can show anything.
 */
import { MessageCircle, Plus } from 'lucide-react';
import { useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { boutonPrincipal, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { GlypheMessage } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { Message } from '../../ui/message';
import { pourProfs } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Pagination, usePagination } from '../../ui/pagination';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { Conversation } from '../conversations/conversation';
import { fetchTeacherThreads, replyAsTeacher } from '../conversations/support-service';
import { ThreadRow } from '../conversations/thread-row';
import { reprendreEcrit, useMessageEnSuspens } from '../conversations/use-written-message';
import { EtatBureau, useBureau } from '../office/etat-bureau';
import { LONGUEUR_MESSAGE, NewThreadDialog } from './new-thread-dialog';
import { TEXTES_SUPPORT_PROFESSEUR } from './teacher-support-texts';

/**
 * Also the threshold for the pager: 20 conversations do without it, 21 bring it up. It is compared
 * with this constant and not with the size chosen, so that picking a larger page doesn't take away
 * the means of going back.
 */
const PAR_PAGE = 20;

/** A teacher's line to the office, for emergencies. */
export default pourProfs(function TeacherSupportPage({ user }) {
  const t = textPicker(TEXTES_SUPPORT_PROFESSEUR, useLangueAppli());
  const { focusId } = useFocusTarget();
  const etat = useDonnees(() => fetchTeacherThreads(user.id), [user.id], ['support_threads']);
  const bureau = useBureau(user.gender);
  // Starts with the conversation that the address or a notification points at, if there is one.
  // Only the first render reads it, so closing that conversation holds.
  const [ouverte, setOuverte] = useState(focusId);
  const [compose, setCompose] = useState(false);
  // The key has to be the one that the dialog writes under: it is the dialog that gets opened
  // again for a message left unsent.
  useMessageEnSuspens('nouveau', etat.donnees, () => setCompose(true));
  // Empty before the first reading too, so an empty array alone doesn't prove that the teacher has
  // no conversations.
  const fils = etat.donnees ?? [];
  const { slice, setPage, setPerPage, ...pages } = usePagination(fils, PAR_PAGE);
  // Undefined while the list isn't there, or when no thread in it has that id; then simply no
  // conversation is shown. The search goes through all the threads, not just those of the current
  // page.
  const fil = fils.find(({ id }) => id === ouverte);

  const ecrire = () => {
    // Closes the conversation first, so that it and the form never lie over each other.
    setOuverte(null);
    setCompose(true);
  };
  return (
    <div className="mx-auto flex w-full max-w-2xl flex-col gap-4">
      <PageHeader
        kicker={t.kicker}
        title={t.title}
        subtitle={t.subtitle}
        icon={GlypheMessage}
        actions={
          <button type="button" onClick={ecrire} className={`${boutonPrincipal} max-sm:w-full`}>
            <Plus />
            {t.newThread}
          </button>
        }
      />
      <Message ton="amber">
        <p className="font-semibold">{t.emergencyTitle}</p>
        <p>{t.emergencyBody}</p>
      </Message>
      <section className="flex flex-col gap-2">
        <h2 className="font-semibold">{t.threadList}</h2>
        <EtatListe etat={etat} vide={fils.length === 0 && <EmptyState icon={MessageCircle} title={t.empty} />}>
          <div className={`${carte} divide-y divide-line overflow-hidden`}>
            {slice.map((un) => (
              <ThreadRow
                key={un.id}
                fil={un}
                titre={un.subject}
                nonLu={t.unread}
                badge={un.status === 'closed' && <Badge>{t.statusClosed}</Badge>}
                ouvrir={() => setOuverte(un.id)}
              />
            ))}
          </div>
          {fils.length > PAR_PAGE && <Pagination {...pages} onPageChange={setPage} onPerPageChange={setPerPage} />}
        </EtatListe>
      </section>
      {(etat.donnees || etat.erreur) && <EtatBureau bureau={bureau} />}
      {fil && (
        <Conversation
          key={fil.id}
          fil={fil}
          moi="teacher"
          titre={fil.subject}
          sousTitre={`${t.title} · ${fil.status === 'closed' ? t.statusClosed : t.statusOpen}`}
          mots={{
            aucun: t.noMessage,
            moi: t.me,
            bureau: t.office,
            ecrire: t.typeReply,
            envoyer: t.reply,
            envoi: t.sending,
            fermee: t.closedNote,
            nouveau: t.newThread,
          }}
          max={LONGUEUR_MESSAGE}
          bureau={bureau}
          repondre={(message) => replyAsTeacher(fil, user.id, message)}
          nouveau={() => {
            // Hands what was written under this conversation's key to the key of the form, before
            // the form is mounted and looks there.
            reprendreEcrit(fil.id, 'nouveau');
            ecrire();
          }}
          fermer={() => setOuverte(null)}
        />
      )}
      {compose && (
        <NewThreadDialog
          teacherId={user.id}
          bureau={bureau}
          envoye={async (id) => {
            // Read first, then open: with the id set earlier, the search in the old list would
            // find nothing. The dialog waits for both steps and closes itself afterwards.
            await etat.recharger();
            setOuverte(id);
          }}
          fermer={() => setCompose(false)}
        />
      )}
    </div>
  );
});
