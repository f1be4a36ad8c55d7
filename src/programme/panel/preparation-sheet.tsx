/*
 * Shows a level's lessons with the student's progress and lets a teacher tick them. There are two
 * ways in: `FichePreparation` takes a known level, while `FichePreparationDuSuivi` reads a scale
 * value from a tracking, and `FicheDuNiveau` turns that into a level before rendering the same
 * sheet. A tick changes the displayed list at once, is then sent, and is taken back if the write
 * fails. The counter, the bar and the next lesson are worked out from that list, so they follow
 * without state of their own.
 */
import { Circle, CircleCheck, LoaderCircle } from 'lucide-react';
import type { ReactNode } from 'react';
import { trueNow } from '../../core/time/true-time';
import { dateFormat } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { TexteChiffre, TexteLibre } from '../../ui/isolated';
import { Chargement, LigneErreur } from '../../ui/list-state';
import { Progression } from '../../ui/progress-bar';
import { useDonnees } from '../../ui/use-donnees';
import { useEnvoi } from '../../ui/use-envoi';
import { findLevelByScale } from '../library/level-library';
import { libraryLevelLabel, type ProgramType } from '../library/library-catalogue';
import { fetchLevels } from '../library/library-service';
import {
  chargerFiche,
  type LessonProgress,
  type LevelLesson,
  lireSuivi,
  marquerLecon,
  resumerAvancement,
  titreLecon,
} from './fiche-preparation';
import { TEXTES_FICHE } from './preparation-sheet-texts';

const LOCALES = { fr: 'fr-FR', en: 'en-GB', ar: 'ar-EG', ru: 'ru-RU' };
const formatJour = dateFormat({ day: '2-digit', month: 'short' }, (lang) => textPicker(LOCALES, lang));

interface Props {
  studentId: string;
  programType: ProgramType;
  levelCode: string;
  levelLabel: string;
  /** For teachers: each lesson can be ticked and unticked. */
  editable?: boolean;
  /** Who ticks, and during which lesson. */
  actorId?: string;
  courseId?: string;
  /** Shows nothing for a level whose lessons aren't planned. */
  compact?: boolean;
}

/** A level's lessons, and how far the student is: a folding row, for a `carte`. */
export function FichePreparation(props: Props) {
  const { studentId, programType, levelCode, levelLabel, editable = false, compact = false } = props;
  const langue = useLangueAppli();
  const t = textPicker(TEXTES_FICHE, langue);
  // The first list holds the values that the loader uses; a new one used there belongs in it too.
  // The second names the two tables that `chargerFiche` reads.
  const etat = useDonnees(
    () => chargerFiche(studentId, programType, levelCode),
    [studentId, programType, levelCode],
    ['lesson_progress', 'level_lessons'],
  );
  // One sender serves the whole sheet. `pour` tells which lesson the write concerns, so the
  // spinner and the message appear on that row alone, while `occupe` disables the ticking of the
  // others too.
  const { occupe, pour, message, envoyer } = useEnvoi();

  const fiche = etat.donnees;
  // The error replaces the sheet only while there is nothing to show. If a later load fails, the
  // lessons stay and the error line appears above them.
  if (!fiche) {
    return (
      <div className="min-h-21.5 px-4 py-1">
        {etat.erreur ? (
          <>
            <p className="pt-2 font-semibold">{t.titre}</p>
            <LigneErreur recharger={etat.recharger} />
          </>
        ) : (
          <Chargement texte={t.titre} />
        )}
      </div>
    );
  }
  const { lecons, avancement } = fiche;
  // Must come before the summary: with no lessons there is no next one either, and the text below
  // would say that they are all done.
  if (lecons.length === 0) return compact ? null : <Repliable titre={t.titre}>{t.aucune}</Repliable>;

  async function cocher(lessonId: string) {
    const autres = avancement.filter((fait) => fait.lessonId !== lessonId);
    // Nothing was removed, so the lesson wasn't done and this click ticks it. With lessons 1 and 2
    // done, clicking 3 leaves both entries and gives true; clicking 2 leaves one and gives false.
    const done = autres.length === avancement.length;
    const doneBy = props.actorId ?? null;
    const fait = { lessonId, doneAt: new Date(trueNow()).toISOString(), doneBy };
    // Shown before the answer arrives. The time in `fait` is for display until the next load:
    // `marquerLecon` takes its own when it writes.
    etat.anticiper({ lecons, avancement: done ? [...autres, fait] : autres });
    const { success } = await envoyer(
      () => marquerLecon({ studentId, lessonId, done, doneBy, courseId: props.courseId }),
      { pour: lessonId, echec: () => t.erreur },
    );
    if (success) return;
    // Puts back the list as it was at the click, then loads again, since the stored progress may
    // have changed in the meantime.
    etat.anticiper({ lecons, avancement });
    void etat.recharger();
  }

  // `prochaine` is an element of `lecons` itself, not a copy, so the rows below can compare by
  // identity to find it.
  const { faites, total, pourcentage, prochaine } = resumerAvancement(lecons, avancement);
  return (
    <Repliable
      titre={
        <span className="flex flex-wrap items-baseline justify-between gap-x-3">
          {t.titre}
          <span className="text-sm font-normal text-muted">
            <TexteChiffre>{t.faites(faites, total)}</TexteChiffre>
          </span>
        </span>
      }
      sousTitre={
        <span className="mt-2 flex flex-col gap-2">
          <Progression pourCent={pourcentage} />
          {prochaine ? (
            <span>
              {t.prochaine} :{' '}
              <TexteLibre className="text-ink">{`${prochaine.position}. ${titreLecon(prochaine, langue)}`}</TexteLibre>
            </span>
          ) : (
            t.termine
          )}
        </span>
      }
    >
      {etat.erreur && <LigneErreur recharger={etat.recharger} />}
      <p className="text-sm text-muted">{editable ? t.sousTitre(levelLabel) : t.lecture(levelLabel)}</p>
      <ol className={`mt-2 ${compact ? 'grid gap-x-6 sm:grid-cols-2' : ''}`}>
        {lecons.map((lecon) => (
          <Lecon
            key={lecon.id}
            lecon={lecon}
            fait={avancement.find(({ lessonId }) => lessonId === lecon.id)}
            prochaine={lecon === prochaine}
            enregistre={occupe && pour === lecon.id}
            ferme={occupe}
            message={pour === lecon.id && message}
            cocher={editable ? () => void cocher(lecon.id) : undefined}
          />
        ))}
      </ol>
    </Repliable>
  );
}

