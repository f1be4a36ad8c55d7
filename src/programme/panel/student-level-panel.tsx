/*
 * Shows where one student stands: a header with the level and its steps, the books given, the
 * tests with their attempts, and the preparation sheet. StudentLevelPanel loads a single
 * NiveauEleve through useDonnees and gives it to Niveau, which deals it out to the parts below.
 * EnTete, Manuels, Examen and Tentative keep no state of their own. Niveau remembers the test
 * picked for marking; the dialog it opens gets recharger as onSaved, so a new attempt reaches the
 * list through a fresh load, not through a local change.
 */
import { Check, CircleCheck, CircleX, Clock, GraduationCap, TriangleAlert } from 'lucide-react';
import { Fragment, useState } from 'react';
import { formatShortDate } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { traduireLibelle } from '../../l10n/notices/phrases';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { Badge } from '../../ui/badge';
import { renderBoldMarkup } from '../../ui/bold-markup';
import { boutonIcone, boutonSecondPetit, carreIcone, carte } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Isole, TexteLibre } from '../../ui/isolated';
import { EtatListe } from '../../ui/list-state';
import { Suite } from '../../ui/sequence';
import { FOND } from '../../ui/tones';
import { useDonnees } from '../../ui/use-donnees';
import { trackingLevelLabel } from '../levels/program-levels';
import { PROGRAMME_COMPLETE } from '../levels/study-programs';
import { type AttemptStatus, attemptStatus, type LevelTestAttempt } from '../library/level-library';
import {
  ASSIGNMENT_ROLES,
  type AssignmentRole,
  catalogueLabel,
  COLLECTIONS,
  libraryLevelLabel,
  MAX_TENTATIVES,
  PROGRAM_TYPES,
  TEST_TYPES,
} from '../library/library-catalogue';
import type { BookAssignment } from '../library/library-service';
import { ReadButton } from '../reader/read-button';
import { FichePreparation } from './preparation-sheet';
import { chargerNiveauEleve, niveauDuTest, type NiveauEleve } from './student-level';
import { LEVEL_PANEL_TEXTS } from './student-level-texts';
import { TestAttemptModal } from './test-attempt-dialog';

interface Props {
  studentId: string;
  /** Who marks and ticks. */
  actorId?: string;
  /** For teachers: attempts can be marked, lessons ticked. */
  canGrade?: boolean;
}

/** Where a student stands in the centre's programme: level and steps, books, tests, preparation sheet. */
export function StudentLevelPanel(props: Props) {
  const { studentId } = props;
  // The loader closes over studentId, which is why the id also stands in the second argument.
  // chargerNiveauEleve rejects as soon as one of its reads fails, so a failed read of the
  // attempts, for example, cannot pass for a student without attempts.
  const etat = useDonnees(
    () => chargerNiveauEleve(studentId),
    [studentId],
    ['book_assignments', 'level_test_attempts'],
  );
  // aJour is false when an error stands beside data that is already there. No test can then be
  // picked for marking, because the number of the next attempt is counted from what was loaded.
  return (
    // What stands below keeps its place when the level arrives.
    <div className={etat.donnees || etat.erreur ? '' : 'min-h-80.25'}>
      <EtatListe etat={etat}>
        {etat.donnees && <Niveau {...props} eleve={etat.donnees} aJour={!etat.erreur} recharger={etat.recharger} />}
      </EtatListe>
    </div>
  );
}

