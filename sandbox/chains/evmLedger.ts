/** The ledger of ETH and BSC: accounts with their nonces, and pending transactions. */
import { getAddress, getBytes, Transaction } from 'ethers';
import type { TickerOf } from '../../wallet-sdk/coins.ts';
import type { SandboxWorld } from '../types.ts';
import { createBlocks } from './blocks.ts';
import { CODED_ACCOUNT, createToken, type Outcome, type TokenContract, type TokenTransfer } from './contracts.ts';
import { createFaucet, type Payment } from './faucet.ts';
import type { ChainRecord, Ledger } from './records.ts';
import { Refusal } from './refusal.ts';
import { TOKENS, tokenToFund } from './tokens.ts';

const GWEI = 1_000_000_000n;

/** Gas prices are in wei per unit of gas. */
export const EVM_COINS = {
  ETH: { chainId: 1n, tokenType: 'ERC20', lowestGasPrice: GWEI, advisedGasPrice: 3n * GWEI, height: 23_200_000 },
  BSC: { chainId: 56n, tokenType: 'BEP20', lowestGasPrice: GWEI, advisedGasPrice: 3n * GWEI, height: 58_000_000 },
} satisfies Record<TickerOf<'evm'>, object>;
export type EvmTicker = keyof typeof EVM_COINS;

const HIGHEST_GAS = 2n ** 24n;

/** An account with code that accepts coins from everybody. Payments to it need more gas than a plain transfer. */
export const CODED_ADDRESS = '0x00000000000000000000000000000000C0DED000';

export interface EvmTransaction {
  id: string;
  from: string;
  to: string;
  value: bigint;
  data: string;
  nonce: number;
  gasPrice: bigint;
  gasLimit: bigint;
  time: number;
  /**
   * Height of the block that contains the transaction. For a pending transaction, the block that will probably contain
   * it.
   */
  block: number;
  /** Effects of the contract call, as simulated when the transaction arrived. */
  outcome?: Pick<Outcome, 'transfers' | 'method' | 'values'>;
  /** Undefined while the transaction is pending. */
  gasUsed?: bigint;
  failed?: boolean;
}

interface Account {
  balance: bigint;
  nonce: number;
}

export interface EvmLedger extends Ledger {
  coin: EvmTicker;
  /** Returns the balance in wei and the next nonce, both without pending transactions. */
  account(address: string): Account;
  /**
   * Returns how pending transactions will change the balance: amounts received, less amounts sent and the highest
   * possible gas cost.
   */
  pending(address: string, token?: string): bigint;
  contracts: Map<string, TokenContract>;
  /** Returns the address's transactions, first the mined ones, then the pending ones. */
  transactions(address: string): EvmTransaction[];
  find(id: string): EvmTransaction | undefined;
  /** Returns the gas that a transaction needs before any contract code runs. */
  minGas(data: string): bigint;
  /**
   * Checks a signed transaction, given in hexadecimal, adds it to the pending ones and returns its id. Throws a
   * `Refusal` if a node would refuse it.
   */
  accept(hex: string): string;
}

export const transfersOf = ({ outcome, failed }: EvmTransaction): TokenTransfer[] =>
  failed ? [] : (outcome?.transfers ?? []);

