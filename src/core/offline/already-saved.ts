import { sameValue } from './merge';
import { answerTo, idsOf, type Write } from './outbox-item';
import { parseJson, type Row, rowsOfBody } from './pending-changes';

/** Reads rows of the table that a write changes, as its user. */
export type ReadRows = (query: string) => Promise<Response>;

/**
 * Whether an answer may only say that the same write was received before: its first answer can be lost on the way, and
 * web views send a cut request again by themselves.
 */
export async function seemsRepeated({ kind }: Write, response: Response): Promise<boolean> {
  if (kind === 'insert') {
    const refusal = response.status === 409 ? parseJson(await response.clone().text()) : null;
    return (refusal as { code?: string } | null)?.code === '23505';
  }
  if (kind !== 'update' && kind !== 'delete') return false;
  return response.status === 406 || (response.ok && (await response.clone().text()).trim() === '[]');
}

/** Whether the backend has carried out a write: its rows stand there, with the values that an update gives them. */
export async function isSaved(write: Write, read: ReadRows): Promise<boolean> {
  const ids = idsOf(write);
  if (ids.length === 0) return false;
  const isUpdate = write.kind === 'update';
  const rows = await rowsOf(write, read, isUpdate ? write.fields.join(',') : 'id');
  if (write.kind === 'delete') return rows?.length === 0;
  const [sent = {}] = isUpdate ? rowsOfBody(write.body) : [];
  const holds = (row: Row) => Object.entries(sent).every(([field, value]) => sameValue(row[field], value));
  return rows?.length === ids.length && rows.every(holds);
}

/** What the backend has answered, or would have, to a write that it has carried out; null when it hasn't. */
export async function answerIfSaved(write: Write, read: ReadRows): Promise<Response | null> {
  if (!(await isSaved(write, read))) return null;
  const columns = new URL(write.url).searchParams.get('select');
  const rows = columns && write.kind !== 'delete' ? await rowsOf(write, read, columns) : null;
  return answerTo(write, rows ?? undefined);
}

async function rowsOf(write: Write, read: ReadRows, columns: string): Promise<Row[] | null> {
  const response = await read(`id=in.(${idsOf(write).join(',')})&select=${encodeURIComponent(columns)}`);
  return response.ok ? rowsOfBody(await response.text()) : null;
}
