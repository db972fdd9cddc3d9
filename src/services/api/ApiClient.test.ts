/*
 * Checks how the wallet's API code builds its requests and how it reads the answers, good or bad.
 * A sandbox takes the servers' place: a test steers a route to a fixed reply, calls the client or
 * a `ChainService`, and then looks at the result and at the request that the sandbox logged. The
 * sandbox is started before the modules under test are imported dynamically, and that order must
 * stay. Replies that can't be read are treated differently by purpose: some give an empty result,
 * others an error.
 */
import type { LoggedRequest } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import type { CoinId } from '@wallet-sdk/coins';
import { COIN } from '@wallet-sdk/coins';
import { expect, test, vi } from 'vitest';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { ApiClient } = await import('./ApiClient');
const { fetchTransactions, submitSwap } = await import('./graphql');
const { ChainService } = await import('../chains/ChainService');
const { OperationError } = await import('../chains/errors');
const { openAccountsStore } = await import('@/wallet/accountsStore');

const ADDRESS = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

/**
 * `route` is the beginning of a path, so `/wallet` also finds longer paths below it. Call this
 * only after a request was made: the cast hides that `at(-1)` gives undefined for an empty log.
 */
const lastRequest = (route: string) => sandbox.requests(route).at(-1) as LoggedRequest;

/**
 * Basis for the history test, which changes single fields. The sender contains a space and an
 * ampersand to test escaping, and the empty `btc` and `swap` objects have to become null.
 */
const transaction = {
  hash: 'h',
  assetId: 'ETH',
  assetName: 'ETH',
  type: 1,
  block: 5,
  amount: 1.5,
  status: 1,
  confirmations: 3,
  toAddress: 'a',
  fromAddress: '0x1 &',
  timestamp: 1,
  eth: { nonce: 7 },
  btc: {},
  trx: null,
  swap: {},
};

// Three of the four records remain: `foreign` is dropped because the account is neither its sender
// nor its receiver. The token's id becomes lower case, and the call without an id gets the one
// that was asked for. An empty `smartContract` becomes null, while internal transactions are
// stored as JSON text. The answer's page 3 of 5 gives 4 as the page to continue with.
test('a page of history is converted to the records that the wallet stores', async () => {
  const call = { ...transaction, hash: 'call', type: 31, assetId: null, smartContract: { internalTransactions: [{}] } };
  const token = { ...transaction, hash: 'token', assetId: '0xAbC', smartContract: {} };
  const foreign = { ...transaction, hash: 'foreign', fromAddress: 'b' };
  const transactions = [transaction, token, foreign, call];
  sandbox.steer('/wallet', new Reply(200, { transactions, totalPages: 5, currentPage: 3 }));
  const page = await new ChainService(COIN.ETH).transactions('0x1 &', '0xA&b', 3);
  expect(page).toMatchObject({ page: 4, pageCount: 5 });
  expect(page.list).toMatchObject([
    { assetId: '3', family: 3, smartContract: null, btc: null, swap: null, eth: { nonce: 7 } },
    { assetId: '0xabc', smartContract: null },
    { assetId: '0xA&b', smartContract: { internalTransactions: '[{}]' } },
  ]);
  // The path is compared in its escaped form, but the query is already decoded. That `0xA&b`
  // arrives whole shows that its ampersand was escaped, as it would otherwise have begun another
  // parameter.
  const request = lastRequest('/wallet');
  expect(request.path).toBe('/wallet/transactions/ETH/0x1%20%26');
  expect(Object.fromEntries(request.query)).toEqual({ page: '3', limit: '20', assetId: '0xA&b' });
});

// Covers an error status, a body that isn't JSON, and JSON without the expected fields.
test.each([new Reply(502), new Reply(200, '<html>busy</html>'), new Reply(200, {})])(
  'history that can’t be read gives an empty page: %o',
  async (answer) => {
    sandbox.steer('/wallet', answer);
    const empty = { list: [], page: 0, pageCount: 0 };
    expect(await new ChainService(COIN.BTC).transactions('address')).toEqual(empty);
    // The count is taken before the call with an empty address and must not grow: without an
    // address, no request is sent.
    const asked = sandbox.requests('/wallet').length;
    expect(await new ChainService(COIN.BTC).transactions('')).toEqual(empty);
    expect(sandbox.requests('/wallet')).toHaveLength(asked);
  },
);

