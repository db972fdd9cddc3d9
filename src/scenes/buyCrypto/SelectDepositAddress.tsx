/** Last step of a card purchase: asks which address receives the coins, then opens the partner's checkout page. */
import { AmountDisplay } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { Text } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { useConstant } from '@/platform/useConstant';
import { OperationError } from '@/services/chains/errors';
import { ALERT_TYPES, type AlertType, validateMemo } from '@/services/chains/sendRules';
import { openCheckout } from '@/store/openers';
import { fetchPaymentRequest, QUOTE_LIFETIME, renewQuote } from '@/store/slices/buyCrypto';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { CRYPTO_PRECISION, displayCurrency, formatNumber, UNKNOWN_AMOUNT } from '@/utils/amounts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { statusStore } from '@/wallet/status/statusStore';
import { AddressAlert } from '../shared/AddressAlert';
import { ButtonBadge } from '../shared/ButtonBadge';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { MemoField } from '../shared/MemoField';
import { RetryError } from '../shared/RetryError';
import { AddressInputWithOptions } from '../shared/recipient/AddressInputWithOptions';
import { useAccountCheck } from '../shared/useAccountCheck';
import { useCheck } from '../shared/useCheck';
import { ApplePayNotice } from './ApplePayNotice';
import { checkoutUrl } from './checkoutUrl';
import type { BuyAsset } from './types';

const MEMO_CHECK_DELAY = 400;

/**
 * Returns `text`, or a placeholder if `amount` is zero. Without a quote, either the crypto or the fiat amount is zero,
 * and that zero must not look like a price.
 */
const valueOrUnknown = (amount: string, text: string) => (Number(amount) > 0 ? text : UNKNOWN_AMOUNT);

