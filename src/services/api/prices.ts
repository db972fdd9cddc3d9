/** The client for the price back end: prices of assets, and exchange rates between currencies. */
import { requestJson } from '@wallet-sdk/http';
import { BigNumber } from 'bignumber.js';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { logError } from '@/config/logging';
import { setting } from '@/config/settings';
import { parsePriceChange } from '@/utils/amounts';

/**
 * Everything is optional because two kinds of requests share this type: asset prices read
 * `AverageCurrencyPrice` and `Exchanges`, exchange rates read `CurrencyPrice`.
 */
interface CoinStats {
  AverageCurrencyPrice?: number;
  Exchanges?: { volume?: number; PriceVariation?: number }[] | null;
  CurrencyPrice?: number;
}

export interface AssetPrice {
  assetId: string;
  price: number;
  /** In percent. */
  priceChange: number | null;
}

/**
 * The parameters are capitalised because their names become the keys of the request's body.
 */
const coinStats = (ID: string, Name: string, Currency: string) =>
  requestJson<CoinStats>(`${setting('PELORA_PRICES_API')}/coinstats`, { body: { ID, Name, Currency } });

/** Resolves with undefined if the back end has no price for the asset. */
export async function fetchAssetPriceData(
  assetId: string,
  name: string,
  currency: string = DEFAULT_CURRENCY,
): Promise<AssetPrice | undefined> {
  // Without an id or a name no request is sent.
  if (!assetId || !name) return undefined;
  try {
    const { AverageCurrencyPrice: price, Exchanges } = await coinStats(assetId, name, currency);
    if (typeof price !== 'number') return undefined;
    const [smallest] = [...(Exchanges ?? [])].sort((one, other) => (one.volume ?? 0) - (other.volume ?? 0));
    // Turns a fraction into percent, so 0.07 becomes "7". Plain floating-point multiplication
    // would give 7.000000000000001.
    const percent = new BigNumber(smallest?.PriceVariation ?? 0).times(100).toString();
    return { assetId, price, priceChange: parsePriceChange(percent, price) };
  } catch (error) {
    logError('zel_fetchAssetPriceData_error', error);
    throw error;
  }
}

/** Returns the price of one US dollar in the currency. @public */
export async function dolarToCurrency(currency: string): Promise<number> {
  try {
    // The rate of USDT stands for that of the dollar. It is looked up by name, with an empty id.
    const { CurrencyPrice } = await coinStats('', 'USDT', currency);
    // A rate of 0 is refused as well, because `convertAmountBetweenCurrencies` divides by the
    // result.
    if (!CurrencyPrice) throw new Error(`Something is wrong with the USD price for ${currency}`);
    return CurrencyPrice;
  } catch (error) {
    logError('zel_dolarToCurrency_error', error);
    throw error;
  }
}

/**
 * Converts by way of the dollar. With rates of 0.8 for the source and 150 for the target, 10
 * becomes 10 / 0.8 = 12.5 dollars and then 1875. The second request is skipped if the target is
 * the default currency.
 */
export async function convertAmountBetweenCurrencies(amount: number | string, source: string, target: string) {
  try {
    const dollars = new BigNumber(amount).div(await dolarToCurrency(source));
    const converted = target === DEFAULT_CURRENCY ? dollars : dollars.times(await dolarToCurrency(target));
    return { convertedCurrencyAmount: converted.toNumber() };
  } catch (error) {
    logError('convertAmountBetweenCurrencies', error);
    throw error;
  }
}
