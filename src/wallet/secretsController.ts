/**
 * Creates, restores and erases the key store, and adds accounts to it. Also copies the list of accounts to the accounts
 * database.
 */

import {
  ACCOUNT_TYPE,
  type AccountType,
  type AddAccountOptions,
  COIN,
  type CoinId,
  type Ticker,
  tickerOf,
} from '@wallet-sdk';
import { COINS } from '@/config/coins';
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { databasesStored, eraseDatabase } from '@/platform/database';
import { isOnline } from '@/platform/network';
import { eraseSecrets } from '@/platform/secureStorage';
import { countWords, formatAlias } from '@/utils/texts';
import type { Account2 } from './accounts/records';
import { accountsDatabase } from './accounts/schema';
import { openAccountsStore } from './accountsStore';
import { contactsDatabase, openContactsStore } from './contactsStore';
import { beginErasure, eraseWallet, finishErasure } from './erasure';
import { AccountMnemonicError, DeleteAccountError, KeyStoreUnreadable } from './errors';
import { isLoss } from './keyStoreFile';
import { isReferred, linkInvitation } from './referrals';
import { RemoteUserConfigs } from './remoteUserConfigs';
import { walletSdk } from './sdk';
import { statusStore } from './status/statusStore';

export interface NewAccountRequest {
  accountName: string;
  coin: CoinId;
  type: 'create' | 'restore' | 'import' | 'watch';
  /**
   * The account's number in the derivation path of its key. If another account uses this number already, `addAccount`
   * increases it until it finds a free one.
   */
  vaultNumber: number;
  /** The address of the account. Only for the type "watch". */
  publicKey?: string;
  /** The private key in hexadecimal. Only for the type "import". */
  privateKey?: string;
  showOnHome: boolean;
  createdAt: number;
}

export interface AccountBackup {
  mnemonic: string;
  address: string;
  privatekey: string;
  type: AccountType;
  family: CoinId;
}

const ALREADY_EXISTS = 'account already exists';
const WORDS = 12;
/** Error message when a wallet was restored, but the accounts of some coins couldn't be created. */
export const MISSING_ACCOUNTS = 'error_restore_subaccounts';
/** Error message when a new wallet would overwrite one that can still be opened. */
export const WALLET_EXISTS = 'There is a wallet already';

let lastGeneration: Promise<unknown> = Promise.resolve();
/**
 * Resolves when the referral back end has answered whether this wallet was invited before. Only `runReferralMigration`
 * waits for the answer, so that creating a wallet isn't delayed.
 */
let earlierReferral: Promise<unknown> = Promise.resolve();

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/**
 * Resolves with whether the PIN opens the key store. Throws `KeyStoreUnreadable` if the key store can't be read,
 * because even the right PIN would fail then.
 */
export async function tryToOpenStore(pin: string): Promise<boolean> {
  let isThere: boolean;
  try {
    if (await walletSdk.validatePIN(pin)) return true;
    isThere = await walletSdk.hasKeyStore();
  } catch (error) {
    throw new KeyStoreUnreadable(isLoss(error), error);
  }
  if (!isThere) throw new KeyStoreUnreadable(true);
  return false;
}

/** Resolves with true if the device has no key store, or one that no PIN can ever open again. */
const isKeyStoreLost = () => walletSdk.hasKeyStore().then((isThere) => !isThere, isLoss);

const mainAccountName = (family: CoinId) => `${tickerOf(family)} Main Account`;

export class SecretsController {
  static corvanePath = (vaultNumber = 0) => `44'/195'/${vaultNumber}'`;

  static async accountBackup(pin: string, family: CoinId, address: string): Promise<AccountBackup> {
    try {
      const { mnemonic } = await walletSdk.getKeyStore(pin);
      const account = await walletSdk.getAccount(pin, family, address);
      const { privateKey: privatekey, type } = account;
      return { mnemonic, address: account.address, privatekey, type, family };
    } catch {
      throw new Error('Mnemonic not found for this pin.');
    }
  }

  checkStore = tryToOpenStore;

  /** `data` is an unsigned transaction in hexadecimal. */
  signTransaction(pin: string, address: string, { data }: { coin: Ticker; data: string }, family: CoinId) {
    const unsigned = { address, coin: family, txID: '', rawTX: data, signature: null, specific: null };
    return walletSdk.signTransaction(pin, { ...unsigned, result: false, resultMessage: '' });
  }

