import { isHeavy } from '../client/timed-request';
import { LWW_FIELDS, sameValue } from './merge';
import { syntheticResponse, idsOf, type Write } from './outbox-item';
import { parseJson, type Row, rowsOfBody } from './pending-changes';
import { isLog } from './rest-target';

/** Reads rows of the table that a write changes, as its user; or gives them these values, and reads what has changed. */
export type AskForRows = (query: string, values?: Row) => Promise<Response>;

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

/**
 * Whether the backend has carried out a write: its rows stand there, with the values that an update gives them. Those of
 * an insert may have been changed since.
 */
export async function isSaved(write: Write, ask: AskForRows): Promise<boolean> {
  if (isLog(write)) return true; // its id is taken, and nobody else has it
  const ids = idsOf(write);
  if (ids.length === 0) return false;
  const isUpdate = write.kind === 'update';
  const rows = await rowsOf(write, ask, isUpdate ? write.fields.join(',') : 'id');
  if (write.kind === 'delete') return rows?.length === 0;
  const [sent = {}] = isUpdate ? rowsOfBody(write.body) : [];
  const holds = (row: Row) => Object.entries(sent).every(([field, value]) => sameValue(row[field], value));
  return rows?.length === ids.length && rows.every(holds);
}

/**
 * What the backend has answered, or would have, to a write that was just sent and that it has carried out; null when it
 * hasn't.
 */
export async function answerIfSaved(write: Write, ask: AskForRows): Promise<Response | null> {
  // Rows that have got their id just now, and say something else, were changed by somebody since.
  const isForm = write.kind === 'insert' && write.named && !isLog(write);
  if (!(await (isForm ? bringToWhatIsSent(write, ask) : isSaved(write, ask)))) return null;
  const columns = new URL(write.url).searchParams.get('select');
  const rows = columns && write.kind !== 'delete' && !isLog(write) ? await rowsOf(write, ask, columns) : null;
  return syntheticResponse(write, rows ?? undefined);
}

/**
 * A form has one id for all its tries: the rows may be there from an earlier one, and say what was typed then. False when
 * they aren't there, or their user may not change them.
 */
async function bringToWhatIsSent(write: Write, ask: AskForRows): Promise<boolean> {
  // Read back, what is heavy would take minutes once more: its id stands for what it says.
  if (isHeavy(write.body)) return isSaved(write, ask);
  const there = await rowsOf(write, ask, write.fields.join(','));
  for (const sent of rowsOfBody(write.body)) {
    const row = there?.find(({ id }) => id === sent.id);
    if (!row) return false;
    const changed = Object.entries(sent).filter(([field, value]) => !sameValue(row[field], value));
    if (changed.every(([field]) => LWW_FIELDS.has(field))) continue;
    const response = await ask(`id=eq.${String(sent.id)}&select=id`, Object.fromEntries(changed));
    if (!response.ok || rowsOfBody(await response.text()).length === 0) return false;
  }
  return true;
}

async function rowsOf(write: Write, ask: AskForRows, columns: string): Promise<Row[] | null> {
  const response = await ask(`id=in.(${idsOf(write).join(',')})&select=${encodeURIComponent(columns)}`);
  return response.ok ? rowsOfBody(await response.text()) : null;
}
