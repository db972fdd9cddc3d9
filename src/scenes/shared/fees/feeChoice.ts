/**
 * State of the fee for a transfer: the estimated fee for each speed, the chosen speed, and the values of a custom fee.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import { observedValue } from '@/platform/observedValue';
import { ChainService } from '@/services/chains/ChainService';
import { reasonOf } from '@/services/chains/errors';
import {
  CUSTOM_FEE_INPUTS,
  canSelectTxPriority,
  validateCustomFee,
  validateCustomFeeInputs,
} from '@/services/chains/sendRules';
import type { CustomFee, CustomFeeInput, FeeAnswer, SendParams } from '@/services/chains/types';
import type { FeeEstimate } from '@/utils/assets';
import { latest } from '@/utils/latest';
import { statusStore } from '@/wallet/status/statusStore';

export interface FeeOption {
  label: string;
  value: FeePriority;
  /** Fee in the chain's own coin. "0" while the fee is unknown. */
  estimatedFee: string;
  /** True if no transfer can be built at this fee, for example because the balance is too low. */
  isUnpayable: boolean;
}

export type CustomFeeRecord = Record<keyof CustomFee, CustomFeeInput & { value: string }>;

export interface FeeChoice {
  /** One option for each speed, and one for the custom fee. */
  feeOptions: readonly FeeOption[];
  txPriority: FeePriority;
  customFee: CustomFeeRecord;
  /** True if the user has typed a valid custom fee whose cost hasn't been estimated yet. */
  isEstimateDue: boolean;
  loadingFee: boolean;
  /** Message that says why the fees couldn't be estimated. Empty if there was no error. */
  errorMessage: string;
  /**
   * Fee levels of the network on which the estimates are based. The transfer uses the same levels, so that the user
   * pays the fee that the screen showed, even if the network's fees have changed since.
   */
  feeLevels?: FeeEstimate;
}

interface Options {
  family: CoinId;
  assetId: string;
  /**
   * Returns the transfer for which fees are estimated. The recipient isn't known yet, so `to` is the sender's own
   * address.
   */
  getTransfer: () => SendParams;
  /** Name under which a failed estimate is logged. */
  errorEvent: string;
}

/** Time between the last key press and the estimate, in milliseconds. Avoids a request for each typed digit. */
const TYPING_PAUSE = 1_000;

const { LOW, STANDARD, HIGH, CUSTOM } = FEES_PRIORITY;
const EMPTY = { value: '', error: false };

const PRIORITIES = Object.values(FEES_PRIORITY);
const LABELS: Readonly<Record<FeePriority, TextKey>> = {
  [LOW]: 'send.feeSelector.options.economy',
  [STANDARD]: 'send.feeSelector.options.regular',
  [HIGH]: 'send.feeSelector.options.priority',
  [CUSTOM]: 'send.feeSelector.options.custom',
};

const createOptions = () =>
  PRIORITIES.map((value): FeeOption => ({ label: t(LABELS[value]), value, estimatedFee: '0', isUnpayable: false }));

export function chosenOption({ feeOptions, txPriority }: Pick<FeeChoice, 'feeOptions' | 'txPriority'>): FeeOption {
  const option = feeOptions.find(({ value }) => value === txPriority);
  if (!option) throw new Error(`There is no fee for the speed ${txPriority}`);
  return option;
}

/**
 * Returns the estimated fee for the chosen speed, in the chain's own coin. Returns "0" if the estimate failed or the
 * fee can't be paid.
 */
export const estimatedFeeOf = (choice: FeeChoice) => (choice.errorMessage ? '0' : chosenOption(choice).estimatedFee);

/**
 * Returns the custom fee, or nothing if another option is chosen. The custom fee may contain a nonce that the user
 * typed before choosing the other option. Signing with that nonce could make the transfer replace a pending one.
 */
const ownFee = (priority: FeePriority, customFee: CustomFeeRecord) => (priority === CUSTOM ? { customFee } : {});

/** Returns the fee values with which the transfer is signed. */
export const chosenFee = (choice: FeeChoice) => ({
  estimatedFee: estimatedFeeOf(choice),
  txPriority: choice.txPriority,
  feeLevels: choice.feeLevels,
  ...ownFee(choice.txPriority, choice.customFee),
});

/**
 * Returns whether all values of a custom fee are valid. Also checks the nonce, because a transfer with a wrong nonce
 * could replace the wrong pending transfer.
 */
export const isCustomFeeValid = (customFee: CustomFee, family: CoinId, assetId: string) =>
  validateCustomFee(customFee, family, assetId) &&
  validateCustomFeeInputs(customFee.nonce?.value ?? '', CUSTOM_FEE_INPUTS.NONCE, assetId);

