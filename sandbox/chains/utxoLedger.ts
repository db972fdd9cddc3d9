/** The ledger of Bitcoin and similar coins: who owns which outputs, and which transactions may spend them. */
import { initEccLib, payments, script as scripts, Transaction } from 'bitcoinjs-lib';
import * as secp256k1 from 'tiny-secp256k1';
import type { SandboxWorld } from '../types.ts';
import { type Blocks, createBlocks } from './blocks.ts';
import { createFaucet, type Payment } from './faucet.ts';
import type { ChainRecord, Ledger } from './records.ts';
import { Refusal } from './refusal.ts';
import { toAddress, toScript, UTXO_COINS, type UtxoRules, type UtxoTicker } from './utxoCoins.ts';

/**
 * Maximum fee rate, in base units per 1000 virtual bytes. Nodes refuse a higher fee, because it is probably a mistake.
 */
const HIGHEST_FEE = 10_000_000;
const FORK_ID = 0x40;
/** Maximum length of a chain of pending transactions in which each transaction spends an output of the previous one. */
const LONGEST_CHAIN = 25;
/**
 * MWEB is the part of Litecoin in which amounts are hidden. `PEGOUT_MATURITY` is the number of confirmations before
 * coins that come out of it can be spent. `MWEB_SCRIPT` is the script of the output that holds all coins still inside.
 */
const PEGOUT_MATURITY = 6;
const MWEB_SCRIPT = Uint8Array.of(0x58, 32, ...new Uint8Array(32).fill(1));

export interface Output {
  script: Uint8Array;
  value: bigint;
  spentBy?: string;
}

export interface UtxoTransaction {
  id: string;
  content: Transaction;
  inputs: Output[];
  outputs: Output[];
  time: number;
  block: number;
  /** The transaction pays out coins from Litecoin's MWEB. */
  isPegout?: boolean;
}

export interface UtxoLedger extends Ledger {
  coin: UtxoTicker;
  rules: UtxoRules;
  /** Returns the output script of an address. Throws a `Refusal` if it isn't an address of the coin. */
  scriptOf(address: string): Uint8Array;
  /** Returns the transactions in the order of their arrival. */
  transactions(address: string): UtxoTransaction[];
  find(id: string): UtxoTransaction | undefined;
  /**
   * Checks and books a transaction, given in hexadecimal, and returns its id. Throws a `Refusal` if a node would refuse
   * it.
   */
  accept(hex: string): string;
}

const key = (script: Uint8Array) => Buffer.from(script).toString('hex');
const same = (a: Uint8Array | undefined, b: Uint8Array) => a !== undefined && Buffer.compare(a, b) === 0;
const total = (outputs: Output[]) => outputs.reduce((sum, { value }) => sum + value, 0n);

export const feeOf = ({ inputs, outputs }: UtxoTransaction) => total(inputs) - total(outputs);

