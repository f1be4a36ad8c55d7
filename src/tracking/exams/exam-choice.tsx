/*
 * Lets a teacher choose an exam in two steps: a part of the level, then a paper for that part. The
 * caller owns the choice, and both steps report through `choisir`. The papers are derived again
 * from the chosen part at each render. Choosing a part replaces the whole choice, so the paper
 * picked for the former part is not carried over.
 */
import { libelleExamen, type PartieExamen, partiesProposees } from '../../l10n/exams';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import type { LibraryBook } from '../../programme/library/library-catalogue';
import type { TestsDuNiveau } from '../../programme/panel/fiche-preparation';
import { Puces } from '../../ui/choice';
import { sujetPropose, sujetsDeLaPartie } from './exam-papers';
import { NEXT_COURSE_EXAM_TEXTS } from './next-course-exam-texts';

export interface ExamenChoisi {
  partie: PartieExamen;
  /**
   * Null while no paper is picked, as after choosing a part that has no first-attempt paper, or
   * several.
   */
  sujet: LibraryBook | null;
}

interface Props {
  niveau: number;
  tests: TestsDuNiveau;
  /**
   * Null before a part is chosen; only the parts and a hint are shown then.
   */
  choix: ExamenChoisi | null;
  choisir: (choix: ExamenChoisi) => void;
}

/** The part of the level's book, then its paper. */
export function ChoixDeLExamen({ niveau, tests, choix, choisir }: Props) {
  const langue = useLangueAppli();
  const t = textPicker(NEXT_COURSE_EXAM_TEXTS, langue);
  // Resit papers stay in a list of their own because their labels get a suffix.
  const { premiers, rattrapages } = choix ? sujetsDeLaPartie(tests, choix.partie) : { premiers: [], rattrapages: [] };
  // First attempts stand before resits. Only the former count for the proposal: one of them beside
  // two resits is still picked at once.
  const sujets = [...premiers, ...rattrapages];
  return (
    <>
      <div>
        <Puces
          libelle={t.part}
          options={partiesProposees(niveau).map((partie) => ({
            valeur: partie,
            texte: libelleExamen(niveau, partie, langue),
          }))}
          valeur={choix?.partie ?? null}
          changer={(partie) => choisir({ partie, sujet: sujetPropose(tests, partie) })}
        />
        {!choix && <p className="mt-1.5 text-sm text-muted">{t.choosePart}</p>}
      </div>
      {choix && sujets.length === 0 && <p className="text-muted">{t.none}</p>}
      {choix && sujets.length > 0 && (
        <Puces
          libelle={t.sujet}
          options={sujets.map((sujet) => ({
            valeur: sujet.id,
            texte: (
              <span>
                <bdi>{sujet.title}</bdi>
                {rattrapages.includes(sujet) && ` · ${t.rattrapage}`}
              </span>
            ),
          }))}
          valeur={choix.sujet?.id ?? null}
          changer={(id) => choisir({ ...choix, sujet: sujets.find((sujet) => sujet.id === id) ?? null })}
        />
      )}
    </>
  );
}
