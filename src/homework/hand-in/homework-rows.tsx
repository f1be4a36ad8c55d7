/*
 * Renders a student's work as rows: work that waits for pages, exams that wait, and what was
 * handed in. The rows declare no state of their own. They read a homework record, pick the texts
 * for the app's language, and report taps through callbacks or link to the exams page. Small
 * shared parts show the teacher's instructions and files and the word for an exam. Whether pages
 * are still kept on the device is told by the caller in `attend`.
 */
import { Check, ChevronRight, Eye } from 'lucide-react';
import { dateFormat, formatDayAndMonth, formatRemise } from '../../l10n/dates';
import { traduireConsigne } from '../../l10n/notices/phrases';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { Badge } from '../../ui/badge';
import { boutonSecondPetit, ligne } from '../../ui/classes';
import { Repliable } from '../../ui/folding';
import { Isole, TexteLibre } from '../../ui/isolated';
import { LienAppli } from '../../ui/links';
import { Suite } from '../../ui/sequence';
import { LienFichier } from '../../ui/stored-files';
import { useFocusTarget } from '../../ui/use-focus-target';
import { TEXTES_MES_EXAMENS } from '../exams/my-exams-texts';
import { REPRENDRE } from '../pages/pages-texts';
import { MotPages } from '../pages/waiting-pages';
import { type DevoirRendu, type HomeworkSubmissionState, etatRemise, fichiersAttendus } from '../records/answers';
import type { HomeworkAttachment, StudentHomework } from '../records/homework';
import { titreDevoir } from '../records/titles';
import { TEXTES_MES_DEVOIRS } from './my-homework-texts';
import { fichiersProfLabels } from './teacher-files-labels';

/**
 * Day and month without the year, for the line that shows while the row is folded; the unfolded
 * part uses `formatRemise`.
 */
const formatJourCourt = dateFormat({ day: '2-digit', month: 'short' });

interface FichiersProps {
  fichiers: readonly HomeworkAttachment[];
  /** Says whose they are, where the student's own stand beside them. */
  avecTitre?: boolean;
}

/** The files that a teacher has given with a piece of work. */
export function FichiersDuProf({ fichiers, avecTitre }: FichiersProps) {
  const { titre } = fichiersProfLabels(useLangueAppli());
  // Without files there is no heading and no empty group either.
  if (fichiers.length === 0) return null;
  // The address is the React key, so the list must not hold the same one twice.
  return (
    <div role="group" aria-label={titre} className="flex w-full flex-wrap gap-x-4">
      {avecTitre && <p className="w-full text-sm font-semibold">{titre}</p>}
      {fichiers.map(({ url, name }) => (
        <LienFichier key={url} adresse={url} nom={name} />
      ))}
    </div>
  );
}

/** What the teacher asks for. */
export function Consigne({ devoir }: { devoir: StudentHomework }) {
  // The test below is on the translated text; if that comes out empty, no paragraph is drawn.
  const consigne = traduireConsigne(devoir.instructions, useLangueAppli());
  if (!consigne) return null;
  return (
    <p className="w-full whitespace-pre-line">
      <TexteLibre className="block">{consigne}</TexteLibre>
    </p>
  );
}

function MotExamen() {
  return <span className="font-semibold text-purple-ink">{TEXTES_MES_DEVOIRS[useLangueAppli()].exam}</span>;
}

interface ARendreProps {
  devoir: StudentHomework;
  /** Pages for it wait on this device. */
  attend: boolean;
  /**
   * Called by the button; the row itself submits nothing.
   */
  rendre: () => void;
}

/** Work that waits for its pages: with what the teacher has said of it, and the way to hand it in. */
export function DevoirARendre({ devoir, attend, rendre }: ARendreProps) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  const matiere = useSubjectLabel()(devoir.subject);
  // `className` is taken out to be joined with the row's own classes. Left in the spread, it would
  // be overwritten by the attribute that follows.
  const { className, ...cible } = useFocusTarget().rowFocusProps(devoir.id);
  // An absent deadline reaches `Suite` as the falsy value itself, so its label doesn't stand there
  // without a date.
  return (
    <li {...cible} className={`flex flex-col items-start gap-1 p-4 ${className}`}>
      <h3 className="max-w-full font-semibold">
        <TexteLibre>{titreDevoir(devoir, langue)}</TexteLibre>
      </h3>
      <Suite
        className="text-sm text-muted"
        parties={[
          devoir.kind === 'examen' && <MotExamen />,
          matiere,
          devoir.deadline && `${t.deadline} ${formatDayAndMonth(devoir.deadline, langue)}`,
        ]}
      />
      <Consigne devoir={devoir} />
      <FichiersDuProf fichiers={devoir.attachments} />
      <button type="button" onClick={rendre} className={`${boutonSecondPetit} mt-1`}>
        <MotPages attendent={attend}>{t.handIn}</MotPages>
      </button>
    </li>
  );
}

/** An exam that a teacher has set leads to its own page; `attend`: pages for it wait on this device. */
export function ExamenARendre({ examen, attend }: { examen: StudentHomework; attend: boolean }) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_EXAMENS[langue];
  // Falsy without a lesson date. The line under the title takes the first that applies:
  // `REPRENDRE` if pages wait on the device, then the day of the exam, then `toPass`. An exam on
  // 12 May with pages waiting thus doesn't show its day.
  const jour = examen.courseAt && t.examOn(formatDayAndMonth(examen.courseAt, langue));
  // The address is the same for every exam: which one was tapped isn't passed along.
  return (
    <li>
      <LienAppli href="/my-exams" className={ligne}>
        <span className="min-w-0 flex-1">
          <span className="block font-semibold">
            <TexteLibre>{titreDevoir(examen, langue)}</TexteLibre>
          </span>
          <Suite
            className="text-sm text-muted"
            parties={[<MotExamen key="examen" />, attend ? REPRENDRE[langue] : jour || t.toPass]}
          />
        </span>
        <ChevronRight className="text-muted rtl:-scale-x-100" />
      </LienAppli>
    </li>
  );
}