function Niveau(props: Props & { eleve: NiveauEleve; aJour: boolean; recharger: () => Promise<void> }) {
  const { studentId, actorId, canGrade = false, eleve, aJour, recharger } = props;
  const langue = useLangueAppli();
  const t = textPicker(LEVEL_PANEL_TEXTS, langue);
  // programType is set for every student, since parcoursDe falls back to 'general', but niveau may
  // be null. The preparation sheet then stays away, and a test that names no level cannot be
  // marked.
  const { programType, niveau } = eleve;
  // parcoursDe sets no level for the advanced programme, so the headings speak of books and exams
  // in general there.
  const avance = programType === 'avance';
  // Holds the status as it was when the button was pressed, not just an id. A reload while the
  // dialog is open therefore leaves its attemptNo alone: with used at 1 it stays 2 until the
  // dialog is closed.
  const [aNoter, setANoter] = useState<AttemptStatus | null>(null);
  // The level under which the attempt is saved can differ from the student's. For a student at n2,
  // a test with levelCodes ['t1'] and no programType gives general and t1. Null, with nothing
  // picked or no level found, keeps the dialog closed.
  const niveauNote = aNoter && niveauDuTest(aNoter.book, niveau);
  return (
    <section className={`${carte} divide-y divide-line`}>
      <EnTete eleve={eleve} />
      <Repliable titre={avance ? t.booksStudied : t.levelBook}>
        <Manuels manuels={eleve.manuels} />
      </Repliable>
      <Repliable titre={avance ? t.exams : t.endOfLevelExam}>
        <p className="text-sm text-muted">{renderBoldMarkup(t.examIndependentHtml(avance))}</p>
        {eleve.examens.length === 0 && <p className="mt-3">{t.noExam}</p>}
        <ul className="divide-y divide-line">
          {eleve.examens.map((test) => {
            const etat = attemptStatus(test, eleve.attempts);
            // A pass closes the test even when attempts are left, so no further mark can be added
            // after it.
            const ouvert = !etat.passed && !etat.exhausted;
            return (
              <Examen
                key={test.id}
                etat={etat}
                envoye={eleve.envoyes.has(test.id)}
                // An attempt belongs to a level.
                noter={canGrade && aJour && ouvert && niveauDuTest(test, niveau) ? () => setANoter(etat) : undefined}
              />
            );
          })}
        </ul>
      </Repliable>
      {niveau && (
        <FichePreparation
          studentId={studentId}
          programType={niveau.programType}
          levelCode={niveau.code}
          levelLabel={libraryLevelLabel(niveau, langue)}
          editable={canGrade}
          actorId={actorId}
          compact
        />
      )}
      {niveauNote && (
        <TestAttemptModal
          book={aNoter.book}
          studentId={studentId}
          programType={niveauNote.programType}
          levelCode={niveauNote.code}
          actorId={actorId}
          attemptNo={aNoter.used + 1}
          onClose={() => setANoter(null)}
          onSaved={recharger}
        />
      )}
    </section>
  );
}

function EnTete({ eleve }: { eleve: NiveauEleve }) {
  const langue = useLangueAppli();
  const t = textPicker(LEVEL_PANEL_TEXTS, langue);
  const { programType, cursus, programme, niveau, complet, etapes } = eleve;
  const avance = programType === 'avance';
  // Text or a falsy value, which draws no paragraph. Outside the advanced programme a hint appears
  // only without a level. The check on complet matters when no library level matches a completed
  // scale: the student would otherwise be told that no level is recorded.
  const explication = avance
    ? t.advancedHint
    : !niveau && !complet && (cursus === 'nuvrel' ? t.noLevelNuvrel : t.noLevelOther);
  // etapes is null without a level. A completed programme hides the steps and the badge as well,
  // so that nobody who has finished is shown as being under way.
  const enRoute = complet ? null : etapes;
  // May come out empty, in which case the heading falls back to levelUndefined. The advanced
  // programme ignores it and shows the name of the programme instead.
  const nom = complet ? trackingLevelLabel(PROGRAMME_COMPLETE, langue) : libraryLevelLabel(niveau, langue);
  return (
    <div className="p-4">
      <div className="flex items-start gap-3">
        <span className={`${carreIcone} ${FOND.turquoise}`}>
          <GraduationCap />
        </span>
        <div className="min-w-0 flex-1">
          <Suite
            className="text-xs text-muted"
            parties={[
              catalogueLabel(PROGRAM_TYPES[programType], langue),
              !avance && catalogueLabel(COLLECTIONS[cursus], langue),
            ]}
          />
          <div className="flex flex-wrap items-center gap-x-2.5 gap-y-1">
            <h2 className="text-lg font-semibold">
              <TexteLibre>{avance ? programme || t.bookUnspecified : nom || t.levelUndefined}</TexteLibre>
            </h2>
            {enRoute &&
              (enRoute.levelValidated ? (
                <Badge color="success">{t.levelValidated}</Badge>
              ) : (
                <Badge>{t.inProgress}</Badge>
              ))}
          </div>
          {explication && (
            <p className={`mt-1 text-sm ${!avance && cursus === 'nuvrel' ? 'text-amber-ink' : 'text-muted'}`}>
              {explication}
            </p>
          )}
        </div>
      </div>
      {enRoute && (
        <ol className="mt-4 grid grid-cols-[repeat(auto-fit,minmax(4.5rem,1fr))] gap-2">
          <LevelStepChip done ok={false} label={t.stepStart} />
          <LevelStepChip done={enRoute.midDone} ok={enRoute.midPassed} label={t.stepMid} />
          <LevelStepChip done={enRoute.finalDone} ok={enRoute.finalPassed} label={t.stepEnd} />
        </ol>
      )}
    </div>
  );
}

