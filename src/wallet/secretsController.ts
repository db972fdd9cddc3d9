/** Makes, restores, extends and erases the key store, and turns its accounts into rows of the accounts file. */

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
  /** Raised when it is taken. */
  vaultNumber: number;
  /** Of a watched account. */
  publicKey?: string;
  /** Of an imported account, hexadecimal. */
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
/** The message of a restore that made the wallet and not all of its accounts. */
export const MISSING_ACCOUNTS = 'error_restore_subaccounts';
/** The message when a new wallet would take the place of one that can still be opened. */
export const WALLET_EXISTS = 'There is a wallet already';

let lastGeneration: Promise<unknown> = Promise.resolve();
/** Nobody waits for it but what depends on who invited the wallet. */
let referralTakenOver: Promise<unknown> = Promise.resolve();

const messageOf = (error: unknown) => (error instanceof Error ? error.message : String(error));

/** Whether the PIN opens the key store. Fails with `KeyStoreUnreadable` when no PIN could. */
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

/** Whether there is none that a PIN could ever open. */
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
   * Without a mnemonic the key store gets new words. One comes after the other, so that the last answer is what the key
   * store holds; a wallet that is in use is never replaced.
   */
  async generate(pin: string, mnemonic = '', password = '') {
    const generation = lastGeneration.then(async () => {
      if (statusStore.isActive) throw new Error(WALLET_EXISTS);
      await finishErasure();
      // An attempt that was broken off may have left a key store, and its keychain be gone.
      if (await isKeyStoreLost()) await eraseSecrets();
      const reply = await walletSdk.generateKeyStore(pin, mnemonic, password);
      // An attempt that was broken off may have left records, whose keys are gone now.
      for (const { path } of [accountsDatabase, contactsDatabase]) eraseDatabase(path);
      await databasesStored();
      return reply;
    });
    // It keeps no answer: the words would stay in memory.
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

  /** Whether these are the key store's own words. */
  async holdsMnemonic(pin: string, mnemonic: string) {
    return (await walletSdk.getKeyStore(pin)).mnemonic === mnemonic;
  }

  /** A coin's main account, derived from the mnemonic. */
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
      if (family === COIN.TRX && vaultNumber === 0) referralTakenOver = this.takeOverReferral(account.address);
      return account;
    } catch (error) {
      throw new AccountMnemonicError(messageOf(error));
    }
  }

  /**
   * An account is in the key store and in the accounts file, or in neither. One that is in the key store alone, because
   * its row could not be written once, gets its row now.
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

  /** Trying them one by one takes long when there are many. */
  private async takenVaultNumbers(pin: string, family: CoinId) {
    const shown = new Set(openAccountsStore().addresses(family));
    const accounts = await walletSdk.listAccounts(pin, family);
    return new Set(accounts.filter(({ address }) => shown.has(address)).map(({ vaultNumber }) => vaultNumber));
  }

  /** The new wallet may have been invited long ago: that counts, whatever link started it. */
  private async takeOverReferral(address: string) {
    try {
      const code = await isReferred(address);
      if (!code) return;
      if (statusStore.hasReferral) await statusStore.setShouldShowReferralToast(true, true, code);
      statusStore.change({ referral: code, linkedReferral: code });
    } catch (error) {
      logError('pe_is_referred_error', error);
    }
  }

  /** Answers whether every one was made. */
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
    openAccountsStore().registerDevice();
    this.initConfigs(pin);
    return areAllMade;
  }

  /** One account for every coin; a coin that fails doesn't keep the others from theirs. */
  createDefaultAccounts = (pin: string, withCorvanePath = true) =>
    this.createEach(pin, COINS, (ticker) => ticker === 'TRX' && withCorvanePath);

  /** Fails with `MISSING_ACCOUNTS` when the wallet is restored and lacks a coin's account. */
  async restoreDefaultAccounts(pin: string, mnemonic: string, withCorvanePath = true) {
    const words = mnemonic.trim();
    if (countWords(words) < WORDS) throw new Error('wrong mnemonic');
    if (statusStore.isActive) {
      if (!(await walletSdk.validateMnemonic(words))) throw new Error('wrong mnemonic');
      await this.giveUpLostWallet();
    }
    const { initialized } = await this.generate(pin, words);
    if (!initialized) throw new AccountMnemonicError('The key store could not be made');
    const areAllMade = await this.createDefaultAccounts(pin, withCorvanePath);
    if (!areAllMade) throw new Error(MISSING_ACCOUNTS);
  }

  /** From now on the wallet is in use, after the next start too. Fails when the device has no room for it. */
  async activate() {
    statusStore.isActive = true;
    try {
      await databasesStored();
    } catch (error) {
      statusStore.isActive = false;
      throw error;
    }
  }

  /** Makes room for one that is restored in its place. A wallet that can still be opened stays. */
  private async giveUpLostWallet() {
    if (!(await isKeyStoreLost())) throw new Error(WALLET_EXISTS);
    await eraseWallet();
    await finishErasure();
  }

  /** A created, restored, imported or watched account. */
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

  /** The key store knows its accounts, also when their file was lost. Names that the user gave are gone. */
  async bringBackAccounts(pin: string) {
    const store = openAccountsStore();
    if (store.allObjects().length > 0) return;
    try {
      const accounts = await walletSdk.listAccounts(pin);
      for (const [index, { address, type, chain: family, vaultNumber }] of accounts.entries()) {
        const kind = type === ACCOUNT_TYPE.READONLY ? 'Watch' : 'Account';
        const name = vaultNumber === 0 ? mainAccountName(family) : `${kind} ${store.addresses(family).length + 1}`;
        await store.create({
          ...{ id: `${family}-${address}`, address, name, alias: formatAlias(name), type, family },
          ...{ hide: false, showOnHome: true, createdAt: Date.now() + index },
        });
      }
      statusStore.initExplainFee();
    } catch (error) {
      logError('pelora_create_default_accounts', error);
    }
  }

  /**
   * Accounts for coins that the wallet has learnt since it was made, or that failed then. Nobody has to wait for it.
   * Answers whether there were any to make.
   */
  async runCoinMigration(pin: string) {
    // An account that the user deleted has left its coin's asset behind, and stays deleted.
    const known = openAccountsStore()
      .familyAssets()
      .map(({ id }) => id);
    const missing = COINS.filter((ticker) => !known.includes(String(COIN[ticker])));
    if (missing.length === 0) return false;
    await this.createEach(pin, missing, () => true);
    statusStore.initExplainFee();
    return true;
  }

  /** Tells the back end who invited the wallet. Wallets that nobody invited count as invited by the house. */
  async runReferralMigration() {
    await referralTakenOver;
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
    // Earlier versions didn't note what they had linked.
    const known = invitation && (await isReferred(mainAddress));
    const isNew = !known && invitation && (await linkInvitation(mainAddress, invitation));
    if (isNew) await statusStore.setShouldShowReferralToast(true, false, invitation);
    const code = known || (isNew ? invitation : await this.linkHouse(mainAddress));
    statusStore.change({ referral: code, linkedReferral: code });
  }

  /** An invitation that the back end refused makes room for the house's. That is refused when there is an older one. */
  private async linkHouse(mainAddress: string) {
    const house = setting('DEFAULT_REFERRAL');
    return (await linkInvitation(mainAddress, house)) ? house : isReferred(mainAddress);
  }

  /** Brings back the address book that the user's remote configuration holds, and sends what it missed. */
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

  /** Erases the key store with every account in it. What else there is of the wallet is the caller's to erase. */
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
