/** The chains of the sandbox: their nodes, and what other back ends and tests may know of them and do to them. */
import type { Ticker } from '../../wallet-sdk/coins.ts';
import type { BackEnd, SandboxWorld } from '../types.ts';
import { createBnbLedger, createBnbNode } from './bnbNode.ts';
import { createTransferReader } from './bnbTransfer.ts';
import { createEvmLedger, EVM_COINS, type EvmTicker } from './evmLedger.ts';
import { createEvmNode } from './evmNode.ts';
import { createEvmRpc } from './evmRpc.ts';
import { createExplorer } from './explorer.ts';
import {
  type ChainRecord,
  type HistoryPage,
  type HistoryQuery,
  historyPage,
  type Ledger,
  type Token,
} from './records.ts';
import { createServices } from './services.ts';
import { createTronIndexer } from './tronIndexer.ts';
import { createTronLedger, type TronLedger } from './tronLedger.ts';
import { createTronRoutes } from './tronNode.ts';
import { readTransaction } from './tronTransaction.ts';
import { UTXO_COINS, type UtxoTicker } from './utxoCoins.ts';
import { createUtxoLedger } from './utxoLedger.ts';
import { createUtxoNode } from './utxoNode.ts';
import { createXrpLedger, readPayment, type XrpLedger } from './xrpLedger.ts';
import { createXrpNode } from './xrpNode.ts';

export type { ChainRecord, HistoryPage } from './records.ts';

export interface ChainSettings {
  /** Gives every address something to try the wallet with when it is first looked up. */
  startingCoins?: boolean;
  /** Hears of everything that another set of the same chains has to `repeat` to stand as this one. */
  onChange?: (change: Change) => void;
}

/** A transaction that was taken, a payment out of nowhere, blocks that were added, or a loss of what waited for one. */
export interface Change {
  coin: Ticker;
  kind: 'accept' | 'fund' | 'lose' | 'mine';
  args: unknown[];
}

export interface Chains {
  backEnds: BackEnd[];
  /** Base units, with what waits for its block; of a token when its id is given. */
  balance(coin: Ticker, address: string, token?: string): bigint;
  /** The tokens that the address holds or has held. */
  tokens(coin: Ticker, address: string): (Token & { balance: bigint })[];
  history(coin: Ticker, address: string, query?: HistoryQuery): HistoryPage;
  /** Pays the address out of nowhere, in base units. */
  fund(coin: Ticker, address: string, amount: bigint, token?: string): void;
  /** Broadcasts a signed transaction, in the form in which the wallet hands it on, and answers its id. */
  submit(coin: Ticker, rawTX: string, signature: string): string;
  /** The nodes forget what waits for its block. Only where transactions count from their block on. */
  lose(coin: Ticker): void;
  record(coin: Ticker, hash: string): ChainRecord | undefined;
  isMined(coin: Ticker, hash: string): boolean;
  /** TRON's own state: other back ends read its accounts and add contracts to it. */
  tron: TronLedger;
  /** Can be made busy. */
  xrp: XrpLedger;
  /** Adds blocks on every chain; by default, as many as confirm all that came in. */
  mine(blocks?: number): void;
  repeat(change: Change): void;
}

export function createChains(world: SandboxWorld, { startingCoins = true, onChange }: ChainSettings = {}): Chains {
  const utxo = (Object.keys(UTXO_COINS) as UtxoTicker[]).map((coin) => createUtxoLedger(world, coin, startingCoins));
  const evm = (Object.keys(EVM_COINS) as EvmTicker[]).map((coin) => createEvmLedger(world, coin, startingCoins));
  const tron = createTronLedger(world, startingCoins);
  const xrp = createXrpLedger(world, startingCoins);
  const bnb = createBnbLedger(world, startingCoins);
  const ledgers: Ledger[] = [...utxo, ...evm, tron, xrp, bnb];
  const of = (coin: Ticker) => {
    const ledger = ledgers.find((one) => one.coin === coin);
    if (!ledger) throw new Error(`No chain of ${coin}`);
    return ledger;
  };
  const changersOf = (coin: Ticker) => {
    const ledger = of(coin) as unknown as Record<Change['kind'], (...args: unknown[]) => unknown>;
    return { accept: ledger, fund: ledger, lose: ledger, mine: of(coin).blocks as unknown as typeof ledger };
  };
  for (const { coin } of onChange ? ledgers : []) {
    for (const [name, owner] of Object.entries(changersOf(coin))) {
      const kind = name as Change['kind'];
      const change = owner[kind];
      if (!change) continue;
      owner[kind] = (...args) => {
        const result = change(...args);
        onChange?.({ coin, kind, args });
        return result;
      };
    }
  }

  return {
    backEnds: [
      ...utxo.map(createUtxoNode),
      ...evm.flatMap((ledger) => [createEvmNode(ledger), createEvmRpc(ledger)]),
      createTronIndexer(tron, createTronRoutes(tron)),
      createXrpNode(xrp),
      createBnbNode(bnb),
      createServices(world),
      ...ledgers.map(createExplorer),
    ],
    balance: (coin, address, token) => of(coin).balance(address, token),
    tokens: (coin, address) => of(coin).tokens(address),
    history: (coin, address, query = {}) => historyPage(of(coin), address, query),
    fund: (coin, address, amount, token) => of(coin).fund(address, amount, token),
    submit(coin, rawTX, signature) {
      if (coin === 'TRX') {
        return tron.accept(readTransaction(rawTX, [Buffer.from(signature, 'base64').toString('hex')]));
      }
      if (coin === 'XRP') {
        const { payment, hash } = readPayment(rawTX);
        xrp.accept(payment, hash);
        return hash;
      }
      if (coin === 'BNB') {
        const transfer = createTransferReader()(rawTX);
        bnb.accept(transfer);
        return transfer.hash;
      }
      const ethereum = evm.find((one) => one.coin === coin);
      if (ethereum) return ethereum.accept(`0x${rawTX}`);
      const ledger = utxo.find((one) => one.coin === coin);
      if (!ledger) throw new Error(`No chain of ${coin}`);
      return ledger.accept(rawTX);
    },
    lose: (coin) => of(coin).lose?.(),
    record: (coin, hash) => of(coin).record(hash),
    isMined(coin, hash) {
      const record = of(coin).record(hash);
      return record !== undefined && of(coin).blocks.confirmations(record.block) > 0;
    },
    tron,
    xrp,
    mine: (blocks) => {
      for (const ledger of ledgers) ledger.blocks.mine(blocks);
    },
    repeat: ({ coin, kind, args }) => void changersOf(coin)[kind][kind](...args),
  };
}
