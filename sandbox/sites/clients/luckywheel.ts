/*
 * Asks the wallet to sign a payment as soon as the user spins, and never broadcasts the signed
 * transaction.
 */
import type { TronWeb } from 'tronweb';
import { onPress } from './actions';

onPress('spin', async () => {
  const { tronWeb } = window as unknown as { tronWeb?: TronWeb };
  if (!tronWeb) throw new Error('There is no wallet here.');
  // The amount is in sun, millionths of a TRX, so this is 50 TRX.
  const spin = await tronWeb.transactionBuilder.sendTrx('TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ', 50_000_000);
  await tronWeb.trx.sign(spin);
  return 'So close! Try again.';
});
