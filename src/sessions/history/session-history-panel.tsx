/*
 * Shows a session's log as tabs by category, each split into groups by period, and lets an
 * administrator delete it. One fetch feeds everything: the tab filter, the counts and the groups
 * are worked out from the same list on each render, so changing tab loads nothing. Groupe draws
 * one period and Entree one action, with its sign, colour, author and detail lines. After a
 * successful deletion the list is loaded again.
 */
import {
  ArrowLeftRight,
  CircleX,
  Clock,
  CreditCard,
  History,
  Inbox,
  Pencil,
  Plus,
  Repeat,
  RotateCw,
  Trash2,
  type LucideIcon,
} from 'lucide-react';
import { useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { useAuth } from '../../core/auth/auth-context';
import { trueNow } from '../../core/time/true-time';
import type { LangueDonnees } from '../../l10n/langue';
import { boutonDanger, boutonIcone } from '../../ui/classes';
import { confirmer } from '../../ui/confirm';
import { EmptyState } from '../../ui/empty-state';
import { EtatListe } from '../../ui/list-state';
import { Onglets } from '../../ui/tabs';
import { FOND } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { formatHistoryMoment, historyDetailLines } from './history-details';
import {
  auditActionLabel,
  auditRoleLabel,
  historyCategory,
  historyPeriod,
  type HistoryPeriod,
  type SessionHistoryEntry,
} from './history-entries';
import { deleteAuditLogEntries, fetchSessionAuditLog, type HistoryAudience } from './session-history-service';
import { HISTORY_TEXTS, type TextesDeLHistorique } from './session-history-texts';

/**
 * Taken from the texts, so the tabs and their labels can't drift apart. Every key but "all" must
 * equal a HistoryCategory, or its tab would match no entry.
 */
type Filtre = keyof TextesDeLHistorique['filters'];

interface Props {
  sessionId: string;
  lang?: LangueDonnees;
  limit?: number;
  /**
   * Decides which entries are asked for and, together with the user's role, whether the delete
   * button appears.
   */
  audience?: HistoryAudience;
}

/** Everything that was done to a session, day by day. */
export function SessionHistoryPanel({ sessionId, lang = 'fr', limit = 200, audience = 'admin' }: Props) {
  const t = HISTORY_TEXTS[lang];
  const { user } = useAuth();
  // The query depends on the session, the limit and the audience, so these three are listed as its
  // dependencies. The chosen tab is not, because filtering happens here.
  const etat = useDonnees(
    () => fetchSessionAuditLog(sessionId, { limit, audience }),
    [sessionId, limit, audience],
    ['audit_log'],
  );
  const [filtre, filtrer] = useState<Filtre>('all');
  const { occupe, envoyer } = useEnvoi();
  // Empty too while nothing has been loaded, which keeps the delete button hidden and the counts
  // at zero until then.
  const entrees = etat.donnees ?? [];
  // Used for the shown list as well as for the tab counts, so a count always agrees with what its
  // tab shows. A category without entries gets no tab; "all" stays in any case.
  const sous = (choisi: Filtre) => entrees.filter((entree) => choisi === 'all' || historyCategory(entree) === choisi);
  // Can become empty after a reload if the open category has lost its last entry; emptyFiltered is
  // then shown in place of the groups.
  const montrees = sous(filtre);

  // Works on entrees, not montrees: the open tab doesn't narrow the deletion, and the number in
  // the question counts the same entries whose ids are sent. With 12 entries loaded and 3 on show,
  // it asks about 12 and sends 12.
  async function supprimer() {
    const question = { titre: t.purgeConfirmTitle(entrees.length), texte: t.purgeConfirmBody };
    // Nothing is sent unless the question is answered with yes.
    if (!(await confirmer({ ...question, bouton: t.purge, retour: t.cancel }))) return;
    // The reload is handed over as the success callback, so a refusal leaves the list as it was
    // and only raises the alert below.
    const res = await envoyer(() => deleteAuditLogEntries(entrees.map(({ id }) => id)), { reussi: etat.recharger });
    if (!res.success) afficherAlerte(res.error);
  }

  return (
    <section lang={lang} dir={lang === 'ar' ? 'rtl' : 'ltr'} className="flex flex-col gap-3">
      <header className="flex items-center gap-3">
        <div className="flex-1">
          <h3 className="font-semibold">{t.title}</h3>
          <p className="text-sm text-muted">{t.subtitle}</p>
        </div>
        <button type="button" aria-label={t.refresh} onClick={etat.recharger} className={boutonIcone}>
          <RotateCw />
        </button>
        {audience === 'admin' && user?.role === 'admin' && entrees.length > 0 && (
          <button type="button" disabled={occupe} onClick={() => void supprimer()} className={boutonDanger}>
            {t.purge}
          </button>
        )}
      </header>
      <EtatListe etat={etat} vide={entrees.length === 0 && <EmptyState icon={Inbox} title={t.empty} />}>
        <Onglets
          libelle={t.title}
          ouvert={filtre}
          ouvrir={filtrer}
          onglets={(Object.keys(t.filters) as Filtre[])
            .filter((cle) => cle === 'all' || sous(cle).length > 0)
            .map((cle) => ({ cle, texte: `${t.filters[cle]} (${sous(cle).length})` }))}
        >
          {montrees.length === 0 && <p className="py-4 text-muted">{t.emptyFiltered}</p>}
          {(Object.keys(t.groups) as HistoryPeriod[]).map((periode) => (
            <Groupe
              key={periode}
              titre={t.groups[periode]}
              entrees={montrees.filter(({ createdAt }) => historyPeriod(createdAt, new Date(trueNow())) === periode)}
              lang={lang}
            />
          ))}
        </Onglets>
      </EtatListe>
    </section>
  );
}

function Groupe({ titre, entrees, lang }: { titre: string; entrees: SessionHistoryEntry[]; lang: LangueDonnees }) {
  // A period without entries leaves no heading behind, which is why the panel can map over all the
  // periods without checking.
  if (entrees.length === 0) return null;
  return (
    <section>
      <h4 className="sticky top-0 bg-surface py-2 text-sm font-semibold text-muted">
        {titre} · {entrees.length}
      </h4>
      <ol>
        {entrees.map((entree) => (
          <Entree key={entree.id} entree={entree} lang={lang} />
        ))}
      </ol>
    </section>
  );
}

/** The first that fits gives the sign, the first with a tone the colour. */
const GENRES: readonly (readonly [action: RegExp, signe: LucideIcon, ton?: keyof typeof FOND])[] = [
  [/^course_delete$/, Trash2, 'rose'],
  [/^course_compensatory_added$/, Plus, 'emerald'],
  [/^course_update$/, Pencil, 'blue'],
  [/^session_auto_renewed_pending_payment$/, Repeat, 'purple'],
  [/create|added/, Plus],
  [/^payment_/, CreditCard, 'amber'],
  [/cancel|absent/, CircleX, 'amber'],
  [/status/, ArrowLeftRight],
  [/^/, History, 'neutral'],
];

function Entree({ entree, lang }: { entree: SessionHistoryEntry; lang: LangueDonnees }) {
  const t = HISTORY_TEXTS[lang];
  const { actionType, actorRole, actorName, entityLabel, createdAt } = entree;
  // Keeps every matching row in table order. The last pattern, /^/, matches any text, so the list
  // is never empty and the assertions below hold. Removing that row, or its tone, would break
  // them.
  const genres = GENRES.filter(([action]) => action.test(actionType));
  const Signe = genres[0]![1];
  // Sign and colour may come from different rows. For "payment_created" the sign is Plus, from the
  // create row, which has no tone; the colour is amber, from the payment_ row further down. For
  // "session_created" only the last row has a tone, so it is neutral.
  const ton = genres.find(([, , couleur]) => couleur)![2]!;
  return (
    <li className="group flex gap-3">
      <div className="flex flex-col items-center">
        <span className={`grid size-8 shrink-0 place-items-center rounded-full ${FOND[ton]}`}>
          <Signe className="size-4" />
        </span>
        <span className="w-px flex-1 bg-line group-last:hidden" />
      </div>
      <div className="min-w-0 flex-1 pb-4 text-sm">
        <p className="flex flex-wrap justify-between gap-x-3">
          <b>
            {auditActionLabel(actionType, lang)}
            {entityLabel && ` · ${entityLabel}`}
          </b>
          <span className="flex items-center gap-1 text-muted">
            <Clock className="size-4" />
            {formatHistoryMoment(createdAt, lang)}
          </span>
        </p>
        <p className="text-muted">
          {actorRole === 'system' ? t.bySystem : `${t.by} ${actorName} (${auditRoleLabel(actorRole, lang)})`}
        </p>
        <ul>
          {historyDetailLines(actionType, entree.details).map((ligne) => (
            <li key={ligne} dir="auto">
              {ligne}
            </li>
          ))}
        </ul>
      </div>
    </li>
  );
}