export function createEvmLedger(world: SandboxWorld, coin: EvmTicker, startingCoins: boolean): EvmLedger {
  const { chainId, lowestGasPrice, advisedGasPrice, height } = EVM_COINS[coin];
  const blocks = createBlocks(world, coin, height);
  const faucet = createFaucet(world, coin, startingCoins);
  const payer = getAddress(`0x${faucet.payer.toString('hex')}`);
  const contracts = new Map((TOKENS[coin] ?? []).map((token) => [getAddress(token.id), createToken(token)]));
  const codeAt = (address: string) => (address === CODED_ADDRESS ? CODED_ACCOUNT : contracts.get(address));
  const accounts = new Map<string, Account>();
  const mined: EvmTransaction[] = [];
  let waiting: EvmTransaction[] = [];

  function accountOf(address: string): Account {
    const account = accounts.get(address) ?? { balance: 0n, nonce: 0 };
    accounts.set(address, account);
    return account;
  }

  function pay(address: string, { hash, token, amount, time }: Payment, block: number) {
    const contract = token && contracts.get(getAddress(token.id));
    if (contract) contract.mint(address, amount);
    else accountOf(address).balance += amount;
    mined.push({
      id: `0x${hash.toString('hex')}`,
      from: payer,
      to: token ? getAddress(token.id) : address,
      value: token ? 0n : amount,
      data: '0x',
      nonce: mined.length,
      gasPrice: advisedGasPrice,
      gasLimit: 90_000n,
      gasUsed: token ? 40_000n : 21_000n,
      time,
      block,
      outcome: token && { transfers: [{ token, from: payer, to: address, amount }], method: '', values: [] },
    });
  }

  function lookUp(text: string): string {
    mineDue();
    const address = readAddress(text);
    for (const payment of faucet.welcome(address)) pay(address, payment, blocks.at(payment.time));
    return address;
  }

  /**
   * Mines the pending transactions whose block has been reached. Transactions of the same sender are mined in the order
   * of their nonces.
   */
  function mineDue() {
    const isDue = ({ block, from, nonce }: EvmTransaction) =>
      block <= blocks.height() && nonce === accountOf(from).nonce;
    for (let next = waiting.find(isDue); next; next = waiting.find(isDue)) {
      const transaction = next;
      waiting = waiting.filter((one) => one !== transaction);
      execute(transaction);
      mined.push(transaction);
    }
    // The remaining transactions wait for a transaction with an earlier nonce, so they can be mined in the next block
    // at the earliest.
    for (const one of waiting) one.block = Math.max(one.block, blocks.height() + 1);
  }

  function execute(transaction: EvmTransaction) {
    const { from, to, value, data, gasPrice, gasLimit } = transaction;
    const contract = codeAt(to);
    transaction.gasUsed = intrinsicGas(data);
    try {
      const outcome = contract?.call({ from, value, data });
      transaction.gasUsed += BigInt(outcome?.gas ?? 0);
      if (transaction.gasUsed > gasLimit) {
        transaction.gasUsed = gasLimit;
        throw new Error('out of gas');
      }
      outcome?.apply();
      accountOf(to).balance += value;
      accountOf(from).balance -= value;
    } catch {
      transaction.failed = true;
    }
    accountOf(from).balance -= transaction.gasUsed * gasPrice;
    accountOf(from).nonce += 1;
  }

  function find(id: string) {
    mineDue();
    return [...waiting, ...mined].find((one) => one.id === id.toLowerCase());
  }

  function transactionsOf(address: string) {
    const involves = (transaction: EvmTransaction) =>
      [transaction, ...transfersOf(transaction)].some(({ from, to }) => from === address || to === address);
    return [...mined, ...waiting].filter(involves);
  }

  function check(transaction: EvmTransaction) {
    const { from, nonce, gasPrice, gasLimit, data } = transaction;
    const account = accountOf(from);
    if (nonce < account.nonce) throw new Refusal(`nonce too low: next nonce ${account.nonce}, tx nonce ${nonce}`);
    if (gasLimit > HIGHEST_GAS) {
      throw new Refusal(`transaction gas limit too high (cap: ${HIGHEST_GAS}, tx: ${gasLimit})`);
    }
    const minGas = intrinsicGas(data);
    if (gasLimit < minGas) throw new Refusal(`intrinsic gas too low: gas ${gasLimit}, minimum needed ${minGas}`);
    if (gasPrice < lowestGasPrice) throw new Refusal('transaction underpriced');

    const others = waiting.filter((one) => one.from === from && one.nonce !== nonce);
    const cost = [transaction, ...others].reduce((sum, one) => sum + one.value + one.gasLimit * one.gasPrice, 0n);
    if (cost > account.balance) {
      throw new Refusal(`insufficient funds for gas * price + value: balance ${account.balance}, tx cost ${cost}`);
    }
    const replaced = waiting.find((one) => one.from === from && one.nonce === nonce);
    if (replaced && gasPrice * 10n < replaced.gasPrice * 11n) {
      throw new Refusal('replacement transaction underpriced');
    }
    waiting = waiting.filter((one) => one !== replaced);
  }

  function simulate({ from, to, value, data }: EvmTransaction) {
    try {
      return codeAt(to)?.call({ from, value, data });
    } catch {
      // The call would fail now. Nodes accept the transaction anyway, and it fails when it is mined.
    }
  }

  function pending(address: string, token?: string): bigint {
    const changes = waiting.flatMap((transaction) => {
      const { from, to, value, gasLimit, gasPrice } = transaction;
      if (token)
        return transfersOf(transaction).filter((transfer) => transfer.token.id.toLowerCase() === token.toLowerCase());
      return [
        { from, to, amount: value },
        { from, to: '', amount: gasLimit * gasPrice },
      ];
    });
    return changes.reduce(
      (sum, { from, to, amount }) => sum + (to === address ? amount : 0n) - (from === address ? amount : 0n),
      0n,
    );
  }

  function describe(transaction: EvmTransaction): ChainRecord {
    const { id, from, to, value, data, nonce, gasPrice, gasLimit, gasUsed, outcome, failed, time, block } = transaction;
    const [transfer] = transfersOf(transaction);
    return {
      hash: id,
      kind: transfer || data === '0x' ? 'transfer' : 'contract',
      token: transfer?.token,
      amount: transfer?.amount ?? value,
      from: [transfer?.from ?? from],
      to: [transfer?.to ?? to],
      fee: (gasUsed ?? gasLimit) * gasPrice,
      time,
      block,
      failed,
      gas: { nonce, limit: gasLimit, used: gasUsed ?? 0n, price: gasPrice },
      call: outcome?.method ? { method: outcome.method, values: outcome.values } : undefined,
    };
  }

  return {
    coin,
    blocks,
    contracts,
    account: (address) => accountOf(lookUp(address)),
    transactions: (address) => transactionsOf(lookUp(address)),
    find,
    minGas: intrinsicGas,
    record(hash) {
      const found = find(hash);
      return found && describe(found);
    },
    balance(text, token) {
      const address = lookUp(text);
      const held = token ? contracts.get(getAddress(token))?.balanceOf(address) : accountOf(address).balance;
      return (held ?? 0n) + pending(address, token);
    },
    pending: (address, token) => pending(lookUp(address), token),
    tokens(text) {
      const address = lookUp(text);
      const known = [...contracts.values()].filter((contract) => contract.knows(address));
      return known.map(({ token, balanceOf }) => ({ ...token, balance: balanceOf(address) }));
    },
    records: (address) => transactionsOf(lookUp(address)).map(describe),
    fund: (text, amount, token) =>
      pay(readAddress(text), faucet.gift(amount, tokenToFund(coin, token)), blocks.height()),
    lose() {
      mineDue();
      waiting = [];
    },
    accept(hex) {
      mineDue();
      const transaction = decode(hex, chainId);
      const { hash: id, to, value, data, nonce, gasPrice, maxFeePerGas, gasLimit } = transaction;
      if (!id || !to) throw new Refusal('contracts cannot be created here');
      if (waiting.some((one) => one.id === id)) throw new Refusal('already known');
      const arrived: EvmTransaction = {
        id,
        from: senderOf(transaction),
        to,
        value,
        data,
        nonce,
        gasPrice: gasPrice ?? maxFeePerGas ?? 0n,
        gasLimit,
        time: world.now(),
        block: blocks.next(),
      };
      check(arrived);
      waiting.push({ ...arrived, outcome: simulate(arrived) });
      return id;
    },
  };
}

