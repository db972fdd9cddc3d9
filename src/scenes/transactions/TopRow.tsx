/** The first line of a transaction's row: type and status on the left, amount, token and icon on the right. */
import type { IconName } from '@ui/icons/CVIcon';
import { Badge, BadgeStatus, CVIcon, Row, Text } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { BadgeText } from '../shared/BadgeText';
import type { headOf } from './rowContent';

type Props = Omit<ReturnType<typeof headOf>, 'statusText'> & { iconName: string };

export const TopRow = ({
  badge,
  badgeColor,
  testID,
  statusColor,
  statusIcon,
  amount,
  tokenName,
  iconName,
  iconSize,
}: Props) => (
  <Row align="center" justify="space-between">
    <Row align="center" style={styles.gap}>
      <Badge background={badgeColor} style={styles.badge}>
        <BadgeText testID={testID}>{badge}</BadgeText>
      </Badge>
      <BadgeStatus color={statusColor} testID="badge-status-icon">
        <CVIcon name={statusIcon} size={16} color="balance.transactionList.badgeStatusIcon" />
      </BadgeStatus>
    </Row>
    <Row align="center" justify="flex-end" style={[styles.value, styles.gap]}>
      {amount !== '' && (
        <Text numberOfLines={1} style={styles.amount}>
          {amount}
        </Text>
      )}
      {tokenName !== '' && (
        <Text numberOfLines={1} style={styles.token}>
          {tokenName}
        </Text>
      )}
      <CVIcon name={iconName as IconName} size={iconSize} />
    </Row>
  </Row>
);

const styles = StyleSheet.create({
  gap: { gap: 8 },
  badge: { paddingHorizontal: 10 },
  value: { flexShrink: 1, minWidth: 0, marginLeft: 8 },
  /** The amount keeps its width. If there isn't enough room, the token's name is truncated instead. */
  amount: { fontSize: 14, maxWidth: 120, flexShrink: 0 },
  token: { fontSize: 14, maxWidth: 120, flexShrink: 1 },
});
