import '@supabase/supabase-js'; // loaded here, not in a page: it keeps the window that it first sees
import { setMaxListeners } from 'node:events';
import 'fake-indexeddb/auto';
import { IDBFactory } from 'fake-indexeddb';
import { createServer, createServerModuleRunner } from 'vite';
import { ESModulesEvaluator, type ModuleRunnerContext, ssrDynamicImportKey } from 'vite/module-runner';
import { type Backend, createBackend } from '../backend/server/backend';
import type { OfflineSyncDetail } from '../src/core/offline/replay';
import { type Scope, SimulatedTime } from './simulated-time';

type App = typeof import('./app');

const ADDRESS = 'http://127.0.0.1:5180';

/** One open page of the app: a launch, or a second tab. It has modules, timers and events of its own. */
export interface Page {
  /** Does something in the page while the clock runs. */
  run<T>(work: (app: App) => Promise<T>): Promise<T>;
  /** Begins something and leaves it. */
  start(work: (app: App) => Promise<unknown>): void;
  /** What the user was told could not be saved. */
  told: OfflineSyncDetail['unsaved'];
  /** Whether an interface stands that can tell the user. */
  hears: boolean;
  /** The bodies of all requests that have left it. */
  sent: string[];
  /** Ends it at once, as when the phone clears its memory. */
  close(): void;
}

interface PageScope extends Scope {
  window: EventTarget;
  document: EventTarget & { visibilityState: string };
  sent: string[];
  end: AbortController;
}

/** Trouble with the requests whose method and path match. */
export interface Fault {
  match: string;
  times: number;
  status?: number;
  drop?: 'before' | 'after' | 'silent';
  /** They take so long on their way to the backend. */
  lateMs?: number;
}

export interface Phone {
  backend: Backend;
  time: SimulatedTime<PageScope>;
  openPage(): Promise<Page>;
  /**
   * "none": the phone knows that it has no network; "dead": it believes to have one, and no request gets out;
   * "slow": each answer takes 4 s.
   */
  setNetwork(network: 'good' | 'none' | 'dead' | 'slow'): void;
  /** Whether local storage takes anything more. */
  setFull(full: boolean): void;
  /** Asks the backend for trouble: see backend/server/local/faults.ts. */
  fault(asked: Fault | null): Promise<void>;
  /** Ends every page and forgets everything that was kept on the phone. */
  wipe(): void;
  end(): Promise<void>;
}

