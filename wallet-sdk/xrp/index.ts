/**
 * The XRP Ledger over a node's JSON-RPC: account_info, account_lines, server_state, fee, submit, tx.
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

/** Ledgers, of about four seconds, in which a payment may be taken: one that seemed lost can't turn up later. */
const LIFETIME = 75;
const MAX_TAG = 2 ** 32 - 1;
/** The ledger counts the seconds from the year 2000 on. */
const EPOCH = Date.UTC(2000) / 1000;

/** "Queued" until the ledger is less busy; "already" is what a payment is told that comes twice. */
const ACCEPTED = ['tesSUCCESS', 'terQUEUED', 'tefALREADY'];

const placeOf = ({ rawTX }: SignedTransaction) => readPlace(hexToBytes(rawTX));

/** Drops that an account keeps, and so many more for each thing it owns, while a node doesn't tell how much it is now. */
const HIGHEST_RESERVE = { reserve_base: 20_000_000, reserve_inc: 5_000_000 };

/** What servers answer that are busy or lost touch, also after they have handed a payment on. */
const OUT_OF_ORDER = new Set<unknown>([
  ...['tooBusy', 'slowDown', 'noNetwork', 'noCurrent', 'internal'],
  ...['failedToForward', 'connectionError', 'requestError', 'timeout', 'invalidResponse'],
]);

/** The ledger's refusal, by its name. */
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

  /** Servers that only know the past hand on what is about the current ledger, and refuse this question otherwise. */
  async function readLatestLedger() {
    const { state } = await ask('server_state', { ledger_index: 'current' });
    return record(record(state).validated_ledger ?? {});
  }

  async function readReserves() {
    const told = await readLatestLedger().catch((error) => {
      if (error instanceof LedgerError) return {};
      throw error;
    });
    const { reserve_base, reserve_inc } = { ...HIGHEST_RESERVE, ...told };
    return { base: baseUnits(reserve_base, 'reserve'), increment: baseUnits(reserve_inc, 'reserve') };
  }

  /** As the server knows it, with payments that aren't in a ledger yet. `sequence` is the next free number. */
  async function readLatest(account: string) {
    const info = await ask('account_info', { account, ledger_index: 'current', queue: true });
    const { Account, Balance, Sequence, OwnerCount } = record(info.account_data);
    if (Account !== account) throw unreadable();
    // Payments that wait for a less busy ledger have their numbers already.
    const { highest_sequence: queued } = record(info.queue_data ?? {});
    const afterQueued = queued === undefined ? 0 : Number(baseUnits(queued, 'sequence')) + 1;
    return {
      balance: baseUnits(Balance, 'balance'),
      sequence: Math.max(Number(baseUnits(Sequence, 'sequence')), afterQueued),
      ledger: Number(baseUnits(info.ledger_current_index, 'ledger')),
      owned: baseUnits(OwnerCount, 'count'),
    };
  }

  /** With what this wallet has just handed over; nothing for an account that doesn't exist. */
  async function readAccount(address: string) {
    const account = classicXrpAddress(decodeXrpAddress(address).account);
    try {
      const [latest, reserves] = await Promise.all([readLatest(account), readReserves()]);
      const numbersOf = (payments: readonly SignedTransaction[]) =>
        payments.map((payment) => placeOf(payment).sequence);
      const [taken, free] = [numbersOf(sent(address)), numbersOf(lost(address))];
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

  /** Servers tell them in pages. */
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
      // Without "fail_hard" the ledger books the fee of a payment that can't succeed.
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

    /** Some servers know a payment only in a validated ledger. Its number is taken as soon as it is booked or queued. */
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

/** An address may bring a tag along; what was typed must not contradict it. */
function readTag(typed: string | undefined, ofAddress: number | undefined): number | undefined {
  if (!typed) return ofAddress;
  const tag = Number(baseUnits(typed, 'tag'));
  if (tag > MAX_TAG || (ofAddress ?? tag) !== tag) throw new Error('The destination tag is wrong');
  return tag;
}
