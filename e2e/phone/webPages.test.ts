/**
 * Tests for web pages in the wallet's browser. A page's request reaches the wallet's confirmation card over the bridge,
 * and the result returns the same way.
 */
import dayjs from 'dayjs';
import 'dayjs/locale/es';
import 'dayjs/locale/pt-br';
import { expect } from 'vitest';
import { english as browserTexts } from '../../corvane-browser/src/base/english';
import { siteUrl } from '../../sandbox/sites/names';
import { SYSTEMS, test } from './harness';
import type { Phone } from './phone';
import { last } from './screen/seen';
import { typePin, walk } from './steps';

const POOL = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';

/** Returns functions to read and use the page that the wallet's browser shows. */
const pageOn = (phone: Phone) => {
  // Looks up the current page on every call, so the same function still works after the browser
  // has opened another page. The result is undefined if there is no page, and null if the page has
  // no such element.
  const shown = (selector: string) => phone.webPage()?.querySelector(selector);
  return {
    shown,
    // The cast hides that the element can be missing, and in that case the click throws. So tests
    // first wait with `shown` until the page has its buttons.
    press: (button: string) => (shown(`#${button}`) as unknown as { click(): void }).click(),
    // Each button has an `output` element that names it in its `for` attribute and holds the last
    // result. While there is no such element, the result is undefined, so the function can be
    // polled during loading.
    said: (button: string) => (shown(`output[for="${button}"]`) as { value?: string } | null)?.value,
  };
};

test.for(SYSTEMS)(
  "a page that sends invalid messages or endless alerts doesn't block the wallet on %s",
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { press, said, shown } = pageOn(phone);
    phone.device.clipboard = siteUrl(sandbox.url, 'mirage');
    await phone.press('menu-browser-button');
    await phone.press('browser-header-url-input');
    await phone.press('Clipboard link');
    await expect.poll(() => shown('#nonsense')).toBeTruthy();
    press('nonsense');
    await expect.poll(() => said('nonsense')).toBe('Written');
    // The page has reported `Written` by now. Before that, the absence of the word would prove
    // nothing, because the messages might not have been sent yet.
    expect(phone.texts().join()).not.toContain('locked');

    // While the wallet asks for confirmation, the page's dialogs aren't shown, and the page doesn't wait for them.
    // Afterwards, the wallet shows only three of the page's thousand alerts, each with the site's name.
    press('twice');
    await phone.see('1 TRX');
    press('alerts');
    await expect.poll(() => said('alerts')).toBe('A thousand alerts');
    // The card for 1 TRX is still open here. The page has already reported the end of its loop, so
    // the empty list means that the alerts were dropped, and not that they are still to come.
    expect(phone.pageDialogs()).toEqual([]);
    await phone.press('Reject');
    await expect.poll(() => said('twice')).toMatch(/^Cancel action/);
    press('alerts');
    // The page's output already says `A thousand alerts` from the first round, so it can't show
    // when the second round is over. The number of dialogs is polled instead.
    await expect.poll(() => phone.pageDialogs()).toHaveLength(3);
    // The whole text of the dialog is checked: the site's host with its port, a colon, an empty
    // line, and then the page's own words. A page thus can't pass off its alert as a message of
    // the wallet.
    expect(phone.pageDialogs()[0]).toMatch(/^mirage\.localhost:\d+:\n\nAgain!$/);
    expect(phone.notes).toEqual([]);
  },
);

test.for(SYSTEMS)(
  'a URL with an invalid port leads to an error, and not back to the open page, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { shown } = pageOn(phone);
    phone.openPush({ url: siteUrl(sandbox.url, 'tidepool') });
    await expect.poll(() => shown('#login')).toBeTruthy();
    await phone.press('browser-header-url-input');
    await phone.enter('browser-header-url-input-IsEditing', 'bank.io:8o80');
    await phone.see('Invalid URL');
    await phone.see('https://bank.io:8o80');
    // The error alone isn't enough, because the old page could still be there behind it. The
    // comparison is made inside the callback, so that only a boolean is polled and not the whole
    // document.
    await expect.poll(() => phone.webPage() === undefined).toBe(true);
  },
);

