/** Reloads a screen when a request or a support conversation has changed. */
export function useAutoRefresh(reload: () => unknown): void {
  throw new Error('…');
}
