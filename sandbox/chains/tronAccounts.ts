/**
 * TRON's accounts: balances, frozen TRX and the resources it gives (bandwidth and energy), and votes with their
 * rewards.
 */

const DAY = 86_400_000;
const FREE_BANDWIDTH = 600;
/** Resources per day for each frozen TRX. */
const PER_TRX = { BANDWIDTH: 1.5, ENERGY: 10 };
/** Reward per vote and day, in sun (a millionth of a TRX). */
const REWARD = 140;

export const ONE_TRX = 1_000_000n;
export type Resource = keyof typeof PER_TRX;

interface Freeze {
  resource: Resource;
  amount: bigint;
  expires: number;
  /** The account that gets the resources, if the owner has delegated them to another account. */
  receiver?: string;
}

/**
 * An amount that changes steadily, as it was at `time`. Since then, used resources have recovered and rewards have
 * grown.
 */
interface Meter {
  amount: number;
  time: number;
}

export interface TronAccount {
  address: string;
  created: number;
  balance: bigint;
  /** Balances of TRC10 tokens, by token number. */
  assets: Map<string, bigint>;
  frozen: Freeze[];
  votes: { address: string; count: number }[];
  earned: Meter;
  lastWithdrawal: number;
  used: Record<Resource | 'free', Meter>;
}

export type TronAccounts = ReturnType<typeof createTronAccounts>;

export function createTronAccounts(now: () => number) {
  const accounts = new Map<string, TronAccount>();

  /** Returns how much of a resource is used up now. Used resources come back evenly over 24 hours. */
  const used = ({ used }: TronAccount, kind: Resource | 'free') =>
    Math.ceil(used[kind].amount * Math.max(0, 1 - (now() - used[kind].time) / DAY));

  function limit({ address }: TronAccount, kind: Resource | 'free'): number {
    if (kind === 'free') return FREE_BANDWIDTH;
    const frozen = [...accounts.values()].flatMap((account) =>
      account.frozen.filter((one) => one.resource === kind && (one.receiver ?? account.address) === address),
    );
    const total = frozen.reduce((sum, { amount }) => sum + amount, 0n);
    return Math.floor((Number(total) / Number(ONE_TRX)) * PER_TRX[kind]);
  }

  const votesOf = ({ votes }: TronAccount) => votes.reduce((sum, { count }) => sum + count, 0);

  const rewards = (account: TronAccount) =>
    Math.floor(account.earned.amount + (votesOf(account) * REWARD * (now() - account.earned.time)) / DAY);

  return {
    find: (address: string) => accounts.get(address),
    open(address: string): TronAccount {
      const nothing = () => ({ amount: 0, time: now() });
      const account = accounts.get(address) ?? {
        address,
        created: now(),
        balance: 0n,
        assets: new Map(),
        frozen: [],
        votes: [],
        earned: nothing(),
        lastWithdrawal: 0,
        used: { free: nothing(), BANDWIDTH: nothing(), ENERGY: nothing() },
      };
      accounts.set(address, account);
      return account;
    },
    limit,
    used,
    left: (account: TronAccount, kind: Resource | 'free') => Math.max(0, limit(account, kind) - used(account, kind)),
    use(account: TronAccount, kind: Resource | 'free', amount: number) {
      account.used[kind] = { amount: used(account, kind) + amount, time: now() };
    },
    /** Returns the account's number of votes: one for each frozen TRX, even if another account gets the resources. */
    power: ({ frozen }: TronAccount) => Number(frozen.reduce((sum, { amount }) => sum + amount, 0n) / ONE_TRX),
    votesOf,
    vote(account: TronAccount, votes: TronAccount['votes']) {
      account.earned = { amount: rewards(account), time: now() };
      account.votes = votes;
    },
    /** Reward that can be withdrawn now, in sun. */
    rewards,
    withdraw(account: TronAccount): bigint {
      const amount = BigInt(rewards(account));
      account.earned = { amount: 0, time: now() };
      account.lastWithdrawal = now();
      account.balance += amount;
      return amount;
    },
    totalVotes: (witness: string) =>
      [...accounts.values()]
        .flatMap(({ votes }) => votes)
        .reduce((sum, { address, count }) => sum + (address === witness ? count : 0), 0),
  };
}