  /**
   * Creates the key store from the mnemonic, or from new recovery words if no mnemonic is given. Throws if a wallet is
   * in use, so that its keys are never overwritten. Simultaneous calls run one after another, so that the words
   * returned last are the ones in the key store.
   */
  async generate(pin: string, mnemonic = '', password = '') {
    const generation = lastGeneration.then(async () => {
      if (statusStore.isActive) throw new Error(WALLET_EXISTS);
      await finishErasure();
      // An interrupted attempt to create a wallet may have left a key store without its keychain entry. No PIN can open
      // that key store, so it is erased.
      if (await isKeyStoreLost()) await eraseSecrets();
      const reply = await walletSdk.generateKeyStore(pin, mnemonic, password);
      // An interrupted attempt to create a wallet may have left accounts and contacts. They are erased, because the
      // keys of these accounts are gone.
      for (const { path } of [accountsDatabase, contactsDatabase]) eraseDatabase(path);
      await databasesStored();
      return reply;
    });
    // Stores only that the call has ended, and not its result. Otherwise the recovery words would stay in memory.
    lastGeneration = generation.then(
      () => {},
      () => {},
    );
    try {
      return await generation;
    } catch (error) {
      throw new AccountMnemonicError(messageOf(error));
    }
  }

  /** Whether the mnemonic is the one in the key store. */
  async holdsMnemonic(pin: string, mnemonic: string) {
    return (await walletSdk.getKeyStore(pin)).mnemonic === mnemonic;
  }

  /** Creates an account for a coin, with a key derived from the recovery words. */
  async create(
    pin: string,
    family: CoinId,
    withCorvanePath = true,
    type: AccountType = ACCOUNT_TYPE.MNEMONIC,
    vaultNumber = 0,
  ): Promise<Account2> {
    try {
      const account = await this.addToStores(pin, family, type, derivation(family, vaultNumber, withCorvanePath), {
        name: mainAccountName(family),
        showOnHome: true,
        createdAt: Date.now(),
      });
      if (family === COIN.TRX && vaultNumber === 0) earlierReferral = this.loadEarlierReferral(account.address);
      return account;
    } catch (error) {
      throw new AccountMnemonicError(messageOf(error));
    }
  }

  /**
   * Adds an account to the key store and to the accounts database. If either fails, the account is removed from both.
   * If the key store has the account already, but its record couldn't be written earlier, only the record is added.
   */
  private async addToStores(
    pin: string,
    family: CoinId,
    type: AccountType,
    options: AddAccountOptions,
    row: Pick<Account2, 'name' | 'showOnHome' | 'createdAt'>,
  ): Promise<Account2> {
    const store = openAccountsStore();
    let address: string;
    try {
      ({ address } = await walletSdk.addAccount(pin, family, type, options));
    } catch (error) {
      const known = messageOf(error) === ALREADY_EXISTS && (await this.findInKeyStore(pin, family, type, options));
      if (!known || store.getAccount(known, family)) throw error;
      address = known;
    }
    const alias = formatAlias(row.name);
    const account: Account2 = { id: `${family}-${address}`, address, alias, type, family, hide: false, ...row };
    try {
      await store.create(account);
    } catch (error) {
      await store.deleteAccount(address, family);
      await walletSdk.deleteAccount(pin, family, address);
      throw error;
    }
    return account;
  }

  private async findInKeyStore(pin: string, family: CoinId, type: AccountType, options: AddAccountOptions) {
    if (type === ACCOUNT_TYPE.READONLY) return (await walletSdk.getAccount(pin, family, options.address ?? '')).address;
    if (options.privateKey) return (await walletSdk.getAddressFromPK(family, options.privateKey)).address;
    const accounts = await walletSdk.listAccounts(pin, family);
    return accounts.find((account) => account.type === type && account.vaultNumber === options.vaultNumber)?.address;
  }

  /**
   * Returns the vault numbers that accounts of this coin use already. A vault number is part of the derivation path of
   * an account's key. `addAccount` needs them to find a free number for a new account. Trying to add the account with
   * each number in turn would be slow with many accounts.
   */
  private async takenVaultNumbers(pin: string, family: CoinId) {
    const ownAddresses = new Set(openAccountsStore().addresses(family));
    const accounts = await walletSdk.listAccounts(pin, family);
    return new Set(accounts.filter(({ address }) => ownAddresses.has(address)).map(({ vaultNumber }) => vaultNumber));
  }