export function SelectDepositAddress({ selectedCrypto }: { selectedCrypto: BuyAsset }) {
  const { abbr } = selectedCrypto;
  const family = selectedCrypto.family;
  const dispatch = useAppDispatch();
  const { quote, quoted, isLoadingQuote, quoteError, isLoadingPaymentRequest } = useAppSelector(
    (state) => state.buyCrypto,
  );
  const { contact } = useAppSelector((state) => state.addressbook);
  const quoteAccounts = useConstant(() => openAccountsStore().filterByFamily(family).sorted('createdAt').records);
  const [memoCode, setMemoCode] = useState('');
  const checkedMemo = useCheck(memoCode, (memo) => memo, MEMO_CHECK_DELAY);
  const [alertVisible, setAlertVisible] = useState<AlertType>(ALERT_TYPES.CLOSED);
  const account = useAccountCheck(family, contact.address, quote.digitalMoney.amount, setAlertVisible);
  const [redirectError, setRedirectError] = useState(false);
  /** True once the checkout page is being opened, so that a second tap doesn't open it again. */
  const [isLeaving, setLeaving] = useState(false);
  /** True after the user has left this step. A payment request that completes later then opens no checkout page. */
  const hasLeft = useRef(false);
  useEffect(() => {
    hasLeft.current = false;
    return () => {
      hasLeft.current = true;
    };
  }, []);
  /** Payment whose checkout page opens once the user has read the notice about Apple Pay. */
  const [paymentId, setPaymentId] = useState('');

  // Quotes expire. A new one is requested in time, so that the user sees the new price before paying.
  const renew = () => void dispatch(renewQuote());
  const renewInTime = useEffectEvent(renew);
  const runsOutAt = (quoted?.at ?? 0) + QUOTE_LIFETIME;
  useEffect(() => {
    const timer = setTimeout(() => renewInTime(), runsOutAt - Date.now());
    return () => clearTimeout(timer);
  }, [runsOutAt]);

  /** Shows the error, and requests a new quote for the next attempt: the old one may have been refused or used up. */
  function fail() {
    setRedirectError(true);
    setLeaving(false);
    renew();
  }
  async function goToCheckout(id: string) {
    setPaymentId('');
    setLeaving(true);
    try {
      await openCheckout(checkoutUrl(id));
    } catch (error) {
      logError('zel_redirect_to_simplex', error);
      fail();
    }
  }
  function redirect(id: string, isKycUpdateRequired?: boolean) {
    if (hasLeft.current) return false;
    if (!isKycUpdateRequired) fail();
    else if (deviceOS === 'ios' && statusStore.showAppePayAlert) setPaymentId(id);
    else void goToCheckout(id);
  }
  function pay() {
    Keyboard.dismiss();
    if (account.alert) return setAlertVisible(account.alert);
    // The timer above stops while a phone sleeps, so the quote may have expired without being renewed.
    if (Date.now() >= runsOutAt) return renew();
    void dispatch(fetchPaymentRequest(quote.quoteId, abbr, contact.address ?? '', memoCode, redirect));
  }

  const isReady =
    !isLoadingQuote &&
    quote.quoteId !== '' &&
    quoted?.crypto === abbr &&
    !quoteError &&
    !isLoadingPaymentRequest &&
    !isLeaving &&
    paymentId === '' &&
    Boolean(contact.address) &&
    !account.isChecking &&
    validateMemo(family, memoCode, contact.address) === '';
  const { digitalMoney, fiatMoney } = quote;
  return (
    <>
      <KeyboardContainer
        ios={{ contentContainerStyle: styles.content }}
        footer={
          <>
            <View>
              <GradientButton
                text={t('buyCrypto.selectDepositAddress.button')}
                disabled={!isReady}
                loading={isLoadingPaymentRequest || account.isChecking}
                onPress={pay}
                testID="swap-convert-button"
              />
              <ButtonBadge showAlert={account.alert !== ALERT_TYPES.CLOSED} />
            </View>
            <Text
              role={redirectError ? 'alert' : undefined}
              size="tiny"
              lineHeight={16}
              align="center"
              color={redirectError ? 'common.errorText' : 'buyCrypto.selectAddress.text'}
            >
              {t(`buyCrypto.selectDepositAddress.${redirectError ? 'redirectError' : 'redirectSimplex'}`)}
            </Text>
          </>
        }
      >
        <View>
          <AmountDisplay
            value={valueOrUnknown(digitalMoney.amount, formatNumber(digitalMoney.amount, false, CRYPTO_PRECISION))}
            token={abbr}
          />
          <Text size="smaller" font="regular" align="center" color="buyCrypto.selectAddress.text">
            {`${valueOrUnknown(fiatMoney.totalAmount, displayCurrency(fiatMoney.totalAmount))} ${fiatMoney.symbol} ${t('buyCrypto.quoteOrder.feeIncluded')}`}
          </Text>
        </View>
        <AddressInputWithOptions
          family={family}
          quoteAccounts={quoteAccounts}
          allowCurrentAddress
          label={t('buyCrypto.selectDepositAddress.selectAccountLabel')}
          placeHolder={t('buyCrypto.selectDepositAddress.selectAccountPlaceHolder')}
        />
        <MemoField
          family={family}
          texts="buyCrypto.selectDepositAddress"
          value={memoCode}
          memoError={validateMemo(family, checkedMemo?.result, contact.address)}
          onChange={setMemoCode}
          onHandleClickInfo={() => setAlertVisible(ALERT_TYPES.MEMO)}
        />
        {quoteError ? <RetryError message={new OperationError(quoteError).message} onPress={renew} /> : null}
      </KeyboardContainer>
      <AddressAlert
        texts="buyCrypto.selectDepositAddress"
        alertVisible={alertVisible}
        openingAmount={account.openingAmount}
        onClose={() => setAlertVisible(ALERT_TYPES.CLOSED)}
        onRetry={() => {
          setAlertVisible(ALERT_TYPES.CLOSED);
          account.checkAgain();
        }}
      />
      <ApplePayNotice isOpen={paymentId !== ''} onRead={() => goToCheckout(paymentId)} />
    </>
  );
}

const styles = StyleSheet.create({
  content: { padding: Spacing.medium, gap: Spacing.medium },
});
