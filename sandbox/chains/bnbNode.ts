/** The BNB Beacon Chain: its ledger, and the HTTP API of its nodes. */
import { formatUnits } from 'ethers';
import { type Answer, type BackEnd, Reply, type SandboxWorld } from '../types.ts';
import { createBlocks } from './blocks.ts';
import { type BnbTransfer, CHAIN_ID, createTransferReader, isAddress, toAddress } from './bnbTransfer.ts';
import { createFaucet, type Payment } from './faucet.ts';
import type { ChainRecord, Ledger } from './records.ts';
import { Refusal } from './refusal.ts';
import { findToken, tokenToFund } from './tokens.ts';

const BNB = 'BNB';
/**
 * In the smallest unit, of which 100,000,000 make one BNB. Transfers of tokens pay it in BNB too.
 */
export const TRANSFER_FEE = 37_500n;
const MOST_LETTERS = 128;

/**
 * `number` is fixed when the account is created. `sequence` is the number that the next transfer
 * must carry, so it counts accepted transfers, including those still pending.
 */
interface BnbAccount {
  number: number;
  sequence: number;
  /** Balances of the coin and the tokens, by symbol. */
  balances: Map<string, bigint>;
}

export interface BnbLedger extends Ledger {
  coin: 'BNB';
  account(address: string): BnbAccount | undefined;
  accept(transfer: BnbTransfer): void;
}

/**
 * Keeps balances in `accounts` and the history in `booked`. Payments and transfers change both
 * together, so that the history explains the balances, apart from the fee shown for the faucet's
 * payments.
 */
export function createBnbLedger(world: SandboxWorld, startingCoins: boolean): BnbLedger {
  const blocks = createBlocks(world, BNB, 385_000_000);
  const faucet = createFaucet(world, BNB, startingCoins);
  const accounts = new Map<string, BnbAccount>();
  const booked: ChainRecord[] = [];

  // Creates the account at its first credit and numbers it from 1. A negative amount is a debit,
  // which isn't checked here: `accept` has to make sure beforehand that the balance suffices.
  function add(address: string, symbol: string, amount: bigint) {
    const account = accounts.get(address) ?? { number: accounts.size + 1, sequence: 0, balances: new Map() };
    accounts.set(address, account);
    account.balances.set(symbol, (account.balances.get(symbol) ?? 0n) + amount);
  }

  // Books a payment from the faucet. The fee appears in the record, but nobody is charged for it,
  // and the receiver gets the full amount.
  function pay(address: string, { hash, token, amount, time }: Payment, block: number) {
    add(address, token?.id ?? BNB, amount);
    const record = { hash: hash.toString('hex').toUpperCase(), token, amount, from: [toAddress(faucet.payer)] };
    booked.push({ ...record, kind: 'transfer', to: [address], fee: TRANSFER_FEE, memo: '', time, block });
  }

  // Books the faucet's welcome payments before it reads the account, so they appear at the first
  // look at an address. This relies on `welcome` returning each payment once, or every look would
  // add the coins again. Returns `undefined` for a valid address that has never received anything.
  function lookUp(address: string): BnbAccount | undefined {
    if (!isAddress(address)) throw new Refusal('decoding bech32 failed', 400);
    for (const payment of faucet.welcome(address)) pay(address, payment, blocks.at(payment.time));
    return accounts.get(address);
  }

  return {
    coin: BNB,
    blocks,
    account: lookUp,
    // Hashes are stored in capitals, so the given one is converted before the comparison.
    record: (hash) => booked.find((one) => one.hash === hash.toUpperCase()),
    records(address) {
      // Called for its effect: welcome payments must be booked before the history is filtered.
      lookUp(address);
      return booked.filter(({ from, to }) => from.includes(address) || to.includes(address));
    },
    balance: (address, token = BNB) => lookUp(address)?.balances.get(token) ?? 0n,
    tokens: (address) =>
      [...(lookUp(address)?.balances ?? [])].flatMap(([symbol, balance]) => {
        // Symbols without a known token are dropped from the list.
        const token = findToken(BNB, symbol);
        return token ? [{ ...token, balance }] : [];
      }),
    // Uses the current block, so a gift has one confirmation at once, unlike a transfer.
    fund: (address, amount, id) => pay(address, faucet.gift(amount, tokenToFund(BNB, id)), blocks.height()),
    // Makes every check before the first change, so a refused transfer leaves balances, sequence
    // number and history untouched.
    accept({ hash, from, to, symbol, amount, memo, accountNumber, sequence }) {
      const account = accounts.get(from);
      const refuse = (code: number, message: string) => new Refusal(message, code);
      // Nodes refuse a transaction that they have already received, even after it was mined.
      if (booked.some((one) => one.hash === hash)) throw refuse(1, 'tx already exists in cache');
      if (!account || account.number !== accountNumber) throw refuse(3, 'Invalid account number');
      // If the account expects 0, a transfer with sequence 1 is refused until the one with 0 has
      // been accepted.
      if (account.sequence !== sequence) {
        throw refuse(3, `Invalid sequence. Got ${sequence}, expected ${account.sequence}`);
      }
      if (memo.length > MOST_LETTERS) throw refuse(12, `maximum number of characters is ${MOST_LETTERS}`);
      if (amount <= 0n) throw refuse(10, 'invalid coins');
      const held = (asset: string) => account.balances.get(asset) ?? 0n;
      // The fee is due in BNB whatever is sent. With 200,000,000 units of BNB, sending all of them
      // fails, since 200,037,500 would be needed. For a token, both the fee in BNB and the amount
      // in the token must be there.
      if (held(BNB) < TRANSFER_FEE + (symbol === BNB ? amount : 0n) || held(symbol) < amount) {
        throw refuse(5, `${held(symbol)}${symbol} < ${amount}${symbol}`);
      }
      add(from, BNB, -TRANSFER_FEE);
      add(from, symbol, -amount);
      add(to, symbol, amount);
      // Counts the transfer before it is mined, so the sender can submit the next one without
      // waiting for a block.
      account.sequence += 1;
      const token = symbol === BNB ? undefined : findToken(BNB, symbol);
      // The block lies ahead of the current height, which makes the transfer pending, although the
      // balances have already changed.
      const place = { time: world.now(), block: blocks.next() };
      booked.push({ hash, kind: 'transfer', token, amount, from: [from], to: [to], fee: TRANSFER_FEE, memo, ...place });
    },
  };
}

