/** Blockbook (an indexer) for Bitcoin and similar coins. */
import type { BackEnd } from '../types.ts';
import { createBlockbook, placeOf } from './blockbook.ts';
import { Refusal } from './refusal.ts';
import { toAddress } from './utxoCoins.ts';
import { feeOf, type Output, type UtxoLedger, type UtxoTransaction } from './utxoLedger.ts';

const hexOf = (bytes: Uint8Array) => Buffer.from(bytes).toString('hex');
const sum = (values: bigint[]) => values.reduce((total, value) => total + value, 0n);

export function createUtxoNode(ledger: UtxoLedger): BackEnd {
  const { coin, rules, blocks } = ledger;

  // An id that the ledger doesn't know gets a block number of infinity, so `confirmations`
  // receives a number here and never undefined.
  const isInBlock = (id: string) => blocks.confirmations(ledger.find(id)?.block ?? Number.POSITIVE_INFINITY) > 0;

  // Amounts leave as strings because JSON can't hold a bigint. A script for which `toAddress`
  // finds no address gives an empty list and `isAddress: false`, so the output is still listed
  // with its value.
  const side = ({ value, script }: Output) => {
    const address = toAddress(rules, script);
    return { value: String(value), addresses: address ? [address] : [], isAddress: Boolean(address) };
  };

  /**
   * Returns the transaction in hexadecimal. A payout from Litecoin's MWEB has an extra flag after the version and an
   * extra byte before the lock time, as on the real chain.
   */
  function bytesOf({ content, isPegout }: UtxoTransaction) {
    const hex = content.toHex();
    // Eight hexadecimal digits are the four bytes of the version at the start and of the lock time
    // at the end. For example, `01000000…00000000` becomes `010000000008…0000000000`. This needs
    // `toHex` to return the form without witness data, because otherwise the bytes after the
    // version would already be a marker and a flag.
    return isPegout ? `${hex.slice(0, 8)}0008${hex.slice(8, -8)}00${hex.slice(-8)}` : hex;
  }

  // `inputs` holds the outputs being spent, in the same order as `content.ins`, and the index `n`
  // joins the two. If the orders differed, inputs would show the wrong address and value. The hash
  // is copied before `reverse`, which works in place and would otherwise change the ledger's own
  // transaction. `vout` and `lockTime` are left out when they are zero, and an output counts as
  // spent only once the spending transaction is in a block.
  function toJson(transaction: UtxoTransaction) {
    const { id, content, inputs, outputs } = transaction;
    return {
      txid: id,
      version: content.version,
      ...(content.locktime > 0 && { lockTime: content.locktime }),
      vin: content.ins.map(({ hash, index, sequence, script }, n) => ({
        txid: hexOf(Uint8Array.from(hash).reverse()),
        ...(index > 0 && { vout: index }),
        sequence,
        n,
        ...side(inputs[n] as Output),
        hex: hexOf(script),
      })),
      vout: outputs.map((output, n) => ({
        ...side(output),
        n,
        hex: hexOf(output.script),
        ...(output.spentBy && isInBlock(output.spentBy) && { spent: true }),
      })),
      ...placeOf(blocks, transaction),
      size: content.byteLength(),
      vsize: content.virtualSize(),
      value: String(sum(outputs.map(({ value }) => value))),
      valueIn: String(sum(inputs.map(({ value }) => value))),
      fees: String(feeOf(transaction)),
      hex: bytesOf(transaction),
    };
  }

  /**
   * Throws a `Refusal` for a Bitcoin Cash address without the prefix "bitcoincash:". The real indexer refuses such an
   * address, too, because it reads the address as one in the old format.
   */
  function checked(address: string) {
    // The test looks only for a lower-case q or p at the start, so an address with its prefix
    // passes, as it begins with "b".
    if (rules.cash && /^[qp]/.test(address)) throw new Refusal(`Invalid address, '${address}'`);
    return address;
  }

  // Adds up the account from its whole list of transactions on each call. Only confirmed ones
  // count towards the balance and totals. If an address got 100000 in a block and now spends it in
  // a waiting transaction with 40000 as change, `balance` stays 100000 and `unconfirmedBalance` is
  // -60000.
  function account(address: string) {
    const transactions = ledger.transactions(checked(address));
    const script = hexOf(ledger.scriptOf(address));
    // Scripts are compared as hexadecimal text because `===` on two byte arrays compares identity,
    // not content.
    const owned = (outputs: Output[]) =>
      sum(outputs.filter((output) => hexOf(output.script) === script).map(({ value }) => value));
    const isWaiting = ({ block }: UtxoTransaction) => blocks.confirmations(block) === 0;
    const waiting = transactions.filter(isWaiting);
    const confirmed = transactions.filter((one) => !isWaiting(one));
    const received = (list: UtxoTransaction[]) => sum(list.map(({ outputs }) => owned(outputs)));
    const sent = (list: UtxoTransaction[]) => sum(list.map(({ inputs }) => owned(inputs)));
    return {
      address,
      balance: String(received(confirmed) - sent(confirmed)),
      totalReceived: String(received(confirmed)),
      totalSent: String(sent(confirmed)),
      unconfirmedBalance: String(received(waiting) - sent(waiting)),
      unconfirmedTxs: waiting.length,
      txs: confirmed.length,
    };
  }

  // Doesn't check the address itself, so the route passes it through `checked` first.
  function unspent(address: string, onlyConfirmed: boolean) {
    const script = hexOf(ledger.scriptOf(address));
    return ledger.transactions(address).flatMap(({ id, outputs, block }) =>
      outputs.flatMap((output, vout) => {
        const confirmations = blocks.confirmations(block);
        // An output is left out as soon as `spentBy` is set, even while the spending transaction
        // still waits. This differs from `spent` in `toJson`, and it keeps a wallet from choosing
        // the same coin twice.
        if (output.spentBy || hexOf(output.script) !== script || (onlyConfirmed && !confirmations)) return [];
        return { txid: id, vout, value: String(output.value), ...(confirmations && { height: block }), confirmations };
      }),
    );
  }

  // `find` and `accept` are handed over as bare functions, so the ledger's versions must not
  // depend on `this`.
  return createBlockbook(`/node/${coin.toLowerCase()}`, {
    coin,
    blocks,
    transactions: (address) => ledger.transactions(checked(address)),
    find: ledger.find,
    idOf: ({ id }) => id,
    toJson,
    account,
    accept: ledger.accept,
    // Converts the fee to whole coins, so 2000 becomes "0.00002000". Without `toFixed`, a small
    // number such as 10 / 1e8 would be written as "1e-7".
    advisedFee: () => (rules.advisedFee / 1e8).toFixed(8),
    routes: {
      'GET /api/v2/utxo/:address': ({ params: { address = '' }, query }) =>
        unspent(checked(address), query.get('confirmed') === 'true'),
      // The transaction in the format of Bitcoin's own node. Wallets use its bytes, the field `hex`.
      'GET /api/v2/tx-specific/:id': ({ params: { id = '' } }) => {
        const found = ledger.find(id);
        if (!found) throw new Refusal(`Transaction '${id}' not found`);
        const { content, block } = found;
        return { txid: id, version: content.version, hex: bytesOf(found), confirmations: blocks.confirmations(block) };
      },
    },
  });
}
