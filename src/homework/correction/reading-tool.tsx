import { useState } from 'react';
import { useLangueAppli } from '../../l10n/shell/langue-appli';
import { TexteLibre } from '../../ui/isolated';
import { correctionToolTexts } from './correction-tool-texts';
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
  const remark = props.teacherNote && (
    <Remark label={props.teacherNoteLabel ?? t.noteLabel}>{props.teacherNote}</Remark>
  );
  return <WorkFrame props={props} t={t} work={work} view={view} panel={panel} setPanel={setPanel} remark={remark} />;
}

/** Three lines at most, until it is tapped. */
function Remark({ label, children }: { label: string; children: string }) {
  const [whole, setWhole] = useState(false);
  return (
    <button
      type="button"
      aria-expanded={whole}
      onClick={() => setWhole(!whole)}
      className="border-b border-line px-4 py-2 text-start text-sm"
    >
      <span className={whole ? 'block max-h-[40dvh] overflow-y-auto whitespace-pre-line' : 'line-clamp-3'}>
        <b>{label.replace(/\s*:\s*$/, '')} :</b> <TexteLibre>{children}</TexteLibre>
      </span>
    </button>
  );
}
