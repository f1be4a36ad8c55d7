/*
 * Reloads a mounted screen on certain window events, at most once in 500 ms; events in between are
 * dropped, not postponed.
 */
import { useEffect, useEffectEvent } from 'react';
import { elapsedSince } from '../time/true-time';

const EVENEMENTS = ['requests-changed', 'decision-received', 'support-unread-changed'];
const ENTRE_DEUX = 500;

/** Reloads a screen when a request or a support conversation has changed. */
export function useAutoRefresh(reload: () => unknown): void {
  const recharger = useEffectEvent(reload);
  useEffect(() => {
    let dernier = 0;
    const entendre = () => {
      if (elapsedSince(dernier) < ENTRE_DEUX) return;
      dernier = Date.now();
      // The async wrapper turns a synchronous throw into a rejection too, so no failure of reload
      // escapes.
      void (async () => recharger())().catch(() => {});
    };
    for (const type of EVENEMENTS) window.addEventListener(type, entendre);
    return () => {
      for (const type of EVENEMENTS) window.removeEventListener(type, entendre);
    };
  }, []);
}
