/**
 * The back ends for prices: the wallet's own price service, its price histories, and CoinGecko. All of them read the
 * same simulated market.
 */
import { createGraphql } from './graphql.ts';
import { ASSETS, findAsset } from './market/assets.ts';
import { DAY, type Market, rateOf } from './market/market.ts';
import { RATES } from './market/rates.ts';
import { type BackEnd, Reply, type SandboxRequest } from './types.ts';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;

/** The service for an asset's current price, in any display currency. */
const createPrices = (market: Market): BackEnd => ({
  prefix: '/prices',
  routes: {
    'POST /coinstats': ({ body }) => {
      const { ID, Name, Currency } = body as Record<'ID' | 'Name' | 'Currency', string>;
      const rate = rateOf(Currency);
      if (!rate) return new Reply(400, { error: `Unknown currency ${Currency}` });
      // The search covers all chains. If no asset has this id, the name from the request is used
      // as the symbol.
      const symbol = findAsset(ID)?.symbol ?? Name;
      const price = market.price(symbol);
      // An asset that isn't traded has price 0, and its reply holds only the currency's rate,
      // because spreading `false` adds nothing.
      return {
        CurrencyPrice: rate,
        ...(price > 0 && {
          AverageCurrencyPrice: price * rate,
          Exchanges: [{ volume: market.volume(symbol), PriceVariation: market.change(symbol) }],
        }),
      };
    },
  },
});

/**
 * Length times count gives the range: 30 candles of 2 minutes are an hour, 48 of 30 minutes a day,
 * and 56 of 3 hours a week.
 */
const RANGES: Record<string, [length: number, count: number]> = {
  '1h': [2 * MINUTE, 30],
  '1d': [30 * MINUTE, 48],
  '1w': [3 * HOUR, 56],
  '1m': [DAY, 30],
};

const createCurrencies = (market: Market) =>
  createGraphql(
    '/graphql/currencies',
    `type Candle { time: Float open: Float close: Float high: Float low: Float volume: Float }
     type Query { history(network: String!, id: String!, range: String!): [Candle] }`,
    {
      history({ id, range }: Record<'id' | 'range', string>) {
        const asset = findAsset(id);
        const candles = RANGES[range];
        // An unknown asset or range gives no list at all, which the schema allows because
        // `history` may be null.
        return asset && candles && market.candles(asset.symbol, ...candles);
      },
    },
  );

function createHistories(market: Market): BackEnd {
  const series =
    (length: number) =>
    ({ query }: SandboxRequest) => {
      // One candle more than the limit, because the last one is still in progress: `limit=10`
      // returns 11, and no limit returns 31.
      const count = query.has('allData') ? 2000 : Number(query.get('limit') ?? 30) + 1;
      const candles = market.candles(query.get('fsym') ?? '', length, count);
      // The market counts in milliseconds, but this reply gives times in seconds. Candles start at
      // whole minutes, so the division leaves no fraction.
      return { Response: 'Success', Data: candles.map((candle) => ({ ...candle, time: candle.time / 1000 })) };
    };
  return {
    prefix: '/price-history',
    routes: {
      'GET /price': ({ query }) => {
        const price = market.price(query.get('fsym') ?? '');
        const currencies = (query.get('tsyms') ?? '').split(',');
        // An unknown currency is reported with price 0 instead of failing the whole request, so
        // the other currencies still get their prices.
        return Object.fromEntries(currencies.map((currency) => [currency, price * (rateOf(currency) ?? 0)]));
      },
      'GET /histominute': series(MINUTE),
      'GET /histohour': series(HOUR),
      'GET /histoday': series(DAY),
    },
  };
}

function createCoinGecko(market: Market): BackEnd {
  /** CoinGecko's ids are coin names in lower case, with hyphens for spaces. */
  const find = (id?: string) => ASSETS.find(({ name }) => name.toLowerCase().replaceAll(' ', '-') === id)?.symbol;
  const unknown = new Reply(404, { error: 'coin not found' });
  return {
    prefix: '/coingecko/api/v3',
    routes: {
      'GET /coins/:id': ({ params: { id } }) => {
        const symbol = find(id);
        if (!symbol) return unknown;
        const marketCap = market.marketCap(symbol);
        // The market value is calculated once in dollars and then converted to every currency in
        // the table, with keys in lower case.
        const inCurrencies = Object.entries(RATES).map(([name, rate]) => [name.toLowerCase(), marketCap * rate]);
        return { id, symbol: symbol.toLowerCase(), market_data: { market_cap: Object.fromEntries(inCurrencies) } };
      },
      'GET /coins/:id/market_chart': ({ params: { id }, query }) => {
        const symbol = find(id);
        const rate = rateOf(query.get('vs_currency') ?? '');
        if (!symbol) return unknown;
        if (!rate) return new Reply(400, { error: 'invalid vs_currency' });
        // A missing value becomes 0 and a word becomes NaN; both fall back to one day.
        const days = Number(query.get('days')) || 1;
        // Longer ranges use coarser steps, which limits the number of points: 1 day gives 288
        // steps, 7 days give 168 and 365 days give 365.
        const length = days <= 1 ? 5 * MINUTE : days <= 90 ? HOUR : DAY;
        const count = Math.ceil((days * DAY) / length);
        // There is one more point than steps, so the series includes both ends: the oldest point
        // comes first and the last is the present moment.
        const times = Array.from({ length: count + 1 }, (_, index) => market.now() - (count - index) * length);
        return {
          prices: times.map((time) => [time, market.price(symbol, time) * rate]),
          total_volumes: times.map((time) => [time, market.volume(symbol, time) * rate]),
        };
      },
    },
  };
}

export const createPriceBackEnds = (market: Market): BackEnd[] => [
  createPrices(market),
  createCurrencies(market),
  createHistories(market),
  createCoinGecko(market),
];
