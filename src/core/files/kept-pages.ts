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

/** A file where files themselves can't be kept, as in a private window of Safari. */
interface Bytes extends FilePropertyBag {
  name: string;
  bytes: ArrayBuffer;
}

async function bytesOf(file: File): Promise<Bytes> {
  return { name: file.name, type: file.type, lastModified: file.lastModified, bytes: await file.arrayBuffer() };
}

/** Safari deletes what it keeps of a file when that very file is kept a second time: whoever reads one gets a copy. */
async function copyOf(kept: File | Bytes): Promise<File> {
  return new File([kept instanceof File ? await kept.arrayBuffer() : kept.bytes], kept.name, kept);
}

/** Null where nothing waits, or the device can't keep it. */
export async function readKeptPages(form: string): Promise<KeptPages | null> {
  try {
    const kept = (await (await openStore()).get(WORK, keyOf(form))) as Partial<KeptPages> | undefined;
    return kept ? { ...noPages(), ...kept, pages: await Promise.all((kept.pages ?? []).map(copyOf)) } : null;
  } catch (error) {
    console.warn('[devoirs] pages non reprises :', error);
    return null;
  }
}

let lastWrite = Promise.resolve();

/** Without pages, it forgets the form. */
export function keepPages(form: string, kept: KeptPages | null): Promise<void> {
  const key = keyOf(form);
  const write = async () => {
    const db = await openStore();
    if (!kept?.pages.length) return db.delete(WORK, key);
    await db.put(WORK, kept, key).catch(async () => {
      await db.put(WORK, { ...kept, pages: await Promise.all(kept.pages.map(bytesOf)) }, key);
    });
  };
  // One after the other: what was given up must not come back by a write that took longer.
  lastWrite = lastWrite.then(write).catch((error: unknown) => console.warn('[devoirs] pages non gardées :', error));
  return lastWrite;
}
