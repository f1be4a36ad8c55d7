import type { Page, Phone } from '../simulated-phone';
import type { Notice, Thread } from './written-work';

/** What the steps of one trial share. */
export interface Trial {
  phone: Phone;
  /** The category of all its rows. */
  run: string;
  /** What happened, step by step. */
  log: string[];
  threads: Thread[];
  notices: Notice[];
  pages: Page[];
  /** What each page, closed or not, has told the user. */
  told: Page['told'][];
  user: string | null;
  offline: boolean;
  /** Whether the backend may have refused a write. */
  refusing: boolean;
  /** A number that no other value of the trial has. */
  count: () => number;
  /** A whole number by chance, as is what `pick` takes. */
  below: (n: number) => number;
  pick: <T>(all: readonly T[]) => T;
  sql: <T>(text: string, params: unknown[]) => Promise<T[]>;
}

export function newTrial(phone: Phone, seed: number): Trial {
  const random = generator(seed);
  const below = (n: number) => Math.floor(random() * n);
  let counted = 0;
  return {
    phone,
    run: `trial-${seed}`,
    log: [],
    threads: [],
    notices: [],
    pages: [],
    told: [],
    user: null,
    offline: false,
    refusing: false,
    count: () => (counted += 1),
    below,
    pick: (all) => all[below(all.length)]!,
    sql: (text, params) => phone.backend.db.full((tx) => tx.query(text, params)),
  };
}

/** A new tab of the app, or the app after its end. */
export async function openPage({ phone, pages, told }: Trial): Promise<void> {
  const page = await phone.openPage();
  pages.push(page);
  told.push(page.told);
  await page.run(async ({ bootOfflineSync, createSignIn }) => {
    createSignIn(() => {}).start(); // renews refused tokens
    bootOfflineSync();
  });
}

/** Random numbers that are the same for the same seed. */
function generator(seed: number): () => number {
  let state = seed;
  return () => {
    state = (state + 0x6d2b79f5) | 0;
    let mixed = Math.imul(state ^ (state >>> 15), 1 | state);
    mixed = (mixed + Math.imul(mixed ^ (mixed >>> 7), 61 | mixed)) ^ mixed;
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 4_294_967_296;
  };
}
