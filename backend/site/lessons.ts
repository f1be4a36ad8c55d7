/*
 * Answers both of its routes with the shared `notBuilt`.
 */
import { notBuilt, type Routes } from './route';

export const lessonRoutes: Routes = {
  'POST student/declare-absence': notBuilt,
  'POST rattrapage/auto-accept': notBuilt,
};