  /**
   * Asks the referral back end whether this wallet was invited before, for example before it was restored. An earlier
   * referral code takes precedence over the code in the link that opened the app.
   */
  private async loadEarlierReferral(address: string) {
    try {
      const code = await isReferred(address);
      if (!code) return;
      if (statusStore.hasReferral) await statusStore.setShouldShowReferralToast(true, true, code);
      statusStore.change({ referral: code, linkedReferral: code });
    } catch (error) {
      logError('pe_is_referred_error', error);
    }
  }

  /** Creates an account for each of these coins. Resolves with true if all accounts could be created. */
  private async createEach(pin: string, tickers: readonly Ticker[], withCorvanePath: (ticker: Ticker) => boolean) {
    let areAllMade = true;
    for (const ticker of tickers) {
      try {
        await this.create(pin, COIN[ticker], withCorvanePath(ticker));
      } catch (error) {
        areAllMade = false;
        logError('pelora_create_default_accounts', error, { ticker });
      }
    }
    void openAccountsStore().registerDevice();
    void this.initConfigs(pin);
    return areAllMade;
  }

  /** Creates an account for every coin. If one of them fails, the others are still created. */
  createDefaultAccounts = (pin: string, withCorvanePath = true) =>
    this.createEach(pin, COINS, (ticker) => ticker === 'TRX' && withCorvanePath);

  /**
   * Restores a wallet from its recovery words. Throws an error with the message `MISSING_ACCOUNTS` if the wallet was
   * restored, but the accounts of some coins couldn't be created.
   */
  async restoreDefaultAccounts(pin: string, mnemonic: string, withCorvanePath = true) {
    const words = mnemonic.trim();
    if (countWords(words) < WORDS) throw new Error('wrong mnemonic');
    if (statusStore.isActive) {
      if (!(await walletSdk.validateMnemonic(words))) throw new Error('wrong mnemonic');
      await this.eraseLostWallet();
    }
    const { initialized } = await this.generate(pin, words);
    if (!initialized) throw new AccountMnemonicError('The key store could not be made');
    const areAllMade = await this.createDefaultAccounts(pin, withCorvanePath);
    if (!areAllMade) throw new Error(MISSING_ACCOUNTS);
  }

  /** Marks the wallet as in use, so that the next start opens it. Throws if the device has no room to store that. */
  async activate() {
    statusStore.isActive = true;
    try {
      await databasesStored();
    } catch (error) {
      statusStore.isActive = false;
      throw error;
    }
  }

  /**
   * Erases a wallet whose keys are lost, so that another one can be restored in its place. Throws if the wallet can
   * still be opened.
   */
  private async eraseLostWallet() {
    if (!(await isKeyStoreLost())) throw new Error(WALLET_EXISTS);
    await eraseWallet();
    await finishErasure();
  }

  /** Adds an account that the user creates, restores, imports or watches. */
  async addAccount(pin: string, request: NewAccountRequest, withCorvanePath = true): Promise<Account2> {
    const { accountName: name, coin: family, showOnHome, createdAt, publicKey: address, privateKey } = request;
    const row = { name, showOnHome, createdAt };
    try {
      if (request.type === 'import') {
        return await this.addToStores(pin, family, ACCOUNT_TYPE.PRIVATEKEY, { privateKey }, row);
      }
      if (request.type === 'watch') return await this.addToStores(pin, family, ACCOUNT_TYPE.READONLY, { address }, row);
      const taken = await this.takenVaultNumbers(pin, family);
      for (;;) {
        while (taken.has(request.vaultNumber)) request.vaultNumber++;
        try {
          const options = derivation(family, request.vaultNumber, withCorvanePath);
          return await this.addToStores(pin, family, ACCOUNT_TYPE.MNEMONIC, options, row);
        } catch (error) {
          if (messageOf(error) !== ALREADY_EXISTS) throw error;
          request.vaultNumber++;
        }
      }
    } catch (error) {
      throw new AccountMnemonicError(messageOf(error));
    }
  }

