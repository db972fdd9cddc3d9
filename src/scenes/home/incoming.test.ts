/*
 * Exercises `followLink` and `followPush` against the real navigation state and store, with the
 * two openers that would leave the tested code replaced by mocks. Each test starts from the same
 * layout, follows a link or notification, and then compares tabs, modals, overlays or mock calls.
 * The later tests cover what happens when a PIN request or the lock screen is already on top.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { cancelOperation, pinModal } from '@/navigation/pin';
import { scenes } from '@/navigation/scenes';
import { answerDialog, currentDialog, type PendingDialog } from '@/platform/dialogs';
import { currentLayout, dismissOverlay, setRoot, showModal, showOverlay } from '@/platform/navigation/navigation';
import { onOpenLinkOnBrowser, openBalance } from '@/store/openers';
import { Types } from '@/store/slices/portfolio';
import { store } from '@/store/store';
import { followLink, followPush } from './incoming';

// The other openers stay real, so that `place` can observe their effect. `openBalance` must
// resolve to true, or the payment and votes screens would not open after it.
vi.mock('@/store/openers', async (original) => ({
  ...(await original<object>()),
  openBalance: vi.fn(async () => true),
  onOpenLinkOnBrowser: vi.fn(async () => {}),
}));
// Asset 2 is the only one in the list, which makes `tokenId=9` unknown below.
store.dispatch({ type: Types.LOAD_PORTFOLIO, payload: { list: [{ id: '2' }] } });

vi.useFakeTimers({ toFake: ['performance'] });
const shown = (id: string) => ({ id, name: id, props: {} });
const tabOf = (...ids: string[]) => ({ title: '', icon: '', iconSize: 0, testID: '', stack: ids.map(shown) });

/** Returns which tab is open, how many screens the home tab has, and which modal screens are on top. */
function place() {
  // Index 2 is the home tab in the layout that `beforeEach` sets.
  const { root, modals } = currentLayout();
  if (!('tabs' in root)) throw new Error('No tabs');
  return {
    tab: root.tabs[root.selected]?.stack[0]?.name,
    homeScreens: root.tabs[2]?.stack.length,
    modals: modals.map(({ stack }) => stack[0]?.name),
  };
}

// Starts away from home, with two screens in the home tab and an open modal, so that going home
// shows up as one home screen and no `settings` modal.
beforeEach(async () => {
  vi.clearAllMocks();
  vi.advanceTimersByTime(1_000);
  const tabs = [
    tabOf(scenes.feedScreenID),
    tabOf('browser'),
    tabOf(scenes.homeId, 'balance'),
    tabOf(scenes.swapScreenId),
    tabOf(scenes.settingsID),
  ];
  await setRoot({ tabs, selected: 3 });
  await showModal({ id: 'settings', stack: [shown('settings')] });
});

const INVOICE =
  'https://pelora.example/qrcode?address=1A&amount=5&data=5%22%20nails&tokenId=2&tokenName=BTC&currency=USD';

test('an invoice link opens the payment screen of its asset with all fields', async () => {
  await followLink(INVOICE);
  expect(place()).toEqual({ tab: scenes.homeId, homeScreens: 1, modals: ['QRCodePayment'] });
  expect(openBalance).toHaveBeenCalledWith({ id: '2' });
  expect(currentLayout().modals[0]?.stack[0]?.props).toEqual({
    qrCodeAddress: '1A',
    qrCodeAmount: '5',
    description: '5" nails',
    tokenId: '2',
    tokenName: 'BTC',
    qrCodeCurrency: 'USD',
  });
});

