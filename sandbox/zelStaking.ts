/** The staking contract of the ZEL token on TRON, and the HTTP service that reports the stakes of addresses. */
import { Interface } from 'ethers';
import { utils } from 'tronweb';
import { ZEL_BANKING_ADDRESS, ZEL_TOKEN_ADDRESS } from '../src/config/tokens.ts';
import type { Contract } from './chains/contracts.ts';
import type { Chains } from './chains/index.ts';
import type { BackEnd, SandboxWorld } from './types.ts';

/**
 * Simulates staking with one map of stakes, which the contract writes and the HTTP routes only
 * read. A contract call first computes its whole result, including the token transfer, and changes
 * nothing until the returned `apply` runs. The usual path of a stake is freeze, any number of
 * claims, unfreeze, then withdraw, and the times in the stake decide which call is due.
 */
const DAY = 86_400_000;
const YEAR = 365 * DAY;
/** Interest per year, in hundredths of a percent. */
const APR = 1000;
const CLAIM_DELAY = DAY;
/**
 * Together with the next delay, this means that ZEL can leave the contract ten days after the last
 * freeze at the earliest.
 */
const UNFREEZE_DELAY = 3 * DAY;
const WITHDRAW_DELAY = 7 * DAY;
/** ZEL that other users have staked, in base units. */
const OTHERS = 812_345_678_000_000n;

const ABI = new Interface([
  'function freeze(uint256)',
  'function unfreeze()',
  'function claim()',
  'function withdraw()',
  'function transferFrom(address, address, uint256)',
]);
const ENERGY: Record<string, number> = { freeze: 54_000, unfreeze: 67_000, claim: 35_000, withdraw: 52_000 };
/**
 * The address in the 0x form that ABI data uses: the leading 41 of TRON's hex form is cut off.
 * `call` adds it again to get an owner's address.
 */
const CONTRACT = `0x${utils.address.toHex(ZEL_BANKING_ADDRESS).slice(2)}`;

/**
 * An address's stake. Amounts are in base units, times in milliseconds since 1970. `unfreezeOn`, `withdrawOn` and
 * `claimOn` are the earliest times for these calls, or 0 while there is nothing to unfreeze, withdraw or claim.
 */
interface Stake {
  frozen: bigint;
  /**
   * Waits for withdrawal and earns no interest.
   */
  unfrozen: bigint;
  /** Interest earned until `since`. */
  interest: bigint;
  since: number;
  unfreezeOn: number;
  withdrawOn: number;
  claimOn: number;
  lastClaim: number;
}

const NO_STAKE: Stake = {
  frozen: 0n,
  unfrozen: 0n,
  interest: 0n,
  since: 0,
  unfreezeOn: 0,
  withdrawOn: 0,
  claimOn: 0,
  lastClaim: 0,
};
/**
 * Everything the contract owes to the owner. `call` derives payouts from how this sum changes.
 */
const worth = ({ frozen, unfrozen, interest }: Stake) => frozen + unfrozen + interest;

