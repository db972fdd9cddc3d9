/** BTC, LTC, DGB, DOGE, DASH and BCH: one implementation for the chains that count in unspent outputs. */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { equalBytes } from '@scure/btc-signer/utils.js';
import { outputScript, type UtxoCoin } from '../addresses/utxo.ts';
import { createBlockbook, type UnspentOutput } from '../blockbook.ts';
import { built, type Chain, type ChainContext, notBuilt } from '../chain.ts';
import { COIN } from '../coins.ts';
import { type Coin, planTransfer } from './selection.ts';
import { isSegwit, type Output, readTransaction, signTransaction, Unsigned } from './transaction.ts';

/** Smaller outputs are not relayed. */
export const DUST: Record<UtxoCoin, bigint> = {
  [COIN.BTC]: 546n,
  [COIN.LTC]: 5_460n,
  [COIN.DGB]: 5_460n,
  [COIN.DOGE]: 1_000_000n,
  [COIN.DASH]: 5_460n,
  [COIN.BCH]: 546n,
};

/** Blocks until newly mined coins may move, on the chain that asks for most. */
const MATURITY = 240;

/** Nodes relay no longer chains of unconfirmed transactions, so there is no more change of them. */
const MAX_UNCONFIRMED = 25;

export function createUtxoChain(coin: UtxoCoin, context: ChainContext): Chain {
  const blockbook = createBlockbook(context);
  const isCash = coin === COIN.BCH;
  /** Indexers take an address of Bitcoin Cash with its prefix only. */
  const written = (address: string) => (isCash ? `bitcoincash:${address}` : address);
  /** Outputs of transactions that paid this wallet. They never change. */
  const proven = new Map<string, Promise<Output[]>>();

  /** The coins of an address, biggest first: those that can be spent now, and those that will be. */
  async function readCoins(address: string) {
    const all = (await blockbook.unspent(written(address))).sort((a, b) => Number(b.amount - a.amount));
    const isMature = ({ confirmations, coinbase }: UnspentOutput) => confirmations >= (coinbase ? MATURITY : 1);
    const others = all.filter((output) => !isMature(output));
    const unconfirmed = others.filter(({ confirmations }) => confirmations === 0).slice(0, MAX_UNCONFIRMED);
    const isOwn = await Promise.all(unconfirmed.map(({ txid }) => isSentBy(address, txid)));
    const change = unconfirmed.filter((_, place) => isOwn[place]);
    return {
      ready: [...all.filter(isMature), ...change],
      waiting: others.filter((output) => !change.includes(output)),
    };
  }

  async function isSentBy(address: string, txid: string): Promise<boolean> {
    const { from } = await blockbook.transaction(txid);
    return from.length > 0 && from.every((sender) => sender === written(address));
  }

  async function proveAmount({ txid, index, amount }: Coin, owner: Uint8Array): Promise<void> {
    const outputs = proven.get(txid) ?? fetchOutputs(txid);
    proven.set(txid, outputs);
    outputs.catch(() => proven.delete(txid));
    const output = (await outputs)[index];
    if (output?.amount !== amount || !equalBytes(output.script, owner)) throw untrue();
  }

  async function fetchOutputs(txid: string): Promise<Output[]> {
    const { id, outputs } = readTransaction(hexToBytes((await blockbook.transaction(txid)).hex));
    if (id !== txid) throw untrue();
    return outputs;
  }

  return {
    async build({ from, to, amount, options }) {
      const { satsPerBytes = 0, sendAll = false, optimize: maxInputs = Number.POSITIVE_INFINITY } = options;
      const feeRate = Math.round(satsPerBytes * 1000);
      if (!(feeRate > 0 && feeRate < Number.POSITIVE_INFINITY)) return notBuilt(coin, from, { code: 1 });
      if (amount < DUST[coin]) return notBuilt(coin, from, {});

      const owner = outputScript(coin, from);
      const { ready, waiting } = await readCoins(from);
      const transfer = {
        coins: ready,
        owner,
        receiver: outputScript(coin, to),
        amount,
        sendAll,
        feeRate: BigInt(feeRate),
        maxInputs,
        dust: DUST[coin],
      };
      const plan = planTransfer(transfer);
      if (!plan) {
        const spendable = ready.reduce((sum, output) => sum + output.amount, 0n);
        const isHeldUp = amount > spendable && planTransfer({ ...transfer, coins: [...ready, ...waiting] });
        if (isHeldUp) return notBuilt(coin, from, { code: 2 });
        return notBuilt(coin, from, sendAll ? { code: 1 } : { sendAll: true });
      }

      // The older signatures don't cover the amounts that they spend: what a false one hides would be lost as fee.
      if (!isSegwit(owner) && !isCash) await Promise.all(plan.coins.map((output) => proveAmount(output, owner)));
      const inputs = plan.coins.map(({ txid, index, amount }) => ({
        txid: hexToBytes(txid),
        index,
        sequence: 0xffffffff,
        amount,
      }));
      const rawTX = Unsigned.encode({ version: 1, owner, inputs, outputs: plan.outputs, lockTime: 0 });
      const [received] = plan.outputs;
      return built(coin, from, bytesToHex(rawTX), { fees: String(plan.fee), amount: String(received?.amount) });
    },

    sign(rawTX, key) {
      const { raw, signatures } = signTransaction(Unsigned.decode(hexToBytes(rawTX)), key, isCash);
      return { rawTX: bytesToHex(raw), signature: signatures.map((signature) => bytesToHex(signature)).join() };
    },

    transactionId: ({ rawTX }) => readTransaction(hexToBytes(rawTX)).id,
    submit: ({ rawTX }) => blockbook.submit(rawTX),
    knows: blockbook.knows,

    async account(address) {
      const { balance, unconfirmedBalance, unconfirmedTxs } = await blockbook.address(
        written(address),
        'tokenBalances',
      );
      return {
        balance: String(balance),
        unconfirmedBalance: String(unconfirmedBalance),
        unconfirmedTxs,
        tokens: {},
        decimals: 8,
      };
    },
  };
}

const untrue = () => new Error("The indexer's coins don't match the transactions that they come from");
