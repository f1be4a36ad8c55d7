import type { Context } from '../server/context';
import { storeObject } from '../server/storage/storage';
import { person, type Name } from './people';
import { demoId } from './rows';

const DOCUMENTS = {
  'manuel-2': { bucket: 'book-files', title: 'Programme Nuvrel - Niveau 2 - Livre principal' },
  'regles-2': { bucket: 'book-files', title: 'Programme Nuvrel - Niveau 2 - Regles' },
  'examen-2': { bucket: 'book-files', title: 'Niveau 2 - Premiere moitie - Sujet' },
  fiche: { bucket: 'homework-submissions', owner: 'mariam', title: 'Lecon 4 - Fiche de vocabulaire' },
  copie: { bucket: 'homework-submissions', owner: 'adam', title: 'Copie d Adam' },
  'copie-corrigee': { bucket: 'homework-submissions', owner: 'mariam', title: 'Copie d Adam - corrigee' },
  correction: { bucket: 'corrections', owner: 'mariam', title: 'Lecon 3 - corrige' },
} satisfies Record<string, { bucket: string; owner?: Name; title: string }>;

export type Files = Record<keyof typeof DOCUMENTS, string>;

/** A page with one line of plain letters. */
function smallPdf(line: string): Uint8Array {
  const drawing = `BT /F1 20 Tf 60 760 Td (${line}) Tj ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${drawing.length}>>\nstream\n${drawing}\nendstream`,
    '<</Type/Font/Subtype/Type1/BaseFont/Helvetica>>',
  ];
  let pdf = '%PDF-1.4\n';
  const places = objects.map((object, i) => {
    const place = pdf.length;
    pdf += `${i + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  const table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  const end = `trailer\n<</Size ${objects.length + 1}/Root 1 0 R>>\nstartxref\n${pdf.length}\n%%EOF\n`;
  return new TextEncoder().encode(pdf + table + end);
}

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
  for (const [name, document] of Object.entries(DOCUMENTS)) {
    const owner = 'owner' in document ? person(document.owner) : undefined;
    const { publicUrl } = await store({
      bucket: document.bucket,
      owner,
      path: owner ? `${owner}/${demoId(name)}.pdf` : `${name}.pdf`,
      contentType: 'application/pdf',
      bytes: smallPdf(document.title),
    });
    files[name as keyof Files] = publicUrl;
  }
  return files as Files;
}
