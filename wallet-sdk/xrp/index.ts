/**
 * Client for the XRP Ledger over a node's JSON-RPC API. The client uses account_info, account_lines, server_state, fee,
 * submit and tx.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { classicXrpAddress, decodeXrpAddress } from '../addresses/accounts.ts';
import { baseUnits, unitsOfDecimal } from '../amounts.ts';
import { type Json, list, record, text, unreadable } from '../answers.ts';
import { built, type Chain, type ChainContext, notBuilt, type SignedTransaction, WAITING } from '../chain.ts';
import { COIN } from '../coins.ts';
import { NoAnswer, Refused } from '../http.ts';
import {
  coinAmount,
  encodePayment,
  readPlace,
  signPayment,
  TOKEN_DECIMALS,
  tokenAmount,
  transactionId,
} from './payment.ts';

/**
 * How many ledgers, of about four seconds each, may pass before a payment expires. After that, a payment that seemed
 * lost can't be booked any more, and the user can safely pay again.
 */
const LIFETIME = 75;
const MAX_TAG = 2 ** 32 - 1;
/** The ledger counts seconds from the year 2000, not from 1970. */
const EPOCH = Date.UTC(2000) / 1000;

/**
 * Results that mean that the ledger has accepted a payment. "terQUEUED" means that the payment waits until the ledger
 * is less busy, and "tefALREADY" that the server has the payment already.
 */
const ACCEPTED = ['tesSUCCESS', 'terQUEUED', 'tefALREADY'];

const placeOf = ({ rawTX }: SignedTransaction) => readPlace(hexToBytes(rawTX));

/**
 * The reserve that an account has to keep, and the additional reserve for each object that it owns, in drops. These
 * values are higher than today's and are only used if a node doesn't return the current ones.
 */
const HIGHEST_RESERVE = { reserve_base: 20_000_000, reserve_inc: 5_000_000 };

/**
 * Errors of servers that are busy or have lost their connection. The outcome is then unknown, because the server may
 * have forwarded the payment before the error occurred.
 */
const OUT_OF_ORDER = new Set<unknown>([
  'tooBusy',
  'slowDown',
  'noNetwork',
  'noCurrent',
  'internal',
  'failedToForward',
  'connectionError',
  'requestError',
  'timeout',
  'invalidResponse',
]);

/** Thrown if the ledger refuses a request. `code` is the ledger's name for the reason. */
class LedgerError extends Refused {
  constructor(override readonly code: string) {
    super(`The XRP Ledger refused: ${code}`, code);
  }
}

