/** Details of one card purchase, with a link to the payment partner's support. */
import { AmountDisplay } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { CVIcon, Img, Row, SafeAreaView, Text, Touchable } from '@ui/kit';
import { formatDate } from '@ui/lists';
import { ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { ScrollView, StyleSheet, View } from 'react-native';
import simplexDark from '@/assets/pictures/simplex.svg';
import simplexLight from '@/assets/pictures/simplex-light.svg';
import { SIMPLEX_SUPPORT } from '@/config/links';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { writeClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { formatNumber } from '@/utils/amounts';
import type { SimplexPayments } from '@/wallet/accounts/records';
import { OrderStatusMark, OrderTypeBadge } from './parts';
import { getTranslatedType, type PaymentOrderView, parsePaymentOrderToUI } from './paymentOrders';

/**
 * Shows one stored order that arrives as a prop, without requesting anything for it. The record
 * goes through the same two functions as in the list, parsePaymentOrderToUI and getTranslatedType,
 * so both places agree on amount, badge and status. Local components lay out the amount, the
 * status and the support card, and the lines between them pair a label with a value. Apart from
 * going back, the user can do two things here: copy the payment's id by tapping it, and open the
 * partner's support page for this payment.
 */
interface Props extends ScreenProps {
  selectedOrder: SimplexPayments;
}

/**
 * A failed write is caught and becomes a toast, so the press handler can ignore the returned
 * promise.
 */
async function copy(text: string) {
  try {
    await writeClipboard(text);
    // Comes after the awaited write, so that success isn't announced when the write fails.
    showToast(t('buyCrypto.clipboardCopy'));
  } catch {
    showToast(t('buyCrypto.clipboardCopyError'));
  }
}

export default function PaymentOrderDetail({ selectedOrder, goBack }: Props) {
  // The price and the destination wallet may be missing from the record. The lines for them are
  // still shown, with a zero price or without an address.
  const { paymentId, eventName, fiatTotalAmount, destinationWallet, timestamp } = selectedOrder;
  // Each field of the view may be missing. The amount then falls back to '0' and the token name to
  // an empty string, while the badge and the status mark receive the gaps as they are.
  const view = parsePaymentOrderToUI(selectedOrder);
  // Number and currency fall back separately. Without a fiatTotalAmount, the number is formatted
  // from '0' and no currency follows it.
  const price = `${formatNumber(fiatTotalAmount?.amount ?? '0', false, 2)} ${fiatTotalAmount?.currency ?? ''}`;

  // The id is placed behind the '#', so an order with the id abc ends in '/#/payment/abc'.
  // Browsers don't send that part to the server; the page's own script reads it. A failure to open
  // the page is logged here, so the button's handler has no rejection to deal with.
  const openSupport = () =>
    onOpenLinkOnBrowser(`${SIMPLEX_SUPPORT}/#/payment/${paymentId}`, false, false).catch((error) =>
      logError('pe_redirect_support_simlex', error),
    );

  // The address is passed as a child and not as a value, so that WholeAddress can render it.
  // formatDate runs only if there is a timestamp.
  return (
    <SafeAreaView>
      <NavigationHeader title={t('buyCrypto.paymentHistory.titleOder')} testID="buyCrypto-title" onBack={goBack} />
      <ScrollView contentContainerStyle={styles.content}>
        <PaymentDetailsHeader formatedAmount={view.amount ?? '0'} paymentCryptoAbbr={view.tokenName ?? ''} />
        <PaymentDetailStatus {...view} statusName={getTranslatedType(eventName)} />
        <Row align="center" justify="space-between" style={styles.line}>
          <Text size="smaller">{t('buyCrypto.paymentHistory.payment')}</Text>
          <Text size="tiny" color="buyCrypto.order.confirmation" style={styles.shrink}>
            {t('buyCrypto.paymentHistory.paymentBy')}
          </Text>
        </Row>
        <ItemWrapper label={t('buyCrypto.paymentHistory.price')} value={price} testID="buyCrypto-order-price-text" />
        <Touchable onPress={() => copy(paymentId)}>
          <ItemWrapper
            label={t('buyCrypto.paymentHistory.paymentId')}
            value={paymentId}
            testID="buyCrypto-order-payment-id-text"
          />
        </Touchable>
        <ItemWrapper label={t('buyCrypto.paymentHistory.depositAddress')} testID="buyCrypto-order-deposit-address-text">
          {destinationWallet && <WholeAddress address={destinationWallet.address} />}
        </ItemWrapper>
        <ItemWrapper
          label={t('buyCrypto.paymentHistory.time')}
          value={timestamp && formatDate(timestamp)}
          testID="buyCrypto-order-time-text"
        />
        <PaymentDetailSimplexSupport onPress={openSupport} />
      </ScrollView>
    </SafeAreaView>
  );
}

/**
 * Expects texts that are ready to show, so the caller has to replace missing values. AmountDisplay
 * gets hideLabel because the heading is drawn here.
 */
const PaymentDetailsHeader = (props: { formatedAmount: string; paymentCryptoAbbr: string }) => (
  <View style={styles.amount}>
    <Text size="xsmall" align="center" color="send.amount">
      {t('send.amount')}
    </Text>
    <AmountDisplay hideLabel value={props.formatedAmount} />
    <Text size="small" align="center">
      {props.paymentCryptoAbbr}
    </Text>
  </View>
);

/**
 * Takes out statusName, which it draws itself, and hands the rest of the view to both the badge
 * and the mark. A field added to the view reaches both without a change here.
 */
const PaymentDetailStatus = ({ statusName, ...view }: Partial<PaymentOrderView> & { statusName: string }) => (
  <Row align="center" justify="space-between" style={styles.line}>
    <Row align="center" style={styles.gap}>
      <CVIcon name="buy" size={20} />
      <OrderTypeBadge {...view} />
    </Row>
    <Row align="center" style={styles.gap}>
      <Text size="xsmall">{statusName}</Text>
      <OrderStatusMark {...view} />
    </Row>
  </Row>
);

function PaymentDetailSimplexSupport({ onPress }: { onPress: () => void }) {
  // The logo is a picture and doesn't follow the theme's colours, so there is one for each kind of
  // background. Any mode other than 'light' gets the dark one.
  const { common, mode } = useTheme();
  return (
    <View style={[styles.support, { borderColor: common.borderColor }]}>
      <Row align="center" justify="space-between" style={styles.gap}>
        <Text role="heading" size="smaller" style={styles.shrink}>
          {t('buyCrypto.paymentHistory.question.title')}
        </Text>
        <Img source={mode === 'light' ? simplexLight : simplexDark} contentFit="contain" width={90} height={28} />
      </Row>
      <Text font="regular" size="tiny" lineHeight={18} color="buyCrypto.order.confirmation">
        {t('buyCrypto.paymentHistory.question.message')}
      </Text>
      <GradientButton text={t('buyCrypto.paymentHistory.question.button')} onPress={onPress} />
    </View>
  );
}

/**
 * `shrink` is needed for texts that share a line with something else. React Native doesn't shrink
 * flex items by default, so a long translation would push its neighbour out of the line.
 */
const styles = StyleSheet.create({
  content: { padding: Spacing.medium, paddingBottom: Spacing.large },
  amount: { paddingVertical: Spacing.medium, gap: 4 },
  line: { marginVertical: 12, gap: 8 },
  gap: { gap: 8 },
  shrink: { flexShrink: 1 },
  support: { marginTop: Spacing.large, padding: Spacing.medium, gap: 12, borderWidth: 1, borderRadius: 8 },
});
