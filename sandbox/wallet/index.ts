/**
 * The wallet's own back end: transaction histories, portfolios and the token search. Its data comes from the sandbox's
 * chains.
 */
import { formatUnits } from 'ethers';
import type { PortfolioNetwork } from '../../src/services/api/networks.ts';
import { COIN, type Ticker, tickerOf } from '../../wallet-sdk/coins.ts';
import type { Chains } from '../chains/index.ts';
import { refusing } from '../chains/refusal.ts';
import type { Exchange } from '../exchange.ts';
import { ASSETS, type Asset, findAsset } from '../market/assets.ts';
import { type Market, rateOf } from '../market/market.ts';
import { type Answer, type BackEnd, Reply } from '../types.ts';
import { toTransaction } from './history.ts';

export function createWallet(chains: Chains, market: Market, { swapOf }: Exchange): BackEnd {
  /** Returns an address's balance in base units. Frozen TRX is included, because it still belongs to its owner. */
  function held({ coin, id, standard }: Asset, address: string): bigint {
    const frozen = id === String(COIN.TRX) ? (chains.tron.account(address)?.frozen ?? []) : [];
    return frozen.reduce((sum, { amount }) => sum + amount, chains.balance(coin, address, standard && id));
  }

  const portfolio: Answer = ({ body }) => {
    const { networks, currency } = body as { networks: PortfolioNetwork[]; currency: string };
    const rate = rateOf(currency);
    if (!rate) return new Reply(400, { error: `Unknown currency ${currency}` });

    const describe = (asset: Asset, addresses: string[]) => {
      const sum = addresses.reduce((total, address) => total + held(asset, address), 0n);
      const amount = Number(formatUnits(sum, asset.decimals));
      // The price is in the requested currency, although the field is called `priceUsd`.
      const priceUsd = market.price(asset.symbol) * rate;
      const priceVariation = 100 * market.change(asset.symbol);
      return { id: asset.id, amount, priceUsd, priceVariation, totalUsd: amount * priceUsd };
    };
    return {
      portfolio: networks.map(({ id, addresses, asset: ids }) => {
        const assets = ids.flatMap((one) => findAsset(one, tickerOf(id)) ?? []);
        return { id, snapshot: assets.map((asset) => describe(asset, addresses)) };
      }),
    };
  };

  const history: Answer = ({ params: { coin = '', address = '' }, query }) => {
    if (!(coin in COIN)) return new Reply(404, { error: `Unknown network ${coin}` });
    const ticker = coin as Ticker;
    const asset = query.get('assetId') ?? undefined;
    const { records, page, totalPages } = chains.history(ticker, address, {
      asset: asset === String(COIN[ticker]) ? ticker : asset,
      page: Math.max(1, Number(query.get('page'))),
      limit: Number(query.get('limit')) || 20,
    });
    return {
      transactions: records.map((record) => toTransaction(ticker, record, swapOf(record.hash))),
      currentPage: page,
      totalPages,
    };
  };

  const search: Answer = ({ query, origin }) => {
    const text = (query.get('query') ?? '').toLowerCase();
    const found = ASSETS.filter(
      ({ id, name, symbol }) => `${name} ${symbol}`.toLowerCase().includes(text) || id.toLowerCase() === text,
    );
    return {
      tokens: found.map(({ id, coin, name, symbol, decimals, standard = '' }) => ({
        id_token: id,
        blockchain_id: COIN[coin],
        token_type: standard,
        name,
        abbr: symbol,
        icon: `${origin}/icons/${coin}/${id.toLowerCase()}.png`,
        // Whether the wallet automatically shows this token when somebody receives it. Tokens that aren't `fixed` might
        // be spam, so they stay hidden unless they are in the wallet's own list. Here, only USDT is `fixed`.
        fixed: symbol === 'USDT',
        decimals,
        can_stake: id === String(COIN.TRX) || symbol === 'ZEL',
        can_freeze: id === String(COIN.TRX),
        can_vote: id === String(COIN.TRX),
      })),
    };
  };

  return {
    prefix: '/wallet',
    routes: {
      'GET /transactions/:coin/:address': refusing(history),
      'POST /portfolio': refusing(portfolio),
      'GET /tokens': search,
    },
  };
}
