/** The fee of a transfer: what each speed costs, which one is chosen, and what the user typed as a fee of their own. */
import type { CoinId } from '@wallet-sdk/coins';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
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
  /** In the chain's own coin; "0" while it isn't known. */
  estimatedFee: string;
  /** The sender can't pay a fee of this height. */
  isUnpayable: boolean;
}

export type CustomFeeRecord = Record<keyof CustomFee, CustomFeeInput & { value: string }>;

export interface FeeChoice {
  /** Economy, regular, priority, and the user's own. */
  feeOptions: readonly FeeOption[];
  txPriority: FeePriority;
  customFee: CustomFeeRecord;
  /** What was typed is a fee, and hasn't been estimated yet. */
  isEstimateDue: boolean;
  loadingFee: boolean;
  /** Why there are no estimates; empty when there are. */
  errorMessage: string;
  /** What the estimates were worked out from: the transfer pays these levels, whatever comes later. */
  feeLevels?: FeeEstimate;
}

interface Options {
  family: CoinId;
  assetId: string;
  /** What would be sent now. Who gets it isn't known yet, so it goes to the sender. */
  getTransfer: () => SendParams;
  /** Under which a failure is logged. */
  errorEvent: string;
}

/** After the last key, so that a value typed in one go costs one estimate. */
const TYPING_PAUSE = 1_000;

const { LOW, STANDARD, HIGH, CUSTOM } = FEES_PRIORITY;
const EMPTY = { value: '', error: false };

const createOptions = () =>
  (
    [
      ['send.feeSelector.options.economy', LOW],
      ['send.feeSelector.options.regular', STANDARD],
      ['send.feeSelector.options.priority', HIGH],
      ['send.feeSelector.options.custom', CUSTOM],
    ] as const
  ).map(([label, value]): FeeOption => ({ label: t(label), value, estimatedFee: '0', isUnpayable: false }));

export const chosenOption = ({ feeOptions, txPriority }: Pick<FeeChoice, 'feeOptions' | 'txPriority'>) =>
  feeOptions.find(({ value }) => value === txPriority) as FeeOption;

/** In the chain's own coin; "0" when there is none that can be paid. */
export const estimatedFeeOf = (choice: FeeChoice) => (choice.errorMessage ? '0' : chosenOption(choice).estimatedFee);

/** Values that were typed for another choice must have no effect: a number left behind would replace a transfer. */
const ownFee = (priority: FeePriority, customFee: CustomFeeRecord) => (priority === CUSTOM ? { customFee } : {});

/** What a transfer is signed with. */
export const chosenFee = (choice: FeeChoice) => ({
  estimatedFee: estimatedFeeOf(choice),
  txPriority: choice.txPriority,
  feeLevels: choice.feeLevels,
  ...ownFee(choice.txPriority, choice.customFee),
});

/** Also the number of the transaction must be one: another than the user meant would replace the wrong transfer. */
export const isCustomFeeValid = (customFee: CustomFee, family: CoinId, assetId: string) =>
  validateCustomFee(customFee, family, assetId) &&
  validateCustomFeeInputs(customFee.nonce?.value ?? '', CUSTOM_FEE_INPUTS.NONCE, assetId);

/** Puts answers into their options. When the regular fee can't be paid, the choice moves to one that may be. */
function withAnswers(choice: FeeChoice, answers: ReadonlyMap<FeePriority, FeeAnswer>): FeeChoice {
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

  async function ask(priorities: readonly FeePriority[], transfer: SendParams, isNewLevel = false) {
    clearTimeout(timer);
    const isLatest = begin();
    change({ loadingFee: true });
    try {
      const feeLevels = isNewLevel ? await statusStore.fetchFeeLevels(family) : choice.get().feeLevels;
      const { customFee } = choice.get();
      const price = (priority: FeePriority) =>
        new ChainService(family).calcFee({ ...transfer, ...ownFee(priority, customFee), feeLevels }, priority);
      const common = canSelectTxPriority(family) ? undefined : price(STANDARD);
      const answers = await Promise.all(
        priorities.map(async (priority) => [priority, await (common ?? price(priority))] as const),
      );
      if (!isLatest()) return;
      const isEstimateDue = choice.get().isEstimateDue && !priorities.includes(CUSTOM);
      choice.set({
        ...withAnswers(choice.get(), new Map(answers)),
        ...{ feeLevels, isEstimateDue, loadingFee: false, errorMessage: '' },
      });
    } catch (error) {
      if (!isLatest()) return;
      logError(errorEvent, error);
      const fallback = t('scanPayment.makePayment.error.calcFeeError');
      change({ loadingFee: false, errorMessage: reasonOf(error) ?? fallback });
    }
  }

  const estimateAll = () =>
    ask([LOW, STANDARD, HIGH, ...(hasValidCustomFee() ? [CUSTOM] : [])], getTransfer(), canSelectTxPriority(family));
  const estimateCustom = () => ask([CUSTOM], getTransfer());

  return {
    get: choice.get,
    subscribe: choice.subscribe,
    estimateAll,
    retry: () => (choice.get().txPriority === CUSTOM && hasValidCustomFee() ? estimateCustom() : estimateAll()),

    choose(txPriority: FeePriority) {
      change({ txPriority });
      if (txPriority === CUSTOM && choice.get().isEstimateDue) estimateCustom();
    },

    /** The fee of the transfer as it will be: to this receiver, and with what stands in the inputs now. */
    confirm: (to: string) => ask([choice.get().txPriority], { ...getTransfer(), to }),

    typeCustomFee(value: string, name: keyof CustomFee) {
      clearTimeout(timer);
      const input = { value, error: !validateCustomFeeInputs(value, name, assetId) };
      const customFee = { ...choice.get().customFee, [name]: input };
      const isEstimateDue = isCustomFeeValid(customFee, family, assetId);
      choice.set({ ...withAnswers(choice.get(), new Map([[CUSTOM, '0']])), customFee, isEstimateDue });
      if (isEstimateDue) timer = setTimeout(estimateCustom, TYPING_PAUSE);
    },

    /** The amount is changed, or the screen is gone: answers to come are of no use. */
    stop() {
      clearTimeout(timer);
      begin();
      change({ loadingFee: false });
    },
  };
}