// TRX and BCH have an account on the home screen, but the LTC account isn't shown there, so its
// asset must not be requested either.
test('the portfolio request contains the accounts on the home screen, grouped by coin', async () => {
  const account = { alias: null, type: 0, hide: false, showOnHome: true, createdAt: 1, name: 'A' };
  const add = (family: CoinId, address: string, showOnHome: boolean) =>
    openAccountsStore().create({ ...account, id: `${family}-${address}`, address, family, showOnHome });
  await add(COIN.TRX, ADDRESS, true);
  await add(COIN.BCH, 'qqyx', true);
  await add(COIN.LTC, 'ltc1', false);
  const assets = [
    { id: '18', family: COIN.BCH },
    { id: '5', family: COIN.LTC },
    { id: '1', family: COIN.TRX },
    { id: '1002000', family: COIN.TRX },
  ];
  // Of the three entries in the answer, just the first has a snapshot. The null and the entry
  // without one have to be skipped without an error, and the item gets its `family` from the id of
  // the network around it.
  const item = { id: '1', amount: 2, priceUsd: 0.1, totalUsd: 0.2 };
  sandbox.steer('/wallet', new Reply(200, { portfolio: [{ id: 1, snapshot: [item] }, null, { id: 18 }] }));
  expect(await ApiClient.fetchPortfolio(assets, 'EUR')).toEqual([{ ...item, family: 1 }]);
  // Both TRX assets share one entry, and the BCH address gets its `bitcoincash:` prefix, which the
  // stored account lacks.
  expect(lastRequest('/wallet').body).toEqual({
    networks: [
      { id: 1, addresses: [ADDRESS], asset: ['1', '1002000'] },
      { id: 18, addresses: ['bitcoincash:qqyx'], asset: ['18'] },
    ],
    snapshot: true,
    currency: 'EUR',
  });
  expect(await ApiClient.fetchPortfolio([])).toEqual([]);
  sandbox.steer('/wallet', new Reply(200, '<html>busy</html>'));
  await expect(ApiClient.fetchPortfolio(assets)).rejects.toThrow("can't be read");
  // Takes `totalUsd` out of the item. Such an item must make the whole request fail, as must an
  // answer without a portfolio; otherwise the user would see a balance that is too low.
  const { totalUsd: _, ...worthless } = item;
  for (const answer of [{}, { portfolio: [{ id: 1, snapshot: [worthless] }] }]) {
    sandbox.steer('/wallet', new Reply(200, answer));
    await expect(ApiClient.fetchPortfolio(assets), 'an unknown amount must not count as 0').rejects.toThrow(
      'lacks amounts',
    );
  }
});

// The text comes back whole only if it was escaped: a bare `&` would start another parameter, and
// a bare `#` would cut off the rest.
test('special characters in a search text are escaped, and an error message contains the text', async () => {
  sandbox.steer('/wallet/tokens', new Reply(200, { tokens: [] }));
  await ApiClient.fetchSearchTokens('a&v=1#');
  expect(lastRequest('/wallet/tokens').query.get('query')).toBe('a&v=1#');
  sandbox.steer('/wallet/tokens', new Reply(500));
  await expect(ApiClient.fetchSearchTokens('zel')).rejects.toThrow('Error fetchSearchTokens with filter: zel');
});

// An empty list and a failed request both give 0 instead of an error. The calls have to run one
// after another, because each needs the reply that was steered just before it.
test('the price of ZEL is 0 if the server has none', async () => {
  const service = new ChainService(COIN.TRX);
  const answers = [new Reply(200, [{ priceWithSpread: 42.5 }]), new Reply(200, []), new Reply(503)];
  const prices = [];
  for (const answer of answers) {
    sandbox.steer('/swap-prices', answer);
    prices.push(await service.getZelPrices());
  }
  expect(prices).toEqual([42.5, 0, 0]);
  expect(lastRequest('/swap-prices').body).toMatchObject({
    baseTokenId: 'TRX',
    sourceProfile: { coreVersion: '1.5.20' },
  });
});

