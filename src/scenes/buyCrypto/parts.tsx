/** Small components that the screens for card purchases share. */
import { Badge, BadgeStatus, CVIcon, Text } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { BadgeText } from '../shared/BadgeText';
import type { PaymentOrderView } from './paymentOrders';

/** Progress of a purchase, such as "Step 2/4". */
export const StepLabel = ({ step }: { step: string }) => (
  <Text size="tiny" color="buyCrypto.rightButton" letterSpacing={0.6}>
    {`${t('buyCrypto.step')} ${step}`}
  </Text>
);

/** All fields are missing if the order couldn't be parsed. */
type OrderView = Partial<PaymentOrderView>;

export const OrderTypeBadge = ({ badgeColor, type }: OrderView) => (
  <Badge background={badgeColor} style={styles.badge}>
    <BadgeText testID="buyCrypto-payment-detail">{type}</BadgeText>
  </Badge>
);

export const OrderStatusMark = ({ badgeStatusColor, badgeIconName = 'history' }: OrderView) => (
  <BadgeStatus color={badgeStatusColor}>
    <CVIcon name={badgeIconName} size={16} color="common.background" />
  </BadgeStatus>
);

const styles = StyleSheet.create({ badge: { paddingHorizontal: 10 } });
