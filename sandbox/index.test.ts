/*
 * Checks the router, the clock and random numbers, and whole sandboxes, some over real HTTP and
 * one in process through `answer`. Tests that start a server store it in the shared `sandbox`
 * variable, and the hook after each test closes it, so no port or hanging connection outlives its
 * test. The steering tests depend on the order of their steps, because a steered reply stays in
 * force until it is replaced or released, and a chain that is shown late can only move forward.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, expect, test } from 'vitest';
import { createSandbox, type Sandbox, startSandbox } from './index.ts';
import { createRouter } from './routes.ts';
import { Reply } from './types.ts';
import { createClock, createWorld } from './world.ts';

let sandbox: Sandbox | undefined;
afterEach(async () => {
  // Tests that never start a server leave this undefined, hence the optional call. Clearing the
  // variable afterwards keeps the next test from closing the same server twice.
  await sandbox?.close();
  sandbox = undefined;
});

test('the router picks the first route that matches, and decodes its parameters', () => {
  const find = createRouter([
    {
      prefix: '/node/btc',
      routes: { 'GET /tx/latest': () => 'latest', 'GET /tx/:id': () => 'one', 'POST /': () => 'root' },
    },
    { prefix: '/icons', routes: { 'GET /*file': () => 'file' } },
  ]);
  // '/tx/:id' would match this path as well, so the result proves that the order in the table
  // decides.
  expect(find('GET', '/node/btc/tx/latest')?.answer({} as never)).toBe('latest');
  // The encoded slash is decoded only after matching, so it stays inside one parameter. The slash
  // at the end is ignored.
  expect(find('GET', '/node/btc/tx/a%2Fb/')?.params).toEqual({ id: 'a/b' });
  expect(find('POST', '/node/btc')?.path).toBe('/');
  expect(find('GET', '/icons/TRX/1.png')?.params).toEqual({ file: 'TRX/1.png' });
  expect(find('POST', '/node/btc/tx/1')).toBeUndefined();
  // A prefix has to end at a slash or at the end of the path, so '/node/btcx' doesn't belong to
  // '/node/btc'.
  expect(find('GET', '/node/btcx/tx/1')).toBeUndefined();
});

test('`steer` makes a route fail, return nonsense or hang until `release` is called, and every request is recorded', async () => {
  sandbox = await startSandbox();
  const ask = (init?: RequestInit) => fetch(`${sandbox?.url}/cms/api/v2`, init);
  expect((await ask()).status).toBe(200);

  sandbox.steer('GET /cms', new Reply(503));
  expect((await ask()).status).toBe(503);
  sandbox.steer('GET /cms', new Reply(200, '<p>nonsense'));
  expect(await (await ask()).text()).toBe('<p>nonsense');
  sandbox.steer('GET /cms', 'hang');
  // A hanging route never replies, so the request needs its own time limit to end.
  await expect(ask({ signal: AbortSignal.timeout(100) })).rejects.toThrow();
  sandbox.steer('GET /cms', 'cut');
  await expect(ask()).rejects.toThrow();
  sandbox.release();
  expect((await ask()).status).toBe(200);

  await ask({ method: 'POST', body: '{"a":1}', headers: { 'content-type': 'application/json' } });
  // Counts each call of `ask` above: the first, the four steered ones, the one after `release` and
  // the POST. Requests that hung or were cut count, too.
  expect(sandbox.requests('/cms')).toHaveLength(7);
  expect(sandbox.requests('POST /cms')).toMatchObject([{ path: '/cms/api/v2', body: { a: 1 } }]);
});

test("the wallet's page has a strict content security policy, and every screen's path returns this page", async () => {
  const folder = mkdtempSync(join(tmpdir(), 'sandbox-'));
  writeFileSync(join(folder, 'index.html'), '<title>Pelora</title>');
  const outside = { services: ['http://own.example'], pageFrame: 'https://frame.own.example/' };
  sandbox = await startSandbox({ staticFolder: folder, outside });
  // The folder is gone before the first request, so the pages below can only come from what was
  // read at the start.
  rmSync(folder, { recursive: true });
  const get = (path: string) => fetch(sandbox?.url + path);

  const page = await get('/');
  expect(await page.text()).toBe('<title>Pelora</title>');
  const policy = page.headers.get('content-security-policy');
  expect(policy).toContain("script-src 'self';");
  expect(policy).toMatch(/connect-src [^;]* http:\/\/own.example;.*img-src [^;]* http:\/\/own.example;/);
  expect(policy).toContain('frame-src https://*.own.example;');
  expect(await (await get('/referral?code=ABCDEF')).text()).toBe('<title>Pelora</title>');
  // A path that looks like a file gets a 404 instead of the page, unlike a screen's path such as
  // '/referral'.
  expect((await get('/missing.js')).status).toBe(404);

  const packed = await fetch(sandbox.url, { headers: { 'accept-encoding': 'gzip, br' } });
  // Brotli is chosen although the request names gzip first. `fetch` unpacks the body itself, so
  // the text below is the plain page.
  expect(packed.headers.get('content-encoding')).toBe('br');
  expect(await packed.text()).toBe('<title>Pelora</title>');
});

test('the clock runs, stops and jumps, and random numbers depend only on seed and name', () => {
  const clock = createClock();
  expect(Math.abs(clock.now() - Date.now())).toBeLessThan(1000);
  // Setting the clock also stops it; if it kept running, the exact 5250 below could fail.
  clock.set(5000);
  clock.advance(250);
  expect(clock.now()).toBe(5250);

  const draw = (seed: string, name: string) => {
    // Every draw builds a new world, so equal results can't come from a generator that is shared
    // between calls.
    const next = createWorld(clock, seed).random(name);
    return [next(), next()];
  };
  expect(draw('a', 'prices')).toEqual(draw('a', 'prices'));
  expect(draw('a', 'prices')).not.toEqual(draw('b', 'prices'));
  expect(draw('a', 'prices')).not.toEqual(draw('a', 'blocks'));
});

test('`steer` can make an indexer return an earlier state of its chain, or delay a reply and then cut the connection', async () => {
  // A stopped clock makes the ages below exact, and without starting coins the address holds only
  // what the test gives it.
  const { clock, chains, answer, steer } = createSandbox({ now: Date.now(), startingCoins: false });
  const BITCOIN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
  const url = `/node/btc/api/v2/utxo/${BITCOIN}`;
  const look = async () => {
    const reply = await answer({ method: 'GET', url, headers: { host: 'localhost' }, body: '' });
    // `answer` gives either a Reply or a fault such as 'cut', which is passed on for the last
    // check.
    if (!(reply instanceof Reply)) return reply;
    const coins: { txid: string; value: string }[] = JSON.parse(String(reply.body));
    return coins.map(({ txid, value }) => `${txid} ${value}`);
  };
  chains.fund('BTC', BITCOIN, 5n);
  const before = await look();
  clock.advance(60_000);
  chains.fund('BTC', BITCOIN, 7n);
  const now = await look();
  expect(before).toHaveLength(1);
  expect(now).toHaveLength(2);

  // The first coin came at 0 s and the second at 60 s. Thirty seconds behind means the state at 30
  // s, with the first coin only.
  steer('GET /node/btc', { behind: 30_000 });
  expect(await look()).toEqual(before);
  // The clock is now at 91 s, so the delayed state is that of 61 s and includes the second coin.
  clock.advance(31_000);
  expect(await look()).toEqual(now);
  steer('GET /node/btc', ({ path }) => (path === url ? { wait: 20, fault: 'cut' } : undefined));
  expect(await look()).toBe('cut');
});
