/*
 * Shows one level's library as two cards, its documents by role and its test papers by type. Both
 * take the same path: each group of the sheet becomes a `Rubrique`, and each of its books a
 * `LevelDocumentLink` inside a `DocumentRow`. The sheet comes already filtered and sorted, and is
 * drawn in the order it has. The components hold no state of their own and read the language from
 * a hook.
 */
import type { ReactNode } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { SectionCard } from '../../ui/cards';
import { DocumentRow } from './document-row';
import type { LevelLibrary } from './level-library';
import {
  bookLessonPageLabels,
  catalogueLabel,
  DOC_ROLES,
  docRoleLabel,
  type LibraryBook,
  localizedBookText,
  TEST_TYPES,
} from './library-catalogue';
import { LIBRARY_PROGRAMME_TEXTS } from './library-programme-texts';

/** The documents and test papers of a level. Opening one sends nothing to anybody. */
export function LevelSheet({ sheet }: { sheet: LevelLibrary }) {
  const langue = useLangueAppli();
  const t = textPicker(LIBRARY_PROGRAMME_TEXTS, langue);
  return (
    <>
      <SectionCard title={t.levelDocuments} headerAccent="blue" padded={false}>
        <div className="divide-y divide-line">
          {sheet.docs.map(({ role, books }) => (
            <Rubrique key={role} titre={`${DOC_ROLES[role].icon} ${docRoleLabel(role, langue)}`} vide={t.noDocument}>
              {books.map((book) => (
                <LevelDocumentLink key={book.id} book={book} wordTable={role === 'word_table'} />
              ))}
            </Rubrique>
          ))}
        </div>
      </SectionCard>
      <SectionCard title={t.levelTests} headerAccent="purple" padded={false}>
        <p className="px-4 pt-3 text-sm text-muted">{t.testsNote}</p>
        <div className="divide-y divide-line">
          {sheet.tests.map(({ type, books }) => (
            <Rubrique
              key={type}
              titre={`${TEST_TYPES[type].icon} ${frenchOrArabic(TEST_TYPES[type], langue)}`}
              detail={(type === 'mid_level' || type === 'final_level') && t.attempts}
              vide={t.noPaper}
            >
              {books.map((book) => (
                <LevelDocumentLink key={book.id} book={book} />
              ))}
            </Rubrique>
          ))}
        </div>
      </SectionCard>
    </>
  );
}

/** The programme's own names are Arabic for those who read Arabic, French for everybody else. */
export function frenchOrArabic(labels: Parameters<typeof catalogueLabel>[0], lang: string): string {
  // An English reader gets "Examen de fin de niveau" although the catalogue has "End-of-level
  // exam". The roles of documents go through `docRoleLabel` instead, and follow the reader's
  // language.
  return catalogueLabel(labels, lang === 'ar' ? 'ar' : 'fr');
}

interface RubriqueProps {
  titre: string;
  /**
   * May be `false`, which the sheet passes for tests other than the middle and final ones; nothing
   * is drawn then.
   */
  detail?: ReactNode;
  /** In place of the documents, when there are none. */
  vide: string;
  /**
   * Must be the mapped array itself, as its length decides between the rows and `vide`. A second
   * child beside the map would make the length 2 even without books.
   */
  children: ReactNode[];
}

/**
 * The heading stays when there are no books, so a reader sees that the role or type exists and is
 * empty.
 */
function Rubrique({ titre, detail, vide, children }: RubriqueProps) {
  return (
    <section className="px-4 py-3">
      <h3 className="flex flex-wrap items-baseline gap-x-3 text-sm">
        <span className="font-semibold">{titre}</span>
        {detail && <span className="text-muted">{detail}</span>}
      </h3>
      {children.length > 0 ? (
        <div className="-mx-2 -mb-1.5">{children}</div>
      ) : (
        <p className="mt-1 text-muted">{vide}</p>
      )}
    </section>
  );
}

interface LienProps {
  book: LibraryBook;
  /** With the lesson and the page that it belongs to. */
  wordTable?: boolean;
}

function LevelDocumentLink({ book, wordTable = false }: LienProps) {
  const langue = useLangueAppli();
  // The description may fall back to the language it was written in, so its direction is taken
  // from the text (`dir="auto"`) and not from the reader's language.
  const { title, description } = localizedBookText(book, langue);
  // For anything but a word table both labels are undefined and no badge is drawn. An unknown
  // lesson or page is "", which hides its badge as well.
  const { lesson, page } = wordTable ? bookLessonPageLabels(book, langue) : {};
  return (
    <DocumentRow url={book.downloadUrl} title={title} kind={book.kind}>
      {(lesson || page) && (
        <span className="flex flex-wrap gap-1.5 py-1">
          {lesson && <Badge>{lesson}</Badge>}
          {page && <Badge>{page}</Badge>}
        </span>
      )}
      {description && (
        <span dir="auto" className="block text-sm text-muted">
          {description}
        </span>
      )}
    </DocumentRow>
  );
}
