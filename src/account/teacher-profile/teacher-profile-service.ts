/*
 * Gathers what is shown about a teacher from the teacher's row, the profile row, the weekly
 * availability and the prayer times. The four reads run side by side and are merged into one
 * object, in which missing or empty texts become null.
 */
import { backendClient } from '../../core/backend-client';
import { lignesOuEchec } from '../../core/client/read-rows';
import type { PrayerTimes } from '../../sessions/slots/prayer-times';
import { fetchPrayerTimes } from '../../sessions/slots/prayer-times-service';
import { getCountry } from './countries';
import { parseIjaza, type Ijaza } from './ijaza';
import type { TeacherAvailabilitySlot } from './week';

export interface TeacherDetails {
  subjects: string[];
  /**
   * Already parsed by parseIjaza, so null also stands for a stored value that held nothing usable.
   */
  ijaza: Ijaza | null;
  phone: string | null;
  nationality: string | null;
  /** Where the teacher lives, as the office wrote it, else by the profile's country code. */
  country: string | null;
  zoomEmail: string | null;
  timezone: string | null;
  /**
   * Rows marked as unavailable are included, so a reader has to look at isUnavailable.
   */
  availability: TeacherAvailabilitySlot[];
  prayers: PrayerTimes | null;
}

/** Rejects when any part could not be read: "no availability" would be a wrong answer. */
export async function fetchTeacherDetails(id: string): Promise<TeacherDetails> {
  // Each query by id gives a list, of which the first row is taken. Without a row the variable is
  // undefined, and the fallbacks below apply.
  const [[teacher], [profile], availability, prayers] = await Promise.all([
    lignesOuEchec(backendClient.from('teachers').select('id, subjects, ijaza, home_country').eq('id', id)),
    lignesOuEchec(
      backendClient.from('profiles').select('id, nationality, country, phone, zoom_email, timezone').eq('id', id),
    ),
    fetchTeacherAvailability(id),
    fetchPrayerTimes(id),
  ]);
  // The || operators also replace empty strings, which ?? would keep. A blank home_country with
  // the profile country 'EG' gives 'Egypte', and an unknown code gives null.
  return {
    subjects: teacher?.subjects ?? [],
    ijaza: parseIjaza(teacher?.ijaza),
    phone: profile?.phone || null,
    nationality: profile?.nationality?.trim() || null,
    country: teacher?.home_country?.trim() || getCountry(profile?.country)?.name || null,
    zoomEmail: profile?.zoom_email?.trim() || null,
    timezone: profile?.timezone || null,
    availability,
    prayers,
  };
}

export async function fetchTeacherAvailability(teacherId: string): Promise<TeacherAvailabilitySlot[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('teacher_availability')
      .select('id, day_of_week, start_hour, start_min, end_hour, end_min, is_unavailable')
      .eq('teacher_id', teacherId),
  );
  // Renames the columns to the fields of the slot type and keeps the order of the answer, for
  // which the query asks no sorting.
  return rows.map((row) => ({
    id: row.id,
    dayOfWeek: row.day_of_week,
    startHour: row.start_hour,
    startMin: row.start_min,
    endHour: row.end_hour,
    endMin: row.end_min,
    isUnavailable: row.is_unavailable,
  }));
}
