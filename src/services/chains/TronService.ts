/** TRON: transfers, resources, votes and staking. */
import { COIN, OPERATION, type SdkBuild, type SdkTransaction, Version } from '@wallet-sdk';
import { FEE_LIMIT_TRON, FREEZE_PERIOD } from '@/config/constants';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { ZEL_ADDRESS, ZEL_TOKEN_ADDRESS } from '@/config/tokens';
import { sunToNumber } from '@/utils/amounts';
import { listedDecimals, parseTRXFreezeObject } from '@/utils/assets';
import { sleep } from '@/utils/time';
import { openAccountsStore } from '@/wallet/accountsStore';
import { walletSdk } from '@/wallet/sdk';
import { ApiClient } from '../api/ApiClient';
import { readHolding } from '../api/holdings';
import { fetchTrc10Tokens, fetchTronAccount, isTrc10 } from '../api/tronIndexer';
import { convertReadable, logged } from '../logged';
import {
  stakingBalanceTRX,
  stakingInfoTRX,
  stakingTRX,
  stakingWithdrawTRX,
  totalNetworkStakingTRX,
} from '../staking/trx';
import {
  stakingBalanceZEL,
  stakingClaimZEL,
  stakingInfoZEL,
  stakingUnfreezeZEL,
  stakingWithdrawZEL,
  stakingZEL,
  totalNetworkStakingZEL,
} from '../staking/zel';
import { BaseChainService, type StakingOptions } from './BaseChainService';
import { toBaseUnits } from './baseUnits';
import { broadcast, buildAndBroadcast } from './broadcast';
import { ERROR_TYPES, OperationError, RequestError, refusalOf, UnknownDecimals } from './errors';
import { withLatestVotes } from './latestVotes';
import { NO_COSTS, pendingRecord, pendingTransfer } from './pending';
import { tronRow } from './tronRows';
import {
  type ChainBalance,
  type FreezeRequest,
  type FreezeResourceType,
  type SendParams,
  type SendToken,
  type StakingBalanceEntry,
  type StakingInfo,
  type StakingRequest,
  type Transaction,
  TransactionType,
  type TrxOptions,
  type VotesRequest,
  type WithdrawRequest,
} from './types';

/**
 * Asset ids are texts, but the SDK's coin constant is used as a number elsewhere. Without this
 * conversion, `assetId === TRX` would never be true.
 */
const TRX = String(COIN.TRX);
const PRECISION = 6;
/** Delay before a failed request to the staking information service is repeated, in milliseconds. */
const RETRY_DELAY = 1000;

/**
 * Keeps the message, because it tells the user what went wrong, such as how much TRX is missing.
 * The original error stays available as the cause.
 */
const toRequestError = (error: unknown) =>
  new RequestError(error instanceof Error ? error.message : String(error), { cause: error });

/**
 * Shared by freezing, unfreezing, voting and withdrawing. The first function of `road` builds the
 * operation, and the second turns the hash of the sent transaction into its history record.
 */
const submit = (pin: string, address: string, ...road: [() => Promise<SdkBuild>, (hash: string) => Transaction]) =>
  buildAndBroadcast(pin, { family: COIN.TRX, address }, ...road).catch((error) => {
    // Nodes refuse with this message if the network has switched to the second version of freezing.
    if (/old freeze is closed/.test(String(error))) throw new OperationError(ERROR_TYPES.FREEZE_CLOSED);
    throw error;
  });

/** Returns the record of an operation on the address's own TRX, such as freezing them or voting. */
const ownRecord = (
  fields: Pick<Transaction, 'hash' | 'type' | 'toAddress' | 'amount'>,
  options: Partial<TrxOptions> = {},
) => pendingRecord({ ...fields, assetId: TRX, assetName: 'TRX', family: COIN.TRX, trx: { ...NO_COSTS, ...options } });

/**
 * The record's resource types start at 1 and the SDK's at 0, hence the added 1. The amount is
 * stored in display units, and an empty receiver means that nothing was delegated.
 */
const freezeRecord = (hash: string, type: TransactionType, { amount, resource, delegateTo }: FreezeRequest) =>
  ownRecord(
    { hash, type, amount: Number(amount), toAddress: delegateTo ?? '' },
    { freeze: { days: FREEZE_PERIOD, resourceType: (resource + 1) as FreezeResourceType } },
  );

