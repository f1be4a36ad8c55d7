import type { SessionStatus } from './session-states';

interface Maillon {
  id: string;
  parent_session_id?: string | null;
  status?: SessionStatus | null;
  created_at?: string | null;
}

/**
 * A session and its renewals are one chain, the first one first: a pause, a stop or other weekly times are asked for
 * once, with the latest one's id. A renewal that was cancelled renews nothing.
 */
export function chainesDe<S extends Maillon>(sessions: readonly S[]): S[][] {
  const connues = new Map(sessions.map((session) => [session.id, session]));
  const avant = ({ parent_session_id, status }: S) =>
    status === 'cancelled' ? undefined : connues.get(parent_session_id ?? '');
  const chaines = new Map<S, { session: S; rang: number }[]>();
  for (const session of sessions) {
    let premiere = session;
    let rang = 0;
    for (let plusTot = avant(session); plusTot && rang < sessions.length; plusTot = avant(plusTot), rang += 1) {
      premiere = plusTot;
    }
    chaines.set(premiere, [...(chaines.get(premiere) ?? []), { session, rang }]);
  }
  const creee = ({ created_at }: S) => created_at ?? '';
  return [...chaines.values()].map((chaine) =>
    chaine
      .sort((a, b) => a.rang - b.rang || creee(a.session).localeCompare(creee(b.session)))
      .map(({ session }) => session),
  );
}

/** The one to which a session belongs; empty where it isn't known. */
export function chaineDe<S extends Maillon>(chaines: readonly (readonly S[])[], id: string | null): readonly S[] {
  return chaines.find((chaine) => chaine.some((session) => session.id === id)) ?? [];
}

export function sessionDe<S extends Maillon>(chaines: readonly (readonly S[])[], id: string | null): S | undefined {
  return chaineDe(chaines, id).find((session) => session.id === id);
}
