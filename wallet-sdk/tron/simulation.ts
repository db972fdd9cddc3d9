/**
 * Lets the node simulate transfers and contract calls before they are signed. This protects the user from calls that
 * run out of energy: such a call has no effect, but still burns all the TRX that the account could pay for it.
 */
import { baseUnits } from '../amounts.ts';
import { type Json, list, record } from '../answers.ts';
import type { SdkBuild } from '../types.ts';

export interface Step {
  /** The transaction's size in bytes, as the network counts it. */
  size: number;
  /** The amount of TRX that the transaction pays to others, in sun. */
  value: bigint;
  call?: {
    contract: string;
    method: string;
    /** The encoded parameters, in hexadecimal. */
    parameter: string;
    /** The most that the call may burn, in sun. */
    feeLimit: bigint;
  };
}

/** The energy and the bandwidth that an account has left. */
type Resources = Record<'energy' | 'bandwidth' | 'freeBandwidth', bigint>;

/** Returns the reason why an account can't make these transactions one after another, or undefined if it can. */
export async function simulate(
  ask: (path: string, body?: object) => Promise<Json>,
  from: string,
  steps: readonly Step[],
): Promise<Pick<SdkBuild, 'code' | 'missing'> | undefined> {
  const energies = steps.map(async ({ call }) => {
    if (!call) return 0n;
    const { contract, method, parameter } = call;
    const question = { owner_address: from, contract_address: contract, function_selector: method, parameter };
    const simulation = await ask('triggerconstantcontract', question);
    // The value that the contract returns proves nothing: the most widely used token returns "false" for transfers that
    // succeed.
    const { result, message } = record(simulation.result);
    return result !== true || message ? undefined : baseUnits(simulation.energy_used, 'energy');
  });
  const [needed, resources, prices, account] = await Promise.all([
    Promise.all(energies),
    ask('getaccountresource', { address: from }),
    ask('getchainparameters'),
    ask('getaccount', { address: from }),
  ]);

  // Nodes leave out values that are zero.
  const number = (name: string) => baseUnits(resources[name] ?? 0, name);
  const left = (limit: string, used: string) => positive(number(limit) - number(used));
  const price = (name: string) => baseUnits(list(prices.chainParameter).find(({ key }) => key === name)?.value, name);
  const means: Resources = {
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
    // An account has bandwidth from frozen TRX, and some free bandwidth each day. A transaction can't combine the two.
    // If neither is enough for all its bytes, TRX is burned for all of them.
    const bytes = BigInt(size);
    const kind = (['bandwidth', 'freeBandwidth'] as const).find((one) => means[one] >= bytes);
    if (kind) means[kind] -= bytes;
    else cost += bytes * price('getTransactionFee');
  }
  const missing = positive(cost - baseUnits(account.balance ?? 0, 'balance'));
  return missing > 0n ? { missing: String(missing) } : undefined;
}

const positive = (value: bigint) => (value > 0n ? value : 0n);
