/** Every place in the app must show the same balance and the same value for an account, even if a server is down. */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeEach, expect, test, vi } from 'vitest';
import type { PendingDialog } from '@/platform/pendingDialogs';

// The stub and the sandbox have to be in place before the modules below are loaded. That is why
// these are imported dynamically: static imports would be evaluated ahead of this line.
vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
const { getSecretsController } = await import('@/wallet/secretsController');
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { RUX_ADDRESS: RUX, ZEL_TOKEN_ADDRESS: ZEL } = await import('@/config/tokens');
const { captionsList, countedIn, parsePieChart } = await import('@/scenes/tokens/distribution');
const { chooseCurrency } = await import('@/scenes/settings/choices');
const { answerDialog, currentDialog } = await import('@/platform/pendingDialogs');
const { createSend } = await import('@/scenes/send/sendFlow');
const { refreshBalanceSoon } = await import('@/scenes/balance/accountActions');
const { convertTokenToCurrency, displayCurrency, formatAmount } = await import('@/utils/amounts');
const { configureStore } = await import('./store');
const { followHoldings } = await import('./followHoldings');
const { loadAccounts, syncBalance } = await import('./slices/accounts');
const { setSelectedAsset } = await import('./slices/assetControl');
const { fetchCoinInfo } = await import('./slices/coins');
const { loadGlobalCurrency, setCurrency } = await import('./slices/globals');
const { fetchPortfolio, loadPortfolio } = await import('./slices/portfolio');
const { fetchAssetPrice } = await import('./slices/price');
const { loadToSelectAccount, syncAllAccounstBalance } = await import('./slices/selectAccounts');
const { load: loadTokenPicker } = await import('./slices/selectTokenList');

const PIN = '482913';
/** Address of the account whose balance is shown. */
let tron: string;

/**
 * Replaced at each restart. The helpers below read these variables when they are called, so they
 * work with the current store.
 */
let { dispatch, getState } = configureStore();
/**
 * Does nothing at first, because `restart` calls it before any store is being followed.
 */
let stopFollowing = () => {};

/** Simulates a restart of the app. Everything that isn't stored is lost. */
async function restart() {
  // Ends the link between the old store and the holdings. Otherwise the discarded store would go
  // on reacting to changes.
  stopFollowing();
  ({ dispatch, getState } = configureStore());
  // Awaited before the next steps, so that they begin with the stored currency and not with the
  // default of a new store.
  await dispatch(loadGlobalCurrency());
  stopFollowing = dispatch(followHoldings());
  dispatch(loadPortfolio());
}

beforeEach(async () => {
  tron = (await createNewWallet(PIN)).TRX;
  // A second TRON account that stays empty. It doesn't change the sums, but the cards and the
  // account picker have two entries because of it.
  const savings = { accountName: 'Savings', coin: 1, type: 'create', vaultNumber: 1, showOnHome: true } as const;
  await (await getSecretsController()).addAccount(PIN, { ...savings, createdAt: Date.now() + 1000 });
  // Both tokens have 6 decimals, so this is 100 TRX. The next line adds 40,000 ZEL, shown as
  // "40.00K".
  sandbox.chains.fund('TRX', tron, 100n * 10n ** 6n);
  sandbox.chains.fund('TRX', tron, 40_000n * 10n ** 6n, ZEL);
  // This still goes to the store of the previous test. It takes effect because the choice is
  // stored and `restart` loads it, which undoes a change to yen or euros.
  dispatch(setCurrency('USD'));
  await restart();
});

const lookAtHome = () => dispatch(fetchPortfolio());
/**
 * `forceUpdate` is for a second load right after the first one, when the balances would otherwise
 * count as recent.
 */
const pullHome = () => dispatch(fetchPortfolio({ forceUpdate: true }));

async function lookAtCard() {
  const asset = await dispatch(setSelectedAsset('1', tron));
  dispatch(loadAccounts(asset));
  // Waits for the callback, which also comes if the price request fails or is skipped, so this
  // can't hang while `/prices` is down.
  await new Promise<void>((resolve) => dispatch(fetchAssetPrice('1', 'TRX', () => resolve())));
  await dispatch(syncBalance(tron, 1, '1'));
}

async function lookAtPicker(assetId = '1') {
  // First fills the list from what the wallet has stored; the next line then requests the balances
  // themselves.
  dispatch(loadToSelectAccount(1, assetId));
  await dispatch(syncAllAccounstBalance(1, assetId, false));
}

