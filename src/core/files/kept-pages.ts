import type { AuthUser } from '../auth/auth-user';
import { newUuid } from '../client/query';
import { storedUserId } from '../client/stored-sign-in';
import { WORK, workStore } from '../offline/work-store';
import { nomDe } from '../people/full-name';
import { addressOf, noteArrival } from './upload';

/** What a form with pages has to remember, should the phone end the app. */
export interface KeptPages {
  /** One for all tries of the form, like the time of the first. */
  id: string;
  at: string | null;
  /** Whose work it is: a child may leave the parent's account while its pages wait. An older app didn't keep it. */
  student?: { id: string; name: string };
  pages: File[];
  /** Where each page was stored, as far as it was: a page that was added after a try isn't. An older app kept none. */
  addresses?: (string | undefined)[];
}

/** A phone with little memory ends the app behind its own camera: photos wait here until they are sent or given up. */
const openStore = workStore('nuvrel-pages');

export const noPages = (): KeptPages => ({ id: newUuid(), at: null, pages: [] });

/** Whose pages a form takes. */
export const studentOf = (user: Pick<AuthUser, 'id' | 'firstName' | 'lastName'> | null) =>
  user ? { id: user.id, name: nomDe(user) } : undefined;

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
  return new File([kept instanceof Blob ? await kept.arrayBuffer() : kept.bytes], kept.name, kept);
}

let lastWrite: Promise<unknown> = Promise.resolve();

/** Null where nothing waits, or the device can't keep it. */
export async function readKeptPages(form: string): Promise<KeptPages | null> {
  const key = keyOf(form);
  await lastWrite;
  try {
    const kept = (await (await openStore()).get(WORK, key)) as Partial<KeptPages> | undefined;
    if (!kept) return null;
    const pages = await Promise.all((kept.pages ?? []).map(copyOf));
    for (const [i, address] of kept.addresses?.entries() ?? []) if (address) noteArrival(pages[i]!, address);
    return { ...noPages(), ...kept, pages };
  } catch (error) {
    console.warn('[devoirs] pages non reprises :', error);
    return null;
  }
}

/** What is to be known of a form without its pages. */
export type KeptForm = Omit<KeptPages, 'pages'>;

/** The forms of the present user whose pages wait here, by their names. */
export async function readKeptForms(): Promise<Map<string, KeptForm>> {
  const user = storedUserId() ?? '';
  const forms = new Map<string, KeptForm>();
  await lastWrite;
  try {
    const { store } = (await openStore()).transaction(WORK);
    const own = IDBKeyRange.bound([user], [user, []]);
    for (let cursor = await store.openCursor(own); cursor; cursor = await cursor.continue()) {
      const { pages, ...form } = cursor.value as Partial<KeptPages>;
      if (pages?.length) forms.set((cursor.key as string[])[1]!, { id: '', at: null, ...form });
    }
  } catch (error) {
    console.warn('[devoirs] pages en attente inconnues :', error);
  }
  return forms;
}

/** The children whose pages wait here, and whose space the user can't open any more: their names, by their ids. */
export function cutOff(forms: Iterable<KeptForm>, spaces: readonly string[]): Map<string, string> {
  const students = [...forms].flatMap(({ student }) => student ?? []);
  return new Map(students.flatMap(({ id, name }) => (spaces.includes(id) ? [] : [[id, name]])));
}

/**
 * Whether all pages of a form are among what has arrived: the app may not have lived to see the answer. Known by their
 * addresses, and those of an older app by the form's time or id.
 */
export function hasArrived({ id, at, addresses }: KeptForm, arrived: readonly string[]): boolean {
  if (addresses) return addresses.every((address) => address && arrived.includes(address));
  return at !== null && arrived.some((one) => one === id || Date.parse(one) === Date.parse(at));
}

/** True once it is done; false where the device can't keep them. Without pages, it forgets the form. */
export function keepPages(form: string, given: KeptPages | null): Promise<boolean> {
  const key = keyOf(form);
  const kept = given && { ...given, addresses: given.pages.map(addressOf) };
  const write = async () => {
    const db = await openStore();
    if (!kept?.pages.length) return db.delete(WORK, key);
    await db.put(WORK, kept, key).catch(async () => {
      await db.put(WORK, { ...kept, pages: await Promise.all(kept.pages.map(bytesOf)) }, key);
    });
  };
  // One after the other: what was given up must not come back by a write that took longer.
  const written = lastWrite.then(write).then(
    () => true,
    (error: unknown) => {
      console.warn('[devoirs] pages non gardées :', error);
      return false;
    },
  );
  lastWrite = written;
  return written;
}
