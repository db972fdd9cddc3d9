/** Tests for web pages that ask the wallet to sign. Only what the confirmation card has shown may reach the chains. */
import type { Page } from 'playwright-core';
import { TronWeb } from 'tronweb';
import { expect } from 'vitest';
import { TETHER_TOKEN_ADDRESS } from '../src/config/tokens';
import { DARK, saveScreenshot } from './harness';
import { ask, chooseAccount, confirm, enter, onCard, openBrowser, outcome, reject, site, siteAt } from './pages';
import { goAway, openBalance, press, see, shown, shownText, typePin } from './steps';
import { test } from './wallet';

/**
 * The wallet's own addresses on the two chains come first: pages must name them after a login. The
 * others receive payments, so their balances show what has really been sent.
 */
const TRON = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const ETHEREUM = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const GROVE = '0x5aAeb6053F3E94C9b9A09f33669435E7Ef1BeAed';
const POOL = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';
const OTHER_RECEIVER = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';

// Both pages go through the same steps and must give the same results.
test.for(['tidepool', 'tidepool-too'])(
  '%s, a TRON page, logs in and is paid in TRX and in a token',
  async (name, { page, sandbox }) => {
    await openBalance(page, 'BTC');
    await page.getByTestId('balance-send-button').waitFor();
    // The Bitcoin account is open in the wallet. TRON pages can't use a Bitcoin account, so they must get the TRON
    // account.
    await openBrowser(page);
    await enter(page, siteAt(sandbox, name));
    await ask(page, 'login');
    await onCard(page, 'message').filter({ hasText: 'Log in to Tidepool' }).waitFor();
    await confirm(page);
    expect(await outcome(page, 'login')).toBe(`Logged in as ${TRON}`);

    // Without a token this reads the TRX balance, with one the balance of that token. Both are
    // needed, since the page is paid in each.
    const held = (token?: string) => sandbox.chains.balance('TRX', POOL, token);
    const before = { trx: held(), usdt: held(TETHER_TOKEN_ADDRESS) };
    await ask(page, 'tip');
    expect(await onCard(page, 'amount').textContent()).toContain('5 TRX');
    await confirm(page);
    expect(await outcome(page, 'tip')).toContain('Sent: ');
    // TRX has six decimals, so 5 TRX are 5,000,000 units. The balance is polled because the page
    // may get its answer before the payment is on the chain.
    await expect.poll(() => held() - before.trx).toBe(5_000_000n);

    await ask(page, 'supply');
    await onCard(page, 'confirm').waitFor();
    // The card has to show the call in readable form: the function, and the amount as 2 USDT
    // instead of 2,000,000 units. `[\s\S]*` also matches the line breaks between the two.
    expect(await onCard(page, 'content').innerText()).toMatch(/transfer\(address,uint256\)[\s\S]*value\s+2 USDT/);
    await confirm(page);
    expect(await outcome(page, 'supply')).toContain('Sent: ');
    await expect.poll(() => held(TETHER_TOKEN_ADDRESS) - before.usdt).toBe(2_000_000n);
  },
);

test.for(['orchard', 'orchard-too'])(
  '%s, an Ethereum page, follows the chosen account, logs in, is paid, and gets an offer signed',
  async (name, { page, sandbox }) => {
    await openBrowser(page);
    await enter(page, siteAt(sandbox, name));
    // Which greeting appears depends on the account that is open in the wallet. Either one shows
    // that the page is ready to hear of account changes.
    await site(page)
      .getByText(/Hello|to begin/)
      .waitFor();
    await chooseAccount(page, 'TRX');
    await site(page).getByText('Choose an account of Ethereum to begin').waitFor();
    await chooseAccount(page, 'ETH');
    await site(page).getByText(`Hello ${ETHEREUM}`).waitFor();

    await ask(page, 'login');
    await onCard(page, 'message').filter({ hasText: 'Sign in to Orchard' }).waitFor();
    await confirm(page);
    expect(await outcome(page, 'login')).toBe(`Signed in as ${ETHEREUM}`);

    const held = (token?: string) => sandbox.chains.balance('ETH', GROVE, token);
    const before = held();
    await ask(page, 'plant');
    expect(await onCard(page, 'amount').textContent()).toContain('0.01 ETH');
    await onCard(page, 'fee-fast').click();
    await confirm(page);
    expect(await outcome(page, 'plant')).toContain('Sent: 0x');
    // 0.01 ETH are 10^16 wei. The receiver gets the full amount, because the fee is charged to the
    // sender on top of it.
    await expect.poll(() => held() - before).toBe(10n ** 16n);

    await ask(page, 'offer');
    await onCard(page, 'content').filter({ hasText: 'Apples' }).waitFor();
    await confirm(page);
    expect(await outcome(page, 'offer')).toBe(`Offered by ${ETHEREUM}`);
  },
);

