import { notBuilt, type Routes } from './route';

export const placementRoutes: Routes = {
  'GET inscription/eval-submission': notBuilt,
  'POST inscription/eval-submission': notBuilt,
  'GET inscription/reclaim-slot': notBuilt,
  'POST inscription/reclaim-slot': notBuilt,
};
