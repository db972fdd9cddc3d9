/** The TRON indexer's record of an address: its balances, what it has frozen, and its votes. */
import { TRON_BLOCKBOOK } from '@/config/links';
import type { TronAccountRecord } from '@/utils/assets';
import { requestData } from '@/utils/http';

type Details = NonNullable<TronAccountRecord['details']>;
export type FrozenEntry = NonNullable<Details['frozenList']>[number];

export interface TronAccount extends TronAccountRecord {
  /** Sun. */
  balance?: string;
  tokens?: { id: string; balance: string; decimals: number; symbol: string }[];
  details?: Details & {
    /** A representative's address to this address's votes. */
    voteList?: Record<string, number | string>;
    /** Rewards of votes that can be withdrawn, in sun. */
    allowance?: number | string;
    lastWithdraw?: number;
  };
}

export const blockbookDetailsBasic = (address: string) => `/address/${encodeURIComponent(address)}?details=basic`;

const blockbookTokenBalance = (address: string, tokenId: string) =>
  `/address/${encodeURIComponent(address)}?details=tokenBalances&contract=${encodeURIComponent(tokenId)}`;

/** With the balance of one token, when its id is given. */
export const fetchTronAccount = (address: string, tokenId?: string) =>
  requestData<TronAccount>(
    `${TRON_BLOCKBOOK}/api/v2${tokenId === undefined ? blockbookDetailsBasic(address) : blockbookTokenBalance(address, tokenId)}`,
  );
