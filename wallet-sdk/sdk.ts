/** The wallet SDK: keys, addresses and transactions of eleven chains, under the names and argument orders of its users. */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { isAddress, normalAddress } from './addresses/index.ts';
import { baseUnits } from './amounts.ts';
import { createAccount, type Departure, type HandOver } from './broadcast.ts';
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
  /** Without one, the wallet knows what it handed over for as long as it runs. */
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
  const accounts = new Map<string, ReturnType<typeof createAccount<Note>>>();
  /** What an account handed over. */
  function accountOf(coin: CoinId, address: string) {
    const owner = normalAddress(coin, address);
    const key = `${coin}/${owner}`;
    const account = accounts.get(key) ?? createAccount(coin, owner, chainOf(coin), journal);
    accounts.set(key, account);
    return account;
  }
  const chains = createChains(nodes, request, accountOf);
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

  /** What an account hands over next is built on what it handed over before: first that has to be known. */
  async function buildUnlessBlocked(coin: CoinId, address: string, build: () => Promise<SdkBuild>, number?: string) {
    const isHeldUp = await accountOf(coin, address).isHeldUp(number);
    return isHeldUp ? notBuilt(coin, address, { code: 2 }) : build();
  }

  async function openAccount(pin: string, coin: CoinId, address: string) {
    const { seed, accounts } = await keyStore.read(pin);
    const account = findAccount(accounts, coin, address);
    if (!account) throw new Error('The wallet has no such account');
    return { account, seed };
  }

  /** Lends the account's private key to `use`, and wipes it afterwards. */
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

    /** Without words it makes new ones; `password` is the one that some people add to their words (BIP-39). */
    async generateKeyStore(pin: string, mnemonic = '', password = ''): Promise<KeyStoreReply> {
      if (typeof pin !== 'string' || pin === '') throw new Error('A key store needs a PIN');
      const words = mnemonic === '' ? newWords() : checkWords(mnemonic);
      const seed = bytesToHex(await wordsToSeed(words, password));
      await keyStore.create(pin, { words, seed, accounts: [] });
      return { mnemonic: words, initialized: true };
    },

    /** Whether the words, as people type them, can be a wallet's. */
    async validateMnemonic(mnemonic: string): Promise<boolean> {
      try {
        return checkWords(mnemonic) !== '';
      } catch {
        return false;
      }
    },

    /** The first of the words, as people type them, that no wallet uses. */
    findUnknownWord: unknownWord,

    async getKeyStore(pin: string) {
      return { mnemonic: (await keyStore.read(pin)).words };
    },

    /** All that a backup of one account holds. */
    async backupKeyStore(pin: string, coin: CoinId, address: string) {
      return { ...(await sdk.getKeyStore(pin)), ...(await sdk.getAccount(pin, coin, address)) };
    },

    /** Fails, like every operation on it, when the key store can't be read. */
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
        // The callers know this text, and take the next vault number.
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

    /** Of one coin, or of all with -1; `vaultNumber` tells which account of the words it is. */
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

    /** Nothing on chains without contracts. */
    isContract: async (coin: CoinId, address: string) => chainOf(coin).isContract?.(normalAddress(coin, address)),

    getAddressFromPK: async (coin: CoinId, privateKey: string) => ({
      address: addressOf(coin, readPrivateKey(privateKey)),
    }),

    getSupportedCoins: async () => TICKERS.map((name) => ({ id: COIN[name], name })),

    /** The first coin, in the order of `COIN`, that takes the address. */
    getFamilyByAddress: async (address: string) =>
      (await sdk.getSupportedCoins()).find(({ id }) => isAddress(id, address)) ?? false,

    // --- Transactions ---

    async send({ from, to, amount, coin, jsonOptions = {} }: SdkSendRequest): Promise<SdkBuild> {
      const [sender, receiver] = [from, to].map((address) => normalAddress(coin, address)) as [string, string];
      const transfer = { from: sender, to: receiver, amount: baseUnits(amount), options: jsonOptions };
      const built = await buildUnlessBlocked(coin, from, () => chainOf(coin).build(transfer), jsonOptions.nonce);
      return { ...built, address: from };
    },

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
      const [caller, called] = [from, contract].map((address) => normalAddress(coin, address)) as [string, string];
      return buildUnlessBlocked(coin, from, () => call(caller, called, method, parameters, options));
    },

    banking: async (coin: CoinId, address: string, resource: ResourceRequest = {}): Promise<SdkBuild> =>
      buildUnlessBlocked(coin, address, () => onlyTron(coin).banking(address, resource)),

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
     * Runs an account's jobs one after another: to build, to sign and to hand over. Two at once would take the same
     * number or the same coins, and one would be lost.
     */
    inTurn: <Result>(coin: CoinId, address: string, job: () => Promise<Result>): Promise<Result> =>
      accountOf(coin, address).inTurn(job),

    /** The id under which the network will know a signed transaction. */
    transactionID: (coin: CoinId, { rawTX, signature }: SdkTransaction): string =>
      chainOf(coin).transactionId({ rawTX, signature: signature ?? '' }),

    /** Hands a signed transaction over for the first time. Fails only when nothing has left. */
    async broadcast(coin: CoinId, transaction: SdkTransaction, departure?: Departure<Note>): Promise<HandOver> {
      const isReplacing = transaction.specific?.isReplacing === true;
      return accountOf(coin, transaction.address).broadcast(signedPart(transaction), { isReplacing, ...departure });
    },

    /** For a signed transaction that somebody else will hand over. Nothing when it has to wait, and mustn't be given away. */
    async entrust(coin: CoinId, transaction: SdkTransaction, departure?: Departure<Note>) {
      return accountOf(coin, transaction.address).entrust(signedPart(transaction), departure);
    },

    /** Finds out what became of one that left, by its name in the journal. */
    look: (coin: CoinId, address: string, key: string): Promise<void> => accountOf(coin, address).refresh(key),

    /** Whether the network has a signed transaction. Nothing when nobody can tell. */
    async isKnown(coin: CoinId, transaction: SdkTransaction) {
      return accountOf(coin, transaction.address).isKnown(signedPart(transaction));
    },

    /** Where the network has a transaction. Nothing when it doesn't know it; fails when nobody tells. */
    findTransaction: async (coin: CoinId, id: string) => chainOf(coin).find(id),

    async signAndBroadcast(transaction: SdkBuild, { pin = '' } = {}): Promise<HandOver> {
      return sdk.broadcast(transaction.coin, await sdk.signTransaction(pin, transaction));
    },

    /** What `send` would pay, in base units. */
    async getNetworkFee(transfer: SdkSendRequest, options: SdkSendOptions = {}) {
      const { specific } = await sdk.send({ ...transfer, jsonOptions: { ...transfer.jsonOptions, ...options } });
      return { fees: specific?.fees };
    },

    /** Whether the coin's network refuses an amount as too small to be worth its bytes. */
    async calcDust(coin: CoinId, amount: string) {
      const chain = chainFacts(coin);
      return chain.kind === 'utxo' && baseUnits(amount) < chain.dust;
    },

    /** `data` is hexadecimal; any other text is signed as it stands. */
    async signMessage(pin: string, coin: CoinId, address: string, data: string, options: MessageOptions = {}) {
      const { signMessage } = chainOf(coin);
      if (!signMessage) throw new Error('This coin has no signed messages');
      if (typeof data !== 'string') throw new Error('A message is a text');
      const message = /^([\da-f]{2})*$/i.test(data) ? hexToBytes(data) : utf8ToBytes(data);
      return { signature: await withKey(pin, coin, address, (key) => signMessage(message, key, options)) };
    },

    /** `data` is a structured message as web pages write it (EIP-712). */
    async signTypedData(pin: string, coin: CoinId, address: string, data: string) {
      const { signTypedData } = chainOf(coin);
      if (!signTypedData) throw new Error('This coin has no structured messages');
      return { signature: await withKey(pin, coin, address, (key) => signTypedData(data, key)) };
    },

    // --- Network ---

    getNetworkAccount: async (coin: CoinId, address: string): Promise<NetworkAccount> =>
      chainOf(coin).account(normalAddress(coin, address)),

    witnessList: async (coin: CoinId, page: number, size: number): Promise<WitnessList> =>
      onlyTron(coin).witnesses(page, size),

    /** While it is on, the console tells which host was asked and how long it took. */
    async setDebugMode(wanted: boolean) {
      isDebugging = wanted;
      return sdk.getDebugMode();
    },

    getDebugMode: async () => ({ status: isDebugging }),

    // --- The maker's services ---

    ...services,

    encryptInfo: async (pin: string, text: string) => ({ message: encryptText((await keyStore.read(pin)).seed, text) }),

    decryptInfo: async (pin: string, encrypted: string) => ({
      message: decryptText((await keyStore.read(pin)).seed, encrypted),
    }),

    /** `message` is a JSON text of `result`, whether there is a configuration, and of `configs`. */
    loadConfigs: async (mainAddress: string) => ({
      message: JSON.stringify(await services.loadConfigs({ mainAddress })),
    }),

    /** Signed by the main address that the configuration names: nobody else can replace it, no web page either. */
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
