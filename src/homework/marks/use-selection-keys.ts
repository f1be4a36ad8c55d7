import { useEffect, useEffectEvent } from 'react';
import type { Point } from './shape';

interface Keys {
  leave: () => void;
  remove: () => void;
  /** In page units; `again` while the key is held down. Null where nothing can be moved. */
  move: ((step: Point, again: boolean) => void) | null;
}

/** The keyboard's say over what is chosen on a page, also while a text there is written. */
export function useSelectionKeys(listens: boolean, { leave, remove, move }: Keys) {
  const press = useEffectEvent((event: KeyboardEvent) => {
    const inField = (event.target as Element).closest('input, textarea, select, [contenteditable]');
    const step = inField ? undefined : STEPS[event.key];
    if (event.key === 'Escape') leave();
    else if (!inField && /^(Delete|Backspace)$/.test(event.key)) remove();
    else if (step && move) move(step, event.repeat);
    else return;
    event.preventDefault();
    event.stopPropagation();
  });
  useEffect(() => {
    if (!listens) return;
    const listen = (event: KeyboardEvent) => press(event);
    addEventListener('keydown', listen, true);
    return () => removeEventListener('keydown', listen, true);
  }, [listens]);
}

/** How far each arrow key moves what is chosen, in page units. */
const STEPS: Partial<Record<string, Point>> = {
  ArrowLeft: [-10, 0],
  ArrowRight: [10, 0],
  ArrowUp: [0, -10],
  ArrowDown: [0, 10],
};