function readAddress(text: string): string {
  try {
    return getAddress(text.startsWith('0x') ? text : '');
  } catch {
    throw new Refusal(`Invalid address, '${text}'`);
  }
}

/** Returns the sender. Throws a `Refusal` if no key could have made the signature. */
function senderOf(transaction: Transaction): string {
  try {
    if (transaction.from) return transaction.from;
  } catch {}
  throw new Refusal('invalid sender');
}

function decode(hex: string, chainId: bigint): Transaction {
  if (!hex.startsWith('0x')) {
    throw new Refusal('invalid argument 0: json: cannot unmarshal hex string without 0x prefix into Go value');
  }
  let transaction: Transaction;
  try {
    transaction = Transaction.from(hex);
  } catch {
    throw new Refusal('rlp: the transaction cannot be decoded');
  }
  if (transaction.serialized !== hex.toLowerCase()) throw new Refusal('rlp: non-canonical encoding');
  if (transaction.chainId === 0n) throw new Refusal('only replay-protected (EIP-155) transactions allowed over RPC');
  if (transaction.chainId !== chainId) {
    throw new Refusal(`invalid chain id for signer: have ${transaction.chainId} want ${chainId}`);
  }
  if (!transaction.to) throw new Refusal('contract creation is not supported');
  return transaction;
}

/**
 * Returns the gas that a transaction needs before any contract code runs: a fixed amount, and some for each byte of
 * data.
 */
const intrinsicGas = (data: string) => getBytes(data).reduce((gas, byte) => gas + (byte === 0 ? 4n : 16n), 21_000n);
