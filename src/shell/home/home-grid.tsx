/*
 * Splits the menu entries it is given into a grid of large tiles and a folded list of the rest,
 * still under their group titles. The path of an entry ties everything together: it decides on
 * which side the entry falls, finds its picture and colour, its count of news and, after the
 * language, its link. Both forms show the same count in the same way.
 */
import { ChevronRight } from 'lucide-react';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { carte, compteur, tuile } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { LienAppli } from '../../ui/links';
import {
  APPARENCE_TUILES,
  TUILES_PRINCIPALES_ELEVE,
  TUILES_PRINCIPALES_PROFESSEUR,
  type MenuEntry,
  type MenuGroup,
  type Pastilles,
} from './menus';

interface Props {
  groupes: readonly MenuGroup[];
  /**
   * Looked up by path. A path that is missing counts as 0, and 0 shows no badge.
   */
  pastilles: Pastilles;
  professeur?: boolean;
}

/** The most used pages as tiles; the others folded away below them. */
export function GrilleAccueil({ groupes, pastilles, professeur = false }: Props) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const principales = professeur ? TUILES_PRINCIPALES_PROFESSEUR : TUILES_PRINCIPALES_ELEVE;
  // Tiles follow the order of the groups and their entries, not that of the set. A main path that
  // no group contains gives no tile, so the groups decide what a user can see.
  const tuiles = groupes.flatMap((groupe) => groupe.entrees).filter((e) => principales.has(e.chemin));
  // The same test reversed, so no entry is lost or shown twice. Groups left empty are dropped, and
  // the list below relies on it: it takes its key from the first entry of each group.
  const autres = groupes
    .map((groupe) => ({ ...groupe, entrees: groupe.entrees.filter((e) => !principales.has(e.chemin)) }))
    .filter((groupe) => groupe.entrees.length > 0);
  // The minimum width sets the columns: at 30% a fourth would need 120%, so three fit; at 20% a
  // fifth would fill the row without its gaps, so four fit. On very narrow screens the 4rem
  // minimum takes over and fewer fit.
  return (
    <>
      <nav
        aria-label={t.sections.accueil}
        // A parent has nine: three rows of three, with no tile left over.
        className={`my-2 grid gap-x-2 gap-y-4 ${tuiles.length === 9 ? 'grid-cols-[repeat(auto-fill,minmax(max(4rem,30%),1fr))] lg:grid-cols-9' : 'grid-cols-[repeat(auto-fill,minmax(max(4rem,20%),1fr))] lg:grid-cols-8'}`}
      >
        {tuiles.map((e, i) => (
          <TuileMenu key={e.chemin} e={e} pastille={pastilles[e.chemin] ?? 0} delai={40 * (i + 1)} />
        ))}
      </nav>
      {autres.length > 0 && (
        <section className={carte}>
          <Repliable titre={t.autresPages} memoire="autres-pages" padded={false}>
            {autres.map(({ titre, entrees }) => (
              <nav key={entrees[0]!.chemin} aria-label={titre[langue]} className="border-t border-line py-1">
                <h2 className="px-4 pt-2 text-xs font-semibold tracking-wider text-muted uppercase">{titre[langue]}</h2>
                <div className="sm:grid sm:grid-cols-2">
                  {entrees.map((e) => (
                    <LigneMenu key={e.chemin} e={e} pastille={pastilles[e.chemin] ?? 0} />
                  ))}
                </div>
              </nav>
            ))}
          </Repliable>
        </section>
      )}
    </>
  );
}

function LigneMenu({ e, pastille }: { e: MenuEntry; pastille: number }) {
  const langue = useLangueAppli();
  // Each path in the menus needs an entry in this table: without one, taking it apart throws while
  // rendering.
  const { image: Image, ton } = APPARENCE_TUILES[e.chemin];
  return (
    <LienAppli href={`/${langue}${e.chemin}`} className="flex min-h-12 items-center gap-3 px-4 py-1 -outline-offset-3">
      <span className={`grid size-9 shrink-0 place-items-center rounded-control text-white app-tone-${ton}`}>
        <Image className="size-5" strokeWidth={1.6} aria-hidden />
      </span>
      <span className="min-w-0 flex-1 font-semibold">{e.libelle[langue]}</span>
      {pastille > 0 && <span className={`${compteur} min-w-6 px-1.5 text-xs leading-6`}>{nombre(pastille)}</span>}
      <ChevronRight className="text-muted rtl:-scale-x-100" />
    </LienAppli>
  );
}

function nombre(pastille: number): string {
  // 99 is still written out; 100 becomes "99+", which keeps the badge narrow.
  return pastille > 99 ? '99+' : String(pastille);
}

/**
 * The delay makes the tiles start one after another, 40 ms apart, each badge 440 ms after its
 * tile: the third tile starts at 120 ms, its badge at 560 ms.
 */
function TuileMenu({ e, pastille, delai }: { e: MenuEntry; pastille: number; delai: number }) {
  const langue = useLangueAppli();
  const { image: Image, ton } = APPARENCE_TUILES[e.chemin];
  return (
    <LienAppli
      href={`/${langue}${e.chemin}`}
      className="flex min-w-0 flex-col items-center gap-2 rounded-control text-center text-xs font-semibold"
    >
      <span className={`${tuile} app-tone-${ton}`} style={{ animationDelay: `${delai}ms` }}>
        <Image className="size-7.5 lg:size-9" strokeWidth={1.55} aria-hidden />
        {pastille > 0 && (
          <span
            className={`${compteur} absolute -end-2 -top-2 min-w-6 animate-pop px-1.5 leading-6 ring-2 ring-ground`}
            style={{ animationDelay: `${delai + 440}ms` }}
          >
            {nombre(pastille)}
          </span>
        )}
      </span>
      <span className="-mx-1 wrap-normal">{e.libelle[langue]}</span>
    </LienAppli>
  );
}
