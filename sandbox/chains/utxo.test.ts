/*
 * Sends a signed transfer of each coin through the sandbox's HTTP API and checks what the node and
 * the ledger say about it. Other libraries build the transactions, bitcoinjs-lib for most coins
 * and libauth for Bitcoin Cash, so the ledger's checks face real signatures. Each test reads its
 * outputs and the previous transaction from the node, signs, submits damaged copies and then the
 * intact one. The order matters, because an accepted transfer spends the output that the damaged
 * copies need.
 */
import {
  encodeTransactionBCH,
  generateTransaction,
  hexToBin,
  walletTemplateP2pkhNonHd,
  walletTemplateToCompilerBCH,
} from '@bitauth/libauth';
import { Psbt, payments } from 'bitcoinjs-lib';
import * as secp256k1 from 'tiny-secp256k1';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../index.ts';
import { toAddress, toScript, UTXO_COINS, type UtxoRules, type UtxoTicker } from './utxoCoins.ts';

let sandbox: Sandbox;
// Each test gets its own sandbox with a fixed starting time, so no test sees another's spent
// outputs.
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1) });
});
afterEach(() => sandbox.close());

const key = new Uint8Array(32).fill(7);
const publicKey = secp256k1.pointFromScalar(key) as Uint8Array;
const signer = { publicKey, sign: (hash: Uint8Array) => secp256k1.sign(hash, key) };

/**
 * `previous` is the whole transaction that created `utxo`, in hexadecimal. Only `signTransfer`
 * needs it.
 */
interface Transfer {
  utxo: { txid: string; vout: number; value: string };
  previous: string;
  amount: bigint;
  to: string;
}

function signTransfer(rules: UtxoRules, { utxo, previous, amount, to }: Transfer): string {
  // A fee of 1,000,000 on about 110 virtual bytes is some 9,100 per byte. Above the library's
  // default limit of 5,000, `extractTransaction` would throw.
  const psbt = new Psbt({ network: rules.network, maximumFeeRate: 10_000 });
  psbt.addInput({ hash: utxo.txid, index: utxo.vout, nonWitnessUtxo: Buffer.from(previous, 'hex') });
  psbt.addOutput({ address: to, value: amount });
  return psbt.signAllInputs(signer).finalizeAllInputs().extractTransaction().toHex();
}

/**
 * The ledger demands a fork id in the signatures of Bitcoin Cash, so this coin is signed with
 * libauth.
 */
function signCashTransfer(rules: UtxoRules, { utxo, amount, to }: Transfer): string {
  const { scripts } = walletTemplateP2pkhNonHd;
  // Asks for an ECDSA signature, the kind that the ledger decodes and verifies.
  const unlock = { ...scripts.unlock, script: '<key.ecdsa_signature.all_outputs> <key.public_key>' };
  const unlockingBytecode = {
    compiler: walletTemplateToCompilerBCH({ ...walletTemplateP2pkhNonHd, scripts: { ...scripts, unlock } }),
    data: { keys: { privateKeys: { key } } },
    script: 'unlock',
    valueSatoshis: BigInt(utxo.value),
  };
  const outpoint = { outpointTransactionHash: hexToBin(utxo.txid), outpointIndex: utxo.vout };
  const result = generateTransaction({
    version: 2,
    locktime: 0,
    inputs: [{ ...outpoint, sequenceNumber: 0, unlockingBytecode }],
    outputs: [{ lockingBytecode: toScript(rules, to), valueSatoshis: amount }],
  });
  // libauth reports failures in its result instead of throwing.
  if (!result.success) throw new Error('libauth could not sign');
  return Buffer.from(encodeTransactionBCH(result.transaction)).toString('hex');
}

test.each(Object.keys(UTXO_COINS) as UtxoTicker[])(
  '%s: a signed transfer is accepted, and refused if any byte was changed',
  async (ticker) => {
    const rules: UtxoRules = UTXO_COINS[ticker];
    const node = `${sandbox.url}/node/${ticker.toLowerCase()}/api/v2`;
    const ask = async (path: string) => (await fetch(`${node}/${path}`)).json();
    const submit = (body: string) => fetch(`${node}/sendtx/`, { method: 'POST', body });
    const addressOf = (pubkey: Uint8Array) =>
      toAddress(rules, (rules.segwit ? payments.p2wpkh : payments.p2pkh)({ pubkey }).output as Uint8Array) as string;
    const address = addressOf(publicKey);
    const to = addressOf(secp256k1.pointFromScalar(new Uint8Array(32).fill(8)) as Uint8Array);

    const utxos = await ask(`utxo/${address}`);
    const total = utxos.reduce((sum: bigint, { value }: { value: string }) => sum + BigInt(value), 0n);
    expect(await ask(`address/${address}?details=tokenBalances`)).toMatchObject({
      balance: String(total),
      txs: utxos.length,
    });

    const [utxo] = utxos;
    const { hex: previous } = await ask(`tx/${utxo.txid}`);
    // There is no change output: whatever `amount` leaves of the input is the fee.
    const amount = BigInt(utxo.value) - 1_000_000n;
    const signed = (ticker === 'BCH' ? signCashTransfer : signTransfer)(rules, { utxo, previous, amount, to });

    const bytes = Buffer.from(signed, 'hex');
    // Flips the lowest bit of one byte at a time, for example 0x02 to 0x03. After the intact
    // transfer, copies could be refused merely because their input is taken, which would prove
    // nothing about the signature.
    for (let place = 0; place < bytes.length; place++) {
      const changed = Buffer.from(bytes);
      changed.writeUInt8(bytes.readUInt8(place) ^ 1, place);
      expect((await submit(changed.toString('hex'))).status, `byte ${place}`).toBe(400);
    }

    const { result: txid } = await (await submit(signed)).json();
    // While the transfer is pending, the confirmed balance stays the same and the full value of
    // the input counts as outgoing.
    expect(await ask(`address/${address}?details=tokenBalances`)).toMatchObject({
      balance: String(total),
      unconfirmedBalance: `-${utxo.value}`,
      unconfirmedTxs: 1,
    });
    // Gives the chain time to mine the transfer and one more block, hence the 2 confirmations
    // below.
    sandbox.clock.advance(10_000);
    expect(await ask(`tx/${txid}`)).toMatchObject({ txid, fees: '1000000', vout: [{ value: String(amount) }] });
    expect(sandbox.chains.balance(ticker, address)).toBe(total - BigInt(utxo.value));
    const { records } = sandbox.chains.history(ticker, to);
    expect(records[0]).toMatchObject({ hash: txid, amount, from: [address], to: [to], confirmations: 2 });
  },
);
