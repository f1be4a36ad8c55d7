/**
 * Defines the roles and the shape of a signed-in user; `estDuBureau` accepts admin and both agent
 * roles, and answers false for null, undefined or an unknown role.
 */
export type Role = 'student' | 'parent' | 'teacher' | 'admin' | 'agent_male' | 'agent_female';

export const ROLES_BUREAU: readonly Role[] = ['admin', 'agent_male', 'agent_female'];

export function estDuBureau(role: string | null | undefined): boolean {
  return (ROLES_BUREAU as readonly string[]).includes(role ?? '');
}

export interface AuthUser {
  id: string;
  email: string;
  firstName: string;
  lastName: string;
  role: Role;
  permissions: string[] | null;
  gender: string | null;
  country: string | null;
  /** A parent who also studies. */
  alsoStudent: boolean;
}
