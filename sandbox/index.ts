/** The sandbox: local back ends and chains for the wallet, in one process on one port. */
import type { AddressInfo } from 'node:net';
import { createBackEnds } from './backEnds.ts';
import { type Chains, createChains } from './chains/index.ts';
import { type Outside, readFiles } from './files.ts';
import { createRouter } from './routes.ts';
import { createSandboxServer } from './server.ts';
import { createSites } from './sites/index.ts';
import { createSteering, type Steering } from './steering.ts';
import { type Clock, createClock, createWorld } from './world.ts';

export interface SandboxOptions {
  /** 0 takes a free one. */
  port?: number;
  /** Only this machine by default; "0.0.0.0" lets phones in. */
  host?: string;
  seed?: string;
  /** Stops the clock at this time; else it goes with the machine's. */
  now?: number;
  /** Folder of the built wallet. */
  staticFolder?: string;
  /** What the wallet needs besides. */
  outside?: Outside;
  /** Gives every address something to try the wallet with when it is first looked up; on by default. */
  startingCoins?: boolean;
}

export interface Sandbox extends Steering {
  url: string;
  clock: Clock;
  chains: Chains;
  close(): Promise<void>;
}

export async function startSandbox(options: SandboxOptions = {}): Promise<Sandbox> {
  const { port = 0, host = '127.0.0.1', seed = 'pelora', now, staticFolder, outside = {}, startingCoins } = options;
  const clock = createClock(now);
  const { steering, meet } = createSteering();
  const world = createWorld(clock, seed);
  const chains = createChains(world, { startingCoins });
  const server = createSandboxServer({
    findRoute: createRouter(createBackEnds(world, chains)),
    findFile: staticFolder ? readFiles(staticFolder, outside) : () => undefined,
    sites: createSites(),
    meet,
  });
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, host, resolve));

  return {
    ...steering,
    clock,
    chains,
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
