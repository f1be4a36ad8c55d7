/** Reloads a screen in place when a table that it watches has changed. */
export function useRealtimeRefresh(
  tables: string | readonly string[],
  reload: () => unknown,
  options?: { invalidateKeys?: readonly string[] },
): void {
  throw new Error('…');
}
