const UNREAD_COLUMNS: Record<string, string> = {
  admin: 'unread_for_admin',
  agent_male: 'unread_for_agent_male',
  agent_female: 'unread_for_agent_female',
};

/** The column of a support conversation that tells this office role of unread messages. */
export function unreadColumnForRole(role: string | null | undefined): string | null {
  return UNREAD_COLUMNS[role ?? ''] ?? null;
}
