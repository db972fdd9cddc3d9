/** The XRP Ledger: accounts with their reserves, and payments of XRP and of tokens. */
import { createHash } from 'node:crypto';
import { parseUnits } from 'ethers';
import { encodeAccountID, isValidClassicAddress } from 'ripple-address-codec';
import { decode, encode, encodeForSigning } from 'ripple-binary-codec';
import { deriveAddress, verify } from 'ripple-keypairs';
import type { SandboxWorld } from '../types.ts';
import { createBlocks } from './blocks.ts';
import { createFaucet, type Payment } from './faucet.ts';
import type { ChainRecord, Ledger, Token } from './records.ts';
import { Refusal } from './refusal.ts';

/** Amount that an account must always keep, in drops (a millionth of an XRP). */
export const BASE_RESERVE = 1_000_000n;
/** Additional reserve for each token that the account holds, in drops. */
export const OWNER_RESERVE = 200_000n;
export const LOWEST_FEE = 10n;
const TOKEN_DECIMALS = 6;

/**
 * These addresses get no starting coins, so that payments to an address without an account can be tried. Nobody has
 * their keys.
 */
const NEVER_ACTIVE = ['rrrrrrrrrrrrrrrrrrrrrhoLvTp', 'rrrrrrrrrrrrrrrrrrrrBZbvji'];

interface XrpAccount {
  balance: bigint;
  sequence: number;
  /** Balances by currency and issuer, such as "USD.rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B". */
  tokens: Map<string, bigint>;
}

export interface XrpPayment {
  TransactionType: string;
  Account: string;
  Destination: string;
  Amount: string | { currency: string; issuer: string; value: string };
  Fee: string;
  Sequence: number;
  SigningPubKey: string;
  TxnSignature: string;
  DestinationTag?: number;
  LastLedgerSequence?: number;
}

export interface XrpRecord extends ChainRecord {
  /** The signed payment. Undefined for coins that the sandbox created. */
  source?: XrpPayment;
}

export interface XrpLedger extends Ledger {
  coin: 'XRP';
  /** Returns undefined if the address has no account on the ledger yet. */
  account(address: string): XrpAccount | undefined;
  records(address: string): XrpRecord[];
  record(hash: string): XrpRecord | undefined;
  accept(payment: XrpPayment, hash: string): void;
  /**
   * While the ledger is busy, new payments wait in a queue. The queued payments are carried out when the ledger is no
   * longer busy.
   */
  setBusy(isBusy: boolean): void;
  /** Returns the sequence numbers of the account's payments in the queue. */
  queued(address: string): number[];
}

const reserveOf = ({ tokens }: XrpAccount) => BASE_RESERVE + OWNER_RESERVE * BigInt(tokens.size);

function tokenOf(id: string): Token {
  const [currency = ''] = id.split('.');
  return { id, name: currency, symbol: currency, decimals: TOKEN_DECIMALS };
}