/** Changes the currency in the same way as the settings screen. Returns the message that the user gets. */
async function change(currency: string) {
  // Not awaited yet: the promise waits for an answer to the sheet, so awaiting it here would never
  // end.
  const choice = chooseCurrency(dispatch, getState().globals.currency);
  const sheet = currentDialog() as PendingDialog & { kind: 'actionSheet' };
  answerDialog(sheet, sheet.options.indexOf(currency));
  await choice;
  // Once the choice is finished, the current dialog is the message about its result. It is
  // answered, too, so that it doesn't stay open for the next change.
  const alert = currentDialog() as PendingDialog & { kind: 'alert' };
  answerDialog(alert, 0);
  return alert.message;
}

const colors = { TRX: '#e93d32', OTHERS: '#3cbca5', NO_CRYPTO: '#27284e' } as const;

/**
 * Appends the currency code, so that a correct number in the wrong currency fails the comparison,
 * too.
 */
const money = (worth: number | string | null | undefined, currency?: string | null) =>
  `${displayCurrency(worth)} ${currency}`;

/** Returns the amount and the value of the account's TRX, for each place that shows them. */
function figures() {
  const { accounts, assetControl, portfolio } = getState();
  const home = portfolio.list.find(({ id }) => id === '1');
  const card = accounts.accounts[0];
  const { selectedAsset } = assetControl;
  // The send flow is created just to read the amount and price that it would offer, so its outcome
  // is ignored.
  const send = createSend({ family: 1, sender: tron, selectedAsset, dispatch, onOutcome() {} });
  const { value, price } = send.get().selectedToken;
  // Rows whose price is in another currency are left out of the chart, as they are from the total.
  const counted = countedIn(portfolio.list, portfolio.currencyUsed);
  const slice = captionsList(parsePieChart(counted, portfolio.total, colors)).find(({ name }) => name === 'TRX');
  // Both pickers are filled here, after the state above was read, so their rows need a new
  // `getState()`. The account picker holds plain numbers such as "130", to which ".00" is added
  // for the comparison.
  dispatch(loadToSelectAccount(1, '1'));
  dispatch(loadTokenPicker(1, tron));
  const token = getState().selectTokenList.list.find(({ id }) => id === '1');
  return {
    amounts: [
      home?.displayBalance,
      formatAmount(card?.total ?? '', 6),
      formatAmount(card?.balance ?? '', 6),
      `${getState().selectAccounts.selectAccounts[0]?.value}.00`,
      token?.displayValue,
      formatAmount(value, 6),
    ],
    values: [
      `${home?.displayPrice} ${home?.currency}`,
      money(card?.price, card?.currency),
      `${token?.displayPrice} ${token?.currency}`,
      money(convertTokenToCurrency(value, price), selectedAsset.get('currency')),
      `${slice?.displayPrice} ${portfolio.currencyUsed}`,
    ],
  };
}

/** Checks that all places show the same amount and value. Returns the amount and the currency of its value. */
function figure() {
  const { amounts, values } = figures();
  // Comparing each entry with the first one shows all differing places at once if this fails.
  expect(amounts).toEqual(amounts.map(() => amounts[0]));
  expect(values).toEqual(values.map(() => values[0]));
  // The value's number is left out because it depends on the sandbox's prices. For "12.50 USD",
  // only "USD" is returned.
  return `${amounts[0]} TRX in ${values[0]?.split(' ')[1]}`;
}

const DOWN = new Reply(503);
/**
 * The reply is built when the request arrives. The table of cases exists before the first wallet
 * does, so reading `tron` any earlier would give undefined. The amount is in the smallest unit:
 * 2000 ZEL become 2,000,000,000.
 */
const stakes = (zel: number) => () => new Reply(200, { [tron]: { frozen: zel * 10 ** 6 } });
const home = (id: string) => getState().portfolio.list.find((row) => row.id === id);
/**
 * A total that isn't known is replaced by the same text as an unknown amount, so a case can tell
 * it from a real 0.00.
 */
const total = () => (getState().portfolio.isTotalKnown ? getState().portfolio.displayTotal : '-.--');
/**
 * One of the two conditions is enough: the last update failed, or the total leaves something out.
 */
const isToldAsOld = () => getState().portfolio.hasFailed || !getState().portfolio.isTotalWhole;
const zel = () => ({
  amount: home(ZEL)?.displayBalance,
  hasPrice: home(ZEL)?.formatedPrice !== '-.--',
  isToldAsOld: isToldAsOld(),
});
/**
 * The flag has to be checked first, because the number alone doesn't show that a balance was never
 * read.
 */
const cards = () => getState().accounts.accounts.map(({ isUnread, total: held }) => (isUnread ? '-.--' : held));
const picker = () => getState().selectAccounts.selectAccounts.map(({ value }) => value);
const tokenPicker = () => getState().selectTokenList.list.map(({ displayValue }) => displayValue);