/** The app's real modules and request chain on a phone of which only the clock, the network and the stores are made up. */
export async function createPhone(start = Date.parse('2027-01-04T18:00:00Z')): Promise<Phone> {
  const time = new SimulatedTime<PageScope>(start);
  const backend = await createBackend({ demo: true, clock: () => time.now });
  const vite = await createServer({
    configFile: false,
    logLevel: 'error',
    appType: 'custom',
    server: { middlewareMode: true, hmr: false, ws: false, watch: null },
    optimizeDeps: { noDiscovery: true },
  });
  const pages = new Set<PageScope>();
  const kept = new Map<string, string>();
  let network: Parameters<Phone['setNetwork']>[0] = 'good';
  let full = false;
  let silence: { match: RegExp; times: number; lateMs?: number } | null = null;

  const handled = (sent: Request) => time.outside(() => backend.handle(sent));

  /** Requests that never reach the backend, or late. Those without an answer are no work to wait for: the clock runs on. */
  function swallowed(sent: Request): Promise<Response> | null {
    if (network === 'none') return Promise.reject(new TypeError('Failed to fetch'));
    const silent = silence?.match.test(`${sent.method} ${new URL(sent.url).pathname}`) ? silence : null;
    if (silent && (silent.times -= 1) === 0) silence = null;
    const late = silent?.lateMs;
    if (late) return new Promise((arrive) => setTimeout(arrive, late)).then(() => handled(sent));
    return network === 'dead' || silent ? new Promise(() => {}) : null;
  }

  const request: typeof fetch = (input, init) => {
    const page = time.scope.getStore()!;
    if (page.closed) return new Promise(() => {});
    const sent = new Request(input instanceof Request ? input : new URL(input, ADDRESS), init);
    if (typeof init?.body === 'string' && network !== 'none') page.sent.push(init.body);
    const arrival = new Promise((resolve) => (network === 'slow' ? setTimeout(resolve, 4_000) : resolve(null)));
    const answer = swallowed(sent) ?? handled(sent).then((it) => arrival.then(() => it));
    return new Promise((resolve, reject) => {
      // Not the signal of `sent`: it follows this one only until it is collected as garbage.
      const signal = init?.signal;
      const cancel = () => reject(signal?.reason);
      signal?.addEventListener('abort', cancel);
      if (signal?.aborted) cancel();
      // A page that is gone hears of nothing any more.
      answer.then(
        (response) => page.closed || resolve(response),
        (error) => page.closed || reject(error),
      );
    });
  };

  const methods = Object.create({
    getItem: (key: string) => kept.get(key) ?? null,
    setItem(key: string, value: string) {
      if (full) throw new DOMException('no room', 'QuotaExceededError');
      tellOthers(key, () => kept.set(key, value));
    },
    removeItem: (key: string) => kept.has(key) && tellOthers(key, () => kept.delete(key)),
    clear: () => tellOthers(null, () => kept.clear()),
  }) as Storage;
  // The app also lists what is kept, as Object.keys does.
  const storage = new Proxy(methods, {
    ownKeys: () => [...kept.keys()],
    getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
  });
  function tellOthers(key: string | null, change: () => void): void {
    change();
    for (const page of pages) {
      if (page === time.scope.getStore()) continue;
      time.scope.run(page, () => page.window.dispatchEvent(Object.assign(new Event('storage'), { key })));
    }
  }

  const waiting = new Map<string, Promise<unknown>>();
  const holders = new Map<string, PageScope>();
  const locks = {
    query: async () => ({ held: [...holders].filter(([, page]) => !page.closed).map(([name]) => ({ name })) }),
    request<T>(name: string, work: () => Promise<T>): Promise<T> {
      const page = time.scope.getStore()!;
      if (page.closed) return new Promise(() => {});
      const ended = new Promise((resolve) => page.end.signal.addEventListener('abort', resolve));
      const previous = waiting.get(name) ?? Promise.resolve();
      const turn = previous.then(() => {
        if (page.closed) return new Promise<T>(() => {});
        holders.set(name, page);
        return work().finally(() => holders.delete(name));
      });
      // The next one's turn comes after this work, or after the end of its page.
      const over = () => Promise.race([turn.catch(() => undefined), ended]);
      waiting.set(name, previous.then(over));
      return turn;
    },
  };

  const inPage = <T>(value: (page: PageScope) => T, elsewhere?: unknown): PropertyDescriptor => ({
    configurable: true,
    get: () => {
      const page = time.scope.getStore();
      return page ? value(page) : elsewhere;
    },
  });
  const before: PropertyDescriptorMap = Object.getOwnPropertyDescriptors(globalThis);
  const stubs: Record<string, PropertyDescriptor> = {
    window: inPage((page) => page.window),
    document: inPage((page) => page.document),
    navigator: inPage(() => ({ onLine: network !== 'none', locks, userAgent: 'simulated phone' })),
    localStorage: inPage(() => storage),
    fetch: inPage(() => request, fetch),
    WebSocket: inPage(() => class {}),
    BroadcastChannel: inPage(() => undefined, BroadcastChannel),
  };
  Object.defineProperties(globalThis, stubs);
  const { transaction } = IDBDatabase.prototype;
  IDBDatabase.prototype.transaction = function (...asked) {
    if (time.scope.getStore()?.closed) throw new DOMException('The page is gone', 'InvalidStateError');
    return transaction.apply(this, asked);
  };
  time.install();

  function close(page: PageScope): void {
    page.closed = true;
    page.end.abort();
    pages.delete(page);
  }

  return {
    backend,
    time,
    async openPage() {
      const page: PageScope = {
        closed: false,
        window: new EventTarget(),
        document: Object.assign(new EventTarget(), { visibilityState: 'visible' }),
        sent: [],
        end: new AbortController(),
      };
      setMaxListeners(0, page.end.signal);
      pages.add(page);
      const told: Page['told'] = [];
      page.window.addEventListener('offline-sync', (event) => {
        if (!handle.hears) return;
        event.preventDefault();
        told.push(...(event as CustomEvent<OfflineSyncDetail>).detail.unsaved);
      });
      const evaluator = new CodeOfPage(time);
      const options = { hmr: false, sourcemapInterceptor: false, evaluator } as const;
      const runner = createServerModuleRunner(vite.environments.ssr, options);
      page.end.signal.addEventListener('abort', () => void runner.close());
      const app = await time.scope.run(page, () => runner.import<App>('/testing/app.ts'));
      const handle: Page = {
        told,
        hears: true,
        sent: page.sent,
        run: (work) => time.until(time.scope.run(page, () => work(app))),
        start: (work) => void time.scope.run(page, () => work(app)).catch(() => undefined),
        close: () => close(page),
      };
      return handle;
    },
    setNetwork(next) {
      const event = network === 'none' ? 'online' : next === 'none' ? 'offline' : null;
      const changed = (network === 'none') !== (next === 'none');
      network = next;
      if (!event || !changed) return;
      for (const page of pages) time.scope.run(page, () => page.window.dispatchEvent(new Event(event)));
    },
    setFull: (now) => void (full = now),
    async fault(asked) {
      if (!asked) silence = null;
      if (asked?.drop === 'silent' || asked?.lateMs) {
        silence = { match: new RegExp(asked.match), times: asked.times, lateMs: asked.lateMs };
        return;
      }
      const method = asked ? 'PUT' : 'DELETE';
      const body = asked && JSON.stringify(asked);
      await backend.handle(new Request(`${ADDRESS}/local/faults`, { method, body }));
    },
    wipe() {
      pages.forEach(close);
      kept.clear();
      globalThis.indexedDB = new IDBFactory();
    },
    async end() {
      pages.forEach(close);
      time.uninstall();
      IDBDatabase.prototype.transaction = transaction;
      for (const name of Object.keys(stubs)) {
        Reflect.deleteProperty(globalThis, name);
        if (before[name]) Object.defineProperty(globalThis, name, before[name]);
      }
      await vite.close();
      await backend.close();
    },
  };
}

/** Lets the clock stand still while a page loads more of its code. */
class CodeOfPage extends ESModulesEvaluator {
  constructor(private readonly time: SimulatedTime<PageScope>) {
    super();
  }

  override runInlinedModule(context: ModuleRunnerContext, code: string): Promise<unknown> {
    const load = context[ssrDynamicImportKey];
    const held = { ...context, [ssrDynamicImportKey]: (id: string) => this.time.hold(() => load(id)) };
    return super.runInlinedModule(held, code);
  }
}
