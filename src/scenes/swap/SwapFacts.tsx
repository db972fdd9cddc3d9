/** The rows of the confirmation screen that show the swap's amount, its fees and the rate. */
import { ActivityIndicatorStyled, Row, Text } from '@ui/kit';
import { ItemWrapper } from '@ui/sendSummary';
import { exactAmount } from '@ui/sendSummary/feeItems';
import { Toggle } from '@ui/toggles';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { hasFee } from '@/services/chains/sendRules';
import { SwapChecks } from '@/services/swap/swapChecks';
import { useAppSelector } from '@/store/store';
import { CRYPTO_PRECISION } from '@/utils/amounts';
import { RetryError } from '../shared/RetryError';
import type { SwapConfirmationProps } from './SwapConfirmation';
import { canPayWithZel, type SwapFees } from './swapFees';
import type { Swap } from './swapFlow';

/**
 * Takes the types of the amount and the tickers from the screen's props, so the two can't drift
 * apart.
 */
interface Props extends Pick<SwapConfirmationProps, 'youPay' | 'base' | 'quote'> {
  /**
   * Used here only for actions: loading the exchange's fee again, switching the payment in ZEL and
   * estimating the network fee. The values to show come from `fees` and the store.
   */
  swap: Swap;
  /**
   * A snapshot that the screen has read from the swap's fee store. `rates` is null after a failed
   * load, and a `zelFee` other than null tells the total that the fee is paid in ZEL.
   */
  fees: SwapFees;
  /** True while the exchange's fee is being loaded. The network fee has its own loading state. */
  isLoadingFee: boolean;
  /** Amount received for one unit of the asset paid. */
  quotation: string;
  /**
   * True if the swap is being submitted or is already signed. The user can then no longer choose whether the exchange's
   * fee is paid in ZEL.
   */
  isLocked: boolean;
}

/**
 * Each fee has its own row with a spinner while it loads and a retry button if it fails, so one
 * failure doesn't hide the other fee. While a row waits, its value is undefined and the spinner
 * takes its place. The error of the exchange's fee is shown only when nothing is loading, so
 * pressing retry turns it back into a spinner.
 */
export function SwapFacts({ youPay, base, quote, swap, fees, isLoadingFee, quotation, isLocked }: Props) {
  // An error in the estimate is checked before `hasFee`, so it is shown even for a family whose
  // network fee has no row.
  const { networkFee, isLoadingNetworkFee, errorCalcFee, errorCalcFeeMessage } = useAppSelector((state) => state.swap);
  // The precision fits only the asset paid. The network fee is shown with the name of the family
  // and a precision of its own, because the asset paid may be a token on that chain.
  const { family, precision } = youPay.selectedAsset;
  // The total includes both fees. If the exchange's fee has arrived but the network fee hasn't,
  // the first row already shows its amount while the total still waits.
  const isWaiting = isLoadingFee || isLoadingNetworkFee;
  // A React element is only a description, so the same one can be used in several rows, and each
  // row gets its own indicator.
  const spinner = <ActivityIndicatorStyled size="small" />;
  return (
    <>
      <View testID="swap-confirmation-info">
        <ItemWrapper
          label={t('swap.confirmation.convert')}
          value={`${exactAmount(youPay.amount, { precision, abbr: base })} to ${quote}`}
        />
        {fees.rates === null && !isLoadingFee ? (
          <RetryError message={t('swap.confirmation.couldNotFetchSwapFee')} onPress={swap.fees.retry} />
        ) : (
          <ItemWrapper
            label={t('swap.confirmation.fee')}
            value={isLoadingFee ? undefined : exactAmount(fees.shown.amount, fees.shown)}
            testID="swap-fee"
          >
            {isLoadingFee && spinner}
          </ItemWrapper>
        )}
        {canPayWithZel(base, quote) && (
          <ItemWrapper
            label={
              <Row flex={1} align="center" justify="space-between" style={styles.toggle}>
                <Text size="xsmall">{t('swap.confirmation.payWithZel')}</Text>
                <Toggle
                  name={t('swap.confirmation.payWithZel')}
                  value={fees.payWithZel}
                  onAsyncPress={swap.fees.toggleZel}
                  disabled={isLocked}
                  testID="swap-pay-with-zel"
                />
              </Row>
            }
          />
        )}
        {errorCalcFee ? (
          <RetryError message={errorCalcFeeMessage} loading={isLoadingNetworkFee} onPress={swap.estimateFee} />
        ) : (
          hasFee(family) && (
            <ItemWrapper
              label={t('swap.confirmation.networkFee')}
              value={
                isLoadingNetworkFee
                  ? undefined
                  : exactAmount(networkFee, { precision: CRYPTO_PRECISION, abbr: SwapChecks.getFamilyName(family) })
              }
              testID="swap-network-fee"
            >
              {isLoadingNetworkFee && spinner}
            </ItemWrapper>
          )
        )}
        <ItemWrapper
          label={t('swap.confirmation.totalConvert')}
          value={
            isWaiting
              ? undefined
              : SwapChecks.getTotalConvert(fees.feeAmount, youPay, base, fees.zelFee !== null, networkFee)
          }
          testID="swap-total"
        >
          {isWaiting && spinner}
        </ItemWrapper>
      </View>
      <Row justify="space-between" align="center" testID="swap-convertion-rate">
        <Text size="tiny" color="common.quietText">
          {t('swap.confirmation.conversionRate')}
        </Text>
        <Text size="tiny">{`1 ${base} = ${quotation} ${quote}`}</Text>
      </Row>
    </>
  );
}

const styles = StyleSheet.create({ toggle: { paddingTop: 6 } });
