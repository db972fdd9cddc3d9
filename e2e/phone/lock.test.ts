/** Tests for the lock: when the wallet asks for the PIN, and what has to wait until the PIN is entered. */
import { expect } from 'vitest';
import { SYSTEMS, test } from './harness';
import { isField } from './native/viewManager';
import { last } from './screen/seen';
import { acceptPolicy, choosePin, typePin, verifyWords, walk } from './steps';

/**
 * Drives the lock by sending the app to the background, restarting it or opening links, and checks
 * what shows before and after the PIN. Time is simulated: `goAway` moves the app's clock forward,
 * so a night takes no longer than a minute. Its callback changes the phone or the sandbox's chains
 * while the app is hidden, and the app meets the change when it returns. The sandbox is shared by
 * the tests here, so balances and payments carry over from one to the next.
 */
const LOCK = 'Enter your PIN';
const BITCOIN = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const ETHER = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const USDT = '0xdac17f958d2ee523a2206206994597c13d831ec7';
const POOL = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';
const SHOP = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
/**
 * The description tells the tests which bill is on the screen. Replacing the address and "Nails"
 * gives a second bill that can be told apart.
 */
const BILL = `pelora://qrcode?address=${SHOP}&amount=5&data=Nails&tokenId=1&tokenName=TRX&currency=USD`;

test.for(SYSTEMS)('the wallet asks for the PIN after some time in the background on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  // Ten seconds must not lock the wallet and sixty must, so the limit lies between them. Other
  // tests here rely on these two sides.
  await phone.goAway(10);
  expect(phone.find(LOCK)).toBeUndefined();
  await phone.goAway(60);
  await phone.see(LOCK);
  await typePin(phone);
  await phone.see('home-title');
});

test.for(SYSTEMS)('a new wallet is locked even before its set-up is complete on %s', async (os, { openPhone }) => {
  const phone = openPhone(os);
  phone.device.fingerprint = 'thumb';
  await acceptPolicy(phone);
  await phone.press('Create wallet');
  await choosePin(phone);
  await phone.see('seed-word-12');
  await phone.goAway(60);
  expect(phone.find(LOCK), 'there is no wallet yet').toBeUndefined();
  await verifyWords(phone);

  // Each row names a text that identifies a screen, then the buttons that lead to the next row's
  // screen. The last row has no buttons, because the set-up ends there.
  const steps: [screen: string, ...buttons: string[]][] = [
    ['Keep it secret', 'security-switch', 'Continue', 'I understand'],
    ['I have no code', 'I have no code'],
    ['Unlock faster', 'Not now'],
    ['home-title'],
  ];
  for (const [screen, ...buttons] of steps) {
    await phone.see(screen);
    await phone.goAway(60);
    await phone.see(LOCK);
    // The back key must not dismiss the lock and reveal the screen beneath it.
    phone.back();
    expect(phone.find(screen)).toBeUndefined();
    await typePin(phone);
    await phone.see(screen);
    expect(phone.find(LOCK), 'the PIN is asked for only once').toBeUndefined();
    await walk(phone, buttons);
  }
});

test("the wallet asks for the PIN even if Android can't say how the phone is held", async ({ openWallet }) => {
  const phone = await openWallet('android');
  await phone.goAway(60, () => {
    phone.device.hasWindow = false;
  });
  await phone.see(LOCK);
});

