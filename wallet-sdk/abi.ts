/**
 * Encodes and reads contract calls on ETH, BSC and TRON. A call is the method's selector, followed by its parameters of
 * 32 bytes each.
 */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { bytesToHex, concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { baseUnits } from './amounts.ts';
import type { ContractParameter } from './types.ts';

/**
 * Encodes a contract call. `method` is a signature such as "approve(address,uint256)", and the parameters are in the
 * same order. `addressBytes` returns the 20 bytes of an address of the chain, and throws on any other text.
 */
export function encodeCall(
  method: string,
  parameters: ContractParameter[],
  addressBytes: (address: string) => Uint8Array,
): Uint8Array {
  const types = parameters.map((parameter) => Object.keys(parameter).join());
  const name = /^[A-Za-z_$][\w$]*/.exec(method)?.[0];
  if (!name || method !== `${name}(${types.join()})`) {
    throw new Error(`The parameters (${types.join()}) don't fit the contract method "${method}"`);
  }
  const words = parameters.map((parameter) => {
    const [[type, value] = []] = Object.entries(parameter);
    if (type === 'address') return concatBytes(new Uint8Array(12), addressBytes(String(value)));
    if (type === 'uint256') return hexToBytes(baseUnits(value, 'parameter').toString(16).padStart(64, '0'));
    throw new Error(`A contract parameter of type "${type}" is not supported`);
  });
  return concatBytes(selectorOf(method), ...words);
}

/**
 * Returns the selector of a contract method: the four bytes by which a call names the method. A selector doesn't
 * identify the method for certain, because anybody can find another signature with the same four bytes within minutes.
 */
export const selectorOf = (method: string) => keccak_256(utf8ToBytes(method)).subarray(0, 4);

/** Methods that move tokens out of an account, or allow others to do so, with the names of their parameters. */
const TOKEN_CALLS: Record<string, string[]> = {
  'transfer(address,uint256)': ['to', 'value'],
  'transferFrom(address,address,uint256)': ['from', 'to', 'value'],
  'safeTransferFrom(address,address,uint256)': ['from', 'to', 'value'],
  'approve(address,uint256)': ['spender', 'value'],
  'increaseAllowance(address,uint256)': ['spender', 'value'],
  'increaseApproval(address,uint256)': ['spender', 'value'],
  'decreaseAllowance(address,uint256)': ['spender', 'value'],
  'decreaseApproval(address,uint256)': ['spender', 'value'],
  'setApprovalForAll(address,bool)': ['operator', 'approved'],
};

export interface TokenCall {
  method: string;
  parameters: { name: string; value: Uint8Array | bigint | boolean }[];
}

/**
 * Decodes a contract call that moves tokens or allows others to do so. Returns undefined for any other call, or if
 * parameters are missing. An address is returned as its 20 bytes.
 */
export function readTokenCall(data: Uint8Array): TokenCall | undefined {
  const selector = bytesToHex(data.subarray(0, 4));
  const [method, names] = Object.entries(TOKEN_CALLS).find(([text]) => bytesToHex(selectorOf(text)) === selector) ?? [];
  if (!method || !names || data.length < 4 + names.length * 32) return undefined;
  const types = method.replace(/.*\(|\)/g, '').split(',');
  const parameters = names.map((name, place) => {
    const word = data.subarray(4 + place * 32, 36 + place * 32);
    const number = BigInt(`0x${bytesToHex(word)}`);
    // Contracts read only the last 20 bytes of an address parameter and ignore the 12 bytes before.
    const value = { address: word.subarray(12), bool: number !== 0n }[types[place] ?? ''] ?? number;
    return { name, value };
  });
  return { method, parameters };
}
