import type { SessionStatus } from './session-states';

/** When the weekly slot of a session becomes free for others, and why. */
export interface Liberation {
  raison: 'suspension' | 'pause' | 'arret';
  /** An ISO instant. */
  date: string;
}

export interface FaitsLiberation {
  status: SessionStatus | null;
  suspendedAt: string | null;
  autoSuspendedAt: string | null;
  pauseEffectiveAt: string | null;
  /** An approved stop covers the session. */
  arretApprouve: boolean;
  /** The last lesson that takes place. */
  dernierCoursAt: string | null;
  /** A calendar date. */
  endDate: string | null;
}

export function liberationOf(faits: FaitsLiberation): Liberation | null {
  const suspension = faits.suspendedAt || faits.autoSuspendedAt;
  const enPlace = (raison: Liberation['raison'], depuis: string | null) => {
    const date = faits.dernierCoursAt || depuis || (faits.endDate && `${faits.endDate}T12:00:00.000Z`);
    return date ? { raison, date } : null;
  };
  if (faits.status === 'suspended' || suspension) return enPlace('suspension', suspension);
  if (faits.pauseEffectiveAt) return enPlace('pause', faits.pauseEffectiveAt);
  return faits.arretApprouve ? enPlace('arret', null) : null;
}

const RENOUVELLEMENTS_MAX = 10;

/**
 * The sessions that an approved stop covers, each with the last session of its chain of renewals: a stop of one
 * session also ends those that renew it.
 */
export function resolveStoppedSessions(
  sessions: readonly { id: string; parentId: string | null; status: FaitsLiberation['status'] }[],
  arretees: ReadonlySet<string>,
): Map<string, string> {
  const parId = new Map(sessions.map((session) => [session.id, session]));
  const dernierEnfant = new Map<string, string>();
  for (const { id, parentId, status } of sessions) {
    if (parentId && status !== 'cancelled') dernierEnfant.set(parentId, id);
  }

  const estCouverte = (id: string): boolean => {
    let courante = id;
    for (let niveau = 0; niveau <= RENOUVELLEMENTS_MAX; niveau += 1) {
      if (arretees.has(courante)) return true;
      const session = parId.get(courante);
      if (!session?.parentId || session.status === 'cancelled') return false;
      courante = session.parentId;
    }
    return false;
  };
  const finDeChaine = (id: string): string => {
    let fin = id;
    for (let i = 0; i < RENOUVELLEMENTS_MAX; i += 1) fin = dernierEnfant.get(fin) ?? fin;
    return fin;
  };

  const chargees = sessions.filter(({ id, status }) => status !== 'cancelled' && estCouverte(id)).map(({ id }) => id);
  const ailleurs = [...arretees].filter((id) => !parId.has(id));
  return new Map([...chargees, ...ailleurs].map((id) => [id, finDeChaine(id)]));
}
