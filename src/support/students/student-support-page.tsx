/*
 * Lists a student's conversations with the office, split into active and archived tabs, and opens
 * one of them or the form for a new one. A single load feeds the tabs, their counts and the open
 * conversation, while `ouverte` and `compose` decide what is shown over the list. The office's
 * state is read once and handed to the banner, the conversation and the form. Starting a message
 * from a closed conversation first carries its draft over, then swaps the conversation for the
 * form.
 */
import { CircleCheck, MessageCircle, Plus } from 'lucide-react';
import { useState } from 'react';
import { useActsForChild } from '../../core/parents/acting-for';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useLang } from '../../l10n/site/lang-provider';
import { Badge } from '../../ui/badge';
import { boutonPrincipal, boutonSecond, carte, compteur } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { GlypheMessage } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { pourEleves } from '../../ui/page-guard';
import { PageHeader } from '../../ui/page-header';
import { Onglets } from '../../ui/tabs';
import { useDonnees } from '../../ui/use-donnees';
import { useFocusTarget } from '../../ui/use-focus-target';
import { Conversation } from '../conversations/conversation';
import { fetchStudentThreads, postSupportReply, type SupportThread } from '../conversations/support-service';
import { ThreadRow } from '../conversations/thread-row';
import { reprendreEcrit, useMessageEnSuspens } from '../conversations/use-written-message';
import { EtatBureau, useBureau } from '../office/etat-bureau';
import { NewMessageDialog } from './new-message-dialog';
import { TEXTES_SUPPORT_ELEVE } from './student-support-texts';
import { translateSupportCategory } from './support-categories';

