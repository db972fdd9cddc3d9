/**
 * Creates the wallet SDK: one object with all operations on keys, addresses and transactions of eleven chains. Callers
 * rely on the names of these operations and on the order of their arguments.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { isAddress, normalAddress } from './addresses/index.ts';
import { baseUnits } from './amounts.ts';
import { type BroadcastOptions, type BroadcastResult, createTracker } from './broadcast.ts';
import { type Chain, notBuilt } from './chain.ts';
import { createChains } from './chains.ts';
import { ACCOUNT_TYPE, type AccountType, COIN, type CoinId, chainFacts, TICKERS } from './coins.ts';
import { createJsonRequest, hostOf, type JsonRequest } from './http.ts';
import { createMemoryJournal, type Journal } from './journal.ts';
import { addressOf, findAccount, newAccount, privateKeyOf, readPrivateKey } from './keystore/accounts.ts';
import { createKeyStore, PinRefused } from './keystore/index.ts';
import { decryptText, encryptText } from './keystore/texts.ts';
import { checkWords, newWords, unknownWord, wordsToSeed } from './keystore/words.ts';
import { createServices } from './services.ts';
import { signConfigs } from './tron/transaction.ts';
import type {
  AddAccountOptions,
  ContractOptions,
  ContractParameter,
  DeviceSecret,
  KeyStoreReply,
  MessageOptions,
  NetworkAccount,
  NodeAddresses,
  ResourceRequest,
  SdkAccount,
  SdkBuild,
  SdkSendOptions,
  SdkSendRequest,
  SdkStorage,
  SdkTransaction,
  StretchPin,
  VoteRequest,
  WitnessList,
} from './types.ts';

export type WalletSdk = ReturnType<typeof createWalletSdk>;

interface Options<Note> {
  storage: SdkStorage;
  deviceSecret: DeviceSecret;
  stretchPin: StretchPin;
  nodes: NodeAddresses;
  fetch: typeof fetch;
  /**
   * Records the transactions that the wallet sends. By default, the records are kept in memory and lost when the app
   * closes.
   */
  journal?: Journal<Note>;
}