// Each link breaks one condition. The amount `0` is a non-empty string and passes the check for
// missing fields, so it is the numeric comparison that refuses it.
test.each([
  ['without an address', INVOICE.replace('address=1A', ''), 'invalid Data'],
  ['of nothing', INVOICE.replace('amount=5', 'amount=0'), 'invalid Data'],
  ['with a long description', INVOICE.replace('nails', 'n'.repeat(501)), 'Description too long'],
  ['of an unknown token', INVOICE.replace('tokenId=2', 'tokenId=9'), 'BTC is not in your token list'],
])('an invoice link %s shows an error instead of the payment screen', async (_, link, reason) => {
  await followLink(link);
  const dialog = currentDialog();
  expect(dialog).toMatchObject({ message: expect.stringContaining(reason) });
  answerDialog(dialog as PendingDialog, 0);
  expect(openBalance).not.toHaveBeenCalled();
});

test('notifications can open the news, the votes or a web page, and nothing else', async () => {
  await followPush({ action: 'signal' });
  // This action closes the modals but doesn't go home, so the home tab keeps both screens.
  expect(place()).toEqual({ tab: scenes.feedScreenID, homeScreens: 2, modals: [] });
  await followPush({ action: 'votes' });
  expect(place()).toEqual({ tab: scenes.homeId, homeScreens: 1, modals: ['votes'] });
  // The URL takes precedence, so the action beside it is not run.
  await followPush({ url: 'https://a.example', action: 'votes' });
  for (const url of ['javascript:alert(1)', 'market://details', 7]) await followPush({ url });
  // Every object inherits `toString`, so this fails unless actions are looked up as own
  // properties.
  await followPush({ action: 'toString' });
  expect(vi.mocked(onOpenLinkOnBrowser).mock.calls).toEqual([['https://a.example']]);
  // The one call comes from the `votes` notification above.
  expect(openBalance).toHaveBeenCalledOnce();
});

// The number 4 is not a string, so the notification's quote token becomes empty.
test.each([
  ['a link', () => followLink('https://pelora.example/swap?base=1&quote=2'), { baseToken: '1', quoteToken: '2' }],
  [
    'a notification',
    () => followPush({ action: 'swap', baseToken: '3', quoteToken: 4 }),
    { baseToken: '3', quoteToken: '' },
  ],
])('%s about a swap opens the swap tab with its pair of assets', async (_, follow, pair) => {
  await follow();
  expect(place()).toEqual({ tab: scenes.swapScreenId, homeScreens: 1, modals: [] });
  expect(store.getState().swap.link).toEqual(pair);
});

test("a link to another page on the wallet's own domain opens as a web page", async () => {
  await followLink('https://pelora.example/news');
  expect(onOpenLinkOnBrowser).toHaveBeenCalledWith('https://pelora.example/news');
});

// The last notification is rejected before anything is interrupted, so its PIN overlay stays.
test.each([
  ['a link', () => followLink('https://pelora.example'), true],
  ['a notification with a web page', () => followPush({ url: 'https://a.example' }), true],
  ['a notification with an action', () => followPush({ action: 'signal' }), true],
  ['a notification that opens nothing', () => followPush({ url: 'market://details' }), false],
])('whether the operation that asks for the PIN is cancelled: by %s', async (_, follow, isCancelled) => {
  const onCancel = vi.fn();
  await pinModal({ onCancel });
  await follow();
  expect(onCancel).toHaveBeenCalledTimes(isCancelled ? 1 : 0);
  expect(currentLayout().overlays).toHaveLength(isCancelled ? 0 : 1);
  // Ends the operation that the last case leaves open.
  cancelOperation();
});

test('a link that arrives while the wallet is locked opens after unlocking', async () => {
  await showOverlay(shown('lock'));
  // Not awaited yet, because it can't finish until the lock overlay is dismissed.
  const followed = followLink(INVOICE);
  await Promise.resolve();
  // Still the starting layout: nothing has moved behind the lock screen.
  expect(place()).toEqual({ tab: scenes.swapScreenId, homeScreens: 2, modals: ['settings'] });
  await dismissOverlay('lock');
  await followed;
  expect(openBalance).toHaveBeenCalledOnce();
});
