/** Windows, share sheets and web pages that are opened from another one: an iPhone shows them one after the other. */
import { expect } from 'vitest';
import { Reply } from '../../sandbox/types';
import { SYSTEMS, test } from './harness';
import type { Phone } from './phone';
import { type Step, walk } from './steps';

const XRP = 'rEb8TK3gBgk5auZkwc6sHnwrGVJH8DuaLh';
const BTC = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';

const see = (what: string | RegExp) => (phone: Phone) => phone.see(what);
/** Only an iPhone shows them over the wallet. */
const leaveSheet = ({ device, leaveSheet: leave }: Phone) => device.os === 'ios' && leave();

const openPage = ['menu-browser-button', 'Exchanges', 'Tidepool', 'browser-header-more-icon'];

const ROADS: Record<string, readonly Step[]> = {
  'the checkout of a card purchase from the notice before it': [
    ...['menu-settings-button', 'settings-buy-simplex-button', 'buyCrypto-token-0'],
    ...['pin-pad-button-1', 'pin-pad-button-0', 'pin-pad-button-0', 'swap-convert-button'],
    ['search-address-input', BTC],
    'swap-convert-button',
    async (phone) => {
      if (phone.device.os === 'ios') await phone.press('Ok, I understand');
      else await expect.poll(() => phone.webPage()).toBeTruthy();
      await leaveSheet(phone);
      if (phone.device.os === 'android') phone.back();
    },
    see('home-title'),
  ],
  "the share sheet from a page's menu": [
    ...openPage,
    'browser-header-share-icon',
    leaveSheet,
    'browser-header-more-icon',
  ],
  "the history and the favourites from a page's menu": [
    ...[...openPage, 'browser-header-history-btn', 'browser-list-modal-back-btn'],
    ...['browser-header-more-icon', 'browser-header-bookmark-btn', see('Favorites')],
  ],
};

for (const [road, steps] of Object.entries(ROADS)) {
  test.for(SYSTEMS)(`${road}, on %s`, async (os, { openWallet }) => walk(await openWallet(os), steps));
}

test.for(SYSTEMS)('what there is to say about a scanned recipient, on %s', async (os, { openWallet, sandbox }) => {
  const phone = await openWallet(os);
  await walk(phone, ['XRP', 'balance-send-button', 'pin-pad-button-1', 'send-next-button']);
  const isUnknown = { result: { status: 'error', error: 'actNotFound' } };
  sandbox.steer('/node/xrp', new Reply(200, isUnknown));
  await walk(phone, ['qrcode-button', () => phone.scan(XRP), see('Uninitialized Account'), 'Close']);
});
