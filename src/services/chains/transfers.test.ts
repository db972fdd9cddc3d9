/*
 * Sends transfers through the chain service to simulated chains and compares the balances before
 * and after. A test usually funds an address, mines, estimates the fee, signs and broadcasts, then
 * mines again to confirm the transfer. The sandbox and the two accounts per coin are shared and
 * keep their coins between tests, so most checks compare differences. Tests that need an exact
 * balance or a known set of UTXOs add an account with its own vault number.
 */
import { FEES } from '@sandbox/fees';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { afterEach, beforeAll, expect, test, vi } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import { AVA_ADDRESS } from '@/config/tokens';
import { withFastTimers } from '../testing';
import type { SendParams } from './types';

vi.stubGlobal('navigator', { onLine: true });
/**
 * The modules below are imported dynamically because static imports would be evaluated before the
 * sandbox has started.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { ChainService } = await import('./ChainService');
const { RequestError } = await import('./errors');
const { statusStore } = await import('@/wallet/status/statusStore');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { walletSdk } = await import('@/wallet/sdk');

const PIN = '482913';
const { chains } = sandbox;

type Coin = Exclude<keyof typeof COIN, 'TRX'>;

/**
 * In base units. With 6 decimals this is 1 XRP, which stays on the ledger even when the whole
 * balance is sent.
 */
const XRP_RESERVE = 1_000_000n;
const COINS = Object.keys(FEES) as Coin[];
const USDT = { ETH: '0xdac17f958d2ee523a2206206994597c13d831ec7', BSC: '0x55d398326f99059ff775485246999027b3197955' };

/**
 * The number of decimals of the chain's own coin. Coins that aren't listed have 8. Tokens can
 * differ, such as USDT on Ethereum with 6.
 */
const decimals = (coin: Coin) => ({ ETH: 18, BSC: 18, XRP: 6 })[coin as string] ?? 8;
const addresses = {} as Record<Coin, { from: string; to: string }>;