export function createXrpLedger(world: SandboxWorld, startingCoins: boolean): XrpLedger {
  const blocks = createBlocks(world, 'XRP', 97_500_000);
  const faucet = createFaucet(world, 'XRP', startingCoins);
  const payer = encodeAccountID(faucet.payer);
  const accounts = new Map<string, XrpAccount>();
  const booked: XrpRecord[] = [];
  let queue: { payment: XrpPayment; hash: string }[] = [];
  let isBusy = false;

  const queued = (address: string) =>
    queue.filter(({ payment }) => payment.Account === address).map(({ payment }) => payment.Sequence);

  /**
   * Adds a payment to the queue. If the queue already contains a payment with the same sequence number, the new payment
   * replaces it, but only if the new fee is at least a quarter higher. Always throws, because the node's reply is an
   * error code even for a queued payment.
   */
  function enqueue(payment: XrpPayment, hash: string, next: number) {
    const { Account, Sequence, Fee } = payment;
    const rival = queue.find((one) => one.payment.Account === Account && one.payment.Sequence === Sequence);
    if (rival && Number(Fee) < 1.25 * Number(rival.payment.Fee)) throw new Refusal('', 'telCAN_NOT_QUEUE_FEE');
    if (!rival && Sequence !== next + queued(Account).length) throw new Refusal('', 'terPRE_SEQ');
    queue = [...queue.filter((one) => one !== rival), { payment, hash }];
    throw new Refusal('', 'terQUEUED');
  }

  function open(address: string): XrpAccount {
    const account = accounts.get(address) ?? { balance: 0n, sequence: blocks.height(), tokens: new Map() };
    accounts.set(address, account);
    return account;
  }

  function pay(address: string, { hash, token, amount, time }: Payment, block: number) {
    const account = open(address);
    if (token) account.tokens.set(token.id, (account.tokens.get(token.id) ?? 0n) + amount);
    else account.balance += amount;
    const record = { hash: hash.toString('hex').toUpperCase(), token, amount, from: [payer], to: [address] };
    booked.push({ ...record, kind: 'transfer', fee: LOWEST_FEE, time, block });
  }

  function lookUp(address: string): XrpAccount | undefined {
    if (!isValidClassicAddress(address)) throw new Refusal('Account malformed.', 'actMalformed');
    const payments = NEVER_ACTIVE.includes(address) ? [] : faucet.welcome(address);
    for (const payment of payments) pay(address, payment, blocks.at(payment.time));
    return accounts.get(address);
  }

  function payCoins(sender: XrpAccount, payment: XrpPayment, amount: bigint) {
    const fee = BigInt(payment.Fee);
    const reserve = reserveOf(sender);
    // The fee may be paid from the reserve.
    if (sender.balance < amount + (reserve > fee ? reserve : fee)) throw new Refusal('', 'tecUNFUNDED_PAYMENT');
    if (!accounts.has(payment.Destination) && amount < BASE_RESERVE) throw new Refusal('', 'tecNO_DST_INSUF_XRP');
    sender.balance -= amount;
    open(payment.Destination).balance += amount;
  }

  function payTokens(sender: XrpAccount, { Destination }: XrpPayment, id: string, amount: bigint) {
    const receiver = accounts.get(Destination);
    if (!receiver) throw new Refusal('', 'tecNO_DST');
    const held = sender.tokens.get(id);
    const heldByReceiver = receiver.tokens.get(id);
    if (held === undefined || heldByReceiver === undefined || held < amount) throw new Refusal('', 'tecPATH_DRY');
    sender.tokens.set(id, held - amount);
    receiver.tokens.set(id, heldByReceiver + amount);
  }

  const ledger: XrpLedger = {
    coin: 'XRP',
    blocks,
    account: lookUp,
    record: (hash) => booked.find((one) => one.hash === hash.toUpperCase()),
    records(address) {
      lookUp(address);
      return booked.filter(({ from, to }) => from.includes(address) || to.includes(address));
    },
    balance(address, token) {
      const account = lookUp(address);
      return (token ? account?.tokens.get(token) : account?.balance) ?? 0n;
    },
    tokens: (address) => [...(lookUp(address)?.tokens ?? [])].map(([id, balance]) => ({ ...tokenOf(id), balance })),
    fund: (address, amount, id) => pay(address, faucet.gift(amount, id ? tokenOf(id) : undefined), blocks.height()),
    accept(payment, hash) {
      const { Account, Destination, Amount, Fee, Sequence, DestinationTag, LastLedgerSequence, SigningPubKey } =
        payment;
      const id = typeof Amount === 'string' ? undefined : `${Amount.currency}.${Amount.issuer}`;
      const amount = typeof Amount === 'string' ? BigInt(Amount) : parseUnits(Amount.value, TOKEN_DECIMALS);
      const sender = accounts.get(Account);
      if (amount <= 0n) throw new Refusal('', 'temBAD_AMOUNT');
      if (Account === Destination) throw new Refusal('', 'temREDUNDANT');
      if (!sender) throw new Refusal('', 'terNO_ACCOUNT');
      if (deriveAddress(SigningPubKey) !== Account) throw new Refusal('', 'tefBAD_AUTH');
      if (booked.some((one) => one.hash === hash)) throw new Refusal('', 'tefALREADY');
      if (Sequence < sender.sequence) throw new Refusal('', 'tefPAST_SEQ');
      if (isBusy) enqueue(payment, hash, sender.sequence);
      if (Sequence > sender.sequence) throw new Refusal('', 'terPRE_SEQ');
      if ((LastLedgerSequence ?? Infinity) < blocks.height() + 1) throw new Refusal('', 'tefMAX_LEDGER');
      if (BigInt(Fee) < LOWEST_FEE) throw new Refusal('', 'telINSUF_FEE_P');
      if (BigInt(Fee) > sender.balance) throw new Refusal('', 'terINSUF_FEE_B');

      if (id) payTokens(sender, payment, id, amount);
      else payCoins(sender, payment, amount);
      sender.balance -= BigInt(Fee);
      sender.sequence += 1;
      booked.push({
        hash,
        kind: 'transfer',
        token: id ? tokenOf(id) : undefined,
        amount,
        from: [Account],
        to: [Destination],
        fee: BigInt(Fee),
        memo: DestinationTag === undefined ? undefined : String(DestinationTag),
        time: world.now(),
        block: blocks.next(),
        source: payment,
      });
    },
    queued,
    setBusy(busy) {
      isBusy = busy;
      const waiting = busy ? [] : queue;
      queue = busy ? queue : [];
      for (const { payment, hash } of waiting) ledger.accept(payment, hash);
    },
  };
  return ledger;
}

/**
 * Reads a signed payment. Throws a `Refusal` if the signature is wrong, or if the bytes aren't in the ledger's only
 * valid encoding.
 */
export function readPayment(hex: string): { payment: XrpPayment; hash: string } {
  let payment: XrpPayment;
  try {
    payment = decode(hex) as unknown as XrpPayment;
    const isWhole = payment.TransactionType === 'Payment' && encode(payment) === hex.toUpperCase();
    if (!isWhole) throw new Error('not a payment');
    if (!verify(encodeForSigning(payment), payment.TxnSignature, payment.SigningPubKey))
      throw new Error('Invalid signature.');
  } catch (error) {
    throw new Refusal(`fails local checks: ${(error as Error).message}`, 'invalidTransaction');
  }
  const hash = createHash('sha512').update('TXN\0').update(Buffer.from(hex, 'hex')).digest('hex').slice(0, 64);
  return { payment, hash: hash.toUpperCase() };
}
