import type { Queryable } from '../server/database';
import { REFUS, Refused } from './route';

export const OFFICE_ROLES = ['admin', 'agent_male', 'agent_female'];

export interface Person {
  id: string;
  role: string;
  name: string;
  office: boolean;
}

/** The role comes from the stored profile, never from the request. */
export async function personOf(tx: Queryable, id: string): Promise<Person> {
  const [row] = await tx.query<{ role: string; name: string }>(
    `select role, trim(concat_ws(' ', first_name, last_name)) as name from profiles where id = $1`,
    [id],
  );
  if (!row) throw new Refused(403, REFUS);
  return { id, ...row, office: OFFICE_ROLES.includes(row.role) };
}

/** A person acts for the own account and for linked children, the office for everybody. */
export async function mayActFor(tx: Queryable, caller: string, student: string): Promise<boolean> {
  const [row] = await tx.query<{ may: boolean }>(
    `select $1::uuid = $2::uuid
       or exists (select 1 from parent_children where parent_id = $1 and child_id = $2)
       or exists (select 1 from profiles where id = $1 and role = any($3)) as may`,
    [caller, student, OFFICE_ROLES],
  );
  return row?.may === true;
}
