import { createContext, useContext } from 'react';

/** For whom the signed-in user acts: the user first, then a parent's children, whichever space is open. */
export const ActingForContext = createContext<readonly string[]>([]);

export function useActingFor(): readonly string[] {
  return useContext(ActingForContext);
}
