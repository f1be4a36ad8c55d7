/*
 * Shows a user's notifications grouped by day, either the unread ones or all of them, and lets the
 * user open one or mark all as read. What counts as unread combines the loaded flag with a local
 * set of ids marked on this screen, so a tap shows at once. Every marking goes through marquer,
 * which updates that set, saves, takes the change back if the save reports failure, and then tells
 * the shell to count again.
 */
import { CheckCheck } from 'lucide-react';
import { useMemo, useState } from 'react';
import { grouper } from '../../core/grouped';
import {
  fetchUserNotifications,
  markAllNotificationsRead,
  markNotificationRead,
  type UserNotification,
} from '../../core/notifications/notifications-service';
import { fetchMyChildren } from '../../core/parents/parent-service';
import { nomDe } from '../../core/people/full-name';
import { formatHeure, formatJour } from '../../l10n/dates';
import { fiveLangs } from '../../l10n/langue';
import { presenterNotification } from '../../l10n/notices/presentation';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonTexte, carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { GlypheCloche } from '../../ui/glyphs';
import { TexteChiffre } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { PageHeader } from '../../ui/page-header';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { type Lecteur, lienDAvis, resolveAppLink } from '../app-links';
import { chargerNonLues } from './unread-count';

interface Props {
  lecteur: Lecteur;
  /** The shell's navigation; what is still being saved has its time when the link leaves the app. */
  aller: (chemin: string, enCours?: Promise<unknown>) => void;
  /** A notification was marked as read: the shell counts again. */
  surLecture: () => void;
}

export default function EcranNotifications({ lecteur, aller, surLecture }: Props) {
  const { id: utilisateurId, role } = lecteur;
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const [voirTout, setVoirTout] = useState(false);
  // Ids marked as read on this screen, kept apart from the loaded list, whose objects stay
  // untouched.
  const [luesIci, setLuesIci] = useState<ReadonlySet<string>>(new Set());
  // voirTout is among the dependencies because it changes the request itself: up to 200 of all
  // notifications, or the unread ones through the loader that the shell's counter also uses.
  const etat = useDonnees(
    () =>
      voirTout
        ? fetchUserNotifications(utilisateurId, { folder: 'all', limit: 200, viewerRole: role })
        : chargerNonLues(utilisateurId, role),
    [utilisateurId, role, voirTout],
    ['notifications'],
  );
  // A hook can't be called conditionally, so other roles run it too and get an empty list without
  // a request for children.
  const { donnees: enfants } = useDonnees(
    async () => (role === 'parent' ? fetchMyChildren(utilisateurId) : []),
    [utilisateurId, role],
    ['profiles'],
  );
  /** Parents read what is written to each of their children: "your lesson". */
  const enfantDe = ({ link }: UserNotification) => {
    // Only some link targets carry a child, hence the test with "in" below. A missing link is
    // resolved as an empty string.
    const cible = resolveAppLink(link ?? '', role);
    const enfant = enfants?.find(({ id }) => 'enfantId' in cible && id === cible.enfantId);
    // Undefined while the children are still loading, for a link without a child, and for readers
    // who are not parents; the row then shows the time alone.
    return enfant && nomDe(enfant);
  };
  const liste = etat.donnees ?? [];
  // Both must agree: not read when loaded, and not marked here since.
  const nonLue = (n: UserNotification) => !n.isRead && !luesIci.has(n.id);

  /** They look read at once, and unread again when that could not be saved. */
  async function marquer(ids: string[], enregistrer: () => Promise<{ success: boolean }>) {
    // Built from the latest set, not the one of this drawing, because two markings can overlap
    // while the first is still being saved.
    setLuesIci((avant) => new Set([...avant, ...ids]));
    const { success } = await enregistrer();
    // Takes out just this call's ids. With a marked before and b and c now, the set goes from {a}
    // to {a, b, c} and back to {a}. This holds because callers pass only ids that are still
    // unread.
    if (!success) setLuesIci((avant) => new Set([...avant].filter((id) => !ids.includes(id))));
    // Comes after the save, so that the shell counts the new state.
    surLecture();
  }

  function ouvrir(n: UserNotification) {
    // Not awaited, so navigation starts at once; the running save is handed to aller. One already
    // read gives undefined and is not saved again.
    const enCours = nonLue(n) ? marquer([n.id], () => markNotificationRead(n.id)) : undefined;
    const cible = lienDAvis(n, lecteur);
    // Without a target the user stays here, and the notification is still marked.
    if (cible) aller(cible, enCours);
  }

  async function toutLire() {
    // The listed ids only change what is drawn here; the service gets the user id alone.
    await marquer(
      liste.filter(nonLue).map((n) => n.id),
      () => markAllNotificationsRead(utilisateurId),
    );
    // After the save, since an earlier reload could bring back the old flags.
    etat.recharger();
  }

  return (
    <section className="flex flex-col gap-3">
      <PageHeader icon={GlypheCloche} title={t.sections.notifications} />
      <div className="-mx-2 flex flex-wrap justify-between">
        <button type="button" onClick={() => setVoirTout(!voirTout)} className={boutonTexte}>
          {voirTout ? t.nonLuesSeules : t.toutAfficher}
        </button>
        {liste.some(nonLue) && (
          <button type="button" onClick={toutLire} className={boutonTexte}>
            <CheckCheck />
            {t.toutLire}
          </button>
        )}
      </div>
      <EtatListe etat={etat} vide={liste.length === 0}>
        {grouper(liste, ({ createdAt }) => formatJour(createdAt, langue)).map(([jour, notifications]) => (
          <section key={jour}>
            <h2 className="mb-2 text-sm font-semibold text-muted first-letter:uppercase">{jour}</h2>
            <ul className={`${carte} divide-y divide-line overflow-hidden`}>
              {notifications.map((n) => (
                <LigneNotification key={n.id} n={n} enfant={enfantDe(n)} nonLue={nonLue(n)} ouvrir={() => ouvrir(n)} />
              ))}
            </ul>
          </section>
        ))}
      </EtatListe>
    </section>
  );
}

