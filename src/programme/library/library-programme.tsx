/*
 * Lets a teacher browse teaching material by programme, then by series, level and subject, or by
 * science for the advanced programme. LibraryProgrammeTab loads all levels and books once;
 * Programme then works out each view from them in memory, so changing the choice needs no further
 * read. Each click goes through choose, which turns it into a choice that fits the data, and the
 * rest of the render reads only that result. Choix draws a row of buttons, and Colonnes sets such
 * a list next to the content it opens.
 */
import { Library } from 'lucide-react';
import { useState, type ReactNode } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { SectionCard } from '../../ui/cards';
import { Segments } from '../../ui/choice';
import { carte, puce } from '../../ui/classes';
import { EmptyState } from '../../ui/empty-state';
import { EtatListe } from '../../ui/list-state';
import { Suite } from '../../ui/sequence';
import { useDonnees } from '../../ui/use-donnees';
import { ADVANCED_SUBJECTS, advancedSubjectLabel, methodLabel } from '../catalogues/study-catalogues';
import { DocumentRow } from './document-row';
import { buildLevelLibrary, buildSubjectLibrary } from './level-library';
import { frenchOrArabic, LevelSheet } from './level-sheet';
import {
  type Collection,
  COLLECTIONS,
  type LibraryBook,
  libraryLevelLabel,
  PROGRAM_TYPES,
  type ProgramLevel,
  type ProgramType,
} from './library-catalogue';
import { LIBRARY_PROGRAMME_TEXTS } from './library-programme-texts';
import { fetchLevels, fetchLibraryBooks } from './library-service';
import { choose, FIRST_CHOICE, levelsOf } from './programme-choice';
import { LIBRARY_PAGE_TEXTS } from './teacher-library-texts';

/**
 * The order of the keys in PROGRAM_TYPES is the order of the segments on screen. The cast is
 * needed because Object.keys is typed as string[].
 */
const PROGRAMMES = Object.keys(PROGRAM_TYPES) as ProgramType[];
/** The series that a level of the general programme may follow. */
const CURSUS: readonly Collection[] = ['nuvrel', 'medine', 'riyad', 'other'];

/** What there is to teach each level with, and the books of the advanced programme. */
export function LibraryProgrammeTab() {
  // The two results are read back by position, levels first and books second. If either read
  // fails, Promise.all rejects and there is no data for Programme.
  const etat = useDonnees(() => Promise.all([fetchLevels(), fetchLibraryBooks()]), [], ['program_levels', 'books']);
  return (
    <EtatListe etat={etat}>{etat.donnees && <Programme levels={etat.donnees[0]} books={etat.donnees[1]} />}</EtatListe>
  );
}

interface Props {
  levels: ProgramLevel[];
  books: LibraryBook[];
}

/**
 * The advanced programme is tested before the level, since it is arranged by science and needs no
 * level at all. For the others, a programme or series without a matching level ends in the empty
 * state.
 */
function Programme({ levels, books }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(LIBRARY_PROGRAMME_TEXTS, langue);
  const [choisi, setChoisi] = useState(FIRST_CHOICE);
  // Kept apart from the other choices, so the science is still selected after a visit to another
  // programme.
  const [matiere, setMatiere] = useState(ADVANCED_SUBJECTS[0]!.key);
  // Worked out again at each render, so that a reload of the data is taken into account. Read
  // choix below, not choisi, which may name a level that no longer exists.
  const choix = choose(levels, books, choisi); // what was chosen may be gone since
  // The change is applied on top of the checked choice, not the stored one, so that an outdated
  // part isn't carried along.
  const choisir = (tape: Partial<typeof choix>) => setChoisi(choose(levels, books, choix, tape));
  const { programType, cursus, code, module } = choix;

  const offerts = levelsOf(levels, choix);
  // Undefined when the programme and series have no such level. The sheet follows the chosen
  // subject, whereas the count on each level's button is built without one and covers the whole
  // level.
  const niveau = offerts.find((level) => level.code === code);
  // Levels are counted per series within the current programme. The buttons leave out a series
  // with none unless it is the chosen one: a chosen series without levels still appears, marked
  // (0), so the selection stays visible.
  const series = CURSUS.map((cle) => ({ cle, nombre: levelsOf(levels, { programType, cursus: cle }).length }));
  const nomDuProgramme = frenchOrArabic(PROGRAM_TYPES[programType], langue);
  const nomDuCursus = frenchOrArabic(COLLECTIONS[cursus], langue);
  return (
    <>
      <Segments
        libelle={textPicker(LIBRARY_PAGE_TEXTS, langue).program}
        libelleCache
        options={PROGRAMMES.map((valeur) => ({ valeur, texte: frenchOrArabic(PROGRAM_TYPES[valeur], langue) }))}
        valeur={programType}
        changer={(valeur) => choisir({ programType: valeur })}
      />
      {programType === 'general' && (
        <Choix
          libelle={nomDuProgramme}
          entrees={series
            .filter(({ cle, nombre }) => nombre > 0 || cle === cursus)
            .map(({ cle, nombre }) => ({
              cle,
              texte: `${COLLECTIONS[cle].icon} ${frenchOrArabic(COLLECTIONS[cle], langue)} (${nombre})`,
            }))}
          choisie={cursus}
          choisir={(cle) => choisir({ cursus: cle })}
        />
      )}
      {programType === 'avance' ? (
        <ProgrammeAvance books={books} matiere={matiere} choisir={setMatiere} />
      ) : niveau ? (
        <Colonnes
          libelle={nomDuCursus}
          entrees={offerts.map((level) => ({
            cle: level.code,
            texte: libraryLevelLabel(level, langue),
            detail: t.documents(buildLevelLibrary(level, books).total),
          }))}
          choisie={code}
          choisir={(cle) => choisir({ code: cle })}
        >
          <section className={`${carte} flex flex-col gap-3 p-4`}>
            <div>
              <Suite className="text-xs text-muted" parties={[nomDuProgramme, nomDuCursus]} />
              <h2 className="text-lg font-semibold">
                <bdi>{libraryLevelLabel(niveau, langue)}</bdi>
              </h2>
            </div>
            {niveau.modules.length > 0 && (
              <Choix
                libelle={t.allSubjects}
                entrees={['', ...niveau.modules].map((cle) => ({ cle, texte: cle || t.allSubjects }))}
                choisie={module}
                choisir={(cle) => choisir({ module: cle })}
              />
            )}
          </section>
          <LevelSheet sheet={buildLevelLibrary(niveau, books, module)} />
        </Colonnes>
      ) : (
        <EmptyState icon={Library} title={t.noLevel} description={t.noLevelHint} />
      )}
    </>
  );
}

