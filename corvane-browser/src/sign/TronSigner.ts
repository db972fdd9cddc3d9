/**
 * Reads, describes and signs a TRON request. The description comes from the bytes that are signed, not from what the
 * page says about them. The wallet doesn't broadcast the transaction, because TRON pages do that themselves.
 */
import { bytesToHex, concatBytes, hexToBytes } from '@noble/hashes/utils.js';
import { base64 } from '@scure/base';
import { selectorOf } from '@wallet-sdk/abi';
import { readableTronAddress } from '@wallet-sdk/addresses/accounts';
import { COIN } from '@wallet-sdk/coins';
import { type Fields, type Kind, TRON_CONTRACTS, type TronContractName } from '@wallet-sdk/tron/contracts';
import { type ReadTransaction, readTransaction, type TronRecord, type TronValue } from '@wallet-sdk/tron/reading';
import { walletSdk } from '@/wallet/sdk';
import { toURL } from '../base/urls';
import type { DappRequest } from '../types';
import { type CallText, describeCall } from './contractCall';
import { LONGEST_MESSAGE, LONGEST_TRANSACTION, readMessage, shortHex, tronMessage } from './messages';
import { INVALID_TX, messageOf, type SignedField, type Signer, UNKNOWN_TYPE } from './signer';
import { exactAmount, findToken, groupDigits, type TokenInfo, tokenAmount, unknownToken } from './tokens';

const TRX = { abbr: 'TRX', id: String(COIN.TRX) };
const TRX_PRECISION = 6;

/** The token id that means TRX on TRON's built-in exchange. */
const TRX_ON_EXCHANGE = '_';

/**
 * The fields that contain an amount that leaves the account or is locked, for each type of transaction. The second name
 * in a pair is the field with the id of the token. Amounts without a second name are in TRX.
 */
const AMOUNTS: Partial<Record<TronContractName, [amount: string, token?: string][]>> = {
  TransferContract: [['amount']],
  TransferAssetContract: [['amount', 'asset_name']],
  ParticipateAssetIssueContract: [['amount']],
  CreateSmartContract: [['call_value'], ['call_token_value', 'token_id']],
  TriggerSmartContract: [['call_value'], ['call_token_value', 'token_id']],
  FreezeBalanceContract: [['frozen_balance']],
  FreezeBalanceV2Contract: [['frozen_balance']],
  UnfreezeBalanceV2Contract: [['unfreeze_balance']],
  DelegateResourceContract: [['balance']],
  UnDelegateResourceContract: [['balance']],
  ExchangeCreateContract: [['first_token_balance', 'first_token_id']],
  ExchangeInjectContract: [['quant', 'token_id']],
  ExchangeWithdrawContract: [['quant', 'token_id']],
  ExchangeTransactionContract: [['quant', 'token_id']],
  MarketSellAssetContract: [['sell_token_quantity', 'sell_token_id']],
  ShieldedTransferContract: [['from_amount']],
};

/** A transaction as the libraries of TRON pages create it. */
interface PageTransaction {
  txID?: unknown;
  raw_data_hex?: unknown;
  raw_data?: unknown;
  /** The contract method that the page says it calls, such as "transfer(address,uint256)". */
  tavrindata?: { functionSelector?: unknown } | null;
}

interface ShownAmount {
  /**
   * The transaction's field that contains the amount. Undefined if the amount comes from the data of a contract call.
   */
  field?: string;
  units: bigint;
  /** Undefined for TRX. */
  tokenId?: string;
}

export class TronSigner implements Signer {
  readonly buildType: Signer['buildType'];
  readonly url: Signer['url'];
  readonly isReadable: boolean;
  readonly message: string = '';
  readonly feeOptions = null;
  readonly gasLimit = 0;
  private readonly page: PageTransaction;
  private readonly transaction: ReadTransaction | null = null;
  private readonly bytes: Uint8Array = new Uint8Array();
  private token: TokenInfo | null = null;

  /**
   * `account` is the account that signs. The card shows the owner of the transaction only if the owner is a different
   * account.
   */
  constructor(
    private readonly request: DappRequest,
    private readonly account = '',
  ) {
    this.url = toURL(request.url);
    this.buildType = request.type ?? '';
    this.page = (typeof request.data === 'object' && request.data) || {};
    if (this.buildType === 'signup') {
      this.bytes = tronMessage(request.data);
      this.message = readMessage(this.bytes);
      this.isReadable = this.bytes.length <= LONGEST_MESSAGE;
    } else {
      this.transaction = readPage(this.page);
      this.isReadable = this.transaction !== null;
    }
  }

  /**
   * Whether the user can allow later requests like this one to be signed automatically. Never true for transactions
   * without a contract or recipient, such as votes.
   *
   * Automatic signing is remembered by the address of the contract or recipient, and for login messages without an
   * address. So allowing it for login messages would also allow it for these transactions, and a site could then change
   * the account's permissions without asking the user.
   */
  get canAutoSign() {
    return this.buildType === 'signup' || this.contractAddress !== null;
  }

  get contractAddress(): string | null {
    const { contract_address, to_address } = this.transaction?.contract ?? {};
    return ((contract_address ?? to_address) as string | undefined) ?? null;
  }

  get contractMethod(): string {
    if (!this.transaction) return '';
    const named = this.page.tavrindata?.functionSelector;
    return this.call?.method ?? (named ? String(named) : this.transaction.type);
  }

