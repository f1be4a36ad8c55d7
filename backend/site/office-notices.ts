/*
 * Passes a request from the app on to the office as a notice and an e-mail, both carrying the body
 * without `skipEmail`.
 */
import { actedFor } from './people';
import { refuse, text, type Routes } from './route';

/** Of other requests the office can't be told. */
const KINDS = [
  'support',
  'report',
  'rattrapage',
  'slot_change',
  'session_stop',
  'change_request',
  'teacher_support',
  'prayer_change',
  'teacher_absence',
];

export const officeRoutes: Routes = {
  'POST notify/bureau-new-request': async (visit) => {
    const { skipEmail, ...request } = visit.body;
    if (!KINDS.includes(text(request.kind ?? request.requestType))) refuse(400, 'Demande inconnue');
    await actedFor(visit, request.studentId ?? request.teacherId);
    visit.send({ kind: 'notice', to: 'bureau', data: request });
    // Only a literal true holds the e-mail back; the string 'true' or 1 still sends it.
    if (skipEmail !== true) visit.send({ kind: 'email', to: 'bureau', data: request });
    return { ok: true };
  },
};
