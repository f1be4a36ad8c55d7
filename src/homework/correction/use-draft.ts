import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { trueNow } from '../../core/time/true-time';
import { loadCorrectionDraft, saveCorrectionDraft } from './corrections-service';
import type { CorrectionDraftKey } from './document-correction';
import type { Work } from './use-work';

const PAUSE = 1_500;

export interface DraftState {
  saving: boolean;
  /** When it was saved last, as an instant. */
  savedAt: string | null;
}

/** Keeps the marks with the backend too, for a teacher who goes on from another device. Without a key, nothing. */
export function useDraft(key: CorrectionDraftKey | undefined, work: Work): DraftState {
  const { pages, progress, annotations, change, kept } = work;
  const [state, setState] = useState<DraftState>({ saving: false, savedAt: null });
  const [read, setRead] = useState(false);
  /** What the draft says already. */
  const stored = useRef(annotations);
  const { kind, sourceId } = key ?? {};
  const assembled = progress === null && pages.length > 0;

  const resume = useEffectEvent((draft: Awaited<ReturnType<typeof loadCorrectionDraft>>) => {
    stored.current = annotations;
    // What this device has kept is newer: it would have been saved.
    if (draft && kept === null) {
      const { annotations: marks, rotations } = draft;
      stored.current = { marks, rotations, undo: [], redo: [] };
      change(() => stored.current);
    }
    setState({ saving: false, savedAt: draft?.updatedAt ?? null });
    setRead(true);
  });
  const allPages = useEffectEvent(() => pages);
  useEffect(() => {
    if (!kind || !sourceId || !assembled) return;
    let open = true;
    void loadCorrectionDraft(kind, sourceId, allPages()).then((draft) => open && resume(draft));
    return () => {
      open = false;
    };
  }, [kind, sourceId, assembled]);

  useEffect(() => {
    if (!kind || !sourceId || !read || annotations === stored.current) return;
    const timer = setTimeout(async () => {
      setState((before) => ({ ...before, saving: true }));
      const { marks, rotations } = annotations;
      const result = await saveCorrectionDraft(kind, sourceId, { annotations: marks, rotations });
      if (result.success) stored.current = annotations;
      setState(({ savedAt }) => ({
        saving: false,
        savedAt: result.success ? new Date(trueNow()).toISOString() : savedAt,
      }));
    }, PAUSE);
    return () => clearTimeout(timer);
  }, [kind, sourceId, read, annotations]);

  return state;
}
