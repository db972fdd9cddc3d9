/** TRON transactions from the wallet database, with the names of their types. */
import {
  fetchExchangeTransactions,
  fetchTransactionHash,
  fetchTransactions,
  type TransactionFilter,
  type TronTransaction,
} from './graphql';

/**
 * Names by the number of the contract type. The key type is unknown so that a missing type can be
 * looked up too. The comparison is strict: the string '1' finds nothing.
 */
const CONTRACT_TYPES = new Map<unknown, string>([
  [1, 'Transfer'],
  [2, 'Transfer Asset'],
  [4, 'Vote'],
  [6, 'Create'],
  [9, 'Participate'],
  [11, 'Freeze'],
  [12, 'Unfreeze'],
  [13, 'Rewards Withdraw'],
  [31, 'Smart Contract'],
  [44, 'Exchange'],
]);

const getContractType = ({ contractType }: Pick<TronTransaction, 'contractType'>) =>
  CONTRACT_TYPES.get(contractType) ?? 'Unregistred Name';

/**
 * Adds the name as `type` and leaves the number in `contractType`.
 */
const named = (transaction: TronTransaction) => ({ ...transaction, type: getContractType(transaction) });

/**
 * Turns a missing or null list into an empty one, so the methods below can index or map it
 * directly.
 */
const list = async (filter: TransactionFilter) => (await fetchTransactions(filter)).data.transactions ?? [];

export const tronHistory = {
  getContractType,

  /** Returns the latest payment that an exchange's bot sent to the address, or null if there is none. */
  async getTransactionFromExchange({ address, assetId, bot }: { address: string; assetId: string; bot: string }) {
    return (await list({ ownerAddress: bot, toAddress: address, assetId, limit: 1 }))[0] ?? null;
  },

  // Surrounding spaces are removed from the address before it is sent. `applyPrecision` is
  // explicitly false here, whereas `getTransactionByHash` defaults to true.
  getTransactionsList: async (address: string, skip = 0, limit = 10) =>
    (await list({ address: address.trim(), limit, skip, applyPrecision: false })).map(named),

  getSmartContractTransactionList: async (ownerAddress: string) =>
    (await list({ ownerAddress, contractType: 31, limit: 50 })).map(named),

  getTransactionExchangesList: async (exchangeId: number) =>
    ((await fetchExchangeTransactions(exchangeId, 40)).data.transactions ?? []).map(named),

  async getTransactionByHash(hash: string, onlyConfirmation = false, applyPrecision = true) {
    const { transaction } = (await fetchTransactionHash(hash, onlyConfirmation, applyPrecision)).data;
    // An unknown hash is reported as unconfirmed instead of as an error.
    if (!transaction) return { confirmed: false };
    // The short answer holds only `ret`, so just the flag is returned. It is true for any
    // `contractRet` that isn't empty. In the full answer, being found is enough.
    if (onlyConfirmation) return { confirmed: Boolean(transaction.ret?.[0]?.contractRet) };
    return { ...named(transaction), confirmed: true };
  },
};
