/**
 * Simulated smart contracts for ETH and BSC. TRON's contracts are called in the same way. Addresses are 20 bytes in
 * hexadecimal.
 */
import { Interface, type TransactionDescription } from 'ethers';
import type { Token } from './records.ts';

interface Call {
  from: string;
  value: bigint;
  data: string;
}

export interface TokenTransfer {
  token: Token;
  from: string;
  to: string;
  amount: bigint;
}

export interface Outcome {
  output: string;
  transfers: TokenTransfer[];
  /** Gas that the contract's code uses, without the base cost of the transaction. On TRON, this is energy. */
  gas: number;
  method: string;
  values: string[];
  /** Carries out the changes. Not called if a call only reads or is only simulated. */
  apply(): void;
}

export interface Contract {
  name: string;
  /** Returns what a call would do, but changes nothing until `apply`. Throws if the contract reverts. */
  call(call: Call): Outcome;
}

/**
 * An account with code that does nothing but accept coins. The code uses a little gas, so a payment to it needs more
 * than the 21,000 of a plain transfer.
 */
export const CODED_ACCOUNT: Contract = {
  name: 'Account',
  call({ data }) {
    if (data !== '0x') throw new Error('execution reverted');
    return { output: '0x', transfers: [], gas: 33, method: '', values: [], apply: () => {} };
  },
};

const TOKEN = new Interface([
  'function name() view returns (string)',
  'function symbol() view returns (string)',
  'function decimals() view returns (uint8)',
  'function balanceOf(address) view returns (uint256)',
  'function allowance(address, address) view returns (uint256)',
  'function transfer(address, uint256) returns (bool)',
  'function approve(address, uint256) returns (bool)',
  'function transferFrom(address, address, uint256) returns (bool)',
]);

const GAS: Record<string, number> = { approve: 22_000, transferFrom: 24_000 };
const transferGas = () => 18_000;

export interface TokenContract extends Contract {
  token: Token;
  balanceOf(owner: string): bigint;
  /** Whether the owner has ever held the token. */
  knows(owner: string): boolean;
  mint(owner: string, amount: bigint): void;
}

/**
 * Creates a token contract. `gasOf` returns the gas of a transfer, which can depend on whether the receiver already
 * holds the token.
 */
export function createToken(token: Token, gasOf: (isHolder: boolean) => number = transferGas): TokenContract {
  const balances = new Map<string, bigint>();
  const allowances = new Map<string, bigint>();
  const balanceOf = (owner: string) => balances.get(owner.toLowerCase()) ?? 0n;
  const add = (owner: string, amount: bigint) => void balances.set(owner.toLowerCase(), balanceOf(owner) + amount);
  const pair = (owner: string, spender: string) => `${owner}/${spender}`.toLowerCase();

  function move(from: string, to: string, amount: bigint) {
    if (balanceOf(from) < amount) throw new Error('transfer amount exceeds balance');
    const apply = () => {
      add(from, -amount);
      add(to, amount);
    };
    return { result: true, transfers: [{ token, from, to, amount }], apply };
  }

  const answer = (result: unknown) => ({ result, transfers: [], apply: () => {} });

  function run(sender: string, name: string, [first, second, third]: TransactionDescription['args']) {
    switch (name) {
      case 'balanceOf':
        return answer(balanceOf(first));
      case 'allowance':
        return answer(allowances.get(pair(first, second)) ?? 0n);
      case 'transfer':
        return move(sender, first, second);
      case 'approve':
        return { ...answer(true), apply: () => void allowances.set(pair(sender, first), second) };
      case 'transferFrom': {
        const allowed = allowances.get(pair(first, sender)) ?? 0n;
        if (allowed < third) throw new Error('transfer amount exceeds allowance');
        const moved = move(first, second, third);
        const apply = () => {
          allowances.set(pair(first, sender), allowed - third);
          moved.apply();
        };
        return { ...moved, apply };
      }
      default:
        return answer(token[name as 'name' | 'symbol' | 'decimals']);
    }
  }

  return {
    name: token.name,
    token,
    balanceOf,
    knows: (owner) => balances.has(owner.toLowerCase()),
    mint: add,
    call({ from, value, data }) {
      const called = TOKEN.parseTransaction({ data });
      if (!called || value > 0n) throw new Error('execution reverted');
      const { result, transfers, apply } = run(from, called.name, called.args);
      const gas = called.name === 'transfer' ? gasOf(balanceOf(called.args[0]) > 0n) : (GAS[called.name] ?? 1000);
      return {
        output: TOKEN.encodeFunctionResult(called.fragment, [result]),
        transfers,
        gas,
        method: called.signature,
        values: called.args.map(String),
        apply,
      };
    },
  };
}
