/** Calls of contracts on ETH, BSC and TRON: the method's selector and its parameters, each in a word of 32 bytes. */
import { keccak_256 } from '@noble/hashes/sha3.js';
import { concatBytes, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { baseUnits } from './amounts.ts';
import type { ContractParameter } from './types.ts';

/**
 * `method` is a signature text such as "approve(address,uint256)"; the parameters come in its order.
 * `addressBytes` answers the 20 bytes of an address of the chain, and fails on any other text.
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
  return concatBytes(keccak_256(utf8ToBytes(method)).subarray(0, 4), ...words);
}
