/*
 * Sends the request desk JSON messages as a page would, and checks which host callbacks run and
 * which replies the page hears. The sandbox and its funded accounts are shared by the whole run,
 * while `beforeEach` builds a new desk and resets the mocks, `isCovered`, `heard` and the address.
 * Host callbacks are mocks that don't answer by themselves, so a test takes the reply function
 * from the recorded call and plays the user's part. A request that isn't answered stays pending
 * and blocks the next one.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { TronWeb } from 'tronweb';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { CANCELLED, type DappReply, type ReplyToPage } from '../types';

const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * Imported dynamically, so that these modules are evaluated only once the sandbox runs. Static
 * imports would be evaluated before it starts.
 */
const { createRequestDesk } = await import('./requestDesk');
const { getEstimatedFee } = await import('../sign/estimatedFee');

const TRON = 'TUEZSdKsoDHQMeZwihtdoBiN46zxhGWYdH';
const ETH = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
const TRUSTED = '0xCD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826';
const URL = 'https://shop.io/cart';
/**
 * Two ETH in wei. It is a bigint because the number is too large for exact arithmetic with
 * `number`.
 */
const BALANCE = 2n * 10n ** 18n;

sandbox.chains.fund('TRX', TRON, 1n);
sandbox.chains.fund('ETH', ETH, BALANCE);
// One unit of the token is exactly what the transfer in the gas test moves.
sandbox.chains.fund('ETH', ETH, 1n, USDT);

/**
 * The desk reads this object again through `host()` whenever it needs it, so a test can switch
 * accounts by setting `address`, even in the middle of a call.
 */
const host = {
  address: TRON,
  onSign: vi.fn(),
  onRequestAction: vi.fn(),
  onRequestGone: vi.fn(),
  onChooseAccount: vi.fn<(family: number, url: string) => Promise<void>>(),
};
const tellAsking = vi.fn();
let isCovered = false;
/** The replies that the page has received, by the id of its request. */
let heard: Record<string, DappReply> = {};
let desk: ReturnType<typeof createRequestDesk>;

beforeEach(() => {
  // Also removes the implementations that a test has set. `onChooseAccount` then returns
  // undefined, so a test in which the chooser opens must first give it a promise to return.
  vi.resetAllMocks();
  isCovered = false;
  heard = {};
  host.address = TRON;
  // Serves both kinds of reply. A second reply with the same id replaces the first.
  const note = (id: string, reply: DappReply) => {
    heard[id] = reply;
  };
  desk = createRequestDesk({
    host: () => host,
    url: () => URL,
    isCovered: () => isCovered,
    postSign: note,
    postAction: note,
    tellAsking,
    // Renders at once, so a request has reached the host by the time `desk.sign` returns.
    whenRendered: (next) => next(),
  });
});

const sign = (eventId: string, data: unknown = { txID: '1' }) => desk.sign(JSON.stringify({ eventId, data }));
/**
 * The method is also the id, so replies are found under `heard[method]`. `more` is spread last and
 * can add fields that a page might forge.
 */
const call = (method: string, params: unknown[] = [], more = {}) =>
  desk.call(JSON.stringify({ id: method, method, params, ...more }));
/**
 * Compares only the code, so the wording of a refusal can change freely.
 */
const refusal = (code: number) => ({ error: expect.objectContaining({ code }) });

// String data makes the request a `signup`, and an object leaves it a `contract`. In the last case
// the page claims to be another site, but its `url` is dropped.
test.for([
  [
    { eventId: '7', data: '48656c6c6f' },
    { type: 'signup', data: '48656c6c6f' },
  ],
  [
    { eventId: '7', data: '00', version: 2 },
    { type: 'signup', data: '00', version: 2 },
  ],
  [
    { eventId: '7', data: { txID: '1' }, url: 'https://bank.io' },
    { type: 'contract', data: { txID: '1' } },
  ],
] as const)(
  "the page's message %o becomes the request %o, with the URL that the view reports",
  ([message, request]) => {
    desk.sign(JSON.stringify(message));
    expect(host.onSign).toHaveBeenCalledWith({ url: URL, ...request }, expect.any(Function), '7');
  },
);

test("a request to sign that isn't JSON gets no reply, and other calls that aren't JSON are ignored", () => {
  // Text that isn't JSON has no id to answer to, so the host gets null for both the reply function
  // and the id, and nothing becomes pending.
  desk.sign('hello');
  expect(host.onSign).toHaveBeenCalledWith({ url: URL, type: 'contract', data: 'hello' }, null, null);
  // Returns at the JSON check, before anything asynchronous, so it needn't be awaited.
  desk.call('hello');
  expect(host.onRequestAction).not.toHaveBeenCalled();
});

