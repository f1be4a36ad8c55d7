import { createContext, useContext, useMemo, type ReactNode } from 'react';
import { fetchMyChildren, type ChildSummary } from '../../core/parents/parent-service';
import { useDonnees } from '../../ui/use-donnees';

interface ActiveProfile {
  /** Whose student space a parent sees: a child's id, the parent's own, or null until one is chosen. */
  activeProfileId: string | null;
  activeChild: ChildSummary | null;
  /** Null until they are read. */
  children: ChildSummary[] | null;
  /** The children couldn't be read; those shown are the last known. */
  childrenFailed: boolean;
  switchTo: (id: string) => void;
  refreshChildren: () => void;
}

export const ActiveProfileContext = createContext<ActiveProfile | null>(null);

export function useActiveProfile(): ActiveProfile {
  const profil = useContext(ActiveProfileContext);
  if (!profil) throw new Error('useActiveProfile doit être utilisé sous ActiveProfileProvider');
  return profil;
}

interface Props {
  parentId: string;
  /** The shell's own state: whose space is open, and the way to open another. */
  personne: string | null;
  choisir: (personne: string) => void;
  children: ReactNode;
}

/** The children of a parent, and the one whose space is open. */
export function ActiveProfileProvider({ parentId, personne, choisir, children: contenu }: Props) {
  const {
    donnees: children,
    erreur: childrenFailed,
    recharger: refreshChildren,
  } = useDonnees(() => fetchMyChildren(parentId), [parentId], ['profiles', 'sessions', 'courses', 'payments']);

  const profil = useMemo<ActiveProfile>(() => {
    const activeChild = children?.find(({ id }) => id === personne) ?? null;
    return { activeProfileId: personne, activeChild, children, childrenFailed, switchTo: choisir, refreshChildren };
  }, [personne, children, childrenFailed, choisir, refreshChildren]);

  return <ActiveProfileContext value={profil}>{contenu}</ActiveProfileContext>;
}
