/*
 * Shows the library's folders as a tree that can be searched, opened and closed, but not edited.
 * LibraryFolderTree loads the tree and hands it to Dossiers, which keeps the search text and the
 * set of open folders for the whole tree. From there each Dossier draws itself and, when open, its
 * subfolders by recursion and its books through Livres. Clicks travel back up through the Arbre
 * object, so no folder keeps a state of its own.
 */
import { ChevronDown, ChevronRight, ChevronsDownUp, ChevronsUpDown, Folder, FolderOpen } from 'lucide-react';
import { useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { SectionCard } from '../../ui/cards';
import { boutonTexte } from '../../ui/classes';
import { EtatListe } from '../../ui/list-state';
import { ChampRecherche } from '../../ui/search-field';
import { useDonnees } from '../../ui/use-donnees';
import { DocumentRow, rangee } from './document-row';
import {
  countFound,
  type FolderBook,
  folderIds,
  type FolderTree,
  type FolderTreeNode,
  searchFolderTree,
} from './folder-tree';
import { FOLDER_TREE_TEXTS } from './library-folders-texts';
import { loadFolderTree } from './library-service';

/** The office's folders of books and test papers: a teacher looks things up there, and changes nothing. */
export function LibraryFolderTree() {
  // The last argument names the same two tables that loadFolderTree reads; a table added there
  // belongs here too.
  const etat = useDonnees(loadFolderTree, [], ['library_folders', 'books']);
  return <EtatListe etat={etat}>{etat.donnees && <Dossiers tree={etat.donnees} />}</EtatListe>;
}

/**
 * Passed down unchanged through each level of the recursion. With the open folders held above the
 * rows, "expand all" also reaches folders that aren't drawn yet.
 */
interface Arbre {
  estOuvert: (id: string) => boolean;
  basculer: (id: string) => void;
}

/**
 * The full tree stays the source for the default openings and for "expand all"; the list, its
 * count and the unfiled books come from the search result.
 */
function Dossiers({ tree }: { tree: FolderTree }) {
  const t = textPicker(FOLDER_TREE_TEXTS, useLangueAppli());
  const [recherche, setRecherche] = useState('');
  /** Until the user opens or closes one, the outermost are open. */
  const [choisis, setChoisis] = useState<ReadonlySet<string> | null>(null);
  // Null means that nothing was chosen yet, and the default then follows the tree, new outermost
  // folders included. The empty set left by "collapse all" is a choice and is kept, so everything
  // stays closed.
  const ouverts = choisis ?? new Set(tree.roots.map(({ folder }) => folder.id));
  const trouve = searchFolderTree(tree, recherche);
  // Compared by identity: this relies on searchFolderTree returning the very same tree when there
  // is nothing to search for. A copy would count as a search and hold all folders open.
  const cherche = trouve !== tree;

  const arbre: Arbre = {
    // Search results are shown unfolded, or a match inside a closed folder would stay hidden. The
    // set itself isn't touched, so the earlier openings come back when the search is cleared.
    estOuvert: (id) => cherche || ouverts.has(id),
    basculer: (id) => {
      // Starts from ouverts rather than choisis, so the first click keeps the default: with A and
      // B open at the outset, a click on A stores only B. The copy is needed because React skips
      // an update that brings the same object.
      const suivants = new Set(ouverts);
      // delete answers false when the id wasn't in the set, which means the folder was closed and
      // now has to open.
      if (!suivants.delete(id)) suivants.add(id);
      setChoisis(suivants);
    },
  };
  const rien = ({ roots, unfiled }: FolderTree) => roots.length + unfiled.length === 0;
  // An empty library is tested first, so a search in it still says that there is no folder rather
  // than no match. When there is something to list, the value is false.
  const vide = rien(tree) ? t.empty : rien(trouve) && t.noMatch;
  return (
    <>
      <div className="flex flex-col gap-2">
        <ChampRecherche
          trouves={countFound(trouve)}
          libelle={t.search}
          value={recherche}
          onChange={(e) => setRecherche(e.target.value)}
        />
        <p className="text-sm text-muted">{t.readOnlyHint}</p>
      </div>
      <SectionCard
        title={t.root}
        icon={FolderOpen}
        padded={false}
        action={
          <span className="-mx-2 flex flex-wrap">
            <button type="button" onClick={() => setChoisis(new Set(folderIds(tree.roots)))} className={boutonTexte}>
              <ChevronsUpDown className="size-4" />
              {t.expandAll}
            </button>
            <button type="button" onClick={() => setChoisis(new Set())} className={boutonTexte}>
              <ChevronsDownUp className="size-4" />
              {t.collapseAll}
            </button>
          </span>
        }
      >
        {vide ? (
          <p className="p-4 text-muted">{vide}</p>
        ) : (
          <div className="p-2">
            <ul>
              {trouve.roots.map((node) => (
                <Dossier key={node.folder.id} node={node} arbre={arbre} />
              ))}
            </ul>
            {trouve.unfiled.length > 0 && (
              <section className="border-dashed border-edge not-first:mt-2 not-first:border-t not-first:pt-2">
                <h3 className="flex min-h-12 items-center gap-2 ps-8 pe-2 font-semibold">
                  <Folder className="text-muted" />
                  <span className="flex-1">
                    {t.unfiled}
                    <span className="text-sm font-normal text-muted max-sm:hidden"> · {t.unfiledHint}</span>
                  </span>
                  <Badge>{trouve.unfiled.length}</Badge>
                </h3>
                <Livres books={trouve.unfiled} />
              </section>
            )}
          </div>
        )}
      </SectionCard>
    </>
  );
}

function Dossier({ node, arbre }: { node: FolderTreeNode; arbre: Arbre }) {
  const t = textPicker(FOLDER_TREE_TEXTS, useLangueAppli());
  const { estOuvert, basculer } = arbre;
  // The badge shows totalBooks as the node brings it, while the note for an empty folder looks at
  // direct content only: a folder holding one empty subfolder doesn't get the note.
  const { folder, children, books, totalBooks } = node;
  const ouvert = estOuvert(folder.id);
  const Signe = ouvert ? FolderOpen : Folder;
  return (
    <li>
      <button
        type="button"
        aria-expanded={ouvert}
        onClick={() => basculer(folder.id)}
        className={`${rangee} ${ouvert ? 'font-semibold' : ''}`}
      >
        {ouvert ? <ChevronDown className="size-4" /> : <ChevronRight className="size-4 rtl:-scale-x-100" />}
        <Signe className="text-muted @max-[16rem]:hidden" />
        <span className="min-w-0 flex-1">
          <bdi>{folder.name}</bdi>
        </span>
        <Badge>{totalBooks}</Badge>
      </button>
      {ouvert && (
        <div className="ms-4 border-s border-line ps-1">
          <ul>
            {children.map((enfant) => (
              <Dossier key={enfant.folder.id} node={enfant} arbre={arbre} />
            ))}
          </ul>
          <Livres books={books} />
          {children.length + books.length === 0 && <p className="py-3 ps-8 text-muted">{t.emptyFolder}</p>}
        </div>
      )}
    </li>
  );
}

/** On phones only test papers say what they are. */
function Livres({ books }: { books: FolderBook[] }) {
  // A book without an instituteId gets the badge of a shared resource. The kind serves both as the
  // key of its label and to choose the colour.
  const t = textPicker(FOLDER_TREE_TEXTS, useLangueAppli());
  return (
    <ul className="ps-6">
      {books.map(({ id, title, kind, instituteId, downloadUrl }) => (
        <li key={id}>
          <DocumentRow
            url={downloadUrl}
            title={title}
            kind={kind}
            fin={
              <>
                {!instituteId && (
                  <span title={t.commonHint} className="max-sm:hidden">
                    <Badge color="blue">{t.common}</Badge>
                  </span>
                )}
                <span className={kind === 'manual' ? 'max-sm:hidden' : ''}>
                  <Badge color={kind === 'test' ? 'purple' : 'neutral'}>{t[kind]}</Badge>
                </span>
                <span className="text-sm font-semibold text-blue max-lg:hidden">{t.open}</span>
              </>
            }
          />
        </li>
      ))}
    </ul>
  );
}
