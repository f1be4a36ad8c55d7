import { jetonAcces } from '../../core/client/access-token';
import { timedFetch } from '../../core/client/timed-request';

export interface ClasseTest {
  id: string;
  /** ISO start. */
  debut: string;
  dureeMin: number;
}

/** On a poor network too, there is no other way into the lesson. */
const LIMITE_SALLE_MS = 20_000;

/** The site could not be reached. */
export const RAISON_RESEAU = 'reseau';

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
  try {
    const jeton = await jetonAcces();
    if (!jeton) return { raison: 'missing_auth' };
    const demande = {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${jeton}` },
      body: JSON.stringify({ courseId }),
    };
    const reponse = await timedFetch('/api/didazoz/rejoindre', demande, LIMITE_SALLE_MS);
    const corps = (await reponse.json().catch(() => ({}))) as { url?: unknown; error?: string } | null;
    if (reponse.ok && typeof corps?.url === 'string' && corps.url) return { url: corps.url };
    return { raison: corps?.error ?? '' };
  } catch {
    return { raison: RAISON_RESEAU };
  }
}

/** The trial lessons that the office prepared for the signed-in teacher; none when they can't be read. */
export async function chargerClassesTest(): Promise<ClasseTest[]> {
  try {
    const jeton = await jetonAcces();
    if (!jeton) return [];
    const reponse = await timedFetch('/api/classes-test', {
      headers: { Authorization: `Bearer ${jeton}` },
      cache: 'no-store',
    });
    const corps = (await reponse.json()) as { liste?: unknown } | null;
    return reponse.ok && Array.isArray(corps?.liste) ? (corps.liste as ClasseTest[]) : [];
  } catch {
    return [];
  }
}
