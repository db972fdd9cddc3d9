/**
 * Transfers and calls of contracts, tried out by the node before they are signed. A call that runs out of energy does
 * nothing, and burns all that the account could pay for it.
 */
import { baseUnits } from '../amounts.ts';
import { type Json, list, record } from '../answers.ts';
import type { SdkBuild } from '../types.ts';

export interface Step {
  /** Bytes that the network counts for the transaction. */
  size: number;
  /** Sun that it pays to others. */
  value: bigint;
  call?: {
    contract: string;
    method: string;
    /** The encoded parameters, in hexadecimal. */
    parameter: string;
    /** Sun. */
    feeLimit: bigint;
  };
}

/** What an account has of each. */
type Means = Record<'energy' | 'bandwidth' | 'freeBandwidth', bigint>;

/** Answers why an account can't take these steps one after another, or nothing when it can. */
export async function tryOut(
  ask: (path: string, body?: object) => Promise<Json>,
  from: string,
  steps: readonly Step[],
): Promise<Pick<SdkBuild, 'code' | 'missing'> | undefined> {
  const energies = steps.map(async ({ call }) => {
    if (!call) return 0n;
    const { contract, method, parameter } = call;
    const question = { owner_address: from, contract_address: contract, function_selector: method, parameter };
    const trial = await ask('triggerconstantcontract', question);
    // What the contract itself answers proves nothing: the most used token of all says "false" when it has paid.
    const { result, message } = record(trial.result);
    return result !== true || message ? undefined : baseUnits(trial.energy_used, 'energy');
  });
  const [needed, resources, prices, account] = await Promise.all([
    Promise.all(energies),
    ask('getaccountresource', { address: from }),
    ask('getchainparameters'),
    ask('getaccount', { address: from }),
  ]);

  // Nodes leave out what is zero.
  const number = (name: string) => baseUnits(resources[name] ?? 0, name);
  const left = (limit: string, used: string) => positive(number(limit) - number(used));
  const price = (name: string) => baseUnits(list(prices.chainParameter).find(({ key }) => key === name)?.value, name);
  const means: Means = {
    energy: left('EnergyLimit', 'EnergyUsed'),
    bandwidth: left('NetLimit', 'NetUsed'),
    freeBandwidth: left('freeNetLimit', 'freeNetUsed'),
  };
  let cost = 0n;
  for (const [place, { size, value, call }] of steps.entries()) {
    const energy = needed[place];
    if (energy === undefined) return { code: 3 };
    if (call && energy * price('getEnergyFee') > call.feeLimit) return { code: 1 };
    cost += value + positive(energy - means.energy) * price('getEnergyFee');
    means.energy = positive(means.energy - energy);
    // One of the two has to do for all bytes.
    const bytes = BigInt(size);
    const kind = (['bandwidth', 'freeBandwidth'] as const).find((one) => means[one] >= bytes);
    if (kind) means[kind] -= bytes;
    else cost += bytes * price('getTransactionFee');
  }
  const missing = positive(cost - baseUnits(account.balance ?? 0, 'balance'));
  return missing > 0n ? { missing: String(missing) } : undefined;
}

const positive = (value: bigint) => (value > 0n ? value : 0n);
