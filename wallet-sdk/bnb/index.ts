/**
 * Client for the BNB Beacon Chain over the HTTP API of a node, under /api/v1. The client uses GET account/…, fees,
 * node-info and tx/…?format=json, and POST broadcast?sync=1 with the transaction in hexadecimal.
 */
import { bytesToHex, hexToBytes, utf8ToBytes } from '@noble/hashes/utils.js';
import { bnbAddress, decodeBnbAddress } from '../addresses/accounts.ts';
import { baseUnits, unitsOfDecimal } from '../amounts.ts';
import { type Json, list, record, text, unreadable } from '../answers.ts';
import { built, type Chain, type ChainContext, notBuilt, type SignedTransaction } from '../chain.ts';
import { COIN } from '../coins.ts';
import { HttpError, type HttpRequest, NoAnswer, Refused } from '../http.ts';
import { decodeTransfer, encodeTransfer, readTransfer, signTransfer, transactionId } from './transfer.ts';

const CHAIN_ID = 'Binance-Chain-Tigris';
const BNB = 'BNB';
/** Decimals of BNB and of all tokens on this chain. */
const DECIMALS = 8;
const MAX_MEMO_SIZE = 128;
/** The error for a transaction that the node has already. */
const ALREADY_KNOWN = /already exists/;
/**
 * Nodes can't find a transaction before it is in a block. So the wallet waits for this many new blocks before it
 * concludes that a node doesn't have a transaction.
 */
const BLOCKS_TO_WAIT = 2;
const PAUSE = 1_000;
/** How long to wait for `BLOCKS_TO_WAIT` new blocks, in milliseconds. Normally there is a block every second. */
const LONGEST_WAIT = 20_000;

const sequenceOf = ({ rawTX }: SignedTransaction) => readTransfer(hexToBytes(rawTX)).sequence;

export function createBnbChain({ node, request, sent, lost }: ChainContext): Chain {
  const ask = (path: string, question?: HttpRequest) => request(`${node}/api/v1/${path}`, question);

  /** Fetches a record. Resolves with undefined if the node doesn't have it. */
  async function find(path: string): Promise<Json | undefined> {
    try {
      return record(await ask(path));
    } catch (error) {
      if (error instanceof HttpError && error.status === 404) return undefined;
      throw error;
    }
  }

  async function readAccount(address: string) {
    const account = await find(`account/${address}`);
    if (account && account.address !== address) throw unreadable();
    const balances = list(account?.balances).map(({ symbol, free }): [string, bigint] => [
      text(symbol),
      unitsOfDecimal(free, DECIMALS),
    ]);
    return {
      accountNumber: baseUnits(account?.account_number ?? 0, 'account number'),
      sequence: baseUnits(account?.sequence ?? 0, 'sequence'),
      balances: new Map(balances),
    };
  }

  const newestBlock = async () => record(record(await ask('node-info')).sync_info);
  const height = async () => Number(baseUnits((await newestBlock()).latest_block_height, 'height'));

  async function transferFee(): Promise<bigint> {
    const fees = list(await ask('fees')).map(({ fixed_fee_params }) => record(fixed_fee_params ?? {}));
    return baseUnits(fees.find(({ msg_type }) => msg_type === 'send')?.fee, 'fee');
  }

  return {
    async build({ from, to, amount, options: { tokenID: asset = BNB, memo = '' } }) {
      if (utf8ToBytes(memo).length > MAX_MEMO_SIZE) throw new Error('The memo is too long');
      const [{ accountNumber, sequence, balances }, fee] = await Promise.all([readAccount(from), transferFee()]);
      const held = balances.get(asset) ?? 0n;
      const spendable = asset === BNB ? held - fee : held;
      if (amount > spendable || (balances.get(BNB) ?? 0n) < fee) {
        return notBuilt(COIN.BNB, from, { sendAll: asset === BNB && spendable > 0n });
      }
      const parties = { from: decodeBnbAddress(from), to: decodeBnbAddress(to) };
      // If a transfer was lost, the new one uses the same sequence number, so that only one of the two can get into a
      // block. Otherwise the new transfer takes the number after those that this wallet has just used, because the node
      // counts a transfer only once it is in a block.
      const [free] = lost(from)
        .map(sequenceOf)
        .sort((one, other) => Number(one - other));
      const next =
        free ?? sent(from).reduce((after, one) => (sequenceOf(one) >= after ? sequenceOf(one) + 1n : after), sequence);
      const raw = encodeTransfer({ ...parties, asset, amount, memo, accountNumber, sequence: next });
      return built(COIN.BNB, from, bytesToHex(raw), { fees: String(fee) });
    },

    sign(rawTX, key) {
      const { raw, signature } = signTransfer(decodeTransfer(hexToBytes(rawTX)), key, CHAIN_ID);
      return { rawTX: bytesToHex(raw), signature: bytesToHex(signature) };
    },

    transactionId: ({ rawTX }) => transactionId(hexToBytes(rawTX)),

    async submit({ rawTX }) {
      const question = { headers: { 'Content-Type': 'text/plain' }, body: rawTX };
      const answers = await ask('broadcast?sync=1', question).catch((error) => {
        if (error instanceof HttpError && ALREADY_KNOWN.test(JSON.stringify(error.body))) return [{ ok: true }];
        throw error;
      });
      const [answer] = list(answers);
      if (answer?.ok === false) throw new Refused(`The Beacon Chain refused the transaction: ${answer.log}`);
      if (answer?.ok !== true) throw unreadable();
    },

    async find(id) {
      const transaction = await find(`tx/${id}?format=json`);
      return (
        transaction && { block: Number(baseUnits(transaction.height, 'height')), isFailed: Boolean(transaction.code) }
      );
    },

    async isUnused({ rawTX }) {
      const start = Date.now();
      const last = (await height()) + BLOCKS_TO_WAIT;
      while ((await height()) < last) {
        if (Date.now() - start > LONGEST_WAIT) throw new NoAnswer('The Beacon Chain stands still');
        await new Promise<void>((resolve) => setTimeout(resolve, PAUSE));
      }
      const { from, sequence } = readTransfer(hexToBytes(rawTX));
      return (await readAccount(bnbAddress(from))).sequence <= sequence;
    },

    uses: (transfer) => [String(sequenceOf(transfer))],
    ending: async (transfer, from) => (sequenceOf(transfer) < (await readAccount(from)).sequence ? 'late' : undefined),

    async now() {
      const time = Date.parse(text((await newestBlock()).latest_block_time));
      if (!time) throw unreadable();
      return time;
    },

    async account(address) {
      const { balances } = await readAccount(address);
      const tokens = [...balances].filter(([id]) => id !== BNB);
      return {
        balance: String(balances.get(BNB) ?? 0),
        unconfirmedBalance: '0',
        unconfirmedTxs: 0,
        tokens: Object.fromEntries(tokens.map(([id, balance]) => [id, { id, balance: String(balance) }])),
        decimals: DECIMALS,
      };
    },
  };
}
