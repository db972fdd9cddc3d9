// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { COIN } from '@wallet-sdk/coins';
import { act, type ReactNode } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { store } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import AppUpdateAvailable from '../settings/AppUpdateAvailable';
import { MotionValue } from './MotionValue';
import SelectTokenModal from './SelectTokenModal';
import TokenDetailScreen from './TokenDetailScreen';

// Vitest hoists this call above the imports, so the screens already get the empty graph although
// the call stands below them.
vi.mock('./Graph', () => ({ Graph: () => null }));

const OWNER = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

// The deletion is awaited before the clock is faked, so it still runs in real time. Only the
// accounts are cleared: the Redux `store` is one instance that all tests in this file share.
beforeEach(async () => {
  await openAccountsStore().deleteAll();
  vi.useFakeTimers();
});
afterEach(() => vi.useRealTimers());

/**
 * Moves the fake clock and lets promises settle between timers. `act` applies the resulting React
 * updates before the next check.
 */
const wait = (time: number) => act(() => vi.advanceTimersByTimeAsync(time));

async function show(screen: ReactNode) {
  const { page, press, render } = renderer();
  await render(<Provider store={store}>{screen}</Provider>);
  // A function rather than a list, so each call sees the rows that are on the page at that moment.
  const rows = () => page.querySelectorAll('[data-testid^=send-token-list-item-]');
  return { page, press, rows };
}

test('the token picker loads page by page, searches once after typing stops, and returns the chosen token', async () => {
  // With 45 tokens, a first page of 20 leaves more to load. Only two tokens contain "eth" when
  // case is ignored: T7 through its name "Tether" and T9 through its abbreviation "ETH".
  const tokens = Array.from({ length: 45 }, (_, index) => ({
    id: `T${index}`,
    name: index === 7 ? 'Tether' : `Token ${index}`,
    abbr: index === 9 ? 'ETH' : `K${index}`,
    family: COIN.TRX,
    precision: 2,
    balance: String(index + 1),
    isTRC20: true,
  }));
  const balances = openAccountsStore().getBalancesController(OWNER, COIN.TRX);
  for (const token of tokens) await balances.save(token);
  const selectToken = vi.fn();
  const goBack = vi.fn();
  const { page, press, rows } = await show(
    <SelectTokenModal {...{ family: COIN.TRX, address: OWNER, selectToken, goBack }} componentId="picker" />,
  );
  expect(store.getState().selectTokenList).toMatchObject({ total: 45, page: 0 });
  expect(store.getState().selectTokenList.list).toHaveLength(20);

  const field = page.querySelector('input') as HTMLInputElement;
  for (const text of ['e', 'et', 'eth']) {
    await act(() => {
      // React remembers the last value set through the field itself and ignores an input event
      // that brings no new one. The setter of the prototype bypasses that memory, so the event
      // counts as typing.
      Object.getOwnPropertyDescriptor(HTMLInputElement.prototype, 'value')?.set?.call(field, text);
      field.dispatchEvent(new Event('input', { bubbles: true }));
    });
    // Stops 1 ms short of the 800 ms delay. Each letter restarts the delay, so 3 × 799 = 2397 ms
    // pass without a search, and the next `wait(1)` triggers it.
    await wait(799);
    expect(store.getState().selectTokenList.list, `after typing "${text}"`).toHaveLength(20);
  }
  await wait(1);
  expect(rows()).toHaveLength(2);
  await press('send-token-list-item-0');
  expect(selectToken).toHaveBeenCalledWith(expect.objectContaining({ id: 'T9' }));
  expect(goBack).toHaveBeenCalledOnce();
});

test('the details show another token as soon as they are asked to', async () => {
  const balances = openAccountsStore().getBalancesController(OWNER, COIN.TRX);
  for (const id of ['ONE', 'TWO']) await balances.save({ id, name: id, family: COIN.TRX, precision: 2, balance: '1' });
  const { page, render } = renderer();
  for (const assetId of ['ONE', 'TWO']) {
    // The same renderer draws both assets and only `assetId` differs, so a screen that reads its
    // asset just once, when it is mounted, would still show ONE.
    const screen = <TokenDetailScreen componentId="details" assetId={assetId} goBack={vi.fn()} />;
    await render(<Provider store={store}>{screen}</Provider>);
    expect(page.textContent).toContain(assetId);
  }
});

test.each(['update-not-now', 'update-go-to-store'])(
  'the button %s closes the update dialog and stores which version the user was told about',
  async (button) => {
    const goBack = vi.fn();
    // The button's id doubles as the version, so the value stored by the first case can't satisfy
    // the second.
    const { press } = await show(<AppUpdateAvailable componentId="update" latestVersion={button} goBack={goBack} />);
    await press(button);
    expect(statusStore.lastAppVersionNotified).toBe(button);
    expect(goBack).toHaveBeenCalledOnce();
  },
);

test.each([
  [0.5, '0.500000'],
  [12.5, '12.50'],
  [0, '0'],
])('the animated price %d ends as the text "%s"', async (value, text) => {
  const { page } = await show(<MotionValue value={value} />);
  // Gives the animation 5 seconds of fake time, because the text is checked only at its end.
  await wait(5000);
  expect(page.textContent).toBe(text);
});
