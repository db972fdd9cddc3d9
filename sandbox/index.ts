/** The sandbox: local back ends and chains for the wallet, in one process on one port. */
import type { AddressInfo } from 'node:net';
import type { Ticker } from '../wallet-sdk/coins.ts';
import { createBackEnds } from './backEnds.ts';
import { type ChainSettings, type Chains, createChains } from './chains/index.ts';
import { createExchange, type Exchange } from './exchange.ts';
import { type Outside, readFiles } from './files.ts';
import { createPast } from './past.ts';
import { createRouter } from './routes.ts';
import { answer, type Call, createSandboxServer } from './server.ts';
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
  /** Milliseconds from block to block, where they are others than three seconds. */
  blockTimes?: Partial<Record<Ticker, number>>;
}

/** Without a server: whoever asks it stands in the same process. */
export interface QuietSandbox extends Steering {
  clock: Clock;
  chains: Chains;
  answer(call: Call): ReturnType<typeof answer>;
}

export interface Sandbox extends QuietSandbox {
  url: string;
  close(): Promise<void>;
}

export function createSandbox(options: Omit<SandboxOptions, 'port' | 'host'> = {}): QuietSandbox {
  const { seed = 'pelora', now, staticFolder, outside = {}, startingCoins, blockTimes } = options;
  const clock = createClock(now);
  const { steering, meet } = createSteering();
  let past: ReturnType<typeof createPast> | undefined;
  const open = (now: Clock['now'], exchange?: Exchange, onChange?: ChainSettings['onChange']) => {
    const world = createWorld({ now }, seed, blockTimes);
    const chains = createChains(world, { startingCoins, onChange });
    const carriedOut = exchange ?? createExchange(world, chains);
    return { chains, exchange: carriedOut, findRoute: createRouter(createBackEnds(world, chains, carriedOut)) };
  };
  const { chains, exchange, findRoute } = open(clock.now, undefined, (change) => past?.note(change));
  past = createPast(clock, (now) => open(now, exchange));
  const parts = {
    findRoute: (method: string, path: string, ago: number) =>
      ago > 0 && past ? past.findRoute(method, path, ago) : findRoute(method, path),
    findFile: staticFolder ? readFiles(staticFolder, outside) : () => undefined,
    sites: createSites(),
    meet,
  };
  return { ...steering, clock, chains, answer: (call) => answer(call, parts) };
}

export async function startSandbox({
  port = 0,
  host = '127.0.0.1',
  ...options
}: SandboxOptions = {}): Promise<Sandbox> {
  const sandbox = createSandbox(options);
  const server = createSandboxServer(sandbox.answer);
  await new Promise<void>((resolve, reject) => server.once('error', reject).listen(port, host, resolve));
  return {
    ...sandbox,
    url: `http://localhost:${(server.address() as AddressInfo).port}`,
    close: () =>
      new Promise((resolve) => {
        server.close(() => resolve());
        server.closeAllConnections();
      }),
  };
}
