/**
 * Reads the UTXOs (unspent outputs) of an address. Corrects the indexer's list by the transactions that this wallet has
 * just sent, because the indexer may not list them yet.
 */
import { hexToBytes } from '@noble/hashes/utils.js';
import { equalBytes } from '@scure/btc-signer/utils.js';
import type { UtxoCoin } from '../addresses/utxo.ts';
import type { createBlockbook, IndexedUtxo } from '../blockbook.ts';
import type { ChainContext } from '../chain.ts';
import { COIN } from '../coins.ts';
import { fewAtATime } from '../fewAtATime.ts';
import { shareRunning } from '../shareRunning.ts';
import type { Utxo } from './selection.ts';
import { type Output, readTransaction, type Transaction } from './transaction.ts';

/**
 * Confirmations before the reward for mining a block can be spent. This is the highest number that any of the chains
 * requires.
 */
const MATURITY = 240;

/**
 * Confirmations before coins pegged out of Litecoin's MWEB can be spent. MWEB is the part of Litecoin that hides
 * amounts.
 */
const PEGOUT_MATURITY = 6;

/**
 * Returns whether an output holds the total balance of MWEB, the part of Litecoin that hides amounts. If this is the
 * first output of a transaction, the transaction pegs coins out of MWEB.
 */
const holdsMwebBalance = ({ script }: Output) => script.length === 34 && script[0] === 0x58;

/** How many pending transactions in a row may each spend the change of the one before. Nodes refuse a longer chain. */
const MAX_UNCONFIRMED_CHAIN = 25;

const NONE = { ids: new Set<string>(), sources: new Map<string, string[]>() };

export interface OwnUtxos {
  /** Confirmed UTXOs. This list and the next two are sorted by amount, the largest first. */
  confirmed: IndexedUtxo[];
  /**
   * Change of pending transactions that were sent from this address. The change can be spent at once, before it is
   * confirmed.
   */
  change: IndexedUtxo[];
  /** UTXOs that can't be spent yet, because they need more confirmations. */
  waiting: IndexedUtxo[];
  /**
   * For each transaction that the network has lost, one of the UTXOs that it spends. The next transaction has to spend
   * these UTXOs, so that the lost transactions can't be mined in addition to it. Undefined if one of these UTXOs can't
   * be spent.
   */
  mustSpend: IndexedUtxo[] | undefined;
  /**
   * Returns whether nodes would relay a transaction that spends these UTXOs. Nodes refuse the transaction if it depends
   * on too many pending ones.
   */
  isRelayed(utxos: readonly Utxo[]): boolean;
}

export const outpointOf = ({ txid, index }: Pick<Utxo, 'txid' | 'index'>) => `${txid}:${index}`;

