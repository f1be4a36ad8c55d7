/*
 * Shows the ratings it is given as a searchable history, with the average of them all on top and
 * one folding section per month below. The search text and the chosen teacher are the only state;
 * each render filters the list anew from both, groups what is left by month and takes the mean of
 * each group. Marks are worked out by `noteAvis` and averaged by `moyenneAvis`, so a mean is one
 * of marks already rounded to a tenth. A rating whose lesson is unknown still has its row, with a
 * dash for the teacher.
 */
import { Star } from 'lucide-react';
import { useState } from 'react';
import { grouper } from '../../core/grouped';
import { matchesSearch } from '../../core/text/search-match';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Champ, ChampListe } from '../../ui/field';
import { Repliable } from '../../ui/folding';
import { Isole } from '../../ui/isolated';
import { EtoilesNote } from '../../ui/stars';
import { useFocusTarget } from '../../ui/use-focus-target';
import { DuCours, RefDeSession } from './lesson-line';
import type { AvisDonne } from './my-ratings-service';
import { MY_RATINGS_TEXTS } from './my-ratings-texts';
import { moyenneAvis, noteAvis } from './rating-marks';

/**
 * Stands in the list where a teacher's id would, so it must not equal one.
 */
const TOUS = 'all';

/** The ratings that a student has given, by month. */
export function RatingHistory({ avis }: { avis: readonly AvisDonne[] }) {
  const t = MY_RATINGS_TEXTS[useLangueAppli()];
  const [recherche, chercher] = useState('');
  const [prof, choisirProf] = useState(TOUS);
  // Has to come after the hooks above: React needs the same hooks in the same order on each
  // render, and the list may be empty in one and filled in the next.
  if (avis.length === 0) {
    return (
      <>
        <MoyenneGenerale moyenne={null} />
        <div className="border-t border-line p-4">
          <p>{t.noneHistory}</p>
          <p className="text-sm text-muted">{t.reviewsAppear}</p>
        </div>
      </>
    );
  }

  // Keyed by teacher, so several lessons with one teacher give one option. A rating without
  // `cours` adds none.
  const profs = new Map(avis.flatMap(({ cours }) => (cours ? [[cours.teacherId, cours.teacherName]] : [])));
  // Both conditions must hold. Once a teacher is chosen, ratings without `cours` drop out, as
  // their teacher is not known here; under `TOUS` the search can still find them by their comment.
  const retenus = avis.filter(
    ({ cours, comment }) =>
      (prof === TOUS || cours?.teacherId === prof) &&
      matchesSearch(recherche, [cours?.teacherName, cours?.subject, comment, cours?.ref]),
  );
  // The average on top is of `avis`, not of `retenus`, so searching leaves it as it is, while the
  // count and mean of each month follow the filter.
  return (
    <div className="divide-y divide-line">
      <MoyenneGenerale moyenne={moyenneAvis(avis.map(noteAvis))} />
      <div className="flex flex-col gap-3 p-4 sm:flex-row sm:*:flex-1">
        <Champ
          type="search"
          libelle={t.searchPlaceholder}
          value={recherche}
          onChange={(e) => chercher(e.target.value)}
        />
        <ChampListe libelle={t.teacher} value={prof} onChange={(e) => choisirProf(e.target.value)}>
          <option value={TOUS}>{t.allTeachers}</option>
          {[...profs]
            .sort(([, a], [, b]) => a!.localeCompare(b!))
            .map(([id, nom]) => (
              <option key={id} value={id}>
                {nom}
              </option>
            ))}
        </ChampListe>
      </div>
      {retenus.length === 0 && <p className="p-4 text-muted">{t.noneHistory}</p>}
      {grouper(retenus, ({ createdAt }) => moisDe(createdAt, t.months)).map(([mois, duMois]) => (
        <Repliable
          key={mois}
          titre={`${mois} (${duMois.length})`}
          detail={
            <span className="flex items-center gap-1.5">
              <span className="sr-only">{t.avg}</span>
              <Star className="size-4 fill-gold text-gold-fill" />
              <SurCinq note={moyenneAvis(duMois.map(noteAvis))!.toFixed(1)} />
            </span>
          }
          ouvert
          padded={false}
        >
          <ul className="divide-y divide-line border-t border-line">
            {duMois.map((un) => (
              <LigneAvis key={un.id} avis={un} />
            ))}
          </ul>
        </Repliable>
      ))}
    </div>
  );
}

/** Of all ratings; a dash while there are none, or none are known. */
export function MoyenneGenerale({ moyenne }: { moyenne: number | null }) {
  const t = MY_RATINGS_TEXTS[useLangueAppli()];
  return (
    <p className="flex flex-wrap items-center gap-x-3 px-4 py-3 font-semibold">
      <span className="flex-1 basis-32">{t.average}</span>
      {moyenne === null ? (
        '—'
      ) : (
        <>
          <EtoilesNote note={moyenne} muettes />
          <SurCinq note={moyenne.toFixed(1)} taille="text-xl" />
        </>
      )}
    </p>
  );
}

/** "Déc. 2025", on the device's calendar. */
function moisDe(instant: string, mois: readonly string[]): string {
  // The local month decides: a rating of 2025-12-31T23:30Z stands under January 2026 on a device
  // one hour ahead of UTC.
  const date = new Date(instant);
  // `getMonth` counts from 0, so `mois` must hold twelve names beginning with January.
  const nom = mois[date.getMonth()]!;
  return `${nom[0]!.toUpperCase()}${nom.slice(1)} ${date.getFullYear()}`;
}

function LigneAvis({ avis }: { avis: AvisDonne }) {
  const { isFocused, rowFocusProps } = useFocusTarget();
  // The row answers to two ids: its own when that is the one in focus, otherwise its lesson's.
  // `className` is taken out because the row sets its own after the spread, which would replace
  // it.
  const { className, ...cible } = rowFocusProps(isFocused(avis.id) ? avis.id : avis.courseId);
  const { cours, comment } = avis;
  return (
    <li {...cible} className={`px-4 py-3 ${className}`}>
      <div className="flex items-baseline gap-3">
        <h3 className="min-w-0 flex-1 font-semibold">
          <bdi>{cours?.teacherName || '—'}</bdi>
        </h3>
        <span className="flex items-center gap-1.5 self-start">
          <Star className="size-4 fill-gold text-gold-fill" />
          <SurCinq note={noteAvis(avis)} />
        </span>
      </div>
      {cours && (
        <div className="text-muted">
          <DuCours cours={cours} />
          <RefDeSession cours={cours} />
        </div>
      )}
      {comment && (
        <p dir="auto" className="mt-1 line-clamp-2 text-sm">
          « {comment} »
        </p>
      )}
    </li>
  );
}

/**
 * Averages come in as text from `toFixed(1)`, so a mean of 5 reads "5.0"; the mark of a single
 * rating comes in as a number and reads "5".
 */
function SurCinq({ note, taille = '' }: { note: number | string; taille?: string }) {
  return (
    <Isole>
      <span className={`font-semibold ${taille}`}>{note}</span>
      <span className="text-sm font-normal text-muted">/5</span>
    </Isole>
  );
}
