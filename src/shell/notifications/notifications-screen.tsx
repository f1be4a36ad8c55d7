import { CheckCheck } from 'lucide-react';
import { useState } from 'react';
import type { Role } from '../../core/auth/auth-user';
import { lienCibleDeNotification } from '../../core/notifications/focus-links';
import {
  fetchUserNotificationsOrThrow,
  markAllNotificationsRead,
  markNotificationRead,
  type UserNotification,
} from '../../core/notifications/notifications-service';
import { formatDateHeure } from '../../l10n/dates';
import { presenterNotification } from '../../l10n/notices/presentation';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { boutonTexte } from '../../ui/classes';
import { GlypheCloche } from '../../ui/glyphs';
import { TexteChiffre } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { useDonnees } from '../../ui/use-donnees';
import { chargerNonLues } from './unread-count';

interface Props {
  utilisateurId: string;
  role: Role;
  /** The shell's navigation; what is still being saved has its time when the link leaves the app. */
  aller: (chemin: string, enCours?: Promise<unknown>) => void;
  /** A notification was marked as read: the shell counts again. */
  surLecture: () => void;
}

export default function EcranNotifications({ utilisateurId, role, aller, surLecture }: Props) {
  const t = useTextesAppli();
  const [voirTout, setVoirTout] = useState(false);
  const [luesIci, setLuesIci] = useState<ReadonlySet<string>>(new Set());
  const etat = useDonnees(
    () =>
      voirTout
        ? fetchUserNotificationsOrThrow(utilisateurId, { folder: 'all', limit: 200, viewerRole: role })
        : chargerNonLues(utilisateurId, role),
    [utilisateurId, role, voirTout],
    ['notifications'],
  );
  const liste = etat.donnees ?? [];
  const nonLue = (n: UserNotification) => !n.isRead && !luesIci.has(n.id);

  /** They look read at once, and unread again when that could not be saved. */
  async function marquer(ids: string[], enregistrer: () => Promise<{ success: boolean }>) {
    setLuesIci((avant) => new Set([...avant, ...ids]));
    const { success } = await enregistrer();
    if (!success) setLuesIci((avant) => new Set([...avant].filter((id) => !ids.includes(id))));
    surLecture();
  }

  function ouvrir(n: UserNotification) {
    const enCours = nonLue(n) ? marquer([n.id], () => markNotificationRead(n.id)) : undefined;
    const cible = lienCibleDeNotification(n.link, n.metadata);
    if (cible) aller(cible, enCours);
  }

  async function toutLire() {
    await marquer(
      liste.filter(nonLue).map((n) => n.id),
      () => markAllNotificationsRead(utilisateurId),
    );
    etat.recharger();
  }

  return (
    <section className="flex flex-col gap-3">
      <h1 className="flex items-center gap-3 text-xl font-semibold">
        <GlypheCloche className="size-7 text-blue" />
        <span className="min-w-0">{t.sections.notifications}</span>
      </h1>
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
        <ul className="flex flex-col gap-3">
          {liste.map((n) => (
            <li key={n.id}>
              <CarteNotification n={n} nonLue={nonLue(n)} ouvrir={() => ouvrir(n)} />
            </li>
          ))}
        </ul>
      </EtatListe>
    </section>
  );
}

function CarteNotification({ n, nonLue, ouvrir }: { n: UserNotification; nonLue: boolean; ouvrir: () => void }) {
  const langue = useLangueAppli();
  const { titre, corps, details } = presenterNotification(n, langue);
  return (
    <button
      type="button"
      onClick={ouvrir}
      className={`flex w-full gap-2.5 rounded-card border border-line p-4 text-start ${nonLue ? 'bg-surface' : ''}`}
    >
      {nonLue && <span aria-hidden className="mt-1.5 size-2 shrink-0 rounded-full bg-blue" />}
      <span className="min-w-0 flex-1">
        <span className="flex flex-wrap items-start gap-x-3">
          <span dir="auto" className={`min-w-0 flex-1 basis-36 font-semibold ${nonLue ? '' : 'text-muted'}`}>
            <TexteChiffre>{titre}</TexteChiffre>
          </span>
          <span className="text-sm text-muted">{formatDateHeure(n.createdAt, langue)}</span>
        </span>
        {corps && (
          <span dir="auto" className="mt-1 block whitespace-pre-line text-muted">
            <TexteChiffre>{corps}</TexteChiffre>
          </span>
        )}
        {details.map(({ label, value }) => (
          <span key={label} className="mt-1 block text-sm text-muted">
            {label}
            {langue === 'fr' ? ' : ' : ': '}
            <b dir="auto" className="text-ink">
              <TexteChiffre>{value}</TexteChiffre>
            </b>
          </span>
        ))}
      </span>
    </button>
  );
}
