import { type IDBPDatabase, openDB } from 'idb';
import type { AnnotationMap } from '../marks/mark';
import { readAnnotations } from '../marks/stored-marks';
import type { CorrectionPage } from './document-correction';

/** What a teacher has done to a page and not sent yet. */
export interface KeptPage {
  marks: AnnotationMap[string];
  rotation: number;
}

type Place = Pick<CorrectionPage, 'sourceUrl' | 'sourcePage'>;

const STORE = 'pages';
let opening: Promise<IDBPDatabase> | null = null;

/** Apart from the copies of the backend's answers: a sign-out leaves it alone, and each user finds the own work. */
function openStore(): Promise<IDBPDatabase> {
  opening ??= openDB('nuvrel-corrections', 1, {
    upgrade: (db) => void db.createObjectStore(STORE),
    terminated: () => (opening = null),
  });
  return opening;
}

/**
 * A teacher's marks on this device, each under the stored address of its file and its place in it, so that a new hand-in
 * never gets old ones. The session may end while a work is open: whoever opened it keeps the marks.
 */
export function marksKeptFor(userId: string) {
  const keyOf = ({ sourceUrl, sourcePage }: Place) => [userId, sourceUrl, sourcePage];
  const wholeFile = (sourceUrl: string) => IDBKeyRange.bound([userId, sourceUrl], [userId, sourceUrl, []]);

  return {
    /** What is kept of a page of these files, or null. */
    async read(fileUrls: readonly string[]): Promise<(page: Place) => KeptPage | null> {
      const kept = new Map<string, KeptPage>();
      try {
        const store = await openStore();
        for (const url of fileUrls) {
          for (let cursor = await store.transaction(STORE).store.openCursor(wholeFile(url)); cursor;) {
            const { marks, rotation } = cursor.value as KeptPage;
            kept.set(String(cursor.key), { marks: readAnnotations({ page: marks }).page ?? [], rotation });
            cursor = await cursor.continue();
          }
        }
      } catch (error) {
        console.warn('[corrections] rien à reprendre :', error);
      }
      return (page) => kept.get(String(keyOf(page))) ?? null;
    },

    /** True once the page is safe. */
    async keep(page: Place, kept: KeptPage): Promise<boolean> {
      try {
        await (await openStore()).put(STORE, kept, keyOf(page));
        return true;
      } catch (error) {
        console.warn('[corrections] non gardé :', error);
        return false;
      }
    },

    /** The correction is sent. */
    async forget(fileUrls: readonly string[]): Promise<void> {
      const store = await openStore().catch(() => null);
      for (const url of fileUrls) await store?.delete(STORE, wholeFile(url));
    },
  };
}