/** A step of the level: to come, under way, passed. */
function LevelStepChip({ done, ok, label }: { done: boolean; ok: boolean; label: string }) {
  // done decides whether the step shows as reached, and ok matters only after that. A mid-level
  // test taken but not passed (done true, ok false) gets the gold bar and the clock; with done
  // false the bar is grey whatever ok says.
  const t = textPicker(LEVEL_PANEL_TEXTS, useLangueAppli());
  // Drawn only when done is true. The hidden text beside it says the same in words, since the
  // colour and the sign mean nothing to a screen reader.
  const Signe = ok ? Check : Clock;
  return (
    <li className={`text-sm ${done ? 'font-semibold' : 'text-muted'}`}>
      <span
        className={`mb-1.5 block h-1.5 rounded-full ${!done ? 'bg-neutral-line' : ok ? 'bg-emerald-fill' : 'bg-gold'}`}
      />
      <span className="flex flex-wrap gap-x-1.5">
        {done && <Signe className="size-4 translate-y-px" />}
        {label}
        {done && <span className="sr-only">{ok ? t.passed : t.inProgress}</span>}
      </span>
    </li>
  );
}

function Manuels({ manuels }: { manuels: BookAssignment[] }) {
  const langue = useLangueAppli();
  const t = textPicker(LEVEL_PANEL_TEXTS, langue);
  // Needed ahead of the grouping, which would draw nothing at all for an empty list.
  if (manuels.length === 0) return t.noManual;
  // The sections follow the order in which ASSIGNMENT_ROLES declares its keys, not the order of
  // the assignments. An assignment whose role is not among those keys would not be shown.
  return (Object.keys(ASSIGNMENT_ROLES) as AssignmentRole[]).map((cle) => {
    const duRole = manuels.filter(({ role }) => role === cle);
    // A role without books gives false, which React skips, so no heading stands alone. The loader
    // keeps assignments whose book is null; such a row shows the general word for a document and
    // has no read button.
    return (
      duRole.length > 0 && (
        <Fragment key={cle}>
          <h3 className="mt-1 text-sm text-muted">
            {ASSIGNMENT_ROLES[cle].icon} {catalogueLabel(ASSIGNMENT_ROLES[cle], langue)}
          </h3>
          <ul>
            {duRole.map(({ id, book }) => (
              <li key={id} className="flex min-h-11 items-center gap-3 py-1.5">
                <span className="min-w-0 flex-1">
                  <TexteLibre>{book?.title || t.document}</TexteLibre>
                </span>
                {book?.downloadUrl && (
                  <ReadButton url={book.downloadUrl} title={book.title} className={boutonIcone} iconOnly />
                )}
              </li>
            ))}
          </ul>
        </Fragment>
      )
    );
  });
}