test.for(SYSTEMS)(
  "the open page can't be used under the URL of a site that doesn't answer, on %s",
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { shown } = pageOn(phone);
    // The field has a different test ID while it is being edited, so it must be pressed before a
    // URL can be entered.
    const enter = async (url: string) => {
      await phone.press('browser-header-url-input');
      await phone.enter('browser-header-url-input-IsEditing', url);
    };
    const tidepool = siteUrl(sandbox.url, 'tidepool');
    phone.openPush({ url: tidepool });
    await expect.poll(() => shown('#login')).toBeTruthy();
    // The site fails in two ways in this test. A cut connection leads to the error with its reload
    // button. A request that hangs then keeps the wallet between question and answer, which gives
    // the test time to look for the old page.
    sandbox.steer('GET /silent', 'cut');
    await enter(`${siteUrl(sandbox.url, 'mirage')}/silent`);
    await phone.see('No answer');

    const asked = () => sandbox.requests('GET /silent').length;
    // The first attempt may already be among the recorded requests, so the reload is counted from
    // here: one more request than before must arrive.
    const before = asked();
    sandbox.steer('GET /silent', 'hang');
    await phone.press('browser-error-reload-btn');
    await phone.seeNoMore('No answer');
    await expect.poll(asked).toBe(before + 1);
    // Undefined means that there is no page at all, whereas a page without this button would give
    // null. So the check fails for any document that is still open under the new URL.
    expect(shown('#login')).toBeUndefined();
    // The request for the silent page is still hanging. It must not keep the user from opening
    // another site.
    await enter(tidepool);
    await expect.poll(() => shown('#login')).toBeTruthy();
  },
);

test.for(SYSTEMS)(
  'a page to which the user goes back gets answers again, although an iPhone takes it from its memory, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { press, said, shown } = pageOn(phone);
    phone.openPush({ url: siteUrl(sandbox.url, 'tidepool') });
    await expect.poll(() => shown('#login')).toBeTruthy();
    await phone.press('browser-header-url-input');
    await phone.enter('browser-header-url-input-IsEditing', siteUrl(sandbox.url, 'mirage'));
    await expect.poll(() => shown('#nonsense')).toBeTruthy();
    await phone.press('browser-footer-go-back-btn');
    await expect.poll(() => shown('#login')).toBeTruthy();
    // Both directions of the bridge are checked after going back. The card shows that the page's
    // request reaches the wallet, and the text `Failed` shows that the wallet's answer reaches the
    // page.
    press('login');
    await phone.see(/^Log in to Tidepool/);
    await phone.press('Reject');
    await expect.poll(() => said('login')).toMatch(/^Failed/);
  },
);

test.for(SYSTEMS)(
  'a page can make one request at a time, and gets what the user has confirmed, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    await phone.press('menu-browser-button');
    await phone.press('Exchanges');
    await phone.press('Tidepool');

    const { press, said, shown } = pageOn(phone);
    await expect.poll(() => shown('#login')).toBeTruthy();
    press('login');
    await phone.see(/^Log in to Tidepool/);
    // This second request comes while the card for the login is still open. It must fail at once
    // and leave the first request as it is, so the login is confirmed afterwards and must still
    // succeed.
    press('tip');
    await expect.poll(() => said('tip')).toBe('Failed: The wallet is asking already.');
    await phone.press('Confirm');
    await typePin(phone);
    // An address on TRON has 34 characters: the T and 33 more.
    await expect.poll(() => said('login'), { timeout: 20_000 }).toMatch(/^Logged in as T\w{33}$/);

    // The connection breaks after the payment was sent. The page must not be told that the payment failed, because then
    // its user would pay again.
    const before = sandbox.chains.balance('TRX', POOL);
    sandbox.steer('/node/tron/wallet/broadcast', 'cut');
    press('tip');
    await phone.see('5 TRX');
    // The request waits while the wallet is locked.
    await phone.goAway(60);
    await phone.see('Enter your PIN');
    await typePin(phone);
    // The lock and the payment ask for the PIN with the same words. The test waits until the
    // question of the lock is gone, so that the next PIN is typed for the payment and not into the
    // screen that is just closing.
    await phone.seeNoMore('Enter your PIN');
    await phone.press('Confirm');
    await typePin(phone);
    await expect.poll(() => said('tip'), { timeout: 20_000 }).toMatch(/^Sent: /);
    // 5 TRX are 5,000,000 of the smallest units. A second payment after the broken connection
    // would make the difference 10,000,000, so this also shows that the wallet paid only once.
    expect(sandbox.chains.balance('TRX', POOL) - before).toBe(5_000_000n);

    // The same button has two effects. On a web page it leads to the browser's start page, and on
    // the start page it leads out of the browser to the wallet's home screen.
    await phone.press('browser-footer-go-home-btn');
    await phone.see('Explore the crypto world');
    await phone.press('browser-footer-go-home-btn');
    await phone.see('home-title');
  },
);

