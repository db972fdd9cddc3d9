/**
 * Writes the settings that are built into the app: the defaults of .env.example, with the changes from .env and the
 * environment.
 */
import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { networkInterfaces } from 'node:os';
import { fileURLToPath } from 'node:url';
import { parseEnv } from 'node:util';
import { Problem } from './problem.mjs';

const at = (path) => fileURLToPath(new URL(`../${path}`, import.meta.url));

/** Heading in .env.example for the pages that the wallet only opens and never requests data from. */
const OPENED = '# --- Pages that the wallet opens ---';
/** Variables in .env that concern only the npm commands, not the app. */
const OWN_NAMES = ['PORT', 'HOST', 'CHROMIUM_PATH', 'ANDROID_HOME', 'ANDROID_SDK_ROOT'];

const isChainServer = (name) => /_(BLOCKBOOK|NODE)$|^PELORA_GRPC$/.test(name);
/**
 * Services that must not come from the sandbox if the wallet uses real chains: those that report balances and prices or
 * move money, explorers in which payments are looked up, warnings of dangerous sites, and the backup of the address
 * book.
 */
const MONEY_SERVICES = [
  'PELORA_API PELORA_PRICES_API SWAP_PRICES SWAP_GRAPHQL CURRENCIES_GRAPHQL CORVANE_DB_GRAPHQL COINGECKO_API',
  'ZEL_STAKING_API VIP_TIER_API SIMPLEX_API SIMPLEX_REDIRECT_URL SIMPLEX_SUPPORT',
  'TRON_EXPLORER BNB_EXPLORER XRP_EXPLORER PELORA_PRISMIC_API WALLET_SERVICES_API',
].flatMap((names) => names.split(' '));

const example = readFileSync(at('.env.example'), 'utf8');
const defaults = parseEnv(example);
const opened = parseEnv(example.split(OPENED)[1]);

const isInSandbox = (address) => address.startsWith('/');

function isOnThisMachine(address) {
  const host = URL.canParse(address) ? new URL(address).hostname : '';
  const own = Object.values(networkInterfaces()).flatMap((all) => all.map((one) => one.address));
  return /^(localhost|127\..*|0\.0\.0\.0)$/.test(host) || own.includes(host.replace(/[[\]]/g, ''));
}

/** Settings that may be a host name without "https://". */
const PICTURE_HOSTS = ['PELORA_AWS', 'CORVANE_GITHUB'];

function isReadable(name, value) {
  if (!/^(\/|http)/.test(defaults[name]) || PICTURE_HOSTS.includes(name)) return true;
  if (value === '') return !isChainServer(name) && !MONEY_SERVICES.includes(name);
  return isInSandbox(value) || (/^https?:/.test(value) && URL.canParse(value));
}

/**
 * Throws if a server's URL is invalid, or if servers of real chains are combined with the sandbox, which has only play
 * money. With such a mix, the wallet would show coins that don't exist, and could send real coins to addresses whose
 * key nobody has. Chain servers on this computer count as test chains and may be combined with the sandbox.
 */
export function checkServers(settings) {
  const unreadable = Object.entries(settings).filter(([name, value]) => !isReadable(name, value));
  if (unreadable.length > 0) {
    const lines = unreadable.map((entry) => entry.join('='));
    throw new Problem(
      ['These addresses are invalid. An address begins with "http://" or "https://":', ...lines].join('\n'),
    );
  }
  const chains = Object.keys(settings).filter(isChainServer);
  const real = chains.filter((name) => !isInSandbox(settings[name]) && !isOnThisMachine(settings[name]));
  const play = [...chains, ...MONEY_SERVICES].filter((name) => isInSandbox(settings[name]));
  if (real.length === 0 || play.length === 0) return;
  throw new Problem(
    [
      `${real.join(', ')}: servers of real chains can't be combined with the sandbox, which has only play money.`,
      'These settings still use the sandbox. Set them to servers of your own, too (the README shows a complete set):',
      ...play,
    ].join('\n'),
  );
}

const isOutside = (address) => /^https?:/.test(address);

/**
 * Returns the external servers that the wallet's page may load from, so that the sandbox can permit them in the page's
 * content security policy. `services` are servers that the wallet requests data from. `pageFrame` is the page that
 * shows web sites in frames.
 */
export function externalServers(all) {
  const { SANDBOX_URL, PAGE_FRAME, ...settings } = all;
  const asked = Object.keys(settings).filter((name) => !(name in opened) && isOutside(settings[name]));
  return {
    services: [...new Set(asked.map((name) => new URL(settings[name]).origin))],
    pageFrame: isOutside(PAGE_FRAME) ? PAGE_FRAME : undefined,
  };
}

/**
 * Returns whether a server on another machine is used without HTTPS. In a shared network, such as a public Wi-Fi,
 * anybody can impersonate it. Such servers are still allowed, because they are fine in a home network.
 */
export const isUnprotected = (address) => address.startsWith('http:') && !isOnThisMachine(address);

/**
 * Loads the file .env. Prints the names in it that don't exist, because a misspelt setting would otherwise have no
 * effect without any warning.
 */
export function loadEnvFile() {
  if (!existsSync(at('.env'))) return;
  process.loadEnvFile(at('.env'));
  const known = [...Object.keys(defaults), ...OWN_NAMES];
  const unknown = Object.keys(parseEnv(readFileSync(at('.env'), 'utf8'))).filter((name) => !known.includes(name));
  if (unknown.length > 0)
    console.log(`The file .env contains unknown settings, which have no effect: ${unknown.join(', ')}`);
}

export function writeSettings(changes = {}) {
  const settings = Object.fromEntries(Object.entries(defaults).map(([name, value]) => [name, changes[name] ?? value]));
  checkServers(settings);
  const text = `${JSON.stringify(settings, null, 2)}\n`;
  const file = at('src/config/settings.json');
  // An unchanged file isn't written again: its new modification time would trigger a needless build.
  if (!existsSync(file) || readFileSync(file, 'utf8') !== text) writeFileSync(file, text);
  return settings;
}
