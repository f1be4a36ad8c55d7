import { ChevronDown } from 'lucide-react';
import type { ReactNode } from 'react';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { compteur, tuile } from '../../ui/classes';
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
  pastilles: Pastilles;
  professeur?: boolean;
}

/** The most used pages as tiles; the others folded away below them. */
export function GrilleAccueil({ groupes, pastilles, professeur = false }: Props) {
  const t = useTextesAppli();
  const langue = useLangueAppli();
  const principales = professeur ? TUILES_PRINCIPALES_PROFESSEUR : TUILES_PRINCIPALES_ELEVE;
  const autres = groupes
    .map((groupe) => ({ ...groupe, entrees: groupe.entrees.filter((e) => !principales.has(e.chemin)) }))
    .filter((groupe) => groupe.entrees.length > 0);
  return (
    <>
      <Tuiles nom={t.sections.accueil}>
        {groupes
          .flatMap((groupe) => groupe.entrees)
          .filter((e) => principales.has(e.chemin))
          .map((e, i) => (
            <TuileMenu key={e.chemin} e={e} pastille={pastilles[e.chemin] ?? 0} delai={40 * (i + 1)} />
          ))}
      </Tuiles>
      {autres.length > 0 && (
        <details className="group border-t border-line">
          <summary className="flex min-h-14 list-none items-center justify-between text-md font-semibold text-muted [&::-webkit-details-marker]:hidden">
            {t.autresPages}
            <ChevronDown className="transition-transform group-open:rotate-180" />
          </summary>
          <div className="flex flex-col gap-6 pb-4">
            {autres.map((groupe) => (
              <section key={groupe.entrees[0]!.chemin}>
                <h2 className="mb-3 text-xs font-semibold tracking-wider text-muted uppercase">
                  {groupe.titre[langue]}
                </h2>
                <Tuiles nom={groupe.titre[langue]}>
                  {groupe.entrees.map((e) => (
                    <TuileMenu key={e.chemin} e={e} pastille={pastilles[e.chemin] ?? 0} delai={0} />
                  ))}
                </Tuiles>
              </section>
            ))}
          </div>
        </details>
      )}
    </>
  );
}

function Tuiles({ nom, children }: { nom: string; children: ReactNode }) {
  return (
    <nav
      aria-label={nom}
      className="grid grid-cols-[repeat(auto-fill,minmax(max(4rem,20%),1fr))] gap-x-2 gap-y-4 lg:grid-cols-8"
    >
      {children}
    </nav>
  );
}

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
            {pastille > 99 ? '99+' : pastille}
          </span>
        )}
      </span>
      <span className="w-full hyphens-auto">{e.libelle[langue]}</span>
    </LienAppli>
  );
}
