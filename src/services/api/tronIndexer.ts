/** Reads accounts from the TRON indexer: their balances, frozen TRX and votes. */
import { COIN } from '@wallet-sdk/coins';
import { requestData } from '@wallet-sdk/http';
import { TRON_BLOCKBOOK } from '@/config/links';
import type { TronAccountRecord } from '@/utils/assets';
import { walletSdk } from '@/wallet/sdk';

type Details = NonNullable<TronAccountRecord['details']> & {
  /** The number of votes for each representative, by the representative's address. */
  voteList?: Record<string, number | string>;
  /** The rewards for voting that can be withdrawn, in sun. */
  allowance?: number | string;
  /** When rewards were last withdrawn, in milliseconds. */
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
  address: string;
  /** In sun, the base unit of TRX. */
  balance: string;
  /** Only tokens with a contract (TRC20). */
  tokens?: Token[];
  details?: Details;
}

type Whole = number | string;

/** The account's details in the format of newer indexers. */
interface ExtraData {
  availableStakedBandwidth?: Whole;
  totalStakedBandwidth?: Whole;
  availableFreeBandwidth?: Whole;
  totalFreeBandwidth?: Whole;
  availableEnergy?: Whole;
  totalEnergy?: Whole;
  stakingInfo?: {
    /** In sun, like the other amounts in here. */
    stakedBalanceEnergy?: Whole;
    stakedBalanceBandwidth?: Whole;
    votes?: { address: string; voteCount: Whole }[] | null;
    unclaimedReward?: Whole;
    /** In seconds. */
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
      // `freezeExpire` is left out, so that the wallet doesn't offer to unfreeze these TRX. They were frozen with the
      // second version of freezing, and the old unfreeze operation doesn't work for them.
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
  // An answer without a balance would look like an address that has nothing.
  if (!/^\d+$/.test(account.balance)) throw new Error('The indexer answered no balance');
  const payload = chainExtraData?.payload;
  return {
    ...account,
    ...(tokens && { tokens: tokens.map(({ contract, id = contract ?? '', ...token }) => ({ id, ...token })) }),
    ...(payload && { details: { ...readExtraData(payload), ...account.details } }),
  };
}

/** Fetches an account. If `contract` is given, the result includes the balance of that token. */
export const fetchTronAccount = (address: string, contract?: string) =>
  read(address, contract === undefined ? blockbookDetailsBasic(address) : blockbookTokenBalance(address, contract));

/**
 * Returns the account's votes by representative. An account that never received TRX has none. Throws if the answer
 * doesn't contain them: a new vote replaces all old ones, so votes that the wallet doesn't know would be lost.
 */
export function votesOf({ balance, details }: TronAccount) {
  const votes = details ? details.voteList : balance === '0' && {};
  if (!votes) throw new Error("The account's votes are missing");
  return votes;
}

/**
 * Returns whether a token is a TRC10 token. The id of a TRC10 token is a number instead of a contract's address. Only
 * nodes report balances of TRC10 tokens, not indexers.
 */
export const isTrc10 = (tokenId: string) => /^\d+$/.test(tokenId);

/** Fetches the address's TRC10 tokens, by token id. Balances are in base units. */
export async function fetchTrc10Tokens(address: string) {
  return (await walletSdk.getNetworkAccount(COIN.TRX, address)).tokens;
}

/** Fetches all tokens that the address holds. */
export async function fetchTronTokens(address: string): Promise<{ id: string; balance: string }[]> {
  const [{ tokens = [] }, trc10Tokens] = await Promise.all([
    read(address, tokenBalances(address)),
    fetchTrc10Tokens(address),
  ]);
  const held = tokens.filter(({ id }) => !isTrc10(id)).map(({ id, balance = '0' }) => ({ id, balance }));
  return [...held, ...Object.values(trc10Tokens)];
}
