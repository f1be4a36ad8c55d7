/*
 * Draws what is known of one hand-in, without fetching or changing anything itself: the dialog
 * passes in the work, the corrections sent back and the papers returned in class. Dates come
 * first, then the files with the button that opens them together, then a list of what became of
 * them, and last the student's message. Apart from the dates, a block appears when it has
 * something to show.
 */
import { CircleCheck, Eye, PencilLine, TriangleAlert } from 'lucide-react';
import type { ReactNode } from 'react';
import { formatRemise } from '../../l10n/dates';
import { textPicker } from '../../l10n/langue';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonSecond } from '../../ui/classes';
import { TexteLibre } from '../../ui/isolated';
import { Suite } from '../../ui/sequence';
import { TuileFichier } from '../../ui/stored-files';
import type { DocumentCorrection } from '../correction/document-correction';
import type { CorrectedExam } from '../records/corrected-exams';
import type { ReceivedHomework } from './received-homework';
import { REVIEW_TEXTS } from './review-texts';

/**
 * `ouvrir` is reached from the button under the files alone, so a hand-in without attachments
 * offers no way to it here.
 */
interface Props {
  travail: ReceivedHomework;
  /** What was sent back for it, the latest first; null until it is read. */
  corrections: readonly DocumentCorrection[] | null;
  /** What went back in class: a colleague may have held the exam. */
  papiers: readonly CorrectedExam[];
  /** Opens all pages as one document. */
  ouvrir: () => void;
}

/** When it was sent, its files, what became of them, and what the student wrote. */
export function TravailRecu({ travail, corrections, papiers, ouvrir }: Props) {
  // Each attachment address serves as its React key, so the addresses within one hand-in must
  // differ. Tiles and their labels count from 1: the file at index 0 is shown as file 1.
  const { attachmentUrls, receptionStatus, content } = travail;
  const langue = useLangueAppli();
  const t = textPicker(REVIEW_TEXTS, langue);
  // The list comes latest first, so index 0 is the correction to report; older ones are not shown
  // here. It is undefined both while the list is null and when it is empty, and then no correction
  // line appears.
  const derniere = corrections?.[0];
  // The hint under the button needs a list that was read and found empty. While `corrections` is
  // null its length is undefined, not 0, so the hint does not flash up before the answer is known.
  // The outer condition on the status list keeps an empty list element from being drawn when there
  // is neither a reception status, a sent correction nor a paper.
  return (
    <>
      <dl className="grid grid-cols-[auto_1fr] gap-x-4 gap-y-1">
        <dt className="text-muted">{t.courseConcerned}</dt>
        <dd>{formatRemise(travail.courseAt, langue) || '—'}</dd>
        <dt className="text-muted">{t.sentOn}</dt>
        <dd>{formatRemise(travail.submittedAt, langue)}</dd>
      </dl>
      {attachmentUrls.length > 0 && (
        <>
          <ul aria-label={t.studentFiles(attachmentUrls.length)} className="flex flex-wrap gap-2">
            {attachmentUrls.map((adresse, i) => (
              <li key={adresse} className="w-20">
                <TuileFichier adresse={adresse} rang={i + 1} nom={t.openFile(i + 1)} />
              </li>
            ))}
          </ul>
          <div>
            <button type="button" onClick={ouvrir} className={`${boutonSecond} w-full`}>
              <PencilLine />
              {t.openWork(attachmentUrls.length)}
            </button>
            {corrections?.length === 0 && <p className="pt-1.5 text-sm text-muted">{t.openWorkHint}</p>}
          </div>
        </>
      )}
      {(receptionStatus || derniere?.sentAt || papiers.length > 0) && (
        <ul className="flex flex-col gap-1">
          {receptionStatus === 'complete' && <Fait>{t.receptionOk}</Fait>}
          {receptionStatus === 'incomplete' && (
            <li className="flex gap-2 text-amber-ink">
              <TriangleAlert className="mt-0.5" />
              {t.receptionIncomplete}
            </li>
          )}
          {derniere?.sentAt && (
            <Fait>
              {t.correctedReturnedOn(formatRemise(derniere.sentAt, langue))}
              {derniere.viewedAt && <Eye aria-label={t.vueParEleve} className="ms-2 inline size-4" />}
            </Fait>
          )}
          {papiers.map(({ id, sentAt, teacherName, teacherNote, photoUrls }) => (
            <Fait key={id}>
              <Suite
                parties={[
                  t.correctedReturnedOn(formatRemise(sentAt, langue)),
                  teacherName && <bdi key="qui">{teacherName}</bdi>,
                ]}
              />
              {teacherNote && (
                <TexteLibre className="block whitespace-pre-line wrap-anywhere text-ink">{teacherNote}</TexteLibre>
              )}
              <span className="flex flex-wrap gap-2 pt-1">
                {photoUrls.map((adresse, i) => (
                  <span key={adresse} className="w-20">
                    <TuileFichier adresse={adresse} rang={i + 1} />
                  </span>
                ))}
              </span>
            </Fait>
          ))}
        </ul>
      )}
      {content && (
        <div>
          <h3 className="text-muted">{t.studentMessage}</h3>
          <p dir="auto" className="whitespace-pre-line wrap-anywhere">
            {content}
          </p>
        </div>
      )}
    </>
  );
}

/**
 * One good piece of news in the status list. The children sit in a single span so that the flex
 * row has two items, icon and content; without it a date and its eye icon would be laid out as
 * separate columns. The incomplete reception draws its own amber row instead.
 */
function Fait({ children }: { children: ReactNode }) {
  return (
    <li className="flex gap-2 text-emerald-ink">
      <CircleCheck className="mt-0.5" />
      <span>{children}</span>
    </li>
  );
}
