/*
 * Runs the built app in WebKit's MiniBrowser on a virtual screen, starting and ending the browser
 * three times over the same storage to see that a chosen photo survives. No driver steers the
 * page: `use` is turned into source text, written to a script that the page loads, and reports
 * through the console, which `live` reads from the browser's stderr. PASS lines are passed on, END
 * closes one life, and an error or an early end stops the whole run with exit code 1. The screen,
 * the app and the emptied storage must be ready before the first life.
 */
import { spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { resolve } from 'node:path';
import { createInterface } from 'node:readline';
import { setTimeout as sleep } from 'node:timers/promises';
import type { TestProject } from 'vitest/node';
import { moveDate } from './move-date';
import startApp from './setup';

/**
 * What a student does between two ends of the app: iPhones end it by themselves, often behind the camera. This runs in the
 * page, which has nothing but its lines.
 */
async function use(start: number): Promise<void> {
  // Looks up to 600 times, 100 ms apart, so for about a minute. Anything falsy means "not yet",
  // including the width 0 of a picture that hasn't loaded.
  async function until<T>(what: string, look: () => T): Promise<NonNullable<T>> {
    for (let tries = 0; tries < 600; tries++) {
      // The script runs from the head, where the body doesn't exist yet.
      const found = document.body ? look() : null;
      if (found) return found;
      await new Promise((next) => setTimeout(next, 100));
    }
    throw new Error(`waited in vain for ${what}`);
  }
  const see = <T extends Element>(selector: string) => until(selector, () => document.querySelector<T>(selector));
  const read = (text: string) => until(text, () => document.body.innerText.includes(text));
  const visit = (path: string) => dispatchEvent(new CustomEvent('appli:aller', { detail: path }));
  /** What is called so and lies on top. */
  const find = <T extends HTMLElement>(name: string) =>
    until(name, () => {
      // With a modal dialog open, only the last one in the document is searched, so a button of
      // the same name behind it isn't tapped.
      const top = [...document.querySelectorAll('dialog:modal')].at(-1) ?? document;
      const named = (one: T) => (one.ariaLabel || one.innerText).includes(name) && one.checkVisibility();
      return [...top.querySelectorAll<T>('button, a, label')].find(named);
    });
  const tap = async (name: string) => (await find(name)).click();
  async function write(selector: string, text: string) {
    (await see<HTMLInputElement>(selector)).focus();
    // Inserts the text as an edit at the focus, which fires the input events the app listens to;
    // setting value would not.
    document.execCommand('insertText', false, text);
  }
  const seePhoto = () =>
    until('the photo', () => document.querySelector<HTMLImageElement>('form li img')?.naturalWidth);

  async function openMenus() {
    await write('input[type=email]', 'eleve@nuvrel.test');
    await write('input[type=password]', 'nuvrel-demo');
    await tap('Se connecter');
    await see('main details nav a');
    for (const link of document.querySelectorAll('main nav a')) {
      const path = link.getAttribute('href')!;
      // Kept from before the change of page: a new title, a heading and no spinner together tell
      // that the new page has replaced the old one.
      const before = document.title;
      visit(path);
      const page = await until(path, () => {
        const main = document.querySelector('main')!;
        const isThere = document.title !== before && main.querySelector('h1') && !main.querySelector('.animate-spin');
        return isThere ? main : null;
      });
      const trouble = page.querySelector<HTMLElement>('[role=alert], :has(> .lucide-wifi-off)');
      if (trouble) throw new Error(`${path}: ${trouble.innerText}`);
    }
  }

  async function choosePhoto() {
    visit('/my-homework');
    const picture = await new Promise<Blob | null>((made) => document.createElement('canvas').toBlob(made));
    const gallery = new DataTransfer();
    gallery.items.add(new File([picture!], 'page.png', { type: 'image/png' }));
    const field = (await find<HTMLLabelElement>('Joindre ton devoir')).control as HTMLInputElement;
    // A script can't choose a file through the system's dialog, but it may assign a FileList, and
    // a DataTransfer provides one. The change event has to be sent by hand, as the assignment
    // fires none.
    field.files = gallery.files;
    field.dispatchEvent(new Event('change', { bubbles: true }));
    await seePhoto();
    for (const choice of document.querySelectorAll('fieldset:has(> legend)')) {
      // Compares the lower edge of the group with that of its last child. A gap of 1 pixel is
      // allowed for rounding; 12 would fail.
      const [end, endOfAnswers] = [choice, choice.lastElementChild!].map((one) => one.getBoundingClientRect().bottom);
      if (end! - endOfAnswers! > 1) throw new Error(`There is empty room below “${choice.textContent}”.`);
    }
  }

  async function findPhotoAgain() {
    await see('nav');
    visit('/my-homework');
    await tap('Pages pas encore envoyées');
    await seePhoto();
  }

  async function handIn() {
    await tap('Langue arabe');
    await tap('Envoyer le devoir');
    await read('Devoir envoyé à ton professeur ✅ (1 fichier)');
  }

  async function readBook() {
    visit('/my-books');
    await tap('Lire');
    await until('ink on a page', () => {
      const page = document.querySelector<HTMLCanvasElement>('dialog canvas');
      const data = page?.getContext('2d')!.getImageData(0, 0, page.width, page.height).data;
      // A canvas not yet drawn on is all zeros, which would pass for black. The fourth value, the
      // opacity, must therefore be above 0 as well.
      return data?.some((value, i) => i % 4 === 0 && value < 128 && data[i + 3]! > 0);
    });
  }

  localStorage.setItem('appli_langue', 'fr');
  // Start 0 opens the menus and picks the photo, start 1 only finds it again, start 2 finds it,
  // hands it in and then reads a book.
  for (const step of [[openMenus, choosePhoto], [findPhotoAgain], [findPhotoAgain, handIn, readBook]][start]!) {
    await step();
    console.log(`PASS ${step.name}`);
  }
  console.log('END');
}

/** The program of a Debian package; undefined where that isn't installed. */
function programOf(name: string, program: string): string | undefined {
  // For a package that isn't installed the list is empty, and without dpkg stdout is null; neither
  // holds a matching path, so the result is undefined.
  const files = String(spawnSync('dpkg', ['-L', name]).stdout).split('\n');
  return files.find((file) => file.endsWith(`/${program}`) && existsSync(file));
}

/**
 * The return type never lets TypeScript take both programs as found after the check below. Exiting
 * also runs the handlers that stop the screen and the browser.
 */
function fail(why: string): never {
  console.error(why);
  process.exit(1);
}

const webkit = programOf('libwebkit2gtk-4.1-0', 'MiniBrowser');
const xvfb = programOf('xvfb', 'Xvfb');
if (!webkit || !xvfb) fail('It needs two Debian packages: sudo apt install libwebkit2gtk-4.1-0 xvfb');
/**
 * Xvfb picks a free display by itself and writes its number to descriptor 1, its stdout.
 */
const screen = spawn(xvfb, ['-displayfd', '1'], { stdio: ['ignore', 'pipe', 'ignore'] });
process.on('exit', () => screen.kill());
/**
 * The number comes when the screen is ready, so the browser can't start too early.
 */
const [display] = await once(screen.stdout, 'data');

const app: Record<string, unknown> = {};
/**
 * Stands in for the test runner's project: what startApp provides, such as address and ahead,
 * lands in app for `live` to use.
 */
const provide = (name: string, value: unknown) => (app[name] = value);
await startApp({ provide } as unknown as TestProject);
const built = '.cache/e2e';
const page = readFileSync(`${built}/index.html`, 'utf8');
// First in the head, so that the moved date and the steps are in place before the app's own
// scripts run.
writeFileSync(`${built}/index.html`, page.replace('<head>', '<head><script src="/user.js"></script>'));

const memory = resolve('.cache/safari');
// Emptied once per run and not between the lives, since the second and third need what the first
// one stored.
rmSync(memory, { recursive: true, force: true });
for (const start of [0, 1, 2]) await live(start);
process.exit();

/** From a start of the app to its end. */
async function live(start: number): Promise<void> {
  // The loader of TypeScript names functions by a function of its own.
  const lines = `const __name = (f) => f; (${moveDate})(${app.ahead}); (${use})(${start});`;
  // Functions go in as their source text, so `use` can reach nothing outside itself but its
  // argument. The script is written anew for each life, with that life's number.
  writeFileSync(`${built}/user.js`, lines);
  const phone = spawn(webkit!, ['--enable-write-console-messages-to-stdout=true', String(app.address)], {
    stdio: ['ignore', 'ignore', 'pipe'],
    env: { ...process.env, DISPLAY: `:${String(display).trim()}`, XDG_DATA_HOME: memory, XDG_CACHE_HOME: memory },
  });
  process.on('exit', () => phone.kill());
  for await (const line of createInterface(phone.stderr)) {
    // Errors that begin with "Fetch API" are let pass; any other script or security error ends the
    // run.
    const [, trouble] = /CONSOLE (?:JS|SECURITY) ERROR (?!Fetch API)(.*)/.exec(line) ?? [];
    if (trouble) fail(`FAIL ${trouble}`);
    const [, said] = /CONSOLE LOG (PASS .*|END)$/.exec(line) ?? [];
    if (said === 'END') {
      await sleep(2000); // not in the very moment in which something is being kept
      phone.kill();
      // The next life opens the same storage, so this browser must be gone first.
      await once(phone, 'exit');
      return;
    }
    if (said) console.log(said);
  }
  fail('FAIL The browser has ended by itself.');
}
