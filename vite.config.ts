import { createReadStream } from 'node:fs';
import tailwindcss from '@tailwindcss/vite';
import react from '@vitejs/plugin-react';
import pdf from 'pdfjs-dist/package.json' with { type: 'json' };
import { defineConfig, loadEnv, type Plugin } from 'vite';
import { earlyStart, hashOfScript } from './scripts/early-start.ts';
import { frenchSpaces } from './scripts/french-spaces.ts';

/** Without these the app would be built all the same, and nobody could sign in. */
const NEEDED = ['VITE_BACKEND_URL', 'VITE_BACKEND_PUBLIC_KEY', 'VITE_STAFF_SITE_URL'];

function settingsNeeded(): Plugin {
  return {
    name: 'settings-needed',
    apply: 'build',
    config(_, { mode }) {
      if (mode !== 'production') return;
      const env = loadEnv(mode, process.cwd());
      const missing = NEEDED.filter((name) => !env[name]);
      if (missing.length > 0) {
        throw new Error(
          `Missing: ${missing.join(', ')}. GOING-LIVE.md says what these settings hold, and where they stand.`,
        );
      }
      // The service shows both keys side by side, and the app would work with either.
      const key = env.VITE_BACKEND_PUBLIC_KEY!;
      if (/secret|service_role/.test(key + Buffer.from(key.split('.')[1] ?? '', 'base64url').toString())) {
        throw new Error(
          'VITE_BACKEND_PUBLIC_KEY holds the secret key: whoever opens the app could read and change all.',
        );
      }
    },
  };
}

/** What the built page may load and reach: itself, the backend, the staff site, and pictures from the web. */
function contentSecurityPolicy(): Plugin {
  let origins: string[] = [];
  return {
    name: 'content-security-policy',
    apply: 'build',
    config(_, { mode }) {
      const env = mode === 'production' ? loadEnv(mode, process.cwd()) : {}; // as in src/settings.ts
      const backend = env.VITE_BACKEND_URL && new URL(env.VITE_BACKEND_URL).origin;
      const site = env.VITE_STAFF_SITE_URL && new URL(env.VITE_STAFF_SITE_URL).origin;
      origins = [backend, backend?.replace(/^http/, 'ws'), site].filter((origin) => origin !== undefined);
    },
    transformIndexHtml: (_, { bundle = {} }) => [
      {
        tag: 'meta',
        injectTo: 'head-prepend',
        attrs: {
          'http-equiv': 'Content-Security-Policy',
          content: [
            "default-src 'self'",
            `script-src 'self' 'wasm-unsafe-eval' ${hashOfScript(earlyStart(bundle))}`, // the decoders of scanned PDF pages
            "style-src 'self' 'unsafe-inline'",
            "img-src 'self' data: blob: https:",
            ["connect-src 'self'", ...origins].join(' '),
            "object-src 'none'",
            "base-uri 'none'",
            "form-action 'none'",
            "frame-src 'none'",
          ].join('; '),
        },
      },
    ],
  };
}

/** Most users read French: its texts come beside the app's code. It would only ask for them after its own arrival. */
function preloadFrench(): Plugin {
  return {
    name: 'preload-french',
    apply: 'build',
    transformIndexHtml: (_, { bundle = {} }) =>
      Object.values(bundle)
        .filter((file) => file.type === 'chunk' && file.name === 'textes-fr')
        .map(({ fileName }) => ({
          tag: 'link',
          attrs: { rel: 'modulepreload', crossorigin: true, href: `/${fileName}` },
        })),
  };
}

/** Before the style sheet, for which a script below it would wait. */
function startEarly(): Plugin {
  return {
    name: 'start-early',
    apply: 'build',
    transformIndexHtml: (html, { bundle = {} }) =>
      html.replace('<title>', () => `<script>${earlyStart(bundle)}</script>\n    <title>`),
  };
}

/** While developing, the worker of the PDF renderer goes out as it is: treated as source, it takes seconds to start. */
function untouchedPdfWorker(): Plugin {
  const worker = 'node_modules/pdfjs-dist/legacy/build/pdf.worker.min.mjs';
  return {
    name: 'untouched-pdf-worker',
    configureServer({ middlewares }) {
      middlewares.use((request, response, next) => {
        if (request.url !== `/${worker}`) return next();
        response.setHeader('content-type', 'text/javascript');
        createReadStream(worker).pipe(response);
      });
    },
  };
}

export default defineConfig({
  plugins: [
    react(),
    tailwindcss(),
    frenchSpaces(),
    preloadFrench(),
    startEarly(),
    settingsNeeded(),
    contentSecurityPolicy(),
    untouchedPdfWorker(),
  ],
  build: {
    // The oldest web view that the app runs in; the style sheet needs it. It has neither URL.canParse nor AbortSignal.any.
    target: 'chrome111',
    cssTarget: ['chrome111', 'safari16.4', 'firefox128'], // Safari knows some of it only by names of its own
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 2000,
    rolldownOptions: {
      output: {
        assetFileNames: ({ names: [name = ''] }) => {
          // The PDF renderer asks for its files by name, all in one folder: its version is in the folder's name.
          if (/\.(wasm|bcmap)$/.test(name)) return `assets/pdf-${pdf.version}/[name][extname]`;
          // Many web servers have no type for ".mjs", and browsers run no worker without one.
          return `assets/[name]-[hash]${name.endsWith('.mjs') ? '.js' : '[extname]'}`;
        },
      },
    },
  },
});
