/*
 * Supplies two special accounts of the demo. One function writes a second factor and a recovery
 * code straight to the database; the other only returns rows for a teacher whose hours lie across
 * midnight.
 */
import { createHash } from 'node:crypto';
import type { Context } from '../server/context';
import { person } from './people';
import { demoId, type Rows } from './rows';

/** For an authenticator app: the second factor of the account that has one. */
export const DEMO_FACTOR = { email: 'securite@nuvrel.test', secret: 'NUVRELDEMONUVRELDEMONUVRELDEMO23' };
export const DEMO_RECOVERY_CODE = 'NUVRE-LDEMO';

/**
 * The stored form is a prefix, a colon and the SHA-256 of prefix and code together. The code is
 * hashed exactly as written, capitals and hyphen included.
 */
const hash = (code: string) => `demo:${createHash('sha256').update(`demo${code}`).digest('hex')}`;

export async function addSecondFactor({ db }: Context): Promise<void> {
  await db.full(async (tx) => {
    await tx.query(
      `insert into auth.mfa_factors (user_id, friendly_name, status, secret) values ($1, 'Nuvrel', 'verified', $2)`,
      [person('safiya'), DEMO_FACTOR.secret],
    );
    // An update without a matching profile changes nothing and raises no error, so the profile
    // must exist before this runs. The list replaces any codes already there.
    await tx.query('update profiles set recovery_codes = $2, mfa_enabled_at = now() where id = $1', [
      person('safiya'),
      [hash(DEMO_RECOVERY_CODE)],
    ]);
  });
}

/** A teacher far from Paris: the windows begin there on the day before, and some run over midnight. */
export function nightTeacherRows(): Rows {
  const prayer = (time: string, duration?: number) => ({ time, duration });
  // Ends at half past the given hour. An end before the start means the next day: window(2, 22, 2)
  // runs from 22:00 on day 2 to 02:30. The id leaves out the end, so one day can't have two
  // windows with the same start.
  const window = (day_of_week: number, start_hour: number, end_hour: number, is_unavailable = false) => ({
    id: demoId(`disponibilité yahya ${day_of_week} ${start_hour}`),
    teacher_id: person('yahya'),
    day_of_week,
    start_hour,
    start_min: 0,
    end_hour,
    end_min: 30,
    is_unavailable,
  });
  return {
    teachers: [
      {
        id: person('yahya'),
        subjects: ['Coran', 'Tajwîd'],
        ijaza: {
          riwayat: ['hafs_asim', 'shuba_asim', 'qiraat_ashr', 'Ecole de New York'],
          note: 'قرأ على الشيخ محمود عبد الله، القاهرة.',
        },
        home_country: null,
        prayer_times: {
          fajr: prayer('12:10', 20),
          dhor: prayer('18:05'),
          asr: prayer('20:30'),
          maghreb: prayer('22:45', 15),
          icha: prayer('00:10', 20),
        },
        status: 'active',
      },
    ],
    teacher_availability: [
      window(1, 2, 5),
      window(1, 14, 17),
      window(2, 22, 2),
      window(3, 3, 9),
      window(5, 4, 7),
      window(6, 9, 12, true),
    ],
  };
}