/**
 * Translates between the ledger and the JSON of the node's HTTP API. It stores nothing about
 * accounts itself, so whatever else changes the ledger shows up in the next reply.
 */
export function createBnbNode(ledger: BnbLedger): BackEnd {
  const { blocks } = ledger;
  const readTransfer = createTransferReader();
  const fail = (status: number, message: string) => new Reply(status, { code: status, failedTxIndex: 0, message });

  const routes: Record<string, Answer> = {
    'GET /api/v1/node-info': () => ({
      node_info: { network: CHAIN_ID },
      sync_info: {
        latest_block_height: blocks.height(),
        latest_block_time: new Date(blocks.now()).toISOString(),
        catching_up: false,
      },
    }),
    'GET /api/v1/account/:address': ({ params: { address = '' } }) => {
      const account = ledger.account(address);
      if (!account) return fail(404, 'account not found');
      const { number, balances } = account;
      // Nodes don't count pending transfers in the sequence number.
      const isWaiting = ({ from, block }: ChainRecord) => from.includes(address) && blocks.confirmations(block) === 0;
      // After two accepted transfers the ledger's number is 2. While both are pending, the reply
      // says 0, and once they are mined, 2.
      const sequence = account.sequence - ledger.records(address).filter(isWaiting).length;
      // `formatUnits` drops trailing zeros, so 200 units become 0.000002. Padding the point and
      // its digits to 9 characters restores eight decimals: 0.00000200.
      return {
        account_number: number,
        address,
        balances: [...balances].map(([symbol, balance]) => ({
          free: formatUnits(balance, 8).replace(/\..*/, (digits) => digits.padEnd(9, '0')),
          frozen: '0.00000000',
          locked: '0.00000000',
          symbol,
        })),
        flags: 0,
        public_key: null,
        sequence,
      };
    },
    'GET /api/v1/fees': () => [
      { msg_type: 'issueMsg', fee: 10_000_000_000, fee_for: 1 },
      {
        fixed_fee_params: { msg_type: 'send', fee: Number(TRANSFER_FEE), fee_for: 1 },
        multi_transfer_fee: 30_000,
        lower_limit_as_multi: 2,
      },
    ],
    'GET /api/v1/tx/:hash': ({ params: { hash = '' } }) => {
      const found = ledger.record(hash);
      // A pending transaction gets the same reply as an unknown one.
      if (!found || blocks.confirmations(found.block) === 0) return fail(404, `Tx (${hash}) not found`);
      return { code: 0, hash: found.hash, height: String(found.block), log: 'Msg 0: ', ok: true };
    },
    'POST /api/v1/broadcast': ({ body }) => {
      try {
        const transfer = readTransfer(String(body).trim());
        ledger.accept(transfer);
        return [{ code: 0, data: '', hash: transfer.hash, log: 'Msg 0: ', ok: true }];
      } catch (error) {
        // Refusals become a 400 whose message is itself a JSON string with the ledger's own code.
        // Other errors are passed on, so that a bug in the sandbox doesn't look like a refusal.
        if (!(error instanceof Refusal)) throw error;
        return fail(400, JSON.stringify({ codespace: 1, code: error.code, message: error.message }));
      }
    },
  };

  // Turns a refusal from any route into a 400, for example when `lookUp` gets an invalid address.
  // Broadcasts handle their refusals themselves, because their replies need the inner code.
  const refusing =
    (answer: Answer): Answer =>
    (request) => {
      try {
        return answer(request);
      } catch (error) {
        if (!(error instanceof Refusal)) throw error;
        return fail(400, error.message);
      }
    };
  return {
    prefix: '/node/bnb',
    routes: Object.fromEntries(Object.entries(routes).map(([route, answer]) => [route, refusing(answer)])),
  };
}
