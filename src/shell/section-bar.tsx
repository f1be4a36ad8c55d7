/*
 * Draws the shell's navigation: a button for each section it is given, a mark on the open one and
 * the unread count on the notifications. It holds no state: a tap only calls `ouvrir`, and the
 * mark moves once the parent passes another `ouverte`. Phones and large screens share the same
 * markup, and style breakpoints alone place it.
 */
import { House, type LucideIcon } from 'lucide-react';
import { useTextesAppli } from '../l10n/shell/langue-appli';
import { compteur } from '../ui/classes';
import {
  GlypheAlerte,
  GlypheCloche,
  GlypheDevoir,
  GlypheMessage,
  GlyphePlanning,
  GlypheSuivi,
  type Glyphe,
} from '../ui/glyphs';
import { SECTIONS_HORS_TELEPHONE, type ShellSection } from './sections';

/**
 * The type asks for an icon for each section, so "page" has one too, although neither role's list
 * contains it.
 */
const ICONES_SECTIONS: Record<ShellSection, Glyphe | LucideIcon> = {
  accueil: House,
  planning: GlyphePlanning,
  devoirs: GlypheDevoir,
  suivi: GlypheSuivi,
  absences: GlypheAlerte,
  notifications: GlypheCloche,
  support: GlypheMessage,
  page: House,
};

interface Props {
  sections: readonly ShellSection[];
  /** The marked one. */
  ouverte: ShellSection;
  /**
   * At zero no count is shown.
   */
  nonLues: number;
  ouvrir: (section: ShellSection) => void;
}

/** Within reach of the thumb on phones, under the header on larger screens. */
export function BarreSections({ sections, ouverte, nonLues, ouvrir }: Props) {
  const t = useTextesAppli();
  return (
    <nav className="fixed inset-x-0 bottom-0 z-10 border-line bg-surface pb-[env(safe-area-inset-bottom)] max-lg:border-t lg:static lg:border-b">
      <div className="mx-auto flex max-w-4xl lg:justify-between lg:px-2">
        {sections.map((section) => {
          const Icone = ICONES_SECTIONS[section];
          // When the open section isn't among `sections`, as with "page" and the lists of the
          // roles, no button is marked.
          const actif = section === ouverte;
          // False except on the notifications with something unread, and false draws nothing
          // below. 7 gives "7", 99 gives "99" and 100 gives "99+", so the badge never holds more
          // than three characters.
          const compte = section === 'notifications' && nonLues > 0 && (nonLues > 99 ? '99+' : String(nonLues));
          // The count is written twice: in the label for screen readers, and in the badge, which
          // is hidden from them so that it isn't read out again. Sections outside the phone's bar
          // are still rendered, and only carry the class `hors-telephone`.
          return (
            <button
              key={section}
              type="button"
              aria-current={actif ? 'page' : undefined}
              onClick={() => ouvrir(section)}
              className={`relative flex min-h-15 min-w-0 flex-auto flex-col max-lg:py-1.5 items-center gap-1 text-2xs font-medium wrap-normal lg:min-h-13 lg:flex-none lg:flex-row lg:gap-1.5 lg:px-2 lg:text-sm ${actif ? 'actif font-semibold text-blue' : 'text-muted'} ${SECTIONS_HORS_TELEPHONE.has(section) ? 'hors-telephone' : ''}`}
            >
              {actif && (
                <span
                  aria-hidden
                  className="absolute inset-x-1/5 top-0 h-0.75 rounded-b-full bg-gold lg:inset-x-2 lg:top-auto lg:bottom-0"
                />
              )}
              <Icone className="size-6 lg:size-5" strokeWidth={1.6} aria-hidden />
              <span className="max-w-full min-w-[44px] overflow-x-clip text-center text-ellipsis max-lg:w-min lg:min-w-0">
                {t.sections[section]}
                {compte && <span className="sr-only"> ({compte})</span>}
              </span>
              {compte && (
                <span
                  aria-hidden
                  className={`${compteur} absolute start-[calc(50%+0.25rem)] top-1.5 min-w-4.5 px-1 text-2xs leading-4.5 ring-2 ring-surface lg:static`}
                >
                  {compte}
                </span>
              )}
            </button>
          );
        })}
      </div>
    </nav>
  );
}