export function createXrpChain({ node, request, sent, lost }: ChainContext): Chain {
  async function ask(method: string, parameters: object = {}): Promise<Json> {
    const result = record(record(await request(node, { body: { method, params: [parameters] } })).result);
    if (OUT_OF_ORDER.has(result.error)) throw new NoAnswer(`The XRP server is out of order: ${result.error}`);
    if (result.status !== 'success') throw new LedgerError(text(result.error));
    return result;
  }

  /**
   * Returns the latest validated ledger. Some servers have only past ledgers. The parameter "current" makes them
   * forward the request to another server instead of refusing it.
   */
  async function readLatestLedger() {
    const { state } = await ask('server_state', { ledger_index: 'current' });
    return record(record(state).validated_ledger ?? {});
  }

  async function readReserves() {
    const ledger = await readLatestLedger().catch((error) => {
      if (error instanceof LedgerError) return {};
      throw error;
    });
    const { reserve_base, reserve_inc } = { ...HIGHEST_RESERVE, ...ledger };
    return { base: baseUnits(reserve_base, 'reserve'), increment: baseUnits(reserve_inc, 'reserve') };
  }

  /**
   * Returns an account's state on the server, including payments that aren't in a ledger yet. `sequence` is the next
   * free sequence number, the ledger's name for a nonce.
   */
  async function readLatest(account: string) {
    const info = await ask('account_info', { account, ledger_index: 'current', queue: true });
    const { Account, Balance, Sequence, OwnerCount } = record(info.account_data);
    if (Account !== account) throw unreadable();
    // Payments can be queued until the ledger is less busy. Their sequence numbers are used already, but `Sequence`
    // doesn't count them.
    const { highest_sequence: queued } = record(info.queue_data ?? {});
    const afterQueued = queued === undefined ? 0 : Number(baseUnits(queued, 'sequence')) + 1;
    return {
      balance: baseUnits(Balance, 'balance'),
      sequence: Math.max(Number(baseUnits(Sequence, 'sequence')), afterQueued),
      ledger: Number(baseUnits(info.ledger_current_index, 'ledger')),
      owned: baseUnits(OwnerCount, 'count'),
    };
  }

  /**
   * Returns an account's state, including the payments that this wallet has just sent. Returns undefined if the account
   * doesn't exist.
   */
  async function readAccount(address: string) {
    const account = classicXrpAddress(decodeXrpAddress(address).account);
    try {
      const [latest, reserves] = await Promise.all([readLatest(account), readReserves()]);
      const numbersOf = (payments: readonly SignedTransaction[]) =>
        payments.map((payment) => placeOf(payment).sequence);
      const taken = numbersOf(sent(address));
      const free = numbersOf(lost(address));
      return {
        account,
        balance: latest.balance,
        sequence: free.length > 0 ? Math.min(...free) : Math.max(latest.sequence, ...taken.map((number) => number + 1)),
        ledger: latest.ledger,
        reserve: reserves.base + reserves.increment * latest.owned,
      };
    } catch (error) {
      if (error instanceof LedgerError && error.code === 'actNotFound') return undefined;
      throw error;
    }
  }

  /** Fetches all trust lines of an account, which hold its tokens. Servers return them in pages. */
  async function readTrustLines(account: string): Promise<Json[]> {
    const lines: Json[] = [];
    let marker: unknown;
    do {
      const page = await ask('account_lines', { account, ...(marker !== undefined && { marker }) });
      lines.push(...list(page.lines));
      if (page.marker !== undefined && page.marker === marker) throw unreadable();
      marker = page.marker;
    } while (marker !== undefined);
    return lines;
  }

  const networkFee = async () => baseUnits(record((await ask('fee')).drops).open_ledger_fee, 'fee');

  return {
    async build({ from, to, amount, options }) {
      const sender = await readAccount(from);
      if (!sender) return notBuilt(COIN.XRP, from, {});
      const { balance, reserve, sequence, ledger } = sender;
      const fee = options.fee ? baseUnits(options.fee, 'fee') : await networkFee();
      const spendable = balance - reserve - fee;
      if (spendable < (options.tokenID ? 0n : amount)) {
        return notBuilt(COIN.XRP, from, { sendAll: !options.tokenID && spendable > 0n });
      }

      const receiver = decodeXrpAddress(to);
      const raw = encodePayment({
        sequence,
        destinationTag: readTag(options.tag, receiver.tag),
        lastLedger: ledger + LIFETIME,
        amount: options.tokenID ? tokenAmount(amount, options.tokenID) : coinAmount(amount),
        fee,
        account: decodeXrpAddress(from).account,
        destination: receiver.account,
      });
      return built(COIN.XRP, from, bytesToHex(raw), { fees: String(fee) });
    },

    sign(rawTX, key) {
      const { raw, signature } = signPayment(hexToBytes(rawTX), key);
      return { rawTX: bytesToHex(raw), signature: bytesToHex(signature) };
    },

    transactionId: ({ rawTX }) => transactionId(hexToBytes(rawTX)),

    async submit(payment) {
      // "fail_hard" makes the server refuse a payment that can't succeed. Without it, the ledger would still charge the
      // payment's fee.
      const { engine_result } = await ask('submit', { tx_blob: payment.rawTX.toUpperCase(), fail_hard: true });
      if (!ACCEPTED.includes(text(engine_result))) throw new LedgerError(text(engine_result));
    },

    async find(id) {
      try {
        const { validated, meta, ledger_index } = await ask('tx', { transaction: id });
        if (!validated) return WAITING;
        const isFailed = record(meta).TransactionResult !== 'tesSUCCESS';
        return { block: Number(baseUnits(ledger_index, 'ledger')), isFailed };
      } catch (error) {
        if (error instanceof LedgerError && error.code === 'txnNotFound') return undefined;
        throw error;
      }
    },

    /**
     * Returns whether a payment's sequence number is unused, which proves that the ledger doesn't have the payment.
     * Some servers can't find a payment before it is in a validated ledger, but they count its sequence number as used
     * as soon as it is booked or queued.
     */
    async isUnused(payment) {
      const { account, sequence } = placeOf(payment);
      return (await readLatest(classicXrpAddress(account))).sequence <= sequence;
    },

    uses: (payment) => [String(placeOf(payment).sequence)],

    async ending(payment) {
      const { seq } = await readLatestLedger();
      return Number(baseUnits(seq, 'ledger')) > placeOf(payment).lastLedger ? 'late' : undefined;
    },

    async now() {
      const { close_time } = await readLatestLedger();
      return (Number(baseUnits(close_time, 'time')) + EPOCH) * 1000;
    },

    async account(address) {
      const found = await readAccount(address);
      const reserve = found ? found.reserve : (await readReserves()).base;
      const lines = found ? await readTrustLines(found.account) : [];
      const tokens = lines
        .filter(({ balance }) => !text(balance).startsWith('-'))
        .map(({ currency, account, balance }) => ({
          id: `${currency}.${account}`,
          balance: String(unitsOfDecimal(balance, TOKEN_DECIMALS)),
        }));
      return {
        balance: String(found?.balance ?? 0),
        unconfirmedBalance: '0',
        unconfirmedTxs: 0,
        tokens: Object.fromEntries(tokens.map((token) => [token.id, token])),
        decimals: TOKEN_DECIMALS,
        specific: { reserve_balance: String(reserve), Active: found !== undefined },
      };
    },
  };
}

/** Returns the destination tag, which the user can type or which the address can contain. Throws if the two differ. */
function readTag(typed: string | undefined, ofAddress: number | undefined): number | undefined {
  if (!typed) return ofAddress;
  const tag = Number(baseUnits(typed, 'tag'));
  if (tag > MAX_TAG || (ofAddress ?? tag) !== tag) throw new Error('The destination tag is wrong');
  return tag;
}
