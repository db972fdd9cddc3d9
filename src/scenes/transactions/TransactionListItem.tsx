/** A row of the transaction history: type, amount, addresses, age and status of a transaction. */
import { Row, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { TransactionRow } from '@/services/chains/types';
import { useTimeAgo } from '../shared/useTimeAgo';
import { addressLines, headOf, SIZES } from './rowContent';
import { TopRow } from './TopRow';

interface Props {
  item: TransactionRow;
  /** Called when the user presses the row. Without this callback, the row isn't a button. */
  onPress?: (item: TransactionRow) => void;
  testID?: string;
}

/**
 * Returns whether two versions of a row show the same. Ignores `visible`, which the list changes while the user
 * scrolls.
 */
const isSame = (one: TransactionRow, other: TransactionRow) =>
  Object.entries(one).every(([name, value]) => name === 'visible' || value === other[name as keyof TransactionRow]);

export const TransactionListItem = memo(
  ({ item, onPress, testID }: Props) => {
    const { statusText, ...head } = headOf(item);
    const { container, border } = useTheme().balance.card;
    const time = useTimeAgo(item.timestamp);
    const content = (
      <View style={[styles.card, { backgroundColor: container, borderColor: border }]}>
        <TopRow {...head} iconName={item.iconName} />
        <Row justify="space-between" style={styles.info}>
          <Text font="regular" numberOfLines={1} testID="confirmation-transaction-status" style={styles.status}>
            {statusText}
          </Text>
          <Text
            font="regular"
            color="balance.transactionList.confirmation"
            numberOfLines={1}
            style={[styles.small, styles.time]}
          >
            {time}
          </Text>
        </Row>
        {addressLines(item).map(({ title, text, more }, index) => (
          <Row key={`${title}${text}`} align="center" style={[styles.addressLine, index === 0 && styles.first]}>
            <Text font="regular" color="balance.transactionList.addressRow" numberOfLines={1} style={styles.small}>
              {title ? `${title}: ${text}` : text}
            </Text>
            {more && (
              <View style={styles.more}>
                <Text style={styles.moreText}>{more}</Text>
              </View>
            )}
          </Row>
        ))}
      </View>
    );
    return onPress ? (
      <Touchable testID={testID} onPress={() => onPress(item)} style={styles.row}>
        {content}
      </Touchable>
    ) : (
      <View testID={testID} style={styles.row}>
        {content}
      </View>
    );
  },
  // A changed row is re-rendered even if it is only partly visible, because the user may read there whether the payment
  // has arrived.
  (drawn, next) => drawn.onPress === next.onPress && drawn.testID === next.testID && isSame(drawn.item, next.item),
);

const styles = StyleSheet.create({
  row: { paddingHorizontal: 16, paddingBottom: SIZES.margin },
  card: { padding: SIZES.padding - 1, borderWidth: 1, borderRadius: 8 },
  info: { height: SIZES.status, marginTop: SIZES.gap, gap: 8 },
  status: { fontSize: 12, lineHeight: SIZES.status, flexShrink: 1 },
  small: { fontSize: 12, lineHeight: SIZES.status },
  time: { flexShrink: 0 },
  first: { marginTop: SIZES.gap },
  addressLine: { height: SIZES.addressLine },
  more: { marginLeft: 8, minWidth: 20, height: 14, borderRadius: 7, alignItems: 'center', justifyContent: 'center' },
  moreText: { fontSize: 9, lineHeight: 12 },
});
