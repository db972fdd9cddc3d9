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
  /** Port to listen on. By default 0, which lets the system choose a free port. */
  port?: number;
  /**
   * Address to listen on. By default, only this machine can connect; "0.0.0.0" lets phones in the same network connect,
   * too.
   */
  host?: string;
  seed?: string;
  /** Stops the clock at this time, in milliseconds since 1970. By default, the clock follows the machine's. */
  now?: number;
  /** Folder of the built wallet, which the sandbox then serves, too. */
  staticFolder?: string;
  /** Servers outside the sandbox that the served wallet may load from. */
  outside?: Outside;
  /**
   * Gives every address some coins and tokens when it is first looked up, so that the wallet can be tried. On by
   * default.
   */
  startingCoins?: boolean;
  /** Time between two blocks in milliseconds, for chains that don't use the default of three seconds. */
  blockTimes?: Partial<Record<Ticker, number>>;
}

/** The sandbox without an HTTP server, for callers in the same process: they pass requests to `answer`. */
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