interface AvanceProps {
  books: LibraryBook[];
  matiere: string;
  choisir: (matiere: string) => void;
}

/** The names of the sciences and of the methods are French in every language. */
function ProgrammeAvance({ books, matiere, choisir }: AvanceProps) {
  const langue = useLangueAppli();
  const t = textPicker(LIBRARY_PROGRAMME_TEXTS, langue);
  // The assertion holds because matiere starts as the first subject's key and afterwards changes
  // only to keys from the entries built below out of the same list.
  const ouverte = ADVANCED_SUBJECTS.find(({ key }) => key === matiere)!;
  return (
    <Colonnes
      libelle={frenchOrArabic(PROGRAM_TYPES.avance, langue)}
      entrees={ADVANCED_SUBJECTS.map((subject) => ({ cle: subject.key, texte: advancedSubjectLabel(subject) }))}
      choisie={matiere}
      choisir={choisir}
    >
      {buildSubjectLibrary(ouverte, books).byMethod.map(({ method, books: siens }) => (
        <SectionCard key={method} title={methodLabel(method)} padded={false}>
          <div className="p-2">
            {siens.length === 0 && <p className="p-2 text-muted">{t.noBook}</p>}
            {siens.map(({ id, title, kind, downloadUrl }) => (
              <DocumentRow key={id} url={downloadUrl} title={title} kind={kind} />
            ))}
          </div>
        </SectionCard>
      ))}
    </Colonnes>
  );
}

interface ChoixProps<T> {
  /** What is chosen from; read out, not drawn. */
  libelle: string;
  /**
   * cle is also the React key, so it must be unique within one list. A detail that is missing or
   * empty draws no second line.
   */
  entrees: { cle: T; texte: string; detail?: string }[];
  /**
   * Compared strictly with each cle; a value that isn't among the entries leaves no button
   * pressed.
   */
  choisie: T;
  /**
   * Called at each click, even on the button that is already pressed.
   */
  choisir: (cle: T) => void;
  /**
   * Added to the basic classes of the row, whereas entree replaces the whole style of a button.
   */
  rangee?: string;
  entree?: string;
}

/**
 * Keeps no state: what is pressed comes from choisie alone, so the parent has to store what
 * choisir reports. The type parameter lets a list of series hand back a Collection without a cast.
 */
function Choix<T extends string>(props: ChoixProps<T>) {
  const { libelle, entrees, choisie, choisir, rangee = 'flex-wrap', entree = puce } = props;
  return (
    <div role="group" aria-label={libelle} className={`flex gap-2 ${rangee}`}>
      {entrees.map(({ cle, texte, detail }) => (
        <button key={cle} type="button" aria-pressed={cle === choisie} onClick={() => choisir(cle)} className={entree}>
          <bdi>{texte}</bdi>
          {detail && <span className="block text-xs font-normal text-muted">{detail}</span>}
        </button>
      ))}
    </div>
  );
}

/** A list with what is chosen in it: below on phones, where the list runs sideways, else beside it. */
function Colonnes({ children, ...liste }: ChoixProps<string> & { children: ReactNode }) {
  // rangee and entree stand after the spread, so the layout of the columns wins over whatever the
  // caller passes. min-w-0 lets the content shrink below its natural width instead of pushing the
  // row wider than the screen.
  return (
    <div className="flex flex-col gap-4 lg:flex-row lg:items-start">
      <Choix
        {...liste}
        rangee="-mx-4 overflow-x-auto px-4 lg:mx-0 lg:max-h-[70dvh] lg:w-60 lg:shrink-0 lg:flex-col lg:overflow-y-auto lg:px-0"
        entree={`${carte} shrink-0 max-lg:max-w-52 px-3.5 py-2 text-start text-sm font-semibold -outline-offset-3 aria-pressed:border-blue aria-pressed:bg-blue-soft aria-pressed:text-blue`}
      />
      <div className="flex min-w-0 flex-1 flex-col gap-4">{children}</div>
    </div>
  );
}
