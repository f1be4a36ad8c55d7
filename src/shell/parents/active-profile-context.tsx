import { createContext, useCallback, useContext, useMemo, useState, type ReactNode } from 'react';
import { useAuth } from '../../core/auth/auth-context';
import type { AuthUser } from '../../core/auth/auth-user';
import { fetchMyChildrenOrThrow, type ChildSummary } from '../../core/parents/parent-service';
import { useDonnees, type EtatDonnees } from '../../ui/use-donnees';
import { ecrireProfilActif, lireProfilActif } from './active-profile';

interface ActiveProfile {
  /** Whose space is chosen; the user's own id when no other is, "" when nobody is signed in. */
  activeProfileId: string;
  activeChild: ChildSummary | null;
  children: ChildSummary[];
  loadingChildren: boolean;
  /** The children couldn't be read; those shown are the last known. */
  childrenFailed: boolean;
  switchTo: (id: string) => void;
  refreshChildren: () => void;
  hasChosen: boolean;
}

export const ActiveProfileContext = createContext<ActiveProfile | null>(null);

export function useActiveProfile(): ActiveProfile {
  const profil = useContext(ActiveProfileContext);
  if (!profil) throw new Error('useActiveProfile doit être utilisé sous ActiveProfileProvider');
  return profil;
}

/** The children of a parent; nobody for every other role. */
export function useEnfants(user: Pick<AuthUser, 'id' | 'role'> | null): EtatDonnees<ChildSummary[]> {
  const parentId = user?.role === 'parent' ? user.id : null;
  return useDonnees(
    () => (parentId ? fetchMyChildrenOrThrow(parentId) : Promise.resolve([])),
    [parentId],
    ['profiles', 'sessions', 'courses', 'payments'],
  );
}

export function ActiveProfileProvider({ children: contenu }: { children: ReactNode }) {
  const { user } = useAuth();
  const enfants = useEnfants(user);
  const userId = user?.id ?? '';
  // The shell stands for one user, so that this one doesn't change under the page.
  const [choisi, setChoisi] = useState(() => lireProfilActif(userId));

  const switchTo = useCallback(
    (id: string) => {
      if (!userId) return;
      const personne = id === 'self' ? userId : id;
      ecrireProfilActif(userId, personne);
      setChoisi(personne);
    },
    [userId],
  );

  const valeur = useMemo<ActiveProfile>(() => {
    const liste = enfants.donnees ?? [];
    const activeChild = liste.find((enfant) => enfant.id === choisi) ?? null;
    return {
      activeProfileId: activeChild?.id ?? userId,
      activeChild,
      children: liste,
      loadingChildren: enfants.donnees === null && !enfants.erreur,
      childrenFailed: enfants.erreur,
      switchTo,
      refreshChildren: enfants.recharger,
      hasChosen: choisi !== null || (user !== null && user.role !== 'parent'),
    };
  }, [enfants.donnees, enfants.erreur, enfants.recharger, choisi, userId, user, switchTo]);

  return <ActiveProfileContext value={valeur}>{contenu}</ActiveProfileContext>;
}
