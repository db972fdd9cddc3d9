/**
 * The representatives (witnesses) that TRON's accounts can vote for: two that the wallet knows by address, and others
 * generated from the seed.
 */
import { utils } from 'tronweb';
import { SYSTEM_ADDRESS, ZEL_SR_ADDRESS } from '../../src/config/tokens.ts';
import type { SandboxWorld } from '../types.ts';

/**
 * Ten first words and four second words give 40 different names, so the list has 42 witnesses in
 * total.
 */
const FIRST = 'amber birch cobalt delta ember fjord granite harbor indigo juniper'.split(' ');
const SECOND = 'nodes staking chain blocks'.split(' ');

export interface Witness {
  address: string;
  url: string;
  votes: number;
}

export function createWitnesses(world: SandboxWorld): Witness[] {
  // Each generated witness draws 20 numbers for its address and then one for its votes. Another
  // order, or a new word in the middle, changes the witnesses that follow.
  const random = world.random('TRX/witnesses');
  const address = () => {
    const bytes = Array.from({ length: 20 }, () => Math.floor(random() * 256));
    // 41 is the prefix byte of TRON's addresses.
    return utils.address.fromHex(`41${Buffer.from(bytes).toString('hex')}`);
  };
  // A draw of 0.5 gives 470,000,000 votes.
  const votes = () => Math.floor(20_000_000 + random() * 900_000_000);
  return [
    { address: ZEL_SR_ADDRESS, url: 'https://pelora.example', votes: 640_000_000 },
    { address: SYSTEM_ADDRESS, url: 'https://corvane.example', votes: 210_000_000 },
    ...FIRST.flatMap((first) =>
      SECOND.map((second) => ({ address: address(), url: `https://${first}-${second}.example`, votes: votes() })),
    ),
  ];
}
