import type { Visit } from './route';

/** An entry of the log that the office and the history of a session read; the app has a label for each action. */
export async function writeAudit(
  { tx, person }: Pick<Visit, 'tx' | 'person'>,
  action: string,
  entity: { type: 'session' | 'course' | 'payment' | 'user'; id: string; label?: string },
  details?: object,
): Promise<void> {
  await tx.query(
    `insert into audit_log (actor_id, actor_role, action_type, entity_type, entity_id, entity_label, details)
     values ($1, $2, $3, $4, $5, $6, $7::jsonb)`,
    [
      person.id,
      person.role,
      action,
      entity.type,
      entity.id,
      entity.label ?? null,
      details ? JSON.stringify(details) : null,
    ],
  );
}
