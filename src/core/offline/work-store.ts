import { type IDBPDatabase, openDB } from 'idb';

/** The one store of each. */
export const WORK = 'pages';

/**
 * Opens a database of the device for work too large for its small storage: photos that wait to be sent, marks on
 * pages. Apart from the copies of the backend's answers, a sign-out leaves it alone; each user's work stands under the
 * own id. One that could not be opened is tried again with the next call.
 */
export function workStore(name: string): () => Promise<IDBPDatabase> {
  let opening: Promise<IDBPDatabase> | null = null;
  const open = () =>
    openDB(name, 1, { upgrade: (db) => void db.createObjectStore(WORK), terminated: () => (opening = null) });
  return () =>
    (opening ??= open().catch((failure: unknown) => {
      opening = null;
      throw failure;
    }));
}
