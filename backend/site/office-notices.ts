import { actedFor } from './people';
import type { Routes } from './route';

export const officeRoutes: Routes = {
  'POST notify/bureau-new-request': async (visit) => {
    const { skipEmail, ...request } = visit.body;
    await actedFor(visit, request.studentId ?? request.teacherId);
    visit.send({ kind: 'notice', to: 'bureau', data: request });
    if (skipEmail !== true) visit.send({ kind: 'email', to: 'bureau', data: request });
    return { ok: true };
  },
};
