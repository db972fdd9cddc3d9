/**
 * The ledger of TRON: checks transactions and carries them out. Balances change at once, and the transaction is mined a
 * little later.
 */
import { utils } from 'tronweb';
import { TETHER_TOKEN_ADDRESS } from '../../src/config/tokens.ts';
import type { SandboxWorld } from '../types.ts';
import { createBlocks } from './blocks.ts';
import { type Contract, createToken, type Outcome, type TokenContract } from './contracts.ts';
import { createFaucet, type Payment } from './faucet.ts';
import type { ChainRecord, Ledger } from './records.ts';
import { Refusal } from './refusal.ts';
import { TOKENS, tokenToFund } from './tokens.ts';
import { createTronAccounts, type TronAccount, type TronAccounts } from './tronAccounts.ts';
import { createTronContracts, type Effect } from './tronContracts.ts';
import { checkSignature, type TronTransaction } from './tronTransaction.ts';
import { createWitnesses, type Witness } from './tronWitnesses.ts';

/** Price of a byte that isn't paid with bandwidth, in sun. */
export const BYTE_PRICE = 1000;
/**
 * Energy for a transfer of USDT. TRON charges extra for calls of such a busy contract, and about twice as much if the
 * receiver doesn't hold USDT yet.
 */
const tetherEnergy = (isHolder: boolean) => (isHolder ? 64_285 : 130_285);
const LONGEST_LIFE = 86_400_000;

export interface TronRecord extends ChainRecord {
  effect?: Effect;
  /** The signed transaction. Undefined for coins that the sandbox created. */
  source?: TronTransaction;
}

export interface TronLedger extends Ledger {
  coin: 'TRX';
  accounts: TronAccounts;
  witnesses: Witness[];
  /** Every contract that can be called, by its address. */
  contracts: Map<string, Contract>;
  /** Throws if the chain has no such token contract. */
  tokenContract(address: string): TokenContract;
  /** Returns undefined if the address has no account on the chain yet. */
  account(address: string): TronAccount | undefined;
  blockId(height: number): string;
  records(address: string): TronRecord[];
  record(hash: string): TronRecord | undefined;
  inBlock(height: number): TronRecord[];
  /** Calls a contract without changing anything. */
  ask(from: string, contract: string, data: string): Outcome;
  /** Carries out a signed transaction and returns its id. Throws a `Refusal` if a node would refuse the transaction. */
  accept(transaction: TronTransaction): string;
}

/** Converts a TRON address to the form that smart contracts use: 20 bytes in hexadecimal. */
const contractForm = (address: string) => `0x${utils.address.toHex(address).slice(2)}`;

