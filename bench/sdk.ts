/**
 * Measures for each coin how long the wallet SDK needs to derive an address and to sign a transfer. Compares that with
 * the time of the elliptic-curve operations that no implementation can avoid. The two are measured in turn, so that the
 * ratios hold on any machine.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { startSandbox } from '../sandbox/index.ts';
import { derivationPath } from '../wallet-sdk/addresses/index.ts';
import { createChains } from '../wallet-sdk/chains.ts';
import { COIN, type Ticker } from '../wallet-sdk/coins.ts';
import { createJsonRequest } from '../wallet-sdk/http.ts';
import { addressOf } from '../wallet-sdk/keystore/accounts.ts';
import { derivePrivateKey } from '../wallet-sdk/keystore/derivation.ts';
import { nodesOf } from '../wallet-sdk/testWallet.ts';
import { median } from './parts/measures.ts';

const ROUNDS = 300;
const SEED = new Uint8Array(64).fill(7);
const DIGEST = new Uint8Array(32).fill(9);
const OPTIONS = { satsPerBytes: 2000, gasPrice: '20000000000', gasLimit: '21000', fee: 12 };

/**
 * Returns the median time of each task in milliseconds. The tasks take turns, so that a busy moment of the machine
 * affects all of them.
 */
function measure(tasks: (() => unknown)[]): number[] {
  const times = tasks.map((): number[] => []);
  for (let round = 0; round < ROUNDS; round++) {
    tasks.forEach((task, place) => {
      const start = performance.now();
      task();
      times[place]?.push(performance.now() - start);
    });
  }
  return times.map(median);
}

const sandbox = await startSandbox({ startingCoins: false });
const chains = createChains(nodesOf(sandbox.url), createJsonRequest(fetch), () => ({ sent: () => [], lost: () => [] }));

console.log('Milliseconds, and how many times the bare curve operations\n');
for (const ticker of Object.keys(COIN) as Ticker[]) {
  const coin = COIN[ticker];
  const path = derivationPath(coin, 0);
  const key = derivePrivateKey(SEED, path);
  const address = addressOf(coin, key);
  const amount = 10n ** BigInt(DECIMALS[ticker]) * 20n;
  sandbox.chains.fund(ticker, address, 3n * amount);
  sandbox.chains.mine();
  const { rawTX } = await chains[coin].build({ from: address, to: address, amount, options: OPTIONS });

  // The elliptic-curve operations that no implementation can avoid. An address needs one public key for each step of
  // its path that isn't hardened, and one for the address itself. A signature needs one public key, except on TRON.
  //
  // If a coin's fee depends on the size of the transaction, the SDK repeats the signature until it has the usual
  // length. That takes two attempts on average, so the ratio is higher for these coins.
  const publicKeys = path.split('/').filter((step) => !step.endsWith("'")).length + 1;
  const [derive = 0, bareKeys = 1, sign = 0, bareSign = 1] = measure([
    () => addressOf(coin, derivePrivateKey(SEED, path)),
    () => Array.from({ length: publicKeys }, () => secp256k1.getPublicKey(key)),
    () => chains[coin].sign(rawTX, key),
    () => (coin === COIN.TRX || secp256k1.getPublicKey(key)) && secp256k1.sign(DIGEST, key, { prehash: false }),
  ]);
  const row = [derive, derive / bareKeys, sign, sign / bareSign].map((value) => value.toFixed(2).padStart(6));
  console.log(`${ticker.padEnd(5)} address ${row[0]} ms ×${row[1]}    signature ${row[2]} ms ×${row[3]}`);
}
await sandbox.close();
