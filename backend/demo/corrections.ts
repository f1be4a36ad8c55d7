/*
 * Builds homework that students have handed in and no teacher has corrected, plus one correction
 * that was begun and not finished. A record of works, keyed by a short name, is turned into two
 * lists: the homework and its hand-in, tied together by ids derived from that name. The draft
 * finds its hand-in the same way, so renaming a work means renaming it there too.
 */
import type { Files } from './files';
import { homeworkId } from './homework';
import { person, type Name } from './people';
import { demoId, type Rows } from './rows';
import type { Times } from './times';

interface Work {
  title: string;
  student: Name;
  teacher: Name;
  subject: string;
  /** Days since it was handed in. */
  days: number;
  /**
   * Addresses in page order, at least one: the first also fills the column that holds a single
   * address.
   */
  files: string[];
}

/** Handed-in works that wait for their correction, in each form in which phones send them. */
const works = (files: Files): Record<string, Work> => ({
  'une photo': {
    title: 'Au marché',
    student: 'sarah',
    teacher: 'mariam',
    subject: 'Coran',
    days: 1,
    files: [files['photo-marche']],
  },
  'cinq photos': {
    title: 'Cinq lettres',
    student: 'omar',
    teacher: 'ahmad',
    subject: 'Tajwîd',
    days: 2,
    files: [files['photo-1'], files['photo-2'], files['photo-3'], files['photo-4'], files['photo-5']],
  },
  'pdf et photo': {
    title: 'Rédaction en quatre pages',
    student: 'youssef',
    teacher: 'ahmad',
    subject: 'Tajwîd',
    days: 3,
    files: [files.redaction, files['photo-1']],
  },
  'fichier illisible': {
    title: 'Ma famille',
    student: 'rayan',
    teacher: 'ahmad',
    subject: 'Tajwîd',
    days: 4,
    files: [files['photo-1'], files['photo-heic'], files['photo-5']],
  },
});

/**
 * The homework rows build the ids of their hand-ins with the same prefix, so a name used here must
 * not occur there, or two rows would share an id.
 */
const copyId = (name: string) => demoId(`remise ${name}`);

/**
 * Needs the addresses that storeFiles returns, so it can run only once the documents are stored.
 */
export function correctionRows(times: Times, files: Files): Rows {
  // Both tables are mapped from this one list, so no hand-in lacks its homework.
  const entries = Object.entries(works(files));
  // Homework comes before its hand-ins, and those before the draft, because each names the one
  // before. The student counts as creator of the homework, which is dated 17:00 on the day of the
  // hand-in, an hour before it: with days 2, both fall on the day before yesterday.
  return {
    book_homeworks: entries.map(([name, { title, student, teacher, subject, days }]) => ({
      id: homeworkId(name),
      title,
      kind: 'devoir',
      attachments: [],
      subject,
      created_by: person(student),
      student_id: person(student),
      teacher_id: person(teacher),
      created_at: times.at(-days, 17),
    })),
    book_homework_submissions: entries.map(([name, work]) => ({
      id: copyId(name),
      homework_id: homeworkId(name),
      student_id: person(work.student),
      attachment_url: work.files[0],
      attachment_urls: work.files,
      submitted_at: times.at(-work.days, 18),
    })),
    correction_drafts: [
      {
        kind: 'homework',
        source_id: copyId('cinq photos'),
        // As an earlier program kept marks: a list, in parts of the page.
        annotations: [
          { page: 0, tool: 'rect', color: '#dc2626', width: 0.0035, box: { x: 0.4, y: 0.15, w: 0.3, h: 0.05 } },
          { page: 0, tool: 'check', color: '#16a34a', width: 0.0035, box: { x: 0.3, y: 0.2, w: 0.1, h: 0.05 } },
        ],
        rotations: { 1: 90 },
        updated_by: person('ahmad'),
        updated_at: times.at(-1, 20),
      },
    ],
  };
}
