/** The first line of a transaction's row: its kind and state, how much of what, and which way it went. */
import type { IconName } from '@ui/icons/CVIcon';
import { Badge, BadgeStatus, CVIcon, Row, Text } from '@ui/kit';
import { Colors, type LiteralColor } from '@ui/theme';
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import type { SwapStatus, TransactionRow, TransactionStatus, TransactionTypeName } from '@/services/chains/types';
import { fixNumber } from '@/utils/amounts';
import { getTranslatedType, parseTransactionBadgeIcon, parseTransactionColors } from '@/utils/transactions';
import { BadgeText } from '../shared/BadgeText';

interface TypeLook {
  badgeColor: LiteralColor;
  iconSize: number;
  testID?: string;
  /** Beside the amount, instead of the name that the transaction gives. */
  tokenName?: string;
}

const TRANSFER: TypeLook = { badgeColor: Colors.blue, iconSize: 20, testID: 'transaction-title' };

const LOOKS: Readonly<Record<TransactionTypeName, TypeLook>> = {
  Transfer: TRANSFER,
  'Transfer Asset': TRANSFER,
  'Rewards Withdraw': TRANSFER,
  Swap: { badgeColor: Colors.moderatePink, iconSize: 16, testID: 'swap-title' },
  Freeze: { badgeColor: Colors.brightCyan, iconSize: 20, testID: 'freeze-title', tokenName: '' },
  Unfreeze: { badgeColor: Colors.darkBlue, iconSize: 18, testID: 'unfreeze-title', tokenName: 'TRX' },
  Vote: { badgeColor: Colors.moderateMagenta, iconSize: 16, testID: 'vote-tittle' },
  'Smart Contract': { badgeColor: Colors.strongViolet, iconSize: 20, tokenName: '' },
  '': { badgeColor: Colors.softBlue, iconSize: 18, tokenName: '' },
};

function amountOf({ type, amount, formatedAmount }: TransactionRow) {
  if (type === '' || (type === 'Smart Contract' && !amount)) return '';
  return formatedAmount;
}

type Status = TransactionStatus | SwapStatus;

export function TopRow({ item, status }: { item: TransactionRow; status: Status }) {
  const { badgeColor, iconSize, testID, tokenName = item.tokenName } = LOOKS[item.type];
  return (
    <TopItem
      amount={amountOf(item)}
      tokenName={tokenName}
      icon={<CVIcon name={item.iconName as IconName} size={iconSize} />}
      badgeColor={badgeColor}
      type={getTranslatedType(item.type, item.isSend).toUpperCase()}
      status={status}
      testID={testID}
    />
  );
}

interface TopItemProps {
  amount: string;
  tokenName: string;
  icon: ReactNode;
  badgeColor: LiteralColor;
  type: string;
  status: Status;
  testID?: string;
}

const TopItem = ({ amount, tokenName, icon, badgeColor, type, status, testID }: TopItemProps) => (
  <Row align="center" justify="space-between">
    <Row align="center" style={styles.gap}>
      <Badge background={badgeColor} style={styles.badge}>
        <BadgeText testID={testID}>{type}</BadgeText>
      </Badge>
      <BadgeStatus color={parseTransactionColors(status)} testID="badge-status-icon">
        <CVIcon name={parseTransactionBadgeIcon(status)} size={16} color="balance.transactionList.badgeStatusIcon" />
      </BadgeStatus>
    </Row>
    <Row align="center" justify="flex-end" style={[styles.value, styles.gap]}>
      {Number(fixNumber(amount)) !== 0 && (
        <>
          <Text numberOfLines={1} style={styles.amount}>
            {amount}
          </Text>
          {tokenName ? (
            <Text numberOfLines={1} style={styles.token}>
              {tokenName}
            </Text>
          ) : null}
        </>
      )}
      {icon}
    </Row>
  </Row>
);

const styles = StyleSheet.create({
  gap: { gap: 8 },
  badge: { paddingHorizontal: 10 },
  value: { flexShrink: 1, minWidth: 0, marginLeft: 8 },
  amount: { fontSize: 14, maxWidth: 120 },
  token: { fontSize: 14, maxWidth: 120, flexShrink: 1 },
});
