/** Hands a confirmed swap to whoever carries it out: the swap back end, or for RUX to ZEL a contract on TRON. */
import { COIN, type SdkTransaction, Version } from '@wallet-sdk';
import { isRefusal } from '@wallet-sdk/http';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { RUX_ADDRESS, SWAP_SMART_CONTRACT } from '@/config/tokens';
import { deviceInfo, deviceOS } from '@/platform/device';
import { walletSdk } from '@/wallet/sdk';
import { type SwapPayload, submitSwap } from '../api/graphql';
import { toBaseUnits } from '../chains/baseUnits';
import { callContract } from '../chains/contractCall';
import { entrust, isTaken } from '../chains/handOver';
import type { SendParams, Transaction } from '../chains/types';
import { logged } from '../logged';
import { waitForOutcome } from '../staking/confirmations';
import type { SwapPairInfo } from './arithmetic';

/** One of the two ids tells that the swap is on its way: the back end's, or that of the contract call. */
export interface SwapResult {
  success: boolean;
  broadcastId?: string | null;
  hash?: string | null;
}

/** @public */
export interface SwapSubmitContext extends SwapPairInfo {
  /** Who receives, with the memo or tag that this address needs. */
  quoteAddress: string;
  quoteTag: string;
  /** Who pays. */
  currentAddress: string;
}

const NO_TRANSACTION: SwapPayload = {
  ...{ address: '', coin: 0, txID: '', rawTX: '', signature: '', specific: '', result: false, resultMessage: '' },
};

/** What became of a swap, with its record. */
export type SwapOutcome =
  | { outcome: 'taken'; result: SwapResult; transaction: Transaction }
  /** It may be on its way. `retry` tells the exchange once more of the same transfers, which no chain takes twice. */
  | { outcome: 'unknown'; transaction: Transaction; retry?: () => Promise<SwapOutcome> }
  /** Nothing was paid. */
  | { outcome: 'refused' };

export interface SwapOrder {
  deposit: SdkTransaction;
  /** Paid in ZEL. */
  fee: SdkTransaction | null;
  context: SwapSubmitContext;
  /** The pending swap under an id, and with the exchange's own one for it, if it has one. */
  describe: (id: string, broadcastId?: string) => Transaction;
}

/**
 * Has the exchange broadcast the transfers and carry out the swap. Until it answers with its id for it, the swap is
 * recorded under its deposit's. Fails when nothing has left.
 */
export async function callEvaluationMachine({ deposit, fee, context, describe }: SwapOrder): Promise<SwapOutcome> {
  const { uniqueId, model } = await deviceInfo();
  const { currentAddress, ...pair } = context;
  const order = {
    ...pair,
    ...{ baseAddress: currentAddress, deviceId: uniqueId, device: model, os: deviceOS },
    ...{ appVersion: appManifest.version, coreVersion: Version },
    txPayload: deposit,
    feeTxPayload: fee ?? NO_TRANSACTION,
  };
  const entrusted = await entrust(deposit, describe(walletSdk.transactionID(deposit.coin, deposit)));

  /** The exchange may have handed over one of the two, and failed after that: only the network tells. */
  async function isNothingPaid() {
    for (const transfer of fee ? [fee, deposit] : [deposit]) {
      if ((await walletSdk.isKnown(transfer.coin, transfer)) !== false) return false;
    }
    return true;
  }

  /** `isOpen` ends with the first answer that is none: that the exchange refuses what it was told before proves nothing. */
  async function tell(isOpen: boolean): Promise<SwapOutcome> {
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
      isRefused = isOpen && isRefusal(error);
      if (isRefused && (await isNothingPaid())) {
        entrusted.drop();
        return { outcome: 'refused' };
      }
    }
    return { outcome: 'unknown', transaction: entrusted.record, retry: () => tell(isRefused) };
  }
  return tell(true);
}

// --- RUX for ZEL ---

/** Lets the contract take the RUX, then has it swap them. `record` is that of the swap. Fails when nothing was swapped. */
export async function submitRuxZelSwap(
  pin: string,
  { from, token }: SendParams,
  record: Partial<Transaction>,
): Promise<SwapOutcome> {
  const uint256 = toBaseUnits(COIN.TRX, { id: RUX_ADDRESS }, token.amount);
  const approval = await logged('zel_get_swap_aproval_error', () =>
    callContract(pin, {
      ...{ from, contract: RUX_ADDRESS, method: 'approve(address,uint256)' },
      parameters: [{ address: SWAP_SMART_CONTRACT }, { uint256 }],
    }),
  );
  // An approval that the node doesn't know yet may still come in time.
  if ((await waitForOutcome(approval.hash)) === 'failed') throw new Error('The contract may not take the RUX');
  const transaction = await logged('zel_run_swap_contract_error', () =>
    callContract(pin, {
      ...{ from, contract: SWAP_SMART_CONTRACT, method: 'swap(uint256)', parameters: [{ uint256 }], record },
    }),
  );
  if (!isTaken(transaction)) return { outcome: 'unknown', transaction };
  return { outcome: 'taken', result: { success: true, hash: transaction.hash }, transaction };
}
