/*
 * Renders a file link to static HTML and looks for a piece of its markup, to tell links that save
 * the file from links that open it in a tab.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, it, vi } from 'vitest';
import { BACKEND_URL } from '../settings';
import { LienFichier } from './stored-files';

// The app's client looks for one as soon as it is loaded.
vi.hoisted(() => vi.stubGlobal('WebSocket', class {}));

/**
 * Built on the backend's own address, which the last case lacks: there even a .docx gets no
 * download parameter.
 */
const stored = `${BACKEND_URL}/storage/v1/object/public/homework-submissions/a`;

it.each([
  [
    'is saved under its name: no browser shows it',
    `${stored}/1.docx`,
    'Leçon 3.docx',
    '?download=Le%C3%A7on%203.docx"',
  ],
  ['is saved: browsers read Arabic text as Latin letters', `${stored}/1.txt`, 'القراءة.txt', '.txt"'],
  ['opens in a tab', `${stored}/1.pdf`, 'Leçon 3.pdf', '/1.pdf" target="_blank"'],
  ['elsewhere on the web stays as it is', 'https://x.example/1.docx', 'Leçon 3.docx', '/1.docx" target="_blank"'],
])('a file %s', (_what, adresse, nom, link) => {
  expect(renderToStaticMarkup(<LienFichier adresse={adresse} nom={nom} />)).toContain(link);
});
