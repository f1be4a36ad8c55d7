/*
 * Checks which addresses open in the viewer, which carry a share code and how a download address
 * is formed. The module is loaded once under stubbed settings, and the tables of cases then run
 * against that copy.
 */
import { beforeAll, expect, it, vi } from 'vitest';

const BACKEND = 'https://data.nuvrel.test';
/**
 * Only the type is imported here; a static import of the module would load it before the stubs are
 * set.
 */
let address: typeof import('./document-address');

beforeAll(async () => {
  vi.stubEnv('MODE', 'production');
  vi.stubEnv('VITE_BACKEND_URL', BACKEND);
  vi.stubEnv('VITE_SHARE_LINK_HOSTS', 'files.test, www.files.test');
  vi.stubEnv('VITE_SHORT_SHARE_LINK_HOSTS', 'f.test');
  vi.resetModules();
  address = await import('./document-address');
  vi.unstubAllEnvs();
});

// The path and the host decide, not the query. The javascript: case ends in .pdf too, so its false
// rests on webAddress refusing it.
it.each([
  ['https://elsewhere.test/Livre.PDF?page=2#fin', true],
  [`${BACKEND}/storage/v1/object/public/book-files/livre`, true],
  [`${BACKEND}/storage/v1/object/sign/book-files/livre?token=x`, true],
  [`${BACKEND}/storage/v1/object/public/book-covers/livre.png`, false],
  [`https://elsewhere.test/?from=${BACKEND}/storage/v1/object/public/book-files/livre`, false],
  [`${BACKEND}.elsewhere.test/storage/v1/object/public/book-files/livre`, false],
  ['https://elsewhere.test/livre?name=a.pdf', false],
  ['javascript:alert(1)//.pdf', false],
  [null, false],
])('%s opens in the viewer: %s', (url, expected) => {
  expect(address.opensInViewer(url)).toBe(expected);
});

// The host matches in either case, but the code keeps its capitals.
it.each([
  ['https://files.test/show?code=aB-9_', 'aB-9_'],
  ['https://F.test/aB9/', 'aB9'],
  ['https://files.test/show?code=a.b', null],
  ['https://f.test/a/b', null],
  ['https://elsewhere.test/show?code=aB9', null],
  ['no address', null],
])('%s shares %s', (url, code) => {
  expect(address.shareLinkCode(url)).toBe(code);
});

it.each([
  [`${BACKEND}/storage/v1/object/public/book-files/a.pdf`, '?download='],
  [`${BACKEND}/storage/v1/object/sign/corrections/a.pdf?token=x`, '&download='],
  ['https://elsewhere.test/storage/v1/object/a.pdf', ''],
])('%s is saved with "%s"', (url, flag) => {
  expect(address.withDownloadFlag(url)).toBe(url + flag);
});
