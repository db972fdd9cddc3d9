/*
 * Runs whole swaps against the sandbox and checks that money moves at most once, whatever happens
 * to the answer of the exchange. `swapTwice` creates a swap, confirms it twice and returns
 * functions that measure the transfers and orders since its start. The tests steer the exchange to
 * refuse or cut the request, then follow the stage from there. The last two tests cover the check
 * of the balance and the choice of the account that pays the fee.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { Offer } from './swapRun';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * These modules are imported dynamically because static imports would be evaluated before the
 * sandbox has started.
 */
const { typePins } = await import('@/navigation/testing');
const { createSwap } = await import('./swapFlow');
const { findProblem } = await import('./swapProblem');
const { answerDialog, currentDialog } = await import('@/platform/dialogs');
const { createNewWallet } = await import('@/wallet/testing');
const { statusStore } = await import('@/wallet/status/statusStore');
const { syncBalance } = await import('@/store/slices/accounts');
const { fetchSwapPrices } = await import('@/store/slices/swap');
const { store } = await import('@/store/store');

const PIN = '482913';
const EXCHANGE = 'POST /graphql/swap';
const { chains } = sandbox;
let sender: string;

beforeAll(() => statusStore.setSwapDepositAddress());
beforeEach(async () => {
  sender = (await createNewWallet(PIN, 'TRX')).TRX;
  // 5,000 TRX at six decimals, the same amount that `side` gives as available.
  chains.fund('TRX', sender, 5_000_000_000n);
});
typePins(PIN);

const side = (family: CoinId, abbr: string, amount: string) => ({
  available: '5000',
  amount,
  selectedAsset: { assetId: String(family), name: abbr, abbr, icon: '', precision: 6, family },
});
/**
 * Filters by the content of the body, so that other requests to the same address of the exchange
 * don't count as orders.
 */
const orders = () => sandbox.requests(EXCHANGE).filter(({ body }) => JSON.stringify(body).includes('runSwap')).length;

/** Swaps TRX for BTC and confirms the swap twice, like an accidental double tap. */
async function swapTwice(onTaken = vi.fn()) {
  const youPay = side(COIN.TRX, 'TRX', '700');
  const youGet = side(COIN.BTC, 'BTC', '0');
  const receiver = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
  const offer: Offer = { youPay, youGet, sender, receiver, memo: '', priority: 3, networkFee: '0', zelFee: null };
  const { address: exchange = '' } = statusStore.getSwapDepositAddressByNetwork(COIN.TRX);
  // Requests and the exchange's balance add up across swaps, so both are noted before confirming
  // and the results are differences.
  const told = orders();
  const before = chains.balance('TRX', exchange);
  const swap = createSwap({ youPay, youGet, base: 'TRX', quote: 'BTC', sender, askForPayer: vi.fn(), onTaken });
  const close = swap.open();
  onTestFinished(close);
  swap.confirm(offer);
  swap.confirm(offer);
  const stage = () => swap.get().stage;
  // Converts to whole TRX. The division of bigints drops any fraction.
  const paid = () => (chains.balance('TRX', exchange) - before) / 1_000_000n;
  return { swap, close, offer, stage, onTaken, paid, told: () => orders() - told };
}

test('a refused swap pays nothing, and can be confirmed again after balances and prices were refreshed', async () => {
  sandbox.steer(EXCHANGE, new Reply(400));
  const { swap, stage, onTaken, paid } = await swapTwice();
  await vi.waitFor(() => expect(swap.get().failure).toMatch(/^Error while submitting/));
  // Back in this stage, the user can confirm again. The failure text is set earlier, so the two
  // are awaited separately.
  await vi.waitFor(() => expect(stage()).toBe('ready'));
  expect(paid()).toBe(0n);
  expect(onTaken).not.toHaveBeenCalled();
});

test('after a swap without an answer, only the same signed transfers can be sent again, and they are paid once', async () => {
  sandbox.steer(EXCHANGE, 'cut');
  const { swap, offer, stage, onTaken, paid, told } = await swapTwice();
  await vi.waitFor(() => expect(stage()).toBe('unanswered'));
  swap.confirm(offer);
  const question = currentDialog();
  if (question?.kind !== 'alert') throw new Error("The wallet doesn't ask whether to swap once more");
  // The last button of the warning is the one that goes on with the swap, so the user insists
  // here.
  answerDialog(question, question.buttons.length - 1);
  // Nothing signals that a second order was not sent, so the test allows half a second for one to
  // show up.
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(stage()).toBe('unanswered');
  expect(told()).toBe(1);

  sandbox.release();
  // Two retries at once may add just one request: the first order and one repetition make two, and
  // 700 TRX are paid once.
  await Promise.all([swap.retry(), swap.retry()]);
  expect(stage()).toBe('running');
  expect(told()).toBe(2);
  expect(paid()).toBe(700n);
  expect(onTaken).toHaveBeenCalledExactlyOnceWith({ success: true, broadcastId: expect.stringContaining('swap-') });
});