/**
 * Keyed by state, as are the texts in `states`. A state added to `HomeworkSubmissionState` needs a
 * colour here and a text there.
 */
const COULEURS = { corrected: 'success', incomplete: 'danger', received: 'blue', sent: 'warning' } as const;

/**
 * The tick goes with `corrected` and `received`; `sent` and `incomplete` have colour and text
 * alone.
 */
export function EtatDeRemise({ etat }: { etat: HomeworkSubmissionState }) {
  const t = TEXTES_MES_DEVOIRS[useLangueAppli()];
  return (
    <Badge color={COULEURS[etat]}>
      {(etat === 'corrected' || etat === 'received') && <Check className="me-1 size-4" />}
      {t.states[etat]}
    </Badge>
  );
}

interface RenduProps {
  /**
   * Its type has to guarantee a submission: the row takes `mySubmission` apart without a null
   * check, so homework that wasn't handed in can't be passed.
   */
  devoir: DevoirRendu;
  /** Further pages for it wait on this device. */
  attend: boolean;
  /** Adds pages to the same hand-in. */
  completer: () => void;
  /** Opens the corrected pages. */
  lire: () => void;
}

/** A hand-in. What the teacher answers stands there also while the rest is folded. */
export function HomeworkHistoryRow({ devoir, attend, completer, lire }: RenduProps) {
  const langue = useLangueAppli();
  const t = TEXTES_MES_DEVOIRS[langue];
  const matiere = useSubjectLabel()(devoir.subject);
  const { className, ...cible } = useFocusTarget().rowFocusProps(devoir.id);
  const { submittedAt, attachmentUrls: fichiers, score, reviewerNote, reviewerAttachmentUrl } = devoir.mySubmission;
  // A returned copy gets its own link if its address differs from that of the correction. If both
  // are 'a.pdf', the correction button alone is shown; if 'b.pdf' was returned beside the
  // correction 'a.pdf', both are.
  const { returnedAt, returnedUrl } = devoir.mySubmission;
  // As long as more files are expected, the row warns and offers to add pages. Pages waiting on
  // the device bring the same button without the warning.
  const manquants = fichiersAttendus(devoir.mySubmission);
  // Pages that were marked in the app went back as such a copy, too.
  const copieRendue = returnedAt && returnedUrl !== reviewerAttachmentUrl;
  // The lower block is outside `Repliable`, which is what keeps it visible when the row is folded.
  // Its condition repeats the cases inside it, so that no empty box is drawn; a new case has to be
  // added in both places. The score is compared with null because 0 is a result too and has to
  // appear as 0 / 20. The student's files are numbered from 1 if there are several; a single one
  // is called `myFile`.
  return (
    <li {...cible} className={className}>
      <Repliable
        titre={<TexteLibre>{titreDevoir(devoir, langue)}</TexteLibre>}
        sousTitre={
          <span className="mt-1 flex flex-wrap items-center gap-x-2 gap-y-1">
            <EtatDeRemise etat={etatRemise(devoir.mySubmission, devoir.kind)} />
            <Suite
              parties={[devoir.kind === 'examen' && <MotExamen />, matiere, formatJourCourt(submittedAt, langue)]}
            />
          </span>
        }
      >
        <Suite
          className="text-sm text-muted"
          parties={[`${t.sentOn} ${formatRemise(submittedAt, langue)}`, t.files(fichiers.length)]}
        />
        <div className="flex flex-wrap gap-x-4">
          {fichiers.map((adresse, i) => (
            <LienFichier key={adresse} adresse={adresse} nom={fichiers.length > 1 ? t.fileN(i + 1) : t.myFile} />
          ))}
        </div>
        <Consigne devoir={devoir} />
        <FichiersDuProf avecTitre fichiers={devoir.attachments} />
      </Repliable>
      {(manquants || attend || reviewerNote || reviewerAttachmentUrl || copieRendue || score !== null) && (
        <div className="-mt-1 flex flex-col items-start gap-2 px-4 pb-4">
          {manquants && <p className="text-sm">{t.incompleteWarn}</p>}
          {(manquants || attend) && (
            <button type="button" onClick={completer} className={boutonSecondPetit}>
              <MotPages attendent={attend}>{t.addFile}</MotPages>
            </button>
          )}
          {score !== null && (
            <p>
              <b>{TEXTES_MES_EXAMENS[langue].grade}</b> <Isole>{score} / 20</Isole>
            </p>
          )}
          {reviewerNote && (
            <p className="whitespace-pre-line">
              <b>{t.appreciation}</b> <TexteLibre>{reviewerNote}</TexteLibre>
            </p>
          )}
          {reviewerAttachmentUrl && (
            <button type="button" onClick={lire} className={boutonSecondPetit}>
              <Eye />
              {t.seeCorrection}
            </button>
          )}
          {copieRendue && (
            <LienAppli href="/my-exams" className={boutonSecondPetit}>
              <Eye />
              {TEXTES_MES_EXAMENS[langue].seeCorrected}
            </LienAppli>
          )}
        </div>
      )}
    </li>
  );
}
