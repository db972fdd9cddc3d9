/** The coins of an address: what the indexer lists, set right by what the address has handed over since. */
import { hexToBytes } from '@noble/hashes/utils.js';
import { equalBytes } from '@scure/btc-signer/utils.js';
import type { UtxoCoin } from '../addresses/utxo.ts';
import type { createBlockbook, UnspentOutput } from '../blockbook.ts';
import type { ChainContext } from '../chain.ts';
import { COIN } from '../coins.ts';
import { fewAtATime } from '../fewAtATime.ts';
import type { Coin } from './selection.ts';
import { type Output, readTransaction, type Transaction } from './transaction.ts';

/** Blocks until newly mined coins may move, on the chain that asks for most. */
const MATURITY = 240;

/** Blocks until coins may move that come out of Litecoin's hidden part (MWEB). */
const PEGOUT_MATURITY = 6;

/** The first output of the transaction that brings them out stands for all that stays hidden. */
const holdsMwebBalance = ({ script }: Output) => script.length === 34 && script[0] === 0x58;

/** So many transactions may wait that spend one another's change: nodes refuse the next. */
const MAX_UNCONFIRMED_CHAIN = 25;

const NONE = { ids: new Set<string>(), sources: new Map<string, string[]>() };

export interface OwnCoins {
  /** Biggest first, like the others. */
  confirmed: UnspentOutput[];
  /** Of own transactions that wait for their block: it can be spent at once. */
  change: UnspentOutput[];
  /** Can't be spent yet. */
  waiting: UnspentOutput[];
  /** One of each transaction that the network lost: the next one spends them. Nothing when one of them can't be spent. */
  claimed: UnspentOutput[] | undefined;
  /** Whether nodes take a transaction that spends these. */
  isRelayed(coins: readonly Coin[]): boolean;
}

export const placeOf = ({ txid, index }: Pick<Coin, 'txid' | 'index'>) => `${txid}:${index}`;

export function createCoinReader(
  coin: UtxoCoin,
  blockbook: ReturnType<typeof createBlockbook>,
  { sent: sentBy, lost: lostBy }: Pick<ChainContext, 'sent' | 'lost'>,
) {
  /** Outputs of transactions that paid this wallet. They never change. */
  const proven = new Map<string, Promise<Output[]>>();

  /**
   * The address's latest own transactions, which may have got into a block since its coins were read. `sources` are
   * those of the waiting ones: the transactions whose coins they spend.
   */
  async function readOwn(address: string, sent: readonly Transaction[]) {
    const { transactions } = await blockbook.address(address, 'txs', sent.length + 1);
    const listed = new Set(transactions.map(({ id }) => id));
    const isOwn = (senders: string[]) => senders.length > 0 && senders.every((sender) => sender === address);
    const own = transactions.filter(({ from }) => isOwn(from));
    const waiting = own.filter(({ confirmations }) => confirmations === 0);
    const unlisted = sent.filter(({ id }) => !listed.has(id));
    const sources = new Map([
      ...[...waiting, ...unlisted].map(({ id, inputs }) => [id, inputs.map(({ txid }) => txid)] as const),
    ]);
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

  /** Transactions of the last blocks whose coins have to rest longer than others. */
  async function readPegOuts(unspent: readonly UnspentOutput[]) {
    const isYoung = ({ confirmations }: UnspentOutput) => confirmations > 0 && confirmations < PEGOUT_MATURITY;
    const ids = coin === COIN.LTC ? unspent.filter(isYoung).map(({ txid }) => txid) : [];
    const outputs = await fewAtATime(ids, outputsOf);
    return new Set(ids.filter((_, place) => outputs[place]?.slice(0, 1).some(holdsMwebBalance)));
  }

  return {
    /** `address` is written as the indexer writes it. */
    async read(address: string, owner: Uint8Array): Promise<OwnCoins> {
      const listed = await blockbook.unspent(address);
      const sent = sentBy(address).map(({ rawTX }) => readTransaction(hexToBytes(rawTX)));
      for (const { id, outputs } of sent) proven.set(id, Promise.resolve(outputs));
      const change = sent.flatMap(({ id, outputs }) =>
        outputs.flatMap(({ script, amount }, index): UnspentOutput[] =>
          equalBytes(script, owner) ? [{ txid: id, index, amount, confirmations: 0, coinbase: false }] : [],
        ),
      );
      const spent = new Set(sent.flatMap(({ inputs }) => inputs.map(placeOf)));
      const coins = new Map([...change, ...listed].map((output) => [placeOf(output), output]));
      const unspent = [...coins.values()]
        .filter((output) => !spent.has(placeOf(output)))
        .sort((a, b) => Number(b.amount - a.amount));

      const pegOuts = await readPegOuts(unspent);
      const isMature = ({ txid, confirmations, coinbase }: UnspentOutput) =>
        confirmations >= (coinbase ? MATURITY : 1) && !pegOuts.has(txid);
      const others = unspent.filter((output) => !isMature(output));
      const { ids, sources } = others.length > 0 ? await readOwn(address, sent) : NONE;
      const confirmed = unspent.filter(isMature);
      const ownChange = others.filter(({ txid }) => ids.has(txid));
      const claimed = lostBy(address).map(({ rawTX }) => {
        const places = readTransaction(hexToBytes(rawTX)).inputs.map(placeOf);
        return [...confirmed, ...ownChange].find((output) => places.includes(placeOf(output)));
      });
      return {
        confirmed,
        change: ownChange,
        waiting: others.filter(({ txid }) => !ids.has(txid)),
        claimed: claimed.every((output) => output !== undefined) ? [...new Set(claimed)] : undefined,
        isRelayed(spending) {
          const chain = new Set(spending.map(({ txid }) => txid).filter((id) => sources.has(id)));
          for (const id of chain)
            for (const source of sources.get(id) ?? []) if (sources.has(source)) chain.add(source);
          return chain.size < MAX_UNCONFIRMED_CHAIN;
        },
      };
    },

    /** Fails when the transaction that a coin comes from tells another amount or owner. */
    async prove({ txid, index, amount }: Coin, owner: Uint8Array): Promise<void> {
      const output = (await outputsOf(txid))[index];
      if (output?.amount !== amount || !equalBytes(output.script, owner)) throw untrue();
    },
  };
}

const untrue = () => new Error("The indexer's coins don't match the transactions that they come from");
