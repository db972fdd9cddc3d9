/** Creates wallets for unit tests. Import this module after the test's sandbox has started. */
import { COIN, type Ticker } from '@wallet-sdk/coins';
import { COINS } from '@/config/coins';
import { getSecretsController } from './secretsController';

/**
 * Replaces the wallet with a new one that has an account for each of these coins, or for every coin if none is given.
 * No chain has a history of its accounts, so that tests don't depend on each other. Resolves with the addresses.
 */
export async function createNewWallet<Coin extends Ticker = Ticker>(
  pin: string,
  ...tickers: Coin[]
): Promise<Record<Coin, string>> {
  const controller = await getSecretsController();
  await controller.generate(pin);
  const addresses: Partial<Record<Ticker, string>> = {};
  for (const ticker of tickers.length > 0 ? tickers : COINS) {
    addresses[ticker] = (await controller.create(pin, COIN[ticker])).address;
  }
  return addresses as Record<Coin, string>;
}
