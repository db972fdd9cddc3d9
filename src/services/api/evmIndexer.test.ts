/*
 * Checks the pending part of a balance and the handling of replaced transactions. The first group
 * passes hand-made transactions straight to the calculation, while the later tests replace `fetch`
 * with a fixed account and go through the indexer client or the service. Addresses differ in case
 * on purpose, because they must match regardless of it.
 */
import { COIN } from '@wallet-sdk/coins';
import { afterEach, expect, test, vi } from 'vitest';
import { EthereumService } from '../chains/EthereumService';
import { type EvmTransaction, fetchEvmAccount, getUnconfirmedBalance } from './evmIndexer';

const ETHER = '1000000000000000000';
const TOKEN = '0xDAC17F958D2ee523a2206206994597C13D831ec7';

afterEach(() => vi.restoreAllMocks());

/**
 * `more` replaces whole fields: a new `ethereumSpecific` with only a nonce also drops the gas
 * values.
 */
function waiting(from: string, to: string, more: Partial<EvmTransaction> = {}): EvmTransaction {
  return {
    confirmations: 0,
    value: ETHER,
    vin: [{ addresses: [from] }],
    vout: [{ addresses: [to] }],
    ethereumSpecific: { nonce: 7, gasPrice: '20000000000', gasLimit: 21000 },
    ...more,
  };
}
/**
 * The transaction itself moves no coins, so for the main coin only the gas counts.
 */
const ofToken = (from: string, to: string) =>
  waiting('0xA', TOKEN, { value: '0', tokenTransfers: [{ from, to, token: TOKEN, value: '250' }] });

// The gas is 20000000000 × 21000 = 420000000000000, which is added to outgoing coins only. Both
// transfers in the replacement case have nonce 7, so just the first is counted.
test.each<[string, EvmTransaction[], string, string]>([
  ['outgoing coins and their gas', [waiting('0xa', '0xb')], '3', '-1000420000000000000'],
  ['incoming coins', [waiting('0xb', '0xa')], '3', ETHER],
  ['coins that an address sends to itself', [waiting('0xa', '0xA')], '3', '0'],
  ['a transfer that was mined already', [waiting('0xa', '0xb', { confirmations: 1 })], '3', '0'],
  [
    'a replaced transfer, which counts once',
    [waiting('0xa', '0xb'), waiting('0xa', '0xc')],
    '3',
    '-1000420000000000000',
  ],
  ['outgoing tokens', [ofToken('0xa', '0xb')], TOKEN.toLowerCase(), '-250'],
  ['incoming tokens', [ofToken('0xb', '0xa')], TOKEN, '250'],
  ['the gas of a token transfer', [ofToken('0xa', '0xb')], '3', '-420000000000000'],
  ['another token', [ofToken('0xa', '0xb')], '0xother', '0'],
])('pending transactions change the balance by the right amount: %s', (_name, transactions, assetId, sum) => {
  expect(getUnconfirmedBalance('0xA', assetId, transactions).toFixed()).toBe(sum);
});

const overtaking = { ethereumSpecific: { nonce: 7 }, confirmations: 3 };

// Both rows lead to 8 as the next nonce, either as reported or as the highest mined nonce, 7, plus
// 1.
test.each([
  ['the confirmed nonce that the indexer reports', { confirmedNonce: '8' }, []],
  ['the mined transaction itself', {}, [waiting('0xa', '0xd', overtaking)]],
])(
  'a pending transaction is left out if its nonce was used by a mined one, recognised by %s',
  async (_, told, mined) => {
    // Nonce 7 is below 8, so the first transaction is dropped. The one with nonce 8 stays, as does
    // the mined one, because it has confirmations.
    const transactions = [waiting('0xa', '0xb'), waiting('0xa', '0xc', { ethereumSpecific: { nonce: 8 } }), ...mined];
    // `nonce` includes pending transactions, so it doesn't show which nonces were mined.
    const account = { address: '0xa', balance: ETHER, nonce: '9', unconfirmedTxs: 2, transactions, ...told };
    // Each call needs a new response, since a body can be read only once and pending transactions
    // cause a second request.
    vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(JSON.stringify(account)));
    expect((await fetchEvmAccount(COIN.ETH, '0xA')).transactions).toEqual(transactions.slice(1));
    await expect(fetchEvmAccount(COIN.ETH, '0xB')).rejects.toThrow('another address');
  },
);

test("a token's balance is read with one request if no transaction is pending", async () => {
  const account = { address: '0xa', balance: ETHER, unconfirmedTxs: 0, tokens: [{ contract: '0xc', balance: '5' }] };
  const fetch = vi.spyOn(globalThis, 'fetch').mockImplementation(async () => new Response(JSON.stringify(account)));
  expect(await new EthereumService(COIN.ETH).balance('0xa', '0xc')).toMatchObject({ id: '0xc', balance: '5' });
  expect(fetch).toHaveBeenCalledTimes(1);
});
