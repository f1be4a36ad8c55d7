import { WORK, workStore } from '../../core/offline/work-store';
import { trueNow } from '../../core/time/true-time';
import type { AnnotationMap } from '../marks/mark';
import { readAnnotations } from '../marks/stored-marks';
import type { CorrectionPage } from './document-correction';

/** What a teacher has done to a page. */
export interface KeptPage {
  marks: AnnotationMap[string];
  rotation: number;
}

type Place = Pick<CorrectionPage, 'sourceUrl' | 'sourcePage'>;

const STORE = 'nuvrel-corrections';
const openStore = workStore(STORE);

/** In place of an address: under it stands when each file was sent back, or opened again since. */
const SENT = '';
/** In place of a page: the stored address of the correction that went back last from this device. */
const LAST = 'last';
/** Nobody corrects a work again that went back three months ago; a busy teacher's marks would fill a phone. */
const KEPT_ONCE_SENT = 90 * 24 * 3_600_000;

/** What the device had no room for: it stays while the app runs, and is tried again with whatever is kept next. */
const unsafe = new Map<string, { key: IDBValidKey; kept: KeptPage }>();

/** Tries to keep what is in memory alone; true once nothing is left there. */
export async function keepUnsafe(): Promise<boolean> {
  for (const [name, one] of unsafe) {
    try {
      await (await openStore()).put(WORK, one.kept, one.key);
      if (unsafe.get(name) === one) unsafe.delete(name);
    } catch (error) {
      console.warn('[corrections] non gardé :', error);
    }
  }
  return unsafe.size === 0;
}

/**
 * A teacher's marks on this device, each under the stored address of its file and its place in it, so that a new hand-in
 * never gets old ones. The session may end while a work is open: whoever opened it keeps the marks.
 */
export function marksKeptFor(userId: string) {
  const keyOf = ({ sourceUrl, sourcePage }: Place) => [userId, sourceUrl, sourcePage];
  const wholeFile = (sourceUrl: string) => IDBKeyRange.bound([userId, sourceUrl], [userId, sourceUrl, []]);
  const checked = (marks: unknown) => readAnnotations({ page: marks }).page ?? [];
  let otherTabs: BroadcastChannel | null = null;
  /** What another tab did last to a page, which may still be on its way here. */
  const heard = new Map<string, KeptPage>();

  return {
    /**
     * Whether the last correction of one of these files that went back from this device is this one. An older app has
     * only noted that one did.
     */
    async hasSent(fileUrls: readonly string[], correctedUrl: string | null): Promise<boolean> {
      const store = await openStore();
      const found = fileUrls.map(async (url) => {
        const last = (await store.get(WORK, [userId, url, LAST])) as { correctedUrl: string | null } | undefined;
        return last ? last.correctedUrl === correctedUrl : (await store.count(WORK, [userId, SENT, url])) > 0;
      });
      return (await Promise.all(found)).includes(true);
    },

    /** What is kept of a page of these files, or null. */
    async read(fileUrls: readonly string[]): Promise<(page: Place) => KeptPage | null> {
      const kept = new Map<string, KeptPage>();
      try {
        const store = await openStore();
        for (const url of fileUrls) {
          for (let cursor = await store.transaction(WORK).store.openCursor(wholeFile(url)); cursor;) {
            const { marks = [], rotation = 0 } = cursor.value as Partial<KeptPage>;
            kept.set(String(cursor.key), { marks: checked(marks), rotation });
            cursor = await cursor.continue();
          }
        }
        for (const url of fileUrls) {
          if (await store.count(WORK, [userId, SENT, url])) await store.put(WORK, trueNow(), [userId, SENT, url]);
        }
      } catch (error) {
        console.warn('[corrections] rien à reprendre :', error);
      }
      return (page) => {
        const name = String(keyOf(page));
        return unsafe.get(name)?.kept ?? heard.get(name) ?? kept.get(name) ?? null;
      };
    },

    /** True once this page is safe, and all before it. */
    keep(page: Place, kept: KeptPage): Promise<boolean> {
      const key = keyOf(page);
      unsafe.set(String(key), { key, kept });
      heard.delete(String(key));
      otherTabs?.postMessage({ name: String(key), kept });
      return keepUnsafe();
    },

    /** Hears what is done to a page in another tab of the browser, where the same work is open. Gives the end of it. */
    follow(changed: (keptOf: (page: Place) => KeptPage | null) => void): () => void {
      if (typeof BroadcastChannel === 'undefined') return () => {};
      const channel = new BroadcastChannel(STORE);
      channel.onmessage = ({ data }: MessageEvent<{ name: string; kept: KeptPage }>) => {
        const kept = { ...data.kept, marks: checked(data.kept.marks) };
        heard.set(data.name, kept);
        changed((page) => (String(keyOf(page)) === data.name ? kept : null));
      };
      otherTabs = channel;
      return () => {
        otherTabs = null;
        channel.close();
      };
    },

    /** These files were sent back. Their marks stay for a second correction; those for which none will come go now. */
    async sent(fileUrls: readonly string[], correctedUrl: string | null, now = trueNow()): Promise<void> {
      try {
        const db = await openStore();
        const { store, done } = db.transaction(WORK, 'readwrite');
        for (let cursor = await store.openCursor(wholeFile(SENT)); cursor; cursor = await cursor.continue()) {
          if ((cursor.value as number) > now - KEPT_ONCE_SENT) continue;
          const [, , url] = cursor.key as string[];
          await store.delete(wholeFile(url!));
          await cursor.delete();
        }
        await done; // a full phone has room again
        for (const url of fileUrls) {
          await db.put(WORK, now, [userId, SENT, url]);
          await db.put(WORK, { correctedUrl }, [userId, url, LAST]);
        }
      } catch (error) {
        console.warn('[corrections] marques anciennes non retirées :', error);
      }
    },
  };
}