test('the fee that the user has chosen stays marked when the phone is turned, and is paid', async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await chooseAccount(page, 'ETH');
  await enter(page, siteAt(sandbox, 'orchard'));
  await ask(page, 'plant');
  await onCard(page, 'fee-fast').click();
  await page.setViewportSize({ width: DARK.height, height: DARK.width });
  // This button disappears in the wide layout. Waiting for that makes sure that the marked fee is
  // read after the turn, not before it.
  await page.getByTestId('browser-footer-go-home-btn').waitFor({ state: 'detached' });
  const marked = page.getByRole('radio', { checked: true });
  // Takes the number from a text such as "FAST 0.00042 ETH". If another fee were marked, nothing
  // would match, `Number(undefined)` would be NaN, and the last comparison would fail.
  const shownFee = /FAST\s*([\d.]+) ETH/.exec((await marked.textContent()) ?? '')?.[1];
  await confirm(page);
  const sent = (await outcome(page, 'plant')).replace('Sent: ', '');
  await page.setViewportSize(DARK);
  const { gas } = sandbox.chains.history('ETH', ETHEREUM).records.find(({ hash }) => hash === sent) ?? {};
  // The shown fee is the gas limit times the price. For example, 21,000 gas at 20 gwei are
  // 420,000,000,000,000 wei, or 0.00042 ETH. If the transaction isn't found, the result is 0.
  expect(Number((gas?.price ?? 0n) * (gas?.limit ?? 0n)) / 1e18).toBe(Number(shownFee));
});

test.for([
  { name: 'orchard', selected: 'TRX', result: `Signed in as ${ETHEREUM}` },
  { name: 'orchard-too', selected: 'TRX', result: `Signed in as ${ETHEREUM}` },
  { name: 'tidepool', selected: 'ETH', result: `Logged in as ${TRON}` },
  { name: 'tidepool-too', selected: 'ETH', result: `Logged in as ${TRON}` },
] as const)(
  "$name requests an account when it opens: while an account of $selected is selected, the user chooses one of the page's own chain",
  async ({ name, selected, result }, { page, sandbox }) => {
    await openBrowser(page);
    await chooseAccount(page, selected);
    // With `#login` in its URL, the page asks as soon as it opens, so there is no separate `ask`
    // here.
    await enter(page, siteAt(sandbox, name, '/#login'));
    const account = shown(page, 'select-account-0');
    await account.waitFor();
    await saveScreenshot(page, 'browser-choose-account');
    // Going back refuses the request.
    await page.goBack();
    // The pages word the refusal differently, so two messages are accepted.
    expect(await outcome(page, 'login')).toMatch(/^Failed: .*(Cancel action|rejected)/);
    // A refusal must not block the page: the same request can be made again and then succeeds with
    // the account chosen from the list.
    await ask(page, 'login');
    await account.click();
    await confirm(page);
    expect(await outcome(page, 'login')).toBe(result);
  },
);