export function createZelStaking({ now }: SandboxWorld, { tron }: Chains): BackEnd {
  const token = tron.tokenContract(ZEL_TOKEN_ADDRESS);
  const stakes = new Map<string, Stake>();
  token.mint(CONTRACT, OTHERS);

  // Adds simple interest on the frozen amount since the last settlement, rounded down. For
  // example, 1000000000 frozen for 73 days, a fifth of a year, earns 20000000.
  const interestOf = ({ frozen, interest, since }: Stake) =>
    interest + (frozen * BigInt(APR) * BigInt(now() - since)) / BigInt(10_000 * YEAR);
  // The check for 0 matters, because 0 stands for "nothing planned" and would otherwise count as
  // long past.
  const isDue = (time: number) => time > 0 && time <= now();

  /**
   * For each method of the contract: returns the fields of the stake that the call changes, or false if the call isn't
   * allowed now.
   */
  const CALLS: Record<string, (stake: Stake, amount: bigint) => Partial<Stake> | false> = {
    // Adding to a stake restarts the unfreeze delay for all of it, but keeps a claim time that is
    // already set. Nothing can be added while unfrozen ZEL awaits withdrawal.
    freeze: ({ frozen, unfrozen, claimOn }, amount) =>
      amount > 0n &&
      unfrozen === 0n && {
        frozen: frozen + amount,
        unfreezeOn: now() + UNFREEZE_DELAY,
        claimOn: claimOn || now() + CLAIM_DELAY,
      },
    // Leaves the interest in the stake. It can no longer be claimed, and is paid out by
    // `withdraw`.
    unfreeze: ({ frozen, unfreezeOn }) =>
      isDue(unfreezeOn) && {
        frozen: 0n,
        unfrozen: frozen,
        unfreezeOn: 0,
        claimOn: 0,
        withdrawOn: now() + WITHDRAW_DELAY,
      },
    claim: ({ claimOn }) => isDue(claimOn) && { interest: 0n, lastClaim: now(), claimOn: now() + CLAIM_DELAY },
    withdraw: ({ withdrawOn }) => isDue(withdrawOn) && { unfrozen: 0n, interest: 0n, withdrawOn: 0 },
  };

  const contract: Contract = {
    name: 'ZEL staking',
    call({ from, value, data }) {
      const called = ABI.parseTransaction({ data });
      const owner = utils.address.fromHex(`41${from.slice(2)}`);
      const known = stakes.get(owner) ?? NO_STAKE;
      // Settles the interest up to now before the call changes `frozen`, so that a new amount
      // earns nothing for the time before it arrived.
      const stake = { ...known, interest: interestOf(known), since: now() };
      const [amount = 0n] = (called?.args ?? []) as bigint[];
      // Unknown methods, calls that send TRX along and calls that aren't due all end in the same
      // revert.
      const change = called && value === 0n && CALLS[called.name]?.(stake, amount);
      if (!change) throw new Error('execution reverted');

      const changed = { ...stake, ...change };
      // What went in, minus what is still owed, goes to the caller. Claiming 20 interest on 1000
      // frozen gives 1020 + 0 - 1000 = 20; freezing 100 gives 0.
      const paid = worth(stake) + amount - worth(changed);
      const transfer = ABI.encodeFunctionData('transferFrom', [from, CONTRACT, amount]);
      const taken = amount > 0n ? token.call({ from: CONTRACT, value, data: transfer }) : undefined;
      return {
        output: '0x',
        transfers: taken?.transfers ?? (paid ? [{ token: token.token, from: CONTRACT, to: from, amount: paid }] : []),
        gas: (ENERGY[called.name] ?? 0) + (taken?.gas ?? 0),
        method: called.signature,
        values: called.args.map(String),
        // Either `taken` or `paid` moves tokens, never both. The two mints move a payout from the
        // contract to the caller, and leave the total supply as it was.
        apply() {
          taken?.apply();
          token.mint(CONTRACT, -paid);
          token.mint(from, paid);
          stakes.set(owner, changed);
        },
      };
    },
  };
  tron.contracts.set(ZEL_BANKING_ADDRESS, contract);

  const seconds = (time: number) => Math.floor(time / 1000);
  const describe = (stake: Stake) => ({
    frozen: Number(stake.frozen),
    unfrozen: Number(stake.unfrozen),
    interest: Number(interestOf(stake)),
    availableOn: seconds(stake.withdrawOn),
    unfreezeAvailableOn: seconds(stake.unfreezeOn),
    claimAvailableOn: seconds(stake.claimOn),
    lastClaim: seconds(stake.lastClaim),
    currentAPR: stake.frozen ? APR : 0,
  });
  // Addresses that never staked are missing from the result.
  const list = (addresses: string[]) =>
    Object.fromEntries(
      [...stakes].filter(([owner]) => addresses.includes(owner)).map(([owner, stake]) => [owner, describe(stake)]),
    );

  return {
    prefix: '/zel-staking',
    routes: {
      'GET /status': () => ({
        totalFrozen: Number([...stakes.values()].reduce((sum, { frozen }) => sum + frozen, OTHERS)),
        currentAPR: APR,
        claimDelay: seconds(CLAIM_DELAY),
      }),
      'GET /wallet': ({ query }) => list(query.getAll('addr')),
      'POST /wallet': ({ body }) => list((body as { addresses: string[] }).addresses),
    },
  };
}