/** A student's conversations with the office. */
export default pourEleves(function StudentSupportPage({ user }) {
  const { t } = useLang();
  const textes = TEXTES_SUPPORT_ELEVE[useLangueAppli()];
  // When a parent acts for the child, the student's side of the conversation is labelled as the
  // family instead of "you".
  const pourEnfant = useActsForChild(user.id);
  const { focusId } = useFocusTarget();
  const etat = useDonnees(() => fetchStudentThreads(user.id), [user.id], ['support_threads']);
  const bureau = useBureau(user.gender);
  const [onglet, setOnglet] = useState<'active' | 'archived'>('active');
  // Holds an id, not the conversation itself. The focused id serves only as the starting value, so
  // a conversation the user has closed isn't opened again by the next render.
  const [ouverte, setOuverte] = useState(focusId);
  const [compose, setCompose] = useState(false);

  // The key has to be the one `NewMessageDialog` keeps its draft under, since the callback opens
  // that dialog for the pending message.
  useMessageEnSuspens(`nouveau:${user.id}`, etat.donnees, () => setCompose(true));

  const fils = etat.donnees ?? [];
  // Only `closed` moves a conversation to the archive; any other status, `waiting_reply` included,
  // stays here.
  const actives = fils.filter(({ status }) => status !== 'closed');
  const closes = fils.filter(({ status }) => status === 'closed');
  // Looked up again on each render, so an open conversation follows the reloaded list. It is
  // undefined while the list isn't loaded or when no conversation has that id, and then none is
  // shown.
  const fil = fils.find(({ id }) => id === ouverte);
  /** With how many there are and how many are unread: the office may have closed one with its last answer. */
  const nomDe = (texte: 'stu.sup.activeTab' | 'stu.sup.archivedTab', liste: readonly SupportThread[]) => {
    // Counts conversations, not messages. Three archived ones, one of them unread, give "(3)"
    // followed by a badge with 1. The total waits for the data, so no "(0)" appears during
    // loading, and the badge is left out at zero.
    const nonLues = liste.filter(({ unreadForStudent }) => unreadForStudent).length;
    return (
      <>
        {t(texte)}
        {etat.donnees && ` (${liste.length})`}
        {nonLues > 0 && (
          <span className={`${compteur} ms-2 min-w-5 px-1.5 text-xs/5`}>
            <span className="sr-only">{textes.unread} : </span>
            {nonLues}
          </span>
        )}
      </>
    );
  };

  // Closes the open conversation first, so that it and the form are never up together through this
  // path.
  const ecrire = () => {
    setOuverte(null);
    setCompose(true);
  };
  // A function rather than one element because the button appears in two places with different
  // looks: in the header, and inside the message for an empty active list.
  const nouveau = (classe: string) => (
    <button type="button" onClick={ecrire} className={classe}>
      <Plus />
      {t('stu.sup.newMessage')}
    </button>
  );
  // Shared by the archive and both active groups, so rows look and open the same in each.
  const rangees = (liste: readonly SupportThread[]) => (
    <div className={`${carte} divide-y divide-line overflow-hidden`}>
      {liste.map((un) => (
        <ThreadRow
          key={un.id}
          fil={un}
          titre={translateSupportCategory(un.subject, t)}
          nonLu={textes.unread}
          badge={<EtatDuFil fil={un} />}
          ouvrir={() => setOuverte(un.id)}
        />
      ))}
    </div>
  );

  return (
    <div className="mx-auto flex w-full max-w-2xl flex-col gap-4">
      <PageHeader
        kicker={t('stu.sup.kicker')}
        title={t('stu.sup.title')}
        subtitle={t('stu.sup.subtitle')}
        icon={GlypheMessage}
        actions={nouveau(`${boutonPrincipal} max-sm:w-full`)}
      />
      <Onglets
        libelle={textes.conversations}
        ouvert={onglet}
        ouvrir={setOnglet}
        onglets={[
          { cle: 'active', texte: nomDe('stu.sup.activeTab', actives) },
          { cle: 'archived', texte: nomDe('stu.sup.archivedTab', closes) },
        ]}
      >
        <div className="flex flex-col gap-4">
          {onglet === 'archived' ? (
            <EtatListe
              etat={etat}
              vide={closes.length === 0 && <EmptyState icon={CircleCheck} title={t('stu.sup.noArchived')} />}
            >
              {rangees(closes)}
            </EtatListe>
          ) : (
            <EtatListe
              etat={etat}
              vide={
                actives.length === 0 && (
                  <EmptyState
                    icon={MessageCircle}
                    title={t('stu.sup.noActive')}
                    description={t('stu.sup.createNewDesc')}
                    action={nouveau(boutonSecond)}
                  />
                )
              }
            >
              {[true, false].map((repondu) => {
                // The groups answered by the office come first, as those wait for the student.
                // With five active conversations of which two are answered, a group of 2 is
                // followed by a group of 3.
                const groupe = actives.filter(({ officeReplied }) => officeReplied === repondu);
                // An empty group leaves no heading behind; the case where both are empty is
                // covered by `vide` above.
                if (groupe.length === 0) return null;
                return (
                  <section key={String(repondu)} className="flex flex-col gap-2">
                    <div className="flex flex-wrap items-center justify-between gap-2">
                      <h2 className="text-sm font-semibold">
                        {t(repondu ? 'stu.sup.groupOfficeReplied' : 'stu.sup.groupAwaitingOffice')} ({groupe.length})
                      </h2>
                      {repondu && <Badge color="warning">{t('stu.sup.yourTurn')}</Badge>}
                    </div>
                    {rangees(groupe)}
                  </section>
                );
              })}
            </EtatListe>
          )}
        </div>
      </Onglets>
      {(etat.donnees || etat.erreur) && <EtatBureau bureau={bureau} />}
      {fil && (
        <Conversation
          key={fil.id}
          fil={fil}
          eleve={user.id}
          moi="student"
          titre={translateSupportCategory(fil.subject, t)}
          sousTitre={`${textes.conversation} · ${t(fil.status === 'closed' ? 'stu.sup.statusClosed' : 'stu.sup.statusInProgress')}`}
          mots={{
            aucun: textes.noMessage,
            moi: pourEnfant ? textes.family : t('stu.sup.you'),
            bureau: t('stu.sup.officeLabel'),
            ecrire: t('stu.sup.typeMessage'),
            envoyer: t('stu.sup.send'),
            envoi: t('stu.sup.sending'),
            fermee: t('stu.sup.closedDesc'),
            nouveau: t('stu.sup.newMessage'),
          }}
          bureau={bureau}
          repondre={(message) => postSupportReply(fil, user.id, message)}
          nouveau={() => {
            // Called before the form opens, because the form works on the draft under this second
            // key. The closed conversation's id is the key its own draft goes by.
            reprendreEcrit(fil.id, `nouveau:${user.id}`);
            ecrire();
          }}
          fermer={() => setOuverte(null)}
        />
      )}
      {compose && (
        <NewMessageDialog
          studentId={user.id}
          bureau={bureau}
          envoye={etat.recharger}
          fermer={() => setCompose(false)}
        />
      )}
    </div>
  );
});

/**
 * `waiting_reply` and `closed` have no entry because `EtatDuFil` returns before looking them up.
 * `as const` keeps the text keys literal, as `t` is given them directly.
 */
const ETATS = {
  open: ['warning', 'stu.sup.statusOpen'],
  in_progress: ['blue', 'stu.sup.statusInProgress'],
  task: ['purple', 'stu.sup.statusTask'],
} as const;

/** The group or the tab says the other states. */
function EtatDuFil({ fil: { status } }: { fil: SupportThread }) {
  const { t } = useLang();
  if (status === 'waiting_reply' || status === 'closed') return null;
  // A status not in the table still gets a badge, in neutral colour with the waiting label,
  // instead of failing on the destructuring.
  const [couleur, texte] = ETATS[status] ?? (['neutral', 'stu.sup.statusWaiting'] as const);
  return <Badge color={couleur}>{t(texte)}</Badge>;
}
