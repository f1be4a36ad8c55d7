import type { Locator, Page } from 'playwright-core';

/** A cheap phone on a passable network. */
const PHONE = { slowdown: 4, mbits: 10, latencyMs: 70 };

/** Slows a page down as the phone would, and hands over the developer tools that do it. */
export async function asOnAPhone(page: Page) {
  const devtools = await page.context().newCDPSession(page);
  const throughput = (PHONE.mbits * 1_000_000) / 8;
  await devtools.send('Network.enable');
  await devtools.send('Emulation.setCPUThrottlingRate', { rate: PHONE.slowdown });
  await devtools.send('Network.emulateNetworkConditions', {
    offline: false,
    latency: PHONE.latencyMs,
    downloadThroughput: throughput,
    uploadThroughput: throughput,
  });
  return devtools;
}

export function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1]!;
}

/** From a tap to the first frame that shows its answer: anything, or these words. */
export function answerMs(button: Locator, words = ''): Promise<number> {
  return button.evaluate(async (element: HTMLElement, awaited) => {
    const start = performance.now();
    element.click();
    do await new Promise(requestAnimationFrame);
    while (!document.body.textContent.includes(awaited));
    await new Promise((painted) => setTimeout(painted));
    return performance.now() - start;
  }, words);
}
