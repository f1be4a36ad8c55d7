/*
 * Shows a student the corrected files page by page, with the teacher's remark and a hidden list of
 * the written marks for screen readers. The pages are loaded first; once `work.progress` is null,
 * the marks on the same files are fetched and grouped by file address and page. The frame asks for
 * the list of a page through `heard`, which gives nothing until the marks have come. If they can't
 * be fetched, the failure is announced and the pages remain readable.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import { failureOf } from '../../core/client/failure';
import { failureWords } from '../../l10n/shell/failure-words';
import { useLangueAppli, useTextesAppli } from '../../l10n/shell/langue-appli';
import { annoncer } from '../../ui/announce';
import { TexteLibre } from '../../ui/isolated';
import type { AnnotationObject } from '../marks/mark';
import { ARABIC_DIACRITICS } from '../marks/tools';
import { correctionToolTexts, type CorrectionToolTexts } from './correction-tool-texts';
import { fetchMarksOn, type PageMarks } from './corrections-service';
import type { DossierProps } from './dossier-correction';
import { usePagesView } from './use-pages-view';
import { useWork } from './use-work';
import { type Panel, WorkFrame } from './work-frame';

/** A corrected work, as its student reads it. Turns are forgotten with it. */
export default function ReadingTool(props: DossierProps) {
  const t = correctionToolTexts(useLangueAppli());
  const work = useWork(props.fileUrls, false);
  const view = usePagesView(work.pages.length);
  const [panel, setPanel] = useState<Panel>(null);
  const marks = useMarksOn(props.fileUrls, work.progress === null);
  const remark = props.teacherNote && (
    <Remark label={props.teacherNoteLabel ?? t.noteLabel}>{props.teacherNote}</Remark>
  );
  // `sourcePage` counts from 1 within its own file, the lists of marks from 0: page 1 reads entry
  // 0. A file or page without marks gets an empty list.
  return (
    <WorkFrame
      props={props}
      t={t}
      work={work}
      view={view}
      panel={panel}
      setPanel={setPanel}
      remark={remark}
      heard={({ sourceUrl, sourcePage }) => <Written marks={marks[sourceUrl]?.[sourcePage - 1] ?? []} t={t} />}
    />
  );
}

/** Read once, and after the pages: who sees them has all that they need. */
function useMarksOn(correctedUrls: readonly string[], pagesAreThere: boolean): PageMarks {
  const commun = useTextesAppli();
  const [marks, setMarks] = useState<PageMarks>({});
  // An effect event reads the latest texts without being a dependency, so a change of language
  // doesn't fetch the marks again.
  const sayFailure = useEffectEvent((error: unknown) => annoncer(failureWords(failureOf(error).error, commun)));
  useEffect(() => {
    // The effect compares `correctedUrls` by identity, so the caller should pass the same array
    // between renders; a new one means another fetch.
    if (pagesAreThere) fetchMarksOn(correctedUrls).then(setMarks, (error) => sayFailure(error));
  }, [correctedUrls, pagesAreThere]);
  return marks;
}

/** What the teacher wrote on a page is part of its picture. Who hears the page has it here, from top to bottom. */
function Written({ marks, t }: { marks: readonly AnnotationObject[]; t: CorrectionToolTexts }) {
  // `filter` makes a new array, so sorting it leaves the one in state as it was.
  const texts = marks.filter((mark) => mark.type === 'Textbox').sort((a, b) => a.top - b.top);
  // A text that is exactly one of these signs is read by its name: "✓" becomes `t.check`, whereas
  // "✓ bien" is read as written.
  const signs = [{ glyph: '✓', label: t.check }, { glyph: '✗', label: t.cross }, ...ARABIC_DIACRITICS];
  return (
    texts.length > 0 && (
      <ul aria-label={t.annotations(texts.length)} className="sr-only">
        {texts.map(({ text }, place) => (
          <li key={place}>
            <TexteLibre>{signs.find(({ glyph }) => glyph === text)?.label ?? text}</TexteLibre>
          </li>
        ))}
      </ul>
    )
  );
}

/** Three lines at most, until it is tapped. */
function Remark({ label, children }: { label: string; children: string }) {
  const [whole, setWhole] = useState(false);
  return (
    <button
      type="button"
      aria-expanded={whole}
      onClick={() => setWhole(!whole)}
      className="min-h-11 border-b border-line px-4 py-2 text-start text-sm"
    >
      <span className={whole ? 'block max-h-[40dvh] overflow-y-auto whitespace-pre-line' : 'line-clamp-3'}>
        <b>{label.replace(/\s*:\s*$/, '')} :</b> <TexteLibre>{children}</TexteLibre>
      </span>
    </button>
  );
}
