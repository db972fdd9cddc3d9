/** Stores the user's settings, and what the swap back end returned last: its deposit addresses and fee estimates. */
import { COIN, type CoinId, type Ticker, tickerOf } from '@wallet-sdk/coins';
import { DEFAULT_CURRENCY, THEMES, type ThemeName } from '@/config/constants';
import { logError } from '@/config/logging';
import { ENCRYPTED_PIN, GLOBAL_CURRENCY, GLOBAL_THEME, REFERRAL_CODE_SHOWED, USE_BIOMETRY } from '@/config/storageKeys';
import { WALLET_TOKENS } from '@/config/tokens';
import { openDatabase } from '@/platform/database';
import { isOnline } from '@/platform/network';
import { convertCurrentNetworkFee, type FeeEstimate, isMainToken } from '@/utils/assets';
import { shareRequests } from '@/utils/shareRequests';
import { validateId } from '@/utils/texts';
import { keyValueStorage } from '../keyValueStorage';
import { RecordStore } from '../recordStore';
import { getDepositAddresses, getEstimatedNetworkFee } from '../swapBackEnd';
import { openPin, sealPin } from './biometricPin';
import {
  type ExplainFee,
  migrateShowApplePay,
  type Status,
  type StatusSchema,
  type SwapDepositAddress,
  type SystemAddress,
  statusDatabase,
} from './schema';

interface ReferralToastState {
  shouldShow: boolean;
  isAlreadyReferred: boolean;
  code: string;
}

/** Settings that are read and written as properties of the store. */
const SETTINGS = [
  'isActive',
  'amountVisible',
  'homeOrderBy',
  'language',
  'browserCurrentAddress',
  'biometry',
  'notificationEnabled',
  'alwaysAskPin',
  'hideSmallTokens',
  'hideAllTokens',
  'hideAllTokensPortfolio',
  'payFeeWithSwapToken',
  'referral',
  'showAppePayAlert',
] as const;

type Settings = { -readonly [Name in (typeof SETTINGS)[number]]: Status[Name] };
/** @public */
export interface StatusStore extends Settings {}

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the properties are defined below the class.
export class StatusStore extends RecordStore<StatusSchema, 'Status'> {
  /** The record with the user's settings. It is created with default values at the first start, and never deleted. */
  get current(): Status {
    return this.findByKey('1') ?? this.change({ currency: { name: 'TRX', price: 1 } });
  }

  change(changes: Partial<Status>): Status {
    return this.db.write(() => this.db.save('Status', { id: '1', ...changes }));
  }

  get currency() {
    return this.current.currency;
  }

  get oneSignalId(): string {
    return this.current.oneSignalId;
  }

  set oneSignalId(oneSignalId: string) {
    if (oneSignalId !== this.current.oneSignalId) this.change({ oneSignalId });
  }

  get hasReferral(): boolean {
    return this.referral !== '';
  }

  get lastAppVersionNotified(): string {
    return this.db.objects('LastAppVersionNotified').records[0]?.lastVersion ?? '';
  }

  set lastAppVersionNotified(lastVersion: string) {
    this.db.write(() => this.db.save('LastAppVersionNotified', { id: 1, lastVersion }));
  }

  /**
   * Known addresses for which the wallet shows a name. The returned list also has functions that find an address by its
   * name, and a name by its address. Upper and lower case don't matter.
   */
  get systemAddress() {
    const addresses = [...this.current.systemStatus];
    const getByName = (name: string) => addresses.find((entry) => validateId(entry.name, name));
    return Object.assign(addresses, {
      getByName,
      getAddressByName: (name: string) => getByName(name)?.address ?? null,
      getNameByAddress: (address: string) =>
        addresses.find((entry) => validateId(entry.address, address))?.name ?? null,
    } satisfies Record<string, (text: string) => SystemAddress | string | null | undefined>);
  }

  // --- Display currency and theme ---

  getCurrency = () => keyValueStorage.get(GLOBAL_CURRENCY, DEFAULT_CURRENCY);

  async setCurrency(code: string = DEFAULT_CURRENCY) {
    try {
      await keyValueStorage.set(GLOBAL_CURRENCY, code);
    } catch (error) {
      logError('zel_error_set_global_currency', error);
    }
  }

  getGlobalTheme = () => keyValueStorage.get(GLOBAL_THEME, THEMES.dark) as Promise<ThemeName>;

  async setGlobalTheme(theme: ThemeName = THEMES.dark) {
    try {
      await keyValueStorage.set(GLOBAL_THEME, theme);
    } catch (error) {
      logError('zel_error_set_global_theme', error);
    }
  }

  toggleTheme = (light: boolean) => this.setGlobalTheme(light ? THEMES.light : THEMES.dark);

  // --- Referral notice ---

  async shouldShowReferralToast() {
    const state = await keyValueStorage.json<ReferralToastState>(REFERRAL_CODE_SHOWED);
    const code = state?.code || '';
    return {
      show: Boolean(state?.shouldShow && code),
      isAlreadyReferred: state?.isAlreadyReferred ?? false,
      code,
    };
  }

  async setShouldShowReferralToast(shouldShow: boolean, isAlreadyReferred = false, code = '') {
    const state: ReferralToastState = { shouldShow, isAlreadyReferred, code };
    try {
      await keyValueStorage.setJSON(REFERRAL_CODE_SHOWED, state);
    } catch (error) {
      logError('zel_error_set_referral_toast', error);
    }
  }