export function createWalletSdk<Note = unknown>(options: Options<Note>) {
  const { storage, deviceSecret, stretchPin, nodes, fetch, journal = createMemoryJournal() } = options;
  const keyStore = createKeyStore(storage, deviceSecret, stretchPin);
  const requestJson = createJsonRequest(fetch);
  let isDebugging = false;
  const request: JsonRequest = async (address, init) => {
    const start = Date.now();
    try {
      return await requestJson(address, init);
    } finally {
      if (isDebugging) console.debug(`${hostOf(address)}: ${Date.now() - start} ms`);
    }
  };
  const trackers = new Map<string, ReturnType<typeof createTracker<Note>>>();
  /** Returns the tracker of the transactions sent from an account. */
  function trackerOf(coin: CoinId, address: string) {
    const owner = normalAddress(coin, address);
    const key = `${coin}/${owner}`;
    const tracker = trackers.get(key) ?? createTracker(coin, owner, chainOf(coin), journal);
    trackers.set(key, tracker);
    return tracker;
  }
  const chains = createChains(nodes, request, trackerOf);
  const services = createServices(nodes.services, request);
  const tron = chains[COIN.TRX];

  function chainOf(coin: CoinId): Chain {
    if (!Object.hasOwn(chains, coin)) throw new Error('There is no such coin');
    return chains[coin];
  }

  function onlyTron(coin: CoinId) {
    if (coin !== COIN.TRX) throw new Error('Only TRON has this operation');
    return tron;
  }

  /**
   * Builds a transaction, unless an earlier one of the account isn't settled yet. Each transaction builds on the
   * earlier ones, so the wallet has to find out first whether the network has them.
   */
  async function buildUnlessBlocked(coin: CoinId, address: string, build: () => Promise<SdkBuild>, nonce?: string) {
    const isBlocked = await trackerOf(coin, address).isBlocked(nonce);
    return isBlocked ? notBuilt(coin, address, { code: 2 }) : build();
  }

  async function openAccount(pin: string, coin: CoinId, address: string) {
    const { seed, accounts } = await keyStore.read(pin);
    const account = findAccount(accounts, coin, address);
    if (!account) throw new Error('The wallet has no such account');
    return { account, seed };
  }

  /** Calls `use` with the account's private key, and wipes the key from memory afterwards. */
  async function withKey<Result>(pin: string, coin: CoinId, address: string, use: (key: Uint8Array) => Result) {
    const { account, seed } = await openAccount(pin, coin, address);
    const key = privateKeyOf(account, seed);
    try {
      return use(key);
    } finally {
      key.fill(0);
    }
  }

  const sdk = {
    // --- Key store ---

    /**
     * Creates the key store, with new words if `mnemonic` is empty. `password` is the optional passphrase that some
     * people add to their words (BIP-39).
     */
    async generateKeyStore(pin: string, mnemonic = '', password = ''): Promise<KeyStoreReply> {
      if (typeof pin !== 'string' || pin === '') throw new Error('A key store needs a PIN');
      const words = mnemonic === '' ? newWords() : checkWords(mnemonic);
      const seed = bytesToHex(await wordsToSeed(words, password));
      await keyStore.create(pin, { words, seed, accounts: [] });
      return { mnemonic: words, initialized: true };
    },

    /** Returns whether the typed text is a valid set of twelve words. Capitals and extra spaces don't matter. */
    async validateMnemonic(mnemonic: string): Promise<boolean> {
      try {
        return checkWords(mnemonic) !== '';
      } catch {
        return false;
      }
    },

    /** Returns the first typed word that isn't in the word list of BIP-39. */
    findUnknownWord: unknownWord,

    async getKeyStore(pin: string) {
      return { mnemonic: (await keyStore.read(pin)).words };
    },

    /** Returns the words, and the address and private key of one account, for a backup. */
    async backupKeyStore(pin: string, coin: CoinId, address: string) {
      return { ...(await sdk.getKeyStore(pin)), ...(await sdk.getAccount(pin, coin, address)) };
    },

    /**
     * Returns whether there is a key store. Throws, like all operations on the key store, if the stored data can't be
     * read.
     */
    hasKeyStore: () => keyStore.exists(),

    async validatePIN(pin: string): Promise<boolean> {
      try {
        await keyStore.read(pin);
        return true;
      } catch (error) {
        if (error instanceof PinRefused) return false;
        throw error;
      }
    },

    deleteAlldata: (pin: string) => keyStore.erase(pin),

    // --- Accounts ---

    async addAccount(pin: string, coin: CoinId, type: AccountType, options: AddAccountOptions = {}) {
      let address = '';
      await keyStore.changeAccounts(pin, ({ seed, accounts }) => {
        const account = newAccount(seed, coin, type, options);
        // Callers check for exactly this message, and then try the next vault number.
        if (findAccount(accounts, coin, account.address)) throw new Error('account already exists');
        address = account.address;
        return [...accounts, account];
      });
      return { address };
    },

    async deleteAccount(pin: string, coin: CoinId, address: string) {
      let success = false;
      await keyStore.changeAccounts(pin, ({ accounts }) => {
        const account = findAccount(accounts, coin, address);
        success = account !== undefined;
        return accounts.filter((other) => other !== account);
      });
      return { success };
    },

    /** `privateKey` is empty for a watched account. */
    async getAccount(pin: string, coin: CoinId, address: string): Promise<SdkAccount> {
      const { account, seed } = await openAccount(pin, coin, address);
      const isWatched = account.type === ACCOUNT_TYPE.READONLY;
      const privateKey = isWatched ? '' : bytesToHex(privateKeyOf(account, seed));
      return { address: account.address, privateKey, type: account.type, chain: coin };
    },

    /**
     * Returns the accounts of one coin, or of all coins if `coin` is -1. `vaultNumber` is the index of an account that
     * was derived from the words.
     */
    async listAccounts(pin: string, coin: CoinId | -1 = -1) {
      const { accounts } = await keyStore.read(pin);
      return accounts
        .filter(({ chain }) => coin === -1 || chain === coin)
        .map((account) => ({
          address: account.address,
          type: account.type,
          chain: account.chain,
          vaultNumber: 'vaultNumber' in account ? account.vaultNumber : undefined,
        }));
    },

    // --- Addresses ---

    validateAddress: async (coin: CoinId, address: string) => isAddress(coin, address),

    /** Resolves with undefined on chains without contracts. */
    isContract: async (coin: CoinId, address: string) => chainOf(coin).isContract?.(normalAddress(coin, address)),

    getAddressFromPK: async (coin: CoinId, privateKey: string) => ({
      address: addressOf(coin, readPrivateKey(privateKey)),
    }),

    getSupportedCoins: async () => TICKERS.map((name) => ({ id: COIN[name], name })),

    /**
     * Returns the first coin, in the order of `COIN`, for which the address is valid. "Family" is the app's name for a
     * coin's id.
     */
    getFamilyByAddress: async (address: string) =>
      (await sdk.getSupportedCoins()).find(({ id }) => isAddress(id, address)) ?? false,

    // --- Transactions ---

    /** Only builds a transfer. Nothing is sent before `signTransaction` and `broadcast`. */
    async send({ from, to, amount, coin, jsonOptions = {} }: SdkSendRequest): Promise<SdkBuild> {
      const transfer = {
        from: normalAddress(coin, from),
        to: normalAddress(coin, to),
        amount: baseUnits(amount),
        options: jsonOptions,
      };
      const built = await buildUnlessBlocked(coin, from, () => chainOf(coin).build(transfer), jsonOptions.nonce);
      return { ...built, address: from };
    },

    /** Only builds a contract call. Nothing is sent before `signTransaction` and `broadcast`. */
    async triggerContract(
      coin: CoinId,
      from: string,
      contract: string,
      method: string,
      parameters: ContractParameter[],
      options: ContractOptions,
    ): Promise<SdkBuild> {
      const { call } = chainOf(coin);
      if (!call) throw new Error('This coin has no contracts');
      const caller = normalAddress(coin, from);
      const called = normalAddress(coin, contract);
      return buildUnlessBlocked(coin, from, () => call(caller, called, method, parameters, options));
    },

    /**
     * TRON: only builds a transaction that freezes or unfreezes TRX, or withdraws the rewards of votes. Nothing is sent
     * before `signTransaction` and `broadcast`.
     */
    banking: async (coin: CoinId, address: string, resource: ResourceRequest = {}): Promise<SdkBuild> =>
      buildUnlessBlocked(coin, address, () => onlyTron(coin).banking(address, resource)),

    /** TRON: only builds a vote. Nothing is sent before `signTransaction` and `broadcast`. */
    staking: async (coin: CoinId, address: string, votes: VoteRequest = {}): Promise<SdkBuild> =>
      buildUnlessBlocked(coin, address, () => onlyTron(coin).vote(address, votes)),

    async signTransaction(pin: string, transaction: Partial<SdkBuild> = {}): Promise<SdkTransaction> {
      const { coin, address, rawTX, success } = transaction as SdkBuild;
      if (success === false) throw new Error("This transaction couldn't be built");
      if (!isTransaction(rawTX)) throw new Error('There is no transaction to sign');
      const signed = await withKey(pin, coin, address, (key) => chainOf(coin).sign(rawTX, key));
      return { ...(transaction as SdkTransaction), ...signed };
    },

    /**
     * Runs jobs of one account one after another. Each job builds, signs and broadcasts a transaction. Two jobs at once
     * would use the same nonce or the same UTXOs, and one of the payments would be lost.
     */
    inTurn: <Result>(coin: CoinId, address: string, job: () => Promise<Result>): Promise<Result> =>
      trackerOf(coin, address).inTurn(job),

    /** Returns the id that a signed transaction has on the network. */
    transactionID: (coin: CoinId, { rawTX, signature }: SdkTransaction): string =>
      chainOf(coin).transactionId({ rawTX, signature: signature ?? '' }),

    /**
     * Broadcasts a newly signed transaction. Throws only if nothing was sent.
     *
     * A repeated call with the same transaction can't pay twice, because the network mines a transaction only once. The
     * outcome is "pending" if the network has accepted the transaction before. If the first attempt failed or stayed
     * unanswered, the wallet may broadcast the transaction again.
     */
    async broadcast(
      coin: CoinId,
      transaction: SdkTransaction,
      broadcastOptions?: BroadcastOptions<Note>,
    ): Promise<BroadcastResult> {
      const isReplacing = transaction.specific?.isReplacing === true;
      return trackerOf(coin, transaction.address).broadcast(signedPart(transaction), {
        isReplacing,
        ...broadcastOptions,
      });
    },

    /**
     * Records a signed transaction that an exchange will broadcast instead of this wallet. Resolves with undefined if
     * the transaction has to wait for another one. In that case, the exchange mustn't get it.
     */
    async entrust(coin: CoinId, transaction: SdkTransaction, broadcastOptions?: BroadcastOptions<Note>) {
      return trackerOf(coin, transaction.address).entrust(signedPart(transaction), broadcastOptions);
    },

    /**
     * Asks the network what became of a transaction that this wallet sent, and updates its state in the journal. `key`
     * is the transaction's key there.
     */
    refreshTransaction: (coin: CoinId, address: string, key: string): Promise<void> =>
      trackerOf(coin, address).refresh(key),

    /** Resolves with whether the network has a signed transaction, and with undefined if no server can say. */
    async isKnown(coin: CoinId, transaction: SdkTransaction) {
      return trackerOf(coin, transaction.address).isKnown(signedPart(transaction));
    },

    /**
     * Finds a transaction by its id. Resolves with undefined if the network doesn't know it, and throws if no server
     * answers.
     */
    findTransaction: async (coin: CoinId, id: string) => chainOf(coin).find(id),

    async signAndBroadcast(transaction: SdkBuild, { pin = '' } = {}): Promise<BroadcastResult> {
      return sdk.broadcast(transaction.coin, await sdk.signTransaction(pin, transaction));
    },

    /** Returns the fee, in base units, that `send` would set for the same transfer. */
    async getNetworkFee(transfer: SdkSendRequest, options: SdkSendOptions = {}) {
      const { specific } = await sdk.send({ ...transfer, jsonOptions: { ...transfer.jsonOptions, ...options } });
      return { fees: specific?.fees };
    },

    /** Returns whether the amount is dust: so small that the coin's network refuses to transfer it. */
    async calcDust(coin: CoinId, amount: string) {
      const chain = chainFacts(coin);
      return chain.kind === 'utxo' && baseUnits(amount) < chain.dust;
    },

    /** Signs a message. `data` is decoded if it is hexadecimal, and signed as plain text otherwise. */
    async signMessage(pin: string, coin: CoinId, address: string, data: string, options: MessageOptions = {}) {
      const { signMessage } = chainOf(coin);
      if (!signMessage) throw new Error('This coin has no signed messages');
      if (typeof data !== 'string') throw new Error('A message is a text');
      const message = /^([\da-f]{2})*$/i.test(data) ? hexToBytes(data) : utf8ToBytes(data);
      return { signature: await withKey(pin, coin, address, (key) => signMessage(message, key, options)) };
    },

    /** Signs a structured message (EIP-712). `data` is the JSON text that a web page gives. */
    async signTypedData(pin: string, coin: CoinId, address: string, data: string) {
      const { signTypedData } = chainOf(coin);
      if (!signTypedData) throw new Error('This coin has no structured messages');
      return { signature: await withKey(pin, coin, address, (key) => signTypedData(data, key)) };
    },

    // --- Network ---

    getNetworkAccount: async (coin: CoinId, address: string): Promise<NetworkAccount> =>
      chainOf(coin).account(normalAddress(coin, address)),

    /** TRON: returns the newest block. Its time serves as a clock, because the phone's may be wrong. */
    latestBlock: () => tron.latestBlock(),

    /** TRON: returns how many votes an address gives each representative, by the representative's address. */
    votes: async (address: string) => tron.votes(address),

    witnessList: async (coin: CoinId, page: number, size: number): Promise<WitnessList> =>
      onlyTron(coin).witnesses(page, size),

    /** Switches debug mode on or off. While it is on, the console shows the host and the duration of each request. */
    async setDebugMode(wanted: boolean) {
      isDebugging = wanted;
      return sdk.getDebugMode();
    },

    getDebugMode: async () => ({ status: isDebugging }),

    // --- The wallet maker's services ---

    ...services,

    encryptInfo: async (pin: string, text: string) => ({ message: encryptText((await keyStore.read(pin)).seed, text) }),

    decryptInfo: async (pin: string, encrypted: string) => ({
      message: decryptText((await keyStore.read(pin)).seed, encrypted),
    }),

    /**
     * Loads the user's stored configuration. `message` is JSON text with two fields: `result` says whether there is a
     * configuration, and `configs` contains it.
     */
    loadConfigs: async (mainAddress: string) => ({
      message: JSON.stringify(await services.loadConfigs({ mainAddress })),
    }),

    /**
     * Saves the user's configuration. `configs` is JSON text that names the wallet's main address. The configuration is
     * signed with that address's key, so that nobody else, not even a web page, can replace it.
     */
    async saveConfigs(pin: string, configs: string) {
      const { mainAddress } = JSON.parse(configs);
      const signature = await withKey(pin, COIN.TRX, mainAddress, (key) => signConfigs(configs, key));
      await services.saveConfigs({ configs, signature });
    },
  };
  return sdk;
}

const isTransaction = (rawTX: unknown) => typeof rawTX === 'string' && /^([\da-f]{2})+$/i.test(rawTX);

function signedPart({ rawTX, signature }: SdkTransaction) {
  if (!signature || !isTransaction(rawTX)) throw new Error('The transaction is not signed');
  return { rawTX, signature };
}
