import { backendClient } from '../../core/backend-client';
import type { Changes, NewRow, Row } from '../../core/client/database';
import { mayBeDone, refusal } from '../../core/client/failure';
import { isJsonObject } from '../../core/client/json-object';
import { type Result, safeQuery } from '../../core/client/query';
import { lignesAnnexes, lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { enFrancais } from '../../core/client/refusals';
import { readNow, writeNow } from '../../core/client/write-now';
import { userNotice } from '../../core/notifications/create-notifications';
import { withFocus, withFocusMeta } from '../../core/notifications/focus-links';
import { writeAndTell } from '../../core/notifications/kept-notices';
import { rowInSpite } from '../../core/offline/lost-answer';
import { sameValue } from '../../core/offline/merge';
import { mergedSince, type Overtaken, overtaken } from '../../core/offline/since-filled-in';
import { fullName } from '../../core/people/full-name';
import { trueNow } from '../../core/time/true-time';
import { s } from '../../l10n/counts';
import { type BoardEntry, type BoardText, boardText, type CourseBoard } from './course-board';

const boards = () => backendClient.from('course_boards');

/** A teacher's latest boards, the newest first. Rejects when they could not be read. */
export async function fetchTeacherBoards(teacherId: string): Promise<CourseBoard[]> {
  const rows = await lignesOuEchec(
    boards().select('*').eq('teacher_id', teacherId).order('created_at', { ascending: false }).limit(300),
  );
  const names = await fetchNames(rows.map(({ student_id }) => student_id));
  return rows.map((row) => mapBoard(row, names.get(row.student_id)));
}

function mapBoard(row: Row<'course_boards'>, studentName: string | null = null): CourseBoard {
  return {
    id: row.id,
    studentId: row.student_id,
    studentName,
    courseDate: row.course_date?.slice(0, 10) ?? null,
    title: row.title,
    entries: (Array.isArray(row.entries) ? row.entries : [])
      .filter(isJsonObject)
      .map(({ ar, fr, note }): BoardEntry => ({
        ar: String(ar ?? ''),
        fr: String(fr ?? ''),
        note: String(note ?? ''),
      })),
    notes: row.notes,
    sentAt: row.sent_at,
  };
}

/** A board without its student's name is still worth showing. */
async function fetchNames(studentIds: string[]): Promise<Map<string, string>> {
  const profiles = await parTranches(studentIds, (ids) =>
    lignesAnnexes(backendClient.from('profiles').select('id, first_name, last_name, email').in('id', ids)),
  ).catch(() => []);
  return new Map(
    profiles.map(({ id, first_name, last_name, email }) => [id, fullName(first_name, last_name) || email || '—']),
  );
}

export interface BoardToSave extends BoardText {
  id: string;
  /** Of a new board: its author. Its id is one for all tries of the form. */
  authorId?: string;
  /** Of an earlier one: what it said when the form was filled in. */
  was?: BoardText;
}

const IMPOSSIBLE = refusal(enFrancais('Enregistrement impossible.', 'impossible'));

const COLUMNS = {
  studentId: ({ studentId }) => ({ student_id: studentId }),
  courseDate: ({ courseDate }) => ({ course_date: courseDate ? `${courseDate}T00:00:00Z` : null }),
  title: ({ title }) => ({ title: title || null }),
  entries: ({ entries }) => ({ entries }),
  notes: ({ notes }) => ({ notes: notes || null }),
} satisfies Record<keyof BoardText, (text: BoardText) => Changes<'course_boards'>>;

/**
 * Without network it waits. A board that was sent stays so, and the student reads the new words. Of an earlier board only
 * what was changed is written; nothing, when another device has changed the same.
 */
export async function saveCourseBoard(board: BoardToSave): Promise<Result | Overtaken<CourseBoard>> {
  const { id, authorId, was } = board;
  const text = boardText(board);
  const fields = Object.keys(COLUMNS) as (keyof BoardText)[];
  const changed = was ? fields.filter((field) => !sameValue(text[field], was[field])) : fields;
  const row = Object.assign({}, ...changed.map((field) => COLUMNS[field](text))) as NewRow<'course_boards'>;
  if (was) {
    const read = await readNow(boards().select('*').eq('id', id));
    if (!read.success && !mayBeDone(read)) return read;
    const stored = read.success && read.data?.[0] && mapBoard(read.data[0]);
    if (stored && mergedSince(was, text, boardText(stored)).clash) return overtaken(stored);
    if (changed.length === 0) return { success: true };
  }
  const write = authorId ? boards().insert({ ...row, id, teacher_id: authorId }) : boards().update(row).eq('id', id);
  const saved = await safeQuery(write.select('id'));
  if (!saved.success) return saved;
  return saved.data?.length ? { success: true } : IMPOSSIBLE;
}

/** Now or not at all, and once: the student is told. */
export async function sendCourseBoard(board: Pick<CourseBoard, 'id' | 'studentId' | 'entries'>): Promise<Result> {
  const { id } = board;
  const read = await readNow(boards().select('id, student_id, title, entries, sent_at').eq('id', id));
  if (!read.success) return read;
  const stored = read.data?.[0];
  if (stored?.sent_at) return { success: true };
  // One that isn't there yet may wait on the device: the write below takes it along.
  const studentId = stored?.student_id ?? board.studentId;
  const entries = stored ? stored.entries : board.entries;
  const words = Array.isArray(entries) ? entries.length : 0;
  if (words === 0) return refusal(enFrancais('Le tableau est vide : rien à envoyer.', 'incomplete_form'));

  const sent_at = new Date(trueNow()).toISOString();
  const notice = userNotice(studentId, {
    category: 'course',
    severity: 'info',
    title: '🧾 Le tableau de votre cours est disponible',
    body: `${words} mot${s(words)} noté${s(words)} par votre professeur. Vous pouvez le consulter et l'imprimer.`,
    link: withFocus('/my-boards', id),
    metadata: withFocusMeta({ course_board: id }, id, 'board'),
  });
  return writeAndTell({ table: 'course_boards', id, sent_at }, notice, async () => {
    const stamp = boards().update({ sent_at }).eq('id', id).is('sent_at', null).select('id');
    const sent = await writeNow(stamp);
    if (sent.success && sent.data?.length) return { success: true };
    // An answer may have been lost, and a repeated request finds the board sent.
    const failure = sent.success ? refusal(enFrancais('Tableau introuvable.', 'gone')) : sent;
    const stands = await rowInSpite(failure, () => boards().select('id').match({ id, sent_at }));
    return stands ? { success: true } : failure;
  });
}

export async function deleteCourseBoard(boardId: string): Promise<Result> {
  return safeQuery(boards().delete().eq('id', boardId));
}
