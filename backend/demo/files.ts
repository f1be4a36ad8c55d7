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
};

export type Files = Record<DocumentName, string>;

/** Stores the demo's documents and what the phones ask for updates; gives the addresses that rows keep. */
export async function storeFiles(context: Context): Promise<Files> {
  const store = (file: Parameters<typeof storeObject>[2]) => context.db.full((tx) => storeObject(tx, context, file));
  await store({
    bucket: 'appli-bureau',
    path: 'android.json',
    contentType: 'application/json',
    bytes: new TextEncoder().encode(JSON.stringify({ version: '1.2.1' })),
  });
  const files: Partial<Files> = {};
  for (const [name, bytes] of await demoDocuments()) {
    const cover = name.startsWith('couverture');
    const [bucket, uploader] = PRIVATE[name] ?? [cover ? 'book-covers' : 'book-files'];
    const owner = uploader && person(uploader);
    const { publicUrl } = await store({
      bucket,
      owner,
      path: owner ? `${owner}/${demoId(name)}.pdf` : `${name}.${cover ? 'svg' : 'pdf'}`,
      contentType: cover ? 'image/svg+xml' : 'application/pdf',
      bytes,
    });
    files[name] = publicUrl;
  }
  return files as Files;
}
