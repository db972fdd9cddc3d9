/**
 * A call of a contract, tried out by the node before it is signed. One that runs out of energy does nothing, and burns all
 * that the account could pay for it.
 */
import { baseUnits } from '../amounts.ts';
import { type Json, list, record } from '../answers.ts';
import type { SdkBuild } from '../types.ts';

interface Call {
  from: string;
  contract: string;
  method: string;
  /** The encoded parameters, in hexadecimal. */
  parameter: string;
  /** Bytes that the network counts for the transaction. */
  size: number;
  /** Sun. */
  feeLimit: bigint;
}

/** Answers why the call can't be made, or nothing when it can. */
export async function tryCall(
  ask: (path: string, body?: object) => Promise<Json>,
  { from, contract, method, parameter, size, feeLimit }: Call,
): Promise<Pick<SdkBuild, 'code' | 'missing'> | undefined> {
  const call = { owner_address: from, contract_address: contract, function_selector: method, parameter };
  const [trial, resources, prices, account] = await Promise.all([
    ask('triggerconstantcontract', call),
    ask('getaccountresource', { address: from }),
    ask('getchainparameters'),
    ask('getaccount', { address: from }),
  ]);
  // What the contract itself answers proves nothing: the most used token of all says "false" when it has paid.
  const { result, message } = record(trial.result);
  if (result !== true || message) return { code: 3 };

  // Nodes leave out what is zero.
  const number = (name: string) => baseUnits(resources[name] ?? 0, name);
  const left = (limit: string, used: string) => number(limit) - number(used);
  const price = (name: string) => baseUnits(list(prices.chainParameter).find(({ key }) => key === name)?.value, name);

  const energy = baseUnits(trial.energy_used, 'energy');
  if (energy * price('getEnergyFee') > feeLimit) return { code: 1 };
  const burned = positive(energy - left('EnergyLimit', 'EnergyUsed')) * price('getEnergyFee');
  const bytes = BigInt(size);
  const isFree = bytes <= left('NetLimit', 'NetUsed') || bytes <= left('freeNetLimit', 'freeNetUsed');
  const fee = burned + (isFree ? 0n : bytes * price('getTransactionFee'));
  const missing = positive(fee - baseUnits(account.balance ?? 0, 'balance'));
  return missing > 0n ? { missing: String(missing) } : undefined;
}

const positive = (value: bigint) => (value > 0n ? value : 0n);
