import { useCallback, useEffect, useEffectEvent, useRef, useState } from 'react';
import { afficherAlerte } from '../../core/alerts';
import { failureOf } from '../../core/client/failure';
import { storedUserId } from '../../core/client/stored-sign-in';
import { type AnnotationHistoryEntry, type Annotations, NO_ANNOTATIONS } from '../marks/annotations';
import { assemblePages, type Progress, type Sheet } from './assemble-pages';
import type { CorrectionPage } from './document-correction';
import { keepUnsafe, type KeptPage, marksKeptFor } from './kept-marks';

export interface Work {
  /** In order, as far as they are there: pages, and files that can't be shown. */
  sheets: readonly Sheet[];
  pages: readonly CorrectionPage[];
  /** Null once everything is there. */
  progress: Progress | null;
  annotations: Annotations;
  change: (next: (before: Annotations) => Annotations) => void;
  /** Whether all that was done is safe on the device, which may have no room for it; null while nothing was done. */
  kept: 'saving' | 'safe' | 'unsafe' | null;
  /** Whether this correction went back from this device: then its marks are here. */
  wasSentHere: (correctedUrl: string | null) => Promise<boolean>;
  /** The correction is sent. Its marks stay on the device: a second one begins with them, or the student would lose them. */
  finish: (correctedUrl: string | null) => void;
  /** Reads all files again, after one could not be read. */
  reload: () => void;
}

export const isPage = (sheet: Sheet): sheet is CorrectionPage => 'index' in sheet;

/** Most marks are safe before anybody could read that they are being saved. */
const LATE = 500;

const safety = (isSafe: boolean) => (isSafe ? 'safe' : 'unsafe');

const unread = ({ length }: readonly string[]): Progress => ({ done: 0, total: length, silent: false });

/**
 * The pages of a work and what was done to them, for as long as the tool stands. With `keep` every change outlives the
 * tool and the app. The list of files stays the same one.
 */
export function useWork(fileUrls: readonly string[], keep: boolean): Work {
  const [sheets, setSheets] = useState<readonly Sheet[]>([]);
  const [progress, setProgress] = useState<Progress | null>(() => unread(fileUrls));
  const [annotations, setAnnotations] = useState(NO_ANNOTATIONS);
  const [kept, setKept] = useState<Work['kept']>(null);
  const [attempt, setAttempt] = useState(1);
  const [device] = useState(() => marksKeptFor(storedUserId() ?? ''));
  const stored = useRef(NO_ANNOTATIONS);
  const done = useRef(false);
  const pages = sheets.filter(isPage);

  /** Takes over what is kept already. An earlier step back on that page would lose it. */
  const resume = useCallback(({ index }: CorrectionPage, { marks, rotation }: KeptPage) => {
    const elsewhere = ({ page }: AnnotationHistoryEntry) => page !== index;
    const resumed = (known: Annotations) => ({
      marks: { ...known.marks, [index]: marks },
      rotations: { ...known.rotations, [index]: rotation },
      undo: known.undo.filter(elsewhere),
      redo: known.redo.filter(elsewhere),
    });
    stored.current = resumed(stored.current);
    setAnnotations(resumed);
  }, []);

  // Else the next stroke here would take away those of the other tab.
  const adopt = useEffectEvent((keptOf: (page: CorrectionPage) => KeptPage | null) => {
    for (const page of done.current ? [] : pages) {
      const there = keptOf(page);
      if (there) resume(page, there);
    }
  });
  useEffect(() => (keep ? device.follow((keptOf) => adopt(keptOf)) : undefined), [keep, device]);

  useEffect(() => {
    const closing = new AbortController();
    const { signal } = closing;
    async function open(): Promise<void> {
      setProgress(unread(fileUrls));
      const state = safety(await keepUnsafe());
      const keptOf = keep ? await device.read(fileUrls) : () => null;
      await assemblePages(fileUrls, {
        signal,
        onProgress: setProgress,
        onSheet(sheet) {
          const before = isPage(sheet) ? keptOf(sheet) : null;
          if (before) {
            resume(sheet as CorrectionPage, before);
            setKept((known) => known ?? state);
          }
          setSheets((known) => [...known, sheet]);
        },
      });
      setProgress(null);
    }
    open().catch((error: unknown) => {
      if (signal.aborted) return;
      console.error('[corrections]', error);
      afficherAlerte(failureOf(error).error);
    });
    return () => {
      closing.abort();
      stored.current = NO_ANNOTATIONS;
      setAnnotations(NO_ANNOTATIONS);
      setSheets([]);
    };
  }, [fileUrls, keep, attempt, device, resume]);

  useEffect(() => {
    if (!keep || done.current) return; // a page of a sent work may still be turned to read it
    const { marks, rotations } = annotations;
    const changed = sheets
      .filter(isPage)
      .filter(
        ({ index }) =>
          marks[index] !== stored.current.marks[index] || rotations[index] !== stored.current.rotations[index],
      );
    if (changed.length === 0) return;
    stored.current = annotations;
    const late = setTimeout(() => setKept('saving'), LATE);
    // The stroke is painted first. Also when the tool closes meanwhile, it is kept.
    setTimeout(async () => {
      const safe = await Promise.all(
        changed.map((page) =>
          device.keep(page, { marks: marks[page.index] ?? [], rotation: rotations[page.index] ?? 0 }),
        ),
      );
      clearTimeout(late);
      if (stored.current === annotations) setKept(safety(safe.every(Boolean)));
    });
  }, [annotations, sheets, keep, device]);

  const wasSentHere = useCallback<Work['wasSentHere']>(
    (correctedUrl) => device.hasSent(fileUrls, correctedUrl).catch(() => true),
    [device, fileUrls],
  );

  return {
    sheets,
    pages,
    progress,
    annotations,
    change: setAnnotations,
    kept,
    wasSentHere,
    finish: (correctedUrl) => {
      done.current = true;
      void device.sent(fileUrls, correctedUrl);
    },
    reload: () => setAttempt(attempt + 1),
  };
}
