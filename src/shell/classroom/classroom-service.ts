import { askSite } from '../../core/client/ask-site';
import { storedUserId } from '../../core/client/stored-sign-in';

export interface ClasseTest {
  id: string;
  /** ISO start. */
  debut: string;
  dureeMin: number;
}

/** The site could not be reached. */
export const RAISON_RESEAU = 'reseau';
/** It has answered, and is in trouble itself or can't ask the backend. */
export const RAISON_PANNE = 'panne';

/** The course id that opens the teacher's own trial room. */
export const ID_ESSAI_LIBRE = 'essai-libre';

export function idCoursEssai(essaiId: string): string {
  return `essai:${essaiId}`;
}

export function finEssai(essai: ClasseTest): number {
  return Date.parse(essai.debut) + essai.dureeMin * 60_000;
}

/** Asks the site for the room of a lesson: its address, or the code of the reason why there is none ("" without one). */
export async function demanderSalle(courseId: string): Promise<{ url: string } | { raison: string }> {
  if (!storedUserId()) return { raison: 'missing_auth' };
  const { status, ok, answer } = await askSite('POST', '/api/didazoz/rejoindre', { courseId });
  if (ok && typeof answer.url === 'string' && answer.url) return { url: answer.url };
  if (status === null) return { raison: RAISON_RESEAU };
  return { raison: String(answer.error ?? (status >= 500 ? RAISON_PANNE : '')) };
}

/** The trial lessons that the office prepared for the signed-in teacher; null when they can't be read. */
export async function chargerClassesTest(): Promise<ClasseTest[] | null> {
  const { ok, answer } = await askSite('GET', '/api/classes-test');
  return ok && Array.isArray(answer.liste) ? answer.liste : null;
}
