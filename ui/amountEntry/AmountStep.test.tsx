// @vitest-environment happy-dom
import { expect, test, vi } from 'vitest';
import { renderer } from '../testing';
import { AmountStep, type AmountToken } from './AmountStep';
import { metricsOf } from './adjustScreen';

/**
 * The price of 3 doesn't divide 20 evenly, so a conversion has more decimals than the precision of
 * 2 allows.
 */
const TOKEN = { id: '1', value: '100', icon: '', name: 'Tron', abbr: 'TRX', price: 3, precision: 2 };

/**
 * A test can call `show` several times on the same page. The entry keeps its chosen unit between
 * these calls as long as the token's `id` stays the same.
 */
function entryOf(initial: AmountToken) {
  const { page, press, render } = renderer();
  const owner = {
    onChangeAmount: vi.fn(),
    onDeleteAmount: vi.fn(),
    onClearAmount: vi.fn(),
    setPercentage: vi.fn(),
    onCurrencyTabChange: vi.fn(),
    toastDisableCurrency: vi.fn(),
  };
  const show = (amount: string, token = initial, isBalanceUnknown = false) =>
    // Passes a new `onCurrencyTabChange` each time, as a parent does when it re-renders.
    render(
      <AmountStep
        selectedToken={token}
        isBalanceUnknown={isBalanceUnknown}
        amount={amount}
        currency="USD"
        currencySymbol="$"
        {...owner}
        onCurrencyTabChange={() => owner.onCurrencyTabChange()}
      />,
    );
  return { owner, page, press, show };
}

test('selecting another token resets the entry, typing does not', async () => {
  const { owner, press, show } = entryOf(TOKEN);
  await show('0');
  // The unit selector reports its initial item, TRX, when it mounts, which makes the first call.
  expect(owner.onCurrencyTabChange).toHaveBeenCalledTimes(1);

  await press('button-selector-USD');
  await show('2');
  await show('20');
  await press('pin-pad-button-5');
  // Still two calls, one from mounting and one from the press: the renders with new amounts and
  // new callbacks add none.
  expect(owner.onCurrencyTabChange).toHaveBeenCalledTimes(2);
  expect(owner.onChangeAmount).toHaveBeenLastCalledWith(true, '5');

  await show('20', { ...TOKEN, id: '2', abbr: 'BTC' });
  await press('pin-pad-button-5');
  // The new `id` is the entry's key, so the entry mounts afresh, reports BTC as its unit and is no
  // longer in currency mode.
  expect(owner.onCurrencyTabChange).toHaveBeenCalledTimes(3);
  expect(owner.onChangeAmount).toHaveBeenLastCalledWith(false, '5');
});

test('the amount is also shown in the other unit, rounded down', async () => {
  const { page, press, show } = entryOf(TOKEN);
  await show('3');
  expect(page.textContent).toContain('$9.00 USD');
  await press('button-selector-USD');
  await show('20');
  // 20 / 3 = 6.666…, cut to two decimals. Rounding to the nearest value would give 6.67.
  expect(page.textContent).toContain('6.66 TRX');
});

test("a token without a price can't be entered in the display currency", async () => {
  const { owner, press, show } = entryOf({ ...TOKEN, price: 0 });
  await show('0');
  await press('button-selector-USD');
  expect(owner.toastDisableCurrency).toHaveBeenCalledExactlyOnceWith('TRX');
  await press('100-percentage-button');
  // The refused press left the unit at TRX, so the share is reported with currency mode off.
  expect(owner.setPercentage).toHaveBeenCalledExactlyOnceWith(1, false);
});

test('a share of the balance can only be chosen once the balance is known', async () => {
  const { owner, press, show } = entryOf(TOKEN);
  await show('0', TOKEN, true);
  await press('100-percentage-button');
  expect(owner.setPercentage).not.toHaveBeenCalled();
  await show('0');
  await press('100-percentage-button');
  expect(owner.setPercentage).toHaveBeenCalledExactlyOnceWith(1, false);
});

test('a decimal point can be typed once, and only for a token with decimals', async () => {
  const { owner, press, show } = entryOf(TOKEN);
  await show('1.');
  await press('pin-pad-button-dot');
  await show('1', { ...TOKEN, precision: 0 });
  await press('pin-pad-button-dot');
  expect(owner.onChangeAmount).not.toHaveBeenCalled();
  await show('1');
  await press('pin-pad-button-dot');
  expect(owner.onChangeAmount).toHaveBeenCalledExactlyOnceWith(false, '.');
});

// 0.35 of the height decides the sizes: 600 gives 210, which is below 220, hence the small
// container and keys of 0.21 × 185 = 38.85; 680 gives 238 and 800 gives 280, on either side of the
// limit of 250.
test.each([
  [600, { heightContainer: 185, heightKeyPad: 38.85, marginButtons: 0, marginAmount: 2 }],
  [680, { heightContainer: 242, heightKeyPad: 52, marginButtons: 10, marginAmount: 5 }],
  [800, { heightContainer: 242, heightKeyPad: 52, marginButtons: 20, marginAmount: 20 }],
])('the keypad fits on a screen of the height %i', (height, metrics) => {
  expect(metricsOf(height)).toMatchObject(metrics);
});