test.for(SYSTEMS)(
  'a notification that opens another page cancels the request that waits for the PIN, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { press, shown } = pageOn(phone);
    phone.openPush({ url: siteUrl(sandbox.url, 'tidepool') });
    await expect.poll(() => shown('#login')).toBeTruthy();
    // The page is hidden soon after the notification was tapped, but still gets the answer.
    const output = shown('output[for="tip"]') as unknown as { value: string };
    press('tip');
    await phone.press('Confirm');
    // One key stands for the whole PIN pad. The notification must come after the pad has appeared,
    // or the test would cancel the request at an earlier step than the one it is about.
    await phone.see('pin-pad-button-4');
    // The new page never arrives, so the old request must be cancelled by the opening itself and
    // not by the end of loading.
    sandbox.steer('GET /silent', 'hang');
    phone.openPush({ url: `${siteUrl(sandbox.url, 'mirage')}/silent` });
    await phone.seeNoMore('pin-pad-button-4');
    // `said` would search the page that has taken the place of this one, so the value is read from
    // the element that was kept above.
    await expect.poll(() => output.value).toBe('Failed: Cancel action');
  },
);

test.for(SYSTEMS)(
  "a notification opens its page again although the browser was opened with the same URL, and the PIN doesn't pay the current page, on %s",
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { press, shown } = pageOn(phone);
    // The same notification is opened twice. In between, the user enters another URL, so the
    // browser shows `mirage` although it was opened with the URL of `tidepool`. A wallet that only
    // compares the new URL with the one it was opened with would stay on the wrong page.
    const notification = { url: siteUrl(sandbox.url, 'tidepool') };
    phone.openPush(notification);
    await expect.poll(() => shown('#login')).toBeTruthy();
    await phone.press('browser-header-url-input');
    await phone.enter('browser-header-url-input-IsEditing', siteUrl(sandbox.url, 'mirage'));
    await expect.poll(() => shown('#twice')).toBeTruthy();
    press('twice');
    await phone.press('Confirm');
    await phone.see('pin-pad-button-4');
    // The absence is much shorter than the 60 after which the wallet is locked in other tests. A
    // lock would ask for a PIN of its own, and the test couldn't tell whether the pad of the
    // payment was closed.
    await phone.goAway(1);
    phone.openPush(notification);
    await phone.seeNoMore('pin-pad-button-4');
    await expect.poll(() => shown('#login')).toBeTruthy();
  },
);

test.for(SYSTEMS)(
  'a page gets the account that it asks for, and is reloaded when the user changes the account, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { said } = pageOn(phone);
    // For `orchard-too` and `login`, the result is the site's URL with `/#login` at its end. The
    // page takes the part after `#` as the request to make as soon as it is loaded, so these tests
    // needn't press a button on the page.
    const asking = (name: string, button: string) => `${siteUrl(sandbox.url, name)}/#${button}`;
    await walk(phone, [
      'home-add-account-icon',
      'add-account-create-label',
      'add-account-family-3',
      ['add-account-name-input', 'Savings'],
      'add-account-button',
      () => typePin(phone),
      () => phone.see('Savings'),
    ]);
    const url = asking('orchard-too', 'login');
    phone.openPush({ url });
    await phone.see('ETH Main Account');
    // The page's request for an account fails if the user chooses none.
    await phone.press('navigation-header-back-button');
    // `[\s\S]*` also matches line breaks, which a plain dot wouldn't, so the reason may stand on a
    // later line than `Failed`.
    await expect.poll(() => said('login')).toMatch(/^Failed[\s\S]*Cancel action/);
    // Tapping the notification again loads the page again. The page then asks for an account again.
    await phone.goAway(1);
    phone.openPush({ url });
    await phone.press('ETH Main Account');
    // The card for signing in appears only now, because the page first needs the account that the
    // user has just chosen.
    await phone.see(/^Sign in to Orchard/);
    await phone.press('Reject');

    phone.device.clipboard = asking('tidepool-too', 'tip');
    await walk(phone, ['browser-header-url-input', 'Clipboard link', 'TRX Main Account']);
    await phone.see('5 TRX');
    await phone.press('Reject');
    await phone.press('browser-footer-change-account-btn');
    await phone.press('Savings');
    // The page was reloaded with the new account. Because of `#tip` in its URL, the page asks for the payment again at
    // once.
    await phone.see('5 TRX');
    expect(phone.texts().join()).not.toContain('owner address');
    await phone.press('Confirm');
    await typePin(phone);
    await expect.poll(() => said('tip'), { timeout: 20_000 }).toMatch(/^Sent: /);
  },
);

