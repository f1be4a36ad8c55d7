import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import { createGzip } from 'node:zlib';
import { WebSocketServer } from 'ws';
import { isBackendPath, isSocketPath, type Backend } from './backend';
import { listen } from './listen';
import { moveAddresses } from './storage/addresses';

export interface ServeOptions {
  /** The next free one is taken when it is in use; 0 takes any. */
  port: number;
  /** One that may listen already; else a new one. */
  server?: Server;
  /** Answers what is not the backend's: the app. */
  fallback?: (request: IncomingMessage, response: ServerResponse) => void;
}

/** The app gives a file ten minutes. */
const LONGEST_UPLOAD_MS = 11 * 60_000;

/** Puts the backend on an address of this machine, which no other machine reaches. */
export async function serve(
  backend: Backend,
  { port, server = createServer(), fallback }: ServeOptions,
): Promise<{ port: number; close(): Promise<void> }> {
  server.on('request', (incoming, outgoing) => {
    if (isBackendPath(incoming.url ?? '')) void answer(backend, incoming, outgoing);
    else if (fallback) fallback(incoming, outgoing);
    else outgoing.writeHead(404).end();
  });

  server.requestTimeout = LONGEST_UPLOAD_MS;

  const sockets = new WebSocketServer({ noServer: true });
  server.on('upgrade', async (incoming, socket, head) => {
    // The app's own, while it is being written: it tells the page of changed code.
    if (incoming.headers['sec-websocket-protocol']?.startsWith('vite-')) return;
    socket.on('error', () => socket.destroy());
    try {
      // The faults that were asked for meet the feed as well: "426" is the backend's word for "go on with the upgrade".
      const request = requestOf(incoming);
      const response = isSocketPath(new URL(request.url)) ? await backend.handle(request) : null;
      if (response?.status !== 426) socket.end(`HTTP/1.1 ${response?.status ?? 404} Refused\r\n\r\n`);
      else {
        sockets.handleUpgrade(incoming, socket, head, (listener) => {
          listener.on('error', () => listener.terminate());
          backend.connect(listener);
        });
      }
    } catch {
      socket.destroy();
    }
  });

  const own = await listen(server, port);
  await moveAddresses(backend.db, `http://127.0.0.1:${own}`);
  return {
    port: own,
    close: () =>
      new Promise((resolve) => {
        for (const listener of sockets.clients) listener.terminate();
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}

async function answer(backend: Backend, incoming: IncomingMessage, outgoing: ServerResponse): Promise<void> {
  const left = new AbortController();
  outgoing.on('close', () => left.abort());
  // What nobody has read of a refused body would hold up the next request of this connection.
  outgoing.on('finish', () => incoming.removeAllListeners('data').resume());
  try {
    const response = await backend.handle(requestOf(incoming, left.signal));
    const { body, headers, status } = response;
    // The hosted service packs its answers too; files are packed already.
    const packed =
      body && /gzip/.test(String(incoming.headers['accept-encoding'])) && headers.get('content-type')?.includes('json');
    if (packed) headers.set('content-encoding', 'gzip');
    outgoing.writeHead(status, Object.fromEntries(headers));
    if (packed) await pipeline(Readable.fromWeb(body as never), createGzip({ level: 1 }), outgoing);
    else if (body) await pipeline(Readable.fromWeb(body as never), outgoing);
    else outgoing.end();
  } catch {
    // A fault cuts the connection, or the caller has gone.
    outgoing.destroy();
  }
}

function requestOf(incoming: IncomingMessage, signal?: AbortSignal): Request {
  const bare = incoming.method === 'GET' || incoming.method === 'HEAD';
  const init = {
    method: incoming.method,
    headers: Object.entries(incoming.headersDistinct).flatMap(([name, values = []]) =>
      values.map((value): [string, string] => [name, value]),
    ),
    body: bare ? null : (Readable.toWeb(incoming) as ReadableStream<Uint8Array>),
    duplex: 'half',
    signal,
  };
  return new Request(`http://${incoming.headers.host}${incoming.url}`, init);
}
