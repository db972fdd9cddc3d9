/**
 * `DApp` is the signer for Ethereum, as `TronSigner` is for TRON: it reads, describes and signs a page's request. The
 * wallet also broadcasts a signed transaction, at the fee that the user chose.
 */
import { bytesToHex, hexToBytes } from '@noble/hashes/utils.js';
import { toChecksumAddress } from '@wallet-sdk/addresses/accounts';
import { COIN } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { callEthereum } from '@/services/chains/contractCall';
import { walletSdk } from '@/wallet/sdk';
import { toURL } from '../base/urls';
import type { DappRequest, FeeLevels } from '../types';
import { type CallText, describeCall } from './contractCall';
import { type PageMessage, type PageTransaction, readMessageRequest, readTransaction } from './ethereumRequest';
import { ethereumMessage, readMessage } from './messages';
import { type FeeOptions, messageOf, type SignedField, type Signer, UNKNOWN_TYPE } from './signer';
import { exactAmount, findToken, type TokenInfo, tokenAmount, unknownToken } from './tokens';

const ETHER = { abbr: 'ETH', id: String(COIN.ETH), precision: 18 };
const GWEI_PRECISION = 9;

export class DApp implements Signer {
  readonly url: Signer['url'];
  readonly buildType: Signer['buildType'];
  readonly feeOptions: FeeOptions | null;
  /** Undefined if the request is a message or can't be read. */
  private readonly transaction?: PageTransaction;
  private readonly request?: PageMessage;
  gasPrice: number;
  private token: TokenInfo | null = null;

  constructor(request: DappRequest) {
    this.url = toURL(request.url);
    this.buildType = request.type ?? '';
    this.feeOptions = request.fee ? feeOptionsOf(request.fee) : null;
    this.gasPrice = this.feeOptions?.regular ?? 0;
    try {
      if (this.buildType === 'signup') this.request = readMessageRequest(request);
      else this.transaction = readTransaction(request);
    } catch {
      // `isReadable` stays false, so that the request is refused.
    }
  }

  get isReadable() {
    return Boolean(this.transaction ?? this.request);
  }

  get data(): string {
    return this.transaction?.data ? `0x${this.transaction.data}` : '';
  }

  get contractAddress(): string | null {
    const verifier = this.request?.typed?.domain.find(({ name }) => name === 'verifyingContract')?.value;
    return this.transaction?.to ?? (typeof verifier === 'string' ? verifier : null);
  }

  /** Typed data is never signed automatically, because it can give away tokens just as a transaction can. */
  get canAutoSign() {
    return !this.request?.typed;
  }

  get contractMethod(): string {
    return this.request?.typed?.type ?? this.call.method ?? this.data.slice(0, 10);
  }

  get details(): readonly SignedField[] {
    const { typed } = this.request ?? {};
    return typed ? [...typed.message, { name: 'domain', value: typed.domain }] : this.call.details;
  }

  get message(): string {
    return this.request && !this.request.typed ? readMessage(ethereumMessage(this.request.text)) : '';
  }

  get amount(): string | null {
    const { transaction, tokens, asset } = this;
    if (!transaction) return null;
    return tokens ? tokenAmount(tokens, asset().precision) : exactAmount(transaction.value, ETHER.precision);
  }

  asset = () => (this.transaction && this.tokens ? (this.token ?? unknownToken(this.transaction.to)) : ETHER);

  get gasLimit(): number {
    return Number(this.transaction?.gas ?? 0);
  }

  setFee(weiPerGas: number) {
    this.gasPrice = weiPerGas;
  }

  async prepare() {
    if (this.transaction && this.call.tokens !== undefined) {
      this.token = await findToken(COIN.ETH, this.transaction.to);
    }
  }

  async sign(pin: string, address: string) {
    if (this.buildType === 'contract') return this.signContract(pin, address);
    if (this.buildType === 'signup') return this.signMessage(pin, address);
    throw new Error(UNKNOWN_TYPE);
  }

  /**
   * Signs and broadcasts the transaction. Returns its id, or an error for the page. If the node doesn't answer, the
   * outcome is unknown. The page gets the id in this case, too, because after an error the page might let the user pay
   * again.
   */
  private async signContract(pin: string, address: string) {
    try {
      if (!this.transaction) throw new Error("The transaction can't be read");
      const { to, value, gas } = this.transaction;
      const gasPrice = new BigNumber(this.gasPrice).toFixed(0, BigNumber.ROUND_HALF_UP);
      const call = { from: address, to, wei: value, data: this.data, gasPrice, gasLimit: String(gas) };
      return { result: (await callEthereum(pin, call)).hash, error: null };
    } catch (error) {
      return { result: null, error: messageOf(error, pin, 'signContract - ERROR') };
    }
  }

  private async signMessage(pin: string, address: string) {
    try {
      if (!this.request) throw new Error("The message can't be read");
      const { text, typed } = this.request;
      const { signature } = typed
        ? await walletSdk.signTypedData(pin, COIN.ETH, address, text)
        : await walletSdk.signMessage(pin, COIN.ETH, address, bytesToHex(ethereumMessage(text)));
      return { result: signature, error: null };
    } catch {
      throw { result: null, error: 'Canceled by user' };
    }
  }

  /**
   * Tokens that the called contract moves, in their smallest unit. Undefined if the transaction itself pays ETH: the
   * card then shows that amount.
   */
  private get tokens(): bigint | undefined {
    return this.transaction?.value === 0n ? this.call.tokens : undefined;
  }

  private get call(): CallText {
    const spell = (address: Uint8Array) => toChecksumAddress(bytesToHex(address));
    return describeCall(hexToBytes(this.transaction?.data ?? ''), spell, this.token);
  }
}

function feeOptionsOf({ low, standard, high }: FeeLevels): FeeOptions {
  const wei = (gwei: number) => new BigNumber(gwei).shiftedBy(GWEI_PRECISION).toNumber();
  return { economy: wei(low), regular: wei(standard), fast: wei(high) };
}