/**
 * Lists the slices of the pie chart with their shares in percent. With a total of 0 there are no
 * shares, so the list is empty.
 */
const ring = () => {
  const { list, total: whole, currencyUsed } = getState().portfolio;
  const slices = parsePieChart(countedIn(list, currencyUsed), whole, colors);
  return whole ? captionsList(slices).map(({ name, price }) => [name, price]) : [];
};

/** Changes the currency to yen while the home screen can't get prices in yen. */
async function changeToYen() {
  // The route must be down before the change, because changing the currency itself tries to load
  // new prices.
  sandbox.steer('/wallet/portfolio', DOWN);
  await change('JPY');
  await lookAtHome();
}
/**
 * Kept outside the case, because `see` runs after `act` and doesn't receive its result.
 */
let message: string | undefined;

/**
 * One row of the table below: `before` runs while the servers work, `act` with the route steered,
 * and then `see` reads the state. Its result is compared with `is`, which may contain matchers
 * such as `expect.any`.
 */
interface Case {
  name: string;
  /** What the user has done before the requests fail. */
  before?: () => Promise<unknown>;
  /** Requests to this route get the response `answer` while `act` runs. Without `answer`, they fail with status 503. */
  route: string;
  answer?: () => Reply;
  act: () => Promise<unknown>;
  see: () => object;
  is: object;
}

const cases: Case[] = [
  {
    name: 'if the staked ZEL was never read, the other ZEL has its price, and a notice says that amounts may be outdated',
    route: '/zel-staking',
    act: lookAtHome,
    see: zel,
    is: { amount: '40.00K', hasPrice: true, isToldAsOld: true },
  },
  {
    name: 'staked ZEL is added to the amount of ZEL',
    route: '/zel-staking',
    answer: stakes(2000),
    act: lookAtHome,
    see: zel,
    is: { amount: '42.00K', hasPrice: true, isToldAsOld: false },
  },
  {
    name: "if the staked ZEL can't be read after a restart, the last known amount is added",
    // After the restart, the 2000 staked ZEL can only come from storage: 40,000 + 2,000 gives
    // "42.00K". A last known amount counts as known, so no notice is expected.
    before: async () => {
      sandbox.steer('/zel-staking', stakes(2000));
      await lookAtHome();
      await restart();
    },
    route: '/zel-staking',
    act: pullHome,
    see: zel,
    is: { amount: '42.00K', hasPrice: true, isToldAsOld: false },
  },
  {
    name: "balances that couldn't be read are shown as unknown on the account cards and in both pickers",
    route: '/node/tron',
    // The card and the account picker request the balances in vain. The token picker is then
    // loaded for the second account, whose balances are unknown as well.
    act: async () => {
      await lookAtCard();
      await lookAtPicker();
      const [, savings] = openAccountsStore().addresses(1);
      dispatch(loadTokenPicker(1, savings ?? ''));
    },
    // The set merges equal texts, so the check doesn't depend on how many tokens the picker lists.
    see: () => ({ cards: cards(), picker: picker(), tokenPicker: new Set(tokenPicker()) }),
    is: { cards: ['-.--', '-.--'], picker: ['-.--', '-.--'], tokenPicker: new Set(['-.--']) },
  },
  {
    name: "a token that no account holds is shown as 0, and its balances aren't requested again within a minute",
    route: '/prices',
    // The node works during the first look and both balances are read as 0. It is down for the
    // second look, so a repeated request would fail. The zeros have to stay, as does the time of
    // the refresh.
    act: async () => {
      await lookAtPicker(RUX);
      sandbox.steer('/node/tron', DOWN);
      await lookAtPicker(RUX);
    },
    see: () => ({ picker: picker(), lastRefresh: getState().accounts.lastSyncExecution[`${tron}-${RUX}`] }),
    is: { picker: ['0', '0'], lastRefresh: expect.any(Number) },
  },
  {
    name: 'after the currency was changed to yen, amounts stay in dollars until there are prices in yen, and the total is unknown',
    before: lookAtHome,
    route: '/wallet/portfolio',
    // `before` has loaded prices in dollars. No yen prices arrive, so each row keeps its dollars,
    // and neither the total nor the chart has a row to count.
    act: async () => {
      message = await change('JPY');
      await lookAtHome();
    },
    see: () => ({
      message,
      currency: home('1')?.currency,
      total: total(),
      isToldAsOld: isToldAsOld(),
      ring: ring(),
    }),
    is: {
      message: expect.stringContaining('once they can be updated'),
      currency: 'USD',
      total: '-.--',
      isToldAsOld: true,
      ring: [],
    },
  },
  {
    name: 'the total and the pie chart only include the assets that already have a price in yen',
    before: () => lookAtHome().then(changeToYen),
    route: '/wallet/portfolio',
    act: lookAtCard,
    // Opening the card loads the price of TRX in yen, while ZEL keeps its dollar price. So the
    // total equals the value of TRX alone, which takes up 100 percent of the chart.
    see: () => ({
      currencyOfTrx: home('1')?.currency,
      currencyOfZel: home(ZEL)?.currency,
      isTotalOfTrx: total() === home('1')?.displayPrice,
      isToldAsOld: isToldAsOld(),
      ring: ring(),
    }),
    is: { currencyOfTrx: 'JPY', currencyOfZel: 'USD', isTotalOfTrx: true, isToldAsOld: true, ring: [['TRX', 100]] },
  },
  {
    name: 'if the price of an asset is only known in dollars, its accounts and its market data are in dollars, too',
    before: () => lookAtHome().then(changeToYen),
    route: '/prices',
    // The chosen currency is yen, but no price in yen can be loaded for asset 2. Its market data
    // must then follow the dollars of its price instead of the setting.
    act: async () => {
      dispatch(loadAccounts(await dispatch(setSelectedAsset('2'))));
      await dispatch(fetchCoinInfo());
    },
    see: () => ({ account: getState().accounts.accounts[0]?.currency, marketData: getState().coins.currency }),
    is: { account: 'USD', marketData: 'USD' },
  },
];

