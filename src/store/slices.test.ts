/*
 * Dispatches the thunks and actions of the slices to a real store, and checks both the state and
 * the records in the database. The sandbox, which answers the requests to nodes and back end, is
 * shared by the tests, while each test gets its own store and a newly created wallet. Where a
 * failure or a delay is enough, a test steers the sandbox. Where the order of the responses
 * matters, it replaces a method of a service and answers by hand.
 */
import type { Fault } from '@sandbox/steering';
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN, type CoinId, type Ticker } from '@wallet-sdk/coins';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { ScreenOptions } from '@/navigation/open';
import type { ChainBalance } from '@/services/chains/types';

vi.stubGlobal('navigator', { onLine: true });
const sandbox = await startWalletSandbox({ startingCoins: false });
/**
 * These modules are loaded after the sandbox has started. Static imports would be hoisted above
 * that call.
 */
const { getSecretsController } = await import('@/wallet/secretsController');
const { createNewWallet } = await import('@/wallet/testing');
const { openAccountsStore } = await import('@/wallet/accountsStore');
const { openContactsStore, Contact } = await import('@/wallet/contactsStore');
const { ApiClient } = await import('@/services/api/ApiClient');
const { ZEL_TOKEN_ADDRESS } = await import('@/config/tokens');
const { typePins } = await import('@/navigation/testing');
const { currentLayout } = await import('@/platform/navigation/navigation');
const { configureStore } = await import('./store');
const { followHoldings } = await import('./followHoldings');
const { setSelectedAsset, changeCurrentAddress } = await import('./slices/assetControl');
const accounts = await import('./slices/accounts');
const addressbook = await import('./slices/addressbook');
const portfolio = await import('./slices/portfolio');
const portfolioFilter = await import('./slices/portfolioFilter');
const selectAccounts = await import('./slices/selectAccounts');
const { setCurrency } = await import('./slices/globals');

const PIN = '482913';
/** Address of the first account of each coin. */
let own: Record<Ticker, string>;
let store: ReturnType<typeof configureStore>;
const records = () => openAccountsStore();
/**
 * Looks up `store` at each call, because `beforeEach` replaces it. A stored reference to
 * `store.dispatch` would still reach the store of the first test.
 */
const dispatch = ((action: never) => store.dispatch(action)) as typeof store.dispatch;
const currentState = () => store.getState();