/** Runs the function that `routines` contains for the token. Throws if the token doesn't support the operation. */
async function forToken<Answer>(tokenId: string, routines: Partial<Record<string, () => Promise<Answer>>>) {
  // The function is async, so an unsupported token gives a rejected promise instead of an
  // exception at the call. Each caller lists just the tokens that support its operation.
  const run = routines[tokenId];
  if (!run) throw new Error(`unsupported token: ${tokenId}`);
  return run();
}

/**
 * Reads once after `delay` and repeats a failed read a single time. With a delay of 500, the
 * second attempt starts 1500 milliseconds plus the duration of the first read after the call. Its
 * error goes to the caller.
 */
async function readAfter<Answer>(delay: number, read: () => Promise<Answer>): Promise<Answer> {
  await sleep(delay);
  try {
    // The `await` is needed: without it, a rejected read would leave the function without passing
    // through the catch block, and nothing would be repeated.
    return await read();
  } catch {
    await sleep(RETRY_DELAY);
    return read();
  }
}

/**
 * Transfers are built and signed here and then go through `broadcast`, while freezing, votes and
 * withdrawals go through `submit`. Staking is left to separate routines for each token; those for
 * TRX that need this service get it as an argument.
 */
export class TronService extends BaseChainService {
  // --- Balances and history ---

  async balance(address: string, assetId: string): Promise<ChainBalance> {
    const isContract = !isTrc10(assetId);
    const account = await fetchTronAccount(address, isContract ? assetId : undefined);
    const common = { type: COIN.TRX, freeze: parseTRXFreezeObject(account) };
    if (assetId === TRX) {
      const balance = sunToNumber(account.balance, PRECISION);
      return { ...common, id: TRX, balance, precision: PRECISION, name: 'Tron', abbr: 'TRX' };
    }
    // Contract tokens are part of the account that was just fetched, but TRC10 balances need a
    // request of their own. That request rejects if the decimals are unknown, so such a token
    // never reaches the zero balance below.
    const token = isContract
      ? account.tokens?.find(({ id }) => id === assetId)
      : await this.trc10Balance(address, assetId);
    if (!token) return { ...common, balance: '0' };
    const { id, symbol } = token;
    // Display units depend on these decimals: 2500000 base units with six decimals become 2.5.
    // Dividing by a guessed precision would show a wrong balance without any error.
    const { balance, decimals: precision } = readHolding(COIN.TRX, assetId, token);
    return {
      ...common,
      id,
      balance: sunToNumber(balance, precision),
      precision,
      ...(symbol && { name: symbol, abbr: symbol }),
    };
  }

  /**
   * Returns the balance of a TRC10 token. Nodes report these balances without decimals, so this throws if the wallet
   * doesn't know the decimals. Otherwise the wallet would store those from an exchange's token list, and no indexer
   * would ever correct wrong ones.
   */
  private async trc10Balance(address: string, assetId: string) {
    // The balances are fetched before the decimals are checked, so that the error can tell whether
    // the account holds the token at all.
    const held = (await fetchTrc10Tokens(address))[assetId];
    const asset = openAccountsStore().getAsset(assetId);
    if (!asset && listedDecimals(COIN.TRX, assetId) === undefined) {
      throw new UnknownDecimals(Boolean(held));
    }
    // Gives undefined for a token that isn't held, which `balance` turns into 0. The symbol is
    // missing too if the token isn't stored in the wallet; then the balance has no name.
    return held && { ...held, symbol: asset?.abbr };
  }

  override async freeze(address: string) {
    return parseTRXFreezeObject(await fetchTronAccount(address));
  }

  /** If `isOnlyShown` is true, no vote may be built on the result, because its votes may be minutes old. */
  override async getAccountBasicInfo(address: string, isOnlyShown = false) {
    // On TRON, a new vote replaces all earlier ones. A vote that is built on an outdated list
    // would therefore silently drop those that are missing from it.
    return withLatestVotes(await fetchTronAccount(address), isOnlyShown);
  }

  parseTransactionsToUI(records: readonly Transaction[] = [], address: string, assetId?: string | null) {
    const note = (error: unknown) => logError('pelora_trx_parse_transactions_ui', error);
    return convertReadable(records, (record) => tronRow(record, address, assetId), note);
  }

  // --- Transfers ---

