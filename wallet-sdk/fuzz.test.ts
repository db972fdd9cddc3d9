/*
 * Runs each operation of a table 300 times with random input, against a node whose answers are
 * random too. A round passes if the operation resolves, or rejects with an error that JavaScript
 * itself didn't raise, within five seconds. Input and answers draw from the shared `random`, so
 * the test has to set it before anything else runs. Afterwards the key store must still open with
 * the PIN and hold the same words.
 */
import { expect, test, vi } from 'vitest';
import { createClock, createWorld } from '../sandbox/world.ts';
import { ACCOUNT_TYPE, COIN, type CoinId } from './coins.ts';
import type { WalletSdk } from './sdk.ts';
import { openWallet, PIN, WORDS } from './testWallet.ts';
import type { ContractParameter, SdkTransaction } from './types.ts';

// Makes the delays between retries take no time.
vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }).setTimerTickMode('nextTimerAsync');

const COINS: CoinId[] = Object.values(COIN);
/** Each test begins its own series of random numbers, so that a failure can be repeated by running that test alone. */
let random: () => number;
const pick = <Item>(items: ArrayLike<Item>) => items[Math.floor(random() * items.length)] as Item;

/** Returns random text that begins like valid input, or a value that isn't text. */
function nonsense(longest = 20_000): never {
  const letters = pick([
    '0123456789',
    '0123456789abcdef',
    '123456789ABCDEFGHJKLMNPQRSTUVWXYZabcdefghijkmnopqrstuvwxyz',
    'qpzry9x8gf2tvdw0s3jn54khce6mua7l',
    '"{}[],:\\ \n\0é€',
  ]);
  // The fifth power keeps most texts short but lets a few grow long: with the default limit, a
  // draw of 0.5 gives 625 characters and 0.9 gives 11,809.
  const word = Array.from({ length: random() ** 5 * longest }, () => pick(letters)).join('');
  const text = pick(['', '0x', 'T', 'bc1q', 'bitcoincash:q', 'r', 'X7', 'm/']) + word;
  // Four of the eleven entries are the plain text, the others mostly have a wrong type. The return
  // type `never` lets the result stand in for any parameter without a cast.
  return pick<unknown>([text, text, text, text, null, undefined, {}, [text], Number.NaN, -1, 2 ** 60]) as never;
}

/** Returns a response with the fields that the clients read, but with random contents. */
function nonsenseAnswer(depth = 0): unknown {
  // Objects arise only at depths 0 and 1, which limits an answer to 18 × 18 = 324 innermost
  // values.
  if (depth > 1 || random() < 0.2) return nonsense(100);
  const names = [
    'result',
    'balance',
    'txs',
    'tokens',
    'transactions',
    'blockID',
    'block_header',
    'raw_data',
    'timestamp',
  ];
  const more = ['account_data', 'state', 'validated_ledger', 'drops', 'balances', 'witnesses', 'utxos', 'vin', 'vout'];
  const value = Object.fromEntries([...names, ...more].map((name) => [name, nonsenseAnswer(depth + 1)]));
  return pick([value, [value], { result: { ...value, status: 'success' } }]);
}

