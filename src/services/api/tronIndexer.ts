/** The TRON indexer's record of an address: its balances, what it has frozen, and its votes. */
import { COIN } from '@wallet-sdk/coins';
import { requestData } from '@wallet-sdk/http';
import { TRON_BLOCKBOOK } from '@/config/links';
import type { TronAccountRecord } from '@/utils/assets';
import { walletSdk } from '@/wallet/sdk';

type Details = NonNullable<TronAccountRecord['details']> & {
  /** A representative's address to this address's votes. */
  voteList?: Record<string, number | string>;
  /** Rewards of votes that can be withdrawn, in sun. */
  allowance?: number | string;
  /** Milliseconds. */
  lastWithdraw?: number;
};
export type FrozenEntry = NonNullable<Details['frozenList']>[number];

interface Token {
  id: string;
  balance?: string;
  decimals?: number;
  symbol?: string;
}

export interface TronAccount extends TronAccountRecord {
  /** Sun. */
  balance: string;
  /** Those with a contract. */
  tokens?: Token[];
  details?: Details;
}

type Whole = number | string;

/** The same as newer indexers tell it. */
interface ExtraData {
  availableStakedBandwidth?: Whole;
  totalStakedBandwidth?: Whole;
  availableFreeBandwidth?: Whole;
  totalFreeBandwidth?: Whole;
  availableEnergy?: Whole;
  totalEnergy?: Whole;
  stakingInfo?: {
    /** Sun, like the rewards. */
    stakedBalanceEnergy?: Whole;
    stakedBalanceBandwidth?: Whole;
    votes?: { address: string; voteCount: Whole }[] | null;
    unclaimedReward?: Whole;
    /** Seconds. */
    latestWithdrawTime?: Whole;
  };
}

interface Answer extends Omit<TronAccount, 'tokens'> {
  tokens?: (Omit<Token, 'id'> & { id?: string; contract?: string })[];
  chainExtraData?: { payload?: ExtraData };
}

function readExtraData(data: ExtraData): Details {
  const sum = (...values: (Whole | undefined)[]) =>
    values.reduce<number>((total, value) => total + Number(value ?? 0), 0);
  const { stakingInfo } = data;
  const bandwidthTotal = sum(data.totalStakedBandwidth, data.totalFreeBandwidth);
  const energyTotal = sum(data.totalEnergy);
  return {
    bandwidthTotal,
    bandwidthUsed: bandwidthTotal - sum(data.availableStakedBandwidth, data.availableFreeBandwidth),
    energyTotal,
    energyUsed: energyTotal - sum(data.availableEnergy),
    ...(stakingInfo && {
      // Without an end: what was frozen in the newer way comes back in another one, too.
      frozenList: [
        { type: 'BANDWIDTH', amount: stakingInfo.stakedBalanceBandwidth },
        { type: 'ENERGY', amount: stakingInfo.stakedBalanceEnergy },
      ].filter(({ amount }) => Number(amount) > 0),
      voteList: Object.fromEntries(
        (stakingInfo.votes ?? []).map(({ address, voteCount }) => [address, Number(voteCount)]),
      ),
      allowance: stakingInfo.unclaimedReward,
      lastWithdraw: 1000 * Number(stakingInfo.latestWithdrawTime ?? 0),
    }),
  };
}

/** @public */
export const blockbookDetailsBasic = (address: string) => `/address/${encodeURIComponent(address)}?details=basic`;

const tokenBalances = (address: string) => `/address/${encodeURIComponent(address)}?details=tokenBalances`;

const blockbookTokenBalance = (address: string, tokenId: string) =>
  `${tokenBalances(address)}&contract=${encodeURIComponent(tokenId)}`;

async function read(address: string, path: string): Promise<TronAccount> {
  const { tokens, chainExtraData, ...account } = await requestData<Answer>(`${TRON_BLOCKBOOK}/api/v2${path}`);
  if (account.address !== address) throw new Error('The indexer answered for another address');
  // An empty record would show as an address that holds and has frozen nothing.
  if (!/^\d+$/.test(account.balance)) throw new Error('The indexer answered no balance');
  const payload = chainExtraData?.payload;
  return {
    ...account,
    ...(tokens && { tokens: tokens.map(({ contract, id = contract ?? '', ...token }) => ({ id, ...token })) }),
    ...(payload && { details: { ...readExtraData(payload), ...account.details } }),
  };
}

/** With the balance of one token, when its contract is given. */
export const fetchTronAccount = (address: string, contract?: string) =>
  read(address, contract === undefined ? blockbookDetailsBasic(address) : blockbookTokenBalance(address, contract));

/**
 * By representative. An account that never got any TRX isn't on the chain yet. Of any other the votes must be known: new
 * ones take their place.
 */
export function votesOf({ balance, details }: TronAccount) {
  const { voteList } = details ?? { voteList: balance === '0' ? {} : undefined };
  if (!voteList) throw new Error("The account's votes are missing");
  return voteList;
}

/** Tokens without a contract have numbers. Indexers don't count them: the node does. */
export const isNumbered = (tokenId: string) => /^\d+$/.test(tokenId);

/** In base units, by their numbers. */
export async function fetchNumberedTokens(address: string) {
  return (await walletSdk.getNetworkAccount(COIN.TRX, address)).tokens;
}

/** Every token that the address holds. */
export async function fetchTronTokens(address: string): Promise<{ id: string; balance: string }[]> {
  const [{ tokens = [] }, numbered] = await Promise.all([
    read(address, tokenBalances(address)),
    fetchNumberedTokens(address),
  ]);
  const held = tokens.filter(({ id }) => !isNumbered(id)).map(({ id, balance = '0' }) => ({ id, balance }));
  return [...held, ...Object.values(numbered)];
}
