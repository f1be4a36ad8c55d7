import { mkdirSync, readdirSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { fileURLToPath } from 'node:url';

const CACHE = fileURLToPath(new URL('../../.cache', import.meta.url));

/** What takes seconds to make, and no time to copy: made once for each state of its sources, which the hash tells. */
export async function keptCopy(
  folder: string,
  hash: string,
  make: () => Promise<Uint8Array<ArrayBuffer>>,
): Promise<Uint8Array<ArrayBuffer>> {
  const place = join(CACHE, folder);
  const kept = await readFile(join(place, hash)).catch(() => null);
  if (kept) return new Uint8Array(kept);
  const made = await make();
  try {
    mkdirSync(place, { recursive: true });
    for (const old of readdirSync(place)) rmSync(join(place, old), { recursive: true, force: true });
    // The name appears with the whole copy behind it, whoever else does the same or is stopped in the middle.
    writeFileSync(join(place, `${hash}.${process.pid}`), made);
    renameSync(join(place, `${hash}.${process.pid}`), join(place, hash));
  } catch {
    // Somebody else has tidied up at the same moment: the next start keeps one.
  }
  return made;
}