/** All operations whose input comes from users, web pages or nodes. */
const OPERATIONS: Record<string, (wallet: WalletSdk, coin: CoinId) => Promise<unknown>> = {
  validateAddress: (wallet, coin) => wallet.validateAddress(coin, nonsense()),
  getFamilyByAddress: (wallet) => wallet.getFamilyByAddress(nonsense()),
  isContract: (wallet, coin) => wallet.isContract(coin, nonsense()),
  getAddressFromPK: (wallet, coin) => wallet.getAddressFromPK(coin, nonsense()),
  'generateKeyStore of wrong words': (wallet) => wallet.generateKeyStore(PIN, `${nonsense()} x`),
  'addAccount, derived': (wallet, coin) => wallet.addAccount(PIN, coin, ACCOUNT_TYPE.MNEMONIC, { path: nonsense() }),
  'addAccount, imported': (wallet, coin) =>
    wallet.addAccount(PIN, coin, ACCOUNT_TYPE.PRIVATEKEY, { privateKey: nonsense() }),
  'addAccount, watched': (wallet, coin) => wallet.addAccount(PIN, coin, ACCOUNT_TYPE.READONLY, { address: nonsense() }),
  getAccount: (wallet, coin) => wallet.getAccount(PIN, coin, nonsense()),
  // The sender is the wallet's own account, and about half the time so is the receiver, so that
  // the random options also meet otherwise plausible input.
  send: async (wallet, coin) => {
    const from = await own(wallet, coin);
    const options = ['tokenID', 'memo', 'tag', 'fee', 'satsPerBytes', 'gasPrice', 'gasLimit', 'nonce', 'feeLimit'];
    const jsonOptions = Object.fromEntries(options.map((name) => [name, nonsense()]));
    return wallet.send({
      from,
      to: pick([from, nonsense()]),
      amount: pick(['1000000', nonsense()]),
      coin,
      jsonOptions,
    });
  },
  triggerContract: async (wallet, coin) => {
    const from = await own(wallet, coin);
    const options = { callValue: nonsense(), contractData: nonsense(), gasPrice: '1', gasLimit: '21000', feeLimit: 1 };
    const [method, parameters] = pick<[string, ContractParameter[]]>([
      ['', []],
      [nonsense(), []],
      ['approve(address)', [{ address: nonsense() }]],
    ]);
    return wallet.triggerContract(coin, from, from, method, parameters, options);
  },
  banking: async (wallet) =>
    wallet.banking(COIN.TRX, await own(wallet, COIN.TRX), { operation: 0, amount: nonsense() }),
  staking: async (wallet) =>
    wallet.staking(COIN.TRX, await own(wallet, COIN.TRX), { votes: [{ [nonsense() as string]: nonsense() }] }),
  signTransaction: async (wallet, coin) =>
    wallet.signTransaction(PIN, { coin, address: await own(wallet, coin), rawTX: nonsense() }),
  broadcast: (wallet, coin) =>
    wallet.broadcast(coin, { rawTX: nonsense(), signature: nonsense() } as Partial<SdkTransaction> as SdkTransaction),
  signMessage: async (wallet, coin) => wallet.signMessage(PIN, coin, await own(wallet, coin), nonsense()),
  signTypedData: async (wallet, coin) => wallet.signTypedData(PIN, coin, await own(wallet, coin), nonsense()),
  decryptInfo: (wallet) => wallet.decryptInfo(PIN, nonsense()),
  getNetworkAccount: async (wallet, coin) => wallet.getNetworkAccount(coin, await own(wallet, coin)),
  witnessList: (wallet) => wallet.witnessList(COIN.TRX, 1, 10),
};

/**
 * Needs an account of this coin, which the test adds before its first round. Without one, the
 * result would be undefined in spite of the cast.
 */
const own = async (wallet: WalletSdk, coin: CoinId) => (await wallet.listAccounts(PIN, coin))[0]?.address as string;

test.each(Object.keys(OPERATIONS))('%s answers random input with a result or a clear error', async (name) => {
  random = createWorld(createClock(0), 'wallet-sdk').random(name);
  // Each request gets a new Response, since a body can be read only once. About half of the bodies
  // are JSON, the others an HTML page or empty, and one status in four is 400.
  const node: typeof fetch = async () =>
    new Response(pick([JSON.stringify(nonsenseAnswer()), JSON.stringify(nonsenseAnswer()), '<html>', '']), {
      status: pick([200, 200, 200, 400]),
    });
  const wallet = openWallet({ fetch: node });
  await wallet.generateKeyStore(PIN, WORDS);
  for (const coin of COINS) await wallet.addAccount(PIN, coin, ACCOUNT_TYPE.MNEMONIC);

  // All rounds share one wallet and one series of random numbers, so a failure in round 200 may
  // depend on the rounds before it.
  for (let round = 0; round < 300; round++) {
    // Only `setTimeout` and `clearTimeout` are faked, so this clock still measures real time and
    // reveals input that keeps the code computing for too long.
    const started = performance.now();
    // Turns a rejection into a value, because an error is an allowed outcome. An operation that
    // throws before it returns a promise isn't caught here and fails the test.
    const error = await OPERATIONS[name]?.(wallet, pick(COINS)).then(
      () => undefined,
      (reason) => reason,
    );
    expect(performance.now() - started, `round ${round}`).toBeLessThan(5_000);
    // JavaScript's own errors, such as a TypeError, mean that the wallet didn't check its input.
    expect(String(error ?? ''), `round ${round}`).not.toMatch(
      /undefined|not a function|not iterable|Cannot|RangeError|SyntaxError/,
    );
  }
  expect(await wallet.getKeyStore(PIN)).toEqual({ mnemonic: WORDS });
});
