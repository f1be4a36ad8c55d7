import type { Claims } from '../context';
import type { Database } from '../database';

/** The columns that store addresses of files. */
const ADDRESSES: [table: string, column: string][] = [
  ['book_homeworks', 'attachments'],
  ['book_homework_submissions', 'attachment_url'],
  ['book_homework_submissions', 'attachment_urls'],
  ['book_homework_submissions', 'reviewer_attachment_url'],
  ['document_corrections', 'original_urls'],
  ['document_corrections', 'corrected_url'],
  ['corrected_exams', 'photo_urls'],
  ['support_messages', 'attachments'],
  ['student_testimonials', 'photo_url'],
  ['teacher_penalties', 'attachment_url'],
  ['info_messages', 'image_url'],
];

// The address ends where the text, the list's element, the JSON string or the path does.
const SEARCH = ADDRESSES.map(
  ([table, column]) =>
    `select '${table}' as "table", id from public.${table} where ${column}::text ~ ($1 || '(["?,}]|$)')`,
).join(' union ');

/** Who may read a row that stores a file's address may read the file. */
export async function readsItsAddress(db: Database, caller: Claims, bucket: string, path: string): Promise<boolean> {
  const places = [path, encodeURI(path)].map((name) => `/${bucket}/${name}`.replace(/[\\^$.|?*+()[\]{}]/g, '\\$&'));
  // Found with full rights first: row access is then asked for a few rows and not for every one.
  const rows = await db.full((tx) => tx.query<{ table: string; id: string }>(SEARCH, [`(${places.join('|')})`]));
  if (rows.length === 0) return false;
  const seen = rows.map(({ table }, i) => `select 1 from public.${table} where id = $${i + 1}`).join(' union all ');
  const readable = await db.as(caller, (tx) =>
    tx.query(
      seen,
      rows.map(({ id }) => id),
    ),
  );
  return readable.length > 0;
}
