/**
 * GraphQL service with TRON's transactions. After a purchase, the wallet asks here whether the seller has paid the
 * user's address.
 */
import { formatUnits } from 'ethers';
import type { TransactionFilter } from '../../src/services/api/graphql.ts';
import type { Chains } from '../chains/index.ts';
import { DECIMALS } from '../chains/tokens.ts';
import { createGraphql } from '../graphql.ts';
import type { BackEnd } from '../types.ts';

/**
 * Answers one GraphQL query, which looks for TRON transactions from one address to another. The
 * resolver reads the recipient's history from the shared chains, keeps the matching records, cuts
 * them to the limit and maps them to the schema's names. It holds no state of its own. The schema
 * declares more than the resolver fills in: votesList, swap and transactionInfo, for example, get
 * no value here.
 */
const SCHEMA = `
  type Query { transactions(ownerAddress: String toAddress: String assetId: String limit: Int): [Transaction!] }
  type Transaction {
    ownerAddress: String toAddress: String contractAddress: String contractType: Int hash: String time: Float
    amount: Float assetId: String assetName: String precision: Int block: Block frozenBalance: Float frozenDuration: Int
    votesList: [Vote!] exchangeId: Int expected: Float swap: Swap transactionInfo: Outcome
    internalTransactions: [InternalTransaction!] invokeDetails: Call
  }
  type Block { number: Int }
  type Vote { voteAddress: String voteCount: Float }
  type Swap { isSwap: Boolean status: Int error: SwapError }
  type SwapError { cause: String error: String }
  type Outcome { receipt: Receipt fee: Float blockNumber: Int blockTimeStamp: Float contractAddress: String }
  type Receipt { originEnergyUsage: Int energyUsageTotal: Int netFee: Float result: String }
  type InternalTransaction {
    transferToAddress: String callValueInfo: [CallValue!] note: String callerAddress: String hash: String
  }
  type CallValue { callValue: Float }
  type Call { contract: String timestamp: Float name: String result: [CallResult!] }
  type CallResult { key: String value: String }`;

export const createTronTransactions = (chains: Chains): BackEnd =>
  createGraphql('/graphql/wallet', SCHEMA, {
    transactions({ ownerAddress = '', toAddress = '', assetId, limit = 20 }: TransactionFilter) {
      // Queries name TRX by the id 1, but the history expects its ticker. Other ids, and a missing
      // one, pass through unchanged.
      const asset = assetId === '1' ? 'TRX' : assetId;
      // Reads the history without a real limit, because the sender is checked afterwards. With a
      // limit of 20 here, 20 transactions from other senders could crowd out the wanted one.
      const { records } = chains.history('TRX', toAddress, { asset, limit: Number.MAX_SAFE_INTEGER });
      // Records without a token count as TRX. Amounts turn from base units into whole tokens:
      // 1500000 with 6 decimals becomes 1.5.
      return records
        .filter(({ from, to }) => from.includes(ownerAddress) && to.includes(toAddress))
        .slice(0, limit)
        .map(({ hash, from, to, token, amount, time, block }) => ({
          hash,
          time,
          block: { number: block },
          ownerAddress: from[0],
          toAddress: to[0],
          amount: Number(formatUnits(amount, token?.decimals ?? DECIMALS.TRX)),
          assetId: token?.id ?? 'TRX',
          assetName: token?.symbol ?? 'TRX',
          precision: token?.decimals ?? DECIMALS.TRX,
        }));
    },
  });