  /**
   * Resolves with "-1", because users can't choose the fee on TRON. Rejects if a transfer of a token can't be paid or
   * would be refused by its contract, so that the user learns that before signing.
   */
  override async calcFee(params: SendParams) {
    const { from, to, token, first } = params;
    // A trial needs a finished form: with an amount of 0, no receiver or the sender as receiver,
    // it would only fail for reasons that the user is still correcting. A transfer with a `first`
    // part is tried for any asset.
    const isSimulated = (first || !isTrc10(token.id)) && Number(token.amount) > 0 && Boolean(to) && to !== from;
    // The built transaction is discarded. Only a rejection matters here, and it goes straight to
    // the caller.
    if (isSimulated) await this.build(params);
    return super.calcFee();
  }

  private async build({ from, to, token, first }: SendParams) {
    if (!from || !to) throw new Error('From and to are required.');
    // Converts one transfer into base units and SDK options. It is used for the main transfer and
    // for `first`, so both follow the same rules. TRX needs no options, while tokens get their id
    // and a limit on the fee.
    const read = (token: SendToken) => ({
      amount: toBaseUnits(COIN.TRX, token, token.amount),
      options: token.id === TRX ? {} : { tokenID: token.id, feeLimit: FEE_LIMIT_TRON },
    });
    const { amount, options } = read(token);
    const before = first && read(first.token);
    const jsonOptions = {
      ...options,
      ...(first && before && { first: { to: first.to, amount: before.amount, ...before.options } }),
    };
    const built = await walletSdk.send({ from, to, coin: COIN.TRX, amount, jsonOptions });
    // The SDK reports a refusal in its result instead of throwing. Without this check, a failed
    // build would be passed on for signing.
    if (!built.success) throw refusalOf(built);
    return built;
  }

  /**
   * Builds the transaction anew instead of reusing the one from `calcFee`. When called by
   * `signAndBroadcast`, a failure is logged here and again there, and wrapped twice with the same
   * message.
   */
  async buildAndSignTransaction(pin: string, params: SendParams): Promise<SdkTransaction> {
    try {
      return await walletSdk.signTransaction(pin, await this.build(params));
    } catch (error) {
      logError('pelora_trx_sign_transaction_error', error);
      throw toRequestError(error);
    }
  }

  async signAndBroadcast(pin: string, params: SendParams): Promise<Transaction> {
    try {
      // `broadcast` gets the signing step as a function and decides when to run it. The record
      // starts with `NO_COSTS`, because nothing is known yet about the bandwidth and energy that
      // the transfer uses.
      return await broadcast(
        { family: COIN.TRX, address: params.from },
        () => this.buildAndSignTransaction(pin, params),
        (hash) => pendingTransfer(hash, COIN.TRX, params, { trx: NO_COSTS }),
      );
    } catch (error) {
      logError('pelora_trx_sign_and_broadcast_error', error);
      throw toRequestError(error);
    }
  }

  // --- Resources and votes ---

  override async submitFreeze(pin: string, request: FreezeRequest): Promise<Transaction> {
    // The order matters: `amount` has to come after the spread request to replace the display
    // amount, so "8.2" becomes 8200000 base units. The history record below is made from the
    // untouched request and keeps 8.2.
    const freeze = {
      ...request,
      operation: OPERATION.FREEZE,
      amount: toBaseUnits(COIN.TRX, { id: TRX }, request.amount),
      delegateTo: request.delegateTo ?? undefined,
    };
    return submit(
      pin,
      request.address,
      () => walletSdk.banking(COIN.TRX, request.address, freeze),
      (hash) => freezeRecord(hash, TransactionType.FREEZE, request),
    );
  }

  /**
   * Unfreezes everything that is frozen for this resource and receiver. The `amount` of the request is only shown in
   * the history.
   */
  override async submitUnfreeze(pin: string, request: FreezeRequest): Promise<Transaction> {
    const { address, resource, delegateTo } = request;
    // The receiver is left out if it is null or empty, which selects what the account froze for
    // itself. The resource and receiver must match those of the freeze.
    const unfreeze = { resource, operation: OPERATION.UNFREEZE, ...(delegateTo && { delegateTo }) };
    return submit(
      pin,
      address,
      () => walletSdk.banking(COIN.TRX, address, unfreeze),
      (hash) => freezeRecord(hash, TransactionType.UNFREEZE, request),
    );
  }