test('only one request is open at a time, and it is answered only once', () => {
  sign('1');
  sign('2');
  expect(heard).toEqual({ 2: refusal(-32002) });
  const reply: ReplyToPage = host.onSign.mock.calls[0]?.[1];
  expect(tellAsking).toHaveBeenLastCalledWith(true);
  reply('signed');
  reply('signed again');
  expect(heard[1]).toBe('signed');
  expect(tellAsking).toHaveBeenLastCalledWith(false);
  // Accepted because the reply to request 1 has cleared the pending request. The two calls of
  // `onSign` are for requests 1 and 3.
  sign('3');
  expect(host.onSign).toHaveBeenCalledTimes(2);
});

test('a page that repeats its request after each refusal is silenced for 10 seconds, so that the user can leave', async () => {
  // Fakes only `Date`, so that calls to the sandbox still run on real timers.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  host.address = ETH;
  let decision: object = CANCELLED;
  host.onRequestAction.mockImplementation((_call, reply: ReplyToPage) => reply(decision));
  /** Sends a request every two seconds. Returns the seconds at which the user was asked. */
  async function nag(seconds: number, meanwhile = async () => {}) {
    const asked: number[] = [];
    for (let second = 0; second < seconds; second += 2) {
      const before = host.onRequestAction.mock.calls.length;
      await call('personal_sign', ['0x00', ETH]);
      if (host.onRequestAction.mock.calls.length > before) asked.push(second);
      await meanwhile();
      vi.advanceTimersByTime(2_000);
    }
    return asked;
  }
  // The refusals at 0, 2, 4 and 6 raise the count to 4, which is more than `MOST_TRIES`. Requests
  // at 8 to 14 are refused silently and don't renew the time. At 16, ten seconds after the refusal
  // at 6, the user is asked again and the count restarts at 1.
  expect(await nag(20)).toEqual([0, 2, 4, 6, 16, 18]);
  expect(heard.personal_sign).toEqual(CANCELLED);

  // A successful call that doesn't ask the user must not reset the count of refused requests.
  vi.advanceTimersByTime(10_000);
  const recover = async () => {
    decision = { result: ETH, error: null };
    // Reaches `onRequestAction` without passing through `askUser`. It runs after `nag` has
    // compared the number of calls, so it isn't listed as a question to the user.
    await call('personal_ecRecover', ['0x00', '0x00']);
    decision = CANCELLED;
  };
  expect(await nag(14, recover)).toEqual([0, 2, 4, 6]);

  vi.advanceTimersByTime(10_000);
  expect(await nag(6)).toHaveLength(3);
  decision = { result: '0x', error: null };
  expect(await nag(2)).toHaveLength(1);
  decision = CANCELLED;
  // The approval has set the count from 3 back to 0, so four more refusals fit. Without that, only
  // the first of these requests would be shown.
  expect(await nag(8)).toHaveLength(4);
});

test("a request is cancelled when its page is covered or replaced, and a covered page can't make new ones", () => {
  sign('1');
  const reply: ReplyToPage = host.onSign.mock.lastCall?.[1];
  // The user has already been shown the request, so the host is told that it is gone and the page
  // hears nothing yet.
  desk.close();
  expect(host.onRequestGone).toHaveBeenCalledOnce();
  // The signature may already have been sent. If the page were told of a refusal, it might let the user pay again.
  expect(heard).toEqual({});
  reply('signed');
  expect(heard[1]).toBe('signed');

  sign('2');
  desk.pageChanged();
  expect(host.onRequestGone).toHaveBeenCalledTimes(2);
  // Accepted although request 2 was never answered, because `pageChanged` forgets the pending
  // request.
  sign('3');
  expect(host.onSign).toHaveBeenCalledTimes(3);
  // Drops request 3, so that only the cover can stop what follows. Text that isn't JSON is ignored
  // while a request is pending, too.
  desk.pageChanged();

  isCovered = true;
  sign('4');
  desk.sign('hello');
  expect(heard[4]).toEqual(CANCELLED);
  expect(host.onSign).toHaveBeenCalledTimes(3);
});

