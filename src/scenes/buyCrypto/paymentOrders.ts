/*
 * Turns a card purchase from the wallet's records into the texts, icons and colors that show it.
 * The name of the latest event is looked up in a table of statuses, and an unknown name gets a
 * fallback. The label of the status is not part of the view, so callers get it separately through
 * `getTranslatedType`. An order that makes the conversion throw is logged and gives an empty
 * object, so callers must cope with missing fields.
 */
import { Colors, type LiteralColor } from '@/config/colors';
import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import { CRYPTO_PRECISION, formatNumber } from '@/utils/amounts';
import type { SimplexPayments } from '@/wallet/accounts/records';

interface OrderStatus {
  /**
   * A translation key rather than a text, because the table is built once on import, whereas `t`
   * runs on each call.
   */
  label: TextKey;
  badgeIconName: 'history' | 'check' | 'close';
  badgeStatusColor: LiteralColor;
}

const submitted: OrderStatus = {
  label: 'buyCrypto.paymentHistory.status.submitted',
  badgeIconName: 'history',
  badgeStatusColor: Colors.brightOrange,
};

const EVENTS = new Map<string, OrderStatus>([
  ['payment_request_submitted', submitted],
  [
    'payment_simplexcc_approved',
    {
      label: 'buyCrypto.paymentHistory.status.approved',
      badgeIconName: 'check',
      badgeStatusColor: Colors.limeGreen,
    },
  ],
  [
    'payment_simplexcc_declined',
    {
      label: 'buyCrypto.paymentHistory.status.declined',
      badgeIconName: 'close',
      badgeStatusColor: Colors.brightRed,
    },
  ],
]);

/**
 * An unknown event such as "another" keeps the orange history icon of `submitted`. The label must
 * come after the spread, or the spread would overwrite it.
 */
const statusOf = (eventName: string): OrderStatus =>
  EVENTS.get(eventName) ?? { ...submitted, label: 'transactions.unconfirmed' };

/** Returns the label of an order's status. `eventName` is the payment partner's name for the order's latest event. */
export const getTranslatedType = (eventName: string) => t(statusOf(eventName).label);

/**
 * An order without an amount is valid: it shows "0" and an empty token name.
 */
function viewOf({ eventName, cryptoTotalAmount }: Pick<SimplexPayments, 'eventName' | 'cryptoTotalAmount'>) {
  const { badgeIconName, badgeStatusColor } = statusOf(eventName);
  return {
    badgeColor: Colors.royalBlue,
    badgeIconName,
    badgeStatusColor,
    type: t('buyCrypto.paymentHistory.badges.buy').toUpperCase(),
    tokenName: cryptoTotalAmount?.currency ?? '',
    amount: formatNumber(cryptoTotalAmount?.amount ?? '0', false, CRYPTO_PRECISION),
    icon: { name: 'buy', size: 20 } as const,
    showAmount: true,
  };
}

export type PaymentOrderView = ReturnType<typeof viewOf>;

/** Returns the amount and badges to show for an order, or an empty object if the order can't be parsed. */
export function parsePaymentOrderToUI(order: Parameters<typeof viewOf>[0]): Partial<PaymentOrderView> {
  try {
    // The call must stay inside `try`, since destructuring a missing order already throws.
    return viewOf(order);
  } catch (error) {
    logError('pe_parse_payment_order_ui', error);
    return {};
  }
}
