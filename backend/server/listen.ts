import type { AddressInfo, Server } from 'node:net';

const TRIES = 50;

/** Listens on this machine alone, on the next free port when the given one is taken; 0 takes any. */
export async function listen(server: Server, port: number): Promise<number> {
  for (let next = port; !server.listening; next++) {
    const taken = await new Promise<Error | null>((resolve) => {
      server.once('error', resolve);
      server.listen(next, '127.0.0.1', () => {
        server.off('error', resolve);
        resolve(null);
      });
    });
    if (taken && ((taken as NodeJS.ErrnoException).code !== 'EADDRINUSE' || next === port + TRIES)) throw taken;
  }
  return (server.address() as AddressInfo).port;
}
