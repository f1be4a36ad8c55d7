/*
 * Shows a teacher's mean mark and monthly place in a card that folds, with a button for the single
 * reviews and a link to how the place is reckoned. One read brings mark and place together, and
 * without its answer nothing is rendered. `detail` alone decides whether the dialog with the
 * reviews is there.
 */
import { Medal } from 'lucide-react';
import { Suspense, useState } from 'react';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { MAIN_SITE_URL } from '../../settings';
import { boutonSecondPetit, boutonTexte, carreIcone, carte } from '../../ui/classes';
import { Dialogue } from '../../ui/dialog';
import { Repliable } from '../../ui/folding';
import { TexteChiffre } from '../../ui/isolated';
import { PartieAttendue } from '../../ui/list-state';
import { surDemande } from '../../ui/on-demand';
import { EtoilesNote } from '../../ui/stars';
import { FOND } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { TEXTES_DETAIL_NOTES, TEXTES_RANG_PROFESSEUR } from './rating-texts';
import { ASSIDUITE_MAX } from './teacher-rank';
import { fetchRank } from './teacher-rating-service';

/**
 * The dynamic import keeps the dialog's code out of the card's own; the `Suspense` below shows an
 * empty dialog, which can already be closed, while it loads.
 */
const DetailNotesProfesseur = surDemande(() => import('./rating-detail-dialog'));

/**
 * In the order of the places. `rang` counts from 1, so second place looks up index 1; from the
 * fourth on the lookup finds nothing and the plain background applies.
 */
const MEDAILLES = [FOND.gold, FOND.neutral, FOND.amber];

/** What the students think of a teacher, and the place among the others; nothing while the site doesn't say. */
export function MaNoteEtPlace({ teacherId }: { teacherId: string }) {
  const langue = useLangueAppli();
  const t = textPicker(TEXTES_RANG_PROFESSEUR, langue);
  const textesDetail = textPicker(TEXTES_DETAIL_NOTES, langue);
  const { donnees: rank } = useDonnees(() => fetchRank(teacherId), [teacherId]);
  const [detail, setDetail] = useState(false);
  // Only the data are taken from the read, so a failure looks the same as waiting: no card and no
  // message.
  if (!rank) return null;
  // `note` and `rang` can be null independently: there may be reviews without a place, or a place
  // without reviews. Each therefore has its own fallback text.
  const { note, avis, rang, total, femme, score, heures, assiduite } = rank;
  // Rounds to one decimal and leaves out a trailing zero: 27.46 becomes "27.5/30", while 27 stays
  // "27/30".
  const attendance = `${Math.round(assiduite * 10) / 10}/${ASSIDUITE_MAX}`;
  return (
    <section className={`${carte} @container`}>
      <Repliable
        signe={
          <span className={`${carreIcone} ${(rang && MEDAILLES[rang - 1]) || 'bg-neutral-soft text-muted'}`}>
            <Medal />
          </span>
        }
        titre={t.titre}
        sousTitre={
          <>
            <span className="flex flex-wrap items-center gap-x-2">
              <EtoilesNote note={note ?? 0} taille="size-4" muettes />
              <span>
                <TexteChiffre>{note === null ? t.aucunAvis : t.etoiles(note.toFixed(2), avis)}</TexteChiffre>
              </span>
            </span>
            <span className="block">
              {rang ? `${t.place(rang, total)} ${femme ? t.femmes : t.hommes}` : t.nonClasse}
            </span>
          </>
        }
      >
        {rang && (
          <p className="mb-3 text-sm">
            <TexteChiffre>
              {[score !== null && `${t.score} ${score}/100`, t.detail(heures, attendance)].filter(Boolean).join(' · ')}
            </TexteChiffre>
          </p>
        )}
        <div className="flex flex-wrap items-center gap-2">
          {avis > 0 && (
            <button type="button" onClick={() => setDetail(true)} className={boutonSecondPetit}>
              {textesDetail.voir}
            </button>
          )}
          <a
            href={`${MAIN_SITE_URL}/${langue}/note-professeurs`}
            target="_blank"
            rel="noreferrer"
            className={boutonTexte}
          >
            {t.comment}
          </a>
        </div>
      </Repliable>
      <Suspense
        fallback={
          <Dialogue titre={textesDetail.titre} fermer={() => setDetail(false)}>
            <PartieAttendue />
          </Dialogue>
        }
      >
        {detail && <DetailNotesProfesseur teacherId={teacherId} onClose={() => setDetail(false)} />}
      </Suspense>
    </section>
  );
}
