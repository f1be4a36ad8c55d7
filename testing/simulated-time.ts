import { AsyncLocalStorage } from 'node:async_hooks';

interface Timer {
  page: Scope;
  at: number;
  every: number | null;
  run: () => void;
}

/** What the code of one page sees as its own; outside of a page the real world goes on. */
export interface Scope {
  closed: boolean;
}

/**
 * A clock for the code of simulated pages: it stands still while anything is being done and jumps to the next timer
 * when all wait, so that a day takes milliseconds and every run goes the same way.
 */
export class SimulatedTime<S extends Scope> {
  readonly scope = new AsyncLocalStorage<S>();
  /** How far the phone's clock is ahead of the true time. */
  clockError = 0;
  #timers = new Map<number, Timer>();
  #lastId = 0;
  #busy = 0;
  #outside = 0;
  #real = { setTimeout, setInterval, clearTimeout, clearInterval, setImmediate, Date };

  constructor(public now: number) {}

  install(): void {
    const { scope } = this;
    const real = this.#real;
    const start = (every: boolean) => (run: () => void, ms?: number) => {
      const page = scope.getStore();
      if (!page) return every ? real.setInterval(run, ms) : real.setTimeout(run, ms);
      const id = (this.#lastId += 1);
      const delay = Math.max(1, ms ?? 0);
      const inPage = () => scope.run(page, run);
      this.#timers.set(id, { page, at: this.now + delay, every: every ? delay : null, run: inPage });
      return id;
    };
    const stop = (id: unknown) => {
      if (typeof id === 'number') this.#timers.delete(id);
      else real.clearTimeout(id as NodeJS.Timeout);
    };
    const now = () => (scope.getStore() ? this.now + this.clockError : real.Date.now());
    Object.assign(globalThis, {
      setTimeout: start(false),
      setInterval: start(true),
      clearTimeout: stop,
      clearInterval: stop,
      // The stored databases work in steps of setImmediate.
      setImmediate: (run: (...all: unknown[]) => void, ...all: unknown[]) => {
        this.#busy += 1;
        return real.setImmediate(() => {
          this.#busy -= 1;
          run(...all);
        });
      },
      Date: new Proxy(real.Date, {
        construct: (target, given: [], newTarget) =>
          Reflect.construct(target, given.length > 0 ? given : [now()], newTarget) as Date,
        get: (target, name) => (name === 'now' ? now : Reflect.get(target, name)),
      }),
    });
  }

  uninstall(): void {
    Object.assign(globalThis, this.#real);
  }

  /** Real work, such as the backend's, during which the clock stands still. */
  outside<T>(work: () => Promise<T>): Promise<T> {
    return this.hold(() => this.scope.exit(work));
  }

  /** The same for work that belongs to the page, such as the loading of its code. */
  async hold<T>(work: () => Promise<T>): Promise<T> {
    this.#outside += 1;
    try {
      return await work();
    } finally {
      this.#outside -= 1;
    }
  }

  /** Lets time go by until the work is done. */
  async until<T>(work: Promise<T>): Promise<T> {
    let done = false;
    const settled = () => (done = true);
    work.then(settled, settled);
    for (;;) {
      await this.#quiet();
      if (done) return work;
      if (!this.#fireNext(Infinity)) throw new Error('Everything waits, and no timer is left to end it');
    }
  }

  async pass(ms: number): Promise<void> {
    const end = this.now + ms;
    do await this.#quiet();
    while (this.#fireNext(end));
    this.now = end;
  }

  /** Lets work go on for a few steps, and leaves it in the middle. */
  async turns(count: number): Promise<void> {
    for (let i = 0; i < count;) {
      await new Promise((resolve) => this.#real.setImmediate(resolve));
      if (this.#outside === 0) i += 1; // how long the backend takes must not change the run
    }
  }

  #fireNext(end: number): boolean {
    let next: [number, Timer] | null = null;
    for (const entry of this.#timers) {
      if (entry[1].page.closed) this.#timers.delete(entry[0]);
      else if (!next || entry[1].at < next[1].at) next = entry;
    }
    if (!next || next[1].at > end) return false;
    const [id, timer] = next;
    this.now = Math.max(this.now, timer.at);
    if (timer.every === null) this.#timers.delete(id);
    else timer.at = this.now + timer.every;
    timer.run();
    return true;
  }

  /** Waits until nothing moves any more. */
  async #quiet(): Promise<void> {
    for (let still = 0; still < 3; still = this.#busy + this.#outside === 0 ? still + 1 : 0) {
      await new Promise((resolve) => this.#real.setImmediate(resolve));
    }
  }
}
