/*
 * Shows the surahs, juz' and hizb as buttons under three tabs and switches them on and off in the
 * caller's rows. Nothing chosen is kept here: a tap sends up a new list, and the buttons show as
 * pressed by what comes back in the rows. The open tab and the search text are the only local
 * state.
 */
import { Check } from 'lucide-react';
import { useState } from 'react';
import { boutonPrincipal, puce } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { ChampRecherche } from '../../ui/search-field';
import { Onglets } from '../../ui/tabs';
import {
  findPortions,
  PORTION_LABELS,
  type PortionKind,
  quranRowKey,
  togglePortion,
  type VerseRangeRow,
} from './verse-range';
import type { VerseRangeTexts } from './verse-range-texts';

interface Props {
  rows: readonly VerseRangeRow[];
  /** Each tap counts at once: there is nothing to confirm. */
  onChange: (rows: VerseRangeRow[]) => void;
  /**
   * Called by the done button as well as by the dialogue itself; the rows are already up to date
   * by then, so there is nothing to hand over.
   */
  onClose: () => void;
  textes: VerseRangeTexts;
}

/** Chooses surahs, juz' and hizb out of their whole lists. */
export function QuranPortionPicker({ rows, onChange, onClose, textes: t }: Props) {
  const [genre, setGenre] = useState<PortionKind>('sourate');
  // Held here and not in the search field, which exists on the surah tab alone, so the text is
  // still there after a visit to another tab.
  const [recherche, setRecherche] = useState('');
  // Rows and buttons are compared by the same key. A button builds a minimal row from its kind and
  // label to get its own, so a change to quranRowKey has to keep the two equal.
  const choisies = new Set(rows.map(quranRowKey));
  const labels = genre === 'sourate' ? findPortions(PORTION_LABELS.sourate, recherche) : PORTION_LABELS[genre];
  return (
    <Dialogue
      titre={t.selectedCount(rows.length)}
      fermer={onClose}
      pied={
        <button type="button" onClick={onClose} className={boutonPrincipal}>
          <Check />
          {t.done}
        </button>
      }
    >
      <Onglets
        libelle={t.pick}
        ouvert={genre}
        ouvrir={setGenre}
        onglets={[
          { cle: 'sourate', texte: t.tabSourates },
          { cle: 'juz', texte: t.tabJuz },
          { cle: 'hizb', texte: t.tabHizb },
        ]}
      >
        <div className="flex flex-col gap-3 pt-3">
          {genre === 'sourate' && (
            <ChampRecherche
              trouves={labels.length}
              libelle={t.search}
              dir="rtl"
              value={recherche}
              onChange={(e) => setRecherche(e.target.value)}
              onKeyDown={(e) => e.key === 'Enter' && e.currentTarget.blur()}
            />
          )}
          <div className="grid grid-cols-[repeat(auto-fill,minmax(8.5rem,1fr))] gap-2">
            {labels.map((label) => (
              <button
                key={label}
                type="button"
                aria-pressed={choisies.has(quranRowKey({ kind: genre, [genre]: label }))}
                onClick={() => onChange(togglePortion(rows, genre, label))}
                className={puce}
              >
                <bdi>{label}</bdi>
              </button>
            ))}
          </div>
        </div>
      </Onglets>
    </Dialogue>
  );
}
