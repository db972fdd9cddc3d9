/**
 * Checks and carries out each kind of TRON transaction. Every TRON transaction contains a "contract" that says what it
 * does, such as a TransferContract.
 */
import { utils } from 'tronweb';
import type { Contract } from './contracts.ts';
import type { ChainRecord } from './records.ts';
import { Refusal } from './refusal.ts';
import { findToken } from './tokens.ts';
import { ONE_TRX, type TronAccount, type TronAccounts } from './tronAccounts.ts';
import type { TronContract, TronTransaction } from './tronTransaction.ts';
import type { Witness } from './tronWitnesses.ts';

/**
 * Price in sun of each unit of energy that the account's own energy doesn't cover.
 */
export const ENERGY_PRICE = 100;
/** Amount in sun that the sender burns if a payment creates a new account. */
const NEW_ACCOUNT = 1_100_000n;
const DAY = 86_400_000;
const FREEZE_DAYS = 3;
/**
 * Highest number of entries in one vote, not of the votes cast by them.
 */
const MOST_VOTES = 30;

/**
 * What a transaction did, for the ledger to book. Amounts that are sent, frozen or paid out have
 * already been moved in the accounts, but `burned` has not: the ledger subtracts it together with
 * the fee for bandwidth.
 */
export interface Effect {
  record: Pick<ChainRecord, 'kind' | 'amount' | 'to'> & Partial<ChainRecord>;
  /** Amount burned, in sun, without the fee for bandwidth. */
  burned: bigint;
  /**
   * All energy used, whether it came from frozen TRX or was paid for.
   */
  energy: number;
  /**
   * Only for calls of smart contracts: `result` says how the call ended, `output` is the value that the call returned.
   */
  result?: 'SUCCESS' | 'REVERT' | 'OUT_OF_ENERGY';
  output?: string;
}

interface Chain {
  now(): number;
  accounts: TronAccounts;
  witnesses: Witness[];
  contracts: Map<string, Contract>;
}

/**
 * Checks and carries out a contract, or throws a `Refusal`. `spendable` is the account's balance less the fee for
 * bandwidth.
 */
type Run = (account: TronAccount, contract: TronContract, spendable: bigint, feeLimit: number) => Effect;

/**
 * Returns an empty string for a missing address, which callers turn into undefined where an
 * address is optional.
 */
const readable = (hex = '') => (hex ? utils.address.fromHex(hex) : '');
/**
 * Converts an address from a smart contract, which lacks TRON's prefix 41, to its readable form. Returns other values
 * unchanged.
 */
const fromContract = (value: string) => value.replace(/^0x([\da-f]{40})$/i, (_, hex) => readable(`41${hex}`));
/**
 * Replaces the prefix 41 with 0x, which leaves the 20 bytes that smart contracts use.
 */
const contractForm = (hex: string) => `0x${hex.slice(2)}`;
/**
 * Only creates the error, so callers must throw it.
 */
const refuse = (message: string) => new Refusal(`Contract validate error : ${message}`, 'CONTRACT_VALIDATE_ERROR');

/**
 * Returns the function that carries out a transaction. The kinds below finish their checks before
 * they change any account, and must keep doing so: nothing undoes a change if a `Refusal` is
 * thrown later, and the ledger then books neither a record nor a fee.
 */
