import { createContext, useContext } from 'react';

/** For whom the signed-in user acts: the user first, then a parent's children, whichever space is open. */
export const ActingForContext = createContext<readonly string[]>([]);

export function useActingFor(): readonly string[] {
  return useContext(ActingForContext);
}

/** Whether the user is a parent who acts for this child. */
export function useActsForChild(studentId: string): boolean {
  return useActingFor().indexOf(studentId) > 0;
}
