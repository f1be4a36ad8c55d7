import { notBuilt, type Routes } from './route';

export const pauseRoutes: Routes = {
  'POST session-pause/create': notBuilt,
  'POST session-pause/student-action': notBuilt,
};