test("a page's first request is refused if the page turns out to be dangerous", () => {
  let draw = () => {};
  // This desk keeps the render callback in `draw`, so the test decides when the screen is up to
  // date.
  const late = createRequestDesk({
    host: () => host,
    url: () => URL,
    isCovered: () => isCovered,
    postAction: vi.fn(),
    tellAsking,
    postSign: (id, reply) => {
      heard[id] = reply;
    },
    whenRendered: (next) => {
      draw = next;
    },
  });
  late.sign(JSON.stringify({ eventId: '1', data: '00' }));
  // The cover appears after the request was accepted but before it is shown. The desk must
  // therefore check again after the render.
  isCovered = true;
  draw();
  expect(host.onSign).not.toHaveBeenCalled();
  expect(heard[1]).toEqual(CANCELLED);
});

test('a request is refused if the current account belongs to another chain', async () => {
  await call('personal_sign', ['0x00', ETH]);
  expect(heard).toEqual({ personal_sign: refusal(4100) });
  // `sign` accepts only TRON accounts, so the same refusal now comes for the other chain.
  host.address = ETH;
  sign('1');
  expect(heard[1]).toEqual(refusal(4100));
  expect(host.onSign).not.toHaveBeenCalled();
});

test('a page that asks for an account of another chain lets the user choose one, or is refused if none is chosen', async () => {
  let leave = () => {};
  host.onChooseAccount.mockImplementation(
    () =>
      new Promise((resolve) => {
        leave = resolve;
      }),
  );
  await call('tron_requestAccounts');
  expect(heard.tron_requestAccounts).toEqual({ result: [TRON], error: null });
  expect(host.onChooseAccount).not.toHaveBeenCalled();

  // Resolves as soon as the chooser is open. The page's answer comes only after `leave`.
  await call('eth_requestAccounts');
  expect(host.onChooseAccount).toHaveBeenCalledWith(COIN.ETH, URL);
  sign('1');
  expect(heard).toMatchObject({ 1: refusal(-32002) });
  expect(heard).not.toHaveProperty('eth_requestAccounts');
  // The chooser closes with the TRON account still selected, so the page is refused.
  leave();
  await vi.waitFor(() => expect(heard.eth_requestAccounts).toEqual(CANCELLED));

  await call('eth_requestAccounts');
  // The desk reads the address after the chooser has closed, so the new account must be set before
  // `leave`.
  host.address = ETH;
  leave();
  await vi.waitFor(() => expect(heard.eth_requestAccounts).toEqual({ result: [ETH], error: null }));

  // The next request is accepted even if the account chooser couldn't be opened.
  host.address = TRON;
  host.onChooseAccount.mockRejectedValue(new Error('The browser is closed'));
  // Runs once for each letter, so five times. If a failed chooser left its request pending, the
  // later calls would be refused as busy and the last reply wouldn't be `CANCELLED`.
  for (const _ of 'twice') await call('eth_requestAccounts');
  await vi.waitFor(() => expect(heard.eth_requestAccounts).toEqual(CANCELLED));
});

test('read calls go to the node, calls that need a signature to the sign card, and unknown ones are refused', async () => {
  host.address = ETH;
  await call('eth_getBalance', [ETH, 'latest']);
  expect(heard.eth_getBalance).toEqual({ result: `0x${BALANCE.toString(16)}`, error: null });
  await call('eth_call', [{ to: USDT, data: '0x00' }, 'latest']);
  expect(heard.eth_call).toEqual(refusal(3));
  await call('tron_request', ['wallet/getaccount', { address: TRON, visible: true }, 'post']);
  expect(heard.tron_request).toMatchObject({ result: { address: TRON } });
  // Resolved against `/node/tron/`, this path would lead to `/node/eth-rpc`, outside the TRON
  // interface.
  await call('tron_request', ['wallet/../../eth-rpc', {}, 'post']);
  expect(heard.tron_request).toEqual(refusal(4200));
  sandbox.steer('/node/eth-rpc', new Reply(502));
  await call('eth_blockNumber');
  expect(heard.eth_blockNumber).toEqual(refusal(-32603));
  sandbox.release();
  // `toString` is inherited by ordinary objects, so a plain lookup of the method name in an object
  // would wrongly find something.
  for (const method of ['eth_newFilter', 'eth_sendRawTransaction', 'toString', 'wallet_addEthereumChain']) {
    await call(method);
    // Libraries recognise this error by its exact message.
    const message = `The method ${method} does not exist.`;
    expect(heard[method], method).toMatchObject({ error: { code: 4200, message } });
  }
  expect(host.onRequestAction).not.toHaveBeenCalled();

  // The page's own `url` and `family` must be overwritten by those of the desk.
  await call('personal_sign', ['0x00', ETH], { url: 'https://bank.io', family: COIN.TRX });
  const request = { id: 'personal_sign', method: 'personal_sign', params: ['0x00', ETH], url: URL, family: COIN.ETH };
  expect(host.onRequestAction).toHaveBeenCalledWith(request, expect.any(Function));
});

