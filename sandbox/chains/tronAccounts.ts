/** The accounts of TRON: coins, frozen TRX with the resources that come of it, votes with their rewards. */

const DAY = 86_400_000;
const FREE_BANDWIDTH = 600;
/** What a frozen TRX gives each day. */
const PER_TRX = { BANDWIDTH: 1.5, ENERGY: 10 };
/** Sun for each vote and day. */
const REWARD = 140;

export const ONE_TRX = 1_000_000n;
export type Resource = keyof typeof PER_TRX;

interface Freeze {
  resource: Resource;
  amount: bigint;
  expires: number;
  /** Another account that has the use of it. */
  receiver?: string;
}

/** What an account used or earned up to a time. */
interface Meter {
  amount: number;
  time: number;
}

export interface TronAccount {
  address: string;
  created: number;
  balance: bigint;
  /** TRC10 tokens by their numbers. */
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

  /** Use comes back evenly over a day. */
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
    /** Each frozen TRX may vote once, whoever has the use of its resources. */
    power: ({ frozen }: TronAccount) => Number(frozen.reduce((sum, { amount }) => sum + amount, 0n) / ONE_TRX),
    votesOf,
    vote(account: TronAccount, votes: TronAccount['votes']) {
      account.earned = { amount: rewards(account), time: now() };
      account.votes = votes;
    },
    /** Sun that can be withdrawn. */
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