  // --- The swap back end ---

  set swapDepositAddress(swapDepositAddresses: readonly SwapDepositAddress[]) {
    this.change({ swapDepositAddresses });
  }

  /**
   * Fetches the deposit addresses for swaps. Leaves out every address that isn't valid on its network, because money
   * sent there would be lost.
   */
  async setSwapDepositAddress() {
    try {
      const { data } = await getDepositAddresses();
      const { isAddress } = await import('@wallet-sdk/addresses');
      const addresses = (data.status?.addresses ?? []).filter(
        ({ network, address }) => Object.hasOwn(COIN, network) && isAddress(COIN[network as Ticker], address),
      );
      if (addresses.length > 0) this.swapDepositAddress = addresses;
    } catch (error) {
      logError('cv_set_swap_deposit_address_error', error);
    }
  }

  /**
   * Refreshes the deposit addresses at most once a minute. Used at the start of the app and by the home screen. A swap
   * calls `setSwapDepositAddress` instead, so that it never pays to an outdated address.
   */
  private refreshDepositAddress = shareRequests(() => this.setSwapDepositAddress(), 60_000);

  getSwapDepositAddressByNetwork(family: CoinId): Partial<SwapDepositAddress> {
    const ticker = tickerOf(family);
    return this.current.swapDepositAddresses.find(({ network }) => network === ticker) ?? {};
  }

  async setEstimatedNetworkFee(ticker: string) {
    try {
      const answer = (await getEstimatedNetworkFee(ticker)).data.estimatedFee ?? {};
      // No chain is free, so a fee of 0 is an error of the back end. The last known fee for this speed is kept then.
      const levels = Object.fromEntries(Object.entries(answer).filter(([, fee]) => Number(fee) > 0));
      this.db.write(() => this.db.save('EstimatedNetworkFee', { coin: ticker, ...levels }));
    } catch (error) {
      logError('cv_set_estimated_network_fee_error', error);
    }
  }

  /** Fetches the current fee for each speed. If that fails, returns the last known fees. */
  async fetchFeeLevels(family: CoinId): Promise<FeeEstimate> {
    const ticker = tickerOf(family) ?? '';
    await this.setEstimatedNetworkFee(ticker);
    return this.getEstimatedNetworkFee(ticker);
  }

  getEstimatedNetworkFee(ticker: string): FeeEstimate {
    return convertCurrentNetworkFee(ticker, this.db.objectForKey('EstimatedNetworkFee', ticker));
  }

  service = {
    /** Refreshes the data of the swap back end in the background. Resolves with false if the phone is offline. */
    syncData: async () => {
      if (!(await isOnline())) return false;
      void this.refreshDepositAddress();
      return undefined;
    },
    /** The first call registers a callback, which replaces this function. Later calls go straight to the callback. */
    notification: (callback: (...news: unknown[]) => void) => {
      this.service.notification = callback;
    },
  };

  // --- Explanations of token fees ---

  initExplainFee() {
    for (const { id, name, abbr, family, hasTokens } of WALLET_TOKENS.filter((token) => isMainToken(token.id))) {
      try {
        const explanation = { familyId: family, familyName: name, mainAssetAbbr: abbr, show: hasTokens };
        this.db.write(() => this.db.save('ExplainFee', explanation));
      } catch (error) {
        logError('zel_save_ExplainFee_error', error, { id });
        throw new Error(`Error when try to save the ExplainFee object for the family: ${name}`);
      }
    }
  }

  getExplainFee(familyId: CoinId): ExplainFee | undefined {
    return this.db.objectForKey('ExplainFee', familyId);
  }

  setExplainFee(familyId: CoinId, show: boolean) {
    const explanation = this.getExplainFee(familyId);
    if (explanation) this.db.write(() => this.db.update(explanation, { show }));
  }

  deleteExplainFee() {
    return this.delete(this.db.objects('ExplainFee'));
  }

  // --- Biometric unlock ---

  /**
   * Encrypts the PIN so that it can only be decrypted with the user's fingerprint or face. The caller has to set
   * `biometry` to true afterwards.
   */
  async createBiometry(pin: string) {
    this.change({ encryptedPin: await sealPin(pin) });
  }

  async getEncryptedPin(): Promise<string> {
    const { pin, resealed } = await openPin(this.current.encryptedPin, this.biometry);
    if (resealed) this.change({ encryptedPin: resealed });
    return pin;
  }

  async setEncryptedPin(pin: string, passphrase: string) {
    const { encrypt } = await import('../passphrase');
    this.change({ encryptedPin: encrypt(pin, passphrase) });
  }

  migrate = {
    /** Moves the encrypted PIN of older versions from the key-value storage to the settings. */
    biometry: async () => {
      this.change({ encryptedPin: await keyValueStorage.get(ENCRYPTED_PIN, ''), biometry: true });
      await keyValueStorage.clean(USE_BIOMETRY);
      await keyValueStorage.clean(ENCRYPTED_PIN);
    },
  };
}

for (const name of SETTINGS) {
  Object.defineProperty(StatusStore.prototype, name, {
    get(this: StatusStore) {
      return this.current[name];
    },
    set(this: StatusStore, value: unknown) {
      this.change({ [name]: value });
    },
  });
}

export const statusStore = new StatusStore(openDatabase(statusDatabase, migrateShowApplePay), statusDatabase.SchemaRef);
