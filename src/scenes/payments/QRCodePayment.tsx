/**
 * Shows an invoice and pays it. Before entering the PIN, the user sees everything that will be signed. Nothing is
 * abbreviated, not even the address.
 */

import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Row, SafeAreaView, Text, TokenImage, View } from '@ui/kit';
import { ItemWrapper, RetryErrorBox, WholeAddress } from '@ui/sendSummary';
import { exactAmount } from '@ui/sendSummary/feeItems';
import { useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { type ScrollView, StyleSheet, View as ToolkitView } from 'react-native';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { useConstant } from '@/platform/useConstant';
import { ALERT_TYPES, type AlertType, canSelectTxPriority, hasFee } from '@/services/chains/sendRules';
import { openSelectAccounts } from '@/store/openers';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { displayCurrency } from '@/utils/amounts';
import type { InvoiceData } from '@/utils/invoice';
import { openAccountsStore } from '@/wallet/accountsStore';
import { refreshBalanceSoon } from '../balance/accountActions';
import { AddressAlert } from '../shared/AddressAlert';
import { ButtonBadge } from '../shared/ButtonBadge';
import { FeeSelector } from '../shared/fees/FeeSelector';
import { estimatedFeeOf } from '../shared/fees/feeChoice';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { useAccountCheck } from '../shared/useAccountCheck';
import { createPayment, payButton } from './paymentFlow';

interface Props extends ScreenProps, InvoiceData {
  /** The account that pays. If it is undefined, the user chooses an account. */
  peloraQRCode?: { addressToPay: string; family: CoinId };
  /** Called when the user leaves the screen without paying. */
  onCancel?: () => void;
}

/**
 * A link can open another invoice while this screen is open. The new key then replaces the whole screen, so that nothing
 * of the earlier invoice is shown or paid.
 */
export default function QRCodePayment({ componentId, goBack, peloraQRCode, onCancel, ...invoice }: Props) {
  // The key is a string, so invoices with equal contents give the same key, and the screen keeps
  // its state when its parent renders again with new objects. The callbacks aren't part of it: a
  // new `goBack` or `onCancel` doesn't restart the payment.
  return (
    <Payment
      key={JSON.stringify([invoice, peloraQRCode])}
      goBack={goBack}
      payer={peloraQRCode?.addressToPay}
      onCancel={onCancel}
      invoice={invoice}
    />
  );
}

interface PaymentProps extends Pick<Props, 'goBack' | 'onCancel'> {
  invoice: InvoiceData;
  payer?: string;
}

/**
 * Brings three sources together: the store supplies the token, amount and receiver, `payment` the
 * payer and the progress, and `payment.fees` the fees. User actions go to `payment`, and its
 * changes come back through the subscriptions below. While `isConfirmation` is false, the button
 * opens the choice of an account; after that, it pays.
 */
function Payment({ goBack, payer, onCancel, invoice }: PaymentProps) {
  const dispatch = useAppDispatch();
  // Serves the back actions and a refusal by `payment`. `onCancel` waits for `goBack`, so the
  // caller hears about it after the screen has been left; if `goBack` fails, it isn't called.
  const leave = async () => {
    await goBack();
    onCancel?.();
  };
  const invoiceState = useAppSelector((state) => state.qrCodePayment);
  // Has to stay one object as long as this component is mounted, because it carries the state that
  // the hooks below subscribe to. It keeps the invoice and payer it was created with; a different
  // invoice gets here through the new key, which mounts the component again.
  const payment = useConstant(() =>
    createPayment({
      invoice,
      payer,
      onRefused: leave,
      onOutcome: (result) =>
        open('transactionresult', {
          ...result,
          forceDismissAll: true,
          onClose: () => dispatch(refreshBalanceSoon()),
        }),
    }),
  );
  const state = useSyncExternalStore(payment.subscribe, payment.get);
  const fees = useSyncExternalStore(payment.fees.subscribe, payment.fees.get);
  // Runs once after mounting. If `open` returns a function, React calls it as the cleanup when the
  // screen closes or a new key replaces it, so the arrow function must keep returning the result.
  useEffect(() => payment.open(), []);

  const { addressWillPay, isConfirmation, isSubmitting } = state;
  // Blocks leaving while the payment is being submitted, so that the screen is still there when
  // the outcome arrives. The header loses its back action for the same time.
  const back = () => {
    if (!isSubmitting) void leave();
  };
  useBackKey(back);

  const choosePayer = () =>
    openSelectAccounts({
      allowedFamily: payment.family,
      assetId: invoiceState.token.id,
      canShowSelectFamilyList: false,
      hasTokenList: false,
      // Watch-only accounts can't sign a payment, so they aren't offered.
      hideWatchMode: true,
      onSubmit: payment.choosePayer,
    });

  const { loading, token, feeToken, isValidAddress, address, amount, currencyPrice, currency } = invoiceState;
  const { family } = payment;
  const { abbr = '', name = '', precision = 0, icon } = token;
  // Empty until the token is known, because the default precision of 0 needn't be the token's own.
  // The unit is left out here, as the heading adds `unit` and the row below shows the number
  // without it.
  const shownAmount = token.id ? exactAmount(amount, { precision, abbr: '' }).trim() : '';
  const unit = abbr || name;
  // The fee can be in another token than the amount, so it has its own abbreviation and precision.
  // Formatting it with those of `token` could show a wrong fee.
  const coin = { abbr: feeToken.abbr ?? '', precision: feeToken.precision ?? 0 };
  const button = payButton(invoiceState, state, fees);
  // The fees are only estimated once the balances of the account that pays have been refreshed.
  const isFeeLoading = state.isLoading || fees.loadingFee;
  // Tells which alert is open, whereas `receiver.alert` is the result of the check. Closing the
  // dialog resets the former and not the latter, so the badge on the button remains.
  const [alertVisible, setAlertVisible] = useState<AlertType>(ALERT_TYPES.CLOSED);
  // Gets the receiver's address if it is valid and the balances are loaded, otherwise null. The
  // check can open the alert itself through `setAlertVisible`.
  const receiver = useAccountCheck(
    family,
    isValidAddress && !state.isLoading ? address : null,
    String(amount),
    setAlertVisible,
  );
  // With an alert pending, a tap opens the dialog again instead of paying. `payment.confirm` is
  // reached once the check has no alert, for example after `checkAgain`.
  const confirm = () => (receiver.alert ? setAlertVisible(receiver.alert) : payment.confirm());
  const { dashedLine } = useTheme().payments.qrCodePayment;
  const page = useRef<ScrollView>(null);
  const spinner = <ActivityIndicatorStyled size="small" />;
  // The fee rows depend on the family. If the user can choose a priority, `FeeSelector` appears as
  // soon as a payer is known. Otherwise the estimate appears at the confirmation, or a box to
  // retry if there is an error; a family without fees gets no row for the estimate. Long amounts
  // shrink to as little as a tenth of their size instead of wrapping. The heading holds a space
  // until the token is known, which keeps its height.
  return (
    <SafeAreaView>
      <NavigationHeader title={t('scanPayment.QRScanner.title')} onBack={isSubmitting ? undefined : back} />
      <KeyboardContainer
        ios={{ ref: page, contentContainerStyle: styles.content }}
        footer={
          <View>
            <GradientButton
              text={t(isConfirmation ? 'scanPayment.QRScanner.confirmPayment' : 'scanPayment.QRScanner.next')}
              disabled={button.disabled || receiver.isChecking}
              loading={button.loading || receiver.isChecking}
              onPress={isConfirmation ? confirm : choosePayer}
              testID="payment-button"
            />
            <ButtonBadge showAlert={receiver.alert !== ALERT_TYPES.CLOSED} />
          </View>
        }
      >
        <View align="center" paddingY="medium">
          <Text size="xsmall" color="payments.qrCodePayment.labelColor">
            {t('scanPayment.QRScanner.requestedAmount')}
          </Text>
          <Text
            role="heading"
            size="xlarge"
            align="center"
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.1}
            testID="payment-amount"
            style={styles.amount}
          >
            {token.id ? `${shownAmount} ${unit}` : ' '}
          </Text>
          {Number(currencyPrice) > 0 && (
            <Text size="smaller" font="regular" color="payments.qrCodePayment.labelColor">
              {`= ${displayCurrency(currencyPrice)} ${currency}`}
            </Text>
          )}
        </View>
        <ToolkitView style={[styles.line, { borderColor: dashedLine }]} />
        <Row height={70} align="center" justify="space-between">
          <View>
            <Text size="xsmall" color="payments.qrCodePayment.labelColor" marginBottom={4}>
              {t('scanPayment.QRScanner.youPay')}
            </Text>
            <Row align="center" testID="payment-select-token">
              <TokenImage source={icon ?? ''} width={24} height={24} />
              <Text size="smaller" style={styles.unit}>
                {unit}
              </Text>
            </Row>
          </View>
          <Text
            size="large"
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.1}
            color={isValidAddress ? 'payments.qrCodePayment.text' : 'payments.qrCodePayment.invalidAddress'}
            style={styles.pay}
          >
            {shownAmount}
          </Text>
        </Row>
        {addressWillPay ? (
          <ItemWrapper
            label={t('transactionDetail.from')}
            value={loading ? undefined : (openAccountsStore().getAlias(addressWillPay, family) ?? addressWillPay)}
          >
            {loading && spinner}
          </ItemWrapper>
        ) : null}
        <ItemWrapper label={t('scanPayment.QRScanner.to')} testID="payment-receiver">
          {loading && spinner}
          {!loading && isValidAddress && <WholeAddress address={address} />}
          {!loading && !isValidAddress && (
            <Text size="xsmall" align="right" color="payments.qrCodePayment.invalidAddress" style={styles.problem}>
              {t('scanPayment.QRScanner.addressError')}
            </Text>
          )}
        </ItemWrapper>
        {isConfirmation &&
          !canSelectTxPriority(family) &&
          (fees.errorMessage ? (
            <RetryErrorBox message={fees.errorMessage} onPress={payment.fees.retry} />
          ) : (
            hasFee(family) && (
              <ItemWrapper
                label={t('scanPayment.QRScanner.fee')}
                value={isFeeLoading ? undefined : exactAmount(estimatedFeeOf(fees), coin)}
              >
                {isFeeLoading && spinner}
              </ItemWrapper>
            )
          ))}
        {addressWillPay && canSelectTxPriority(family) ? (
          <FeeSelector
            {...fees}
            loadingFee={isFeeLoading}
            page={page}
            options={fees.feeOptions}
            selected={fees.txPriority}
            family={family}
            assetId={token.id ?? ''}
            feeToken={coin}
            disabled={loading || isSubmitting}
            onChangePriority={payment.fees.choose}
            onChangeCustomInputs={payment.fees.typeCustomFee}
            onRetryCalcFee={payment.fees.retry}
          />
        ) : null}
        {/* The invoice's author can write a long description. At the bottom, it can't push other rows off the screen. */}
        {invoice.description ? (
          <View marginTop={24}>
            <Text size="xsmall" color="payments.qrCodePayment.labelColor" marginBottom={4}>
              {t('scanPayment.QRScanner.description')}
            </Text>
            <Text size="smaller" font="regular" lineHeight={20} testID="payment-description">
              {invoice.description}
            </Text>
          </View>
        ) : null}
      </KeyboardContainer>
      <AddressAlert
        texts="send.step2"
        alertVisible={alertVisible}
        openingAmount={receiver.openingAmount}
        onClose={() => setAlertVisible(ALERT_TYPES.CLOSED)}
        onRetry={() => {
          // Closed first, because the new check may open an alert. In the other order, this line
          // could close the one that has just been opened.
          setAlertVisible(ALERT_TYPES.CLOSED);
          receiver.checkAgain();
        }}
      />
    </SafeAreaView>
  );
}

/**
 * `pay` and `problem` may shrink, so a long amount or message stays within its row instead of
 * pushing the label out.
 */
const styles = StyleSheet.create({
  content: { padding: Spacing.medium },
  amount: { marginVertical: 8 },
  line: { borderTopWidth: 1, borderStyle: 'dashed' },
  unit: { marginLeft: 8 },
  pay: { flexShrink: 1, marginLeft: 16 },
  problem: { flexShrink: 1, minWidth: 0, marginTop: 4 },
});
