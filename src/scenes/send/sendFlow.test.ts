/*
 * Runs the send flow from the typed amount to the network's answer, against simulated chains in a
 * sandbox. Most tests begin with `open`, which funds and syncs an account, types the amount and
 * stops at the recipient step; from there they choose a recipient and fee and move on with `next`.
 * The store, the sandbox and the address tables are shared by the whole file, and a new wallet is
 * created before each test. Many tests hold back an answer with a deferred promise, change the
 * state meanwhile, and then check that the late answer does no harm.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { TETHER_TOKEN_ADDRESS } from '@/config/tokens';
import type { ChainBalance } from '@/services/chains/types';
import { withFastTimers } from '@/services/testing';
import type { SendContract } from '@/store/transactionStore';

// Static imports are evaluated before any statement here, so the wallet's modules are imported
// dynamically below. They therefore load after `navigator` is stubbed and the sandbox has started.
vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { typePins } = await import('@/navigation/testing');
const { createSend } = await import('./sendFlow');
const { balanceProblem, nextButton, STEPS, calculateReceived } = await import('./sendState');
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { walletSdk } = await import('@/wallet/sdk');
const { store } = await import('@/store/store');
const { setSelectedAsset } = await import('@/store/slices/assetControl');
const { syncBalance } = await import('@/store/slices/accounts');
const { FEES_PRIORITY } = await import('@/config/constants');
const { ALERT_TYPES } = await import('@/services/chains/sendRules');
const { EthereumService } = await import('@/services/chains/EthereumService');

const PIN = '482913';
const { chains } = sandbox;
/** The result of a transfer that the network has taken. */
const SENT = expect.objectContaining({ total: 1, totalFailed: 0, isUnconfirmed: false });
type Coin = 'TRX' | 'BTC' | 'ETH' | 'XRP' | 'BSC';
/**
 * Amounts are in each coin's smallest unit. BTC has 8 decimals, so 50,000,000 is 0.5 BTC; ETH has
 * 18, so this is 2 ETH.
 */
const FUNDS: Record<Coin, bigint> = {
  TRX: 900_000_000n,
  BTC: 50_000_000n,
  XRP: 500_000_000n,
  ETH: 2n * 10n ** 18n,
  BSC: 2n * 10n ** 18n,
};
/** The wallet's address for each coin. */
let own: Record<Coin, string>;
/** Another address for each coin. */
const others = {} as Record<Coin, string>;

// `own` is replaced and `others` is refilled for each test, so code that runs while tests are
// being collected can't read addresses from them yet. The second addresses belong to another
// vault, which gives a valid recipient that differs from the sender.
beforeEach(async () => {
  const coins = Object.keys(FUNDS) as Coin[];
  own = await createNewWallet(PIN, ...coins);
  for (const coin of coins) {
    others[coin] = (await walletSdk.addAccount(PIN, COIN[coin], 0, { vaultNumber: 1 })).address;
  }
});
// Removes spies on shared objects such as `walletSdk` and `EthereumService.prototype`. It doesn't
// undo `vi.stubGlobal`, so a test that replaces `navigator` has to put it back itself.
afterEach(() => vi.restoreAllMocks());
typePins(PIN);

/** Starts a transfer of this amount and opens the recipient step. */
async function open(coin: Coin, amount: string, assetId = String(COIN[coin])) {
  const sender = own[coin];
  await store.dispatch(setSelectedAsset(assetId, sender));
  const { family, selectedAsset } = store.getState().assetControl;
  // The order matters: the funds must be mined before the sync below, or the store would hold the
  // balance from before the funding.
  chains.fund(coin, sender, FUNDS[coin]);
  chains.mine();
  await store.dispatch(syncBalance(sender, family, String(family), { forceUpdate: true }));

  const onOutcome = vi.fn();
  const send = createSend({ family, sender, selectedAsset, dispatch: store.dispatch, onOutcome });
  // `send.open()` runs immediately and returns the function that closes the flow, which is what
  // gets registered for the end of the test.
  onTestFinished(send.open());
  // Computed anew on each call, because the button depends on two separate states, the flow's and
  // the fees'.
  const button = () => nextButton(send.get(), send.fees.get());
  /** Waits until the user can go on to the next step. */
  const ready = () => vi.waitFor(() => expect(button()).toMatchObject({ disabled: false, loading: false }));
  // Waits for an enabled button first. Tests that need to press the button in the middle of some
  // work call `send.next()` directly instead.
  const next = async () => {
    await ready();
    await send.next();
  };
  // Types one key at a time, as on the keypad: '0.5' becomes '0', '.', '5'.
  for (const key of amount) send.onChangeAmount(false, key);
  await next();
  // The step change isn't finished when `next` resolves, so tests get control once the arrival and
  // any loading are over.
  await vi.waitFor(() => {
    expect(send.get().isArriving).toBe(false);
    expect(button().loading).toBe(false);
  });
  return { send, sender, button, ready, next, onOutcome };
}

