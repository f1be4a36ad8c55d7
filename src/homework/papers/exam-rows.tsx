/*
 * Draws the rows of two lists of exam papers: those still to go back, and those that have gone.
 * One private row lays out the button, with the name and its state on a first line, and the
 * subject, the day and further details on a second. The two exported rows choose the state, its
 * colour and the sign at the end, then hand the tap to their caller unchanged.
 */
import { Camera, ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatFullDate } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { useSubjectLabel } from '../../l10n/subject-catalogue';
import { ligne } from '../../ui/classes';
import { Initiale } from '../../ui/initial';
import { Suite } from '../../ui/sequence';
import { REPRENDRE } from '../pages/pages-texts';
import { titreLisible } from '../records/titles';
import type { ExamToSend, SentExam } from './corrected-exams-service';
import { EXAMS_TO_SEND_TEXTS } from './exams-to-send-texts';

interface LigneProps {
  examen: ExamToSend | SentExam;
  /** At the end of the name's line. */
  etat: ReactNode;
  /** After the day. */
  details?: readonly ReactNode[];
  signe: ReactNode;
  ouvrir: () => void;
}

/**
 * Without a label for the subject, the second line falls back to the exam's title, a missing one
 * counting as empty. Names and titles stand in bdi, so that one in Arabic doesn't reorder the text
 * around it.
 */
function Ligne({ examen, etat, details = [], signe, ouvrir }: LigneProps) {
  const { studentName, subject, title, examDate } = examen;
  const langue = useLangueAppli();
  const matiere = useSubjectLabel();
  return (
    <li>
      <button type="button" onClick={ouvrir} className={`${ligne} -outline-offset-3`}>
        <Initiale nom={studentName} />
        <span className="min-w-0 flex-1">
          <span className="flex flex-wrap items-center gap-x-3">
            <b className="flex-1 basis-24">
              <bdi>{studentName || '—'}</bdi>
            </b>
            <span className="text-sm">{etat}</span>
          </span>
          <Suite
            className="text-sm text-muted"
            parties={[
              matiere(subject) || <bdi>{titreLisible(title ?? '', langue)}</bdi>,
              formatFullDate(examDate, langue),
              ...details,
            ]}
          />
        </span>
        {signe}
      </button>
    </li>
  );
}

interface AEnvoyerProps {
  /**
   * Pages that wait win over a mark: a paper that is graded but half photographed shows that it
   * can be resumed.
   */
  examen: ExamToSend;
  /** Its pages wait on this device. */
  attend: boolean;
  ouvrir: () => void;
}

/** A paper that waits, with the mark that it has in the app. */
export function LigneAEnvoyer({ examen, attend, ouvrir }: AEnvoyerProps) {
  const langue = useLangueAppli();
  const t = textPicker(EXAMS_TO_SEND_TEXTS, langue);
  // Tested against null, so that a mark of 0 still shows, as " · 0/20". The note appears behind
  // the graded text alone, which needs reviewedAt and no waiting pages.
  const note = examen.score === null ? '' : ` · ${examen.score}/20`;
  return (
    <Ligne
      examen={examen}
      etat={
        attend ? (
          <span className="text-blue-ink">{REPRENDRE[langue]}</span>
        ) : examen.reviewedAt ? (
          <span className="text-emerald-ink">{t.graded + note}</span>
        ) : (
          <span className="text-muted">{t.notGraded}</span>
        )
      }
      signe={<Camera className="text-blue" />}
      ouvrir={ouvrir}
    />
  );
}

interface EnvoyeeProps {
  copie: SentExam;
  /** Who gave it back in class, where it was a colleague. */
  collegue: string | null;
  ouvrir: () => void;
}

/** A paper that was sent back, and whether the student has opened it. */
export function LigneEnvoyee({ copie, collegue, ouvrir }: EnvoyeeProps) {
  // A set viewedAt turns the state from sent to seen; the number of pages is that of the stored
  // addresses.
  const t = textPicker(EXAMS_TO_SEND_TEXTS, useLangueAppli());
  return (
    <Ligne
      examen={copie}
      etat={
        copie.viewedAt ? (
          <span className="text-emerald-ink">{t.statusViewed}</span>
        ) : (
          <span className="text-blue-ink">{t.statusSent}</span>
        )
      }
      details={[t.pages(copie.photoUrls.length), collegue && <bdi>{collegue}</bdi>]}
      signe={<ChevronRight className="text-muted rtl:-scale-x-100" />}
      ouvrir={ouvrir}
    />
  );
}
