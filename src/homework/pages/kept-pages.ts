import { type IDBPDatabase, openDB } from 'idb';
import { storedUserId } from '../../core/client/stored-sign-in';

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

/** The pages that a form had; none where the device can't keep any. */
export async function readKeptPages(form: string): Promise<File[]> {
  try {
    return ((await (await openStore()).get(STORE, keyOf(form))) as File[] | undefined) ?? [];
  } catch (error) {
    console.warn('[devoirs] pages non reprises :', error);
    return [];
  }
}

/** With no pages, it forgets those it had. */
export async function keepPages(form: string, pages: readonly File[]): Promise<void> {
  try {
    const db = await openStore();
    await (pages.length > 0 ? db.put(STORE, pages, keyOf(form)) : db.delete(STORE, keyOf(form)));
  } catch (error) {
    console.warn('[devoirs] pages non gardées :', error);
  }
}
