/** Every back end of the sandbox. A new one is a folder here and a line in this list. */
import type { Chains } from './chains/index.ts';
import { createCms } from './cms/index.ts';
import type { BackEnd, SandboxWorld } from './types.ts';

export const createBackEnds = (world: SandboxWorld, chains: Chains): BackEnd[] => [
  ...chains.backEnds,
  createCms(world),
];