beforeEach(async () => {
  store = configureStore();
  // The dispatch returns a function that ends the following, and it is called when the test
  // finishes. Otherwise the stores of earlier tests would go on reacting to later ones.
  onTestFinished(dispatch(followHoldings()));
  own = await createNewWallet(PIN);
  // A second ETH account. It is dated one second later, so that it is clearly younger than the
  // main account: several tests rely on the main account coming first.
  await (await getSecretsController()).addAccount(PIN, {
    accountName: 'Savings',
    coin: 3,
    type: 'create',
    vaultNumber: 1,
    showOnHome: true,
    createdAt: Date.now() + 1000,
  });
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

test('a balance is refreshed at most once a minute, unless the refresh is forced or the last one has failed', async () => {
  // Replaces just the clock. Timers stay real, so that requests to the sandbox can still finish.
  vi.useFakeTimers({ toFake: ['Date'] });
  // Moves the clock forward, refreshes the balance and returns whether that sent a request to the
  // ETH node. The steps add up, because each starts from the time that the previous one set.
  const countReads = async (milliseconds: number, options = {}) => {
    vi.setSystemTime(Date.now() + milliseconds);
    const before = sandbox.requests('/node/eth').length;
    await dispatch(accounts.syncBalance(own.ETH, 3, '3', options));
    return sandbox.requests('/node/eth').length > before;
  };
  expect(await countReads(0)).toBe(true);
  expect(await countReads(59_999)).toBe(false);
  // 59,999 ms and 2 ms make 60,001 ms since the last request, so the minute is over.
  expect(await countReads(2)).toBe(true);
  expect(await countReads(0, { forceUpdate: true })).toBe(true);
  sandbox.steer('/node/eth', new Reply(503, ''));
  expect(await countReads(60_001)).toBe(true);
  expect(await countReads(0), 'after a failure, the next refresh sends a request').toBe(true);
});

test('the total of an ETH account includes a pending incoming amount, and subtracts a pending outgoing one only once', async () => {
  const store = records();
  // The node has already subtracted the outgoing payment: 5 - 1.00042 = 3.99958. Subtracting the
  // pending amount again would show 2.99916. A pending incoming amount isn't in the balance yet,
  // so below 0.5 is added, which makes 4.49958.
  await store.saveAssetBalance(own.ETH, '3', { balance: '3.99958', unconfirmedBalance: '-1.00042' });
  await dispatch(setSelectedAsset('3', own.ETH));
  const shown = () => {
    dispatch(accounts.loadAccounts(currentState().assetControl.selectedAsset));
    return currentState().accounts.accounts;
  };
  expect(shown()).toMatchObject([
    { name: 'ETH Main Account', total: '3.99958' },
    { name: 'Savings', total: '0' },
  ]);
  await store.saveAssetBalance(own.ETH, '3', { balance: '3.99958', unconfirmedBalance: '0.5' });
  expect(shown()[0]).toMatchObject({ name: 'ETH Main Account', total: '4.49958' });
});

test('the account list shows no balance until it was read, and stores the XRP reserve separately', async () => {
  sandbox.chains.fund('XRP', own.XRP, 100_000_000n);
  sandbox.steer('/node/xrp', new Reply(503));
  dispatch(selectAccounts.loadToSelectAccount(4));
  await dispatch(selectAccounts.syncAllAccounstBalance(4));
  // The placeholder stands for an amount that isn't known. A 0 here would look like an empty
  // account.
  expect(currentState().selectAccounts.selectAccounts).toMatchObject([{ value: '-.--' }]);
  sandbox.release();
  await dispatch(selectAccounts.syncAllAccounstBalance(4));
  // The account was funded with 100,000,000 drops, which are 100 XRP. One of them is the reserve
  // and is stored as `staking`, so 99 can be spent.
  expect(records().getBalancesController(own.XRP, 4).withStaking('4')).toMatchObject({ value: '99', staking: '1' });
  expect(currentState().selectAccounts).toMatchObject({ selectAccounts: [{ value: '99' }], loading: false });
});

test("a late refresh of the account list doesn't change the rows of a coin that was selected since", async () => {
  dispatch(selectAccounts.loadToSelectAccount(3));
  // Not awaited, so that the rows of the other coin are loaded while this refresh is still
  // running.
  const late = dispatch(selectAccounts.syncAllAccounstBalance(3));
  dispatch(selectAccounts.loadToSelectAccount(2));
  const { selectAccounts: rows } = currentState().selectAccounts;
  await late;
  expect(currentState().selectAccounts.selectAccounts).toEqual(rows);
});

test("the stored selection stays if an account can't be selected", async () => {
  await dispatch(setSelectedAsset('3', own.ETH));
  // The first call names an address that has no account, the second an existing ETH address
  // together with the coin of another chain. Both have to throw before they store any part of the
  // new selection.
  await expect(dispatch(changeCurrentAddress('0x01', 3))).rejects.toThrow('There is no account');
  await expect(dispatch(setSelectedAsset('1', own.ETH))).rejects.toThrow('There is no account');
  expect(records().currentAddress).toBe(own.ETH);
  expect(records().family).toBe(3);
});

/**
 * Builds one row of a portfolio response. Despite the field names, the slice takes the amounts to
 * be in the currency that was selected when the request was sent, so the same helper also serves
 * for reais below.
 */
const snapshot = (id: string, family: CoinId, amount: number, priceUsd: number) => ({
  id,
  family,
  amount,
  priceUsd,
  priceVariation: 0,
  totalUsd: amount * priceUsd,
});

test('the total only includes visible accounts and prices in the display currency', async () => {
  const fetched = async (...items: ReturnType<typeof snapshot>[]) => {
    vi.spyOn(ApiClient, 'fetchPortfolio').mockResolvedValueOnce(items);
    await dispatch(portfolio.fetchPortfolio({ forceUpdate: true }));
    return currentState().portfolio.total;
  };
  // 100 × 0.1 + 1 × 50,000 = 50,010.
  expect(await fetched(snapshot('1', 1, 100, 0.1), snapshot('2', 2, 1, 50_000))).toBe(50_010);
  records().toggleHide(own.TRX, 1);
  expect(await fetched(snapshot('2', 2, 1, 50_000)), 'without the hidden account').toBe(50_000);
  records().toggleHide(own.TRX, 1);
  records().toggleShowOnHome(own.TRX, 1);

  dispatch(setCurrency('BRL'));
  // Loads the stored rows without a request. Their prices are in dollars, so they can't be added
  // up to a total in reais.
  dispatch(portfolio.loadPortfolio());
  const { list, ...inReais } = currentState().portfolio;
  expect(list.find(({ id }) => id === '2')?.displayPrice, 'the amount is known, but only in dollars').toBe('50,000.00');
  expect(inReais, 'the total is unknown, not 0').toMatchObject({ total: 0, isTotalKnown: false });
  sandbox.steer('/wallet/portfolio', new Reply(503));
  await dispatch(portfolio.fetchPortfolio({ forceUpdate: true }));
  expect(currentState().portfolio).toMatchObject({ isTotalKnown: false, hasFailed: true });
  // 100 × 0.5 = 50. The bitcoin row still has its price in dollars, so its 50,000 isn't added.
  expect(await fetched(snapshot('1', 1, 100, 0.5)), 'only the value in reais counts').toBe(50);
  expect(currentState().portfolio).toMatchObject({ isTotalKnown: true, hasFailed: false });

  // The request starts while reais are selected, and the currency changes before the response is
  // processed. Its total would be 100 × 9 = 900.
  const late = fetched(snapshot('1', 1, 100, 9));
  dispatch(setCurrency('EUR'));
  await late;
  dispatch(portfolio.loadPortfolio());
  expect(currentState().portfolio.isTotalKnown, 'a late reply in reais must not count as euros').toBe(false);
  dispatch(setCurrency('BRL'));
  dispatch(portfolio.loadPortfolio());
  // The late reply wasn't kept for reais either: the total is still the earlier 50, not 900.
  expect(currentState().portfolio.total).toBe(50);
});

test('the total leaves out an account that was hidden while the amounts were being fetched', async () => {
  const ask = vi.spyOn(ApiClient, 'fetchPortfolio');
  // The first response still counts two coins and would give 100,000. Resetting the timer during
  // the request makes that response outdated, so the same `fetchPortfolio` call asks again and
  // finishes with the second one.
  ask.mockResolvedValueOnce([snapshot('2', 2, 2, 50_000)]).mockResolvedValueOnce([snapshot('2', 2, 1, 50_000)]);
  const running = dispatch(portfolio.fetchPortfolio({ forceUpdate: true }));
  dispatch(portfolio.resetPortfolioTimer());
  await running;
  expect(currentState().portfolio).toMatchObject({ total: 50_000, refreshing: false });
});

const listing = (name: string, id_token: string) => ({
  name,
  abbr: name,
  id_token,
  blockchain_id: COIN.ETH,
  decimals: 18,
});

test('the token search shows the results for the latest text, 20 at a time, and adds a token that the user switches on', async () => {
  let answer = (_tokens: ReturnType<typeof listing>[]) => {};
  const slow = new Promise<ReturnType<typeof listing>[]>((resolve) => {
    answer = resolve;
  });
  const many = Array.from({ length: 45 }, (_, index) => listing(`T${index}`, `0x${String(index).padStart(40, 'A')}`));
  // The first search waits for `answer`, while the second gets its 45 results at once. So the
  // response for the old text arrives last, and must not replace the newer results.
  vi.spyOn(ApiClient, 'fetchSearchTokens').mockReturnValueOnce(slow).mockResolvedValueOnce(many);
  const late = dispatch(portfolioFilter.searchTokens('old'));
  await dispatch(portfolioFilter.searchTokens('t'));
  answer([listing('OLD', '0x01')]);
  await late;
  const search = () => currentState().portfolioFilter;
  expect(search().filter).toHaveLength(20);
  dispatch(portfolioFilter.loadMoreAction());
  // The 45 results appear in steps of 20, 40 and 45. `loadMore` turns false with the last step,
  // because nothing is left to show.
  expect(search().filter).toHaveLength(40);
  expect(search().loadMore).toBe(true);
  dispatch(portfolioFilter.loadMoreAction());
  expect(search().filter).toHaveLength(45);
  expect(search().loadMore).toBe(false);

  const id = currentState().portfolioFilter.filter[0]?.id ?? '';
  // The token is known from the search alone. Switching it on has to store the asset and a balance
  // of 0, or the home screen would have no row for it.
  await dispatch(portfolioFilter.toggleVisible(id, true));
  expect(records().getAsset(id)).toMatchObject({ family: 3, hidePortfolio: false, isERC20: true });
  expect(records().getBalancesController(own.ETH, 3).value(id)).toBe('0');
  expect(currentState().portfolio.list).toContainEqual(expect.objectContaining({ id, amount: 0 }));
  await dispatch(portfolioFilter.toggleVisible(id, false));
  expect(currentState().portfolio.list).not.toContainEqual(expect.objectContaining({ id }));
});

test('while the back end is down, the token search finds the stored assets', async () => {
  vi.spyOn(ApiClient, 'fetchSearchTokens').mockRejectedValueOnce(new Error('down'));
  await dispatch(portfolioFilter.searchTokens('bit'));
  expect(currentState().portfolioFilter).toMatchObject({ fetchError: true, loading: false });
  // `fetchError` stays true although there are results, so a screen can tell that the list comes
  // from the database. The search ignores case: "bit" finds "Bitcoin".
  expect(currentState().portfolioFilter.filter.map(({ name }) => name)).toEqual(expect.arrayContaining(['Bitcoin']));
});

test('accounts and contacts with the same address on ETH and BSC are renamed and deleted separately', async () => {
  onTestFinished(typePins(PIN));
  // The wallet uses the same address on ETH and BSC, so an account is identified by its address
  // and its chain together. Asset 26 selects the BSC one.
  await dispatch(setSelectedAsset('26', own.ETH));
  await dispatch(addressbook.updateAccount({ address: own.ETH, family: 26, name: 'Second', alias: '@second' }));
  expect(currentState().assetControl.currentAccountName).toBe('Second');
  expect(records().getAccount(own.ETH, COIN.ETH)?.name).toBe('ETH Main Account');
  expect(records().getAccount(own.ETH, COIN.BSC)?.name).toBe('Second');

  openContactsStore().save([new Contact('Bob', '0x02', '@bob', 3), new Contact('Bob', '0x02', '@bob', 26)]);
  const contacts = () => openContactsStore().contacts.records;
  dispatch(addressbook.updateContact({ address: '0x02', family: 3, name: 'Rob', alias: '@rob' }));
  // The dispatch doesn't return a promise to wait for here, so the test polls the database until
  // the change has arrived.
  await vi.waitFor(() => expect(contacts()).toContainEqual(expect.objectContaining({ name: 'Rob', family: 3 })));
  dispatch(addressbook.deleteContact({ address: '0x02', family: 26 }));
  await vi.waitFor(() => expect(contacts()).toMatchObject([{ name: 'Rob', family: 3 }]));

  dispatch(addressbook.addContact(4));
  // Takes the properties of the topmost modal and calls `onSubmit` directly, as the form would
  // when the user saves the contact.
  const form = currentLayout().modals.at(-1)?.stack[0]?.props as ScreenOptions<'addressbook.addcontact'>;
  form.onSubmit({ name: 'Ann', alias: '@ann', address: own.XRP, family: 4 });
  await vi.waitFor(() => expect(currentState().addressbook.contacts).toMatchObject([{ name: 'Ann' }]));
  expect(currentState().addressbook.family).toBe(4);
});

test('hiding the selected account selects the oldest remaining one', async () => {
  // The second record is the younger account, "Savings". Once it is hidden, the main account is
  // the oldest one left.
  const savings = records().filterByFamily(3).records[1];
  if (!savings) throw new Error('There is no second account');
  await dispatch(setSelectedAsset('3', savings.address));
  await dispatch(addressbook.toggleHideAccount(savings));
  expect(currentState().assetControl.currentAddress).toBe(own.ETH);
});

test('if two refreshes of a balance run at once, each reads a balance, and the later one stays', async () => {
  const { EthereumService } = await import('@/services/chains/EthereumService');
  const balance = vi.spyOn(EthereumService.prototype, 'balance');
  const answers: ((balance: string) => void)[] = [];
  // Each read adds its `resolve` function to `answers`, so the index is the number of the read,
  // and the test decides the order in which the reads finish.
  const answer = () =>
    new Promise<ChainBalance>((resolve) => answers.push((held) => resolve({ balance: held, type: 3, freeze: '0' })));
  balance.mockImplementation(answer);
  const refresh = () => dispatch(accounts.syncBalance(own.ETH, 3, '3', { forceUpdate: true }));
  const stored = () => records().getBalancesController(own.ETH, 3).withStaking('3').value;
  const earlier = refresh();
  const later = refresh();
  answers[0]?.('1035');
  await earlier;
  expect(stored(), "the screen that asked first needn't wait for the second response").toBe('1035');
  answers[1]?.('2035');
  await later;
  expect(stored()).toBe('2035');

  const slow = refresh();
  const quick = refresh();
  // Reads 2 and 3 belong to `slow` and `quick`. The later read is answered first, so the 3035 that
  // follows is older and must not overwrite 4035.
  answers[3]?.('4035');
  answers[2]?.('3035');
  await Promise.all([slow, quick]);
  expect(stored(), 'a late response is ignored').toBe('4035');

  // This read is rejected without adding an entry to `answers`, so the read of `running` has index
  // 4. The two calls report their own results, although they overlap.
  balance.mockRejectedValueOnce(new Error('No connection'));
  const failing = refresh();
  const running = refresh();
  expect(await failing, 'the screen whose request failed has to ask again').toBe(false);
  answers[4]?.('5035');
  expect(await running).toBe(true);
});

test('a balance that arrives after its account was deleted counts as unknown if the account is added again', async () => {
  const watched = { accountName: 'Shop', coin: COIN.ETH, type: 'watch', publicKey: `0x${'ab'.repeat(20)}` } as const;
  const controller = await getSecretsController();
  const add = () => controller.addAccount(PIN, { ...watched, vaultNumber: 0, showOnHome: true, createdAt: Date.now() });
  const { address } = await add();
  // The read is still running when the account is deleted. If its result were stored, the account
  // added again with the same address would show a balance that was never read for it.
  const late = dispatch(accounts.syncBalance(address, COIN.ETH, '3'));
  await records().deleteAccount(address, COIN.ETH);
  await late;
  await add();
  expect(records().isUnread(address, '3')).toBe(true);
});

test("selecting a token also selects the given account, and the token allows the same operations as its chain's coin", async () => {
  await dispatch(accounts.setFamily(ZEL_TOKEN_ADDRESS, own.TRX));
  expect(currentState().accounts).toMatchObject({ family: COIN.TRX, currentAddress: own.TRX, currentMode: 0 });
  const { selectedAsset } = currentState().accounts;
  expect(selectedAsset.get('id')).toBe(ZEL_TOKEN_ADDRESS);
  // The votes belong to the TRX account, not to the token, so the token takes this ability from
  // the coin of its chain.
  expect(selectedAsset.get('canVotes')).toBe(true);
  expect(records().family).toBe(COIN.TRX);
  expect(records().currentAddress).toBe(own.TRX);
  // The ETH address has no account on the selected chain, TRX. The call has to fail before it
  // changes the state.
  await expect(dispatch(accounts.changeAccount(own.ETH))).rejects.toThrow('no account');
  expect(currentState().accounts.currentAddress).toBe(own.TRX);
});

test('a refresh of a balance reports whether it failed, even if the home screen is refreshed at the same time', async () => {
  const { EthereumService } = await import('@/services/chains/EthereumService');
  const balance = vi.spyOn(EthereumService.prototype, 'balance');
  const sync = () => dispatch(accounts.syncBalance(own.ETH, 3, '3', { forceUpdate: true }));
  const hasFailed = () => accounts.hasReadingFailed(currentState(), own.ETH, '3');
  // Marks the balances as outdated in the middle of the read, as a refresh of the home screen
  // would. The read must still report its own success.
  balance.mockImplementation(async () => {
    dispatch(portfolio.balancesOutdated(['3']));
    return { balance: '7', type: 3, freeze: '0' };
  });
  expect(await sync()).toBe(true);
  expect(hasFailed()).toBe(false);
  balance.mockRejectedValue(new Error('No connection'));
  expect(await sync()).toBe(false);
  expect(hasFailed()).toBe(true);
  // Marking the balance as outdated isn't a successful read, so the failure stays on record.
  dispatch(portfolio.balancesOutdated(['3']));
  expect(hasFailed(), 'it has not been read since the failure').toBe(true);
});

test("rows with equal amounts don't change places on the home screen", async () => {
  const look = async () => {
    await dispatch(portfolio.fetchPortfolio({ forceUpdate: true }));
    return currentState().portfolio.list.map(({ id }) => id);
  };
  vi.useFakeTimers({ toFake: ['Date'] });
  const before = await look();
  expect(before.length).toBeGreaterThan(10);
  const { now } = Date;
  let passed = 0;
  // From here on, each call of `Date.now` returns a later time than the one before. An order that
  // depended on when a row was read or stored would therefore change.
  vi.spyOn(Date, 'now').mockImplementation(() => now() + ++passed);
  expect(await look()).toEqual(before);
  // The reply contains a single row for one chain. The rows of the other chains have to keep their
  // places although they are missing from it.
  const bitcoin = { id: 'BTC', amount: 0, priceUsd: 60_000, priceVariation: 0, totalUsd: 0 };
  sandbox.steer('/wallet/portfolio', new Reply(200, { portfolio: [{ id: 2, snapshot: [bitcoin] }] }));
  expect(await look(), 'the reply covered only one chain').toEqual(before);

  const shown = () => currentState().portfolio.list.map(({ id }) => id);
  dispatch(portfolio.setOrderByValue('NAME'));
  dispatch(portfolio.setOrderByValue('RELEVANCE'));
  expect(shown(), 'sorted by name in between').toEqual(before);
  // Ids of coins are short, such as "3", while tokens have their address as id. So a length above
  // 5 picks a token.
  const [token] = before.filter((id) => id.length > 5) as [string];
  await dispatch(portfolio.updateItemList({ id: token, hide: true }));
  await dispatch(portfolio.updateItemList({ id: token, hide: false }));
  expect(shown(), 'a token was hidden and shown again').toEqual(before);
});

test.each<[string, Fault]>([
  ['response with the amounts of 0.7 seconds ago', { behind: 700 }],
  ['failure', new Reply(503)],
])("a late %s doesn't replace newer amounts on the home screen", async (_, fault) => {
  const home = () => currentState().portfolio;
  const held = () => home().list.find(({ id }) => id === '4')?.amount ?? 0;
  const look = () => dispatch(portfolio.fetchPortfolio({ forceUpdate: true }));
  const countRequests = () => sandbox.requests('/wallet/portfolio').length;
  await look();
  const requests = countRequests();
  // Applies to one request, so the second refresh gets a normal answer. The slow reply comes after
  // 600 ms with amounts that are 700 ms old, so it describes the time before the account was
  // funded.
  sandbox.steer('/wallet/portfolio', { wait: 600, fault }, 1);
  const slow = look();
  // Waits until the slow request has been sent. Otherwise the second refresh could be the one that
  // is delayed.
  await vi.waitFor(() => expect(countRequests()).toBeGreaterThan(requests));
  sandbox.chains.fund('XRP', own.XRP, 5_000_000n);
  await look();
  // 5,000,000 drops are 5 XRP. The slow reply must change neither this amount nor, if it is a
  // failure, `hasFailed`, because a newer refresh has succeeded.
  expect(held()).toBe(5);
  await slow;
  expect(held()).toBe(5);
  expect(home()).toMatchObject({ hasFailed: false, refreshing: false });
});
