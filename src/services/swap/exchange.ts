/** Hands a confirmed swap to whoever carries it out: the swap back end, or for RUX to ZEL a contract on TRON. */
import { type SdkTransaction, Version } from '@wallet-sdk';
import { BigNumber } from 'bignumber.js';
import { ONE_TRX } from '@/config/constants';
import { logError } from '@/config/logging';
import { appManifest } from '@/config/manifest';
import { RUX_ADDRESS, SWAP_SMART_CONTRACT } from '@/config/tokens';
import { deviceInfo, deviceOS } from '@/platform/device';
import { HttpError } from '@/utils/http';
import { type SwapPayload, submitSwap } from '../api/graphql';
import { callContract } from '../chains/contractCall';
import type { SendParams } from '../chains/types';
import { sleep, waitForOutcome } from '../staking/confirmations';
import type { SwapPairInfo } from './arithmetic';

/** One of the two ids tells that the swap is on its way: the back end's, or that of the contract call. */
export interface SwapResult {
  success: boolean;
  broadcastId?: string | null;
  hash?: string | null;
}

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

/** Before each further attempt. */
const PAUSES = [1_000, 3_000];

/**
 * The back end broadcasts the transfers and answers its id for the swap. When the connection breaks it may have them
 * already: it is told again, of the very same transfers, which no chain takes twice.
 */
export async function callEvaluationMachine(
  deposit: SdkTransaction,
  fee: SdkTransaction | null,
  { currentAddress, ...context }: SwapSubmitContext,
): Promise<SwapResult> {
  const { uniqueId, model } = await deviceInfo();
  const input = {
    ...context,
    ...{ baseAddress: currentAddress, deviceId: uniqueId, device: model, os: deviceOS },
    ...{ appVersion: appManifest.version, coreVersion: Version },
    txPayload: deposit,
    feeTxPayload: fee ?? NO_TRANSACTION,
  };
  for (let attempt = 0; ; attempt++) {
    try {
      const { data } = await submitSwap(input);
      const broadcastId = data.runSwap?.broadcastId || null;
      return { success: broadcastId !== null, broadcastId };
    } catch (error) {
      logError('cv_step_function', error);
      const pause = PAUSES[attempt];
      const isRefused = error instanceof HttpError && error.status < 500;
      if (isRefused || pause === undefined) throw new Error('Conversion error', { cause: error });
      await sleep(pause);
    }
  }
}

// --- RUX for ZEL ---

/** Lets the contract take the RUX, then has it swap them. Never fails. */
export async function submitRuxZelSwap(pin: string, { from, token }: SendParams): Promise<SwapResult> {
  const uint256 = new BigNumber(token.amount).times(ONE_TRX).toFixed(0, BigNumber.ROUND_HALF_UP);
  try {
    const approval = await callContract(pin, {
      ...{ from, contract: RUX_ADDRESS, method: 'approve(address,uint256)' },
      parameters: [{ address: SWAP_SMART_CONTRACT }, { uint256 }],
    });
    // An approval that the node doesn't know yet may still come in time.
    if ((await waitForOutcome(approval.hash)) === 'failed') throw new Error('The contract may not take the RUX');
  } catch (error) {
    logError('zel_get_swap_aproval_error', error);
    return { success: false, hash: null };
  }
  try {
    const call = { from, contract: SWAP_SMART_CONTRACT, method: 'swap(uint256)', parameters: [{ uint256 }] };
    return { success: true, hash: (await callContract(pin, call)).hash };
  } catch (error) {
    logError('zel_run_swap_contract_error', error);
    return { success: false, hash: null };
  }
}
