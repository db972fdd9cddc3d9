/** The contract on TRON that takes RUX and gives ZEL for it, at the market's rate. */
import { Interface } from 'ethers';
import { utils } from 'tronweb';
import { RUX_ADDRESS, SWAP_SMART_CONTRACT, ZEL_TOKEN_ADDRESS } from '../src/config/tokens.ts';
import type { Chains } from './chains/index.ts';
import type { Market } from './market/market.ts';

const ABI = new Interface(['function swap(uint256)', 'function transferFrom(address, address, uint256)']);
/**
 * TRON's hex addresses start with the byte 41. Replacing it with 0x gives the 20-byte form that
 * the ABI encoder takes.
 */
const CONTRACT = `0x${utils.address.toHex(SWAP_SMART_CONTRACT).slice(2)}`;
const ENERGY = 48_000;

export function addRuxSwap({ tron }: Chains, market: Market) {
  const rux = tron.tokenContract(RUX_ADDRESS);
  const zel = tron.tokenContract(ZEL_TOKEN_ADDRESS);
  tron.contracts.set(SWAP_SMART_CONTRACT, {
    name: 'RUX for ZEL',
    // Only works out the result; balances change when the returned `apply` runs.
    call({ from, value, data }) {
      const called = ABI.parseTransaction({ data });
      // Data that matches neither function parses to null and is rejected, as is any call that
      // sends TRX along.
      if (called?.name !== 'swap' || value !== 0n) throw new Error('execution reverted');
      const amount = called.args[0] as bigint;
      const transfer = ABI.encodeFunctionData('transferFrom', [from, CONTRACT, amount]);
      // Throws if the owner hasn't approved this contract for the amount.
      const taken = rux.call({ from: CONTRACT, value, data: transfer });
      // Both amounts are in the tokens' smallest units, rounded down. With RUX at 0.0019 and ZEL
      // at 0.011 dollars, 1,000,000 units give 172,727.
      const given = BigInt(Math.floor((Number(amount) * market.price('RUX')) / market.price('ZEL')));
      return {
        output: '0x',
        transfers: [...taken.transfers, { token: zel.token, from: CONTRACT, to: from, amount: given }],
        gas: ENERGY + taken.gas,
        method: called.signature,
        values: called.args.map(String),
        apply() {
          // Takes the RUX first, so a failure there leaves no ZEL minted.
          taken.apply();
          zel.mint(from, given);
        },
      };
    },
  });
}
