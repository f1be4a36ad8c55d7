/*
 * Puts the demo's documents into storage and collects the public address of each under its name,
 * for the rows that link to them. The name decides everything about a file: bucket, owner, path
 * and type. A small JSON file with the program's version is stored first, and at the end one photo
 * is made heavier in place.
 */
import { version } from '../../package.json';
import type { Context } from '../server/context';
import { storeObject } from '../server/storage/storage';
import { demoDocuments, type DocumentName } from './documents';
import { person, type Name } from './people';
import { demoId } from './rows';

/** Who has uploaded what isn't the library's. */
const PRIVATE: Partial<Record<DocumentName, [bucket: string, owner: Name]>> = {
  fiche: ['homework-submissions', 'mariam'],
  copie: ['homework-submissions', 'adam'],
  'copie-corrigee': ['homework-submissions', 'mariam'],
  correction: ['corrections', 'mariam'],
  'photo-marche': ['homework-submissions', 'sarah'],
  'photo-1': ['homework-submissions', 'omar'],
  'photo-2': ['homework-submissions', 'omar'],
  'photo-3': ['homework-submissions', 'omar'],
  'photo-4': ['homework-submissions', 'omar'],
  'photo-5': ['homework-submissions', 'omar'],
  redaction: ['homework-submissions', 'youssef'],
  'photo-heic': ['homework-submissions', 'rayan'],
};

export type Files = Record<DocumentName, string>;

/** Stores the demo's documents and what the phones ask for updates; gives the addresses that rows keep. */
export async function storeFiles(context: Context): Promise<Files> {
  // Each file goes through a call of its own to the database, not all through one.
  const store = (file: Parameters<typeof storeObject>[2]) => context.db.full((tx) => storeObject(tx, context, file));
  await store({
    bucket: 'appli-bureau',
    path: 'android.json',
    contentType: 'application/json',
    bytes: new TextEncoder().encode(JSON.stringify({ version })),
  });
  const files: Partial<Files> = {};
  for (const [name, bytes] of await demoDocuments()) {
    const cover = name.startsWith('couverture');
    // Gives both the ending and the image type, or false for what is no photo. The HEIC name is
    // tested first, because it begins with "photo" too.
    const photo = name === 'photo-heic' ? 'heic' : name.startsWith('photo') && 'png';
    // Without an entry in PRIVATE there is no owner, and the path is the plain name:
    // "couverture-2" becomes couverture-2.svg in book-covers. An owned file lies under its owner's
    // id, with an id made from its name.
    const [bucket, uploader] = PRIVATE[name] ?? [cover ? 'book-covers' : 'book-files'];
    const owner = uploader && person(uploader);
    const { publicUrl } = await store({
      bucket,
      owner,
      path: owner ? `${owner}/${demoId(name)}.${photo || 'pdf'}` : `${name}.${cover ? 'svg' : 'pdf'}`,
      contentType: photo ? `image/${photo}` : cover ? 'image/svg+xml' : 'application/pdf',
      bytes,
    });
    files[name] = publicUrl;
  }
  // The size is raised along with the data, so that the two agree. The path holds the id made from
  // the name, which is how the pattern finds this photo.
  await context.db.full((tx) =>
    // A photo of 8 MB: what stands behind its end belongs to no picture.
    tx.query(
      `update storage.objects set data = data || decode(repeat('00', 8000000), 'hex'), size = size + 8000000
       where name like '%' || $1 || '%'`,
      [demoId('photo-3')],
    ),
  );
  // The loop has gone through every document, so no name lacks its address by now.
  return files as Files;
}