  get details(): SignedField[] {
    if (!this.transaction) return [];
    const { type, contract, permission, feeLimit, memo } = this.transaction;
    const { owner_address, contract_address, to_address, data, ...others } = contract;
    const { [this.shownAmount.field ?? '']: shown, ...rest } = others;
    const [, fields] = TRON_CONTRACTS[type];
    const circumstances = [
      permission ? { name: 'permission', value: String(permission) } : [],
      feeLimit ? { name: 'fee limit', value: trxText(feeLimit) } : [],
      memo ? { name: 'memo', value: memo } : [],
    ];
    return [
      ...(owner_address === this.account ? [] : describe({ owner_address }, fields)),
      ...(this.call?.details ?? []),
      ...describe(rest, fields),
      ...circumstances.flat(),
    ];
  }

  get amount(): string | null {
    if (!this.transaction) return null;
    const { units, tokenId } = this.shownAmount;
    return tokenId === undefined ? exactAmount(units, TRX_PRECISION) : tokenAmount(units, this.token?.precision ?? 0);
  }

  asset() {
    if (!this.transaction) return null;
    const { tokenId } = this.shownAmount;
    if (tokenId === undefined) return TRX;
    return this.token ?? unknownToken(tokenId);
  }

  async prepare() {
    const { tokenId } = this.shownAmount;
    if (tokenId) this.token = await findToken(COIN.TRX, tokenId);
  }

  async sign(pin: string, address: string) {
    if (this.buildType !== 'signup' && this.buildType !== 'contract') throw new Error(UNKNOWN_TYPE);
    if (!this.isReadable) throw new Error(INVALID_TX);
    try {
      return await (this.buildType === 'signup' ? this.signMessage(pin, address) : this.signTransaction(pin, address));
    } catch (error) {
      // Throws only the message, because callers expect a text.
      throw messageOf(error, pin, INVALID_TX);
    }
  }

  private async signMessage(pin: string, address: string) {
    const { version } = this.request;
    return (await walletSdk.signMessage(pin, COIN.TRX, address, bytesToHex(this.bytes), { version })).signature;
  }

  private async signTransaction(pin: string, address: string) {
    const { tavrindata, ...transaction } = this.page;
    const unsigned = { address, coin: COIN.TRX, txID: '', rawTX: String(transaction.raw_data_hex), signature: null };
    const { signature } = await walletSdk.signTransaction(pin, {
      ...unsigned,
      result: false,
      specific: null,
      resultMessage: '',
    });
    return { ...transaction, signature: [bytesToHex(base64.decode(signature ?? ''))] };
  }

  private get call(): CallText | null {
    const { type, contract } = this.transaction ?? {};
    if (type !== 'TriggerSmartContract') return null;
    // `this.token` may be another token that the call pays with. Its decimals would be wrong for amounts of the
    // contract's own token.
    const token = this.token?.id === contract?.contract_address ? this.token : null;
    return describeCall(hexToBytes((contract?.data ?? '') as string), spellAddress, token);
  }

  /**
   * The amount that the card shows. If the transaction pays nothing itself, this is the number of tokens that the
   * called contract moves.
   */
  private get shownAmount(): ShownAmount {
    const { type, contract = {} } = this.transaction ?? {};
    const fields = { ...contract, ...(contract.new_contract as TronRecord | undefined) };
    const amounts = ((type && AMOUNTS[type]) ?? []).map(([field, token]) => ({
      field,
      units: (fields[field] ?? 0n) as bigint,
      tokenId: token && fields[token] !== TRX_ON_EXCHANGE ? String(fields[token] ?? '') : undefined,
    }));
    const { tokens = 0n } = this.call ?? {};
    return (
      [...amounts, { units: tokens, tokenId: String(contract.contract_address) }].find(({ units }) => units > 0n) ?? {
        units: 0n,
      }
    );
  }
}

/**
 * Reads the transaction that a page wants signed. Returns null if any part can't be read, or if the page describes the
 * transaction differently from the bytes to be signed.
 */
function readPage({ txID, raw_data_hex, raw_data, tavrindata }: PageTransaction): ReadTransaction | null {
  if (typeof raw_data_hex !== 'string' || raw_data_hex.length > 2 * LONGEST_TRANSACTION) return null;
  try {
    const transaction = readTransaction(raw_data_hex);
    const isSame = txID === transaction.id && transaction.agreesWith(raw_data);
    return isSame && isNamedRightly(transaction, tavrindata?.functionSelector) ? transaction : null;
  } catch {
    return null;
  }
}

function isNamedRightly({ contract }: ReadTransaction, named: unknown): boolean {
  if (!named) return true;
  const data = hexToBytes((contract.data ?? '') as string);
  if (bytesToHex(selectorOf(String(named))) !== bytesToHex(data.subarray(0, 4))) return false;
  const { method = named } = describeCall(data, spellAddress, null);
  return method === named;
}

const spellAddress = (address: Uint8Array) =>
  readableTronAddress(bytesToHex(concatBytes(Uint8Array.of(0x41), address)));

const trxText = (sun: bigint) => `${groupDigits(exactAmount(sun, TRX_PRECISION))} ${TRX.abbr}`;

function describe(record: TronRecord, fields: Fields): SignedField[] {
  return Object.entries(record).flatMap(([name, value]) => {
    const [, kind] = fields[name] ?? [];
    if (value === undefined || !kind || kind === 'unread') return [];
    return [{ name: name.replaceAll('_', ' '), value: spell(value, kind) }];
  });
}

function spell(value: TronValue, kind: Kind): SignedField['value'] {
  if (kind === 'sun') return trxText(value as bigint);
  if (kind === 'bytes') return shortHex(value as string);
  if (typeof kind === 'object' && 'record' in kind) return describe(value as TronRecord, kind.record);
  if (typeof kind === 'object' && 'list' in kind) {
    return (value as TronValue[]).map((one, place) => ({ name: String(place + 1), value: spell(one, kind.list) }));
  }
  return String(value);
}
