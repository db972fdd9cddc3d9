/** The TRON indexer's record of an address: its balances, what it has frozen, and its votes. */
import { TRON_BLOCKBOOK } from '@/config/links';
import type { TronAccountRecord } from '@/utils/assets';
import { requestData } from '@/utils/http';

type Details = NonNullable<TronAccountRecord['details']>;
export type FrozenEntry = NonNullable<Details['frozenList']>[number];

export interface TronAccount extends TronAccountRecord {
  /** Sun. */
  balance: string;
  tokens?: { id: string; balance: string; decimals?: number; symbol: string }[];
  details?: Details & {
    /** A representative's address to this address's votes. */
    voteList?: Record<string, number | string>;
    /** Rewards of votes that can be withdrawn, in sun. */
    allowance?: number | string;
    lastWithdraw?: number;
  };
}

export const blockbookDetailsBasic = (address: string) => `/address/${encodeURIComponent(address)}?details=basic`;

const tokenBalances = (address: string) => `/address/${encodeURIComponent(address)}?details=tokenBalances`;

const blockbookTokenBalance = (address: string, tokenId: string) =>
  `${tokenBalances(address)}&contract=${encodeURIComponent(tokenId)}`;

async function read(path: string): Promise<TronAccount> {
  const account = await requestData<TronAccount>(`${TRON_BLOCKBOOK}/api/v2${path}`);
  // An empty record would show as an address that holds and has frozen nothing.
  if (!/^\d+$/.test(account.balance)) throw new Error('The indexer answered no balance');
  return account;
}

/** With the balance of one token, when its id is given. */
export const fetchTronAccount = (address: string, tokenId?: string) =>
  read(tokenId === undefined ? blockbookDetailsBasic(address) : blockbookTokenBalance(address, tokenId));

/** Every token that the address holds. TRON's node tells of those without a contract only. */
export async function fetchTronTokens(address: string) {
  const { tokens = [] } = await read(tokenBalances(address));
  return tokens;
}
