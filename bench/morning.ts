import type { Browser } from 'playwright-core';
import { bar, signIn } from '../e2e/phone';
import { answerMs, asOnAPhone, median } from './phone';

const STARTS = 5;
const OUTSIDE = ['rest', 'auth', 'storage', 'realtime', 'api'].map((part) => `*/${part}/*`);

interface Morning {
  /** Without network, and with one. */
  ms: number;
  onlineMs: number;
  /** How far the home's tiles moved after they were drawn, at most. */
  jump: number;
  tapMs: number;
}

/**
 * The app opened the next morning, its own files at hand as on a phone: how long until the lesson and the unread
 * notifications stand there, whether the tiles stay where they are, and how long a tap waits for its answer.
 */
export async function nextMorning(browser: Browser, address: string): Promise<Morning> {
  const context = await browser.newContext({ viewport: { width: 390, height: 844 }, locale: 'fr-FR' });
  const evening = await context.newPage();
  await evening.goto(address);
  await signIn(evening, 'eleve');
  await bar(evening).getByRole('button', { name: 'Planning' }).click();
  await evening.getByText('60 min').first().waitFor();
  await evening.waitForTimeout(1000);
  await evening.close();
  await context.addInitScript('globalThis.__name = (named) => named'); // what compiles this file calls it
  await context.addInitScript(watch);

  const starts = { offline: [] as number[], online: [] as number[] };
  let jump = 0;
  let page = evening;
  // The last one goes on without network.
  for (const network of Array.from({ length: STARTS }, () => ['online', 'offline'] as const).flat()) {
    if (!page.isClosed()) await page.close();
    page = await context.newPage();
    const devtools = await asOnAPhone(page);
    if (network === 'offline') await devtools.send('Network.setBlockedURLs', { urls: OUTSIDE });
    // Nothing else runs in the page until it has said so: looking for the lesson from outside would slow it down.
    const said = page.waitForEvent('console', (message) => message.text().startsWith('stands'));
    await page.goto(address, { waitUntil: 'commit' });
    const [, ms, moved] = (await said).text().split(' ').map(Number);
    starts[network].push(ms!);
    jump = Math.max(jump, moved!);
  }

  const taps: number[] = [];
  for (const section of ['Planning', 'Notifications', 'Accueil', 'Planning', 'Support', 'Accueil']) {
    taps.push(await answerMs(bar(page).getByRole('button', { name: section })));
    await page.waitForTimeout(300);
  }
  await context.close();
  return { ms: median(starts.offline), onlineMs: median(starts.online), jump, tapMs: median(taps) };
}

/** Runs in the page, twenty hours later: says when all stands there, and two seconds on how far the tiles have moved. */
function watch(): void {
  const now = Date.now.bind(Date);
  Date.now = () => now() + 20 * 3_600_000;
  window.Date = new Proxy(Date, {
    construct: (date, given: []) => (given.length > 0 ? new date(...given) : new date(Date.now())),
  });
  let first: number | undefined;
  let moved = 0;
  let stands = 0;
  const looking = setInterval(() => {
    const top = document.querySelector('main nav')?.getBoundingClientRect().top;
    first ??= top;
    moved = Math.max(moved, Math.abs((top ?? 0) - (first ?? 0)));
    if (!stands || performance.now() < stands + 2_000) return;
    clearInterval(looking);
    const [page] = performance.getEntriesByType('navigation') as PerformanceNavigationTiming[];
    console.log('stands', stands - page!.responseStart, Math.round(moved)); // the page itself was at hand
  }, 100);
  new MutationObserver((_, observer) => {
    const text = document.body?.textContent ?? '';
    if (!text.includes('avec Ahmad Mansour') || !text.includes('Notifications (')) return;
    observer.disconnect();
    // The next frame has painted it.
    requestAnimationFrame(() =>
      setTimeout(() => {
        stands = performance.now();
      }),
    );
  }).observe(document, { childList: true, subtree: true, characterData: true });
}
