import { createHash } from 'node:crypto';
import type { Plugin } from 'vite';
// With their endings, as the bundler's own configuration needs them; neither imports anything.
import { SIGN_IN_KEY } from '../src/core/device-storage.ts';
import { LANGUES_APPLI, type Langue, LOCALES_INTL } from '../src/l10n/langue.ts';

type Bundle = NonNullable<Parameters<Extract<Plugin['transformIndexHtml'], (...args: never) => unknown>>[1]['bundle']>;

/** What `preparerAppli` loads. */
const SHELL = ['app-shell', 'signed-in'];
const FONTS = ['commissioner-latin-wght', 'vazirmatn-arabic-wght'];
const FONTS_OF: Partial<Record<Langue, string>> = { ru: 'commissioner-cyrillic-wght' };

/**
 * A script for the page's head. Where somebody is signed in, it asks for the shell's code, texts and fonts beside the
 * main file, which would do so only after its own arrival; and while they come it writes a first date, which takes a
 * cheap phone an eighth of a second. Before that, Safari before 16.4, which can't read the app's code, gets a page that
 * says so: look-behind is one of the things that it doesn't know.
 *
 * A browser that brings back a closed page takes it from its own store, whatever its age. The files that it names may be
 * gone since: it is loaded anew, and again as long as a new release is still being copied.
 */
export function earlyStart(bundle: Bundle): string {
  const files = Object.values(bundle);
  const chunks = files.filter((file) => file.type === 'chunk');
  const withImports = (names: string[], found = new Set<string>()) => {
    for (const chunk of chunks.filter(({ fileName }) => names.includes(fileName) && !found.has(fileName))) {
      found.add(chunk.fileName);
      withImports(chunk.imports, found);
    }
    return found;
  };
  const named = (names: string[]) => chunks.filter(({ name }) => names.includes(name)).map(({ fileName }) => fileName);
  const main = withImports(chunks.filter(({ isEntry }) => isEntry).map(({ fileName }) => fileName));
  const shell = [...withImports(named(SHELL))].filter((fileName) => !main.has(fileName));
  const fonts = (start: string) => files.map(({ fileName }) => fileName).filter((name) => name.includes(`/${start}`));
  const of = Object.fromEntries(
    LANGUES_APPLI.map((langue) => [
      langue,
      [LOCALES_INTL[langue], ...named([`textes-${langue}`]), ...(FONTS_OF[langue] ? fonts(FONTS_OF[langue]) : [])],
    ]),
  );
  return `try { RegExp('(?<!a)'); } catch { location.replace('/web-view.html'); }
addEventListener('error', ({ target }) => {
  if (target === window || !target.matches('script, [rel=stylesheet]') || document.querySelector('#racine > *')) return;
  const [{ type }] = performance.getEntriesByType('navigation');
  setTimeout(() => location.reload(), type === 'reload' ? 10000 : 0);
}, true);
try {
  const [locale, ...own] = localStorage.getItem(${JSON.stringify(SIGN_IN_KEY)}) ? ${JSON.stringify(of)}[localStorage.getItem('appli_langue')] : [];
  for (const file of locale ? [...own, ...${JSON.stringify([...shell, ...FONTS.flatMap(fonts)])}] : []) {
    const link = document.createElement('link');
    if (file.endsWith('.js')) link.rel = 'modulepreload';
    else Object.assign(link, { rel: 'preload', as: 'font', type: 'font/woff2' });
    link.crossOrigin = '';
    link.href = '/' + file;
    document.head.append(link);
  }
  if (locale) new Intl.DateTimeFormat(locale, { weekday: 'short', day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' }).format();
} catch {}`;
}

/** How the page's policy names a script that stands in the page itself. */
export function hashOfScript(script: string): string {
  return `'sha256-${createHash('sha256').update(script).digest('base64')}'`;
}