export function createUtxoLedger(world: SandboxWorld, coin: UtxoTicker, startingCoins: boolean): UtxoLedger {
  const rules: UtxoRules = UTXO_COINS[coin];
  const blocks = createBlocks(world, coin, rules.height);
  const booked = new Map<string, UtxoTransaction>();
  const byScript = new Map<string, UtxoTransaction[]>();
  const faucet = createFaucet(world, coin, startingCoins);
  const faucetScript = payments.p2pkh({ hash: faucet.payer }).output as Uint8Array;
  initEccLib(secp256k1);

  function book(transaction: UtxoTransaction) {
    booked.set(transaction.id, transaction);
    for (const input of transaction.inputs) input.spentBy = transaction.id;
    const involved = new Set([...transaction.inputs, ...transaction.outputs].map(({ script }) => key(script)));
    for (const script of involved) byScript.set(script, [...(byScript.get(script) ?? []), transaction]);
  }

  /**
   * Creates coins as the outputs of a complete transaction, because wallets check amounts against the transaction's
   * bytes. The transaction's input is made up.
   */
  function pay(script: Uint8Array, { hash, amount, time }: Payment, block: number, isPegout = false) {
    const content = new Transaction();
    content.version = 2;
    content.addInput(hash, 0);
    if (isPegout) content.addOutput(MWEB_SCRIPT, amount);
    content.addOutput(script, amount);
    const outputs = content.outs.map(({ script, value }) => ({ script, value }));
    const inputs = [{ script: faucetScript, value: total(outputs) + BigInt(rules.advisedFee) }];
    book({ id: content.getId(), content, inputs, outputs, time, block, isPegout });
  }

  function lookUp(address: string): Uint8Array {
    const script = readAddress(address, rules);
    for (const payment of faucet.welcome(key(script))) pay(script, payment, blocks.at(payment.time));
    return script;
  }

  const isWaiting = ({ block }: UtxoTransaction) => blocks.confirmations(block) === 0;

  /**
   * Returns the pending transactions that must be mined before `content`, because `content` spends their outputs,
   * directly or through other pending transactions.
   */
  function waitingBefore(content: Transaction): Set<UtxoTransaction> {
    const sourcesOf = ({ ins }: Transaction) =>
      ins.flatMap(({ hash }) => booked.get(Buffer.from(hash).reverse().toString('hex')) ?? []);
    const found = new Set(sourcesOf(content).filter(isWaiting));
    for (const one of found) for (const source of sourcesOf(one.content).filter(isWaiting)) found.add(source);
    return found;
  }

  const transactionsOf = (script: Uint8Array) => byScript.get(key(script)) ?? [];

  function describe(transaction: UtxoTransaction, owner: Uint8Array): ChainRecord {
    const { id: hash, inputs, outputs, time, block } = transaction;
    const isOwn = ({ script }: Output) => same(script, owner);
    const addresses = (list: Output[]) => [...new Set(list.map(({ script }) => toAddress(rules, script) ?? ''))];
    const isSent = inputs.some(isOwn);
    const others = outputs.filter((output) => !isOwn(output));
    const paid = isSent && others.length > 0 ? others : outputs.filter(isOwn);
    return {
      hash,
      kind: 'transfer',
      amount: total(paid),
      from: addresses(inputs),
      to: addresses(paid),
      fee: feeOf(transaction),
      time,
      block,
    };
  }

  return {
    coin,
    rules,
    blocks,
    scriptOf: lookUp,
    find: (id) => booked.get(id),
    record(hash) {
      const found = booked.get(hash);
      const [input] = found?.inputs ?? [];
      return found && input && describe(found, input.script);
    },
    transactions: (address) => transactionsOf(lookUp(address)),
    balance(address) {
      const script = lookUp(address);
      const outputs = transactionsOf(script).flatMap((transaction) => transaction.outputs);
      return total(outputs.filter((output) => same(output.script, script) && !output.spentBy));
    },
    tokens: () => [],
    records(address) {
      const script = lookUp(address);
      return transactionsOf(script).map((transaction) => describe(transaction, script));
    },
    /** The third argument is a token on other chains. Here, "MWEB" makes the coins come out of Litecoin's MWEB. */
    fund: (address, amount, source) =>
      pay(readAddress(address, rules), faucet.gift(amount), blocks.height(), coin === 'LTC' && source === 'MWEB'),
    lose() {
      for (const transaction of [...booked.values()].filter(isWaiting)) {
        booked.delete(transaction.id);
        for (const input of transaction.inputs) input.spentBy = undefined;
      }
      for (const [script, all] of byScript)
        byScript.set(
          script,
          all.filter(({ id }) => booked.has(id)),
        );
    },
    accept(hex) {
      const content = decode(hex, rules);
      const id = content.getId();
      const known = booked.get(id);
      if (known && blocks.confirmations(known.block) > 0) throw new Refusal('Transaction already in block chain', -27);
      if (known) return id;

      const inputs = content.ins.map(({ hash, index }) => {
        const source = booked.get(Buffer.from(hash).reverse().toString('hex'));
        const output = source?.outputs[index];
        const spender = output?.spentBy && booked.get(output.spentBy);
        if (!output || (spender && blocks.confirmations(spender.block) > 0)) {
          throw new Refusal('bad-txns-inputs-missingorspent', -25);
        }
        if (spender) throw new Refusal('txn-mempool-conflict', -26);
        const depth = blocks.confirmations(source.block);
        if (source.isPegout && depth < PEGOUT_MATURITY) {
          throw new Refusal(`bad-txns-premature-spend-of-pegout, tried to spend pegout output at depth ${depth}`, -26);
        }
        return output;
      });
      if (new Set(inputs).size < inputs.length) throw new Refusal('bad-txns-inputs-duplicate', -26);

      const transaction: UtxoTransaction = {
        id,
        content,
        inputs,
        outputs: content.outs.map(({ script, value }) => ({ script, value })),
        time: world.now(),
        block: blocks.next(),
      };
      checkTime(content, blocks);
      if (waitingBefore(content).size >= LONGEST_CHAIN) {
        throw new Refusal(`too-long-mempool-chain, too many unconfirmed ancestors [limit: ${LONGEST_CHAIN}]`, -26);
      }
      for (const output of transaction.outputs) checkOutput(output, rules);
      checkFee(transaction, rules);
      inputs.forEach((output, index) => {
        checkSignature(content, index, output, rules);
      });
      book(transaction);
      return id;
    },
  };
}

