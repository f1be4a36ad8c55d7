import { type IDBPDatabase, openDB } from 'idb';
import { storedUserId } from '../../core/client/stored-sign-in';

/** What a form with pages has to remember, should the phone end the app. */
export interface KeptPages {
  /** One for all tries of the form, like the time of the first. */
  id: string;
  at: string | null;
  pages: File[];
}

const STORE = 'pages';
let opening: Promise<IDBPDatabase> | null = null;

/** A phone with little memory ends the app behind its own camera: photos wait here until they are sent or given up. */
function openStore(): Promise<IDBPDatabase> {
  opening ??= openDB('nuvrel-pages', 1, {
    upgrade: (db) => void db.createObjectStore(STORE),
    terminated: () => (opening = null),
  });
  return opening;
}

const keyOf = (form: string) => [storedUserId() ?? '', form];

/** Null where nothing waits, or the device can't keep it. */
export async function readKeptPages(form: string): Promise<KeptPages | null> {
  try {
    return ((await (await openStore()).get(STORE, keyOf(form))) as KeptPages | undefined) ?? null;
  } catch (error) {
    console.warn('[devoirs] pages non reprises :', error);
    return null;
  }
}

/** Without pages, it forgets the form. */
export async function keepPages(form: string, kept: KeptPages | null): Promise<void> {
  try {
    const db = await openStore();
    await (kept?.pages.length ? db.put(STORE, kept, keyOf(form)) : db.delete(STORE, keyOf(form)));
  } catch (error) {
    console.warn('[devoirs] pages non gardées :', error);
  }
}
