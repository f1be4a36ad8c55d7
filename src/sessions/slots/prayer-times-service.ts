import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import type { PrayerTimes } from './prayer-times';

/** Null for a teacher without any. Rejects when they could not be read. */
export async function fetchPrayerTimes(teacherId: string): Promise<PrayerTimes | null> {
  const [prof] = await lignesOuEchec(backendClient.from('teachers').select('prayer_times').eq('id', teacherId));
  return (prof?.prayer_times ?? null) as PrayerTimes | null; // readers take each prayer for what it is
}