test("a swap isn't confirmed if its screen was closed while the wallet asked whether to swap once more", async () => {
  sandbox.steer(EXCHANGE, 'cut');
  // The unanswered swap stays open for the same sender and pair, which is why the next one
  // triggers the warning.
  const first = await swapTwice();
  await vi.waitFor(() => expect(first.stage()).toBe('unanswered'));
  // The exchange can be reached again, so the zeros checked below can't be due to the cut
  // connection.
  sandbox.release();
  const { swap, close, paid, told } = await swapTwice();
  close();
  // Both confirmations of the second swap raise a question, and each is answered with the button
  // that goes on.
  for (let asked = 0; asked < 2; asked++) {
    const question = currentDialog();
    if (question?.kind !== 'alert') throw new Error("The wallet doesn't ask whether to swap once more");
    answerDialog(question, question.buttons.length - 1);
  }
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(swap.get(), 'the swap was not even tried').toMatchObject({ stage: 'ready', failure: '' });
  expect(told()).toBe(0);
  expect(paid()).toBe(0n);
});

test('an accepted swap can only be paid once, even if its result cannot be shown', async () => {
  // An error in this callback comes after the exchange has accepted the swap. If it counted as a
  // failed swap, the user could confirm and pay again.
  const onTaken = vi.fn(() => {
    throw new Error('The screen is closed');
  });
  const { swap, stage, paid } = await swapTwice(onTaken);
  await vi.waitFor(() => expect(onTaken).toHaveBeenCalled());
  await new Promise((resolve) => setTimeout(resolve, 500));
  expect(stage()).toBe('running');
  expect(swap.get().failure).toBe('');
  expect(paid()).toBe(700n);
});

test('a balance that was never read is called unknown, not too low', async () => {
  const youPay = side(COIN.TRX, 'TRX', '700');
  const costs = { youPay, sender, networkFee: '0', zelFee: null, feeAmount: '1', minAmountPay: '1' };
  // The offer claims 5,000 available, but the balance of this new account hasn't been fetched yet,
  // and that decides the message.
  expect(findProblem(costs)).toBe('Could not update. Please check your connection.');
  await store.dispatch(syncBalance(sender, COIN.TRX, String(COIN.TRX)));
  expect(findProblem(costs)).toBe('');
});

test("the exchange's fee is paid in ZEL from a TRON account, which the user chooses if the swap is paid on another chain", async () => {
  const pair = { baseTokenId: 'BTC', quoteTokenId: 'TRX', baseFamily: 'BTC', quoteFamily: 'TRX' };
  // The fee needs the price of ZEL from the store. Without a price above 0, `rates` becomes null
  // and the fee 0.
  await store.dispatch(fetchSwapPrices(pair, '0.1', false));
  const youPay = side(COIN.BTC, 'BTC', '0.1');
  const youGet = side(COIN.TRX, 'TRX', '0');
  const askForPayer = vi.fn<(onAnswer: (address: string) => void) => void>();
  const options = { base: 'BTC', quote: 'TRX', sender: 'bc1q', onTaken: vi.fn() };
  const { fees, open } = createSwap({ youPay, youGet, ...options, askForPayer });
  onTestFinished(open());
  await vi.waitFor(() => expect(fees.get().rates).toBeDefined());
  // The fee is 0.55 percent of the 0.1 BTC paid.
  expect(fees.get()).toMatchObject({ feeAmount: '0.00055', zelFee: null, shown: { amount: '0.00055', abbr: 'BTC' } });

  fees.toggleZel();
  // For a swap paid on another chain, the switch only asks for an account. The choice changes once
  // an account was given and its balances were fetched.
  expect(fees.get().payWithZel).toBe(false);
  const answer = askForPayer.mock.lastCall?.[0];
  answer?.(sender);
  // This flag is set before the first wait in `choosePayer`, so it can be seen right after the
  // call.
  expect(fees.get().isReadingPayer).toBe(true);
  await vi.waitFor(() => expect(fees.get().zelFee).not.toBeNull());
  expect(fees.get()).toMatchObject({ zelFee: { from: sender }, shown: { abbr: 'ZEL' } });
  answer?.('');
  // The tier belongs to the account that pays, so the old rates are cleared in the same step as
  // the payer.
  expect(fees.get().rates, 'the rates of another payer are dropped').toBeUndefined();
  await vi.waitFor(() => expect(fees.get().rates).toBeDefined());
  const inBitcoin = { payWithZel: false, payer: '', zelFee: null, shown: { amount: '0.00055', abbr: 'BTC' } };
  expect(fees.get()).toMatchObject(inBitcoin);

  // The second answer arrives while the balances for the first are being fetched. The first then
  // finds that it is no longer the latest and changes nothing.
  answer?.(sender);
  answer?.('');
  // Waits for the balance requests, so that the outdated answer has had its chance to overwrite
  // the later choice.
  await vi.waitFor(() => expect(store.getState().accounts.loadingBalance).toBe(false));
  await vi.waitFor(() => expect(fees.get().rates).toBeDefined());
  expect(fees.get(), 'an account that was chosen before the last choice').toMatchObject(inBitcoin);
});