export function createTronContracts({ now, accounts, witnesses, contracts }: Chain) {
  const effect = (record: Effect['record'], burned = 0n): Effect => ({ record, burned, energy: 0 });

  const RUNS: Record<string, Run> = {
    TransferContract(account, { to_address, amount = 0 }, spendable) {
      const to = readable(to_address);
      const value = BigInt(amount);
      if (to === account.address) throw refuse('Cannot transfer TRX to yourself.');
      if (value <= 0n) throw refuse('Amount must be greater than 0.');
      // Must be looked up before `open` creates the account. To send 5 TRX to a new address, 6.1
      // TRX must be spendable: 5 are moved here and 1.1 are returned as burned.
      const burned = accounts.find(to) ? 0n : NEW_ACCOUNT;
      if (value + burned > spendable) throw refuse('Validate TransferContract error, balance is not sufficient.');
      account.balance -= value;
      accounts.open(to).balance += value;
      return effect({ kind: 'transfer', amount: value, to: [to] }, burned);
    },

    TransferAssetContract(account, { to_address, amount = 0, asset_name = '' }, spendable) {
      const to = readable(to_address);
      const value = BigInt(amount);
      // The token's number arrives as text in hexadecimal: 31303031 stands for token 1001.
      const token = findToken('TRX', Buffer.from(asset_name, 'hex').toString());
      if (!token) throw refuse('No asset!');
      if (to === account.address) throw refuse('Cannot transfer asset to yourself.');
      if (value <= 0n) throw refuse('Amount must be greater than 0.');
      const held = account.assets.get(token.id) ?? 0n;
      if (value > held) throw refuse('assetBalance is not sufficient.');
      const burned = accounts.find(to) ? 0n : NEW_ACCOUNT;
      // The amount is in tokens but the burned coins are TRX, so each is checked against its own
      // balance.
      if (burned > spendable) throw refuse('Validate TransferAssetActuator error, insufficient fee.');
      const receiver = accounts.open(to);
      account.assets.set(token.id, held - value);
      receiver.assets.set(token.id, (receiver.assets.get(token.id) ?? 0n) + value);
      return effect({ kind: 'transfer', token, amount: value, to: [to] }, burned);
    },

    FreezeBalanceContract(account, contract, spendable) {
      const { frozen_balance = 0, frozen_duration, resource = 'BANDWIDTH', receiver_address } = contract;
      const amount = BigInt(frozen_balance);
      const receiver = readable(receiver_address) || undefined;
      if (amount < ONE_TRX) throw refuse('frozenBalance must be greater than or equal to 1 TRX');
      if (amount > spendable) throw refuse('frozenBalance must be less than or equal to accountBalance');
      if (frozen_duration !== FREEZE_DAYS) throw refuse('frozenDuration must be less than 3 days and more than 3 days');
      if (receiver === account.address) throw refuse('receiverAddress must not be the same as ownerAddress');
      if (receiver && !accounts.find(receiver)) throw refuse(`Account[${receiver}] not exists`);
      // There is at most one entry per resource and receiver. Freezing again adds to it and
      // restarts the time for the whole amount: 50 TRX added to 100 that have one day left give
      // 150 TRX frozen for three days.
      const earlier = account.frozen.find((one) => one.resource === resource && one.receiver === receiver);
      const frozen = {
        resource,
        receiver,
        amount: amount + (earlier?.amount ?? 0n),
        expires: now() + FREEZE_DAYS * DAY,
      };
      account.balance -= amount;
      account.frozen = [...account.frozen.filter((one) => one !== earlier), frozen];
      return effect({ kind: 'freeze', amount, to: receiver ? [receiver] : [], resource });
    },

    UnfreezeBalanceContract(account, { resource = 'BANDWIDTH', receiver_address }) {
      const receiver = readable(receiver_address) || undefined;
      const frozen = account.frozen.find((one) => one.resource === resource && one.receiver === receiver);
      if (!frozen) throw refuse(`no frozenBalance(${resource})`);
      // Unfreezing is possible from the very moment of expiry.
      if (frozen.expires > now()) throw refuse(`It's not time to unfreeze(${resource}).`);
      account.balance += frozen.amount;
      account.frozen = account.frozen.filter((one) => one !== frozen);
      // Needs the shortened `frozen` list, from which the voting power is computed. If the votes
      // exceed it, all are dropped, not just the excess: with 250 votes and 200 TRX still frozen,
      // none remain. `vote` first saves the rewards earned so far.
      if (accounts.votesOf(account) > accounts.power(account)) accounts.vote(account, []);
      return effect({ kind: 'unfreeze', amount: frozen.amount, to: receiver ? [receiver] : [], resource });
    },

    VoteWitnessContract(account, { votes = [] }) {
      if (!votes.length) throw refuse('VoteNumber must more than 0');
      if (votes.length > MOST_VOTES) throw refuse(`VoteNumber more than maxVoteNumber ${MOST_VOTES}`);
      const cast = votes.map(({ vote_address, vote_count }) => ({
        address: readable(vote_address),
        count: vote_count,
      }));
      for (const { address, count } of cast) {
        if (count <= 0) throw refuse('vote count must be greater than 0');
        if (!witnesses.some((witness) => witness.address === address)) throw refuse(`Witness[${address}] not exists`);
      }
      const total = cast.reduce((sum, { count }) => sum + count, 0);
      const power = accounts.power(account);
      // The new votes replace the earlier ones, so they are compared with the full power. With a
      // power of 200, an account that has cast 150 votes can still cast 180.
      if (total > power) throw refuse(`The total number of votes[${total}] is greater than the tronPower[${power}]`);
      accounts.vote(account, cast);
      return effect({ kind: 'vote', amount: BigInt(total), to: cast.map(({ address }) => address), votes: cast });
    },

    WithdrawBalanceContract(account) {
      // `lastWithdrawal` is 0 until the first withdrawal, so that one passes.
      if (now() - account.lastWithdrawal < DAY) {
        throw refuse(`The last withdraw time is ${account.lastWithdrawal}, less than 24 hours`);
      }
      // Rewards are rounded down, so less than one sun counts as none.
      if (accounts.rewards(account) === 0) throw refuse('witnessAccount does not have any reward');
      return effect({ kind: 'rewards', amount: accounts.withdraw(account), to: [account.address] });
    },

    TriggerSmartContract(
      account,
      { contract_address = '', owner_address, data = '', call_value = 0 },
      spendable,
      feeLimit,
    ) {
      const to = readable(contract_address);
      const contract = contracts.get(to);
      const value = BigInt(call_value);
      if (!contract) throw refuse('No contract or not a valid smart contract');
      if (value > spendable) throw refuse('Validate InternalTransfer error, balance is not sufficient.');

      const own = accounts.left(account, 'ENERGY');
      const payable = Math.floor(Number(spendable - value) / ENERGY_PRICE);
      // The fee limit caps all energy of the call, including the account's own. What the account
      // can pay for is computed after setting aside the value sent along.
      const maxEnergy = Math.min(own + payable, Math.floor(feeLimit / ENERGY_PRICE));
      // Uses the account's own energy first and burns TRX for the rest. For 130,285 energy with
      // 2000 of its own, the account burns 128,285 × 100 = 12,828,500 sun.
      const settle = (energy: number, rest: Omit<Effect, 'energy' | 'burned'>): Effect => {
        const burned = BigInt(Math.max(0, energy - own) * ENERGY_PRICE);
        accounts.use(account, 'ENERGY', Math.min(own, energy));
        return { energy, burned, ...rest };
      };
      // A failed call is returned as an effect, not thrown as a `Refusal`, so the ledger still
      // books it and charges its fee.
      const failed: Effect['record'] = { kind: 'contract', amount: value, to: [to], failed: true };
      try {
        const { gas, output, transfers, method, values, apply } = contract.call({
          from: contractForm(owner_address),
          value,
          data: `0x${data}`,
        });
        // Must come before `apply`, which makes the call's changes. A call that runs out of energy
        // changes nothing in the contract but costs the whole maximum.
        if (gas > maxEnergy) return settle(maxEnergy, { record: failed, result: 'OUT_OF_ENERGY' });
        apply();
        const call = { method, values: values.map(fromContract) };
        const [transfer] = transfers;
        // The first token transfer decides how the call is shown. Its `from` overrides the
        // transaction's sender in the ledger's record, which matters when the tokens belong to
        // someone other than the caller.
        const record: Effect['record'] = transfer
          ? {
              kind: 'transfer',
              token: transfer.token,
              amount: transfer.amount,
              from: [fromContract(transfer.from)],
              to: [fromContract(transfer.to)],
              call,
            }
          : { kind: 'contract', amount: value, to: [to], call };
        return settle(gas, { record, result: 'SUCCESS', output });
      } catch {
        // Any error thrown in the block above ends up here, and costs at most 3000 energy.
        return settle(Math.min(maxEnergy, 3000), { record: failed, result: 'REVERT' });
      }
    },
  };

  // `spendable` must already lack the fee for bandwidth, so that a payment can't use up the coins
  // needed for it.
  return (account: TronAccount, { type, contract, content }: TronTransaction, spendable: bigint): Effect => {
    const run = RUNS[type];
    if (!run) throw refuse(`${type} is not supported`);
    return run(account, contract, spendable, content.fee_limit);
  };
}