// The second entry has no `delegateTo`, so it is the account's own and is left out. Each listed
// entry has fields for both resources: the amount of 5,000,000 becomes text under energy, and the
// bandwidth fields are filled with `'0'` and 0.
test('TRX that were frozen for other accounts are listed with their resource', async () => {
  const other = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
  const frozenList = [
    { type: 'ENERGY', amount: 5_000_000, freezeExpire: 1_900_000_000_000, delegateTo: other },
    { type: 'BANDWIDTH', amount: 1, freezeExpire: 2 },
  ];
  sandbox.steer('/node/tron/api', new Reply(200, { address: ADDRESS, balance: '0', details: { frozenList } }));
  expect(await ApiClient.listFreezedTransactions(ADDRESS)).toEqual({
    delegatedTo: [
      {
        to: other,
        frozenBalanceForBandwidth: '0',
        frozenBalanceForEnergy: '5000000',
        expireTimeForBandwidth: 0,
        expireTimeForEnergy: 1_900_000_000_000,
      },
    ],
  });
});

// The address would close its argument and add a field if it were pasted into the query. The query
// may therefore contain just variable names, and the value travels unchanged in `variables`. The
// last check uses the same kind of answer: no matching transaction gives null.
test('a filter’s values never become part of the GraphQL query', async () => {
  sandbox.steer('/graphql', new Reply(200, { data: { transactions: [] } }));
  const toAddress = '") { secrets }';
  await fetchTransactions({ toAddress, limit: 1 });
  const { query, variables } = lastRequest('/graphql/wallet').body as { query: string; variables: object };
  expect(query).toMatch(
    /^query \(\$toAddress: String, \$limit: Int\) { transactions\(toAddress: \$toAddress, limit: \$limit\)/,
  );
  expect(variables).toEqual({ toAddress, limit: 1 });
  expect(await ApiClient.getTransactionFromExchange({ address: 'a', assetId: '1', bot: 'b' })).toBeNull();
});

// Just the first letter of each field name changes, so `txID` becomes `TxID`. The empty fee
// transaction keeps its 0 and false instead of losing those fields. `toEqual` also shows that
// `deviceId` isn't sent as part of the profile.
test('a swap request contains both signed transactions with capitalised field names', async () => {
  sandbox.steer('/graphql/swap', new Reply(200, { data: { runSwap: { broadcastId: 'id' } } }));
  const empty = {
    address: '',
    coin: 0,
    txID: '',
    rawTX: '',
    signature: '',
    specific: '',
    result: false,
    resultMessage: '',
  };
  const texts = { quoteAddress: 'q', base: 'TRX', quote: 'BTC', baseTokenId: 'TRX', quoteTokenId: 'BTC', quoteTag: '' };
  const profile = { device: 'd', appVersion: '4', coreVersion: '1', os: 'ios', deviceId: 'x' };
  const txPayload = { ...empty, coin: 1, rawTX: 'ab' };
  await submitSwap({
    ...texts,
    ...profile,
    baseFamily: 'TRX',
    quoteFamily: 'BTC',
    baseAddress: 'b',
    txPayload,
    feeTxPayload: empty,
  });
  const { variables } = lastRequest('/graphql/swap').body as { variables: Record<string, object> };
  expect(variables.txPayload).toMatchObject({ Coin: 1, RawTX: 'ab', TxID: '' });
  expect(variables.feeTxPayload).toMatchObject({ Coin: 0, Result: false });
  expect(variables.sourceProfile).toEqual({ device: 'd', appVersion: '4', coreVersion: '1', os: 'ios' });
});

// The first two codes have messages of their own. `TypeError` has none, so the given fallback is
// used.
test('an operation error has the message of its code, or else the given fallback', () => {
  const messages = ['error@calcFee', 'error@pendingtransactions', 'TypeError'].map(
    (code) => new OperationError(code, 'fallback').message,
  );
  expect(messages).toEqual(['Error when calculate the fee', 'You have pending transactions. Please wait.', 'fallback']);
});

// The cast gets 7 past the compiler, so that the check at run time is tested. The constructor
// itself throws, hence the function around it.
test('an unknown coin id is refused with an error that contains it', () => {
  expect(() => new ChainService(7 as CoinId)).toThrow('7 typeof number not found');
});