// Both systems use the same sandbox, so the rows build on each other. Android starts with 0.25 BTC
// and receives 100,000,000 satoshis, which is 1 BTC, and ends with 1.25. The iOS row starts from
// that amount, so the order of the rows matters.
test.for([
  ['android', '0.25', '1.25'],
  ['ios', '1.25', '2.25'],
] as const)(
  'after a night, %s refreshes the balances only when the PIN is entered',
  async ([os, evening, morning], { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    await phone.see(evening);
    await phone.rest();
    // Waits until the last refresh before the night has ended, because the test counts the requests from here on.
    await phone.seeNoMore('home-loading-icon');
    const asked = () => sandbox.requests('POST /wallet/portfolio').length;
    const before = asked();
    // The coins arrive while the app is hidden, so only a new refresh can show the morning's
    // balance.
    await phone.goAway(8 * 60 * 60, () => sandbox.chains.fund('BTC', BITCOIN, 100_000_000n));
    await phone.see(LOCK);
    await phone.rest();
    expect(asked(), 'no refresh while the wallet is locked or hidden').toBe(before);
    await typePin(phone);
    await phone.see(morning);
  },
);

// The rows build on each other here, too. USDT has six decimals, so 200,000,000 units add 200 to
// the balance: 1,500 becomes 1,700 on Android, and 1,900 after the iOS run.
test.for([
  ['android', '1,500.00', '1,700.00'],
  ['ios', '1,700.00', '1,900.00'],
] as const)(
  'after a night, %s refreshes the tokens of an open balance once the PIN is entered',
  async ([os, evening, morning], { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    await walk(phone, ['ETH', () => phone.see('Transactions')]);
    await phone.see(evening);
    await phone.goAway(8 * 60 * 60, () => sandbox.chains.fund('ETH', ETHER, 200_000_000n, USDT));
    await phone.see(LOCK);
    await typePin(phone);
    await phone.see(morning);
  },
);

test.for(SYSTEMS)(
  "a text field that gets the focus while the wallet is locked doesn't cover the PIN pad on %s",
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    await walk(phone, ['TRX', 'balance-send-button', 'pin-pad-button-1', 'send-next-button']);
    await phone.see('send-to-text-input');
    // Remembers the field before the lock appears, because `seen` returns only views that the user
    // can reach at that moment.
    const field = phone.seen().map(last).find(isField);
    await phone.goAway(60);
    await phone.see(LOCK);
    await phone.rest();
    // Moves the focus directly, since `type` would wait for the field to be visible. If the
    // keyboard stayed open over the pad, `typePin` could not press its buttons.
    phone.keyboard.focus(field);
    await typePin(phone);
    await phone.see('send-to-text-input');
  },
);

test.for(SYSTEMS)('a link and a notification are opened after the first unlock on %s', async (os, { openWallet }) => {
  const phone = await openWallet(os);
  phone.restart();
  await phone.see(LOCK);
  phone.openLink(BILL);
  await typePin(phone);
  await phone.see('payment-amount');

  // The user taps the notification while the app isn't running, which starts the app.
  phone.device.openedPush = { action: 'votes' };
  phone.restart();
  await typePin(phone);
  await phone.see('Votes');
});

test.for(SYSTEMS)(
  'a link cancels the payment that waits for the PIN, also if the wallet was locked meanwhile, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    // Counts the payments in the history of both recipients, so a payment to either one would be
    // noticed.
    const paid = () => [SHOP, POOL].map((address) => sandbox.chains.history('TRX', address).records.length);
    const before = paid();
    const otherBill = BILL.replace(SHOP, POOL).replace('Nails', 'Bolts');
    const confirm = ['payment-button', 'TRX Main Account', 'Confirm Payment', () => phone.see(LOCK)];

    phone.openLink(BILL);
    await phone.see('Nails');
    await walk(phone, confirm);
    // Five seconds are too short to lock the wallet. The PIN pad seen until now belonged to the
    // payment, so it must disappear with it.
    await phone.goAway(5, () => phone.openLink(otherBill));
    await phone.see('Bolts');
    expect(phone.find(LOCK)).toBeUndefined();

    await walk(phone, confirm);
    // Now the wallet locks as well. The PIN entered next may only unlock it, and must not confirm
    // the payment to the other recipient that was waiting.
    await phone.goAway(60, () => phone.openLink(BILL));
    await phone.see(LOCK);
    await typePin(phone);
    await phone.see('Nails');
    expect(paid()).toEqual(before);

    await walk(phone, confirm);
    await typePin(phone);
    await phone.see('SUCCESS');
    const [toShop = 0, toPool] = before;
    // Of the three payments that reached the PIN, only the last was confirmed: the shop has one
    // record more, and the pool has none.
    expect(paid()).toEqual([toShop + 1, toPool]);
  },
);

test.for(SYSTEMS)(
  'the PIN that unlocks the wallet confirms no swap, even if a question about the swap lies over the lock, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    async function swap() {
      phone.openLink('pelora://swap?base=1&quote=2');
      await phone.see(/Minimum/);
      for (const digit of '1000') await phone.press(`pin-pad-button-${digit}`);
      await walk(phone, ['swap-convert-button', 'address-button', 'select-account-0', 'Convert Now']);
    }
    // The answer to the first swap is lost, so the wallet asks before the next one.
    sandbox.steer('POST /graphql/swap', ({ body }) => (/runSwap/.test(JSON.stringify(body)) ? 'cut' : undefined));
    await swap();
    await typePin(phone);
    await phone.see('Retry');
    sandbox.release();
    // Takes the expected failure out of the notes, because the fixture fails a test whose phone
    // still has notes at the end.
    expect(phone.notes.splice(0)).toEqual([expect.stringContaining('NoAnswer')]);
    const held = () => sandbox.chains.balance('TRX', TRON);
    const before = held();

    await swap();
    await phone.goAway(60);
    await phone.see(LOCK);
    await phone.rest();
    // The link arrives while the question about the swap is still open. Agreeing to swap again
    // afterwards must not revive the swap, so the PIN only unlocks the wallet and the bill
    // appears.
    phone.openLink(BILL);
    await phone.answer('Swap again');
    await typePin(phone);
    await phone.see('Nails');
    expect(held()).toBe(before);
  },
);

test.for(SYSTEMS)(
  'the registered fingerprint unlocks the wallet until another one is registered on %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    const { device } = phone;
    device.fingerprint = 'thumb';
    await phone.press('menu-settings-button');
    await phone.press('Unlock with biometrics');
    await typePin(phone);
    await phone.seeNoMore(LOCK);
    phone.restart();
    await phone.see('home-title');

    // Makes the phone refuse the fingerprint. The wallet must then offer the button for another
    // try instead of opening.
    device.acceptsFingerprint = false;
    phone.restart();
    await phone.see('Unlock with biometrics');
    expect(phone.notes.splice(0)).toEqual([expect.stringContaining('User canceled the authentication')]);
    device.acceptsFingerprint = true;
    await phone.press('Unlock with biometrics');
    await phone.see('home-title');

    // Empties `asked` along with the change of fingerprint, so that the check below sees only
    // requests made after the restart.
    Object.assign(device, { fingerprint: "somebody else's", asked: [] });
    phone.restart();
    expect((await phone.answer('OK')).message).toContain('have changed');
    expect(device.asked).toEqual([]);
    expect(phone.find('Unlock with biometrics')).toBeUndefined();
    await typePin(phone);
    // Finding the entry in the settings again shows that the user can turn the fingerprint on anew
    // after entering the PIN.
    await phone.press('menu-settings-button');
    await phone.see('Unlock with biometrics');
  },
);
