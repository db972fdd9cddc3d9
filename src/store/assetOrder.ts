/** Sorts assets for the home and balance screens, and groups them by chain. */

import { COIN, type CoinId } from '@wallet-sdk/coins';
import { TOKEN_TICKERS, type TokenTicker } from '@/config/coins';
import { type TextKey, t } from '@/i18n/translator';
import { isMainToken } from '@/utils/assets';

interface OrderedRow {
  id: string;
  abbr: string;
  family: CoinId;
  totalPrice: number;
  amount: number;
}

export const orderAssets = <Row extends OrderedRow>(rows: readonly Row[], order: string): readonly Row[] => {
  switch (order) {
    case 'NAME':
      return [...rows].sort((one, other) => (one.abbr < other.abbr ? -1 : Number(one.abbr > other.abbr)));
    case 'AMOUNT':
      return [...rows].sort((one, other) => other.totalPrice - one.totalPrice);
    case 'RELEVANCE':
      return [...rows].sort((one, other) => other.amount - one.amount);
    default:
      return rows;
  }
};

/** Returns the tokens of a chain, without the chain's main coin. */
export const assetByFamily = <Row extends OrderedRow>(family: number | string, rows: readonly Row[]): Row[] =>
  rows.filter((row) => row.family === Number(family) && String(row.id) !== String(family));

export interface AssetSection<Row> {
  familyId: CoinId;
  title: string;
  data: Row[];
}

const titleOf = (ticker: TokenTicker): TextKey => `portfolio.${ticker.toLowerCase() as Lowercase<TokenTicker>}Tokens`;

export const assetSectionByFamily = <Row extends OrderedRow>(rows: readonly Row[]): AssetSection<Row>[] =>
  TOKEN_TICKERS.map((ticker) => ({
    familyId: COIN[ticker],
    title: t(titleOf(ticker)),
    data: assetByFamily(COIN[ticker], rows),
  })).filter(({ data }) => data.length > 0);

/** Returns the main coins of all chains. Bitcoin comes first, and the others keep their order. */
export function mainAssets<Row extends OrderedRow>(rows: readonly Row[]): Row[] {
  const main = rows.filter(({ id }) => isMainToken(id));
  const isBitcoin = ({ id }: Row) => Number(id) === COIN.BTC;
  return [...main.filter(isBitcoin), ...main.filter((row) => !isBitcoin(row))];
}