test("if the node's answer to a TRON payment is lost, the page learns that it was sent, so that it doesn't ask the user to pay again", async () => {
  const tron = new TronWeb({ fullHost: `${sandbox.url}/node/tron`, privateKey: '07'.repeat(32) });
  const payer = String(tron.defaultAddress.base58);
  // Ten TRX, in units of a millionth. The payment takes five and leaves the rest for fees.
  sandbox.chains.fund('TRX', payer, 10_000_000n);
  const payment = await tron.trx.sign(await tron.transactionBuilder.sendTrx(TRON, 5_000_000, payer));
  // Sends the same signed payment each time, so both attempts have the same `txID`.
  const broadcast = () => call('tron_request', ['wallet/broadcasttransaction', payment, 'post']);

  sandbox.steer('/node/tron/wallet/broadcasttransaction', new Reply(502));
  await broadcast();
  expect(heard.tron_request, 'the node has no such transaction').toEqual(refusal(-32603));

  sandbox.steer('/node/tron/wallet/broadcasttransaction', 'cut');
  await broadcast();
  expect(heard.tron_request).toEqual({ result: { result: true, txid: payment.txID }, error: null });
});

test("a missing gas limit is estimated, and a transaction that would fail isn't shown to the user", async () => {
  host.address = ETH;
  // The selector, then the recipient and the amount 1, each padded to 64 hex digits.
  const transfer = `0xa9059cbb${ETH.slice(2).padStart(64, '0')}${'1'.padStart(64, '0')}`;
  await call('eth_sendTransaction', [{ from: ETH, to: USDT, data: transfer }]);
  const [{ params }, reply] = host.onRequestAction.mock.calls[0] ?? [];
  const gas = Number(params[0].gas);
  expect(gas).toBeGreaterThan(30_000);
  // Frees the desk. Otherwise the next transaction would be refused as busy.
  reply({ result: '0x1', error: null });

  // A contract call gets 1.5 times the estimated gas, unless the account can't pay for that much.
  const gasFor = async (value: bigint, data: string) => {
    await call('eth_sendTransaction', [{ to: TRUSTED, value: `0x${value.toString(16)}`, data }]);
    const [asked, answer] = host.onRequestAction.mock.lastCall ?? [];
    answer({ result: '0x1', error: null });
    return BigInt(asked.params[0].gas);
  };
  const { high = 0 } = (await getEstimatedFee()) ?? {};
  // Converts the fee to wei, the unit of `BALANCE`. `BigInt` throws if the product isn't a whole
  // number.
  const price = BigInt(high * 1e9);
  // A plain transfer costs exactly 21,000 gas, so it gets no margin.
  expect(await gasFor(1n, '0x')).toBe(21_000n);
  const ample = await gasFor(1n, '0x00');
  expect(ample).toBeGreaterThan(31_500n);
  // What remains after the value pays for 25,000 gas. That is less than `ample`, so the limit is
  // lowered to it.
  expect(await gasFor(BALANCE - 25_000n * price, '0x00')).toBe(25_000n);
  // Here not even the estimate can be paid, and the limit is the bare estimate. The formula undoes
  // the factor 1.5 with its rounding down: an estimate of 21,005 gives 31,507, and (63,014 + 2) /
  // 3 gives 21,005 again.
  expect(await gasFor(BALANCE - 10_000n * price, '0x00')).toBe((ample * 2n + 2n) / 3n);

  await call('eth_sendTransaction', [{ from: ETH, to: USDT, data: '0x00' }]);
  expect(heard.eth_sendTransaction).toEqual(refusal(3));
  // A gas limit set by the page is passed on unchanged.
  await call('eth_sendTransaction', [{ to: ETH, gas: '0x5208' }]);
  expect(host.onRequestAction).toHaveBeenLastCalledWith(
    expect.objectContaining({ params: [{ to: ETH, gas: '0x5208' }] }),
    expect.any(Function),
  );
});

test('a call is dropped if its page was closed while the node was estimating the gas', async () => {
  host.address = ETH;
  // Not awaited, so that the page changes while the call is still waiting for the node. The desk
  // then sees another page count and drops the call.
  const asked = call('eth_sendTransaction', [{ to: ETH }]);
  desk.pageChanged();
  await asked;
  expect(host.onRequestAction).not.toHaveBeenCalled();
});