/** Returns a promise and the function that resolves it. */
function createDeferred<Answer>() {
  // The promise constructor calls its callback synchronously, so `answer` is already the real
  // resolver when the function returns it.
  let answer = (_: Answer) => {};
  const promise = new Promise<Answer>((resolve) => {
    answer = resolve;
  });
  return { promise, answer };
}

const NOT_UPDATED = 'Could not update. Please check your connection.';
/**
 * The text 'too low' is supplied here by the caller. Getting it back means that the balance counts
 * as known, while `NOT_UPDATED` means that reading it failed.
 */
const problemOf = (send: ReturnType<typeof createSend>, token: 'selectedToken' | 'feeToken') =>
  balanceProblem(send.get(), send.get()[token], 'too low');

/** Opens the send screen for an account whose balance of the chain's own coin was never read. */
async function openUnread(coin: Coin, assetId = String(COIN[coin])) {
  // Unlike `open`, this neither funds nor syncs the account and types no amount, so the test can
  // watch the flow's own first requests.
  const sender = own[coin];
  await store.dispatch(setSelectedAsset(assetId, sender));
  const { family, selectedAsset } = store.getState().assetControl;
  const send = createSend({ family, sender, selectedAsset, dispatch: store.dispatch, onOutcome: () => {} });
  onTestFinished(send.open());
  return send;
}

test('balances that could not be fetched are unknown, and are fetched again once the network is back', async () => {
  // Requests from the setup count too, so the test waits for the number to rise above this one to
  // know that the flow has asked.
  const before = sandbox.requests('/node/btc').length;
  sandbox.steer('/node/btc', 'hang');
  await withFastTimers(async () => {
    const send = await openUnread('BTC');
    await vi.waitFor(() => expect(sandbox.requests('/node/btc').length).toBeGreaterThan(before));
    expect(problemOf(send, 'selectedToken'), 'while the first request is running').toBe('');
    await vi.waitFor(() => expect(problemOf(send, 'selectedToken')).toBe(NOT_UPDATED));
    // The coins are mined before the hanging requests are released, so the next successful fetch
    // finds 50,000,000 satoshis, shown as 0.5.
    chains.fund('BTC', own.BTC, FUNDS.BTC);
    chains.mine();
    sandbox.release();
    await vi.waitFor(() => expect(send.get().selectedToken.value).toBe('0.5'));
    expect(problemOf(send, 'selectedToken')).toBe('too low');
  });
});

const USDT = { TRX: TETHER_TOKEN_ADDRESS, BSC: '0x55d398326f99059ff775485246999027b3197955' };

/** Gives the account 1,200 USDT. The wallet has stored 8 decimals for the token, as if from a faulty token list. */
async function holdTether(coin: keyof typeof USDT, decimals: number) {
  const id = USDT[coin];
  const family = COIN[coin];
  const sender = own[coin];
  // The account also needs the chain's own coin, because that coin pays the fee of a token
  // transfer.
  chains.fund(coin, sender, FUNDS[coin]);
  // Uses the token's real decimals, in contrast to the stored precision of 8. On TRX, 1,200 USDT
  // is 1,200,000,000 units, which 8 decimals would turn into 12 USDT.
  chains.fund(coin, sender, 1200n * 10n ** BigInt(decimals), id);
  const listed = { id, name: 'Tether', abbr: 'USDT', balance: '0', precision: 8 };
  await openAccountsStore().getBalancesController(sender, family).save(listed, false);
  // Reads the receiver's units straight from the simulated chain, so the result doesn't depend on
  // the decimals that the wallet believes in.
  return { id, sender, received: () => chains.balance(coin, others[coin], id) };
}

