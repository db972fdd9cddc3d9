/*
 * Runs the TRON service against a simulated chain and checks both the answers it returns and what
 * really changed on that chain. One sandbox, one wallet with two accounts and one clock are shared
 * by all the tests, so balances, frozen amounts and time carry over from one test to the next. For
 * that reason, tests compare balances and request counts before and after a call, or set the state
 * they need. Faulty answers are produced by steering a single path of the sandbox. The last tests
 * convert stored records into rows and need no transfer.
 */
import type { Fault } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, RESOURCE } from '@wallet-sdk/coins';
import { beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { withFastTimers } from '../testing';
import type { Transaction } from './types';

// The stub and the sandbox have to be in place before the wallet modules load. That is why these
// modules are imported dynamically below: static imports would run before any of these lines.
vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { ChainService } = await import('./ChainService');
const { RequestError } = await import('./errors');
const { TransactionType } = await import('./types');
const { walletSdk } = await import('@/wallet/sdk');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { pendingRecord } = await import('./pending');
const tokens = await import('@/config/tokens');

const PIN = '482913';
/**
 * Eleven repeated words and a final one make a valid phrase of twelve words. Since it is fixed,
 * both accounts have the same addresses in every run.
 */
const WORDS = `${'abandon '.repeat(11)}about`;
/**
 * One TRX in base units. The simulated chain counts in bigint base units, whereas the service
 * takes and returns decimal texts.
 */
const TRX = 1_000_000n;
const DAY = 86_400_000;
const USDT = tokens.TETHER_TOKEN_ADDRESS;
const BROADCAST = '/node/tron/wallet/broadcasthex';

const { chains, clock } = sandbox;
const service = new ChainService(COIN.TRX);
let from: string;
let to: string;

// The accounts are derived from the key store, so it has to be generated first. The receiver gets
// one TRX so that it already exists on the chain. On TRON, a transfer to an address without an
// account also has to pay for creating it.
beforeAll(async () => {
  await walletSdk.generateKeyStore(PIN, WORDS);
  const add = async (vaultNumber: number) => (await walletSdk.addAccount(PIN, COIN.TRX, 0, { vaultNumber })).address;
  from = await add(0);
  to = await add(1);
  chains.fund('TRX', to, TRX);
});
// Adds up to 100 TRX and removes any fraction that an earlier test left. With 3.4 TRX in the
// account, 99.6 are added and the test starts with 103.
beforeEach(() => chains.fund('TRX', from, 100n * TRX - (chains.balance('TRX', from) % TRX)));

/**
 * Amount and value are in display units. The `token` argument overrides single fields, so a test
 * can change the asset or give a wrong precision without repeating the rest.
 */
const transfer = (amount: string, token: object = {}) => ({
  from,
  to,
  token: { id: '1', name: 'Tron', abbr: 'TRX', amount, precision: 6, value: '100', ...token },
});

/**
 * Counts the requests to the node's broadcast path since the sandbox started. Tests have to
 * compare two readings, because earlier tests have already added to the count.
 */
const broadcasts = () => sandbox.requests(BROADCAST).length;

test.each([
  // TRX always has six decimals, even if another precision is given.
  ['1.5', { precision: 0 }, 1_500_000n, TransactionType.TRANSFER],
  // Half a base unit is rounded up.
  ['0.0000005', {}, 1n, TransactionType.TRANSFER],
  // The decimals in the wallet's own lists are used, not the given precision. Calculated as a floating-point number,
  // 8.2 would lose a base unit.
  ['8.2', { id: USDT, abbr: 'USDT', precision: 8 }, 8_200_000n, TransactionType.TRANSFER_ASSSET],
])(
  'sending %s with %o transfers whole base units and returns a pending record',
  async (amount, token, baseUnits, type) => {
    // An undefined id makes the sandbox's functions work on TRX itself. Only the USDT case needs
    // tokens first: 10 million base units are 10 USDT, enough for the 8.2 that are sent.
    const id = type === TransactionType.TRANSFER ? undefined : USDT;
    if (id) chains.fund('TRX', from, 10n * TRX, id);
    const before = chains.balance('TRX', to, id);
    const pending = await service.signAndBroadcast(PIN, transfer(amount, token));
    expect(chains.balance('TRX', to, id) - before).toBe(baseUnits);
    // The record keeps the amount in display units, unlike the chain. It has no block yet, because
    // it is created right after the broadcast.
    const expected = {
      type,
      amount: Number(amount),
      status: 2,
      block: null,
      family: 1,
      fromAddress: from,
      toAddress: to,
    };
    expect(pending).toMatchObject({ ...expected, assetId: id ?? '1', assetName: id ? 'USDT' : 'TRX', swap: null });
    // The hash in the record must be the one under which the chain lists the transfer, otherwise
    // the pending record could never be matched with the confirmed one.
    expect(chains.history('TRX', to).records[0]?.hash).toBe(pending.hash);
  },
);

test('all TRX can be sent if the free bandwidth covers the transfer', async () => {
  // Earlier tests have used up some of the free bandwidth, which recovers within a day. Without
  // this step the transfer might have to burn TRX, and then the whole balance couldn't be sent.
  clock.advance(DAY);
  const { balance } = await service.balance(from, '1');
  await service.signAndBroadcast(PIN, transfer(balance, { value: balance }));
  expect(chains.balance('TRX', from)).toBe(0n);
});

test.each<[string, { pin?: string; amount?: string; to?: string; fault?: Fault }, string]>([
  ['a wrong PIN', { pin: '000000' }, 'PIN'],
  ['no receiver', { to: '' }, 'From and to are required.'],
  ['an amount above the balance', { amount: '1000000' }, 'balance is not sufficient'],
  ['a refusal', { fault: new Reply(400) }, 'refused'],
])(
  'a transfer with %s fails, and nothing is sent',
  async (_name, { pin = PIN, amount = '1', fault, ...changes }, message) => {
    // Only `to` can be left in `changes`, and it replaces the receiver of the transfer. The other
    // fields of a case are taken out by name, with the usual PIN and an amount of 1 as defaults.
    const before = chains.balance('TRX', to);
    const sent = broadcasts();
    if (fault) sandbox.steer(BROADCAST, fault);
    const failure = withFastTimers(() => service.signAndBroadcast(pin, { ...transfer(amount), ...changes }));
    // Both expectations await the same promise, so the transfer is attempted once. The second one
    // checks that the error is wrapped, the first that wrapping keeps the original message.
    await expect(failure).rejects.toThrow(message);
    await expect(failure).rejects.toBeInstanceOf(RequestError);
    expect(chains.balance('TRX', to)).toBe(before);
    // The refused transfer does reach the node, so one request is allowed. A second one would mean
    // that a refused transaction was sent again.
    expect(broadcasts()).toBeLessThanOrEqual(sent + 1);
  },
);

test('a transfer of USDT is refused before it is broadcast if the account has too little TRX for its energy', async () => {
  // Sets the balance directly, because `beforeEach` has just raised it to at least 100 TRX, which
  // could pay for the energy. The account then gets 100 USDT, so only TRX is lacking.
  chains.tron.accounts.open(from).balance = 6n * TRX;
  chains.fund('TRX', from, 100_000_000n, USDT);
  const held = chains.balance('TRX', from, USDT);
  const params = transfer('100', { id: USDT });
  const sent = broadcasts();
  // `calcFee` builds the same transfer as a trial, so the user gets this message before entering a
  // PIN. Signing builds it again and has to fail in the same way.
  await expect(service.calcFee(params)).rejects.toThrow(/^You need \d+\.\d+ more TRX/);
  await expect(service.signAndBroadcast(PIN, params)).rejects.toThrow(/^You need \d+\.\d+ more TRX/);
  expect(broadcasts()).toBe(sent);
  expect(chains.balance('TRX', from)).toBe(6n * TRX);
  expect(chains.balance('TRX', from, USDT)).toBe(held);
});

test('a transfer whose answer is lost gets a record and isn’t sent twice', async () => {
  const before = chains.balance('TRX', to);
  sandbox.steer(BROADCAST, 'cut');
  const { hash } = await service.signAndBroadcast(PIN, transfer('1'));
  // The node carried out the transfer although its answer never arrived. A gain of exactly one TRX
  // shows that it wasn't repeated; a second transfer would have made it two.
  expect(chains.balance('TRX', to) - before).toBe(TRX);
  expect(chains.history('TRX', to).records[0]?.hash).toBe(hash);
});

test('a balance includes the resources', async () => {
  chains.fund('TRX', from, 2_500_000n, tokens.ZEL_ADDRESS);
  const held = { id: tokens.ZEL_ADDRESS, balance: '2.5', precision: 6, name: 'ZEL', abbr: 'ZEL', type: 1 };
  expect(await service.balance(from, tokens.ZEL_ADDRESS)).toMatchObject(held);
  // A token that isn't held gives a zero without id, name or precision. `toEqual` would fail if
  // one of them had a value, while the resources must still be present.
  expect(await service.balance(from, tokens.ZFI_TOKEN_ADDRESS)).toEqual({
    balance: '0',
    type: 1,
    freeze: await service.freeze(from),
  });
});

test.each([new Reply(200, '<html>busy</html>'), new Reply(200, {}), new Reply(502)])(
  'an unreadable answer is an error instead of a balance of 0: %o',
  async (answer) => {
    // The three cases are a page that isn't JSON, JSON without the expected fields, and a failed
    // request. If one of them were read as 0, the user would see an empty account.
    sandbox.steer('/node/tron/api', answer);
    await expect(service.balance(from, '1')).rejects.toThrow();
    await expect(service.balance(from, tokens.ZEL_ADDRESS)).rejects.toThrow();
    await expect(service.freeze(from)).rejects.toThrow();
  },
);

// Decimals must be a whole number that isn't negative, and a balance must be whole base units.
// Null is refused here, although decimals that are absent altogether are replaced with known ones
// in the next test.
test.each([{ decimals: '6' }, { decimals: null }, { decimals: -1 }, { balance: '1.5' }])(
  'a token with %o in the indexer’s answer is an error instead of a wrong balance',
  async (damage) => {
    const token = { id: tokens.ZEL_ADDRESS, symbol: 'ZEL', balance: '2500000', decimals: 6, ...damage };
    sandbox.steer('/node/tron/api', new Reply(200, { address: from, balance: '0', tokens: [token] }));
    await expect(service.balance(from, tokens.ZEL_ADDRESS)).rejects.toThrow("can't be read");
  },
);

test('a token without decimals in the answer uses the known ones, and an answer for another address is an error', async () => {
  await openAccountsStore().getBalancesController(from, COIN.TRX).init();
  const token = { id: tokens.ZEL_ADDRESS, symbol: 'ZEL', balance: '2500000' };
  sandbox.steer('/node/tron/api', new Reply(200, { address: from, balance: '0', tokens: [token] }));
  expect(await service.balance(from, tokens.ZEL_ADDRESS)).toMatchObject({ balance: '2.5', precision: 6 });
  // The steered answer still names the first account, so a request for the second one must not
  // accept its balance.
  await expect(service.balance(to, tokens.ZEL_ADDRESS)).rejects.toThrow('another address');
});

test('the balance of a TRC10 token is an error if only an exchange’s list contains its decimals', async () => {
  // The check for known decimals comes before the check for a holding, so this fails even if the
  // account has none of the token. The token in the next line has known decimals and simply gives
  // 0.
  await expect(service.balance(from, tokens.BTT_TOKEN_ID)).rejects.toThrow('decimals are unknown');
  expect(await service.balance(from, tokens.SWAP_TRC10[0].id)).toMatchObject({ balance: '0' });
});

test('TRX can be frozen for another account, vote, earn rewards and be unfrozen', async () => {
  const request = { address: from, amount: '8.2', resource: RESOURCE.ENERGY, delegateTo: to };
  const freeze = await service.submitFreeze(PIN, request);
  const record = { type: TransactionType.FREEZE, amount: 8.2, toAddress: to, fromAddress: from, assetName: 'TRX' };
  // The record's resource type is one higher than the SDK's constant, so energy is 2 here. The
  // amount stays 8.2, although 8200000 base units were requested.
  expect(freeze).toMatchObject({ ...record, trx: { freeze: { days: 3, resourceType: 2 } } });
  expect((await service.freeze(from))?.energy).toMatchObject({ delegated: '8.2', frozen: '0' });

  const [one, other] = chains.tron.witnesses.map(({ address }) => address) as [string, string];
  const votes = await service.submitVotes(PIN, { address: from, votes: [{ [one]: 5 }, { [other]: 3 }] });
  expect(votes).toMatchObject({ type: TransactionType.VOTE, amount: 8, toAddress: from });
  expect(votes.trx?.voteList).toEqual([
    { voteAddress: one, amount: 5 },
    { voteAddress: other, amount: 3 },
  ]);
  expect((await service.getAccountBasicInfo(from)).details?.voteList).toEqual({ [one]: 5, [other]: 3 });
  const { db } = openAccountsStore();
  // Imitates the record of a confirmed vote, in which the receivers are joined with commas. The
  // row has to split them into a list again and keep the votes for each.
  const mined = { ...votes, toAddress: `${one},${other}` };
  const stored = db.write(() => db.save('Transaction', mined));
  const [row] = service.parseTransactionsToUI([stored], from);
  expect(row).toMatchObject({ to: [one, other], trx: { voteList: votes.trx?.voteList } });

  // Frozen TRX are locked for three days, so unfreezing at once is refused. After the clock has
  // moved by four days, the same request succeeds.
  await expect(service.submitUnfreeze(PIN, request)).rejects.toThrow('not time to unfreeze');
  clock.advance(4 * DAY);
  const reward = await service.submitWithdraw(PIN, { address: from, withdrawAmount: '0.004' });
  expect(reward).toMatchObject({ type: TransactionType.REWARDS_WITHDRAW, amount: 0.004, toAddress: from });
  await service.submitUnfreeze(PIN, request);
  expect((await service.freeze(from))?.energy.delegated).toBe('0');
});

test('freezing on a network that no longer supports it fails with a clear message', async () => {
  const message = 'Contract validate error : freeze v2 is open, old freeze is closed';
  // The node refuses with status 200 and `result: false`, so the failure can only be recognised
  // from the body. The service replaces the node's wording with its own.
  sandbox.steer(BROADCAST, new Reply(200, { result: false, code: 'CONTRACT_VALIDATE_ERROR', message, txid: '00' }));
  const frozen = service.submitFreeze(PIN, { address: from, amount: '5', resource: RESOURCE.ENERGY });
  await expect(frozen).rejects.toThrow('no longer supports');
});

const record = (fields: Partial<Transaction>) =>
  pendingRecord({
    hash: 'h',
    assetId: '1',
    assetName: 'TRX',
    type: 1,
    amount: 1234.5,
    toAddress: to,
    fromAddress: from,
    family: COIN.TRX,
    ...fields,
  });

test.each<[string, Partial<Transaction>, string, object]>([
  [
    'TRX',
    {},
    '1',
    { type: 'Transfer', isSend: true, contractAddress: [], tokenName: 'TRX', formatedAmount: '1,234.5' },
  ],
  ['a TRC10 token', { assetId: '1002000', type: 2 }, '1', { contractAddress: [], type: 'Transfer Asset' }],
  ['a TRC20 token', { assetId: USDT, type: 2 }, '1', { contractAddress: [USDT] }],
  [
    'burned TRX',
    { trx: { bandwidth: 0, energyUsed: 31_895, trxBurned: 0.345, freeze: null } },
    '1',
    {
      fees: { bandwidthUsed: null, energyUsed: '31,895', trxBurned: '0.345 TRX' },
    },
  ],
  ['a vote', { type: 4 }, '1', { tokenName: '', iconName: 'vote' }],
  [
    'a swap of RUX for ZEL in the list of RUX',
    { type: 201 },
    tokens.RUX_ADDRESS,
    {
      type: 'Swap',
      tokenId: tokens.RUX_ADDRESS,
      isSend: true,
      iconName: 'exchange',
      swap: { status: 2, base: ' ', quote: ' ', broadcastId: '' },
    },
  ],
  [
    'a swap of RUX for ZEL in the list of ZEL',
    { type: 201 },
    tokens.ZEL_ADDRESS,
    {
      type: 'Transfer Asset',
      tokenName: 'ZEL',
      isSend: false,
      iconName: 'transfer-angle-down',
      swap: null,
    },
  ],
])('a stored transaction is converted to the right row: %s', (_name, fields, assetId, expected) => {
  const address = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
  const records = [record({ fromAddress: address, ...fields })];
  // The asset whose list is shown decides how a swap looks: in the list of RUX it is an outgoing
  // swap, in that of ZEL an incoming transfer. Comparing with an array of one also checks that no
  // record was dropped.
  expect(service.parseTransactionsToUI(records, address, assetId)).toMatchObject([expected]);
});
