import { backendClient } from '../../core/backend-client';
import { Failed } from '../../core/client/failure';
import { lignesOuEchec } from '../../core/client/read-rows';
import { fetchStudentProgramLevel } from '../grades/evaluations-service';
import { type LevelScale, PROGRAMME_COMPLETE } from '../levels/study-programs';
import { buildLevelLibrary, findLevelByScale, type LevelTestAttempt, levelTestStatus } from '../library/level-library';
import type { LevelTestStatus } from '../library/level-library';
import type { Collection, LibraryBook, ProgramLevel, ProgramType } from '../library/library-catalogue';
import {
  type BookAssignment,
  fetchAttempts,
  fetchLevels,
  fetchLibraryBooks,
  fetchStudentAssignments,
} from '../library/library-service';

/** What a session says of the programme that is followed in it. */
export interface SessionProgramme {
  program_type: string | null;
  program_name: string | null;
  program_custom: string | null;
  program_book_level: string | null;
}

/** Where a student stands. */
export interface Parcours {
  programType: ProgramType;
  cursus: Collection;
  programme: string | null;
  /** Null: not set yet, or a programme without a scale of levels. */
  niveau: ProgramLevel | null;
  /** All levels of the centre's own programme lie behind. */
  complet: boolean;
}

const CURSUS_CONNUS: readonly Collection[] = ['nuvrel', 'medine', 'riyad'];

/** The newest session that names a programme decides. */
export function parcoursDe(
  sessions: readonly SessionProgramme[],
  scale: LevelScale | null,
  levels: readonly ProgramLevel[],
): Parcours {
  const session = sessions.find(({ program_type }) => program_type);
  const type = session?.program_type;
  const programType = type === 'avance' || type === 'enfant' ? type : 'general';
  const programme = session?.program_name?.trim() || session?.program_custom?.trim() || null;
  const connu = CURSUS_CONNUS.find((cursus) => cursus === (programme ?? 'nuvrel'));
  const cursus = programType === 'enfant' ? 'lughati' : (connu ?? 'other');

  const siens = levels.filter((level) => level.programType === programType && level.cursus === cursus);
  let niveau: ProgramLevel | null = null;
  if (programType === 'enfant') niveau = siens.find(({ code }) => code === session?.program_book_level) ?? null;
  // The scale is that of the centre's own programme.
  const surEchelle = programType === 'general' && cursus === 'nuvrel';
  if (surEchelle) niveau = findLevelByScale(siens, scale);
  return { programType, cursus, programme, niveau, complet: surEchelle && scale === PROGRAMME_COMPLETE };
}

type Place = Pick<LibraryBook, 'levelCodes' | 'programType' | 'collection'>;

/** Whether a book or test is of other levels of the student's own series. What is of another series, they learn as well. */
export function estDunAutreNiveau(
  { levelCodes, programType, collection }: Place,
  { niveau, complet, ...parcours }: Parcours,
  levels: readonly ProgramLevel[],
): boolean {
  const place = niveau || complet;
  const deLaSerie =
    (programType ?? 'general') === parcours.programType && (collection ?? parcours.cursus) === parcours.cursus;
  if (!place || !deLaSerie || levelCodes.includes(niveau?.code ?? '')) return false;
  const serie = levels.filter(
    (level) => level.programType === parcours.programType && level.cursus === parcours.cursus,
  );
  return serie.some(({ code }) => levelCodes.includes(code));
}

/** The level for which an attempt at a test counts: the student's, or that of the other series that the test is from. */
export function niveauDuTest(
  { levelCodes, programType }: Place,
  niveau: ProgramLevel | null,
): Pick<ProgramLevel, 'programType' | 'code'> | null {
  if (niveau && (levelCodes.length === 0 || levelCodes.includes(niveau.code))) return niveau;
  return levelCodes[0] ? { programType: programType ?? 'general', code: levelCodes[0] } : null;
}

export interface NiveauEleve extends Parcours {
  /** Null without a level. */
  etapes: LevelTestStatus | null;
  /** The books that the student was given, but for those of other levels of their series. */
  manuels: BookAssignment[];
  /** The tests of the level, and those that the student was given, but for those of other levels of their series. */
  examens: LibraryBook[];
  /** The ids of the tests that the student was given. */
  envoyes: ReadonlySet<string>;
  attempts: LevelTestAttempt[];
}

function lireSessions(studentId: string): Promise<SessionProgramme[]> {
  return lignesOuEchec(
    backendClient
      .from('sessions')
      .select('program_type, program_name, program_custom, program_book_level, created_at')
      .eq('student_id', studentId)
      .order('created_at', { ascending: false })
      .limit(5),
  );
}

async function lireEchelle(studentId: string): Promise<LevelScale | null> {
  const lue = await fetchStudentProgramLevel(studentId, { copyWillDo: true });
  if (!lue.success) throw new Failed(lue);
  return lue.data;
}

/** Rejects when any of it could not be read: a level that is unknown is not a level that isn't set. */
export async function chargerNiveauEleve(studentId: string): Promise<NiveauEleve> {
  const [echelle, sessions, levels, tests, attributions, attempts] = await Promise.all([
    lireEchelle(studentId),
    lireSessions(studentId),
    fetchLevels(),
    fetchLibraryBooks('test'),
    fetchStudentAssignments(studentId),
    fetchAttempts(studentId),
  ]);
  const parcours = parcoursDe(sessions, echelle, levels);
  const { niveau } = parcours;
  const donnees = attributions.filter(({ book }) => !book || !estDunAutreNiveau(book, parcours, levels));
  const library = niveau && buildLevelLibrary(niveau, tests);
  const duNiveau = library ? [...library.midTests, ...library.finalTests] : [];
  const donnes = donnees.flatMap(({ book }) => (book?.kind === 'test' ? book : []));
  return {
    ...parcours,
    etapes: library && levelTestStatus(library, attempts),
    manuels: donnees.filter(({ book }) => book?.kind !== 'test'),
    examens: [...duNiveau, ...donnes.filter(({ id }) => !duNiveau.some((test) => test.id === id))],
    envoyes: new Set(donnes.map(({ id }) => id)),
    attempts,
  };
}