test.each([
  ['an indexer has them wrong, too', 'TRX', 6],
  ['the indexer puts them right', 'BSC', 18],
] as const)(
  'the receiver gets exactly the 10 USDT that were typed, although a token list has wrong decimals: %s',
  async (_, coin, decimals) => {
    const { id, sender, received } = await holdTether(coin, decimals);
    // On TRX the indexer's answer is altered as well, so neither the stored token nor the indexer
    // has the right decimals. The real answer is fetched first, so that everything except
    // `decimals` stays as it was.
    if (coin === 'TRX') {
      const path = `/node/tron/api/v2/address/${sender}`;
      const honest = await (await fetch(`${sandbox.url}${path}?details=tokenBalances&contract=${id}`)).json();
      sandbox.steer(`GET ${path}`, new Reply(200, { ...honest, tokens: [{ ...honest.tokens[0], decimals: 8 }] }));
    }
    const { send, next, onOutcome } = await open(coin, '10', id);
    expect(send.get().selectedToken.value).toBe('1200');
    send.recipient.choose(others[coin]);
    await next();
    expect(send.get().contract).toMatchObject({ willReceive: '10' });
    const before = received();
    await next();
    await vi.waitFor(() => expect(onOutcome).toHaveBeenCalledExactlyOnceWith(SENT));
    // Ten USDT are 10 × 10^decimals units: 10^7 on TRX and 10^19 on BSC. With the stored 8
    // decimals, 10^9 units would be sent instead, which is 1,000 USDT on TRX and almost nothing on
    // BSC.
    expect(received() - before).toBe(10n ** BigInt(decimals + 1));
  },
);

test('the coin that pays the fee of a token is called unknown, not too low, until its balance is read', async () => {
  const { id } = await holdTether('BSC', 18);
  // Keeps the real method before the spy replaces it, so that the replacement can still pass token
  // requests on.
  const { balance } = EthereumService.prototype;
  let endRequests = () => {};
  // Requests for the coin share this one pending promise, so the test decides when they all fail.
  const coinBalance = new Promise<never>((_, reject) => {
    endRequests = () => reject(new Error('The node does not answer'));
  });
  // Needs `function` instead of an arrow, because the real method must run with the service
  // instance as `this`. The second argument is the asset's id.
  const offline = vi.spyOn(EthereumService.prototype, 'balance').mockImplementation(function (this: never, ...asked) {
    return asked[1] === id ? balance.apply(this, asked) : coinBalance;
  });
  await withFastTimers(async () => {
    const send = await openUnread('BSC', id);
    const isReady = () => vi.waitFor(() => expect(nextButton(send.get(), send.fees.get()).disabled).toBe(false));
    await vi.waitFor(() => expect(send.get().selectedToken.value).toBe('1200'));
    send.onChangeAmount(false, '1');
    await isReady();
    await send.next();
    send.recipient.choose(others.BSC);
    expect(problemOf(send, 'feeToken'), 'while the first request is running').toBe('');
    endRequests();
    await vi.waitFor(() => expect(problemOf(send, 'feeToken')).toBe(NOT_UPDATED));
    // Restored after the failure has been seen, so that the next attempt reaches the sandbox and
    // the balance becomes known.
    offline.mockRestore();
    await isReady();
    expect(problemOf(send, 'feeToken')).toBe('too low');
  });
});