test('the list of accounts closes an open menu, and closes itself when the user leaves the page that asked for an account', async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await chooseAccount(page, 'TRX');
  await enter(page, siteAt(sandbox, 'orchard', '/#login'));
  const account = shown(page, 'select-account-0');
  await account.waitFor();
  // Navigates from inside the page, as a link would, and not through the wallet's address field.
  // The wallet has to notice the change by itself.
  const lead = (path: string) =>
    site(page)
      .locator('body')
      .evaluate((_, next) => location.assign(next), path);
  // The query makes this a real page load. If only the part after `#` changed, the browser would
  // keep the same page.
  await lead('/?next');
  await account.waitFor({ state: 'detached' });

  await page.getByTestId('browser-header-more-icon').click();
  await page.getByTestId('browser-header-copy-icon').waitFor();
  // Clicks by script inside the page. A real press could close the menu by itself, but here the
  // wallet has to close it when the request arrives.
  await site(page)
    .locator('#login')
    .evaluate((button) => (button as HTMLElement).click());
  // Playwright clicks only an element that nothing covers, so this also proves that the menu no
  // longer lies over the list.
  await account.click();
  await reject(page);
});

test('a request that a page sends while the user is choosing another account is cancelled', async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'tidepool'));
  await site(page)
    .getByText(/Hello|to begin/)
    .waitFor();
  await chooseAccount(page, 'TRX');
  await site(page).getByText(`Hello ${TRON}`).waitFor();
  // Opens the list of accounts and leaves it open, so that the page's request below arrives in the
  // middle of the choice.
  await page.getByTestId('browser-footer-change-account-btn').click();
  await shownText(page, 'ETH').first().click();
  await site(page)
    .locator('#login')
    .evaluate((button) => (button as HTMLElement).click());
  // Waits until the request has reached the wallet. If the account were chosen earlier, the
  // request would come after the change, which is a different case.
  await expect.poll(() => page.getByTestId('sign-message').count()).toBe(1);
  await shown(page, 'select-account-0').click();
  expect(await outcome(page, 'login')).toBe('Failed: Cancel action');
  // The card must be gone too, or the user could still confirm a request that the page already
  // considers failed.
  expect(await onCard(page, 'confirm').count()).toBe(0);
});

/** Moves the wallet's clock forward. The clocks of web pages don't change. */
const wait = (page: Page, milliseconds: number) =>
  page.evaluate((time) => {
    // Keeps the current function before replacing it, since the new one would otherwise call
    // itself endlessly. Repeated calls add up. Only `Date.now` changes: timers keep their pace.
    const { now } = Date;
    Date.now = () => now() + time;
  }, milliseconds);

test('nothing is signed after a refusal or a wrong PIN, and automatic signing ends after five minutes', async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'tidepool'));
  await site(page)
    .getByText(/Hello|to begin/)
    .waitFor();
  await chooseAccount(page, 'TRX');
  const held = () => sandbox.chains.balance('TRX', POOL);
  const before = held();
  await ask(page, 'tip');
  await reject(page);
  expect(await outcome(page, 'tip')).toBe('Failed: Cancel action');

  await ask(page, 'tip');
  await onCard(page, 'confirm').click();
  await typePin(page, '000000');
  // The card refuses a wrong PIN without a visible message: it clears the digits.
  await page.locator('[role=progressbar][aria-valuenow="0"]').waitFor();
  // Going back from the PIN shows the card's details again. Going back from the details would refuse the request.
  await page.goBack();
  await onCard(page, 'auto').click();
  // 300,000 milliseconds are five minutes. The permission starts with the confirmation that
  // follows, which also makes the first payment.
  await onCard(page, 'duration-300000').click();
  await confirm(page);
  expect(await outcome(page, 'tip')).toContain('Sent: ');
  await expect.poll(() => held() - before).toBe(5_000_000n);

  await ask(page, 'tip');
  // The second payment of 5 TRX arrives with no card confirmed, bringing the total to 10,000,000
  // units.
  await expect.poll(() => held() - before).toBe(10_000_000n);
  expect(await onCard(page, 'confirm').count()).toBe(0);
  // Automatic signing must not work while the wallet is locked.
  await outcome(page, 'tip');
  await goAway(page, 60);
  const lock = page.getByText('Enter your PIN');
  await lock.waitFor();
  // The lock screen covers the page, so the button is clicked by script. Pages keep running behind
  // the lock and can still send requests.
  await site(page)
    .locator('#tip')
    .evaluate((button) => (button as HTMLElement).click());
  // The five minutes haven't passed yet, so the lock alone must be what stops this payment.
  expect(await outcome(page, 'tip')).toBe('Failed: Cancel action');
  await typePin(page);
  await lock.waitFor({ state: 'detached' });

  // The permission to sign automatically covers only payments to this receiver, so the wallet still asks before a
  // login.
  await ask(page, 'login');
  await reject(page);

  // One millisecond more than the permission lasts, so it has ended however quickly the test ran.
  await wait(page, 300_001);
  await ask(page, 'tip');
  await reject(page);
  expect(await outcome(page, 'tip')).toBe('Failed: Cancel action');
  // Of all the payments requested, just the two allowed ones have arrived.
  expect(held() - before).toBe(10_000_000n);
});