interface LeconProps {
  lecon: LevelLesson;
  fait?: LessonProgress;
  prochaine: boolean;
  enregistre: boolean;
  ferme: boolean;
  message: ReactNode;
  /** Only where it may be ticked. */
  cocher?: () => void;
}

/**
 * Draws one row and holds no state. With `cocher` it is a button that acts as a checkbox; without
 * it, the same content in a plain span.
 */
function Lecon({ lecon, fait, prochaine, enregistre, ferme, message, cocher }: LeconProps) {
  const langue = useLangueAppli();
  const t = textPicker(TEXTES_FICHE, langue);
  // Saving comes first: the list already shows the new state while the write runs, so the spinner
  // is what tells that it isn't stored yet.
  const Signe = enregistre ? LoaderCircle : fait ? CircleCheck : Circle;
  const contenu = (
    <>
      <Signe className={enregistre ? 'animate-spin text-blue' : fait ? 'text-turquoise-fill' : 'text-edge'} />
      <span className={`min-w-0 flex-1 ${fait ? 'text-muted' : prochaine ? 'font-semibold' : ''}`}>
        {lecon.position}. <TexteLibre className={fait ? 'line-through' : ''}>{titreLecon(lecon, langue)}</TexteLibre>
      </span>
      {fait && (
        <span className="text-xs whitespace-nowrap text-muted">
          {t.le} {formatJour(fait.doneAt, langue)}
        </span>
      )}
    </>
  );
  const rangee = 'flex min-h-11 w-full items-center gap-3 py-1.5 text-start';
  return (
    <li>
      {cocher ? (
        <button
          type="button"
          role="checkbox"
          aria-checked={!!fait}
          disabled={ferme}
          onClick={cocher}
          className={rangee}
        >
          {contenu}
        </button>
      ) : (
        <span className={rangee}>{contenu}</span>
      )}
      {message}
    </li>
  );
}

interface DuSuiviProps {
  /** What the teacher is writing of the lesson: it names the programme and the level. */
  suivi: unknown;
  studentId: string;
  actorId: string;
  courseId: string;
}

/** The sheet of the level that a tracking names, to be ticked; nothing for one without a level. */
export function FichePreparationDuSuivi({ suivi, ...reste }: DuSuiviProps) {
  const { niveau, programType } = lireSuivi(suivi);
  // Compared with null because 0 is a valid level, which a plain truth test would drop.
  if (niveau === null) return null;
  // The component inside may render nothing, for an unknown level or one without planned lessons.
  // The card would then remain as an empty frame, so the style hides it when it has no content.
  return (
    <div className={`${carte} empty:hidden`}>
      <FicheDuNiveau {...reste} niveau={niveau} programType={programType} />
    </div>
  );
}

/**
 * A component of its own because its hook can't follow the early return above. It is mounted only
 * once the level is a number.
 */
function FicheDuNiveau(props: Omit<DuSuiviProps, 'suivi'> & { niveau: number; programType: ProgramType }) {
  const { niveau, programType, ...reste } = props;
  const langue = useLangueAppli();
  const niveaux = useDonnees(() => fetchLevels(programType), [programType], ['program_levels']);
  if (niveaux.donnees === null && niveaux.erreur) {
    return (
      <div className="px-4 py-1">
        <LigneErreur recharger={niveaux.recharger} />
      </div>
    );
  }
  // While the levels load, the empty list finds nothing and the card stays hidden, with no loading
  // sign. A scale value that no level has ends the same way.
  const level = findLevelByScale(niveaux.donnees ?? [], niveau);
  if (!level) return null;
  // Programme and code are both taken from the level found, since lessons are looked up by that
  // pair and it must belong together.
  const { programType: type, code } = level;
  const label = libraryLevelLabel(level, langue);
  return <FichePreparation {...reste} programType={type} levelCode={code} levelLabel={label} editable compact />;
}
