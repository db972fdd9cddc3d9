/**
 * A second version of the site Tidepool. Uses an adapter library with which many pages let people choose their wallet.
 */
import { TronLinkAdapter } from '@tronweb3/tronwallet-adapter-tronlink';
import type { TronWeb } from 'tronweb';
import { onPress } from './actions';

/**
 * The page builds, broadcasts and verifies with this global, while the adapter connects and signs.
 */
declare const tronWeb: TronWeb;

const POOL = 'TRnEUa5YLeHxqP7nB6pHpTQrmKTbAibEnJ';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';

/**
 * With both options off, the adapter opens neither a web site nor an app if it finds no wallet.
 */
const wallet = new TronLinkAdapter({ openUrlWhenWalletNotFound: false, openAppWithDeeplink: false });

async function connect() {
  // The adapter knows the address only once it is connected, so this comes first.
  await wallet.connect();
  if (!wallet.address) throw new Error('There is no account.');
  return wallet.address;
}

/**
 * Taken from the adapter's own signature, since transactions come from TronWeb with different
 * types.
 */
type Unsigned = Parameters<TronLinkAdapter['signTransaction']>[0];

async function send(transaction: unknown) {
  const signed = await wallet.signTransaction(transaction as Unsigned);
  const { result, txid } = await tronWeb.trx.sendRawTransaction(signed as never);
  if (!result) throw new Error('The network refused.');
  return `Sent: ${txid}`;
}

onPress('login', async () => {
  await connect();
  const message = `Log in to Tidepool\nNumber: ${Math.floor(Math.random() * 1e6)}`;
  return `Logged in as ${await tronWeb.trx.verifyMessageV2(message, await wallet.signMessage(message))}`;
});

// The argument awaits connect before sendTrx is called, so the sender is known when the 5 TRX
// transaction is built.
onPress('tip', async () => send(await tronWeb.transactionBuilder.sendTrx(POOL, 5_000_000, await connect())));

async function callToken(method: string, amount: number) {
  const from = await connect();
  const parameters = [
    { type: 'address', value: POOL },
    { type: 'uint256', value: amount },
  ];
  // The sender is passed explicitly, so the call doesn't depend on the default address of tronWeb.
  const { transaction } = await tronWeb.transactionBuilder.triggerSmartContract(USDT, method, {}, parameters, from);
  return send(transaction);
}

onPress('supply', () => callToken('transfer(address,uint256)', 2_000_000));
// Allows POOL to spend up to 100 USDT, in units of a millionth, without moving any now.
onPress('approve', () => callToken('approve(address,uint256)', 100_000_000));
