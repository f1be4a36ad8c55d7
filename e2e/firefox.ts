/*
 * Lets the journeys run in an installed Firefox by reaching beneath the public interface of
 * playwright-core. The session that the driver uses for its own commands is looked up from a
 * browser or page, and then serves to skip one command, to send touches with several fingers and
 * to hold back an answer. This rests on internal names of the driver, so an upgrade of
 * playwright-core can break it without any type error.
 */
import { on, type EventEmitter } from 'node:events';
import { firefox, type Browser, type BrowserContext, type Page, type Route } from 'playwright-core';

/** With this setting, the journeys run in Firefox: the path of its program. */
export const FIREFOX = process.env.FIREFOX_PATH;

export type Place = [x: number, y: number];

interface Session extends EventEmitter {
  sessionId: string;
  send: (method: string, params: object) => Promise<unknown>;
}

interface Answer {
  intercepts?: string[];
  request: { request: string; method: string };
}

/** What the driver itself sends with. */
function sessionOf(thing: Browser | Page): Session {
  const { toImpl } = (thing as unknown as { _connection: { toImpl: (of: unknown) => any } })._connection;
  const { _browserSession, delegate } = toImpl(thing);
  return _browserSession ?? delegate._session;
}

/** Debian's own, whose protocol lacks one command that its driver always sends: that for light or dark. */
export async function openFirefox(): Promise<Browser> {
  const firefoxUserPrefs = { 'media.navigator.streams.fake': true, 'media.navigator.permission.disabled': true };
  const browser = await firefox.launch({ channel: 'moz-firefox', executablePath: FIREFOX, firefoxUserPrefs });
  // Replacing the method on the prototype reaches the sessions of later pages too, not just the
  // browser's own.
  const sessions = Object.getPrototypeOf(sessionOf(browser)) as Session;
  const { send } = sessions;
  // A plain function, since the original needs the session it was called on as its this.
  sessions.send = async function (method, params) {
    return method === 'emulation.setMediaFeaturesOverride' ? {} : send.call(this, method, params);
  };
  return browser;
}

/** Fills in fields as the user's keyboard does: React doesn't hear of what the driver itself puts there. */
export async function typeAsUsersDo(context: BrowserContext): Promise<void> {
  await context.addInitScript(() => {
    const insert = (text: string) => void document.execCommand('insertText', false, text);
    // The getter hands out this version, and the empty setter swallows the driver's attempt to put
    // its own in place.
    Object.defineProperty(window, '__pw_bidiInsertText', { get: () => insert, set() {} });
  });
}

export async function touchInFirefox(page: Page, moments: Place[][]): Promise<void> {
  const session = sessionOf(page);
  const pause = { type: 'pause' };
  // The last moment sets the number of fingers, so it must list them all. Every moment gives each
  // finger two actions, which keeps them in step. For [[a], [a, b]], the first finger moves,
  // presses, moves, pauses and lifts; the second pauses twice, moves, presses and lifts.
  const actions = moments.at(-1)!.map((_, finger) => {
    const first = moments.findIndex((places) => finger in places);
    const way = moments.flatMap((places, i) => {
      const [x, y] = places[finger] ?? [];
      const move = x === undefined ? pause : { type: 'pointerMove', x: Math.round(x), y: Math.round(y!) };
      return [move, i === first ? { type: 'pointerDown', button: 0 } : pause];
    });
    const parameters = { pointerType: 'touch' };
    return { type: 'pointer', id: `finger ${finger}`, parameters, actions: [...way, { type: 'pointerUp', button: 0 }] };
  });
  await session.send('input.performActions', { context: session.sessionId, actions });
}

/** Lets a request go, and holds its answer back; gives what loses that. */
export async function holdAnswer(route: Route): Promise<() => Promise<unknown>> {
  const asked = route.request();
  const session = sessionOf(asked.frame().page());
  const { intercept } = (await session.send('network.addIntercept', {
    phases: ['responseStarted'],
    contexts: [session.sessionId],
    urlPatterns: [{ type: 'pattern', pathname: new URL(asked.url()).pathname }],
  })) as { intercept: string };
  // Interception and listening both begin before the request goes on, or a quick answer could slip
  // past.
  const answers = on(session, 'network.responseStarted') as AsyncIterable<[Answer]>;
  await route.continue();
  for await (const [{ intercepts, request }] of answers) {
    if (!intercepts?.includes(intercept)) continue;
    if (request.method === asked.method()) {
      await session.send('network.removeIntercept', { intercept });
      return () => session.send('network.failRequest', request);
    }
    // Another method on the same path, such as a preflight, is let through, or the page would hang
    // on it.
    await session.send('network.continueResponse', request);
  }
  throw new Error('The page has gone.');
}
