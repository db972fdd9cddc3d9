/*
 * Checks the rules for server addresses against the repository's own .env.example and README, so a
 * change to either can make these tests fail. Each test lays a few changes over the defaults and
 * passes the result to the functions under test, without writing settings.
 */
import { readFileSync } from 'node:fs';
import { parseEnv } from 'node:util';
import { expect, test } from 'vitest';
import { checkServers, externalServers, isUnprotected } from './settings.mjs';

const read = (path: string) => readFileSync(new URL(path, import.meta.url), 'utf8');
const defaults = parseEnv(read('../.env.example'));
const examples = read('../README.md').matchAll(/```\n(\w+_BLOCKBOOK=[^`]*)```/g);
/**
 * Relies on the order in the README: the block for servers on this computer comes before the
 * complete set.
 */
const [onThisMachine, wholeSet] = [...examples].map(([, lines]) => parseEnv(lines ?? ''));

test("servers of real chains can't be combined with the sandbox, which has only play money", () => {
  const check = (changes?: object) => () => checkServers({ ...defaults, ...changes });
  expect(check()).not.toThrow();
  expect(check(onThisMachine)).not.toThrow();
  // `hostname` keeps the brackets of an IPv6 address, so `[::1]` matches this computer's address
  // `::1` only once they are stripped.
  expect(check({ XRP_NODE: 'http://[::1]:5005' })).not.toThrow();
  expect(check(wholeSet)).not.toThrow();
  for (const name of Object.keys(wholeSet ?? {})) {
    // With one setting back at its default, the message must list that name on a line of its own,
    // which `^` and `$` match because of the `m` flag.
    expect(check({ ...wholeSet, [name]: defaults[name] }), name).toThrow(new RegExp(`^${name}$`, 'm'));
  }
});

test('an address without "http://" is reported as invalid, not as the server of a real chain', () => {
  // `localhost:9130` parses as a URL with the scheme `localhost:`, so it takes the check for http
  // or https to reject it.
  const wrong = { BTC_BLOCKBOOK: 'localhost:9130', HELP_CENTER_URL: 'help.example.com' };
  expect(() => checkServers({ ...defaults, ...wrong })).toThrow(
    /begins with "http:\/\/" .*\nBTC_BLOCKBOOK=localhost:9130\nHELP_CENTER_URL=help.example.com$/,
  );
  const bare = { PELORA_AWS: 'pictures.example.com', LOGGER_URL_PROD: '', WEB_DOMAIN: 'example.com' };
  expect(() => checkServers({ ...defaults, ...bare })).not.toThrow();
});

test('the wallet may request data from the servers in its settings, but not from sites that it only links to', () => {
  // Only the origin is kept: `/icons` is dropped, port 81 stays.
  const pictures = { PELORA_AWS: 'http://pictures.example.com:81/icons', HELP_CENTER_URL: 'https://help.example.com' };
  const { services, pageFrame } = externalServers({ ...defaults, ...wholeSet, ...pictures });
  expect(services).toContain('https://btc.example.com');
  expect(services).toContain('http://pictures.example.com:81');
  expect(services.filter((one: string) => /help|explorer|localhost|pelora\.example/.test(one))).toEqual([]);
  expect(pageFrame).toBeUndefined();
});

test('servers on other machines that are used without HTTPS are recognised', () => {
  const plain = { XRP_NODE: 'http://node.home:5005/rpc', BTC_BLOCKBOOK: 'http://localhost:9130' };
  const opened = { XRP_EXPLORER: 'http://explorer.example.com', PAGE_FRAME: 'http://frame.example.com' };
  const { services } = externalServers({ ...defaults, ...wholeSet, ...plain, ...opened });
  // BTC_BLOCKBOOK drops out as a server on this computer. The explorer and the page frame aren't
  // in `services` at all.
  expect(services.filter(isUnprotected)).toEqual(['http://node.home:5005']);
});