/**
 * Returns the choice with the new estimates. If the regular fee can't be paid, selects the economy fee, or the custom
 * fee if economy can't be paid either.
 */
function withEstimates(choice: FeeChoice, answers: ReadonlyMap<FeePriority, FeeAnswer>): FeeChoice {
  const feeOptions = choice.feeOptions.map((option) => {
    const answer = answers.get(option.value);
    if (answer === undefined) return option;
    const isUnpayable = typeof answer !== 'string';
    return { ...option, estimatedFee: isUnpayable ? '0' : answer, isUnpayable };
  });
  const isRefused = (priority: FeePriority) => answers.has(priority) && typeof answers.get(priority) !== 'string';
  const fallback = isRefused(LOW) ? CUSTOM : LOW;
  const isMoved = answers.has(LOW) && isRefused(STANDARD);
  return { ...choice, feeOptions, txPriority: isMoved ? fallback : choice.txPriority };
}

export function createFeeChoice({ family, assetId, getTransfer, errorEvent }: Options) {
  const choice = observedValue<FeeChoice>({
    feeOptions: createOptions(),
    txPriority: STANDARD,
    customFee: { gasPrice: EMPTY, gasLimit: EMPTY, satsPerByte: EMPTY, nonce: EMPTY },
    isEstimateDue: false,
    loadingFee: false,
    errorMessage: '',
  });
  const change = (changes: Partial<FeeChoice>) => choice.set({ ...choice.get(), ...changes });
  const hasValidCustomFee = () => isCustomFeeValid(choice.get().customFee, family, assetId);
  let timer: ReturnType<typeof setTimeout> | undefined;
  const begin = latest();

  async function estimate(priorities: readonly FeePriority[], transfer: SendParams, shouldFetchLevels = false) {
    clearTimeout(timer);
    const isLatest = begin();
    change({ loadingFee: true });
    try {
      const feeLevels = shouldFetchLevels ? await statusStore.fetchFeeLevels(family) : choice.get().feeLevels;
      const { customFee } = choice.get();
      const estimateFee = (priority: FeePriority) =>
        new ChainService(family).calcFee({ ...transfer, ...ownFee(priority, customFee), feeLevels }, priority);
      const sharedEstimate = canSelectTxPriority(family) ? undefined : estimateFee(STANDARD);
      const answers = await Promise.all(
        priorities.map(async (priority) => [priority, await (sharedEstimate ?? estimateFee(priority))] as const),
      );
      if (!isLatest()) return;
      const isEstimateDue = choice.get().isEstimateDue && !priorities.includes(CUSTOM);
      choice.set({
        ...withEstimates(choice.get(), new Map(answers)),
        feeLevels,
        isEstimateDue,
        loadingFee: false,
        errorMessage: '',
      });
    } catch (error) {
      if (!isLatest()) return;
      logError(errorEvent, error);
      const fallback = t('scanPayment.makePayment.error.calcFeeError');
      change({ loadingFee: false, errorMessage: reasonOf(error) ?? fallback });
    }
  }

  const estimateAll = () =>
    estimate(
      PRIORITIES.filter((priority) => priority !== CUSTOM || hasValidCustomFee()),
      getTransfer(),
      canSelectTxPriority(family),
    );
  const estimateCustom = () => estimate([CUSTOM], getTransfer());

  return {
    get: choice.get,
    subscribe: choice.subscribe,
    estimateAll,
    retry: () => (choice.get().txPriority === CUSTOM && hasValidCustomFee() ? estimateCustom() : estimateAll()),

    choose(txPriority: FeePriority) {
      change({ txPriority });
      if (txPriority === CUSTOM && choice.get().isEstimateDue) void estimateCustom();
    },

    /**
     * Estimates the fee of the chosen speed again, now for the actual recipient `to` and with the latest values of the
     * custom fee.
     */
    confirm: (to: string) => estimate([choice.get().txPriority], { ...getTransfer(), to }),

    typeCustomFee(value: string, name: keyof CustomFee) {
      clearTimeout(timer);
      const input = { value, error: !validateCustomFeeInputs(value, name, assetId) };
      const customFee = { ...choice.get().customFee, [name]: input };
      const isEstimateDue = isCustomFeeValid(customFee, family, assetId);
      choice.set({ ...withEstimates(choice.get(), new Map([[CUSTOM, '0']])), customFee, isEstimateDue });
      if (isEstimateDue) timer = setTimeout(estimateCustom, TYPING_PAUSE);
    },

    /**
     * Cancels the running estimate. Call this when the amount changes or the screen closes, because the result is then
     * useless.
     */
    stop() {
      clearTimeout(timer);
      begin();
      change({ loadingFee: false });
    },
  };
}
