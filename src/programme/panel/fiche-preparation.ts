import { backendClient } from '../../core/backend-client';
import { jsonObject } from '../../core/client/json-object';
import { type Result, safeQuery } from '../../core/client/query';
import { lignesOuEchec, parTranches } from '../../core/client/read-rows';
import { trueNow } from '../../core/time/true-time';
import type { LevelScale } from '../levels/study-programs';
import type { Collection, LibraryBook, ProgramLevel, ProgramType } from '../library/library-catalogue';

/** A lesson of a level, as the office has planned it. */
export interface LevelLesson {
  id: string;
  position: number;
  /** Arabic */
  title: string;
  titleFr: string | null;
}

/** There is one exactly while the lesson counts as done for the student. */
export interface LessonProgress {
  lessonId: string;
  doneAt: string;
  doneBy: string | null;
}

export interface AvancementNiveau {
  total: number;
  faites: number;
  pourcentage: number;
  /** The first lesson that isn't done. */
  prochaine: LevelLesson | null;
}

export function resumerAvancement(
  lecons: readonly LevelLesson[],
  avancement: readonly LessonProgress[],
): AvancementNiveau {
  const cochees = new Set(avancement.map(({ lessonId }) => lessonId));
  const reste = lecons.filter(({ id }) => !cochees.has(id));
  const total = lecons.length;
  const faites = total - reste.length;
  return {
    total,
    faites,
    pourcentage: total > 0 ? Math.round((faites / total) * 100) : 0,
    prochaine: reste[0] ?? null,
  };
}

export function titreLecon({ title, titleFr }: LevelLesson, lang: string): string {
  return lang === 'ar' ? title : titleFr || title;
}

// --- Reading and ticking

async function chargerLecons(programType: ProgramType, levelCode: string): Promise<LevelLesson[]> {
  const rows = await lignesOuEchec(
    backendClient
      .from('level_lessons')
      .select('id, position, title, title_fr')
      .eq('program_type', programType)
      .eq('level_code', levelCode),
  );
  return rows
    .map(({ id, position, title, title_fr }) => ({ id, position: position ?? 0, title, titleFr: title_fr }))
    .sort((a, b) => a.position - b.position || a.title.localeCompare(b.title));
}

function chargerAvancement(studentId: string, lessonIds: readonly string[]): Promise<LessonProgress[]> {
  return parTranches(lessonIds, async (tranche) => {
    const rows = await lignesOuEchec(
      backendClient
        .from('lesson_progress')
        .select('lesson_id, done_at, done_by')
        .eq('student_id', studentId)
        .in('lesson_id', tranche),
    );
    return rows.map((row) => ({ lessonId: row.lesson_id, doneAt: row.done_at, doneBy: row.done_by }));
  });
}

/** A level's lessons in their order, with those that the student has done. */
export interface Fiche {
  lecons: LevelLesson[];
  avancement: LessonProgress[];
}

export async function chargerFiche(studentId: string, programType: ProgramType, levelCode: string): Promise<Fiche> {
  const lecons = await chargerLecons(programType, levelCode);
  const ids = lecons.map(({ id }) => id);
  return { lecons, avancement: await chargerAvancement(studentId, ids) };
}

interface Coche {
  studentId: string;
  lessonId: string;
  done: boolean;
  doneBy?: string | null;
  /** The lesson with the teacher during which it was ticked. */
  courseId?: string | null;
}

/** Without network it waits. */
export async function marquerLecon({ studentId, lessonId, done, doneBy, courseId }: Coche): Promise<Result> {
  const table = backendClient.from('lesson_progress');
  const cle = { student_id: studentId, lesson_id: lessonId };
  const ecriture = done
    ? table.upsert(
        { ...cle, done_at: new Date(trueNow()).toISOString(), done_by: doneBy ?? null, course_id: courseId ?? null },
        { onConflict: 'student_id,lesson_id' },
      )
    : table.delete().match(cle);
  const res = await safeQuery(ecriture);
  return res.success ? { success: true } : res;
}

// --- What a lesson's tracking says of the level

export interface SuiviLu {
  cursus: Collection | null;
  programType: ProgramType;
  niveau: LevelScale | null;
  programme: string | null;
}

/** By the keys of reading programmes and by the Arabic names of the other trackings. */
const CURSUS_DU_PROGRAMME = new Map<string | null, Collection>([
  ['nuvrel', 'nuvrel'],
  ['برنامج نوفريل', 'nuvrel'],
  ['medine', 'medine'],
  ['برنامج المدينة', 'medine'],
  ['riyad', 'riyad'],
  ['برنامج الرياض', 'riyad'],
  ['برنامج جامعة الرياض', 'riyad'],
]);

/** Reads the programme and the level in a tracking of any format. */
export function lireSuivi(record: unknown): SuiviLu {
  const { program, level } = jsonObject(record) ?? {};
  const programme = (typeof program === 'string' && program.trim()) || null;
  const ecrit = String(level ?? '').trim();
  const niveau = ecrit ? Number(ecrit) : NaN;
  return {
    cursus: CURSUS_DU_PROGRAMME.get(programme) ?? null,
    programType: /avanc|متقدم/i.test(programme ?? '') ? 'avance' : 'general',
    niveau: Number.isFinite(niveau) ? niveau : null, // the half-years of the children's programme are no numbers
    programme,
  };
}

/** The test papers of a level, by the part of the book that they examine. */
export interface TestsDuNiveau {
  niveaux: ProgramLevel[];
  premiere: LibraryBook[];
  deuxieme: LibraryBook[];
  /** For a second attempt; those of the first half come first. */
  rattrapage: LibraryBook[];
  autres: LibraryBook[];
}

type Partie = Exclude<keyof TestsDuNiveau, 'niveaux'>;

function partieDuTest({ attemptNo, bookPart }: LibraryBook): Partie {
  if (attemptNo === 2) return 'rattrapage';
  return bookPart === 'first_half' ? 'premiere' : bookPart === 'second_half' ? 'deuxieme' : 'autres';
}

export function grouperTestsDuNiveau(
  { niveau, programType, cursus }: Pick<SuiviLu, 'niveau' | 'programType' | 'cursus'>,
  levels: readonly ProgramLevel[],
  books: readonly LibraryBook[],
): TestsDuNiveau {
  const niveaux = levels.filter(
    (level) =>
      niveau !== null &&
      level.scaleValue === niveau &&
      level.programType === programType &&
      (!cursus || level.cursus === cursus),
  );
  const codes = new Set(niveaux.map(({ code }) => code));
  const papiers = books.filter(({ kind, levelCodes }) => kind === 'test' && levelCodes.some((code) => codes.has(code)));
  const de = (partie: Partie) => papiers.filter((papier) => partieDuTest(papier) === partie);
  const seconde = ({ bookPart }: LibraryBook) => Number(bookPart !== 'first_half');
  return {
    niveaux,
    premiere: de('premiere'),
    deuxieme: de('deuxieme'),
    rattrapage: de('rattrapage').sort((a, b) => seconde(a) - seconde(b)),
    autres: de('autres'),
  };
}
