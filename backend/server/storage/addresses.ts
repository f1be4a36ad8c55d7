import type { Claims } from '../context';
import type { Database } from '../database';

type Column = [table: string, column: string, type: 'text' | 'text[]' | 'jsonb'];

/** The columns that store addresses of private files. */
const PRIVATE: Column[] = [
  ['book_homeworks', 'attachments', 'jsonb'],
  ['book_homework_submissions', 'attachment_url', 'text'],
  ['book_homework_submissions', 'attachment_urls', 'text[]'],
  ['book_homework_submissions', 'reviewer_attachment_url', 'text'],
  ['document_corrections', 'original_urls', 'jsonb'],
  ['document_corrections', 'corrected_url', 'text'],
  ['corrected_exams', 'photo_urls', 'jsonb'],
  ['support_messages', 'attachments', 'jsonb'],
  ['student_testimonials', 'photo_url', 'text'],
  ['teacher_penalties', 'attachment_url', 'text'],
  ['info_messages', 'image_url', 'text'],
  ['registration_requests', 'test_files', 'jsonb'],
];
const PUBLIC: Column[] = [
  ['books', 'cover_url', 'text'],
  ['books', 'download_url', 'text'],
  ['registration_requests', 'test_url', 'text'],
];

// The address ends where the text, the list's element, the JSON string or the path does.
const SEARCH = PRIVATE.map(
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
  const ids = rows.map(({ id }) => id);
  return (await db.as(caller, (tx) => tx.query(seen, ids))).length > 0;
}

const ON_THIS_MACHINE = '\\mhttp://(127\\.0\\.0\\.1|localhost)(:\\d+)?/storage/v1/';

/** Rows hold whole addresses: when the backend comes up on another port, they follow. */
export async function moveAddresses({ engine }: Database, origin: string): Promise<void> {
  await engine.transaction(async (tx) => {
    // Nobody changed anything: no notice, no time of change, no rule.
    await tx.exec('set local session_replication_role = replica');
    for (const [table, column, type] of [...PRIVATE, ...PUBLIC]) {
      const moved = `regexp_replace(${column}::text, $1, $2, 'g')`;
      await tx.query(`update public.${table} set ${column} = ${moved}::${type} where ${column}::text <> ${moved}`, [
        ON_THIS_MACHINE,
        `${origin}/storage/v1/`,
      ]);
    }
  });
}
