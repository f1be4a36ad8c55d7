import { isDecision } from '../client/network-failure';
import { withTimeout } from '../client/query';

const MOST = 5;
const VERSION = 'version';
/** How long a book waits to hear which version is the newest. */
const PATIENCE_MS = 1_500;

interface Place {
  caches: CacheStorage;
}

/** A place of its own, where browsers have that: on a full phone they clear it before the writes that wait. */
async function shelf(): Promise<Cache> {
  const { storageBuckets } = navigator as { storageBuckets?: { open: (name: string) => Promise<Place> } };
  const { caches } = (await storageBuckets?.open('livres')) ?? window;
  return caches.open('livres');
}

/** The same for all signed addresses of a file. */
const keyOf = (url: string) => url.split('?')[0]!;

/** Of a book as the storage has it now. Null when nobody says it in time. */
export async function bookVersion(url: string): Promise<string | null> {
  const asked = fetch(url, { method: 'HEAD', cache: 'no-cache' });
  const { status, headers } = await withTimeout(asked, PATIENCE_MS).catch(() => Response.error());
  // A school's or a hotel's own page is no answer of the storage.
  if (!status || !isDecision(status) || headers.get('content-type')?.includes('text/html')) return null;
  return ['last-modified', 'etag', 'content-length'].map((name) => headers.get(name)).join('|');
}

/**
 * One of the last books that were read, unless the storage has a newer one by now. A browser's own cache would have lost
 * it: that of a phone's web view takes no file over 5 MB.
 */
export async function keptBook(url: string, version?: string | null): Promise<Response | null> {
  const book = await shelf()
    .then((books) => books.match(keyOf(url)))
    .catch(() => null); // a browser that keeps nothing
  if (!book) return null;
  const now = version === undefined ? await bookVersion(url) : version;
  return !now || now === book.headers.get(VERSION) ? book : null;
}

/** Puts a book on top of the others; without its contents, the one that is there. The oldest goes. */
export async function keepBook(url: string, version: string | null, contents?: BlobPart): Promise<void> {
  const books = await shelf();
  if (!contents && (await books.keys()).at(-1)?.url === keyOf(url)) return;
  const book = contents
    ? new Response(new Blob([contents], { type: 'application/pdf' }), { headers: { [VERSION]: version ?? '' } })
    : await books.match(keyOf(url));
  if (book) await books.put(keyOf(url), book);
  for (const old of (await books.keys()).slice(0, -MOST)) await books.delete(old);
}