test("a transfer is not confirmed if the token's decimals changed after the amount was typed", async () => {
  const { id, sender } = await holdTether('BSC', 18);
  // Stores the token's true balance and 18 decimals before the spy is installed, so the amount is
  // typed under the right decimals.
  await store.dispatch(syncBalance(sender, COIN.BSC, id, { forceUpdate: true }));
  const { balance } = EthereumService.prototype;
  const lie = createDeferred<ChainBalance>();
  vi.spyOn(EthereumService.prototype, 'balance').mockImplementation(function (this: never, address, assetId) {
    // Only the token's balance is held back. The coin's balance, which `open` syncs, must still
    // come through, or `open` would not finish.
    return assetId === id ? lie.promise : balance.call(this, address, assetId);
  });
  const { send, next } = await open('BSC', '10', id);
  send.recipient.choose(others.BSC);
  // The new decimals arrive at the recipient step. The typed 10 was entered for 18 decimals and
  // would mean 100 times as many units with 20.
  lie.answer({ balance: '12', precision: 20, type: COIN.BSC, freeze: '0' });
  await next();
  expect(send.fees.get().errorMessage).toContain('check the amount');
  expect(send.get().contract).toBeNull();
  send.back();
  // One step back leads to the amount, which shows that the flow had stayed at the recipient step.
  // The new balance and decimals are visible there.
  expect(send.get()).toMatchObject({ index: STEPS.AMOUNT, selectedToken: { value: '12', precision: 20 } });
});

test('the transfer that the summary shows is signed, whatever changes afterwards', async () => {
  const { send, next, onOutcome } = await open('ETH', '0.5');
  send.recipient.choose(others.ETH);
  await next();
  const shown = send.get().contract;
  expect(shown).toMatchObject({ to: { address: others.ETH }, tokens: [{ amount: '0.5' }] });

  // From here on, the recipient, the fee and the amount all change while the summary is open. None
  // of this may reach the transfer that gets signed.
  send.recipient.choose('0x000000000000000000000000000000000000dEaD');
  send.fees.choose(FEES_PRIORITY.HIGH);
  send.onChangeAmount(false, '9');
  await next();
  await vi.waitFor(() => expect(onOutcome).toHaveBeenCalledExactlyOnceWith(SENT));
  const [transfer] = chains.history('ETH', others.ETH).records;
  // 0.5 ETH is 5 × 10^17 wei, the amount in the summary.
  expect(transfer?.amount).toBe(5n * 10n ** 17n);
  // A plain ETH transfer uses 21,000 gas, so gas price times 21,000 is the fee in wei. It must
  // equal the fee shown, not the higher one chosen later.
  expect(Number(transfer?.gas?.price) * 21_000).toBe(Number(shown?.estimatedFee) * 1e18);
  expect(send.back()).toBe(true);
  // Going back is reported as handled, but the step doesn't change once the transfer has been
  // sent.
  expect(send.get().index).toBe(STEPS.SUMMARY);
});

test('a late clipboard or account check for an earlier recipient does not change the newest one', async () => {
  const { send, button } = await open('XRP', '15');
  const clipboard = createDeferred<string>();
  const account = createDeferred<Awaited<ReturnType<typeof walletSdk.getNetworkAccount>>>();
  vi.stubGlobal('navigator', { onLine: true, clipboard: { readText: () => clipboard.promise } });
  onTestFinished(() => void vi.stubGlobal('navigator', { onLine: true }));
  send.recipient.paste();
  // Only the first account check gets the delayed answer. The check for the second recipient
  // reaches the sandbox.
  vi.spyOn(walletSdk, 'getNetworkAccount').mockReturnValueOnce(account.promise);
  send.recipient.choose('rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh');
  expect(button()).toMatchObject({ disabled: true, loading: true });

  // The second recipient has an account with 50 XRP, so its own check finds nothing to block.
  chains.fund('XRP', others.XRP, 50_000_000n);
  send.recipient.choose(others.XRP);
  // Both answers arrive after the second choice has made them outdated. If they were applied, the
  // first would replace the recipient and the second, an inactive account, would block the
  // transfer.
  clipboard.answer('rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh');
  const empty = { balance: '0', unconfirmedBalance: '0', unconfirmedTxs: 0, tokens: {}, decimals: 6 };
  account.answer({ ...empty, specific: { Active: false } });
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  expect(send.get()).toMatchObject({ contact: { address: others.XRP }, blockSend: false, alertVisible: '' });
});

