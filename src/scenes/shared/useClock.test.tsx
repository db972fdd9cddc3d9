// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { act, type ReactNode } from 'react';
import { Provider } from 'react-redux';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { InSight } from '@/platform/navigation/windows';
import type { TronAccount } from '@/services/api/tronIndexer';
import { TronService } from '@/services/chains/TronService';
import type { StakingAccount, StakingToken } from '@/store/slices/staking';
import { store } from '@/store/store';
import { walletSdk } from '@/wallet/sdk';
import { PublicationDate } from '../feed/articleParts';
import RateTokenScreen from '../market/RateTokenScreen';
import UnfreezeScreen from '../resources/UnfreezeScreen';
import { StakingActions } from '../staking/StakingActions';
import VotesScreen from '../votes/VotesScreen';

// The factory returns a module without exports, so the screens below run without the real SVG
// library.
vi.mock('react-native-svg', () => ({}));
// Every other export of the module stays real. The factory runs while the imports load, before
// `tronAccount` has a value. That is fine because the replaced function reads the constant when it
// is called, not when it is created.
vi.mock('@/services/api/tronIndexer', async (importOriginal) => ({
  ...(await importOriginal<object>()),
  fetchTronAccount: async () => tronAccount,
}));

const OWN = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const FRIEND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const HOUR = 3_600_000;
const DAY = 24 * HOUR;
/**
 * Months count from zero, so this is 17 May 2026, 10:00 in local time, and `END` falls on 15:00 of
 * the same day.
 */
const NOW = new Date(2026, 4, 17, 10).getTime();
/** Everything in the table below is blocked until then. */
const END = NOW + 5 * HOUR;

const screen = { componentId: 'screen', goBack: async () => {} };

// The fake clock must be in place before a component renders. Otherwise `useClock` would start its
// interval on the real timers, and advancing the fake ones would have no effect.
beforeEach(() => void vi.useFakeTimers({ now: NOW }));
afterEach(() => void vi.useRealTimers());

/**
 * Account that both the replaced fetch function and the spy below return. The freeze expires at
 * `END`, and the last withdrawal was one day before `END`, so both waits end at the same moment.
 */
const tronAccount: TronAccount = {
  address: OWN,
  balance: '5000000',
  details: {
    frozenList: [{ type: 'BANDWIDTH', amount: 7_000_000, freezeExpire: END, delegateTo: FRIEND }],
    voteList: {},
    allowance: 2_000_000,
    lastWithdraw: END - DAY,
  },
};

interface Case {
  element: ReactNode;
  /** A text that is shown before `END`, and the one that replaces it. */
  texts?: string[];
  /** Selects the button that is disabled until `END`. */
  button?: string;
}

test.each<[string, Case]>([
  [
    'the age of an article',
    {
      element: <PublicationDate date={new Date(NOW - HOUR).toISOString()} />,
      texts: ['an hour ago', '6 hours ago'],
    },
  ],
  [
    'the time until a token can be rated again',
    {
      element: (
        <RateTokenScreen {...screen} data={{ categories: [], updatedAt: END - 10 * DAY }} onConfirm={() => {}} />
      ),
      texts: ['5 hours to vote again', 'Save Changes'],
    },
  ],
  [
    'frozen TRX',
    {
      element: <UnfreezeScreen {...screen} />,
      button: '[aria-label^="7.00 TRX"]',
      texts: ['Unfreeze available in 5 hours', '7.00 TRX'],
    },
  ],
  [
    'the rewards for votes',
    {
      element: <VotesScreen {...screen} />,
      button: '[data-testid=withdraw-vote-button]',
    },
  ],
  [
    'the time until a stake can be withdrawn',
    {
      element: (
        <StakingActions
          token={{ id: '1', canWithdraw: true } as StakingToken}
          account={{ canWithdrawTimestamp: END } as StakingAccount}
          isLoading={false}
          zelPrice={0}
          isLoadingZelPrice={false}
          componentId="screen"
          onExplain={() => {}}
        />
      ),
      texts: ['Available in ≃ 6 hours', 'Available'],
    },
  ],
])('%s: the open screen changes when the time has come', async (_name, { element, texts = [], button }) => {
  // The spy sits on the prototype, so it answers for whichever instance of the service a screen
  // creates.
  vi.spyOn(TronService.prototype, 'getAccountBasicInfo').mockResolvedValue(tronAccount);
  vi.spyOn(walletSdk, 'witnessList').mockResolvedValue({ tronWitenesses: [], totalVotes: 5, totalPages: 1 });
  const { page, render } = renderer();
  // The asynchronous `act` lets the mocked requests settle, so that the first check sees a loaded
  // screen.
  await act(async () => render(<Provider store={store}>{element}</Provider>));
  // `find` returns the first match, so the order of `texts` matters. "Available" is also part of
  // "Available in ≃ 6 hours", and the longer text wins for as long as it is shown. Without a
  // `button`, `isDisabled` stays undefined, as in the expected values.
  const state = () => ({
    text: texts.find((text) => page.textContent?.includes(text)),
    isDisabled: button && page.querySelector(button)?.getAttribute('aria-disabled') === 'true',
  });
  expect(state()).toEqual({ text: texts[0], isDisabled: button && true });
  // Moves the clock without firing a timer, so by itself this doesn't update the screen.
  vi.setSystemTime(END);
  // Exactly one interval of `useClock`, which makes it read the time once more.
  await act(() => vi.advanceTimersByTimeAsync(20_000));
  expect(state()).toEqual({ text: texts[1], isDisabled: button && false });
});

test('a covered screen runs no timers, and is up to date as soon as it is uncovered', async () => {
  const { page, render } = renderer();
  const show = (isInSight: boolean) =>
    render(
      <InSight value={isInSight}>
        <PublicationDate date={new Date(NOW).toISOString()} />
      </InSight>,
    );
  await show(false);
  expect(vi.getTimerCount()).toBe(0);
  vi.setSystemTime(NOW + 2 * HOUR);
  await show(true);
  expect(page.textContent).toBe('2 hours ago');
  // A phone runs no timers while the app is in the background.
  vi.setSystemTime(NOW + 3 * HOUR);
  // No timers were advanced since the clock moved, so this event alone must cause the update.
  await act(() => document.dispatchEvent(new Event('visibilitychange')));
  expect(page.textContent).toBe('3 hours ago');
});
