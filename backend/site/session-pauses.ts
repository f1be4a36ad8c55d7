/*
 * Takes requests to pause a session, to cancel such a request and to resume from a pause. Each
 * path first makes sure that the person decides on the session, then checks the states that forbid
 * the step, and writes last. A pause moves from 'pending' to 'cancelled', or from 'active' to
 * 'resume_pending'; the step from 'pending' to 'active' is not made here.
 */
import { isRenewalUnpaid } from '../../src/core/sessions/session-states';
import type { SessionRow } from '../../src/core/sessions/sessions-service';
import { conflictText, pauseBlockedByStop, stopBlockedByPause } from '../../src/sessions/pauses/pause-stop-conflicts';
import { toDbSlots } from '../../src/sessions/slots/weekly-slots';
import { unpaidRenewalText } from '../../src/sessions/stops/unpaid-renewal';
import { refuse, text, type Routes, type Visit } from './route';
import { readSlots } from './session-slots';

interface Session {
  id: string;
  /** In whose name the person asks. */
  student: string;
  state: SessionRow['status'];
  payment: SessionRow['payment_status'];
  renews: boolean | null;
  stopsLater: boolean | null;
  renewed: boolean;
  /** Of the latest stop request, for it or for a session that it renews. */
  stop: string | null;
  /** Of all pause requests, likewise. */
  pauses: string[];
}

/** The session, if the person decides on it. */
async function decidedSession({ tx, person }: Visit, id: string): Promise<Session> {
  // Stops and pauses are gathered over the session chain, so a request made for an earlier session
  // still counts after a renewal. A stop request without a kind counts as a stop. If access.asker
  // finds no student for this person, no row comes back, and the refusal is the same as for an
  // unknown session.
  const [session] = await tx.query<Session>(
    `select s.id, student, s.status as state, payment_status as payment,
       auto_renew as renews, stop_after_renewal as "stopsLater", access.renewed(s.id) as renewed,
       (select status from session_stop_requests r join access.session_chain(s.id) c on c.id = r.session_id
        where coalesce(kind, 'stop') = 'stop' order by requested_at desc limit 1) as stop,
       array(select status from session_pause_requests r join access.session_chain(s.id) c on c.id = r.session_id) as pauses
     from sessions s, access.asker(s, array(select site.people($2))) student where s.id = $1 and student is not null`,
    [id, person.id],
  );
  return session ?? refuse();
}

export const pauseRoutes: Routes = {
  'POST session-pause/create': async (visit) => {
    const { tx, body } = visit;
    const session = await decidedSession(visit, text(body.sessionId));
    const { id, student, state, payment, renews, stopsLater, stop, pauses } = session;
    // The order decides which message is shown: a renewed session points to the new one first,
    // even if a pause or an unpaid renewal would also forbid the request.
    if (session.renewed) refuse(409, 'Cette session est renouvelée : la demande se fait pour la nouvelle.');
    if (pauses.some(stopBlockedByPause)) refuse(409, 'Une pause est déjà demandée pour cette session.');
    if (state !== 'active') refuse(409, "Cette session n'est pas en cours.");
    if (isRenewalUnpaid(payment)) refuse(409, unpaidRenewalText());
    const conflict = pauseBlockedByStop({
      dernierArret: stop,
      renouvellementActif: renews,
      apresRenouvellement: stopsLater,
    });
    if (conflict) refuse(409, conflictText(conflict));
    // The status is left to the table's default. The returned id goes into the answer, where the
    // app can use it for the next step.
    const [pause] = await tx.query<{ id: string }>(
      'insert into session_pause_requests (session_id, student_id, reason) values ($1, $2, $3) returning id',
      [id, student, text(body.reason) || null],
    );
    return { ok: true, ...pause };
  },

  'POST session-pause/student-action': async (visit) => {
    const { tx, body } = visit;
    const [pause] = await tx.query<{ id: string; session: string; status: string; late: boolean }>(
      `select id, session_id as session, status, coalesce(expires_at <= now(), false) as late
       from session_pause_requests where id = $1`,
      [text(body.pauseRequestId)],
    );
    if (!pause) return refuse();
    // Called only for its refusal: the pause id comes from the request, so the right to it is
    // checked through its session before its status is told.
    await decidedSession(visit, pause.session);
    if (body.action === 'cancel') {
      if (pause.status !== 'pending') refuse(409, "Cette demande n'est plus annulable.");
      await tx.query(`update session_pause_requests set status = 'cancelled' where id = $1`, [pause.id]);
      return { ok: true };
    }
    if (body.action !== 'request_resume') refuse(400, 'Demande invalide');
    if (pause.status !== 'active') refuse(409, "Cette session n'a pas de pause en cours.");
    // The database compares the time: a pause is late from the very moment of expires_at, and one
    // without an end is never late.
    if (pause.late) refuse(409, 'Le délai de 3 mois de pause est dépassé : contacte le secrétariat pour reprendre.');
    // Slots left out are stored as null; given ones must pass readSlots.
    const slots = body.slots === undefined ? null : JSON.stringify(toDbSlots(readSlots(body.slots)));
    await tx.query(
      `update session_pause_requests set status = 'resume_pending', resume_requested_at = now(), resume_slots = $2::jsonb
       where id = $1`,
      [pause.id, slots],
    );
    return { ok: true };
  },
};