test("a malicious page gets nothing signed that the card didn't show, and can't use another site's permission", async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'tidepool'));
  await ask(page, 'login');
  // Gives this site a permission for logins. The second login below succeeds without a
  // confirmation, which proves that the permission works before another site is opened.
  await onCard(page, 'auto').click();
  await onCard(page, 'duration-300000').click();
  await confirm(page);
  expect(await outcome(page, 'login')).toContain('Logged in');
  await ask(page, 'login');
  expect(await outcome(page, 'login')).toContain('Logged in');

  const held = () => sandbox.chains.balance('TRX', POOL);
  const before = held();
  const mirage = siteAt(sandbox, 'mirage');
  await enter(page, mirage);
  await ask(page, 'swapped');
  await page.getByText('Error to sign the transaction.').waitFor();
  await press(page, 'OK');
  expect(await outcome(page, 'swapped')).toBe('Failed: invalid tx data');

  await ask(page, 'named');
  // The card must name the site that is really asking. The last character of the URL is left out
  // of the comparison.
  expect(await onCard(page, 'site').textContent()).toContain(mirage.slice(0, -1));
  await reject(page);

  await enter(page, mirage);
  await ask(page, 'within');
  expect(await outcome(page, 'within')).toBe('Asked from within');
  await ask(page, 'twice');
  expect(await onCard(page, 'amount').textContent()).toContain('1 TRX');
  await reject(page);
  // The page sends two requests at once and shows both results. The first gets the card and is
  // rejected by the user. The second is refused because a card is already open.
  expect(await outcome(page, 'twice')).toBe('Cancel action / The wallet is asking already.');

  // The request is cancelled when its page navigates away.
  await ask(page, 'leave');
  await site(page).getByText(`Hello ${TRON}`).waitFor();
  await onCard(page, 'site').waitFor({ state: 'detached' });
  // Covers the whole visit to this page: none of its requests may have moved any TRX to this
  // receiver.
  expect(held()).toBe(before);
});

test("a page that withdraws its request while the user enters the PIN doesn't receive the remaining digits", async ({
  page,
  sandbox,
}) => {
  await openBrowser(page);
  await enter(page, siteAt(sandbox, 'tidepool'));
  await ask(page, 'login');
  await onCard(page, 'confirm').click();
  await shown(page, 'pin-pad-button-4').click();
  // The position is measured now, because the button no longer exists when the click below
  // happens.
  const { x, y } = await page
    .getByTestId('pin-pad-button-8')
    .filter({ visible: true })
    .evaluate((button) => button.getBoundingClientRect());
  const body = site(page).locator('body');
  await body.evaluate((element) => {
    const note = () => element.setAttribute('data-heard', 'yes');
    // Listening on `window` in the capture phase hears an event before any element can stop it, so
    // nothing that reaches the page is missed.
    for (const type of ['keydown', 'pointerdown']) window.addEventListener(type, note, true);
    const field = document.createElement('input');
    element.prepend(field);
    // Pretends that the frame has loaded another page. That cancels the request.
    window.parent.postMessage(JSON.stringify({ load: '5', type: 'hello', url: location.href, isStep: false }), '*');
    // Makes the hardest case: with the focus in the page's own field, typed digits would go
    // straight to the page.
    field.focus();
  });
  await onCard(page, 'site').waitFor({ state: 'detached' });
  // Unlike a locator's click, this presses a point on the screen, whatever is there now. It
  // imitates a finger already on its way to the digit. The 10 pixels lead from the button's corner
  // to its inside.
  await page.mouse.click(x + 10, y + 10);
  // The rest of the PIN is typed on the keyboard, so the test covers both ways of entering digits.
  await page.keyboard.type('29');
  expect(await body.getAttribute('data-heard')).toBeNull();
});

