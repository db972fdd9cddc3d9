/*
 * Starts a whole sandbox for each test and checks two promises of its back ends. The first test
 * reads the chains directly: the coins given to a new address must add up to its balances, and a
 * second sandbox with the same clock must give the same ones. The second goes through HTTP, as the
 * wallet does, and saves configurations with right and wrong signatures. Both put their sandbox
 * into one shared variable, from which it is closed after the test.
 */
import { SigningKey } from 'ethers';
import { TronWeb } from 'tronweb';
import { afterEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../index.ts';
import type { ChainRecord } from './index.ts';
import { digestOfConfigs } from './services.ts';

let sandbox: Sandbox;
afterEach(() => sandbox.close());

test.each([
  ['TRX', 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE'],
  ['BTC', 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu'],
  ['LTC', 'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh'],
  ['DGB', 'dgb1q9gmf0pv8jdymcly6lz6fl7lf6mhslsd72e2jq8'],
  ['DOGE', 'DBus3bamQjgJULBJtYXpEzDWQRwF5iwxgC'],
  ['DASH', 'XoJA8qE3N2Y3jMLEtZ3vcN42qseZ8LvFf5'],
  ['BCH', 'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6'],
  ['ETH', '0x9858EfFD232B4033E47d90003D41EC34EcaEda94'],
  ['BSC', '0x9858EfFD232B4033E47d90003D41EC34EcaEda94'],
  ['BNB', 'bnb1rxhz5vdv4fvdjye8gxqvfv0yvg20jtlwf4f38d'],
  ['XRP', 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3'],
] as const)('%s: a new address has starting coins, always the same ones', async (coin, address) => {
  // The clock is fixed because the times of the payments are counted back from it; with the real
  // time, the two runs would differ. The sandbox stays open for the caller to close.
  const look = async () => {
    sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1) });
    const { balance, tokens, history } = sandbox.chains;
    return { balance: balance(coin, address), tokens: tokens(coin, address), ...history(coin, address) };
  };
  const { balance, tokens, records } = await look();
  // Without an argument it adds up the coin's own payments, whose records have no token.
  const received = (asset?: string) =>
    records.filter(({ token }) => token?.id === asset).reduce((sum, { amount }: ChainRecord) => sum + amount, 0n);
  expect(balance).toBeGreaterThan(0n);
  expect(received()).toBe(balance);
  for (const token of tokens) expect(received(token.id), token.id).toBe(token.balance);
  const times = records.map(({ time }) => time);
  expect(times).toEqual([...times].sort((a, b) => b - a));

  // The next `look` overwrites the variable, so `afterEach` could no longer close this first
  // sandbox.
  await sandbox.close();
  expect(await look()).toEqual({ balance, tokens, records, page: 1, totalPages: 1 });
});

test('a configuration is saved only if its owner signed it: not with another key, and not as a message for a web page', async () => {
  sandbox = await startSandbox();
  // The HTTP status isn't checked: a refusal also has a JSON body, which the test recognizes by
  // its `error`.
  const ask = async (operation: string, request: object) => {
    const init = { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(request) };
    return (await fetch(`${sandbox.url}/services/${operation}`, init)).json();
  };
  const key = '07'.repeat(32);
  const otherKey = '08'.repeat(32);
  const owner = new TronWeb({ fullHost: sandbox.url, privateKey: key });
  const mainAddress = owner.defaultAddress.base58 as string;
  const textOf = (contacts: string[]) => JSON.stringify({ mainAddress, contacts });
  const sign = (text: string, by: string) => new SigningKey(`0x${by}`).sign(digestOfConfigs(text)).serialized;

  expect(await ask('loadConfigs', { mainAddress })).toEqual({ result: false });
  // The name has a letter outside ASCII, so this only succeeds if the text reaches the signature
  // check unchanged.
  await ask('saveConfigs', { configs: textOf(['Zoë']), signature: sign(textOf(['Zoë']), key) });
  const configs = textOf([]);
  // This is the owner's key, but TronWeb puts its own message prefix before the text. The digest
  // differs, and the address recovered from the signature isn't the owner's.
  const asMessage = await owner.trx.sign(Buffer.from(configs).toString('hex'));
  expect(await ask('saveConfigs', { configs, signature: sign(configs, otherKey) })).toHaveProperty('error');
  expect(await ask('saveConfigs', { configs, signature: asMessage })).toHaveProperty('error');
  // The first configuration is still there, so neither refused request has overwritten it.
  expect(await ask('loadConfigs', { mainAddress })).toEqual({
    result: true,
    configs: { mainAddress, contacts: ['Zoë'] },
  });
});
