/** Carries out a confirmed swap through the swap back end. Only RUX to ZEL is swapped by a contract on TRON. */
import { COIN, type SdkTransaction, Version } from '@wallet-sdk';
import { isRefusal } from '@wallet-sdk/http';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { RUX_ADDRESS, SWAP_SMART_CONTRACT } from '@/config/tokens';
import { deviceInfo, deviceOS } from '@/platform/device';
import { walletSdk } from '@/wallet/sdk';
import { type SwapPayload, submitSwap } from '../api/graphql';
import { toBaseUnits } from '../chains/baseUnits';
import { entrust, isTaken } from '../chains/broadcast';
import { callContract } from '../chains/contractCall';
import type { SendParams, Transaction } from '../chains/types';
import { logged } from '../logged';
import { waitForOutcome } from '../staking/confirmations';
import type { SwapPairInfo } from './arithmetic';

/** An accepted swap has one of two ids: the back end's `broadcastId`, or the `hash` of the contract call. */
export interface SwapResult {
  success: boolean;
  broadcastId?: string | null;
  hash?: string | null;
}

/** @public */
export interface SwapSubmitContext extends SwapPairInfo {
  /** The address that receives the swapped asset. `quoteTag` is the memo or destination tag that it needs. */
  quoteAddress: string;
  quoteTag: string;
  /** The address that pays. */
  currentAddress: string;
}

const NO_TRANSACTION: SwapPayload = {
  address: '',
  coin: 0,
  txID: '',
  rawTX: '',
  signature: '',
  specific: '',
  result: false,
  resultMessage: '',
};

/** The outcome of a swap, with its record for the history. */
export type SwapOutcome =
  | { outcome: 'taken'; result: SwapResult; transaction: Transaction }
  /**
   * The outcome is unknown, so the swap may still be carried out. `retry` sends the same signed transfers to the
   * exchange again. The user can't pay twice, because a chain accepts the same transfer only once.
   */
  | { outcome: 'unknown'; transaction: Transaction; retry?: () => Promise<SwapOutcome> }
  /** The exchange refused the swap, and nothing was paid. */
  | { outcome: 'refused' };

export interface SwapOrder {
  deposit: SdkTransaction;
  /** The signed transfer of the exchange's fee, if the user pays it in ZEL. */
  fee: SdkTransaction | null;
  context: SwapSubmitContext;
  /**
   * Returns the swap's history record under the given id. `broadcastId` is the exchange's id for the swap, if it is
   * known.
   */
  describe: (id: string, broadcastId?: string) => Transaction;
}

/**
 * Gives the signed transfers to the exchange, which broadcasts them and carries out the swap. The swap is stored under
 * the id of its deposit until the exchange answers with an id for it. Throws only if the exchange got nothing.
 */
export async function callEvaluationMachine({ deposit, fee, context, describe }: SwapOrder): Promise<SwapOutcome> {
  const { uniqueId, model } = await deviceInfo();
  const { currentAddress, ...pair } = context;
  const order = {
    ...pair,
    baseAddress: currentAddress,
    deviceId: uniqueId,
    device: model,
    os: deviceOS,
    appVersion: appManifest.version,
    coreVersion: Version,
    txPayload: deposit,
    feeTxPayload: fee ?? NO_TRANSACTION,
  };
  const entrusted = await entrust(deposit, describe(walletSdk.transactionID(deposit.coin, deposit)));

  /**
   * Returns true if neither the deposit nor the fee payment has reached its chain. The exchange's refusal alone doesn't
   * prove that, because the exchange may have failed after it broadcast one of the two.
   */
  async function isNothingPaid() {
    for (const transfer of fee ? [fee, deposit] : [deposit]) {
      if ((await walletSdk.isKnown(transfer.coin, transfer)) !== false) return false;
    }
    return true;
  }

  /**
   * Sends the swap to the exchange. `isNewToExchange` is false if an earlier attempt had an unknown outcome. Then the
   * exchange may refuse the swap only because it already has it, so a refusal doesn't prove that nothing was paid.
   */
  async function submit(isNewToExchange: boolean): Promise<SwapOutcome> {
    let isRefused = false;
    try {
      const { broadcastId } = (await submitSwap(order)).data.runSwap ?? {};
      if (broadcastId) {
        const transaction = describe(broadcastId, broadcastId);
        entrusted.rename(transaction);
        return { outcome: 'taken', result: { success: true, broadcastId }, transaction };
      }
    } catch (error) {
      logError('cv_step_function', error);
      isRefused = isNewToExchange && isRefusal(error);
      if (isRefused && (await isNothingPaid())) {
        entrusted.drop();
        return { outcome: 'refused' };
      }
    }
    return { outcome: 'unknown', transaction: entrusted.record, retry: () => submit(isRefused) };
  }
  return submit(true);
}

// --- RUX for ZEL ---

/**
 * Swaps RUX for ZEL with a contract on TRON: allows the contract to take the RUX, then calls it. `record` contains
 * fields for the history. Throws if nothing was swapped.
 */
export async function submitRuxZelSwap(
  pin: string,
  { from, token }: SendParams,
  record: Partial<Transaction>,
): Promise<SwapOutcome> {
  const uint256 = toBaseUnits(COIN.TRX, { id: RUX_ADDRESS }, token.amount);
  const approval = await logged('zel_get_swap_aproval_error', () =>
    callContract(pin, {
      from,
      contract: RUX_ADDRESS,
      method: 'approve(address,uint256)',
      parameters: [{ address: SWAP_SMART_CONTRACT }, { uint256 }],
    }),
  );
  // The swap stops only if the approval has failed. If the outcome is unknown, the swap continues, because the approval
  // may still be mined in time.
  if ((await waitForOutcome(approval.hash)) === 'failed') throw new Error('The approval for the swap contract failed');
  const transaction = await logged('zel_run_swap_contract_error', () =>
    callContract(pin, {
      from,
      contract: SWAP_SMART_CONTRACT,
      method: 'swap(uint256)',
      parameters: [{ uint256 }],
      record,
    }),
  );
  if (!isTaken(transaction)) return { outcome: 'unknown', transaction };
  return { outcome: 'taken', result: { success: true, hash: transaction.hash }, transaction };
}