  /**
   * Restores the accounts from the key store if the accounts database was lost. The accounts get default names, because
   * the names that the user gave them are lost.
   */
  async restoreLostAccounts(pin: string) {
    const store = openAccountsStore();
    if (store.allObjects().length > 0) return;
    try {
      const accounts = await walletSdk.listAccounts(pin);
      for (const [index, { address, type, chain: family, vaultNumber }] of accounts.entries()) {
        const kind = type === ACCOUNT_TYPE.READONLY ? 'Watch' : 'Account';
        const name = vaultNumber === 0 ? mainAccountName(family) : `${kind} ${store.addresses(family).length + 1}`;
        await store.create({
          id: `${family}-${address}`,
          address,
          name,
          alias: formatAlias(name),
          type,
          family,
          hide: false,
          showOnHome: true,
          createdAt: Date.now() + index,
        });
      }
      statusStore.initExplainFee();
    } catch (error) {
      logError('pelora_create_default_accounts', error);
    }
  }

  /**
   * Creates the accounts that are missing: for coins that a new version of the app has added, and for coins whose
   * account couldn't be created together with the wallet. Resolves with true if any were missing. The user can use the
   * wallet in the meantime.
   */
  async runCoinMigration(pin: string) {
    // If a coin has an asset record, it had an account before. The record stays when the user deletes the account, so
    // that the deleted account isn't created again here.
    const known = openAccountsStore()
      .familyAssets()
      .map(({ id }) => id);
    const missing = COINS.filter((ticker) => !known.includes(String(COIN[ticker])));
    if (missing.length === 0) return false;
    await this.createEach(pin, missing, () => true);
    statusStore.initExplainFee();
    return true;
  }

  /**
   * Registers the wallet under the referral code that the user was invited with. Without an invitation, the wallet is
   * registered under the default code from the app's settings.
   */
  async runReferralMigration() {
    await earlierReferral;
    try {
      const mainAddress = openAccountsStore().mainAddress();
      const { referral, linkedReferral } = statusStore.current;
      if (!mainAddress || (referral && referral === linkedReferral)) return;
      this.linkReferral(mainAddress, referral).catch((error) => logError('zel_referral_migration_error', error));
    } catch (error) {
      logError('zel_referral_migration_error', error);
    }
  }

  private async linkReferral(mainAddress: string, invitation: string) {
    // Earlier versions of the app registered the wallet without storing the code. So the back end is asked first
    // whether the wallet is registered already.
    const known = invitation && (await isReferred(mainAddress));
    const isNew = !known && invitation && (await linkInvitation(mainAddress, invitation));
    if (isNew) await statusStore.setShouldShowReferralToast(true, false, invitation);
    const code = known || (isNew ? invitation : await this.linkDefaultCode(mainAddress));
    statusStore.change({ referral: code, linkedReferral: code });
  }

  /**
   * Registers the wallet under the default referral code. Called if the user wasn't invited, or if the back end has
   * rejected the code of the invitation. Returns the code that the wallet is registered under. If the back end rejects
   * the default code, that is an older code.
   */
  private async linkDefaultCode(mainAddress: string) {
    const defaultCode = setting('DEFAULT_REFERRAL');
    return (await linkInvitation(mainAddress, defaultCode)) ? defaultCode : isReferred(mainAddress);
  }

  /**
   * Adds the contacts from the user's remote configuration to the address book, and sends the changes that the remote
   * configuration doesn't have yet.
   */
  async initConfigs(pin: string) {
    try {
      if (!(await isOnline())) return;
      const mainAddress = openAccountsStore().mainAddress();
      const configs = mainAddress && (await RemoteUserConfigs.init(pin, mainAddress));
      if (!configs) return;
      openContactsStore().initContacts(configs.contacts);
      if (await RemoteUserConfigs.hasUnsentContacts()) await openContactsStore().syncContacts(pin);
    } catch (error) {
      logError('zel_init_configs_error', error);
    }
  }

  /** Erases the key store with all its accounts. The caller has to erase the wallet's other data. */
  async resetAccountsData(pin: string) {
    try {
      if (!(await tryToOpenStore(pin))) throw new Error('The PIN is wrong');
      await beginErasure();
      await walletSdk.deleteAlldata(pin);
    } catch (error) {
      throw new DeleteAccountError(messageOf(error));
    }
  }
}

const derivation = (family: CoinId, vaultNumber: number, withCorvanePath: boolean): AddAccountOptions => ({
  vaultNumber,
  ...(family === COIN.TRX && withCorvanePath && { path: SecretsController.corvanePath(vaultNumber) }),
});

export const getSecretsController = async () => new SecretsController();