// The name is passed separately because the title's %s prints the first argument.
test.each(cases.map((one) => [one.name, one] as const))(
  'if a server fails, no screen shows an unknown amount as 0 or a price in the wrong currency: %s',
  async (_name, { before, route, answer = () => DOWN, act, see, is }) => {
    // Has to finish before the route is steered, so that it still gets normal replies.
    await before?.();
    sandbox.steer(route, answer);
    await act();
    expect(see()).toEqual(is);
  },
);

test('all places show the same balance and value of an account, whichever of them was refreshed last', async () => {
  const receive = (trx: number) => sandbox.chains.fund('TRX', tron, BigInt(trx) * 1_000_000n);
  await lookAtHome();
  await lookAtCard();
  expect(figure()).toBe('100.00 TRX in USD');

  // From here on, each step adds 10 TRX and lets a different screen find them first. The others
  // must then show the new amount, too.
  receive(10);
  await pullHome();
  await lookAtCard();
  expect(figure(), 'the home screen loaded the transfer first').toBe('110.00 TRX in USD');
  receive(10);
  await dispatch(syncBalance(tron, 1, '1', { forceUpdate: true }));
  expect(figure(), 'the account card loaded it first').toBe('120.00 TRX in USD');
  receive(10);
  await lookAtPicker();
  expect(figure(), 'the account picker loaded it first').toBe('130.00 TRX in USD');
  // Nothing was received since the last check, so the stored balances have to produce the same 130
  // TRX.
  await restart();
  await lookAtCard();
  expect(figure(), 'after a restart').toBe('130.00 TRX in USD');

  await change('JPY');
  // Only the home screen is loaded after the change, yet the card, the pickers and the send screen
  // must show yen as well.
  await lookAtHome();
  expect(figure(), 'in yen').toBe('130.00 TRX in JPY');
  // Prices in euros can be loaded at once here, so the message differs from the one that puts the
  // user off until later.
  expect(await change('EUR')).toContain('are now shown');
  await lookAtCard();
  await lookAtHome();
  expect(figure(), 'in euros').toBe('130.00 TRX in EUR');
});

test("after a token transfer, the coin's balance is refreshed, too, because the fee was paid from it", async () => {
  await lookAtCard();
  // The token is selected, not the coin. `refreshBalanceSoon` gets no argument, so it must find
  // out by itself that TRX needs a refresh, too.
  await dispatch(setSelectedAsset(ZEL, tron));
  // Any change of the TRX balance will do, so a deposit takes the place of the fee.
  sandbox.chains.fund('TRX', tron, 7n * 10n ** 6n);
  dispatch(refreshBalanceSoon());
  // The refresh starts with a delay, and the timers are real in this test, so it has to wait.
  await new Promise((resolve) => setTimeout(resolve, 1_500));
  // The card was synchronized moments ago, so this look alone may not request the balance again.
  // The new amount has to come from the refresh.
  await lookAtCard();
  const held = Number(sandbox.chains.balance('TRX', tron)) / 1e6;
  expect(Number(getState().accounts.accounts.find(({ address }) => address === tron)?.balance)).toBe(held);
});
