import type { Database } from '../database';

const ON_THIS_MACHINE = '\\mhttp://(127\\.0\\.0\\.1|localhost)(:\\d+)?/storage/v1/';

/** Rows hold whole addresses: when the backend comes up on another port, they follow. */
export async function moveAddresses({ engine }: Database, origin: string): Promise<void> {
  await engine.transaction(async (tx) => {
    // Nobody changed anything: no notice, no time of change, no rule.
    await tx.exec('set local session_replication_role = replica');
    const places = await tx.query<{ name: string; column: string; type: string }>(
      `select a.name, column_name as column, format_type(atttypid, atttypmod) as type from access.stored_addresses a
       join pg_attribute on attrelid = ('public.' || a.name)::regclass and attname = column_name`,
    );
    for (const { name, column, type } of places.rows) {
      const moved = `regexp_replace(${column}::text, $1, $2, 'g')`;
      await tx.query(`update public.${name} set ${column} = ${moved}::${type} where ${column}::text <> ${moved}`, [
        ON_THIS_MACHINE,
        `${origin}/storage/v1/`,
      ]);
    }
  });
}
