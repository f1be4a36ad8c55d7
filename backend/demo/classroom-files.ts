/*
 * Builds the rows of a single table, site.classroom_files, out of a record whose keys are the file
 * names that people see. The bytes come from demoDocuments, from short literal texts or from a
 * sound made here, and they travel inside the row as hex text, not as an address in storage. One
 * day offset per entry gives both the time of receipt and, for files already seen, the time of
 * viewing.
 */
import { demoDocuments } from './documents';
import { fullName, person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

/** A second of a quiet tone. */
function tone(): Buffer {
  const [rate, size] = [8000, 8000];
  // A WAV header takes 44 bytes, and its length fields leave out what stands before them: the
  // first one holds 36 + 8000 = 8036, the whole file less its first eight bytes.
  const head = Buffer.alloc(44);
  head.write('RIFF');
  head.writeUInt32LE(36 + size, 4);
  head.write('WAVEfmt ', 8);
  head.writeUInt32LE(16, 16);
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(rate, 24);
  // Bytes per second equal the sample rate only because one channel of 8 bits takes one byte per
  // sample. Another depth or a second channel changes this field and the block size after it.
  head.writeUInt32LE(rate, 28);
  head.writeUInt16LE(1, 32);
  head.writeUInt16LE(8, 34);
  head.write('data', 36);
  head.writeUInt32LE(size, 40);
  // Samples of 8 bits are unsigned with silence at 128, so these swing between 88 and 168. A full
  // wave takes about 18.85 samples, which makes some 424 Hz.
  return Buffer.concat([head, Buffer.from(Array.from({ length: size }, (_, i) => 128 + 40 * Math.sin(i / 3)))]);
}

interface Given {
  to: Name;
  by?: Name;
  lesson?: string;
  type: string;
  data: Buffer;
  /**
   * Counted from today, so the past is negative: -5 is five days ago. Homework counts its days the
   * other way round.
   */
  days: number;
  seen?: boolean;
}

/** Files of each type: shown as they are, heard, read, and only saved. */
export async function classroomFileRows(times: Times): Promise<Rows> {
  // The keys are typed as document names, so a misspelt name below doesn't compile.
  const documents = new Map(await demoDocuments());
  const files: Record<string, Given> = {
    'Fiche de vocabulaire.pdf': {
      to: 'adam',
      by: 'mariam',
      lesson: 'Leçon 4 : la maison',
      type: 'application/pdf',
      data: documents.get('fiche')!,
      days: -1,
    },
    'Tableau du cours.png': {
      to: 'adam',
      by: 'mariam',
      lesson: 'Leçon 4 : la maison',
      type: 'image/png',
      data: documents.get('photo-marche')!,
      days: -1,
    },
    'Prononciation du ع.wav': { to: 'adam', by: 'ahmad', type: 'audio/wav', data: tone(), days: -5, seen: true },
    'À retenir.txt': {
      to: 'adam',
      lesson: 'Sourate An-Naba',
      type: 'text/plain',
      data: Buffer.from('Le madd se prolonge de deux temps.\nالمد حركتان'),
      days: -9,
      seen: true,
    },
    'Exercices à compléter.rtf': {
      to: 'adam',
      by: 'mariam',
      type: 'application/rtf',
      data: Buffer.from('{\\rtf1\\ansi Complète les phrases : ...}', 'latin1'),
      days: -15,
      seen: true,
    },
    'Règles du tajwid.pdf': {
      to: 'youssef',
      by: 'ahmad',
      type: 'application/pdf',
      data: documents.get('mots-2')!,
      days: -3,
    },
  };
  // An entry without "by" or "lesson" leaves its column undefined. The id hangs on the file name
  // alone, so renaming a file gives it another id. The \x prefix marks the hex form in which
  // PostgreSQL reads bytes.
  return {
    'site.classroom_files': Object.entries(files).map(([name, { to, by, lesson, type, data, days, seen }]) => ({
      id: demoId(`fichier ${name}`),
      student_id: person(to),
      teacher: by && fullName(by),
      lesson,
      name,
      type,
      data: `\\x${data.toString('hex')}`,
      received_at: times.at(days, 18, 12),
      viewed_at: seen ? times.at(days, 20) : null,
    })),
  };
}
