import type { Queryable } from '../server/database';
import { refuse, text, type Visit } from './route';

export const OFFICE_ROLES = ['admin', 'agent_male', 'agent_female'];

export interface Person {
  id: string;
  role: string;
  name: string;
  office: boolean;
}

/** The role comes from the stored profile, never from the request. A suspended account is refused like a stranger. */
export async function personOf(tx: Queryable, id: string): Promise<Person> {
  const [row] = await tx.query<{ role: string; name: string }>(
    `select role, trim(concat_ws(' ', first_name, last_name)) as name from profiles
     where id = $1 and status is distinct from 'suspended'`,
    [id],
  );
  return row ? { id, ...row, office: OFFICE_ROLES.includes(row.role) } : refuse();
}

/**
 * Whom a request is about: the person, or the child that a parent names; the office acts for everybody. Anybody else is
 * refused. In SQL, "site.people($1)" gives the person and the children.
 */
export async function actedFor({ tx, person }: Pick<Visit, 'tx' | 'person'>, asked: unknown): Promise<string> {
  const id = text(asked) || person.id;
  const [own] = await tx.query('select from site.people($1) own where own = $2', [person.id, id]);
  return own || person.office ? id : refuse();
}

/** Refuses who has never taught this student, nor received work from them. */
export async function checkTeacherOf({ tx, person }: Pick<Visit, 'tx' | 'person'>, student: string): Promise<void> {
  const [taught] = await tx.query('select from site.taught where teacher_id = $1 and student_id = $2', [
    person.id,
    student,
  ]);
  if (!taught && !person.office) refuse();
}
