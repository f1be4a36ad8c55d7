import { useEffect, useState, type RefObject } from 'react';
import { wait } from '../core/client/query';

const PATIENCE = 500;

/** Full screen as the web view offers it; where it doesn't, the element has to lie over the whole window by itself. */
export function useFullScreen(element: RefObject<HTMLElement | null>) {
  const [native, setNative] = useState(false);
  const [laidOver, setLaidOver] = useState(false);

  useEffect(() => {
    const follow = () => setNative(document.fullscreenElement !== null);
    document.addEventListener('fullscreenchange', follow);
    return () => document.removeEventListener('fullscreenchange', follow);
  }, []);

  async function toggle(): Promise<void> {
    if (native || laidOver) {
      setLaidOver(false);
      if (document.fullscreenElement) await document.exitFullscreen().catch(() => {});
      return;
    }
    await Promise.race([element.current?.requestFullscreen?.().catch(() => {}), wait(PATIENCE)]);
    if (!document.fullscreenElement) setLaidOver(true);
  }

  return { full: native || laidOver, laidOver, toggle };
}