/**
 * Opens the screen that signs a transaction which wasn't created in the wallet. No other screen leads there yet, so the
 * test searches the modules of the built script for the function that opens it.
 */
const openTransaction = (page: Page, tx: string) =>
  page.evaluate((unsigned) => {
    type Openers = Partial<Record<string, (options: object) => void>>;
    const { __r: load } = globalThis as unknown as { __r(module: number): Openers | undefined };
    // The loop has no upper limit. It ends at the first module that exports the function. If there
    // is none, loading a number without a module throws, and the test fails.
    for (let module = 0; ; module++) {
      const open = load(module)?.openSubmitTransactionModal;
      if (open) return open({ tx: unsigned });
    }
  }, tx);

test('a transaction that was made elsewhere is shown, signed and sent, also if it replaces another one', async ({
  page,
  sandbox,
}) => {
  await openBalance(page, 'TRX');
  await page.getByTestId('balance-send-button').waitFor();
  // TronWeb only builds the unsigned transactions here, using the sandbox's node. It gets no key,
  // so the signature has to come from the wallet.
  const { transactionBuilder } = new TronWeb({ fullHost: `${sandbox.url}/node/tron` });
  const replaced = await transactionBuilder.sendTrx(OTHER_RECEIVER, 3_000_000, TRON);
  const { raw_data_hex: tx } = await transactionBuilder.sendTrx(POOL, 7_000_000, TRON);
  const held = () => sandbox.chains.balance('TRX', POOL);
  const before = held();
  await openTransaction(page, replaced.raw_data_hex);
  await page.getByText(OTHER_RECEIVER).waitFor();
  // Waits until the screen accepts taps. Before that, the wallet would ignore the second transaction as a double tap.
  await page.getByTestId('submit-transaction-button').click({ trial: true });
  await openTransaction(page, tx);
  await page.getByText(POOL).waitFor();
  await saveScreenshot(page, 'submit-transaction');
  await page.getByTestId('submit-transaction-button').click();
  await typePin(page);
  await page.getByText('SUCCESS', { exact: true }).waitFor();
  // Exactly 7 TRX show that the second transaction was signed. Had the first one been sent
  // instead, its 3 TRX would have gone to the other receiver and this balance wouldn't have
  // changed.
  expect(held() - before).toBe(7_000_000n);
  await page.goBack();
});

test("a page that can't be notified of another TRON account is reloaded with it, and pays from it", async ({
  page,
  sandbox,
}) => {
  for (const id of ['home-add-account-icon', 'add-account-create-label', 'add-account-family-3']) {
    await shown(page, id).click();
  }
  await page.getByTestId('add-account-name-input').getByRole('textbox').fill('Savings');
  await page.getByTestId('add-account-button').click();
  await typePin(page);
  // Finds an account by its name, since the test IDs end in a position that this test needn't
  // know.
  const account = (name: string) =>
    page.locator('[data-testid^=select-account]').filter({ hasText: name, visible: true });
  await see(page, 'Savings');

  await openBrowser(page);
  await page.getByTestId('browser-footer-change-account-btn').click();
  // The new account may be the selected one now, so the test first goes back to the main account.
  // Otherwise choosing "Savings" later might change nothing.
  await account('TRX Main Account').click();
  await enter(page, siteAt(sandbox, 'tidepool-too', '/#tip'));
  await confirm(page);
  expect(await outcome(page, 'tip')).toContain('Sent: ');

  await page.getByTestId('browser-footer-change-account-btn').click();
  await account('Savings').click();
  // The page was reloaded with the new account. Because of `#tip` in its URL, the page asks for the payment again at
  // once.
  expect(await onCard(page, 'content').innerText()).not.toContain('owner address');
  // The payment from the new account needs a confirmation of its own; the earlier one doesn't
  // count for it.
  await confirm(page);
  expect(await outcome(page, 'tip')).toContain('Sent: ');
});
