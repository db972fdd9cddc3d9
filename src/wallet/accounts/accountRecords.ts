/** The part of the accounts store that manages accounts, list settings and the registration for push notifications. */
import { ACCOUNT_TYPE, COIN, type CoinId, Version } from '@wallet-sdk/coins';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import type { Database } from '@/platform/database';
import { deviceOS } from '@/platform/device';
import { addBCHPrefix } from '@/utils/texts';
import { deviceId } from '../deviceId';
import { subscribe, unsubscribe } from '../pushRegistry';
import { RecordStore } from '../recordStore';
import { statusStore } from '../status/statusStore';
import { BalancesController, CoinList } from './balanceControllers';
import type { Account2, BalanceFilter, Configs } from './records';
import type { AccountsSchema } from './schema';

/** Returns an account's address in the form that the push back end uses. */
function registrationAddress({ address, family }: Account2) {
  if (family === COIN.TRX) return address;
  const lower = address.toLowerCase();
  if (family === COIN.BCH) return addBCHPrefix(lower);
  return family === COIN.BSC ? `bsc:${lower}` : lower;
}

export class AccountRecords extends RecordStore<AccountsSchema, 'Account2'> {
  static readonly sortAccounts = 'createdAt';
  static readonly filterTypes: readonly BalanceFilter[] = ['AMOUNT', 'NAME'];

  constructor(db: Database<AccountsSchema>) {
    super(db, 'Account2');
  }

  // --- Accounts ---

  /** Saves a new account, and creates its balances, which are 0 at first. */
  async create(account: Partial<Account2> & Pick<Account2, 'address' | 'family'>) {
    this.save(account);
    await this.getBalancesController(account.address, account.family).init();
  }

  getBalancesController(address: string, family: CoinId) {
    if (!CoinList[family]) throw new Error(`There is no coin ${family}`);
    return new BalancesController(this.db, family).setAddress(address);
  }

  /** Returns all accounts, oldest first. All lists of accounts have this order. */
  allObjects() {
    return this.sort(AccountRecords.sortAccounts);
  }

  /** By default, returns only the accounts that the home screen counts. `allObjects` returns all accounts. */
  all(hide = false, showOnHome = true) {
    return this.allObjects().filtered('hide == $0 AND showOnHome == $1', hide, showOnHome);
  }

  /**
   * Returns the accounts on a chain that the user hasn't hidden. If `showOnHome` is true, returns only those that the
   * home screen counts.
   */
  filterByFamily(family: CoinId, showOnHome?: boolean) {
    const visible = this.groupAccounts().filtered('family == $0', family);
    return showOnHome === undefined ? visible : visible.filtered('showOnHome == $0', showOnHome);
  }

  /** Returns the accounts that the user hasn't hidden. */
  groupAccounts() {
    return this.allObjects().filtered('hide == false');
  }

  get hiddenAccounts() {
    return this.allObjects().filtered('hide == true');
  }

  private ofFamily(family: CoinId) {
    return this.allObjects().filtered('family == $0', family);
  }

  addresses(family: CoinId) {
    return this.ofFamily(family).records.map(({ address }) => address);
  }

  getAddressesWithoutWatchMode(family: CoinId) {
    const own = this.ofFamily(family).filtered('type != $0', ACCOUNT_TYPE.READONLY);
    return own.records.map(({ address }) => address);
  }

  /**
   * Returns the address of the oldest account on a chain. The back ends identify the wallet by its oldest TRX address.
   */
  mainAddress(family: CoinId = COIN.TRX): string | undefined {
    return this.addresses(family)[0];
  }

  getAccount(address: string, family: CoinId): Account2 | undefined {
    return this.findByAddressAndFamily(address, family) ?? undefined;
  }

  getAlias(address: string, family: CoinId): string | null {
    return this.getAccount(address, family)?.alias ?? null;
  }

  accountFamilyByAddress(address: string): number | undefined {
    return this.findBy('address == $0', address).records[0]?.family;
  }

  length(family: CoinId = COIN.TRX) {
    return this.filterByFamily(family).length;
  }

  lengthByType(family: CoinId = COIN.TRX, type: number) {
    return this.ofFamily(family).filtered('type == $0', type).length;
  }

