/** Runs the work when no other page of the app runs work of the same name. */
export async function withWebLock<T>(name: string, work: () => Promise<T>): Promise<T> {
  const locks = typeof navigator === 'undefined' ? undefined : navigator.locks;
  // Old web views have no locks; they have no second page either.
  return locks ? ((await locks.request(`nuvrel ${name}`, work)) as T) : work();
}
