/** The JSON-RPC API of the XRP Ledger's nodes. */
import { formatUnits } from 'ethers';
import type { BackEnd, SandboxRequest } from '../types.ts';
import { Refusal } from './refusal.ts';
import { BASE_RESERVE, LOWEST_FEE, OWNER_RESERVE, readPayment, type XrpLedger, type XrpRecord } from './xrpLedger.ts';

type Json = Record<string, unknown>;

/** The XRP Ledger's result codes, each with its number and its message. */
const RESULTS: Record<string, [code: number, message: string]> = {
  tesSUCCESS: [0, 'The transaction was applied. Only final in a validated ledger.'],
  telINSUF_FEE_P: [-394, 'Fee insufficient.'],
  temBAD_AMOUNT: [-298, 'Malformed: Bad amount.'],
  temREDUNDANT: [-275, 'The transaction is redundant.'],
  tefALREADY: [-198, 'The exact transaction was already in this ledger.'],
  tefBAD_AUTH: [-196, "Transaction's public key is not authorized."],
  tefPAST_SEQ: [-190, 'This sequence number has already passed.'],
  tefMAX_LEDGER: [-186, 'Ledger sequence too high.'],
  terINSUF_FEE_B: [-97, "Account balance can't pay fee."],
  terNO_ACCOUNT: [-96, 'The source account does not exist.'],
  telCAN_NOT_QUEUE_FEE: [-381, 'Can not queue at this time: fee insufficient to replace queued transaction.'],
  terQUEUED: [-89, 'Held until escalated fee drops.'],
  terPRE_SEQ: [-92, 'Missing/inapplicable prior transaction.'],
  tecUNFUNDED_PAYMENT: [104, 'Insufficient XRP balance to send.'],
  tecNO_DST: [124, 'Destination does not exist. It must be created.'],
  tecNO_DST_INSUF_XRP: [125, 'Destination does not exist. Too little XRP sent to create it.'],
  tecPATH_DRY: [128, 'Path could not send partial amount.'],
};

/** Maximum number of trust lines (token balances) in one reply. */
const PAGE = 200;

/** Converts a time to the XRP Ledger's format: seconds since the year 2000. */
const ledgerTime = (time: number) => Math.floor((time - Date.UTC(2000, 0, 1)) / 1000);

