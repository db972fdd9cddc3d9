/**
 * Tests what the wallet reads from the responses of the chains' real servers. The responses follow the servers'
 * documentation.
 */
import { expect, test } from 'vitest';
import { createChains } from './chains.ts';
import { COIN, type Ticker } from './coins.ts';
import type { JsonRequest } from './http.ts';
import type { NodeAddresses } from './types.ts';

/**
 * The tests work on the chains directly and not on the whole SDK, so no PIN, key store or journal
 * is involved.
 */
type Chains = ReturnType<typeof createChains>;
/** Responses, keyed by a part of the request's URL or body. */
type Answers = Record<string, unknown>;

/**
 * Creates the chains on top of canned answers instead of a network. An answer is looked up anew
 * for each request, so the same piece can serve several requests.
 */
function open(answers: Answers): Chains {
  const request: JsonRequest = async (address, { body } = {}) => {
    // Joins the decoded URL and the JSON body with one space, so one piece can span both, as in
    // `getblock {"detail":false`. Decoding lets a piece contain a plain colon, as in
    // `bitcoincash:`, even if the URL escapes it. A request without a body ends in a pair of
    // quotes.
    const question = `${decodeURIComponent(address)} ${JSON.stringify(body ?? '')}`;
    // The first matching piece wins, in the order in which the answers are written. A piece that
    // is contained in another one therefore has to come after it.
    const key = Object.keys(answers).find((piece) => question.includes(piece));
    // Compares with undefined because the empty piece is a valid key, though it is falsy. It
    // matches every question.
    if (key === undefined) throw new Error(`Nothing answers ${question}`);
    return answers[key];
  };
  // Gives each ticker a made-up address of its own. The cast is needed because the object has only
  // the chains' nodes and lacks `services`, which `createChains` isn't given here either.
  const nodes = Object.fromEntries(Object.keys(COIN).map((ticker) => [ticker, `https://${ticker}`]));
  // The tracker is a stub with empty lists, so no earlier transaction of the account influences
  // what a chain builds.
  return createChains(nodes as unknown as NodeAddresses, request, () => ({ sent: () => [], lost: () => [] }));
}