interface ExamenProps {
  etat: AttemptStatus;
  envoye: boolean;
  /**
   * Left undefined unless the viewer may grade, the data is current, the test is still open and a
   * level for the attempt is known. Examen checks none of this again; it only leaves out the
   * button.
   */
  noter?: () => void;
}

function Examen({ etat, envoye, noter }: ExamenProps) {
  const langue = useLangueAppli();
  const t = textPicker(LEVEL_PANEL_TEXTS, langue);
  const { book, attempts, passed, exhausted, remaining } = etat;
  // A test without a type is presented as a final one.
  const type = TEST_TYPES[book.testType ?? 'final_level'];
  // Tests of the level are listed before anyone sends them, hence the "not sent" badge. An
  // existing attempt suppresses it even without an assignment, as the student has evidently had
  // the test.
  return (
    <li className="flex flex-col gap-1 py-3 last:pb-0">
      <p className="text-sm text-muted">
        {type.icon} {catalogueLabel(type, langue)}
      </p>
      <div className="flex flex-wrap items-center gap-x-2 gap-y-1">
        <h3 className="flex-1 basis-40 font-semibold">
          <TexteLibre>{traduireLibelle(book.title, langue)}</TexteLibre>
        </h3>
        {!envoye && attempts.length === 0 && <Badge>{t.notSentYet}</Badge>}
        {passed ? (
          <Badge color="success">{t.passed}</Badge>
        ) : exhausted ? (
          <Badge color="danger">{t.attemptsExhausted(MAX_TENTATIVES)}</Badge>
        ) : (
          <Badge color="warning">{t.attemptsLeft(remaining)}</Badge>
        )}
      </div>
      {attempts.map((attempt) => (
        <Tentative key={attempt.id} attempt={attempt} />
      ))}
      {exhausted && (
        <p className="flex gap-2 text-sm text-amber-ink">
          <TriangleAlert className="size-4 shrink-0" />
          {t.exhaustedNote}
        </p>
      )}
      {noter && (
        <button type="button" onClick={noter} className={`${boutonSecondPetit} mt-1 self-start`}>
          {t.grade}
        </button>
      )}
    </li>
  );
}

function Tentative({ attempt }: { attempt: LevelTestAttempt }) {
  const langue = useLangueAppli();
  const t = textPicker(LEVEL_PANEL_TEXTS, langue);
  const { attemptNo, takenAt, score, passed, teacherNote } = attempt;
  // null must be tested first: it is falsy, so a plain truth test would show an attempt that waits
  // for its mark as failed. The const tuples keep the sign, text and colour of each case together
  // with their own types.
  const [Signe, texte, ton] =
    passed === null
      ? ([Clock, t.awaitingMarking, 'text-muted'] as const)
      : passed
        ? ([CircleCheck, t.passed, 'text-emerald-ink'] as const)
        : ([CircleX, t.failed, 'text-rose-ink'] as const);
  // The score is compared with null and not tested for truth, so a mark of 0 reads 0/20 while a
  // missing one shows a dash.
  return (
    <div className="text-sm text-muted">
      <p className="flex flex-wrap items-center gap-x-3">
        <Suite
          parties={[t.attempt(attemptNo, MAX_TENTATIVES), <Isole key="jour">{formatShortDate(takenAt, langue)}</Isole>]}
        />
        <span className="font-semibold text-ink">{score === null ? '—' : <Isole>{score}/20</Isole>}</span>
        <span className={`flex items-center gap-1 font-semibold ${ton}`}>
          <Signe className="size-4" />
          {texte}
        </span>
      </p>
      {teacherNote && (
        <p>
          « <TexteLibre className="text-ink">{teacherNote}</TexteLibre> »
        </p>
      )}
    </div>
  );
}
