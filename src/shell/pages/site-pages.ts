import { createElement, type ComponentType } from 'react';
import { surDemande } from '../../ui/on-demand';

type Module = { default: ComponentType };

/** The pages that the shell hosts; each is loaded when it is first shown. */
const pagesDuSite: Readonly<Record<string, (chemin: string) => Promise<Module>>> = {
  '/my-sessions': aVenir,
  '/eval-test': aVenir,
  '/my-grades': aVenir,
  '/my-homework': aVenir,
  '/my-files': aVenir,
  '/my-exams': aVenir,
  '/my-books': aVenir,
  '/my-payments': aVenir,
  '/my-rattrapages': aVenir,
  '/my-reports': aVenir,
  '/my-attestations': aVenir,
  '/my-ratings': aVenir,
  '/my-testimonial': aVenir,
  '/support': aVenir,
  '/parent-dashboard': () => import('../parents/parent-dashboard-page'),
  '/my-info-messages': aVenir,
  '/my-profile': aVenir,
  '/my-students': aVenir,
  '/my-validations': aVenir,
  '/homework': aVenir,
  '/exams-to-send': aVenir,
  '/teacher-library': aVenir,
  '/my-requests': aVenir,
  '/my-absence-request': aVenir,
  '/my-prayer-requests': aVenir,
  '/my-support': aVenir,
  '/my-salary': aVenir,
};

async function aVenir(chemin: string): Promise<Module> {
  const { PageAVenir } = await import('./coming-page');
  return { default: () => createElement(PageAVenir, { chemin }) };
}

/** The pages whose screen can choose the child that the shell shows. */
export const PAGES_AVEC_PROFIL_ACTIF: ReadonlySet<string> = new Set(['/parent-dashboard']);

const composants = new Map<string, ComponentType>();

export function estPageDuSite(chemin: string): boolean {
  return Object.hasOwn(pagesDuSite, chemin);
}

/** The screen of a path, loaded once; null for a path that the shell doesn't host. */
export function composantPageDuSite(chemin: string): ComponentType | null {
  if (!estPageDuSite(chemin)) return null;
  let composant = composants.get(chemin);
  if (!composant) {
    composant = surDemande(() => pagesDuSite[chemin]!(chemin));
    composants.set(chemin, composant);
  }
  return composant;
}