export function createXrpNode(ledger: XrpLedger): BackEnd {
  const { blocks } = ledger;

  // Turns a missing account into a refusal. A malformed address is already refused inside
  // `ledger.account`, which may also book the address's starting coins, so even a query can add
  // records.
  function accountOf(address: unknown) {
    const account = ledger.account(String(address));
    if (!account) throw new Refusal('Account not found.', 'actNotFound');
    return account;
  }

  // Coins that the sandbox created have no signed payment, so the same fields are built from the
  // record. `validated` is fixed at true, so callers must first check that the record is in a
  // block, as `tx` does.
  function describeTransaction(record: XrpRecord): Json {
    const { hash, source, from, to, amount, fee, block, time } = record;
    const payment = source ?? {
      TransactionType: 'Payment',
      Account: from[0],
      Destination: to[0],
      Amount: String(amount),
      Fee: String(fee),
    };
    // The ledger carries out a payment in full or refuses it, so the delivered amount equals the
    // amount asked for.
    const meta = { TransactionResult: 'tesSUCCESS', delivered_amount: payment.Amount };
    return { ...payment, hash, ledger_index: block, date: ledgerTime(time), meta, validated: true };
  }

  const methods: Record<string, (parameters: Json) => Json> = {
    server_state: ({ ledger_index }) => {
      // Servers with the full history don't support `server_state` themselves. They forward the request to a node only
      // if it is about the current ledger.
      if (ledger_index !== 'current') throw new Refusal('Unknown method.', 'unknownCmd');
      // The reserves are converted to numbers because JSON can't hold a bigint. A client adds them
      // up as the ledger does: an account with two tokens must keep 1000000 + 2 × 200000 = 1400000
      // drops.
      const validated_ledger = {
        seq: blocks.height(),
        hash: blocks.hash(blocks.height()).toUpperCase(),
        close_time: ledgerTime(blocks.now()),
        base_fee: Number(LOWEST_FEE),
        reserve_base: Number(BASE_RESERVE),
        reserve_inc: Number(OWNER_RESERVE),
      };
      // A load factor equal to the load base means that the fee isn't multiplied.
      return { state: { server_state: 'full', load_base: 256, load_factor: 256, validated_ledger } };
    },
    fee: () => {
      const fee = String(LOWEST_FEE);
      const drops = { base_fee: fee, median_fee: '5000', minimum_fee: fee, open_ledger_fee: fee };
      return { current_ledger_size: '40', drops, ledger_current_index: blocks.height() + 1 };
    },
    // `Sequence` is the next number that the ledger will carry out, and queued payments don't
    // advance it. With `Sequence` 5 and payments 5 and 6 in the queue, the reply has `txn_count`
    // 2, lowest 5 and highest 6, and the next payment to queue needs 7. The lowest and highest are
    // left out for an empty queue, where `Math.min` would give Infinity.
    account_info: ({ account, queue }) => {
      const { balance, sequence, tokens } = accountOf(account);
      const queued = ledger.queued(String(account));
      return {
        account_data: {
          Account: account,
          Balance: String(balance),
          Flags: 0,
          LedgerEntryType: 'AccountRoot',
          OwnerCount: tokens.size,
          Sequence: sequence,
        },
        ...(queue === true && {
          queue_data: {
            txn_count: queued.length,
            ...(queued.length > 0 && { lowest_sequence: Math.min(...queued), highest_sequence: Math.max(...queued) }),
          },
        }),
        ledger_current_index: blocks.height() + 1,
        validated: false,
      };
    },
    // The marker is the position of the next token, as text. With 450 tokens, the first reply has
    // 200 lines and marker "200", the second has marker "400", and the third has 50 lines and no
    // marker. This works across requests because a Map keeps its insertion order: a changed
    // balance stays in place and a new token goes to the end.
    account_lines: ({ account, marker = '0' }) => {
      const tokens = [...accountOf(account).tokens];
      const end = Number(marker) + PAGE;
      const lines = tokens.slice(Number(marker), end).map(([id, balance]) => {
        const [currency, issuer] = id.split('.');
        const limits = { limit: '1000000000', limit_peer: '0', quality_in: 0, quality_out: 0 };
        // In a trust line, `account` is the other side, here the issuer. The 6 must match the
        // ledger's `TOKEN_DECIMALS`. A balance of 4250000 becomes "4.25", and 4000000 becomes "4"
        // because the ending ".0" is cut off.
        return { account: issuer, balance: formatUnits(balance, 6).replace(/\.0$/, ''), currency, ...limits };
      });
      return { account, lines, ...(end < tokens.length && { marker: String(end) }) };
    },
    // Servers with the full history find a transaction only after it is in a validated ledger.
    tx: ({ transaction }) => {
      const found = ledger.record(String(transaction));
      if (!found || blocks.confirmations(found.block) === 0) throw new Refusal('Transaction not found.', 'txnNotFound');
      return describeTransaction(found);
    },
    // Never books a payment that would fail and only cost its fee. Real nodes do book such a payment, unless the
    // request contains "fail_hard".
    submit: ({ tx_blob }) => {
      // Stays outside the `try` on purpose of the reply's shape: a payment that can't be read or
      // has a wrong signature reaches `answer` and becomes an error reply, while a refusal by the
      // ledger becomes an `engine_result` in a successful one.
      const { payment, hash } = readPayment(String(tx_blob));
      let engine_result = 'tesSUCCESS';
      try {
        ledger.accept(payment, hash);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        // The code isn't always a failure, since a payment that was put in the queue also arrives
        // here, as `terQUEUED`.
        engine_result = String(error.code);
      }
      // A code without an entry in `RESULTS` leaves both values undefined, and JSON then omits
      // them. A new refusal code in the ledger's `accept` therefore needs an entry there.
      const [engine_result_code, engine_result_message] = RESULTS[engine_result] ?? [];
      return { engine_result, engine_result_code, engine_result_message, tx_blob, tx_json: { ...payment, hash } };
    },
  };

  const answer = ({ body }: SandboxRequest) => {
    // The defaults cover a missing method, missing `params` and an empty list, so that methods can
    // always destructure their parameters. Only the first element of `params` is read.
    const { method = '', params: [parameters = {}] = [] } = body as { method?: string; params?: Json[] };
    const run = methods[method];
    try {
      if (!run) throw new Refusal('Unknown method.', 'unknownCmd');
      return { result: { ...run(parameters), status: 'success' } };
    } catch (error) {
      // Only refusals become replies. Other errors are passed on, so that a programming mistake
      // isn't reported as an answer of the ledger.
      if (!(error instanceof Refusal)) throw error;
      // Repeats the request in the error reply, with the method's name as `command`.
      const request = { command: method, ...parameters };
      return { result: { error: error.code, error_message: error.message, request, status: 'error' } };
    }
  };

  return { prefix: '/node/xrp', routes: { 'POST /': answer } };
}
