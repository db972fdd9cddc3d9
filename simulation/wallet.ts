/**
 * Lets simulated users use the wallet without its screens. The simulation builds a script from this file, and runs the
 * script again at each start of the app.
 */
import { COIN, type Ticker } from '@wallet-sdk/coins';
import { DATABASE_FILES } from '@/config/databaseFiles';
import { readDatabaseFiles } from '@/platform/database';
import type { Transaction } from '@/services/chains/types';
import type { Storage } from './device';

declare const storage: Storage;

const PIN = '482913';
const WORDS = `${'abandon '.repeat(11)}about`;

/** A payment, swap or stake that a user wants to make once. */
export interface Operation {
  kind: 'pay' | 'swap' | 'stake';
  ticker: Ticker;
  /** Id of the token. Undefined for the coin itself. */
  token?: string;
  precision: number;
  amount: string;
  /** Only for swaps: the exchange's fee in ZEL, which is paid in addition to the deposit. */
  zelFee?: string;
}

/** The result of a payment, swap or stake, as the wallet shows it to the user. */
export interface Result {
  kind: 'success' | 'unconfirmed' | 'failed';
  /** Id of the transaction in the history. */
  id?: string;
  reason?: string;
}

/**
 * Starts the app. Imports the app's modules only after the database files have been read, because some modules read
 * their records as soon as they are imported.
 */
