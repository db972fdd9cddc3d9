/** Suggested fees for each coin at three speeds, as the swap back end reports them to the wallet. */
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

/**
 * Suggested fees by coin. The unit depends on the coin: base units per byte for Bitcoin and similar coins, gwei per
 * unit of gas for ETH and BSC, base units per transfer for XRP and BNB. TRX is missing, because its users can't choose
 * a fee.
 */
export const FEES: Partial<Record<Ticker, ReturnType<typeof fees>>> = {
  ...Object.fromEntries(Object.entries(UTXO_COINS).map(([coin, { advisedFee }]) => [coin, fees(advisedFee / 1000)])),
  ...Object.fromEntries(
    Object.entries(EVM_COINS).map(([coin, { advisedGasPrice }]) => [coin, fees(advisedGasPrice / GWEI)]),
  ),
  XRP: fees(LOWEST_FEE),
  // All transfers on the BNB Beacon Chain cost the same.
  BNB: fees(TRANSFER_FEE, 0),
};

/** Returns the standard fee as options for sending with the wallet SDK. */
export function feeOptions(coin: Ticker): SdkSendOptions {
  const fee = FEES[coin]?.standard ?? 0;
  if (coin in UTXO_COINS) return { satsPerBytes: fee };
  if (coin in EVM_COINS) return { gasPrice: String(BigInt(fee) * GWEI), gasLimit: '21000' };
  return coin === 'XRP' ? { fee } : {};
}