test('a transfer to an XRP address without an account stays blocked until the amount is high enough to open the account', async () => {
  const { send, button, next } = await open('XRP', '0.9');
  send.recipient.choose('rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe');
  await vi.waitFor(() => expect(send.get().blockSend).toBe(true));
  expect(send.get()).toMatchObject({ alertVisible: ALERT_TYPES.UNITIALIZED_ACCOUNT, openingAmount: '1' });
  send.showAlert(ALERT_TYPES.CLOSED);
  send.recipient.toggleContact(true);
  send.recipient.changeName('Ana');
  // The button stays enabled while `blockSend` is set. Pressing it brings the closed alert back
  // instead of opening the summary, even with the contact form open.
  await next();
  expect(send.get()).toMatchObject({ index: STEPS.RECIPIENT, alertVisible: ALERT_TYPES.UNITIALIZED_ACCOUNT });

  send.recipient.toggleContact(false);
  send.back();
  send.onClearAmount();
  // Exactly 1 XRP is enough, because `checkAccountStatus` accepts an amount equal to the opening
  // amount. With 0.9 the same recipient was blocked.
  for (const key of '1') send.onChangeAmount(false, key);
  await next();
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  expect(send.get()).toMatchObject({ blockSend: false, contact: { address: 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe' } });
});

test("the user's own address is shown as the recipient, but nothing can be sent to it", async () => {
  const { send, sender, button } = await open('TRX', '5');
  // A valid recipient enables the button first, so that it can only be the sender's address that
  // disables it below.
  send.recipient.choose(others.TRX);
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  send.recipient.choose(sender);
  // No waiting is needed: `choose` sets the address synchronously and returns before starting any
  // check if the address is the sender's.
  expect(send.get().contact.address).toBe(sender);
  expect(button().disabled).toBe(true);
});

test('a destination tag that the network would refuse disables the button', async () => {
  const { send, button } = await open('XRP', '15');
  chains.fund('XRP', others.XRP, 50_000_000n);
  send.recipient.choose(others.XRP);
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  const isHeldBack = (memo: string) => {
    send.onChangeMemo(memo);
    return button().disabled;
  };
  // A destination tag is an unsigned 32-bit number, so 4294967295 is the highest one and
  // 4294967296 is refused. `filter` keeps the tags that disable the button; the accepted ones come
  // last, which shows that the button recovers.
  expect(['4294967296', 'rent', '-1', '4294967295', ''].filter(isHeldBack)).toEqual(['4294967296', 'rent', '-1']);
});

// `expected` is a function because this table is built before `beforeEach` has filled `others`.
test.each<[string, (send: Awaited<ReturnType<typeof open>>['send']) => void, expected: () => object]>([
  ['recipient', (send) => send.recipient.choose(others.XRP), () => ({ to: { address: others.XRP } })],
  ['tag', (send) => send.onChangeMemo('8'), () => ({ memoCode: '8' })],
])('a %s that is changed while the fee is being confirmed must be confirmed again', async (_, change, expected) => {
  const { send, sender, ready, next } = await open('XRP', '15');
  chains.fund('XRP', others.XRP, 50_000_000n);
  const first = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
  chains.fund('XRP', first, 50_000_000n);
  expect(sender).not.toBe(first);
  send.recipient.choose(first);
  send.onChangeMemo('7');
  await ready();

  // Holds the fee confirmation open, so that the change happens while `send.next()` is waiting.
  // The spy answers once; the later `next` uses the real confirmation.
  const confirmed = createDeferred<void>();
  vi.spyOn(send.fees, 'confirm').mockReturnValueOnce(confirmed.promise);
  const leaving = send.next();
  change(send);
  // Waits until the new recipient's account check is over, so that a running check can't be the
  // reason why the flow stays at this step.
  await vi.waitFor(() => expect(send.get().checkingAccount).toBe(false));
  confirmed.answer();
  await leaving;
  expect(send.get()).toMatchObject({ index: STEPS.RECIPIENT, contract: null });

  await next();
  expect(send.get()).toMatchObject({ index: STEPS.SUMMARY, contract: expected() });
});

test('a custom fee that was typed just before confirming is estimated, shown and paid', async () => {
  const { send, next, button } = await open('BTC', '0.1');
  send.recipient.choose(others.BTC);
  send.fees.choose(FEES_PRIORITY.CUSTOM);
  expect(button().disabled).toBe(true);
  send.fees.typeCustomFee('50', 'satsPerByte');
  await vi.waitFor(() => expect(send.fees.get().isEstimateDue).toBe(false));
  // The fee for 50 satoshis per byte, kept for comparison. The custom fee is the fourth option.
  const slow = Number(send.fees.get().feeOptions[3]?.estimatedFee);

  send.fees.typeCustomFee('100', 'satsPerByte');
  await next();
  const { contract } = send.get();
  // The transaction has the same size, so 100 instead of 50 satoshis per byte doubles the fee.
  // Eight digits mean a tolerance of half a satoshi.
  expect(Number(contract?.estimatedFee)).toBeCloseTo(2 * slow, 8);
  expect(contract?.customFee?.satsPerByte?.value).toBe('100');

  send.back();
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  send.fees.typeCustomFee('60', 'satsPerByte');
  // Confirms the step while the typed fee is still being estimated.
  await new Promise<void>((resolve) => void send.fees.subscribe(() => send.fees.get().loadingFee && resolve()));
  // Calls the flow directly, because the `next` helper would wait until the estimate is finished.
  await send.next();
  expect(send.get().contract?.customFee?.satsPerByte?.value).toBe('60');

  send.back();
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  send.fees.typeCustomFee('10001', 'satsPerByte');
  expect(send.fees.get().customFee.satsPerByte.error).toBe(true);
  expect(button().disabled).toBe(true);
});

test('a custom nonce must be a number, and is only used with a custom fee', async () => {
  const { send, next, button } = await open('ETH', '0.1');
  send.recipient.choose(others.ETH);
  send.fees.choose(FEES_PRIORITY.CUSTOM);
  send.fees.typeCustomFee('20', 'gasPrice');
  send.fees.typeCustomFee('21000', 'gasLimit');
  await vi.waitFor(() => expect(button().disabled).toBe(false));
  send.fees.typeCustomFee('7a', 'nonce');
  expect(button().disabled).toBe(true);
  send.fees.typeCustomFee('7', 'nonce');
  expect(button().disabled).toBe(false);

  // The nonce 7 is still typed in when the fee changes to a standard one, so it must be left out
  // of the request and the contract.
  send.fees.choose(FEES_PRIORITY.STANDARD);
  // The spy has no replacement, so the real method runs and the call is merely recorded.
  const price = vi.spyOn(walletSdk, 'send');
  await next();
  expect(price.mock.lastCall?.[0].jsonOptions).not.toHaveProperty('nonce');
  expect(send.get().contract).not.toHaveProperty('customFee');
});

// The balance is 1 ETH in every case. 0.4 + 0.001 fits into it, so the receiver gets the full 0.4.
// 1 + 0.001 doesn't, so 0.999 arrives, and with a fee of 2 the result stops at 0 instead of
// becoming negative. A custom nonce or a fee of -1 leaves the amount as it is.
test.each([
  ['a part of the balance', '0.4', '0.001', undefined, { tryToSendMax: false, willReceive: '0.4' }],
  ['the whole balance', '1', '0.001', undefined, { tryToSendMax: true, willReceive: '0.999' }],
  ['a whole balance that is lower than the fee', '1', '2', undefined, { tryToSendMax: true, willReceive: '0' }],
  [
    'the whole balance, in a transfer that replaces a pending one',
    '1',
    '0.001',
    '7',
    { tryToSendMax: false, willReceive: '1' },
  ],
  [
    "the whole balance, if the user can't choose the fee",
    '1',
    '-1',
    undefined,
    { tryToSendMax: false, willReceive: '1' },
  ],
])(
  'the fee is only subtracted from the amount if the balance would not cover both: %s',
  (_, amount, estimatedFee, nonce, expected) => {
    const token = { id: '3', name: 'Ethereum', abbr: 'ETH', precision: 18, value: '1' };
    const contract: SendContract = {
      from: { address: '' },
      to: { address: '' },
      tokens: [{ ...token, amount }],
      isSwap: false,
      estimatedFee,
      txPriority: FEES_PRIORITY.CUSTOM,
      customFee: nonce ? { nonce: { value: nonce } } : undefined,
    };
    expect(calculateReceived(contract, token)).toEqual(expected);
  },
);
