import { beforeEach, expect, test, vi } from 'vitest';
import { answerDialog, currentDialog, type PendingDialog } from '@/platform/dialogs';
import { currentLayout, dismissOverlay, setRoot, showModal, showOverlay } from '@/platform/navigation/navigation';
import { scenes } from '../scenes';
import { followLink, followPush } from './incoming';

const shown = (id: string) => ({ id, name: id, props: {} });
const tabOf = (...ids: string[]) => ({ title: '', icon: '', iconSize: 0, testID: '', stack: ids.map(shown) });

const roads = {
  hasAsset: (id: string) => id === '2',
  openBalance: vi.fn((_: { id: string }, { actionNavigate }: { actionNavigate: () => void }) => actionNavigate()),
  balanceNavigate: vi.fn(),
  onOpenLinkOnBrowser: vi.fn(async () => {}),
};

/** Tab, open screens of the home tab, and modals. */
const place = () => {
  const { root, modals } = currentLayout();
  if (!('tabs' in root)) throw new Error('No tabs');
  return [root.selected, root.tabs[2]?.stack.length, modals.length];
};

beforeEach(async () => {
  vi.clearAllMocks();
  const tabs = [tabOf(scenes.feedScreenID), tabOf('browser'), tabOf(scenes.homeId, 'balance'), tabOf('swap')];
  await setRoot({ tabs, selected: 3 });
  await showModal({ id: 'settings', stack: [shown('settings')] });
});

const INVOICE =
  'https://pelora.example/qrcode?address=1A&amount=5&data=5%22%20nails&tokenId=2&tokenName=BTC&currency=USD';

test('an invoice leads to its asset, with every field whole', async () => {
  await followLink(INVOICE, roads);
  expect(place()).toEqual([2, 1, 0]);
  expect(roads.openBalance).toHaveBeenCalledWith({ id: '2' }, expect.anything());
  expect(roads.balanceNavigate).toHaveBeenCalledWith('qrCodePayment', {
    ...{ qrCodeAddress: '1A', qrCodeAmount: '5', description: '5" nails' },
    ...{ tokenId: '2', tokenName: 'BTC', qrCodeCurrency: 'USD' },
  });
});

test.each([
  ['without an address', INVOICE.replace('address=1A', ''), 'invalid Data'],
  ['of nothing', INVOICE.replace('amount=5', 'amount=0'), 'invalid Data'],
  ['of an unknown token', INVOICE.replace('tokenId=2', 'tokenId=9'), 'BTC is not in your token list'],
])('an invoice %s is refused', async (_, link, reason) => {
  await followLink(link, roads);
  const dialog = currentDialog();
  expect(dialog).toMatchObject({ message: expect.stringContaining(reason) });
  answerDialog(dialog as PendingDialog, 0);
  expect(roads.openBalance).not.toHaveBeenCalled();
});

test('notifications open the news, the votes, or a web page and nothing else', async () => {
  await followPush({ action: 'signal' }, roads);
  expect(place()).toEqual([0, 2, 0]);
  await followPush({ action: 'votes' }, roads);
  expect(place()).toEqual([2, 1, 0]);
  expect(roads.balanceNavigate.mock.calls).toEqual([['votes']]);
  await followPush({ url: 'https://a.example', action: 'votes' }, roads);
  for (const url of ['javascript:alert(1)', 'market://details', 7]) await followPush({ url }, roads);
  await followPush({ action: 'toString' }, roads);
  expect(roads.onOpenLinkOnBrowser.mock.calls).toEqual([['https://a.example']]);
  expect(roads.balanceNavigate).toHaveBeenCalledTimes(1);
});

test('a link waits behind the lock', async () => {
  await showOverlay(shown('lock'));
  const followed = followLink(INVOICE, roads);
  await Promise.resolve();
  expect([place(), roads.openBalance.mock.calls]).toEqual([[3, 2, 1], []]);
  await dismissOverlay('lock');
  await followed;
  expect(roads.openBalance).toHaveBeenCalledOnce();
});