  override submitVotes(pin: string, request: VotesRequest): Promise<Transaction> {
    return logged('pelora_submit_votes_error', async () => {
      const { address, votes } = request;
      // The request holds a list of objects that map addresses to votes. `[{ A: 5 }, { B: 3 }]`
      // becomes two entries, and the record's amount is their sum, 8. The SDK gets the request in
      // its original form.
      const voteList = votes.flatMap((vote) =>
        Object.entries(vote).map(([voteAddress, amount]) => ({ voteAddress, amount })),
      );
      const total = voteList.reduce((sum, { amount }) => sum + amount, 0);
      return submit(
        pin,
        address,
        () => walletSdk.staking(COIN.TRX, address, request),
        (hash) => ownRecord({ hash, type: TransactionType.VOTE, amount: total, toAddress: address }, { voteList }),
      );
    });
  }

  /**
   * The SDK isn't given an amount. `withdrawAmount` is only written to the history record, so it
   * should be the reward that the user was shown.
   */
  override submitWithdraw(pin: string, { address, withdrawAmount }: WithdrawRequest): Promise<Transaction> {
    return logged('pelora_submit_withdraw_error', async () => {
      const type = TransactionType.REWARDS_WITHDRAW;
      return submit(
        pin,
        address,
        () => walletSdk.banking(COIN.TRX, address, { operation: OPERATION.WITHDRAW }),
        (hash) => ownRecord({ hash, type, amount: Number(withdrawAmount), toAddress: address }),
      );
    });
  }

  // --- Staking ---

  override staking(pin: string, request: StakingRequest) {
    return forToken<Transaction>(request.tokenID, {
      [ZEL_TOKEN_ADDRESS]: () => stakingZEL(pin, request),
      [TRX]: () => stakingTRX(pin, request, this),
    });
  }

  /** Resolves with a list for TRX: one record for each frozen amount that was released. */
  override stakingWithdraw(pin: string, request: StakingRequest) {
    return forToken<Transaction | Transaction[]>(request.tokenID, {
      [ZEL_TOKEN_ADDRESS]: () => stakingWithdrawZEL(pin, request),
      [TRX]: () => stakingWithdrawTRX(pin, request, this),
    });
  }

  /**
   * Claiming, like unfreezing below, exists only for ZEL here. A request for TRX is rejected as an
   * unsupported token.
   */
  override stakingClaim(pin: string, request: StakingRequest) {
    return forToken(request.tokenID, { [ZEL_TOKEN_ADDRESS]: () => stakingClaimZEL(pin, request) });
  }

  override stakingUnfreeze(pin: string, request: StakingRequest) {
    return forToken(request.tokenID, { [ZEL_TOKEN_ADDRESS]: () => stakingUnfreezeZEL(pin, request) });
  }

  /**
   * The delay and the repeated read apply only to ZEL. For TRX the delay is ignored, and the
   * routine reads through this service at once. The same holds for `stakingBalance`.
   */
  override stakingInfo(addresses: readonly string[], tokenId: string, options?: StakingOptions, delay = 0) {
    return forToken<StakingInfo[]>(tokenId, {
      [ZEL_TOKEN_ADDRESS]: () => readAfter(delay, () => stakingInfoZEL(addresses, options)),
      [TRX]: () => stakingInfoTRX(addresses, this),
    });
  }

  override stakingBalance(addresses: readonly string[], tokenId: string, delay = 0) {
    return forToken<StakingBalanceEntry[]>(tokenId, {
      [ZEL_TOKEN_ADDRESS]: () => readAfter(delay, () => stakingBalanceZEL(addresses)),
      [TRX]: () => stakingBalanceTRX(addresses, this),
    });
  }

  /**
   * Unlike the two methods above, this one neither waits nor repeats a failed read, so the first
   * error reaches the caller.
   */
  override totalNetworkStaking(tokenId: string) {
    return forToken<number>(tokenId, {
      [ZEL_TOKEN_ADDRESS]: totalNetworkStakingZEL,
      [TRX]: () => totalNetworkStakingTRX(),
    });
  }

  /** Returns how much ZEL one TRX buys. Returns 0 if the price can't be fetched. */
  override async getZelPrices(): Promise<number> {
    try {
      const pair = { baseTokenId: 'TRX', quoteTokenId: ZEL_ADDRESS };
      const [price] = await ApiClient.fetchKeyPairPrices(pair, {
        appVersion: appManifest.version,
        coreVersion: Version,
      });
      // An empty answer also gives 0. Callers have to treat 0 as an unknown price and must not
      // divide by it.
      return price?.priceWithSpread ?? 0;
    } catch (error) {
      logError('zel_get_zel_price_staking_error', error);
      return 0;
    }
  }
}
