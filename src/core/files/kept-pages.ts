import type { AuthUser } from '../auth/auth-user';
import { draftKey, forgetDraft } from '../client/kept-drafts';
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
}

/** As it is stored: `addresses` says where each page was stored, as far as it was. An older app kept none. */
type Kept = Partial<KeptPages & Pick<KeptForm, 'addresses'>>;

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
    const kept = (await (await openStore()).get(WORK, key)) as Kept | undefined;
    if (!kept) return null;
    const pages = await Promise.all((kept.pages ?? []).map(copyOf));
    for (const [i, address] of kept.addresses?.entries() ?? []) if (address) noteArrival(pages[i]!, address);
    const { id, at, student } = { ...noPages(), ...kept };
    return { id, at, student, pages };
  } catch (error) {
    console.warn('[devoirs] pages non reprises :', error);
    return null;
  }
}

/** What is to be known of a form without its pages. */
export interface KeptForm extends Pick<KeptPages, 'id' | 'student'> {
  name: string;
  /** One for each page, see `Kept`. */
  addresses: (string | undefined)[];
}

/** The forms of the present user whose pages wait here. */
export async function readKeptForms(): Promise<KeptForm[]> {
  const user = storedUserId() ?? '';
  const forms: KeptForm[] = [];
  await lastWrite;
  try {
    const { store } = (await openStore()).transaction(WORK);
    const own = IDBKeyRange.bound([user], [user, []]);
    for (let cursor = await store.openCursor(own); cursor; cursor = await cursor.continue()) {
      const { id = '', student, pages = [], addresses } = cursor.value as Kept;
      const name = (cursor.key as string[])[1]!;
      if (pages.length > 0) forms.push({ name, id, student, addresses: pages.map((_, i) => addresses?.[i]) });
    }
  } catch (error) {
    console.warn('[devoirs] pages en attente inconnues :', error);
  }
  return forms;
}

/** The children whose pages wait here, and whose space the user can't open any more: their names, by their ids. */
export function cutOff(forms: readonly KeptForm[], spaces: readonly string[]): Map<string, string> {
  const students = forms.flatMap(({ student }) => student ?? []);
  return new Map(students.flatMap(({ id, name }) => (spaces.includes(id) ? [] : [[id, name]])));
}

/** Whether pages of a form wait: one has arrived when its address stands in a hand-in. */
export const isWaiting = ({ addresses }: KeptForm, arrived: readonly string[]) =>
  addresses.some((address) => !address || !arrived.includes(address));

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

/**
 * The name of what is typed in a form. An older app had one form for all new work of a student: "nouveau <id>", and for this
 * "nouveau devoir:<id>". A form's name of today has a time there, without hyphens.
 */
export const draftOf = (form: string) => form.replace(/^nouveau (?=.*-)/, 'nouveau devoir:');

/** It is sent or given up: with its pages goes what was typed. */
export function forgetForm(form: string): Promise<boolean> {
  forgetDraft(draftKey(draftOf(form)));
  return keepPages(form, null);
}
