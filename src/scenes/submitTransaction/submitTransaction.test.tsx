/*
 * Tests three parts of submitting a transaction: how its amounts are shown and recorded, when a
 * transfer counts as a delivery, and how error codes become messages. A local sandbox stands in
 * for the servers, and it has to run before the modules under test are loaded, so these are
 * imported dynamically after it. The amount tests build real TRON transactions, decode them again
 * and compare both the rendered rows and the pending record. The delivery test replaces single
 * methods with spies and restores them when it ends.
 */
import '@ui/testing';
import { startWalletSandbox } from '@sandbox/testing';
import { renderToStaticMarkup } from 'react-dom/server';
import { TronWeb } from 'tronweb';
import { expect, onTestFinished, test, vi } from 'vitest';

// Vitest hoists this call above the imports, so modules loaded later already get the fixed screen
// size.
vi.mock('@/platform/screen', () => ({ screenSize: () => ({ width: 360, height: 640 }) }));
const sandbox = await startWalletSandbox({ startingCoins: false });
const { ApiClient } = await import('@/services/api/ApiClient');
const { statusStore } = await import('@/wallet/status/statusStore');
const { withFastTimers: hurry } = await import('@/services/testing');
const { default: buildContractRows } = await import('./contractRows');
const { waitForDelivery } = await import('./delivery');
const { pendingOf } = await import('./pending');
const { translateError } = await import('./texts');

const TRX = 1_000_000;
/**
 * A private key has 32 bytes, so two hex digits repeated 32 times give a valid key and the same
 * address on each run.
 */
const addressOf = (key: string) => TronWeb.address.fromPrivateKey(key.repeat(32)) as string;
const ME = addressOf('07');
const YOU = addressOf('08');
const { transactionBuilder: make } = new TronWeb({ fullHost: `${sandbox.url}/node/tron`, privateKey: '07'.repeat(32) });
/**
 * With a precision of 2, the 500 base units of the token transfer below stand for 5 tokens.
 */
const SELECTED = { id: '1003406', abbr: 'ZBTC', precision: 2 };
const selected = { get: (name: keyof typeof SELECTED) => SELECTED[name] } as never;

// The builders take TRX amounts in millionths, so 5 * TRX must appear as 5. The 12 of the
// withdrawal is not part of the transaction: it is the reward that the test passes to both
// functions.
test.each<[string, () => Promise<{ raw_data_hex: string }>, shown: string, amount: number]>([
  ['a transfer of TRX', () => make.sendTrx(YOU, 5 * TRX, ME), `Transfer|FROM|${ME}|TO|${YOU}|AMOUNT|5|TOKEN|TRX`, 5],
  ['a freeze', () => make.freezeBalance(7 * TRX, 3, 'ENERGY', ME), 'TOTAL TO FREEZE|7|DURATION|3', 7],
  ['a transfer of a token', () => make.sendToken(YOU, 500, '1003406', ME), 'ASSETNAME|1003406', 5],
  ['a withdrawal of rewards', () => make.withdrawBlockRewards(ME), 'AMOUNT|12|TRANSACTION TYPE|REWARDS WITHDRAW', 12],
  ['a vote', () => make.vote({ [YOU]: 3 }, ME), 'VOTES ON YOU|3|TOTAL VOTES|3', 3],
])('the amount of %s is shown and recorded in coins or tokens, not in base units', async (_, build, shown, amount) => {
  const details = await ApiClient.getTransactionDetails((await build()).raw_data_hex);
  const candidates = (details.votesList ?? []).map((vote) => ({ ...vote, name: 'YOU' }));
  const markup = renderToStaticMarkup(buildContractRows(details, 12, 2, candidates));
  // Turns each tag into a bar and merges neighbouring bars, so `<b>FROM</b><i>x</i>` becomes
  // `|FROM|x|`. The expected texts thus don't depend on the nesting of the markup.
  const texts = markup.replace(/<[^>]+>/g, '|').replace(/\|+/g, '|');
  expect(texts).toContain(shown);
  // The name comes from the selected asset and not from the transaction, so ZBTC is expected even
  // for the TRX transfer.
  expect(pendingOf('hash', details, 12, selected)).toMatchObject({ amount, fromAddress: ME, assetName: 'ZBTC' });
});

test('only a transfer that the seller sent after the purchase counts as its delivery', async () => {
  const deliver = vi.spyOn(ApiClient, 'getTransactionFromExchange');
  onTestFinished(() => void vi.restoreAllMocks());
  const purchase = { address: ME, assetId: '1', since: 1000 };
  expect(await waitForDelivery(purchase)).toBe(false);
  expect(deliver).not.toHaveBeenCalled();

  vi.spyOn(statusStore, 'systemAddress', 'get').mockReturnValue({ getAddressByName: () => YOU } as never);
  // Exactly the time of the purchase, which is not yet after it. The wait gives up after five
  // requests.
  deliver.mockResolvedValue({ time: 1000 });
  expect(await hurry(() => waitForDelivery(purchase))).toBe(false);
  expect(deliver).toHaveBeenCalledTimes(5);
  // A failed request must not end the wait, and a time given as text must be compared as a number.
  deliver.mockRejectedValueOnce(new Error('offline')).mockResolvedValueOnce({ time: '1001' });
  expect(await hurry(() => waitForDelivery(purchase))).toBe(true);
});

test('the error codes of nodes have their own messages', () => {
  expect(translateError('SIGERROR')).toBe('Transaction signature not valid.');
  // `constructor` exists on every plain object, so a lookup that also finds inherited keys would
  // not reach the default message.
  for (const code of [undefined, 'constructor', 5]) expect(translateError(code), String(code)).toContain('went wrong');
});
