/*
 * Fills the database in three steps: it plans times and lessons, stores files and creates
 * accounts, then inserts rows group by group. The pieces share no state but what is handed on
 * here: the times, the planned lessons and the addresses of the stored files. DEMO needs none of
 * this, because its ids are computed from names, so other code can point at a row before or after
 * it exists.
 */
import { createAccount } from '../server/auth/accounts';
import type { Context } from '../server/context';
import { classroomFileRows } from './classroom-files';
import { correctionRows } from './corrections';
import { feedbackRows } from './feedback';
import { storeFiles } from './files';
import { homeworkId, homeworkRows } from './homework';
import { invoiceRows } from './invoices';
import { lessonId, planLessons, sessionId } from './lessons';
import { paymentRows } from './money';
import { noticeRows } from './notices';
import { officeRows } from './office';
import { accounts, peopleRows, person } from './people';
import { programmeRows } from './programme';
import { requestRows } from './requests';
import { insertRows } from './rows';
import { lessonsWithoutRecord, salaryRows } from './salary';
import { addSecondFactor, nightTeacherRows } from './settings';
import { supportRows, threadId } from './support';
import { teacherRequestRows } from './teacher-requests';
import { timesAround } from './times';
import { trackingRows } from './trackings';

export { DEMO_ACCOUNTS } from './people';
export { DEMO_FACTOR } from './settings';

/** Ids that stay the same in every demo. */
export const DEMO = {
  eleve: person('adam'),
  soeur: person('lina'),
  parent: person('nadia'),
  adulte: person('sarah'),
  parentEleve: person('youssef'),
  fils: person('ilyes'),
  prof: person('ahmad'),
  prof2: person('mariam'),
  agent: person('salma'),
  admin: person('bilal'),
  /** Adam's own session with Ahmad, and the lesson that starts within minutes. */
  session: sessionId('coran-adam'),
  coursImminent: lessonId('coran-adam', '0/0'),
  /** Adam and Lina's lesson later today, with Mariam. */
  coursDuSoir: lessonId('arabe-binome', '0/0'),
  /** Sarah's lesson, running now. */
  coursEnDirect: lessonId('coran-sarah', '0/0'),
  devoirAFaire: homeworkId('à faire'),
  discussion: threadId('adam'),
};

/** Fills an empty database with people, sessions and lessons around the present day. */
export async function fillDemo(context: Context): Promise<void> {
  // All rows are dated from this one moment of the context's clock, so a fixed clock gives the
  // same days again.
  const times = timesAround(new Date(context.clock()));
  // The lessons are kept beside their rows because trackings and homework refer to them.
  const { lessons, rows } = planLessons(times);
  // Files and accounts are made at the same time, so storing a file can't count on its owner's
  // account being there. The rows wait for both.
  const [files] = await Promise.all([
    storeFiles(context),
    ...accounts.map((account) => createAccount(context.db, { ...account, password: context.settings.demoPassword })),
  ]);
  // In this order, because later rows name earlier ones.
  await insertRows(context, {
    ...peopleRows(times),
    ...rows,
    ...programmeRows(times, files),
    ...trackingRows(lessons),
    ...homeworkRows(times, files, lessons),
    ...paymentRows(times),
    ...salaryRows(times),
    ...supportRows(times, files),
    ...officeRows(times),
    notifications: noticeRows(times),
  });
  // Goes in by a call of its own: it fills book_homeworks too, and spread into the object above it
  // would replace the homework listed there instead of adding to it.
  await insertRows(context, correctionRows(times, files));
  await insertRows(context, requestRows(times));
  await insertRows(context, teacherRequestRows(times));
  await insertRows(context, feedbackRows(times, files));
  // Awaited before the insert, since these rows carry the bytes of the documents themselves.
  await insertRows(context, await classroomFileRows(times));
  await insertRows(context, invoiceRows(times));
  await insertRows(context, nightTeacherRows());
  await insertRows(context, lessonsWithoutRecord(times));
  await addSecondFactor(context);
}