function readAddress(address: string, rules: UtxoRules): Uint8Array {
  try {
    return toScript(rules, address);
  } catch {
    throw new Refusal(`Invalid address, '${address}'`);
  }
}

function decode(hex: string, { segwit }: UtxoRules): Transaction {
  try {
    const content = Transaction.fromHex(hex);
    if (content.ins.length && content.outs.length && (segwit || !content.hasWitnesses())) return content;
  } catch {
    // Nodes don't say what is wrong with the bytes: the error below is the same for all mistakes.
  }
  throw new Refusal('TX decode failed. Make sure the tx has at least one input.', -22);
}

function checkTime({ version, locktime, ins }: Transaction, blocks: Blocks) {
  if (version < 1 || version > 2) throw new Refusal('version', -26);
  const isHeight = locktime < 500_000_000;
  const isFinal = locktime < (isHeight ? blocks.height() + 1 : blocks.now() / 1000);
  if (!isFinal && ins.some(({ sequence }) => sequence !== 0xffffffff)) throw new Refusal('non-final', -26);
}

function checkOutput({ script, value }: Output, rules: UtxoRules) {
  if (script[0] === scripts.OPS.OP_RETURN) return;
  if (!toAddress(rules, script)) throw new Refusal('scriptpubkey', -26);
  const isWitness = script[0] === 0 || script[0] === scripts.OPS.OP_1;
  const spendingSize = isWitness ? 67 : 148;
  const dust = BigInt(Math.floor(((9 + script.length + spendingSize) * rules.dustFee) / 1000));
  if (value < (rules.smallestOutput ?? dust)) throw new Refusal('dust', -26);
}

function checkFee(transaction: UtxoTransaction, { relayFee }: UtxoRules) {
  const fee = feeOf(transaction);
  if (fee < 0n) throw new Refusal('bad-txns-in-belowout', -26);
  const size = transaction.content.virtualSize();
  const minFee = Math.floor((relayFee * size) / 1000);
  if (fee < minFee) throw new Refusal(`min relay fee not met, ${fee} < ${minFee}`, -26);
  if (Number(fee) > (HIGHEST_FEE * size) / 1000) {
    throw new Refusal('Fee exceeds maximum configured by user (e.g. -maxtxfee, maxfeerate)', -25);
  }
}

/**
 * Checks that an input is signed with the key of its address. Only legacy and SegWit addresses of a single key are
 * supported, because the wallet has no others.
 */
function checkSignature(content: Transaction, index: number, { script, value }: Output, { cash }: UtxoRules) {
  const input = content.ins[index] as Transaction['ins'][number];
  const fail = (reason: string) => new Refusal(`mandatory-script-verify-flag-failed (${reason})`, -26);

  const inScript = scripts.decompile(input.script) ?? [];
  const isWitness = input.witness.length > 0;
  const [signature, pubkey, ...rest] = isWitness ? input.witness : inScript;
  if (
    !(signature instanceof Uint8Array) ||
    !(pubkey instanceof Uint8Array) ||
    rest.length ||
    (isWitness && inScript.length)
  ) {
    throw fail('Script evaluated without error but finished with a false/empty top stack element');
  }
  let owner: { legacy?: Uint8Array; segwit?: Uint8Array };
  let decoded: { signature: Uint8Array; hashType: number };
  try {
    owner = {
      legacy: payments.p2pkh({ pubkey }).output,
      segwit: isWitness ? payments.p2wpkh({ pubkey }).output : undefined,
    };
    decoded = scripts.signature.decode(withoutForkId(signature));
  } catch {
    throw fail('Non-canonical DER signature');
  }
  if (!same(isWitness ? owner.segwit : owner.legacy, script)) throw fail('Script failed an OP_EQUALVERIFY operation');

  const hashType = signature.at(-1) as number;
  if (Boolean(hashType & FORK_ID) !== Boolean(cash))
    throw fail(cash ? 'Signature must use SIGHASH_FORKID' : 'Illegal use of SIGHASH_FORKID');
  const legacy = owner.legacy as Uint8Array;
  const digest =
    isWitness || cash
      ? content.hashForWitnessV0(index, legacy, value, hashType)
      : content.hashForSignature(index, legacy, hashType);
  if (!secp256k1.verify(digest, pubkey, decoded.signature, true)) {
    throw fail('Signature must be zero for failed CHECK(MULTI)SIG operation');
  }
}

/**
 * Removes Bitcoin Cash's fork id from the last byte of a signature, because the decoder only knows Bitcoin's signature
 * types.
 */
const withoutForkId = (signature: Uint8Array) =>
  Uint8Array.from(signature, (byte, place) => (place === signature.length - 1 ? byte & ~FORK_ID : byte));
