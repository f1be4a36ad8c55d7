const PREFIX = 'nuvrel ';
/** What runs here, for web views without locks: they have no second page either. */
const here = new Set<string>();

const locks = () => (typeof navigator === 'undefined' ? undefined : navigator.locks);

/** Runs the work when no other page of the app runs work of the same name. */
export async function withWebLock<T>(name: string, work: () => Promise<T>): Promise<T> {
  const shared = locks();
  if (shared) return (await shared.request(PREFIX + name, work)) as T;
  here.add(name);
  return work().finally(() => here.delete(name));
}

/** The names of all work that some page of the app is doing. It ends with its page. */
export async function runningWork(): Promise<Set<string>> {
  const { held = [] } = (await locks()?.query()) ?? {};
  return new Set([...here, ...held.map((lock) => (lock.name ?? '').slice(PREFIX.length))]);
}
