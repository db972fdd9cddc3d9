/*
 * Tests the TRON client against a simulated node. One sandbox and one client serve the tests up to
 * the last, which has a fetch function of its own. The transfer cases set up the accounts of
 * sender and recipient and compare what `build` returns, while the error cases make the node give
 * a fixed reply. The missing amounts are exact sums in sun, so they depend on the energy price and
 * on the size of the transaction.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../../sandbox/index.ts';
import { Reply } from '../../sandbox/types.ts';
import { createJsonRequest } from '../http.ts';
import type { SdkBuild } from '../types.ts';
import { createTronChain, type TronChain } from './index.ts';

const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const FROM = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const TO = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const TRX = 1_000_000n;

let sandbox: Sandbox;
let tron: TronChain;
beforeAll(async () => {
  sandbox = await startSandbox({ startingCoins: false });
  tron = createTronChain({
    node: `${sandbox.url}/node/tron/wallet`,
    request: createJsonRequest(fetch),
    // `createTronChain` takes only `node` and `request` from its context, so these two can stay
    // empty.
    sent: () => [],
    lost: () => [],
  });
});
afterEach(() => sandbox.release());
afterAll(() => sandbox.close());

interface Given {
  trx: bigint;
  /**
   * Whether the recipient already holds 1 unit of USDT. Otherwise the contract has to store a new
   * balance, which costs 6.6 TRX more here.
   */
  isHolder?: boolean;
  /** TRX frozen for energy. */
  frozen?: bigint;
  /** Bytes of the free bandwidth that are used already. */
  used?: number;
  amount?: bigint;
  feeLimit?: number;
  /** Another transfer that is sent before this one. */
  first?: { amount: string; tokenID?: string };
}

// A transfer to a new holder costs 13,028,500 sun for energy, plus 345,000 for its 345 bytes if
// free bandwidth doesn't cover them. So 7,028,500 are missing with 6 TRX. After a payment of 37 of
// the 50 TRX, 13,373,500 - 13,000,000 = 373,500 are missing. After a transfer of 1 unit of USDT,
// the simulation tries 100 + 1 units, but the sender holds 100, so the contract refuses.
test.each<[string, Given, Partial<SdkBuild>]>([
  ['to an address that holds none', { trx: 6n * TRX }, { success: false, missing: '7028500' }],
  ['to an address that holds some', { trx: 6n * TRX, isHolder: true }, { success: false, missing: '428500' }],
  ['to an address that holds some, with just enough TRX', { trx: 6_428_500n, isHolder: true }, { success: true }],
  ['that is paid with energy from frozen TRX', { trx: 6n * TRX, frozen: 13_000n * TRX }, { success: true }],
  ['without free bandwidth', { trx: 13_028_500n, used: 600 }, { success: false, missing: '345000' }],
  ['that the contract refuses', { trx: 50n * TRX, amount: 101n }, { success: false, code: 3 }],
  ['that costs more than its fee limit', { trx: 50n * TRX, feeLimit: 13_000_000 }, { success: false, code: 1 }],
  // The first payment leaves too little free bandwidth for the second.
  [
    'after a payment of TRX that leaves too little',
    { trx: 50n * TRX, first: { amount: '37000000' } },
    { success: false, missing: '373500' },
  ],
  [
    'after another transfer of USDT that leaves too little',
    { trx: 50n * TRX, first: { amount: '1', tokenID: USDT } },
    { success: false, code: 3 },
  ],
  ['after a payment of TRX that leaves enough', { trx: 50n * TRX, first: { amount: '30000000' } }, { success: true }],
])(
  'a transfer of USDT is built, or refused with the amount of TRX that is missing: a transfer %s',
  async (_, given, expected) => {
    const { trx, isHolder = false, frozen = 0n, used = 0, amount = 100n, feeLimit = 40_000_000 } = given;
    const first = given.first && { to: TO, feeLimit, ...given.first };
    const account = sandbox.chains.tron.accounts.open(FROM);
    Object.assign(account, { balance: trx, frozen: [{ resource: 'ENERGY', amount: frozen, expires: 0 }] });
    account.used.free = { amount: used, time: Date.now() };
    // Funds the difference, which can be negative, so that the address ends up with exactly
    // `units` whatever an earlier case left.
    const hold = (address: string, units: bigint) =>
      sandbox.chains.fund('TRX', address, units - sandbox.chains.balance('TRX', address, USDT), USDT);
    hold(FROM, 100n);
    hold(TO, isHolder ? 1n : 0n);

    const built = await tron.build({ from: FROM, to: TO, amount, options: { tokenID: USDT, feeLimit, first } });
    // `toEqual` treats undefined as absent, so `{ success: true }` also demands that there is no
    // code and no missing amount.
    expect({ success: built.success, code: built.code, missing: built.missing }).toEqual(expected);
  },
);

test('an error of the node counts even with status 200, and a busy node counts as no answer', async () => {
  const questions = [
    () => tron.account(FROM),
    () => tron.isContract(USDT),
    () => tron.find('00'.repeat(32)),
    () => tron.build({ from: FROM, to: TO, amount: 5n, options: {} }),
    () => tron.submit({ rawTX: '00', signature: '' }),
  ];
  // The keys are the names of the expected errors. The first reason matches neither `BUSY` nor
  // `UNREADABLE`, so it becomes a plain `Error`.
  const reasons = {
    Error: 'class java.lang.NullPointerException : null',
    NoAnswer: 'class java.lang.IllegalAccessException : lack of computing resources',
  };
  for (const [name, reason] of Object.entries(reasons)) {
    sandbox.steer('/node/tron/wallet', new Reply(200, { Error: reason }));
    for (const ask of questions) await expect(ask(), String(ask)).rejects.toMatchObject({ name });
  }
  // This reply has no `Error` field, so it passes through `ask`, and `submit` itself turns the
  // code into `NoAnswer`.
  sandbox.steer('/node/tron/wallet', new Reply(200, { result: false, code: 'SERVER_BUSY', message: 'Server busy.' }));
  await expect(tron.submit({ rawTX: '00', signature: '' })).rejects.toMatchObject({ name: 'NoAnswer' });
});

test('a payment that is mined during the search for it is found', async () => {
  const id = '11'.repeat(32);
  let isMined = false;
  const answer: typeof fetch = async (address) => {
    // The payment is pending during the first request and mined from then on. `find` asks for
    // pending transactions first and gets it at once. In the other order, the search by id would
    // come too early and the search among the pending ones too late.
    const isHere = String(address).endsWith('frompending') ? !isMined : isMined;
    isMined = true;
    return Response.json(isHere ? { txID: id } : {});
  };
  const node = createTronChain({
    node: 'http://node',
    request: createJsonRequest(answer),
    sent: () => [],
    lost: () => [],
  });
  expect(await node.find(id)).toMatchObject({ isFailed: false });
});
