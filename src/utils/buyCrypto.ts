/** What can be bought by card, and the orders of card payments as lists show them. */
import type { CoinId } from '@wallet-sdk/coins';
import { Colors, type LiteralColor } from '@/config/colors';
import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import type { TextBlock } from '@/services/cms/documents';
import type { SimplexPayments } from '@/wallet/accounts/records';
import { CRYPTO_PRECISION, formatNumber } from './amounts';
import { familyIconOf, getBadgeLabel } from './assetRows';
import { getAssetOptions, type TokenFlags } from './assets';
import { TokenIcons } from './tokenIcons';

/** An entry of the CMS; there is a list for each currency that people pay with. */
interface BuyableEntry extends TokenFlags {
  id: string;
  name: string;
  abbr?: string;
  family: CoinId;
  precision: number;
}

function toBuyable({ id, name, abbr = '', precision, isTRC20, isERC20, isBEP20, isBEP2, ...entry }: BuyableEntry) {
  const family = Number(entry.family) as CoinId;
  const flags = { isTRC20, isERC20, isBEP20, isBEP2 };
  return {
    ...{ id, name, abbr, family, type: family, precision, fixed: false, hide: true, hidePortfolio: true },
    familyIcon: familyIconOf(family, id),
    ...flags,
    icon: TokenIcons.getTokenIcon({ family, id }),
    badgeLabel: getBadgeLabel(family, id, getAssetOptions({ family, ...flags })),
  };
}

export type BuyCryptoAsset = ReturnType<typeof toBuyable>;

/** Each block is the JSON of an entry; of two with the same id the first counts. */
export function parseSimplexCryptoList(blocks: readonly TextBlock[]): BuyCryptoAsset[] {
  const assets = blocks.map(({ text }) => toBuyable(JSON.parse(text)));
  return assets.filter(({ id }, place) => assets.findIndex((asset) => asset.id === id) === place);
}

interface EventLook {
  word: TextKey;
  badgeIconName: 'history' | 'check' | 'close';
  badgeStatusColor: LiteralColor;
}

const submitted: EventLook = {
  word: 'buyCrypto.paymentHistory.status.submitted',
  badgeIconName: 'history',
  badgeStatusColor: Colors.brightOrange,
};

const EVENTS = new Map<string, EventLook>([
  ['payment_request_submitted', submitted],
  [
    'payment_simplexcc_approved',
    {
      word: 'buyCrypto.paymentHistory.status.approved',
      badgeIconName: 'check',
      badgeStatusColor: Colors.limeGreen,
    },
  ],
  [
    'payment_simplexcc_declined',
    {
      word: 'buyCrypto.paymentHistory.status.declined',
      badgeIconName: 'close',
      badgeStatusColor: Colors.brightRed,
    },
  ],
]);

const lookOf = (eventName: string): EventLook =>
  EVENTS.get(eventName) ?? { ...submitted, word: 'transactions.unconfirmed' };

/** The status of an order, by the payment partner's name of its latest event. */
export const getTranslatedType = (eventName: string) => t(lookOf(eventName).word);

function viewOf({ eventName, cryptoTotalAmount }: Pick<SimplexPayments, 'eventName' | 'cryptoTotalAmount'>) {
  const { badgeIconName, badgeStatusColor } = lookOf(eventName);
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

/** Empty for an order that can't be read. */
export function parsePaymentOrderToUI(order: Parameters<typeof viewOf>[0]): Partial<PaymentOrderView> {
  try {
    return viewOf(order);
  } catch (error) {
    logError('pe_parse_payment_order_ui', error);
    return {};
  }
}
