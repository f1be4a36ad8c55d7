/** Tells the shared cache, and through it every screen, that what a table feeds has changed. */
export function announceMutation(detail: { table: string; rpc?: string | null; late?: true }): void {
  window.dispatchEvent(new CustomEvent('data-mutated', { detail }));
}