test.for(SYSTEMS)(
  'a page that sends a list of calls gets a list of results, however many lists it sends, on %s',
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    phone.openPush({ url: siteUrl(sandbox.url, 'orchard') });
    await expect.poll(() => pageOn(phone).shown('#login')).toBeTruthy();
    // The value of the evaluated code is its last expression, a promise for all 20 lists, and
    // `await` waits for it. The calls get their index as `id`, from 0 to 2. `given` keeps all
    // arguments of the callback, so that the error is checked as well as the results.
    const heard = await phone.webPage()?.defaultView?.eval(`
      const calls = ['eth_blockNumber', 'eth_newFilter', 'eth_chainId'].map((method, id) => ({ id, method, params: [] }));
      const send = () => new Promise((resolve) => ethereum.sendAsync(calls, (...given) => resolve(given)));
      Promise.all(Array.from({ length: 20 }, send));
    `);
    // The answers stand in the order of the calls. The one in the middle is refused with 4200, the
    // code for a method that a wallet doesn't support, and yet its neighbours succeed. `0x1` is
    // the main chain of Ethereum.
    const answers = [{ result: expect.stringMatching(/^0x/) }, { error: { code: 4200 } }, { id: 2, result: '0x1' }];
    // Null is the callback's error, so a refused call doesn't make the whole list fail.
    // `toMatchObject` permits further fields in each answer but compares the lengths of arrays, so
    // a list that is missing or too short is noticed.
    expect(heard).toMatchObject(Array(20).fill([null, answers]));
  },
);

/**
 * The value is the largest number that fits into a uint256, which the wallet shows as unlimited.
 * It is written as a string because JSON can't hold a bigint, and a number would lose digits.
 */
const permit = {
  types: {
    EIP712Domain: [{ name: 'name', type: 'string' }],
    Permit: [{ name: 'value', type: 'uint256' }],
  },
  primaryType: 'Permit',
  domain: { name: 'USDT' },
  message: { value: String(2n ** 256n - 1n) },
};

