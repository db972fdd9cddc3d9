/** Row for one card purchase: amount, status, time, and the address that receives the coins. */
import { CVIcon, Row, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { SimplexPayments } from '@/wallet/accounts/records';
import { useTimeAgo } from '../shared/useTimeAgo';
import { OrderStatusMark, OrderTypeBadge } from './parts';
import { getTranslatedType, type PaymentOrderView, parsePaymentOrderToUI } from './paymentOrders';

/**
 * Shows an order as a card of three lines. parsePaymentOrderToUI and getTranslatedType turn the
 * stored record into display values, the small row components only lay these out, and a tap passes
 * the untouched record back to the caller. The exported component carries its fixed height, from
 * which the list computes positions. Texts are therefore kept to one line and cut or shrunk,
 * because a wrapped line wouldn't fit the card.
 */
interface Props {
  item: SimplexPayments;
  onSelectOrder: (order: SimplexPayments) => void;
  testID: string;
}

/**
 * Height of a whole row, including the GAP below the card: 90 - 6 leaves 84 for the card. The
 * list's offsets and the row's style must both use this constant, or rows and scroll positions
 * drift apart.
 */
const HEIGHT = 90;
/**
 * Space below each card. It is padding inside the row and not a margin, so that it counts as part
 * of HEIGHT.
 */
const GAP = 6;

/**
 * memo compares the props by identity, so it saves a render only if the caller passes the same
 * item and the same onSelectOrder function again.
 */
const Order = memo(({ item, onSelectOrder, testID }: Props) => {
  const { container, border } = useTheme().balance.card;
  const { updatedAt, eventName, destinationWallet } = item;
  // Hooks must run on every render, so this is called even without an updatedAt. In that case
  // `updatedAt && time` below keeps the result from being shown.
  const time = useTimeAgo(updatedAt);
  return (
    <Touchable testID={testID} onPress={() => onSelectOrder(item)} style={styles.row}>
      <View style={[styles.card, { backgroundColor: container, borderColor: border }]}>
        <TopRow {...parsePaymentOrderToUI(item)} />
        <MiddleRow timestamp={updatedAt && time} statusName={getTranslatedType(eventName)} />
        <BottomRow title={t('buyCrypto.paymentHistory.to')} address={destinationWallet?.address ?? ''} />
      </View>
    </Touchable>
  );
});

/**
 * Object.assign adds HEIGHT to the memoized component itself and returns it with the combined
 * type, so the list can read PaymentHistoryRow.HEIGHT.
 */
export const PaymentHistoryRow = Object.assign(Order, { HEIGHT });

/**
 * Any of these values may be missing. Without a tokenName its Text is left out altogether, because
 * an empty one would still add a gap of 8 before the icon.
 */
const TopRow = ({ amount, tokenName, ...view }: Partial<PaymentOrderView>) => (
  <Row align="center" justify="space-between">
    <Row align="center" style={styles.gap}>
      <OrderTypeBadge {...view} />
      <OrderStatusMark {...view} />
    </Row>
    <Row align="center" justify="flex-end" style={[styles.value, styles.gap]}>
      <Text size="smaller" numberOfLines={1} adjustsFontSizeToFit style={styles.amount}>
        {amount}
      </Text>
      {tokenName ? (
        <Text size="smaller" numberOfLines={1} style={styles.amount}>
          {tokenName}
        </Text>
      ) : null}
      <CVIcon name="buy" size={20} />
    </Row>
  </Row>
);

const MiddleRow = ({ timestamp, statusName }: { timestamp: string; statusName: string }) => (
  <Row align="center" justify="space-between">
    <Text
      font="regular"
      size="tiny"
      lineHeight={16}
      numberOfLines={1}
      testID="buyCrypto-transaction-status"
      style={styles.status}
    >
      {statusName}
    </Text>
    <Text
      font="regular"
      size="tiny"
      lineHeight={16}
      color="buyCrypto.order.confirmation"
      numberOfLines={1}
      style={styles.time}
    >
      {timestamp}
    </Text>
  </Row>
);

/**
 * If the order has no destination wallet, the address is empty and only the title with its colon
 * remains. The line still takes its place, so the card keeps its three lines.
 */
const BottomRow = ({ title, address }: { title: string; address: string }) => (
  <Text font="regular" size="tiny" lineHeight={16} color="buyCrypto.order.addressRow" numberOfLines={1}>
    {`${title}: ${address}`}
  </Text>
);

const styles = StyleSheet.create({
  row: { height: HEIGHT, paddingHorizontal: Spacing.medium, paddingBottom: GAP },
  card: {
    flex: 1,
    justifyContent: 'space-between',
    paddingVertical: 8,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderRadius: 8,
  },
  gap: { gap: 8 },
  value: { flexShrink: 1, minWidth: 0, marginLeft: 8 },
  amount: { maxWidth: 120, flexShrink: 1 },
  status: { flexShrink: 1, marginRight: 8 },
  /** The time is never cut. If space is short, the status beside it shrinks. */
  time: { flexShrink: 0 },
});
