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

/** The answer to a write that the backend has already carried out; null when its rows don't stand there like that. */
export async function answerIfSaved(write: Write, read: ReadRows): Promise<Response | null> {
  const ids = idsOf(write);
  if (ids.length === 0) return null;
  const rowsWith = async (columns: string): Promise<Row[] | null> => {
    const response = await read(`id=in.(${ids.join(',')})&select=${encodeURIComponent(columns)}`);
    return response.ok ? rowsOfBody(await response.text()) : null;
  };

  const rows = await rowsWith(write.kind === 'update' ? write.fields.join(',') : 'id');
  if (write.kind === 'delete') return rows?.length === 0 ? answerTo(write) : null;
  if (rows?.length !== ids.length) return null;
  const [sent = {}] = write.kind === 'update' ? rowsOfBody(write.body) : [];
  const holdsAll = rows.every((row) => Object.entries(sent).every(([field, value]) => sameValue(row[field], value)));
  const wanted = holdsAll && (await rowsWith(new URL(write.url).searchParams.get('select') ?? '*'));
  return wanted ? answerTo(write, wanted) : null;
}