  // --- Checks whether a name or address is in use ---

  isAddressUnique(address: string, family: CoinId) {
    return Boolean(address) && !this.findByAddressAndFamily(address, family);
  }

  isAliasUnique(alias: string, accounts = this.findAll()) {
    if (!alias) return false;
    return accounts.filtered('alias == $0 OR name ==[c] $0', alias.toLowerCase()).length === 0;
  }

  isAliasUniqueByFamily(alias: string, family: CoinId) {
    return this.isAliasUnique(alias, this.ofFamily(family));
  }

  // --- Changes ---

  /** Changes fields of an account. Throws if the account doesn't exist. */
  private change(address: string, family: CoinId, changes: (account: Account2) => Partial<Account2>) {
    const account = this.getAccount(address, family);
    if (!account) throw new Error(`There is no account ${address} of the family ${family}`);
    return this.db.write(() => this.db.update(account, changes(account)));
  }

  updateAlias(address: string, family: CoinId, name: string, alias: string | null) {
    this.change(address, family, () => ({ alias, name }));
  }

  toggleShowOnHome(address: string, family: CoinId, allow = true) {
    this.change(address, family, ({ showOnHome }) => ({ showOnHome: !showOnHome && allow }));
  }

  toggleHide(address: string, family: CoinId) {
    const { hide } = this.change(address, family, (account) => ({ hide: !account.hide }));
    if (hide) this.toggleShowOnHome(address, family, false);
    void this.registerDevice();
  }

  unhide(accounts: Pick<Account2, 'address' | 'family'> | readonly Pick<Account2, 'address' | 'family'>[]) {
    this.write(() => {
      for (const { address, family } of [accounts].flat()) this.change(address, family, () => ({ hide: false }));
    });
    void this.registerDevice();
  }

  unhideAll() {
    const hidden = this.hiddenAccounts.records;
    if (hidden.length > 0) this.unhide(hidden);
  }

  // --- List settings ---

  get configs(): Configs {
    return this.db.objectForKey('Configs', 1) ?? this.saveConfigs({});
  }

  private saveConfigs(changes: Partial<Configs>) {
    return this.db.write(() => this.db.save('Configs', { id: 1, ...changes }));
  }

  getBalanceFilter(): BalanceFilter {
    return this.configs.filter;
  }

  async setBalanceFilter(filter: BalanceFilter) {
    this.saveConfigs({ filter });
  }

  get family(): CoinId | null {
    return this.configs.family;
  }

  set family(family: CoinId | null) {
    this.saveConfigs({ family });
  }

  get currentAddress(): string | null {
    return this.configs.selectedAccount;
  }

  set currentAddress(selectedAccount: string | null) {
    this.saveConfigs({ selectedAccount });
  }

  /** Stores which account is selected. */
  select({ address, family }: Pick<Account2, 'address' | 'family'>) {
    this.saveConfigs({ selectedAccount: address, family });
  }

  /** The type of the selected account, one of `ACCOUNT_TYPE`. Null if no account is selected. */
  get currentMode(): number | null {
    const { selectedAccount, family } = this.configs;
    return selectedAccount && family ? (this.getAccount(selectedAccount, family)?.type ?? null) : null;
  }

  // --- Push notifications ---

  /**
   * Registers this device for push notifications about the user's accounts, except hidden and watch-only ones. Sends
   * nothing if the back end has confirmed the same accounts already. Never throws.
   */
  async registerDevice() {
    try {
      // The accounts are read after the last wait, so that the latest registration has the latest accounts.
      const id = await deviceId();
      const accounts = this.findBy('type != $0 AND hide == false', ACCOUNT_TYPE.READONLY).records;
      const addresses = accounts.map(registrationAddress);
      const { oneSignalId } = statusStore;
      await subscribe(oneSignalId, id, this.mainAddress(), addresses, appManifest.version, deviceOS, Version);
    } catch (error) {
      logError('pelora_subscribe_error', error);
    }
  }

  async unregisterDevice() {
    try {
      await unsubscribe(await deviceId());
    } catch (error) {
      logError('pelora_subscribe_error', error);
    }
  }
}
