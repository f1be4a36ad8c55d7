import { fiveLangs } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { carte } from '../../ui/classes';
import { TexteChiffre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';

/** A session as the dialogs that pick weekly times need it. */
export interface SessionAChanger {
  id: string;
  /** With the sessions that it renews, which come first. */
  chain: readonly string[];
  ref: string | null;
  /** In the user's language. */
  subject: string;
  /** Empty when there is none. */
  teacherId: string;
  teacherName?: string | null;
  /** In any stored form. */
  weeklySlots: unknown;
  courseDurationMin?: number;
  /** Others learn in it, too. */
  shared?: boolean;
}

const PARTAGEE = fiveLangs(
  'Session partagée\u00a0: ce que vous demandez vaut pour tous ses élèves.',
  'Shared session: what you ask for applies to all its students.',
  'جلسة مشتركة: ما تطلبه يسري على جميع طلابها.',
  'Общая сессия: то, о чём вы просите, коснётся всех её учеников.',
  'Sesión compartida: lo que pidas vale para todos sus alumnos.',
);

/** "Coran · NVR-1102 · Ahmad Mansour", and for whom else it changes. */
export function SousTitreDeSession({ session }: { session: SessionAChanger }) {
  const { subject, ref, teacherName, shared } = session;
  const langue = useLangueAppli();
  return (
    <>
      <Suite parties={[subject, ref && <bdi>{ref}</bdi>, teacherName && <bdi>{teacherName}</bdi>]} />
      {shared && <span className="mt-1 block text-amber-ink">{PARTAGEE[langue]}</span>}
    </>
  );
}

const COULEURS = { new: 'blue', kept: 'neutral', removed: 'neutral' } as const;
type Etat = keyof typeof COULEURS;

export interface LigneDePlanning {
  texte: string;
  etat?: Etat;
}

/** Weekly lesson times, one a line. */
export function PlanningEcrit({
  titre,
  lignes,
  etats,
}: {
  titre: string;
  lignes: readonly LigneDePlanning[];
  etats?: Record<Etat, string>;
}) {
  return (
    <section className="flex flex-col gap-2">
      <h3 className="font-semibold">{titre}</h3>
      <ul className={`${carte} divide-y divide-line`}>
        {lignes.map(({ texte, etat }, i) => (
          <li key={i} className="flex min-h-12 flex-wrap items-center justify-between gap-x-3 gap-y-1 px-4 py-2">
            <span className={etat === 'new' ? 'font-semibold' : etat === 'removed' ? 'text-muted line-through' : ''}>
              <TexteChiffre>{texte}</TexteChiffre>
            </span>
            {etat && etats && <Badge color={COULEURS[etat]}>{etats[etat]}</Badge>}
          </li>
        ))}
      </ul>
    </section>
  );
}
