import { buildLevelLibrary } from './level-library';
import type { Collection, LibraryBook, ProgramLevel, ProgramType } from './library-catalogue';

/** What a teacher looks at in the programme. */
export interface ProgrammeChoice {
  programType: ProgramType;
  cursus: Collection;
  /** The level's; "" when there is none. */
  code: string;
  /** One of the level's subjects; "" for all. */
  module: string;
}

export const FIRST_CHOICE: ProgrammeChoice = { programType: 'general', cursus: 'nuvrel', code: '', module: '' };

export function levelsOf(
  levels: readonly ProgramLevel[],
  { programType, cursus }: Pick<ProgrammeChoice, 'programType' | 'cursus'>,
): ProgramLevel[] {
  return levels.filter((level) => level.programType === programType && level.cursus === cursus);
}

/**
 * The choice after a tap, with what goes with it: the series of a programme, a level that it has, its subjects. Where
 * none is chosen, the first level with documents is open.
 */
export function choose(
  levels: readonly ProgramLevel[],
  books: readonly LibraryBook[],
  before: ProgrammeChoice,
  tapped: Partial<ProgrammeChoice> = {},
): ProgrammeChoice {
  const { programType, cursus: wanted, code, module } = { ...before, ...tapped };
  const cursus = programType === 'enfant' ? 'lughati' : wanted === 'lughati' ? 'nuvrel' : wanted;
  const offered = levelsOf(levels, { programType, cursus });
  const level = offered.find((one) => one.code === code);
  const first = () => offered.find((one) => buildLevelLibrary(one, books).total > 0) ?? offered[0];
  return {
    programType,
    cursus,
    code: (level ?? first())?.code ?? '',
    module: level?.modules.includes(module) ? module : '',
  };
}
