/** Client for BTC, LTC, DGB, DOGE, DASH and BCH, where a balance is the sum of unspent outputs (UTXOs). */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { outputScript, type UtxoCoin } from '../addresses/utxo.ts';
import { createBlockbook, type IndexedTransaction, MAX_TRANSACTIONS } from '../blockbook.ts';
import { built, type Chain, type ChainContext, notBuilt } from '../chain.ts';
import { chainFacts } from '../coins.ts';
import { fewAtATime } from '../fewAtATime.ts';
import { planTransfer } from './selection.ts';
import { isSegwit, readTransaction, signTransaction, Unsigned } from './transaction.ts';
import { createUtxoReader, outpointOf } from './utxos.ts';

export function createUtxoChain(coin: UtxoCoin, context: ChainContext): Chain {
  const blockbook = createBlockbook(context);
  const utxos = createUtxoReader(coin, blockbook, context);
  const { addresses, decimals, dust } = chainFacts(coin);
  const isCash = addresses === 'cashaddr';
  /** Returns an address in the form that the indexer uses. Addresses of Bitcoin Cash need their prefix there. */
  const indexerAddress = (address: string) => (isCash ? `bitcoincash:${address}` : address);

  return {
    async build({ from, to, amount, options }) {
      const { satsPerBytes = 0, sendAll = false, optimize: maxInputs = Number.POSITIVE_INFINITY } = options;
      const feeRate = Math.round(satsPerBytes * 1000);
      if (!(feeRate > 0 && feeRate < Number.POSITIVE_INFINITY)) return notBuilt(coin, from, { code: 1 });
      if (amount < dust) return notBuilt(coin, from, { code: 4 });

      const owner = outputScript(coin, from);
      const { confirmed, change, waiting, mustSpend, isRelayed } = await utxos.read(indexerAddress(from), owner);
      if (!mustSpend) return notBuilt(coin, from, { code: 2 });
      const mustSpendAnd = (others: typeof mustSpend) => [
        ...mustSpend,
        ...others.filter((output) => !mustSpend.includes(output)),
      ];
      const ready = mustSpendAnd([...confirmed, ...change]);
      const transfer = {
        utxos: ready,
        required: mustSpend.length,
        owner,
        receiver: outputScript(coin, to),
        amount,
        sendAll,
        feeRate: BigInt(feeRate),
        maxInputs,
        dust,
      };
      let plan = planTransfer(transfer);
      if (plan && !isRelayed(plan.utxos)) {
        plan = sendAll ? undefined : planTransfer({ ...transfer, utxos: mustSpendAnd(confirmed) });
        if (!plan) return notBuilt(coin, from, { code: 2 });
      }
      if (!plan) {
        const spendable = ready.reduce((sum, output) => sum + output.amount, 0n);
        const isHeldUp = amount > spendable && planTransfer({ ...transfer, utxos: [...ready, ...waiting] });
        if (isHeldUp) return notBuilt(coin, from, { code: 2 });
        return notBuilt(coin, from, sendAll ? { code: 1 } : { sendAll: true });
      }

      // The indexer could lie: if it gives too low an amount for a UTXO, the difference is lost as a fee. So each
      // amount is checked against the transaction that created the UTXO.
      //
      // This isn't necessary for a single UTXO if its signature covers the amount, because nodes reject a signature
      // over a wrong amount. With several UTXOs, each signature covers only the amount of its own. A malicious indexer
      // could have the same payment signed twice, each time with a different amount wrong, and combine the valid
      // signatures of both into a transaction that pays a huge fee.
      const isCovered = plan.utxos.length === 1 && (isSegwit(owner) || isCash);
      if (!isCovered) await fewAtATime(plan.utxos, (output) => utxos.prove(output, owner));
      const inputs = plan.utxos.map(({ txid, index, amount }) => ({
        txid: hexToBytes(txid),
        index,
        sequence: 0xffffffff,
        amount,
      }));
      const rawTX = Unsigned.encode({ version: 1, owner, inputs, outputs: plan.outputs, lockTime: 0 });
      const [received] = plan.outputs;
      return built(coin, from, bytesToHex(rawTX), { fees: String(plan.fee), amount: String(received.amount) });
    },

    sign(rawTX, key) {
      const { raw, signatures } = signTransaction(Unsigned.decode(hexToBytes(rawTX)), key, isCash);
      return { rawTX: bytesToHex(raw), signature: signatures.map((signature) => bytesToHex(signature)).join() };
    },

    transactionId: ({ rawTX }) => readTransaction(hexToBytes(rawTX)).id,
    submit: ({ rawTX }) => blockbook.submit(rawTX),
    find: blockbook.find,
    uses: ({ rawTX }) => readTransaction(hexToBytes(rawTX)).inputs.map(outpointOf),
    async ending({ rawTX }, from) {
      const { id, inputs } = readTransaction(hexToBytes(rawTX));
      const isSpent = await fewAtATime(
        inputs,
        async ({ txid, index }) => (await blockbook.transaction(txid)).spent[index],
      );
      if (!isSpent.includes(true)) return undefined;
      const outpoints = new Set(inputs.map(outpointOf));
      const { transactions } = await blockbook.address(indexerAddress(from), 'txs', MAX_TRANSACTIONS);
      const isRival = (one: IndexedTransaction) =>
        one.id !== id && one.inputs.some((input) => outpoints.has(outpointOf(input)));
      return transactions.some((one) => one.confirmations > 0 && isRival(one)) ? 'replaced' : undefined;
    },

    async account(address) {
      const { balance, unconfirmedBalance, unconfirmedTxs } = await blockbook.address(
        indexerAddress(address),
        'tokenBalances',
      );
      return {
        balance: String(balance),
        unconfirmedBalance: String(unconfirmedBalance),
        unconfirmedTxs,
        tokens: {},
        decimals,
      };
    },
  };
}
