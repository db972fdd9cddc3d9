/**
 * Encodes and signs transactions of Bitcoin and similar coins. All UTXOs (unspent outputs) that a transaction spends
 * belong to one address.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { bytesToHex, concatBytes } from '@noble/hashes/utils.js';
import {
  BTCArray,
  CompactSize,
  CompactSizeLen,
  RawInput,
  RawOutput,
  RawTx,
  VarBytes,
} from '@scure/btc-signer/script.js';
import { equalBytes, hash160, sha256x2 } from '@scure/btc-signer/utils.js';
import * as P from 'micro-packed';

/**
 * An unsigned transaction, with everything that its signatures need: the script and the amounts of the UTXOs that it
 * spends.
 */
export const Unsigned = P.struct({
  version: P.I32LE,
  owner: P.bytes(CompactSize),
  inputs: BTCArray(P.struct({ txid: P.bytes(32, true), index: P.U32LE, sequence: P.U32LE, amount: P.U64LE })),
  outputs: BTCArray(RawOutput),
  lockTime: P.U32LE,
});
export type Unsigned = P.UnwrapCoder<typeof Unsigned>;
type Input = Unsigned['inputs'][number];
export type Output = Unsigned['outputs'][number];

export const SIGHASH_ALL = 1;
/** Bitcoin Cash sets this bit in its signatures, so that they aren't valid on Bitcoin. */
const FORK_ID = 0x40;
const NONE = new Uint8Array();

/**
 * Returns the two output scripts that pay to a public key: the legacy one and the SegWit one. Signatures for legacy
 * UTXOs are part of the transaction's inputs. Signatures for SegWit UTXOs are stored separately.
 */
function ownScripts(publicKey: Uint8Array) {
  const hash = hash160(publicKey);
  return {
    legacy: concatBytes(Uint8Array.of(0x76, 0xa9, 0x14), hash, Uint8Array.of(0x88, 0xac)),
    segwit: concatBytes(Uint8Array.of(0, 0x14), hash),
  };
}

export const isSegwit = (script: Uint8Array) => script[0] === 0;

/** Returns the signed transaction as the network accepts it, and the signature of each input. */
export function signTransaction(unsigned: Unsigned, key: Uint8Array, forkId: boolean) {
  const publicKey = secp256k1.getPublicKey(key);
  const own = ownScripts(publicKey);
  const segwit = isSegwit(unsigned.owner);
  if (!equalBytes(unsigned.owner, segwit ? own.segwit : own.legacy)) throw new Error('The UTXOs belong to another key');

  const hashType = forkId ? SIGHASH_ALL | FORK_ID : SIGHASH_ALL;
  const digest = (segwit || forkId ? digestWithAmount : digestWithoutAmounts)(unsigned, own.legacy, hashType);
  const signed = unsigned.inputs.map((input, place) => {
    const signature = concatBytes(sign(digest(input, place), key), Uint8Array.of(hashType));
    const proof = [signature, publicKey];
    return { input, signature, proof, script: concatBytes(...proof.map((part) => VarBytes.encode(part))) };
  });
  const raw = RawTx.encode({
    version: unsigned.version,
    segwitFlag: segwit,
    inputs: signed.map(({ input, script }) => withScript(input, segwit ? NONE : script)),
    outputs: unsigned.outputs,
    witnesses: segwit ? signed.map(({ proof }) => proof) : undefined,
    lockTime: unsigned.lockTime,
  });
  return { raw, signatures: signed.map(({ signature }) => signature) };
}

const withScript = ({ txid, index, sequence }: Input, finalScriptSig: Uint8Array) => ({
  txid,
  index,
  sequence,
  finalScriptSig,
});

/**
 * Returns a function that calculates the hash to sign for an input, for SegWit and Bitcoin Cash (BIP-143). The hash
 * covers the UTXO's amount, so the signature is invalid if the amount is wrong.
 */
export function digestWithAmount(unsigned: Unsigned, script: Uint8Array, hashType: number) {
  const { version, inputs, outputs, lockTime } = unsigned;
  const outpoint = (input: Input) => RawInput.encode(withScript(input, NONE)).subarray(0, 36);
  const start = concatBytes(
    P.I32LE.encode(version),
    sha256x2(...inputs.map(outpoint)),
    sha256x2(...inputs.map(({ sequence }) => P.U32LE.encode(sequence))),
  );
  const end = concatBytes(
    sha256x2(...outputs.map((output) => RawOutput.encode(output))),
    P.U32LE.encode(lockTime),
    P.U32LE.encode(hashType),
  );
  return (input: Input) =>
    sha256x2(
      start,
      outpoint(input),
      VarBytes.encode(script),
      P.U64LE.encode(input.amount),
      P.U32LE.encode(input.sequence),
      end,
    );
}

/**
 * Returns a function that calculates the hash to sign for an input, for legacy UTXOs. Only the signed input contains a
 * script in the hashed transaction. The hash doesn't cover the amounts of the UTXOs.
 */
function digestWithoutAmounts(unsigned: Unsigned, script: Uint8Array, hashType: number) {
  const { version, inputs, outputs, lockTime } = unsigned;
  const start = concatBytes(P.I32LE.encode(version), CompactSizeLen.encode(inputs.length));
  const bare = inputs.map((input) => RawInput.encode(withScript(input, NONE)));
  const end = concatBytes(BTCArray(RawOutput).encode(outputs), P.U32LE.encode(lockTime), P.U32LE.encode(hashType));
  return (input: Input, place: number) =>
    sha256x2(start, ...bare.slice(0, place), RawInput.encode(withScript(input, script)), ...bare.slice(place + 1), end);
}

/**
 * Size of a signature in bytes. Doesn't count the hash type, an additional last byte that says which parts of the
 * transaction are signed.
 */
export const SIGNATURE_SIZE = 70;

/**
 * Repeats signing until r and s, the two numbers of the signature, fill exactly 32 bytes each. All signatures then have
 * the same size, so the fee is known before signing.
 */
function sign(digest: Uint8Array, key: Uint8Array): Uint8Array {
  for (let attempt = 0; ; attempt++) {
    const extraEntropy = attempt > 0 && concatBytes(P.U32LE.encode(attempt), new Uint8Array(28));
    const compact = secp256k1.sign(digest, key, { prehash: false, extraEntropy });
    const der = secp256k1.Signature.fromBytes(compact).toBytes('der');
    if (der.length === SIGNATURE_SIZE) return der;
  }
}

const InputsAndOutputs = P.struct({ inputs: BTCArray(RawInput), outputs: BTCArray(RawOutput) });

export interface Transaction {
  id: string;
  inputs: { txid: string; index: number }[];
  outputs: Output[];
}

/**
 * Decodes the inputs and outputs of a transaction of any UTXO chain, and calculates its id. The other parts of a
 * transaction differ by chain and aren't decoded.
 *
 * The id is a hash of the transaction without SegWit signatures and Litecoin's MWEB data, but with the additional
 * payload of Dash transactions.
 */
export function readTransaction(raw: Uint8Array): Transaction {
  const extended = raw[4] === 0;
  const start = extended ? 6 : 4;
  const content = InputsAndOutputs.decode(raw.subarray(start), { allowUnreadBytes: true });
  const bytes = InputsAndOutputs.encode(content);
  const end = extended ? raw.subarray(-4) : raw.subarray(start + bytes.length);
  return {
    id: bytesToHex(sha256x2(raw.subarray(0, 4), bytes, end).reverse()),
    inputs: content.inputs.map(({ txid, index }) => ({ txid: bytesToHex(txid), index })),
    outputs: content.outputs,
  };
}
