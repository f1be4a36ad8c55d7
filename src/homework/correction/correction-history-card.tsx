/*
 * Turns one returned correction into a card with its heading, its teacher, a list of dates and a
 * button for each file. Two arrays are built from the correction before anything is drawn, one of
 * dates and one of files, and the markup maps over them. Every text comes in through `t`, and
 * dates are written for the app's language.
 */
import { FileText } from 'lucide-react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { boutonTexte, carte } from '../../ui/classes';
import { Ouvrir } from '../../ui/stored-files';
import { correctionToolDate, type CorrectionToolTexts } from './correction-tool-texts';
import type { DocumentCorrection } from './document-correction';

interface Props {
  correction: DocumentCorrection;
  t: CorrectionToolTexts;
}

/** One earlier correction of the same work, with its files. */
export function CorrectionHistoryCard({ correction, t }: Props) {
  const langue = useLangueAppli();
  const { title, pageCount, teacherName, correctedUrl, originalUrls, viewedAt } = correction;
  // A date may be null and still gets its row. The viewing date stays out of this list, because
  // its absence has a sentence of its own.
  const dates: [string, string | null][] = [
    [t.submittedAt, correction.submittedAt],
    [t.correctedAt, correction.correctedAt],
    [t.sentAt, correction.sentAt],
  ];
  // The corrected PDF comes first, if there is one. Originals are numbered from 1 when there are
  // several; a single one has the bare name.
  const files = [
    ...(correctedUrl ? [{ url: correctedUrl, name: t.corrected }] : []),
    ...originalUrls.map((url, place) => ({
      url,
      name: originalUrls.length > 1 ? `${t.original} ${place + 1}` : t.original,
    })),
  ];
  return (
    <article className={`${carte} mb-3 p-4 text-sm`}>
      <h4 className="text-base font-semibold">
        <bdi>{title || '—'}</bdi>
        {pageCount ? ` · ${t.pages(pageCount)}` : ''}
      </h4>
      {teacherName && (
        <p className="text-muted">
          {t.by} <bdi>{teacherName}</bdi>
        </p>
      )}
      <dl className="grid grid-cols-[auto_1fr] gap-x-3 gap-y-1 py-2">
        {dates.map(([label, date]) => (
          <Line key={label} label={label}>
            {correctionToolDate(date, langue)}
          </Line>
        ))}
        {viewedAt ? (
          <Line label={t.viewedAt}>{correctionToolDate(viewedAt, langue)}</Line>
        ) : (
          <dd className="col-span-2 text-amber-ink">{t.notViewed}</dd>
        )}
      </dl>
      {files.map(({ url, name }) => (
        <Ouvrir key={url} adresse={url} className={boutonTexte}>
          <FileText />
          {name}
        </Ouvrir>
      ))}
    </article>
  );
}

/**
 * A fragment, so that both cells remain direct children of the grid and fall into its two columns.
 */
function Line({ label, children }: { label: string; children: string }) {
  return (
    <>
      <dt className="text-muted">{label}</dt>
      <dd>{children}</dd>
    </>
  );
}
