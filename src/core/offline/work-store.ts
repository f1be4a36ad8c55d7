import { type IDBPDatabase, openDB } from 'idb';
import { withTimeout } from '../client/query';
import { OPENING_LIMIT } from './offline-store';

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
  return () => {
    if (opening) return opening;
    const opened = open();
    opening = withTimeout(opened, OPENING_LIMIT); // who comes after that doesn't wait again
    opened.then(
      () => (opening = opened),
      () => (opening = null),
    );
    return opening;
  };
}
