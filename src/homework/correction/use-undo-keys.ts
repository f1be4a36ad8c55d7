import { useEffect, useEffectEvent } from 'react';
import { type Annotations, redone, undone } from '../marks/annotations';

/** Ctrl+Z takes back the last step, with the shift key the last one taken back. What is being typed has steps of its own. */
export function useUndoKeys(off: boolean, change: (next: (before: Annotations) => Annotations) => void) {
  const press = useEffectEvent((e: KeyboardEvent) => {
    const typing = (e.target as Element).closest?.('input, textarea, [contenteditable]');
    if (off || typing || !(e.ctrlKey || e.metaKey) || e.key.toLowerCase() !== 'z') return;
    e.preventDefault();
    change(e.shiftKey ? redone : undone);
  });
  useEffect(() => {
    const listen = (e: KeyboardEvent) => press(e);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);
}
