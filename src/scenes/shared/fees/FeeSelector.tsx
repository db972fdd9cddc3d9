/**
 * Lets the user choose how fast a transfer is processed, and shows the fee for each speed. The choice is kept by the
 * caller, see `createFeeChoice`.
 */
import { OptionButton } from '@ui/buttons';
import { AlertModal } from '@ui/feedback';
import { Text, Touchable } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { type CoinId, tickerOf } from '@wallet-sdk/coins';
import { type RefObject, useEffect, useRef, useState } from 'react';
import { type ScrollView, StyleSheet, View } from 'react-native';
import { FEES_PRIORITY, type FeePriority } from '@/config/constants';
import { t } from '@/i18n/translator';
import { isMotionReduced } from '@/platform/motion';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';
import type { CustomFee } from '@/services/chains/types';
import { formatNumber } from '@/utils/amounts';
import { getFeeUnity } from '@/utils/assets';
import { TokenIcons } from '@/utils/tokenIcons';
import { BtcCustomInputs, EthCustomInputs } from './CustomFeeInputs';
import type { CustomFeeRecord, FeeOption } from './feeChoice';

interface Props {
  /**
   * The scroll view that directly contains this component. When the fields for a custom fee open, the page scrolls so
   * that they are visible.
   */
  page: RefObject<ScrollView | null>;
  /**
   * The tiles appear in this order. Each `value` may occur only once, because it is the key of the
   * tile and decides which one is checked.
   */
  options: readonly FeeOption[];
  selected: FeePriority;
  family: CoinId;
  /** Id of the asset that is sent. */
  assetId: string;
  /** The chain's own coin, in which the fee is paid. */
  feeToken: { abbr: string; precision: number };
  /**
   * Also keeps its values while another speed is selected, so they are there again when the user
   * returns to the custom fee.
   */
  customFee: CustomFeeRecord;
  /** True if the user has typed a valid custom fee whose cost hasn't been estimated yet. */
  isEstimateDue: boolean;
  /**
   * While true, the tiles can't be pressed, but the fields for the custom fee still take text.
   */
  loadingFee: boolean;
  /** If true, the user can't choose a fee, and typed values are ignored. */
  disabled?: boolean;
  /** Message that says why the fees couldn't be estimated. Empty if there was no error. */
  errorMessage: string;
  onChangePriority: (priority: FeePriority) => void;
  onChangeCustomInputs: (text: string, name: keyof CustomFee) => void;
  onRetryCalcFee: () => void;
}

/**
 * The only state in here is which explanation is open; everything else comes from the props and
 * changes through the callbacks. All hooks must stay above the early return for errors, because
 * React needs the same hooks in the same order on each render.
 */
export function FeeSelector(props: Props) {
  const { page, options, selected, family, assetId, customFee, loadingFee, disabled = false, errorMessage } = props;
  const [alertVisible, setAlertVisible] = useState<AlertType>(ALERT_TYPES.CLOSED);
  const selector = useRef<View>(null);
  const isCustom = selected === FEES_PRIORITY.CUSTOM;
  // Runs after the render that adds the fields, and also on the first render if the custom fee is
  // already selected. Leaving the custom fee doesn't scroll back. While the error box replaces the
  // selector, `selector.current` is null and nothing scrolls.
  useEffect(() => {
    if (!isCustom) return;
    // `measure` returns the position in the parent. As the parent is `page`, this is also the position to scroll to.
    selector.current?.measure((_left, y) => page.current?.scrollTo({ y, animated: !isMotionReduced() }));
  }, [isCustom, page]);

  // A retry keeps the old message until an estimate succeeds, so the message alone doesn't mean
  // that the error is current. With `loadingFee` checked too, the tiles come back during the
  // retry, and the box returns only if it fails or is stopped.
  if (errorMessage && !loadingFee) return <RetryErrorBox message={errorMessage} onPress={props.onRetryCalcFee} />;

  const inputs = {
    values: customFee,
    // The only way for typed text to reach the caller. While `disabled` is set, the text is
    // dropped, and since the fields show `customFee`, their values stay the same.
    onChangeInputs: (text: string, name: keyof CustomFee) => {
      if (!disabled) props.onChangeCustomInputs(text, name);
    },
    onPressInfo: setAlertVisible,
  };
  // The fields need this option for the estimate below them. If the caller offers no custom
  // option, they stay hidden.
  const custom = options.find(({ value }) => value === FEES_PRIORITY.CUSTOM);
  return (
    <View ref={selector} style={styles.selector}>
      <Text role="heading" size="smaller">
        {t('swap.confirmation.processingSpeed')}
      </Text>
      <View role="radiogroup" style={styles.tiles}>
        {options.map((option) => (
          <Tile key={option.value} option={option} {...props} />
        ))}
      </View>
      {custom && isCustom && (
        <>
          {TokenIcons.isEthBased(family) ? (
            <EthCustomInputs assetId={assetId} {...inputs} />
          ) : (
            <BtcCustomInputs family={family} {...inputs} />
          )}
          <CustomEstimate option={custom} {...props} />
        </>
      )}
      <AlertModal
        showModal={alertVisible !== ALERT_TYPES.CLOSED}
        title={explanationOf(alertVisible, family).title}
        message={
          <Text size="smaller" font="regular" lineHeight={20} color="common.quietText">
            {explanationOf(alertVisible, family).message}
          </Text>
        }
        buttonText={t('send.step2.memoInfoAlert.button')}
        onPress={() => setAlertVisible(ALERT_TYPES.CLOSED)}
      />
    </View>
  );
}

