/**
 * Lists every back end of the sandbox. To add a back end, write a file or folder for it beside this file, and add a
 * line to the list below.
 */
import type { Chains } from './chains/index.ts';
import { createCms } from './cms/index.ts';
import type { Exchange } from './exchange.ts';
import { createIcons } from './icons.ts';
import { createMarket } from './market/market.ts';
import { createPriceBackEnds } from './prices.ts';
import { createPush } from './push.ts';
import { createReferral } from './referral.ts';
import { addRuxSwap } from './ruxSwap.ts';
import { createSimplex } from './simplex.ts';
import { createSwap, createSwapPrices } from './swap.ts';
import { type BackEnd, Reply, type SandboxWorld } from './types.ts';
import { createVip } from './vip.ts';
import { createWallet } from './wallet/index.ts';
import { createTronTransactions } from './wallet/tronTransactions.ts';
import { showPlaceholder } from './webPage.ts';
import { createZelStaking } from './zelStaking.ts';

/**
 * Creates the shared market and passes it to each back end that deals in prices, so that they all
 * quote from the same source. A second market for one of them could make the prices in the wallet
 * disagree.
 */
export function createBackEnds(world: SandboxWorld, chains: Chains, exchange: Exchange): BackEnd[] {
  const market = createMarket(world);
  // Has no entry in the list below, because it works on `chains` itself instead of returning a
  // back end.
  addRuxSwap(chains, market);
  // `chains` and the price services contribute several back ends each, hence the spreads. The two
  // written inline need no state: `/log` accepts entries and drops them with an empty 204, and
  // `/elsewhere` answers any path with a placeholder.
  return [
    ...chains.backEnds,
    createCms(world),
    createWallet(chains, market, exchange),
    createTronTransactions(chains),
    ...createPriceBackEnds(market),
    createSwapPrices(market),
    createSwap(world, chains, market, exchange),
    createVip(chains),
    createSimplex(world, chains, market),
    createZelStaking(world, chains),
    createIcons(),
    createReferral(),
    createPush(),
    { prefix: '/log', routes: { 'POST /': () => new Reply(204) } },
    { prefix: '/elsewhere', routes: { 'GET /*site': showPlaceholder } },
  ];
}