export async function open() {
  await readDatabaseFiles(DATABASE_FILES, storage.files);
  const { transactionStore, outcomeOf } = await import('@/store/transactionStore');
  const { store } = await import('@/store/store');
  const { syncBalance } = await import('@/store/slices/accounts');
  const { fetchPortfolio } = await import('@/store/slices/portfolio');
  const { getSecretsController } = await import('@/wallet/secretsController');
  const { openAccountsStore } = await import('@/wallet/accountsStore');
  const { statusStore } = await import('@/wallet/status/statusStore');
  const { walletSdk } = await import('@/wallet/sdk');
  const { ChainService } = await import('@/services/chains/ChainService');
  const { reasonOf } = await import('@/services/chains/errors');
  const { resumeBroadcasts } = await import('@/services/chains/broadcast');
  const { canSelectTxPriority } = await import('@/services/chains/sendRules');
  const { parseTxToDetail } = await import('@/services/chains/transactionWords');
  const { TronService } = await import('@/services/chains/TronService');
  const { prepareSpeedUp } = await import('@/scenes/details/speedUp');
  const { checkOffer, runSwap } = await import('@/scenes/swap/swapRun');
  const { FEES_PRIORITY } = await import('@/config/constants');
  type Contract = Parameters<typeof transactionStore.service.create>[0];
  type Swapped = Awaited<ReturnType<typeof runSwap>>;

  if (statusStore.isActive) resumeBroadcasts();

  const addressOf = (ticker: Ticker) => openAccountsStore().filterByFamily(COIN[ticker]).records[0]?.address ?? '';
  const exchangeOf = (ticker: Ticker) => statusStore.getSwapDepositAddressByNetwork(COIN[ticker]).address ?? '';
  const resultOf = (sent: Transaction): Result => ({ kind: outcomeOf(sent), id: sent.hash });
  const failed = (error: unknown): Result => ({ kind: 'failed', reason: reasonOf(error) ?? String(error) });

  async function send(contract: Contract, ticker: Ticker): Promise<Result> {
    const { kind, transaction, reason } = await transactionStore.submit(contract, PIN, COIN[ticker]);
    return { kind, id: transaction?.hash, reason };
  }

  /** Returns the network fee for a payment, and the account's balance of the asset. */
  async function estimate({ ticker, token: id, precision, amount }: Operation, to: string) {
    const family = COIN[ticker];
    const from = addressOf(ticker);
    const assetId = id ?? String(family);
    const service = new ChainService(family);
    const { balance: value } = await service.balance(from, assetId);
    const feeLevels = canSelectTxPriority(family) ? await statusStore.fetchFeeLevels(family) : undefined;
    const token = { id: assetId, name: ticker, abbr: ticker, precision, amount, value };
    const fee = await service.calcFee({ from, to, token, feeLevels }, FEES_PRIORITY.STANDARD);
    if (typeof fee !== 'string') throw new Error('There is no fee');
    return { from, token, feeLevels, estimatedFee: fee === '-1' ? '0' : fee };
  }

  const OPERATIONS: Record<Operation['kind'], (operation: Operation, to: string) => Promise<Result>> = {
    async pay(operation, to) {
      const { from, token, ...fees } = await estimate(operation, to);
      const addresses = { from: { address: from }, to: { address: to } };
      const txPriority = FEES_PRIORITY.STANDARD;
      return send({ ...addresses, ...fees, tokens: [token], txPriority, isSwap: false }, operation.ticker);
    },

    /** Swaps the coin for BTC, or BTC for TRX. Without a reply, the user presses "Try again" up to three times. */
    async swap(operation) {
      const { ticker, zelFee } = operation;
      const { from: sender, token, ...fees } = await estimate(operation, exchangeOf(ticker));
      const quote = ticker === 'BTC' ? 'TRX' : 'BTC';
      const assetOf = (one: Ticker, assetId: string, precision: number) => ({
        assetId,
        precision,
        family: COIN[one],
        icon: '',
        name: one,
        abbr: one === 'BSC' ? 'BNB' : one,
      });
      const offer = {
        sender,
        receiver: addressOf(quote),
        memo: '',
        priority: FEES_PRIORITY.STANDARD,
        networkFee: fees.estimatedFee,
        feeLevels: fees.feeLevels,
        youPay: {
          available: token.value,
          amount: token.amount,
          selectedAsset: assetOf(ticker, token.id, operation.precision),
        },
        youGet: { available: '0', amount: '0', selectedAsset: assetOf(quote, String(COIN[quote]), 6) },
        zelFee: zelFee ? { amount: zelFee, from: sender } : null,
      };
      await checkOffer(offer);
      let swapped: Swapped = await runSwap(PIN, offer);
      for (let presses = 0; presses < 3 && swapped.outcome === 'unknown' && swapped.retry; presses++) {
        await new Promise((resolve) => setTimeout(resolve, 20_000));
        swapped = await swapped.retry();
      }
      if (swapped.outcome === 'refused') return { kind: 'failed' };
      return { kind: swapped.outcome === 'taken' ? 'success' : 'unconfirmed', id: swapped.transaction.hash };
    },

    async stake({ token = String(COIN.TRX), amount }) {
      let frozen: Transaction | undefined;
      class Service extends TronService {
        override async submitFreeze(...request: Parameters<InstanceType<typeof TronService>['submitFreeze']>) {
          frozen = await super.submitFreeze(...request);
          return frozen;
        }
      }
      const staking = new Service(COIN.TRX).staking(PIN, { address: addressOf('TRX'), tokenID: token, amount });
      // If only the vote fails, the TRX is frozen nevertheless, so the freeze is returned as the result. The user
      // doesn't freeze again, because the wallet offers to vote later.
      const answer = await staking.catch((error) => frozen ?? Promise.reject(error));
      return resultOf(frozen ?? answer);
    },
  };

  return {
    /**
     * Restores the accounts. Returns for each coin the user's own address, another person's address and the exchange's
     * address.
     */
    async setUp() {
      await (await getSecretsController()).restoreDefaultAccounts(PIN, WORDS);
      statusStore.isActive = true;
      await statusStore.setSwapDepositAddress();
      const addresses = new Map<Ticker, Record<'own' | 'other' | 'exchange', string>>();
      for (const ticker of Object.keys(COIN) as Ticker[]) {
        const { address: other } = await walletSdk.addAccount(PIN, COIN[ticker], 0, { vaultNumber: 7 });
        addresses.set(ticker, { own: addressOf(ticker), other, exchange: exchangeOf(ticker) });
      }
      return addresses;
    },

    /** Refreshes the home screen. That stores the tokens that the accounts hold, and only stored tokens can be sent. */
    refreshHome: () => store.dispatch(fetchPortfolio({ forceUpdate: true })),

    /** Never rejects. An error becomes a result of the kind "failed". */
    do: (operation: Operation, to: string) => OPERATIONS[operation.kind](operation, to).catch(failed),

    /** Sends a pending transfer again with a higher fee. */
    async speedUp(ticker: Ticker, id: string): Promise<Result> {
      const family = COIN[ticker];
      const from = addressOf(ticker);
      const record = transactionStore.getTransaction(id);
      const [row] = new ChainService(family).parseTransactionsToUI(record ? [record] : [], from);
      const detail = parseTxToDetail(row);
      if (!detail) return { kind: 'failed', reason: 'The history lacks it' };
      const { contract, errorMessage } = await store.dispatch(prepareSpeedUp(detail, family, from));
      return contract ? send(contract, ticker) : { kind: 'failed', reason: errorMessage };
    },

    /** Returns the stored transactions of an account, newest first. */
    list: (ticker: Ticker) => transactionStore.findBy('family == $0', COIN[ticker]).sorted('timestamp', true).records,

    /**
     * Fetches the pages of the history until one contains the transaction. Returns its status, or undefined if the
     * history doesn't contain it. Without an id, fetches only the first page.
     */
    async find(ticker: Ticker, id?: string) {
      const isIt = ({ hash, swap }: Pick<Transaction, 'hash' | 'swap'>) => hash === id || swap?.broadcastId === id;
      for (let page = 1, pageCount = 1; page <= pageCount; page++) {
        const answer = await transactionStore.fetchTransactions(COIN[ticker], addressOf(ticker), null, page);
        if (answer.page === 0) throw new Error('The history could not be read');
        const known = transactionStore.findBy('family == $0', COIN[ticker]).records.find(isIt);
        const found = known ?? answer.list.find((row) => isIt({ hash: row.id, swap: row.swap as Transaction['swap'] }));
        if (found || !id) return found?.status;
        pageCount = answer.pageCount;
      }
      return undefined;
    },

    /** Returns the balance in coins, such as "1.5", not in base units. */
    async balance(ticker: Ticker, token = String(COIN[ticker])) {
      const isRead = await store.dispatch(syncBalance(addressOf(ticker), COIN[ticker], token, { forceUpdate: true }));
      if (!isRead) throw new Error('The balance could not be read');
      return openAccountsStore().getBalancesController(addressOf(ticker), COIN[ticker]).withStaking(token).value;
    },
  };
}

export type Wallet = Awaited<ReturnType<typeof open>>;