// The fixed phrase gives the same addresses in each run. Vault number 0 sends and 1 receives; the
// tests below use 2 to 5 for accounts of their own.
beforeAll(async () => {
  await walletSdk.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`);
  for (const coin of COINS) {
    const add = async (vaultNumber: number) =>
      (await walletSdk.addAccount(PIN, COIN[coin], 0, { vaultNumber })).address;
    addresses[coin] = { from: await add(0), to: await add(1) };
  }
});
// Removes spies only. The stubbed `navigator` stays in place for all tests.
afterEach(() => vi.restoreAllMocks());

/** Returns the parameters that the send screen passes to the chain service. */
async function transferOf(
  coin: Coin,
  amount: string,
  { id = String(COIN[coin]), from = addresses[coin].from } = {},
): Promise<SendParams> {
  // The balance is a snapshot that becomes `token.value`, so call this after the funding has been
  // mined.
  const { balance, precision = decimals(coin) } = await new ChainService(COIN[coin]).balance(from, id);
  return { from, to: addresses[coin].to, token: { id, name: coin, abbr: coin, amount, precision, value: balance } };
}

test.each<[Coin, string | undefined]>([
  ...COINS.map((coin): [Coin, undefined] => [coin, undefined]),
  ['ETH', USDT.ETH],
  ['BSC', USDT.BSC],
  ['BNB', AVA_ADDRESS],
])(
  'a transfer of %s (token: %s) arrives, costs the estimated fee, and is pending until it is mined',
  async (coin, token) => {
    const service = new ChainService(COIN[coin]);
    const { from, to } = addresses[coin];
    const unit = 10n ** BigInt(token === USDT.ETH ? 6 : decimals(coin));
    // The sender gets the chain's own coin even if a token is sent, because the fee is paid in
    // that coin.
    chains.fund(coin, from, 100n * 10n ** BigInt(decimals(coin)));
    // The receiver on the XRP Ledger needs the reserve first. Otherwise the ledger would refuse the small payment below.
    if (coin === 'XRP') chains.fund(coin, to, 50n * unit);
    if (token) chains.fund(coin, from, 100n * unit, token);
    chains.mine();

    const before = await service.balance(from, token ?? String(COIN[coin]));
    // Transfers of a token use the decimals of the stored asset.
    const controller = openAccountsStore().getBalancesController(from, COIN[coin]);
    if (token) await controller.save({ name: coin, ...before, id: token }, null, false, true);
    const params = await transferOf(coin, '1.5', { id: token });
    const { LOW, STANDARD, HIGH } = FEES_PRIORITY;
    const estimatedFee = String(await service.calcFee(params, STANDARD));
    const standard = Number(estimatedFee);
    const low = Number(await service.calcFee(params, LOW));
    const high = Number(await service.calcFee(params, HIGH));
    expect(low).toBeGreaterThan(0);
    // These chains offer no choice of priority, as in `canSelectTxPriority`, so the three fees
    // must be equal.
    if (coin === 'BNB' || coin === 'XRP') {
      expect(low).toBe(standard);
      expect(high).toBe(standard);
    } else {
      expect(low).toBeLessThan(standard);
      expect(high).toBeGreaterThan(standard);
    }

    // The receiver may already own coins, such as the XRP funded above, so only the increase is
    // checked.
    const received = chains.balance(coin, to, token);
    const pending = await service.signAndBroadcast(PIN, { ...params, estimatedFee }, STANDARD);
    expect(pending).toMatchObject({
      family: COIN[coin],
      type: token ? 2 : 1,
      status: 2,
      block: null,
      amount: 1.5,
      confirmations: 0,
      fromAddress: from,
      toAddress: to,
      assetId: token ?? String(COIN[coin]),
      assetName: coin,
    });
    expect(service.parseTransactionsToUI([pending], from)).toMatchObject([
      { id: pending.hash, confirmed: false, isSend: true, formatedAmount: '1.5', tokenId: pending.assetId },
    ]);
    // A function, because the same record is read again after mining, when its confirmations have
    // changed.
    const latest = () => chains.history(coin, from).records[0];
    expect(latest()).toMatchObject({ hash: pending.hash, confirmations: 0 });
    // Half of a unit can't be written as a bigint, so 1.5 units are calculated as 3 / 2. The
    // simulated chain already counts the transfer before it is mined.
    expect(chains.balance(coin, to, token) - received).toBe((3n * unit) / 2n);

    chains.mine();
    expect(latest()).toMatchObject({ hash: pending.hash, confirmations: expect.toSatisfy((count) => count > 0) });
    const after = await service.balance(from, token ?? String(COIN[coin]));
    const spent = new BigNumber(before.balance).minus(after.balance);
    // For a token, both balances are in the token, so the fee doesn't appear in the difference.
    // For the chain's own coin, the sender loses 1.5 plus the fee.
    expect(spent.toFixed()).toBe(token ? '1.5' : new BigNumber(1.5).plus(estimatedFee).toFixed());
  },
);

test.each(COINS)('%s: sending the whole balance leaves nothing but the chain’s reserve', async (coin) => {
  const service = new ChainService(COIN[coin]);
  const { from, to } = addresses[coin];
  // This is 12.345678 coins on every chain: for BTC, 12,345,678 × 10² base units, and for XRP,
  // 12,345,678 × 10⁰.
  chains.fund(coin, from, 12_345_678n * 10n ** BigInt(decimals(coin) - 6));
  if (coin === 'XRP') chains.fund(coin, to, 50_000_000n);
  chains.mine();

  const params = await transferOf(coin, '0');
  // The amount can only be set now, because `transferOf` has to read the balance first.
  params.token.amount = params.token.value;
  const fee = await service.calcFee(params, FEES_PRIORITY.STANDARD);
  const received = chains.balance(coin, to);
  const pending = await service.signAndBroadcast(PIN, { ...params, estimatedFee: String(fee) }, FEES_PRIORITY.STANDARD);
  chains.mine();
  // The pending row shows the whole balance, including the fee. The receiver gets less, as the
  // last check shows.
  expect(pending.amount).toBe(Number(params.token.value));
  // The service reports 0 for XRP too, although the ledger still holds the reserve. The reported
  // balance leaves the reserve out.
  expect((await service.balance(from, String(COIN[coin]))).balance).toBe('0');
  expect(chains.balance(coin, from)).toBe(coin === 'XRP' ? XRP_RESERVE : 0n);
  const arrived = new BigNumber(String(chains.balance(coin, to) - received)).shiftedBy(-decimals(coin));
  expect(arrived.plus(String(fee)).toFixed()).toBe(params.token.value);
});

/**
 * The request that hands a signed transfer to the coin's node. BNB and XRP have entries of their
 * own, and the other coins share one path.
 */
const submission = (coin: Coin) => {
  const path = { BNB: '/api/v1/broadcast', XRP: '' }[coin as string] ?? '/api/v2/sendtx';
  return `POST /node/${coin.toLowerCase()}${path}`;
};

test.each<[string, string, Reply | undefined]>([
  ['a wrong PIN', '000000', undefined],
  ['a refusal', PIN, new Reply(400, { error: 'no' })],
])('%s: the transfer fails with a RequestError on every chain, and nothing is sent', async (_name, pin, fault) => {
  const transfers: { coin: Coin; params: SendParams }[] = [];
  for (const coin of COINS) {
    chains.fund(coin, addresses[coin].from, 100n * 10n ** BigInt(decimals(coin)));
    chains.mine();
    // Balances and fee levels are loaded before the nodes are told to refuse, so that the failure
    // comes from the broadcast.
    await statusStore.setEstimatedNetworkFee(coin);
    transfers.push({ coin, params: { ...(await transferOf(coin, '1')), estimatedFee: '0.01' } });
  }
  const received = () => COINS.map((coin) => chains.balance(coin, addresses[coin].to));
  const before = received();
  for (const coin of COINS) if (fault) sandbox.steer(submission(coin), fault);
  // Each rejection is turned into a value, so `Promise.all` waits for every coin instead of
  // stopping at the first failure. A transfer that succeeds by mistake yields a row, which the
  // filter below keeps and reports.
  const errors = await withFastTimers(() =>
    Promise.all(
      transfers.map(({ coin, params }) =>
        new ChainService(COIN[coin]).signAndBroadcast(pin, params, FEES_PRIORITY.STANDARD).catch((error) => error),
      ),
    ),
  );
  expect(errors.filter((error) => !(error instanceof RequestError))).toEqual([]);
  expect(errors.map(({ message }) => message)).toEqual(COINS.map((coin) => `broadcast ${coin} error.`));
  sandbox.release();
  // Mining would deliver any transfer that had reached a node in spite of the error, and the
  // balances would then differ.
  chains.mine();
  expect(received()).toEqual(before);
});

test.each(['ETH', 'BSC'] as const)(
  '%s: a pending transfer can be replaced with one that has the same nonce and a higher fee',
  async (coin) => {
    const service = new ChainService(COIN[coin]);
    // The exact balances checked below require an account without earlier transfers.
    const { address: from } = await walletSdk.addAccount(PIN, COIN[coin], 0, { vaultNumber: 2 });
    const { to } = addresses[coin];
    const id = String(COIN[coin]);
    const ether = 10n ** 18n;
    chains.fund(coin, from, 2n * ether);
    chains.mine();
    const params = await transferOf(coin, '1.5', { from });
    const fee = String(await service.calcFee(params, FEES_PRIORITY.LOW));
    const first = await service.signAndBroadcast(PIN, { ...params, estimatedFee: fee }, FEES_PRIORITY.LOW);
    // While a transfer is pending, the balance is reduced by the highest amount of gas that it may use.
    const most = new BigNumber(fee).times(30_000).div(21_000);
    // Of the 2 coins, 1.5 and the highest gas cost are reserved, which leaves 0.5 minus that cost.
    // The unconfirmed balance shows the same reservation as a negative number.
    expect(await service.balance(from, id)).toMatchObject({
      balance: new BigNumber(0.5).minus(most).toFixed(),
      unconfirmedBalance: new BigNumber(-1.5).minus(most).toFixed(),
    });

    const waiting = chains.history(coin, from).records.find(({ hash }) => hash === first.hash);
    const nonce = { value: String(waiting?.gas?.nonce) };
    // The balance is now below 0.5, although 1.5 is sent again. The replacement can spend the
    // coins that the first transfer has reserved.
    const again = await transferOf(coin, '1.5', { from });
    const estimatedFee = String(await service.calcFee(again, FEES_PRIORITY.HIGH));
    const replacing = { ...again, estimatedFee, customFee: { nonce } };
    // The receiver's balance already includes the first transfer. Subtracting its 1.5 gives the
    // balance before both, so the check after mining fails if both of them arrive.
    const received = chains.balance(coin, to) - (3n * ether) / 2n;
    const second = await service.signAndBroadcast(PIN, replacing, FEES_PRIORITY.HIGH);
    expect(second.hash).not.toBe(first.hash);
    expect(second[coin === 'ETH' ? 'eth' : 'bsc']?.nonce).toBe(Number(nonce.value));
    chains.mine();
    expect(chains.balance(coin, to) - received).toBe((3n * ether) / 2n);
    expect((await service.balance(from, id)).unconfirmedBalance).toBe('0');
  },
);

test.each(['BTC', 'ETH'] as const)(
  '%s: a transfer costs the fee that was shown, even if fees have risen since',
  async (coin) => {
    const service = new ChainService(COIN[coin]);
    const { from } = addresses[coin];
    chains.fund(coin, from, 10n * 10n ** BigInt(decimals(coin)));
    chains.mine();
    const feeLevels = { low: 10, standard: 20, high: 30, renderPrecision: 0 };
    const params = { ...(await transferOf(coin, '1')), feeLevels };
    const estimatedFee = String(await service.calcFee(params, FEES_PRIORITY.HIGH));

    // The network's fees rise only after the estimate. The transfer must still use the levels in
    // `params`, from which the shown fee was calculated.
    sandbox.steer('/graphql/swap', new Reply(200, { data: { estimatedFee: { low: 700, standard: 800, high: 900 } } }));
    await statusStore.setEstimatedNetworkFee(coin);
    const before = chains.balance(coin, from);
    await service.signAndBroadcast(PIN, { ...params, estimatedFee }, FEES_PRIORITY.HIGH);
    chains.mine();
    const spent = new BigNumber(String(before - chains.balance(coin, from))).shiftedBy(-decimals(coin));
    expect(spent.minus(1).toFixed()).toBe(estimatedFee);
  },
);

test('BTC: when everything is sent, the user sees the exact amount that arrives, even if a UTXO isn’t worth its fee', async () => {
  const service = new ChainService(COIN.BTC);
  const { address: from } = await walletSdk.addAccount(PIN, COIN.BTC, 0, { vaultNumber: 3 });
  const { to } = addresses.BTC;
  // Two separate UTXOs, 90,300 satoshis in total. The small one stays with the sender, as the last
  // line of the test checks.
  for (const amount of [90_000n, 300n]) chains.fund('BTC', from, amount);
  chains.mine();
  const feeLevels = { low: 10, standard: 20, high: 30, renderPrecision: 0 };
  const token = { id: '2', name: 'Bitcoin', abbr: 'BTC', amount: '0.000903', value: '0.000903', precision: 8 };
  const params = { from, to, token, feeLevels };
  const estimatedFee = String(await service.calcFee(params, FEES_PRIORITY.STANDARD));
  // The estimated fee also covers the UTXO that is left behind. If it were 2,300 satoshis, 88,000
  // would arrive, 300 would stay, and the network would get 2,000.
  const willReceive = new BigNumber(token.value).minus(estimatedFee).toFixed();

  const received = chains.balance('BTC', to);
  const send = (told: string) =>
    service.signAndBroadcast(PIN, { ...params, estimatedFee, willReceive: told }, FEES_PRIORITY.STANDARD);
  // The user was told that the whole balance arrives, which is impossible once a fee is paid, so
  // nothing may be sent. This attempt comes first because the successful one uses up the coins.
  await expect(send(token.value)).rejects.toThrow(RequestError);
  expect(chains.balance('BTC', to)).toBe(received);
  expect(await send(willReceive)).toMatchObject({ amount: Number(willReceive) });
  expect(chains.balance('BTC', to) - received).toBe(BigInt(new BigNumber(willReceive).shiftedBy(8).toFixed()));
  expect(chains.balance('BTC', from)).toBe(300n);
});

test('BTC: a transfer of the whole balance costs a fee even if coins arrive while the fee is being estimated', async () => {
  const service = new ChainService(COIN.BTC);
  const { address: from } = await walletSdk.addAccount(PIN, COIN.BTC, 0, { vaultNumber: 4 });
  const receive = () => {
    chains.fund('BTC', from, 90_000n);
    chains.mine();
  };
  receive();
  // The real method is taken before the spy replaces it. Otherwise the mock would call itself.
  const { send } = walletSdk;
  // Only the first call is intercepted. When it settles, another 90,000 satoshis arrive, so the
  // address holds 180,000 while `params` still describes 90,000 as the whole balance.
  vi.spyOn(walletSdk, 'send').mockImplementationOnce((request) => send(request).finally(receive));
  const token = { id: '2', name: 'Bitcoin', abbr: 'BTC', amount: '0.0009', value: '0.0009', precision: 8 };
  const params = { from, to: addresses.BTC.to, token };
  expect(Number(await service.calcFee(params, FEES_PRIORITY.STANDARD))).toBeGreaterThan(0);
});

test.each<[Coin, string, number]>([
  ['BTC', 'utxo', 2],
  ['ETH', 'address', 1],
])('%s: the fees for all speeds are estimated from the same reply', async (coin, kind, count) => {
  const service = new ChainService(COIN[coin]);
  const route = `/node/${coin.toLowerCase()}/api/v2/${kind}/`;
  const { address: from } = await walletSdk.addAccount(PIN, COIN[coin], 0, { vaultNumber: 5 });
  chains.fund(coin, from, 10n ** BigInt(decimals(coin)));
  chains.mine();
  const params = {
    ...(await transferOf(coin, '1', { from })),
    feeLevels: await statusStore.fetchFeeLevels(COIN[coin]),
  };
  // Loading the balance has already sent requests to this route, so only those made from here on
  // are counted.
  const before = sandbox.requests(route).length;
  const { LOW, STANDARD, HIGH } = FEES_PRIORITY;
  // The three estimates start together. Without a shared reply, ETH would need three requests
  // instead of one.
  const fees = await Promise.all([LOW, STANDARD, HIGH].map((speed) => service.calcFee(params, speed)));
  // The reply is shared but the result isn't: each speed must still have its own fee.
  expect(new Set(fees).size).toBe(3);
  // BTC needs a second reply, because a transfer of the whole balance is first tried without subtracting the fee.
  expect(sandbox.requests(route).length - before).toBe(count);
});
