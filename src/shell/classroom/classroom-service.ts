import { jetonAcces } from '../../core/auth/session';
import type { TextesAppli } from '../../l10n/shell/textes-fr';

export interface ClasseTest {
  id: string;
  /** ISO start. */
  debut: string;
  dureeMin: number;
}

/** The course id that opens the teacher's own trial room. */
export const ID_ESSAI_LIBRE = 'essai-libre';

export function idCoursEssai(essaiId: string): string {
  return `essai:${essaiId}`;
}

export function finEssai(essai: ClasseTest): number {
  return Date.parse(essai.debut) + essai.dureeMin * 60_000;
}

type Raison = keyof TextesAppli['raisons'] | 'reseau' | 'echec';

/** Asks the site for the room of a lesson: its address, or why there is none. */
export async function demanderSalle(courseId: string): Promise<{ url: string } | { raison: Raison | string }> {
  try {
    const jeton = await jetonAcces();
    if (!jeton) return { raison: 'missing_auth' };
    const reponse = await fetch('/api/didazoz/rejoindre', {
      method: 'POST',
      headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${jeton}` },
      body: JSON.stringify({ courseId }),
    });
    const corps = (await reponse.json().catch(() => ({}))) as { url?: unknown; error?: string } | null;
    if (reponse.ok && typeof corps?.url === 'string' && corps.url) return { url: corps.url };
    return { raison: corps?.error || 'echec' };
  } catch {
    return { raison: 'reseau' };
  }
}

/** The trial lessons that the office prepared for the signed-in teacher; none when they can't be read. */
export async function chargerClassesTest(): Promise<ClasseTest[]> {
  try {
    const jeton = await jetonAcces();
    if (!jeton) return [];
    const reponse = await fetch('/api/classes-test', {
      headers: { Authorization: `Bearer ${jeton}` },
      cache: 'no-store',
    });
    const corps = (await reponse.json()) as { liste?: unknown } | null;
    return reponse.ok && Array.isArray(corps?.liste) ? (corps.liste as ClasseTest[]) : [];
  } catch {
    return [];
  }
}
