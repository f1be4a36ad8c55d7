import { newUuid } from '../client/query';
import { storedUserId } from '../client/stored-sign-in';
import { WORK, workStore } from '../offline/work-store';

/** What a form with pages has to remember, should the phone end the app. */
export interface KeptPages {
  /** One for all tries of the form, like the time of the first. */
  id: string;
  at: string | null;
  pages: File[];
}

/** A phone with little memory ends the app behind its own camera: photos wait here until they are sent or given up. */
const openStore = workStore('nuvrel-pages');

export const noPages = (): KeptPages => ({ id: newUuid(), at: null, pages: [] });

const keyOf = (form: string) => [storedUserId() ?? '', form];

/** Null where nothing waits, or the device can't keep it. */
export async function readKeptPages(form: string): Promise<KeptPages | null> {
  try {
    const kept = (await (await openStore()).get(WORK, keyOf(form))) as Partial<KeptPages> | undefined;
    return kept ? { ...noPages(), ...kept } : null;
  } catch (error) {
    console.warn('[devoirs] pages non reprises :', error);
    return null;
  }
}

/** Without pages, it forgets the form. */
export async function keepPages(form: string, kept: KeptPages | null): Promise<void> {
  try {
    const db = await openStore();
    await (kept?.pages.length ? db.put(WORK, kept, keyOf(form)) : db.delete(WORK, keyOf(form)));
  } catch (error) {
    console.warn('[devoirs] pages non gardées :', error);
  }
}