const LTC = 'ltc1qjmxnz78nmc8nq77wuxh25n2es7rzm5c2rkk4wh';
const BCH = 'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6';
const ETH = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const TRX = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const XRP = 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3';
const USDT = { TRX: 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t', ETH: '0xdAC17F958D2ee523a2206206994597C13D831ec7' };

/**
 * The address has received 700000 and sent 200000, which leaves 500000. The pending -120000 is
 * reported separately and mustn't be subtracted from the balance. Fields in `more` replace the
 * defaults.
 */
const utxoAddress = (address: string, more = {}) => ({
  page: 1,
  totalPages: 1,
  itemsOnPage: 1000,
  address,
  balance: '500000',
  totalReceived: '700000',
  totalSent: '200000',
  unconfirmedBalance: '-120000',
  unconfirmedTxs: 1,
  txs: 3,
  ...more,
});

const token = { type: 'ERC20', standard: 'ERC20', name: 'Tether USD', symbol: 'USDT', decimals: 6, transfers: 3 };
/**
 * The second token is an NFT with `ids` but neither a balance nor decimals. Reading it mustn't
 * fail or disturb the ERC20 token beside it.
 */
const evmAddress = {
  address: ETH,
  balance: '21004631949601199',
  unconfirmedBalance: '0',
  unconfirmedTxs: 0,
  txs: 5,
  nonTokenTxs: 3,
  nonce: '1',
  confirmedNonce: '1',
  tokens: [
    { ...token, contract: USDT.ETH, balance: '4913000000' },
    { ...token, type: 'ERC721', standard: 'ERC721', contract: BCH, decimals: undefined, ids: ['1'] },
  ],
};

const xrpAccount = {
  account_data: { Account: XRP, Balance: '25000000', Flags: 0, OwnerCount: 3, Sequence: 7, index: '4F83A2CF7E70F7' },
  ledger_current_index: 97_500_001,
  queue_data: { txn_count: 0 },
  status: 'success',
  validated: false,
};
/**
 * `more` is merged into `state`. Without `xrpReserves`, the response has no validated ledger, and
 * the test of the syncing server then expects a reserve of 20000000.
 */
const xrpState = (more = {}) => ({
  state: { build_version: '2.4.0', load_base: 256, server_state: 'full', ...more },
  status: 'success',
});
/**
 * An account's reserve is the base plus one increment per owned object: 1000000 + 3 × 200000 =
 * 1600000 for `xrpAccount`. An address without an account needs just the base, 1000000.
 */
const xrpReserves = {
  validated_ledger: { base_fee: 10, reserve_base: 1_000_000, reserve_inc: 200_000, seq: 97_500_000 },
};
/**
 * The part that all pages of token lines share. The tests add the lines, and a `marker` if another
 * page follows. Balances there are decimal texts and are expected with six decimals: 1.5e-1
 * becomes 150000.
 */
const xrpLines = { account: XRP, ledger_hash: 'F00D', ledger_index: 97_500_000, validated: true, status: 'success' };
/**
 * The server reports errors inside an ordinary response, so the request itself succeeds.
 * `actNotFound` has to be read as a balance of 0, not as a failure.
 */
const xrpError = (error: string) => ({ result: { error, error_code: 19, status: 'error', request: {} } });

/**
 * Some entries of `frozenV2` lack a type or an amount, because the node leaves out default values.
 * The balance of 5000000 also decides which simulated transfers below can be paid.
 */
const tronAccount = {
  address: TRX,
  balance: 5_000_000,
  create_time: 1_700_000_000_000,
  net_window_size: 28_800_000,
  frozenV2: [{}, { type: 'ENERGY', amount: 3_000_000 }, { type: 'TRON_POWER' }],
  assetV2: [{ key: '1002000', value: 1_234_567 }],
  free_asset_net_usageV2: [{ key: '1002000', value: 0 }],
};

/**
 * Returns a function, because a row of the table is written before its chains exist.
 */
const account = (ticker: Ticker, address: string) => (chains: Chains) => chains[COIN[ticker]].account(address);

test.each<[string, Answers, (chains: Chains) => Promise<unknown>, object]>([
  [
    'an address with a pending payment',
    { [`/address/${LTC}?details=tokenBalances`]: utxoAddress(LTC) },
    account('LTC', LTC),
    { balance: '500000', unconfirmedBalance: '-120000', unconfirmedTxs: 1 },
  ],
  [
    'a Bitcoin Cash address, which the server knows only with its prefix',
    { [`/address/bitcoincash:${BCH}?details=tokenBalances`]: utxoAddress(`bitcoincash:${BCH}`) },
    account('BCH', BCH),
    { balance: '500000' },
  ],
  [
    'an ERC20 token, beside an NFT that has no balance',
    { [`/address/${ETH}`]: evmAddress },
    account('ETH', ETH),
    { balance: '21004631949601199', unconfirmedBalance: '0', tokens: { [USDT.ETH]: { balance: '4913000000' } } },
  ],
  [
    'an XRP account whose three objects raise its reserve',
    {
      account_info: { result: xrpAccount },
      '"server_state","params":[{"ledger_index":"current"}]': { result: xrpState(xrpReserves) },
      [`"account_lines","params":[{"account":"${XRP}"}]`]: {
        result: { ...xrpLines, marker: '5F,0', lines: [{ account: XRP, balance: '1.5e-1', currency: 'USD' }] },
      },
      '"marker":"5F,0"': { result: { ...xrpLines, lines: [{ account: XRP, balance: '7', currency: 'EUR' }] } },
    },
    account('XRP', XRP),
    {
      balance: '25000000',
      tokens: { [`USD.${XRP}`]: { balance: '150000' }, [`EUR.${XRP}`]: { balance: '7000000' } },
      specific: { reserve_balance: '1600000', Active: true },
    },
  ],
  [
    'an XRP address that has no account yet',
    { account_info: xrpError('actNotFound'), server_state: { result: xrpState(xrpReserves) } },
    account('XRP', XRP),
    { balance: '0', specific: { reserve_balance: '1000000', Active: false } },
  ],
  [
    'an XRP server that is still syncing',
    { account_info: xrpError('actNotFound'), server_state: { result: xrpState({ server_state: 'syncing' }) } },
    account('XRP', XRP),
    { specific: { reserve_balance: '20000000', Active: false } },
  ],
  [
    'TRC10 tokens',
    { getaccount: tronAccount },
    account('TRX', TRX),
    { balance: '5000000', tokens: { 1002000: { id: '1002000', balance: '1234567' } } },
  ],
  ['an address that is new to TRON', { getaccount: {} }, account('TRX', TRX), { balance: '0', tokens: {} }],
])("reads a real server's response: %s", async (_, answers, ask, expected) => {
  // `toMatchObject` ignores additional fields, so each row names only the ones that it is about.
  expect(await ask(open(answers))).toMatchObject(expected);
});

test.each(['BTC', 'BCH', 'ETH', 'BNB', 'XRP'] as const)(
  '%s: an empty response, or one about another address, is an error and not a balance of 0',
  async (ticker) => {
    const address = { BTC: 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu', BCH, ETH, XRP, BNB: 'bnb1' }[ticker];
    const other = { address: 'other', balance: '5', balances: [] };
    // The last answer has XRP's shape: it reports success, but for another account. Every coin
    // gets all three answers.
    for (const answer of [{}, other, { result: { status: 'success', account_data: { Account: 'other' } } }]) {
      // The empty piece matches every question, so whatever the chain asks, it gets this answer.
      const balance = account(ticker, address)(open({ '': answer }));
      await expect(balance, JSON.stringify(answer)).rejects.toThrow("can't be read");
    }
  },
);

const head = {
  blockID: '000000000471a5f0d9c8f1a3b7c0e6a2d4f5b6c7d8e9fa0b1c2d3e4f5a6b7c8d',
  block_header: { raw_data: { number: 74_556_912, txTrieRoot: '00', timestamp: 1_767_225_600_000, version: 32 } },
};
const prices = {
  chainParameter: [
    { key: 'getMaintenanceTimeInterval', value: 21_600_000 },
    { key: 'getTransactionFee', value: 1000 },
    { key: 'getAllowUpdateAccountName' },
    { key: 'getEnergyFee', value: 100 },
  ],
};
/** The simulated transfer of a token whose contract returns "false" (zeros) although the transfer succeeds. */
const simulation = {
  constant_result: ['0'.repeat(64)],
  result: { result: true },
  transaction: { ret: [{}], txID: '00' },
};
/**
 * 300 units of free bandwidth are left. Without `EnergyLimit`, the account has no energy, so the
 * whole energy has to be paid in TRX.
 */
const resources = {
  freeNetUsed: 300,
  freeNetLimit: 600,
  TotalNetLimit: 43_200_000_000,
  TotalEnergyWeight: 19_000_000_000,
};

// Energy costs 100 a unit, and 345 bytes of bandwidth cost 1000 each, as the 300 free units don't
// suffice. 46000 energy thus needs 4600000 + 345000 = 4945000, which the balance of 5000000
// covers. 64285 energy needs 6428500 + 345000 = 6773500, so 1773500 is missing. `energy_used`
// already includes the penalty; adding it again would raise the result by 3463600.
test.each<[string, simulated: object, resources: object, expected: object]>([
  ['can be paid', { ...simulation, energy_used: 46_000 }, resources, { success: true }],
  [
    'can be paid with energy',
    { ...simulation, energy_used: 64_285 },
    { ...resources, EnergyLimit: 65_000 },
    { success: true },
  ],
  [
    'needs more TRX than the account has',
    { ...simulation, energy_used: 64_285, energy_penalty: 34_636 },
    resources,
    { missing: '1773500' },
  ],
  [
    'would fail',
    {
      result: { result: true, message: 'REVERT opcode executed' },
      energy_used: 1817,
      constant_result: ['08c379a0'],
      transaction: { ret: [{ ret: 'FAILED' }] },
    },
    resources,
    { success: false, code: 3 },
  ],
  [
    'calls an address without a contract',
    { result: { code: 'CONTRACT_VALIDATE_ERROR', message: '536d61727420636f6e7472616374206973206e6f74206578697374' } },
    resources,
    { success: false, code: 3 },
  ],
])('the node simulates a TRC20 transfer that %s', async (_, tried, held, expected) => {
  // `getaccountresource` has to precede `getaccount`, which is a part of it and would otherwise
  // answer both requests.
  const chains = open({
    'getblock {"detail":false': head,
    getchainparameters: prices,
    getaccountresource: held,
    triggerconstantcontract: tried,
    getaccount: tronAccount,
  });
  // The fee limit is far above the 6428500 that the most expensive row spends on energy, so it
  // isn't what stops a transfer.
  const options = { tokenID: USDT.TRX, feeLimit: 40_000_000 };
  const { success, code, missing } = await chains[COIN.TRX].build({ from: TRX, to: USDT.TRX, amount: 5n, options });
  expect({ success, code, missing }).toMatchObject(expected);
});

/**
 * A transaction created by Litecoin's own node. The transaction pegs coins out of MWEB, the part of Litecoin that hides
 * amounts.
 */
const PEGOUT = {
  id: '636f7a99ab4b044e6b08b2369f16042b32e8aadb6a893c0afa19768356d32f98',
  hex:
    '0200000000080143207a493b3d80900fa11e40a7e51a1c220fbb3817dd0a8a2d415aa9170ed5c60000000000ffffffff0206e2d99e03000000' +
    '2258209c1936a8a7ee8c307f1f0282ea1e4f1e932027e2cb4e811baf2fa898d1b0416a0027b92900000000160014096ed4e66680946012d9dd' +
    '561b7bbb6045bb987e0000000000',
};

// Five and six lie on both sides of the limit. Coins that are too young give a result with code 2,
// not an exception.
test.each([
  [5, { success: false, code: 2 }],
  [6, { success: true }],
])(
  "coins pegged out of Litecoin's MWEB can be spent after six confirmations: they have %i",
  async (confirmations, expected) => {
    const from = 'ltc1qp9hdfenxsz2xqykem4tpk7amvpzmhxr79yhth2';
    // The entry under `/utxo/` doesn't show that the coins come from MWEB, and `vin` and `vout`
    // are empty, so only the raw transaction can tell. The 700000000 far exceed the amount sent,
    // which leaves the confirmations as the only difference between the rows.
    const chains = open({
      '/utxo/': [{ txid: PEGOUT.id, vout: 1, value: '700000000', height: 436, confirmations }],
      [`/tx/${PEGOUT.id}`]: { txid: PEGOUT.id, vin: [], vout: [], confirmations, hex: PEGOUT.hex },
      '/address/': utxoAddress(from, { transactions: [] }),
    });
    // The fee rate is given because no answer is prepared for a question about fees.
    const built = await chains[COIN.LTC].build({ from, to: LTC, amount: 5_000_000n, options: { satsPerBytes: 10 } });
    expect(built).toMatchObject(expected);
  },
);
