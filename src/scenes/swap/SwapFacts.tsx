/** What is converted, and at which costs and rate. */
import { ActivityIndicatorStyled, Row, Text } from '@ui/kit';
import { ItemWrapper } from '@ui/sendSummary';
import { exactAmount } from '@ui/sendSummary/feeItems';
import { Toggle } from '@ui/toggles';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { hasFee } from '@/services/chains/sendRules';
import { SwapChecks } from '@/services/chains/swapChecks';
import { useAppSelector } from '@/store/store';
import { CRYPTO_PRECISION } from '@/utils/amounts';
import { RetryError } from '../shared/RetryError';
import type { SwapConfirmationProps } from './SwapConfirmation';
import type { useSwapFees } from './useSwapFees';

interface Props extends Pick<SwapConfirmationProps, 'youPay' | 'base' | 'quote'> {
  fees: ReturnType<typeof useSwapFees>;
  /** What one unit paid brings. */
  quotation: string;
  /** It is signed: nothing can be changed any more. */
  isLocked: boolean;
  estimateNetworkFee: () => void;
}

export function SwapFacts({ youPay, base, quote, fees, quotation, isLocked, estimateNetworkFee }: Props) {
  const { networkFee, isLoadingNetworkFee, errorCalcFee, errorCalcFeeMessage } = useAppSelector((state) => state.swap);
  const { family, precision } = youPay.selectedAsset;
  const isWaiting = fees.isLoading || isLoadingNetworkFee;
  const spinner = <ActivityIndicatorStyled size="small" />;
  return (
    <>
      <View testID="swap-confirmation-info">
        <ItemWrapper
          label={t('swap.confirmation.convert')}
          value={`${exactAmount(youPay.amount, { precision, abbr: base })} to ${quote}`}
        />
        {fees.hasFailed && !fees.isLoading ? (
          <RetryError message={t('swap.confirmation.couldNotFetchSwapFee')} onPress={fees.retry} />
        ) : (
          <ItemWrapper
            label={t('swap.confirmation.fee')}
            value={fees.isLoading ? undefined : fees.feeText}
            testID="swap-fee"
          >
            {fees.isLoading && spinner}
          </ItemWrapper>
        )}
        {fees.canPayWithZel && (
          <ItemWrapper
            label={
              <Row flex={1} align="center" justify="space-between" style={styles.toggle}>
                <Text size="xsmall">{t('swap.confirmation.payWithZel')}</Text>
                <Toggle
                  name={t('swap.confirmation.payWithZel')}
                  value={fees.payWithZel}
                  onAsyncPress={fees.toggleZel}
                  disabled={isLocked}
                  testID="swap-pay-with-zel"
                />
              </Row>
            }
          />
        )}
        {errorCalcFee ? (
          <RetryError message={errorCalcFeeMessage} loading={isLoadingNetworkFee} onPress={estimateNetworkFee} />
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
