/** Components for the lines and sections of a transaction's details. */
import { Badge, BadgeStatus, CVIcon, Row, Text, Touchable } from '@ui/kit';
import { ItemWrapper } from '@ui/sendSummary';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import type { LiteralColor } from '@/config/colors';
import { t } from '@/i18n/translator';
import { writeClipboard } from '@/platform/clipboard';
import { showToast } from '@/platform/toast';
import { BadgeText } from '../shared/BadgeText';

/**
 * Callers don't wait for the promise, so a failed write to the clipboard is caught here and
 * doesn't become an unhandled rejection. The default message is translated on each call, not once
 * when the module loads.
 */
export async function copy(text: string, message = t('balance.clipboardCopied')) {
  try {
    await writeClipboard(text);
    showToast(message);
  } catch {
    showToast(t('transactionDetail.clipboardCopied'));
  }
}

interface LineProps {
  label?: string;
  /**
   * What a tap copies, always in full, even if a shorter text is displayed.
   */
  value: string | number | null | undefined;
  /** Text to show instead of `value`, such as a shortened address. */
  text?: string;
}

/** Line with a label and a value. Tapping the line copies the value. */
export function Line({ label, value, text }: LineProps) {
  // Only null and undefined become empty. The number 0 turns into "0", so it is shown and can be
  // copied.
  const whole = String(value ?? '');
  const line = <ItemWrapper label={label} value={text ?? whole} labelTransform="capitalize" />;
  // An empty line can't be tapped, because that would replace the user's clipboard with nothing.
  return whole ? <Touchable onPress={() => copy(whole)}>{line}</Touchable> : line;
}

interface SectionProps {
  title: string;
  /** Extra text behind the title, such as the number of entries. */
  details?: string;
  children: ReactNode;
}

/**
 * The children follow the title without a wrapper of their own, so a caller can pass a plain array
 * of lines.
 */
export const SectionDetail = ({ title, details, children }: SectionProps) => (
  <View>
    <Row align="center" style={styles.sectionTitle}>
      <Text role="heading" size="smaller" color="transactionDetails.sectionTitle">
        {title}
      </Text>
      {details ? (
        <Text size="smaller" color="transactionDetails.detail">
          {details}
        </Text>
      ) : null}
    </Row>
    {children}
  </View>
);

interface AmountProps {
  amountText: string;
  displayAmount: string;
  tokenName?: string;
}

/**
 * A long amount stays on one line and gets a smaller font instead of being cut off. The token name
 * is optional and keeps its size.
 */
export const TransactionAmount = ({ amountText, displayAmount, tokenName }: AmountProps) => (
  <View style={styles.amount}>
    <Text size="tiny" letterSpacing={0.6} color="transactionDetails.header.transactionAmount.title">
      {amountText}
    </Text>
    <Row align="baseline" justify="center" style={styles.amountRow}>
      <Text
        size="large"
        letterSpacing={1.25}
        lineHeight={55}
        numberOfLines={1}
        adjustsFontSizeToFit
        color="transactionDetails.header.transactionAmount.amount"
        style={styles.number}
      >
        {displayAmount}
      </Text>
      {tokenName ? (
        <Text color="transactionDetails.header.transactionAmount.tokenName" numberOfLines={1}>
          {tokenName}
        </Text>
      ) : null}
    </Row>
  </View>
);

interface TypeProps {
  badgeColor: LiteralColor;
  type: string;
  testID: string;
}

export const TransactionTypeBadge = ({ badgeColor, type, testID }: TypeProps) => (
  <Badge background={badgeColor} style={styles.badge}>
    <BadgeText testID={testID}>{type}</BadgeText>
  </Badge>
);

interface StatusProps {
  badgeStatusColor: LiteralColor;
  /**
   * Limited to the icons that stand for a transaction's state, so a caller can't pass an arbitrary
   * icon name.
   */
  badgeIconName: 'check' | 'close' | 'history';
}

export const TransactionStatusBadge = ({ badgeStatusColor, badgeIconName }: StatusProps) => (
  <BadgeStatus color={badgeStatusColor}>
    <CVIcon name={badgeIconName} size={15} color="balance.transactionList.badgeStatusIcon" testID="badge-status-icon" />
  </BadgeStatus>
);

/**
 * The limits on the amount row and the number work together: the row can't become wider than its
 * parent, and the number is the part that gives way. Without them, a long amount would have no
 * bounds to shrink into and could push the token name off the screen.
 */
const styles = StyleSheet.create({
  sectionTitle: { gap: 8, marginTop: 24, marginBottom: 12 },
  amount: { alignItems: 'center', paddingTop: 12 },
  amountRow: { gap: 8, maxWidth: '100%' },
  number: { flexShrink: 1 },
  badge: { paddingHorizontal: 10 },
});
