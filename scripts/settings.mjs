/** Writes the settings that go into the app: the defaults of .env.example and what changes them. */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { networkInterfaces } from 'node:os';
import { fileURLToPath } from 'node:url';
import { parseEnv } from 'node:util';
import { Problem } from './problem.mjs';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));

const isChainServer = (name) => /_(BLOCKBOOK|NODE)$|^PELORA_GRPC$/.test(name);
/** They tell what somebody owns and what it is worth, or move it. */
const MONEY_SERVICES =
  'PELORA_API PELORA_PRICES_API SWAP_PRICES SWAP_GRAPHQL CURRENCIES_GRAPHQL CORVANE_DB_GRAPHQL ZEL_STAKING_API VIP_TIER_API SIMPLEX_API SIMPLEX_REDIRECT_URL';

const isInSandbox = (address) => address.startsWith('/');

function isOnThisMachine(address) {
  const host = URL.canParse(address) ? new URL(address).hostname : '';
  const own = Object.values(networkInterfaces()).flatMap((all) => all.map((one) => one.address));
  return /^(localhost|127\..*|0\.0\.0\.0)$/.test(host) || own.includes(host.replace(/[[\]]/g, ''));
}

/**
 * Real chains and play money don't go together: the wallet would show coins that nobody has, and send real ones to
 * addresses that nobody has the key of. Chains on this machine are no real ones.
 */
export function checkServers(settings) {
  const chains = Object.keys(settings).filter(isChainServer);
  const real = chains.filter((name) => !isInSandbox(settings[name]) && !isOnThisMachine(settings[name]));
  const play = [...chains, ...MONEY_SERVICES.split(' ')].filter((name) => isInSandbox(settings[name]));
  if (real.length === 0 || play.length === 0) return;
  throw new Problem(
    [
      `${real.join(', ')} ${real.length > 1 ? 'lead' : 'leads'} to a real chain, and that can't stand beside play money.`,
      'Name servers of your own for all that would still come from the sandbox (the README shows a whole set):',
      ...play,
    ].join('\n'),
  );
}

export function writeSettings(changes = {}) {
  const defaults = Object.entries(parseEnv(readFileSync(at('.env.example'), 'utf8')));
  const settings = Object.fromEntries(defaults.map(([name, value]) => [name, changes[name] ?? value]));
  checkServers(settings);
  const text = `${JSON.stringify(settings, null, 2)}\n`;
  const file = at('src/config/settings.json');
  // An unchanged file keeps its time, by which a build is known to be fresh.
  if (!existsSync(file) || readFileSync(file, 'utf8') !== text) writeFileSync(file, text);
  return settings;
}
