/** What a transfer of each coin costs at each speed, as the wallet asks for it. */
import type { Ticker } from '../wallet-sdk/coins.ts';
import type { SdkSendOptions } from '../wallet-sdk/types.ts';
import { TRANSFER_FEE } from './chains/bnbNode.ts';
import { EVM_COINS } from './chains/evmLedger.ts';
import { UTXO_COINS } from './chains/utxoCoins.ts';
import { LOWEST_FEE } from './chains/xrpLedger.ts';

const GWEI = 10n ** 9n;

const fees = (low: bigint | number, step = low) => ({
  low: Number(low),
  standard: Number(low) + Number(step),
  high: Number(low) + 2 * Number(step),
});

/** Base units for a byte, gwei, or base units for a transfer. Nobody chooses what TRX cost. */
export const FEES: Partial<Record<Ticker, ReturnType<typeof fees>>> = {
  ...Object.fromEntries(Object.entries(UTXO_COINS).map(([coin, { advisedFee }]) => [coin, fees(advisedFee / 1000)])),
  ...Object.fromEntries(
    Object.entries(EVM_COINS).map(([coin, { advisedGasPrice }]) => [coin, fees(advisedGasPrice / GWEI)]),
  ),
  XRP: fees(LOWEST_FEE),
  // Every transfer costs the same there.
  BNB: fees(TRANSFER_FEE, 0),
};

/** The standard fee as the wallet's library takes it. */
export function feeOptions(coin: Ticker): SdkSendOptions {
  const fee = FEES[coin]?.standard ?? 0;
  if (coin in UTXO_COINS) return { satsPerBytes: fee };
  if (coin in EVM_COINS) return { gasPrice: String(BigInt(fee) * GWEI), gasLimit: '21000' };
  return coin === 'XRP' ? { fee } : {};
}