export function createTronLedger(world: SandboxWorld, startingCoins: boolean): TronLedger {
  const blocks = createBlocks(world, 'TRX', 74_500_000);
  const faucet = createFaucet(world, 'TRX', startingCoins);
  const payer = utils.address.fromHex(`41${faucet.payer.toString('hex')}`);
  const accounts = createTronAccounts(world.now);
  const witnesses = createWitnesses(world);
  const tokenContracts = new Map(
    (TOKENS.TRX ?? [])
      .filter(({ id }) => !isAsset(id))
      .map((token) => [
        token.id,
        token.id === TETHER_TOKEN_ADDRESS ? createToken(token, tetherEnergy) : createToken(token),
      ]),
  );
  const contracts = new Map<string, Contract>(tokenContracts);
  const execute = createTronContracts({ now: world.now, accounts, witnesses, contracts });
  const booked: TronRecord[] = [];

  function pay(address: string, { hash, token, amount, time }: Payment, block: number) {
    const account = accounts.open(address);
    account.created = Math.min(account.created, time);
    if (!token) account.balance += amount;
    else if (isAsset(token.id)) account.assets.set(token.id, (account.assets.get(token.id) ?? 0n) + amount);
    else tokenContracts.get(token.id)?.mint(contractForm(address), amount);
    const record = { hash: hash.toString('hex'), token, amount, from: [payer], to: [address], time, block };
    booked.push({ ...record, kind: 'transfer', fee: 0n, resources: { bandwidth: token ? 345 : 268, energy: 0 } });
  }

  function lookUp(address: string): TronAccount | undefined {
    if (!utils.address.isAddress(address))
      throw new Refusal(`class java.lang.IllegalArgumentException : INVALID address`);
    for (const payment of faucet.welcome(address)) pay(address, payment, blocks.at(payment.time));
    return accounts.find(address);
  }

  const blockId = (height: number) => height.toString(16).padStart(16, '0') + blocks.hash(height).slice(16);

  function checkPlace({ content }: TronTransaction) {
    const { expiration, ref_block_bytes, ref_block_hash } = content;
    if (expiration <= world.now() || expiration > world.now() + LONGEST_LIFE) {
      const times = `transaction expiration time is ${expiration}, but headBlockTime is ${world.now()}`;
      throw new Refusal(`Transaction expiration, ${times}`, 'TRANSACTION_EXPIRATION_ERROR');
    }
    const head = blocks.height();
    const height = head - ((head - Number.parseInt(ref_block_bytes, 16)) & 0xffff);
    if (blockId(height).slice(16, 32) !== ref_block_hash.toLowerCase()) {
      throw new Refusal('Tapos failed, different block hash.', 'TAPOS_ERROR');
    }
  }

  /**
   * Pays for the size of a transaction: with bandwidth from frozen TRX, otherwise with the free daily bandwidth. If
   * neither is enough for all bytes, the account pays for all of them in TRX.
   */
  function payForBytes(account: TronAccount, size: number) {
    const kind = (['BANDWIDTH', 'free'] as const).find((one) => accounts.left(account, one) >= size);
    const burned = kind ? 0n : BigInt(size * BYTE_PRICE);
    if (burned > account.balance) throw new Refusal('Account resource insufficient error.', 'BANDWITH_ERROR');
    return { burned, use: () => kind && accounts.use(account, kind, size) };
  }

  return {
    coin: 'TRX',
    blocks,
    accounts,
    witnesses,
    contracts,
    tokenContract(address) {
      const found = tokenContracts.get(address);
      if (!found) throw new Error(`There is no token ${address}`);
      return found;
    },
    account: lookUp,
    blockId,
    record: (id) => booked.find(({ hash }) => hash === id),
    inBlock: (height) => booked.filter(({ block }) => block === height),
    records(address) {
      lookUp(address);
      return booked.filter(({ from, to }) => from.includes(address) || to.includes(address));
    },
    balance(address, token) {
      const account = lookUp(address);
      if (!token) return account?.balance ?? 0n;
      return isAsset(token)
        ? (account?.assets.get(token) ?? 0n)
        : (tokenContracts.get(token)?.balanceOf(contractForm(address)) ?? 0n);
    },
    tokens(address) {
      const account = lookUp(address);
      return (TOKENS.TRX ?? []).flatMap((token) => {
        const contract = tokenContracts.get(token.id);
        const isKnown = contract ? contract.knows(contractForm(address)) : account?.assets.has(token.id);
        const balance = contract?.balanceOf(contractForm(address)) ?? account?.assets.get(token.id) ?? 0n;
        return isKnown ? [{ ...token, balance }] : [];
      });
    },
    fund: (address, amount, token) => pay(address, faucet.gift(amount, tokenToFund('TRX', token)), blocks.height()),
    ask(from, address, data) {
      const contract = contracts.get(address);
      if (!contract) throw new Refusal('No contract or not a valid smart contract');
      return contract.call({ from: contractForm(from), value: 0n, data });
    },
    accept(transaction) {
      const { id, contract, size } = transaction;
      checkPlace(transaction);
      checkSignature(transaction);
      if (booked.some(({ hash }) => hash === id)) throw new Refusal('Dup transaction.', 'DUP_TRANSACTION_ERROR');
      const address = utils.address.fromHex(contract.owner_address);
      const account = accounts.find(address);
      if (!account) throw new Refusal(`account [${address}] does not exist`, 'CONTRACT_VALIDATE_ERROR');

      const bytes = payForBytes(account, size);
      const effect = execute(account, transaction, account.balance - bytes.burned);
      account.balance -= bytes.burned + effect.burned;
      bytes.use();
      const resources = { bandwidth: bytes.burned ? 0 : size, energy: effect.energy };
      const fee = bytes.burned + effect.burned;
      const place = { time: world.now(), block: blocks.next() };
      booked.push({
        hash: id,
        from: [address],
        ...effect.record,
        fee,
        resources,
        ...place,
        effect,
        source: transaction,
      });
      return id;
    },
  };
}

const isAsset = (id: string) => /^\d+$/.test(id);
