/**
 * The simulated chains of the sandbox: back ends that imitate their nodes, and functions with which other back ends and
 * tests read and change the chains.
 */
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
  /** Gives every address some coins and tokens when it is first looked up, so that the wallet can be tried. */
  startingCoins?: boolean;
  /**
   * Called with every change to the chains. A second set of chains reaches the same state when it gets the same changes
   * through `repeat`.
   */
  onChange?: (change: Change) => void;
}

/**
 * A change to a chain: an accepted transaction, coins created by the sandbox ("fund"), the loss of all pending
 * transactions, or new blocks.
 */
export interface Change {
  coin: Ticker;
  kind: 'accept' | 'fund' | 'lose' | 'mine';
  args: unknown[];
}

export interface Chains {
  backEnds: BackEnd[];
  /**
   * Returns the address's balance of the coin, or of the token with the id `token`, in base units. Pending transactions
   * are included.
   */
  balance(coin: Ticker, address: string, token?: string): bigint;
  /** The tokens that the address holds or has held. */
  tokens(coin: Ticker, address: string): (Token & { balance: bigint })[];
  history(coin: Ticker, address: string, query?: HistoryQuery): HistoryPage;
  /** Creates coins and pays them to an address. `amount` is in base units. */
  fund(coin: Ticker, address: string, amount: bigint, token?: string): void;
  /**
   * Broadcasts a signed transaction and returns its id. `rawTX` and `signature` have the format in which the wallet
   * sends deposits to the swap back end.
   */
  submit(coin: Ticker, rawTX: string, signature: string): string;
  /**
   * Makes the nodes forget all pending transactions. Only works on chains that change balances when a transaction is
   * mined; the sandbox's TRON, XRP Ledger and Beacon Chain change them as soon as a transaction arrives.
   */
  lose(coin: Ticker): void;
  record(coin: Ticker, hash: string): ChainRecord | undefined;
  isMined(coin: Ticker, hash: string): boolean;
  /** The ledger of TRON. Other back ends read its accounts and add contracts to it. */
  tron: TronLedger;
  /** The XRP Ledger, which tests can make busy with `setBusy`. */
  xrp: XrpLedger;
  /** Adds blocks on every chain. By default, as many as are needed to mine all pending transactions. */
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