export function createUtxoReader(
  coin: UtxoCoin,
  blockbook: ReturnType<typeof createBlockbook>,
  { sent: sentBy, lost: lostBy }: Pick<ChainContext, 'sent' | 'lost'>,
) {
  /**
   * Outputs of the transactions that paid this wallet, by transaction id. Outputs never change, so each transaction is
   * fetched only once.
   */
  const proven = new Map<string, Promise<Output[]>>();
  const listUtxos = shareRunning(blockbook.utxos);

  /**
   * Returns the ids of the latest transactions sent from an address, including mined ones, because these may have been
   * pending when the address's UTXOs were read. Also returns `sources`: for each pending transaction, the ids of the
   * transactions whose outputs it spends.
   */
  async function readOwn(address: string, sent: readonly Transaction[]) {
    const { transactions } = await blockbook.address(address, 'txs', sent.length + 1);
    const listed = new Set(transactions.map(({ id }) => id));
    const isOwn = (senders: string[]) => senders.length > 0 && senders.every((sender) => sender === address);
    const own = transactions.filter(({ from }) => isOwn(from));
    const waiting = own.filter(({ confirmations }) => confirmations === 0);
    const unlisted = sent.filter(({ id }) => !listed.has(id));
    const sources = new Map(
      [...waiting, ...unlisted].map(({ id, inputs }) => [id, inputs.map(({ txid }) => txid)] as const),
    );
    return { ids: new Set([...own.map(({ id }) => id), ...sources.keys()]), sources };
  }

  async function fetchOutputs(txid: string): Promise<Output[]> {
    const { id, outputs } = readTransaction(hexToBytes((await blockbook.transaction(txid)).hex));
    if (id !== txid) throw untrue();
    return outputs;
  }

  function outputsOf(txid: string): Promise<Output[]> {
    const outputs = proven.get(txid) ?? fetchOutputs(txid);
    proven.set(txid, outputs);
    outputs.catch(() => proven.delete(txid));
    return outputs;
  }

  /**
   * Returns the ids of recent transactions that pegged coins out of MWEB. The UTXOs that hold such coins need more
   * confirmations than others.
   */
  async function readPegOuts(utxos: readonly IndexedUtxo[]) {
    const isYoung = ({ confirmations }: IndexedUtxo) => confirmations > 0 && confirmations < PEGOUT_MATURITY;
    const ids = coin === COIN.LTC ? utxos.filter(isYoung).map(({ txid }) => txid) : [];
    const outputs = await fewAtATime(ids, outputsOf);
    return new Set(ids.filter((_, place) => outputs[place]?.slice(0, 1).some(holdsMwebBalance)));
  }

  return {
    /**
     * Reads the UTXOs of an address. `address` is in the form that the indexer uses, and `owner` is the address's
     * output script.
     */
    async read(address: string, owner: Uint8Array): Promise<OwnUtxos> {
      const listed = await listUtxos(address);
      const sent = sentBy(address).map(({ rawTX }) => readTransaction(hexToBytes(rawTX)));
      for (const { id, outputs } of sent) proven.set(id, Promise.resolve(outputs));
      const change = sent.flatMap(({ id, outputs }) =>
        outputs.flatMap(({ script, amount }, index): IndexedUtxo[] =>
          equalBytes(script, owner) ? [{ txid: id, index, amount, confirmations: 0, coinbase: false }] : [],
        ),
      );
      const spent = new Set(sent.flatMap(({ inputs }) => inputs.map(outpointOf)));
      const outputs = new Map([...change, ...listed].map((output) => [outpointOf(output), output]));
      const utxos = [...outputs.values()]
        .filter((output) => !spent.has(outpointOf(output)))
        .sort((a, b) => Number(b.amount - a.amount));

      const pegOuts = await readPegOuts(utxos);
      const isMature = ({ txid, confirmations, coinbase }: IndexedUtxo) =>
        confirmations >= (coinbase ? MATURITY : 1) && !pegOuts.has(txid);
      const others = utxos.filter((output) => !isMature(output));
      const { ids, sources } = others.length > 0 ? await readOwn(address, sent) : NONE;
      const confirmed = utxos.filter(isMature);
      const ownChange = others.filter(({ txid }) => ids.has(txid));
      const mustSpend = lostBy(address).map(({ rawTX }) => {
        const outpoints = readTransaction(hexToBytes(rawTX)).inputs.map(outpointOf);
        return [...confirmed, ...ownChange].find((output) => outpoints.includes(outpointOf(output)));
      });
      return {
        confirmed,
        change: ownChange,
        waiting: others.filter(({ txid }) => !ids.has(txid)),
        mustSpend: mustSpend.every((output) => output !== undefined) ? [...new Set(mustSpend)] : undefined,
        isRelayed(spending) {
          const chain = new Set(spending.map(({ txid }) => txid).filter((id) => sources.has(id)));
          for (const id of chain)
            for (const source of sources.get(id) ?? []) if (sources.has(source)) chain.add(source);
          return chain.size < MAX_UNCONFIRMED_CHAIN;
        },
      };
    },

    /**
     * Throws if the indexer gave a wrong amount or owner for a UTXO. The true amount and owner are read from the
     * transaction that created the UTXO.
     */
    async prove({ txid, index, amount }: Utxo, owner: Uint8Array): Promise<void> {
      const output = (await outputsOf(txid))[index];
      if (output?.amount !== amount || !equalBytes(output.script, owner)) throw untrue();
    },
  };
}

const untrue = () => new Error("The indexer's UTXOs don't match the transactions that they come from");