/**
 * Formats a fee with the precision of the coin that pays it, which isn't necessarily the asset
 * being sent.
 */
const inCoin = (fee: string, { precision, abbr }: Props['feeToken']) => `${formatNumber(fee, true, precision)} ${abbr}`;

/**
 * One speed as a radio button. The label and the text below it are joined in `aria-label`, so a
 * screen reader reads the speed together with its fee.
 */
function Tile({
  option,
  selected,
  feeToken,
  loadingFee,
  disabled = false,
  onChangePriority,
}: Props & { option: FeeOption }) {
  const { label, value, estimatedFee } = option;
  const isSelected = value === selected;
  const fee = inCoin(estimatedFee, feeToken);
  // `withEstimates` gives an option that can't be paid the fee "0", so a zero fee shows the
  // message about the balance instead of a price. Both sides go through `inCoin`, so the
  // comparison holds however `formatNumber` writes a zero.
  const price = fee === inCoin('0', feeToken) ? t('send.step2.noBalance') : fee;
  // The tile for the custom fee shows a fixed text, even during loading. Its cost appears in
  // `CustomEstimate`, below the fields.
  const text =
    value === FEES_PRIORITY.CUSTOM
      ? t('send.feeSelector.myCustomFee')
      : loadingFee
        ? t('send.feeSelector.loading')
        : price;
  return (
    <Touchable
      role="radio"
      aria-checked={isSelected}
      aria-label={`${label}, ${text}`}
      testID={`fee-selector-${value}`}
      disabled={disabled || loadingFee}
      onPress={() => onChangePriority(value)}
      style={[styles.tile, loadingFee && styles.loading]}
    >
      <OptionButton
        full
        borderRadius={4}
        buttonGradientWidth={1}
        gradientBorders={isSelected}
        background="common.secondaryBackground"
      >
        <Text size="xsmall" textTransform="uppercase" numberOfLines={1}>
          {label}
        </Text>
        <Text size="tiny" font="regular" numberOfLines={1} color="common.quietText">
          {text}
        </Text>
      </OptionButton>
    </Touchable>
  );
}

/**
 * Shows the cost of the typed custom fee, or an alert if no transfer can be built with it.
 */
function CustomEstimate({ option, feeToken, loadingFee, isEstimateDue }: Props & { option: FeeOption }) {
  // Checked before `loadingFee`, so the alert stays while the same fee is estimated again. Typing
  // a new value clears `isUnpayable` in `typeCustomFee`, and the alert disappears at once.
  if (option.isUnpayable) {
    return (
      <Text role="alert" size="tiny" color="common.errorText" marginTop="small">
        {t('send.feeSelector.feeRateException')}
      </Text>
    );
  }
  // Typing resets the estimate to "0", and the request starts only after a pause of one second.
  // During that pause `loadingFee` can still be false, so without `isEstimateDue` the screen would
  // briefly show a fee of zero.
  const fee = loadingFee || isEstimateDue ? t('send.feeSelector.loading') : inCoin(option.estimatedFee, feeToken);
  return (
    <Text size="xsmall" marginTop="small">
      {`${t('send.feeSelector.feeValue')} ≃ ${fee}`}
    </Text>
  );
}

/**
 * Returns the texts for the dialog that the info buttons open. A new explanation needs its own
 * case here, or it would get the text about the nonce.
 */
function explanationOf(alert: AlertType, family: CoinId): { title: string; message: string } {
  switch (alert) {
    case ALERT_TYPES.GAS_PRICE_EXPLANATION:
      return {
        title: t('send.feeSelector.explanation.gasPriceTitle'),
        message: t('send.feeSelector.explanation.gasPriceMessage'),
      };
    case ALERT_TYPES.GAS_LIMIT_EXPLANATION:
      return {
        title: t('send.feeSelector.explanation.gasLimitTitle'),
        message: t('send.feeSelector.explanation.gasLimitMessage'),
      };
    case ALERT_TYPES.SATS_PER_BYTE_EXPLANATION:
      return { title: getFeeUnity(family), message: t('send.feeSelector.explanation.satsPerByteMessage') };
    // Covers the nonce, and also `CLOSED`: `FeeSelector` calls this on each render, even when no
    // dialog is open, so it must return texts then, too. The ticker falls back to an empty text if
    // the chain has none.
    default:
      return {
        title: 'Nonce',
        message: t('send.feeSelector.explanation.nonceMessage', { network: tickerOf(family) ?? '' }),
      };
  }
}

/**
 * Two tiles share a row: their base widths take 90%, and a third would need 135%, so it wraps.
 * `flexGrow` then fills the rest of the row.
 */
const styles = StyleSheet.create({
  selector: { paddingTop: 24 },
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 8, marginTop: 16 },
  tile: { flexGrow: 1, flexBasis: '45%', height: 54 },
  loading: { opacity: 0.7 },
});