test.for([
  ['android', 'Português', 'pt-br'],
  ['ios', 'Español', 'es'],
] as const)(
  "the browser's icon buttons, its history and the amount of a permit are in the wallet's language, on %s in %s",
  async ([os, language, locale], { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    await phone.press('menu-settings-button');
    // The list of languages is empty until the CMS has answered.
    const isListed = async () => {
      await phone.press('settings-language-button');
      await phone.see('Cancel');
      // If the language is listed, the list stays open for the press that follows the poll.
      // Otherwise it is closed, so that the next attempt can open it again.
      if (phone.find(language)) return true;
      await phone.press('Cancel');
      return false;
    };
    await expect.poll(isListed).toBe(true);
    await phone.press(language);
    await phone.answer('OK');
    await typePin(phone);
    await phone.see('menu-home-button');
    phone.openPush({ url: siteUrl(sandbox.url, 'orchard') });
    await expect.poll(() => pageOn(phone).shown('#login')).toBeTruthy();
    // The label for changing the account isn't among the texts of the buttons, so it is added. The
    // set takes values of any type because an element's label can also be undefined.
    const english = new Set<unknown>([...Object.values(browserTexts.buttons), browserTexts.header.menu.changeAccount]);
    // Returns the labels of visible elements that are still in English. The list would also be
    // empty if the buttons weren't there yet, so each check comes after waiting for something in
    // the view that it is about.
    const inEnglish = () =>
      phone
        .seen()
        .map((path) => last(path).props.accessibilityLabel)
        .filter((name) => english.has(name));
    await phone.see('browser-footer-go-home-btn');
    expect(inEnglish()).toEqual([]);
    await phone.press('browser-header-more-icon');
    await phone.see('browser-header-copy-icon');
    expect(inEnglish()).toEqual([]);
    await phone.press('browser-header-history-btn');
    // The page was opened today, so the history has today's date as a heading, with the month in
    // the chosen language. In April, for example, it contains `ABR` and not `APR`.
    await phone.see(dayjs().locale(locale).format('DD MMM YYYY').toUpperCase());
    expect(inEnglish()).toEqual([]);
    await phone.press('browser-list-modal-back-btn');

    // The promise isn't awaited here, because it settles only after the steps below. The inner
    // `stringify` makes the JSON text that the method expects as its parameter, and the outer one
    // turns this text into a string literal for the evaluated code.
    const signing = phone.webPage()?.defaultView?.eval(`
      ethereum.request({ method: 'eth_requestAccounts' }).then(([account]) =>
        ethereum.request({ method: 'eth_signTypedData_v4', params: [account, ${JSON.stringify(JSON.stringify(permit))}] }))
    `);
    await phone.press('ETH Main Account');
    // The word is the same in Portuguese and Spanish, so one pattern serves both rows of the
    // table.
    await phone.see(/^value\s+ilimitado$/);
    await phone.press('sign-reject');
    // 4001 is the code with which a wallet tells a page that the user has rejected its request.
    await expect(signing).rejects.toMatchObject({ code: 4001 });
  },
);

test.for(SYSTEMS)(
  "an account chosen in the footer is used for the page's pending request, and a request closes an open menu, on %s",
  async (os, { openWallet, sandbox }) => {
    const phone = await openWallet(os);
    const { press, said, shown } = pageOn(phone);
    phone.openPush({ url: siteUrl(sandbox.url, 'orchard') });
    await expect.poll(() => shown('#login')).toBeTruthy();
    await phone.press('browser-footer-change-account-btn');
    await phone.see('TRX Main Account');
    // The request arrives while the footer's list is open. The account chosen there must answer
    // it, so the card for signing in follows directly, without a second question about the
    // account.
    press('login');
    await walk(phone, ['ETH', 'ETH Main Account']);
    await phone.see(/^Sign in to Orchard/);
    await phone.press('Reject');
    await expect.poll(() => said('login')).toMatch(/^Failed/);

    // If the user closes the footer's list without choosing an account, the wallet asks which account the page's
    // request is for.
    await walk(phone, ['browser-footer-change-account-btn', 'TRX', 'TRX Main Account']);
    await phone.press('browser-footer-change-account-btn');
    await phone.see('ETH');
    press('login');
    // The first step closes the footer's list. The account in the second step can then only be
    // pressed in the list that the wallet opens for the page's request.
    await walk(phone, ['navigation-header-back-button', 'ETH Main Account']);
    await phone.see(/^Sign in to Orchard/);
    await phone.press('Reject');
    await expect.poll(() => said('login')).toMatch(/^Failed/);

    await phone.press('browser-header-more-icon');
    await phone.see('browser-header-copy-icon');
    press('login');
    await phone.press('Reject');
    await phone.see('browser-footer-go-home-btn');
    // `find` looks only once and doesn't wait. The footer is awaited first, so that the look comes
    // after the card has closed and would notice a menu that has come back.
    expect(phone.find('browser-header-copy-icon')).toBeUndefined();
  },
);

test.for(SYSTEMS)(
  'the start page loads its sites when the phone is online again, on %s',
  async (os, { openWallet }) => {
    const phone = await openWallet(os);
    phone.device.isOnline = false;
    await phone.press('menu-browser-button');
    // Going online too early would let the first attempt succeed. A note about a failed load shows
    // that the start page has already tried. Either of the two loads may fail first, so the
    // pattern accepts both.
    await expect.poll(() => phone.notes.join()).toMatch(/broswer_fetch_(remote_config|browser_categories)/);
    phone.device.isOnline = true;
    // The phone is online by now, but the start page has already failed. Leaving the wallet and
    // returning is the only step between that failure and the sites that must appear.
    await phone.goAway(6);
    await phone.press('Exchanges');
    await phone.see('Tidepool');
    // The failed loads were intended, so their notes are removed. Setting the length empties the
    // same array that the phone holds.
    phone.notes.length = 0;
  },
);
