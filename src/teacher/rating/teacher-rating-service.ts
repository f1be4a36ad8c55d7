import { backendClient } from '../../core/backend-client';
import { keepValue, storedValue } from '../../core/cache/query-cache';
import { askSite } from '../../core/client/ask-site';
import { Failed, siteFailure } from '../../core/client/failure';
import { lignesOuEchec } from '../../core/client/read-rows';
import { trueNow } from '../../core/time/true-time';
import type { RatingCriterion } from '../../support/ratings/course-rating-service';
import { mapRank, type RangProfesseur } from './teacher-rank';

/** To place one teacher, the site has to rank them all. */
const RANK_KEPT = 3_600_000;

/** Of the signed-in teacher, an hour old at most. Rejects when the site doesn't say. */
export async function fetchRank(teacherId: string): Promise<RangProfesseur> {
  const key = `rank:${teacherId}`;
  const kept = storedValue<{ rank: RangProfesseur; at: number }>((known) => known === key);
  if (kept && Math.abs(trueNow() - kept.at) < RANK_KEPT) return kept.rank;
  const said = await askSite('GET', '/api/teacher/my-rank');
  if (!said.ok || said.answer.ok !== true) throw new Failed(siteFailure(said));
  const rank = mapRank(said.answer);
  keepValue(key, { rank, at: trueNow() });
  return rank;
}

/** Stars alone: a teacher learns neither who gave them nor for which lesson. */
export type Avis = Record<RatingCriterion, number> & { id: string };

/** The newest of the signed-in teacher, first. Rejects when they could not be read. */
export async function fetchReviews(): Promise<Avis[]> {
  const rows = await lignesOuEchec(backendClient.rpc('rpc_get_teacher_marks'));
  return rows.map(({ id, punctuality, pedagogy, patience, connection }) => ({
    id: id ?? '',
    punctuality: punctuality ?? 0,
    pedagogy: pedagogy ?? 0,
    patience: patience ?? 0,
    connection: connection ?? 0,
  }));
}