/**
 * Read out by screen readers, for whom the blue dot says nothing.
 */
const NON_LUE = fiveLangs('Non lue', 'Unread', 'غير مقروء', 'Не прочитано', 'No leída');
const DETAILS = fiveLangs('Détails', 'Details', 'التفاصيل', 'Подробности', 'Detalles');

interface PropsDeLigne {
  n: UserNotification;
  /** The name of the child to whom it is written. */
  enfant: string | undefined;
  nonLue: boolean;
  ouvrir: () => void;
}

/**
 * One row. The details stand outside the button, so unfolding them doesn't open the notification.
 * They start unfolded when there is no body text, as they are then all there is below the title.
 */
function LigneNotification({ n, enfant, nonLue, ouvrir }: PropsDeLigne) {
  const langue = useLangueAppli();
  // A tap on one draws all again, and each translation tries many rules.
  const { titre, corps, details } = useMemo(() => presenterNotification(n, langue), [n, langue]);
  return (
    <li className={nonLue ? '' : 'bg-ground'}>
      <button type="button" onClick={ouvrir} className="flex w-full gap-2.5 p-4 text-start -outline-offset-3">
        {nonLue && (
          <span className="mt-1.5 size-2 shrink-0 rounded-full bg-blue">
            <span className="sr-only">{NON_LUE[langue]}</span>
          </span>
        )}
        <span className="min-w-0 flex-1">
          <span className="flex flex-wrap items-baseline gap-x-3">
            <span dir="auto" className={`min-w-0 flex-1 basis-36 font-semibold ${nonLue ? '' : 'text-muted'}`}>
              <TexteChiffre>{titre}</TexteChiffre>
            </span>
            <span className="text-sm text-muted">
              <Suite parties={[enfant && <bdi>{enfant}</bdi>, formatHeure(n.createdAt, langue)]} />
            </span>
          </span>
          {corps && (
            <span dir="auto" className="mt-1 block whitespace-pre-line text-muted">
              <TexteChiffre>{corps}</TexteChiffre>
            </span>
          )}
        </span>
      </button>
      {details.length > 0 && (
        // The text says it already, in sentences.
        <div className={`-mt-4 text-sm ${nonLue ? 'ps-4.5' : ''}`}>
          <Repliable titre={DETAILS[langue]} ouvert={!corps}>
            {details.map(({ label, value }) => (
              <p key={label} className="mt-1 text-muted">
                {label}
                {langue === 'fr' ? ' : ' : ': '}
                <b dir="auto" className="text-ink">
                  <TexteChiffre>{value}</TexteChiffre>
                </b>
              </p>
            ))}
          </Repliable>
        </div>
      )}
    </li>
  );
}
