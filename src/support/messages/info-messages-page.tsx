/*
 * Shows the signed-in user's announcements: the unread ones as whole cards, the read ones folded
 * by month. One fetch feeds both parts, which are split on whether readAt is set and otherwise
 * keep the order that the service gave them. A card writes the reading to the server and hands
 * over the reload as its success step, so a message moves to the history through fresh data and
 * not through a change made on the client.
 */
import { Check, Megaphone } from 'lucide-react';
import { useAuth } from '../../core/auth/auth-context';
import { grouper } from '../../core/grouped';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { BoutonOccupe } from '../../ui/busy-button';
import { boutonSecond, carte } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { Repliable } from '../../ui/folding';
import { GlypheAnnonce } from '../../ui/glyphs';
import { EtatListe } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import {
  ContenuDuMessage,
  DatesDuMessage,
  formatJourDuMessage,
  formatMoisDuMessage,
  useMessageTraduit,
} from './info-message-content';
import { fetchInfoMessages, type InfoMessage, markInfoMessageRead } from './info-messages-service';
import { INFO_MESSAGES_TEXTS } from './info-messages-texts';

/** The office's announcements to whoever is signed in: what is new first, then all that was read. */
export default function InfoMessagesPage() {
  const { user } = useAuth();
  // The key ties the list's state to one account: when another user signs in, React mounts a fresh
  // Messages instead of reusing the former user's rows.
  return user && <Messages key={user.id} userId={user.id} />;
}

/**
 * Apart from the page so that userId is a plain string here and the hooks below need no check for
 * an absent user.
 */
function Messages({ userId }: { userId: string }) {
  const t = INFO_MESSAGES_TEXTS[useLangueAppli()];
  const etat = useDonnees(() => fetchInfoMessages(userId), [userId], ['info_message_recipients']);
  // Until there is data the empty array lets the filters run. EtatListe gets etat as well, because
  // a length of 0 alone doesn't tell a pending fetch from an empty list.
  const messages = etat.donnees ?? [];
  // readAt alone decides the side: null lands here, a date goes to the history, so no message
  // shows in both.
  const nonLus = messages.filter(({ readAt }) => !readAt);
  // With nothing unread the first section is left out whole, heading included. The history section
  // stays and has a line of its own for when it is empty.
  return (
    <div className="flex flex-col gap-5">
      <PageHeader kicker={t.kicker} title={t.title} subtitle={t.subtitle} icon={GlypheAnnonce} />
      <EtatListe
        etat={etat}
        vide={messages.length === 0 && <EmptyState icon={Megaphone} title={t.empty} description={t.emptyHint} />}
      >
        {nonLus.length > 0 && (
          <section className="flex flex-col gap-2">
            <h2 className="flex flex-wrap items-center gap-2 font-semibold">
              {t.toRead}
              <Badge color="warning">{t.unreadCount(nonLus.length)}</Badge>
            </h2>
            {nonLus.map((message) => (
              <InfoMessageCard key={message.recipientId} message={message} recharger={etat.recharger} />
            ))}
          </section>
        )}
        <Historique messages={messages.filter(({ readAt }) => readAt)} />
      </EtatListe>
    </div>
  );
}

/** An unread message, whole, with the button that says that it was read. */
function InfoMessageCard({ message, recharger }: { message: InfoMessage; recharger: () => Promise<void> }) {
  const t = INFO_MESSAGES_TEXTS[useLangueAppli()];
  // The direction is set on the whole card, so the labels and the button in the app's language
  // follow the message's direction too.
  const { title, dir } = useMessageTraduit(message);
  // One sending state per card: a busy button or a notice belongs to its own message and leaves
  // the others usable.
  const envoi = useEnvoi();
  // Marking goes by recipientId, the row that ties this reader to the announcement; messageId
  // names the announcement itself and would be the wrong key for the update.
  return (
    <article dir={dir} className={`${carte} flex flex-col gap-3 p-4`}>
      <header>
        <h3 className="flex items-baseline gap-2.5 text-md font-semibold">
          <span className="size-2.5 shrink-0 rounded-full bg-blue">
            <span className="sr-only">{t.unread}</span>
          </span>
          {title}
        </h3>
        <DatesDuMessage message={message} />
      </header>
      <ContenuDuMessage message={message} />
      {envoi.message}
      <BoutonOccupe
        occupe={envoi.occupe}
        icone={<Check />}
        texte={t.markRead}
        texteOccupe={t.marking}
        onClick={() => envoi.envoyer(() => markInfoMessageRead(message.recipientId), { reussi: recharger })}
        className={boutonSecond}
      />
    </article>
  );
}

/** The read messages by month, on the device's calendar. */
function Historique({ messages }: { messages: InfoMessage[] }) {
  const langue = useLangueAppli();
  const t = INFO_MESSAGES_TEXTS[langue];
  // Without a date they have no place here.
  const mois = grouper(messages, ({ sentAt }) => formatMoisDuMessage(sentAt, langue)).filter(([nom]) => nom);
  // The group with rang 0 starts open. The messages come in latest first, so that is the newest
  // month as long as grouper keeps the order in which it meets the names.
  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{t.history}</h2>
      {mois.length === 0 && <p className="text-muted">{t.noHistory}</p>}
      {mois.length > 0 && (
        <div className={`${carte} divide-y divide-line overflow-hidden`}>
          {mois.map(([nom, duMois], rang) => (
            <Repliable
              key={nom}
              titre={<span className="block first-letter:uppercase">{nom}</span>}
              detail={<span className="text-sm text-muted">{t.msgCount(duMois.length)}</span>}
              ouvert={rang === 0}
              padded={false}
            >
              <div className="divide-y divide-line border-t border-line ps-4">
                {duMois.map((message) => (
                  <MessageLu key={message.recipientId} message={message} />
                ))}
              </div>
            </Repliable>
          ))}
        </div>
      )}
    </section>
  );
}

/**
 * Folds the body and the dates of a read message under its title and day. The day is written
 * without a year, since the month heading above it gives one.
 */
function MessageLu({ message }: { message: InfoMessage }) {
  const langue = useLangueAppli();
  const { title, dir } = useMessageTraduit(message);
  // The title stands outside the element that has dir, so bdi keeps an Arabic title from
  // disturbing a left-to-right row, and the reverse.
  return (
    <Repliable
      titre={<bdi>{title}</bdi>}
      sousTitre={<span className="block first-letter:uppercase">{formatJourDuMessage(message.sentAt, langue)}</span>}
    >
      <div dir={dir} className="flex flex-col gap-3">
        <ContenuDuMessage message={message} />
        <DatesDuMessage message={message} />
      </div>
    </Repliable>
  );
}
