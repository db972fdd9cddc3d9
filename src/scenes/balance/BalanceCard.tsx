/** Card that shows how much an account has of the selected asset. */
import { FadeIn } from '@ui/feedback';
import { IconButton } from '@ui/header';
import { ActivityIndicatorStyled, Divisory, Img, Row, Text } from '@ui/kit';
import { adjustsFontSizeToFit } from '@ui/lists';
import { useTheme } from '@ui/theme';
import { accountCardWidth, FontSize, MEDIUM_WIDTH, ScreenSize } from '@ui/tokens';
import { COIN, tickerOf } from '@wallet-sdk/coins';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { formatSignPrice } from '@/store/assetRows';
import type { AccountRow } from '@/store/slices/accounts';
import { useAppSelector } from '@/store/store';
import { displayCurrency, formatNumber, UNKNOWN_AMOUNT } from '@/utils/amounts';
import { shortenString } from '@/utils/texts';
import { statusStore } from '@/wallet/status/statusStore';
import { CardInfo } from '../shared/CardInfo';
import { CarouselCard } from '../shared/CarouselCard';
import type { TooltipContent } from './ToolTip';

export interface BalanceCardProps {
  account: AccountRow;
  /**
   * True for the selected account, whose card is in the middle. The keyboard and screen readers skip the buttons of the
   * other cards.
   */
  isCurrent: boolean;
  /**
   * The balance screen passes the asset's `abbr`, or its name if `abbr` is empty. The card doesn't
   * draw this text, but compares it with `WITHOUT_STAKING`.
   */
  tokenName: string;
  /**
   * Used to format the total, the available and the staked amount, except that staked amounts on
   * TRON are formatted with 0.
   */
  precision: number;
  /** True for TRX and all tokens on TRON. */
  isOnTron: boolean;
  showStakingUnconfirmed: boolean;
  tooltipIsOpen: boolean;
  /**
   * Called on each press of the info button, even while the tooltip is open. The balance screen
   * then closes the tooltip and ignores the new content.
   */
  handleTooltip: (content: TooltipContent) => void;
  /**
   * Gets the full address, although the card draws a shortened one.
   */
  onCopy: (address: string) => void;
}

/**
 * CVLT, a token on TRON, can't be staked. Its card shows no staked amount, although `showStakingUnconfirmed` is true
 * for CVLT.
 */
const WITHOUT_STAKING = 'CVLT';

/**
 * Draws the amounts in one of three states. A spinner replaces the total while a first amount is
 * being read. If the balance is unknown and no spinner is due, `UNKNOWN_AMOUNT` stands in for each
 * amount. Otherwise, the formatted amounts appear.
 */
export function CardWrapper({
  account,
  isCurrent,
  tokenName,
  precision,
  isOnTron,
  showStakingUnconfirmed,
  tooltipIsOpen,
  handleTooltip,
  onCopy,
}: BalanceCardProps) {
  const { name, address, family, balance, staking, total, stakingLabel, bandwidth, energy } = account;
  // An unread account must not show its stored numbers as a real balance, so this flag replaces
  // the amounts and blanks the line with the converted value.
  const { price, currency, isUnread: isUnknown } = account;
  const isVip = useAppSelector(({ accounts }) => family === COIN.TRX && accounts.vipAddresses.includes(address));
  // An unknown balance also counts as being read while the prices are refreshing. For a known
  // balance, only `loadingBalance` matters.
  const isReading = useAppSelector((state) => state.accounts.loadingBalance || (isUnknown && state.price.refreshing));
  // `total` is a string, so it is converted first: "0" and "0.00" both count as zero. An account
  // with "12.5" keeps showing that amount during a refresh instead of flashing a spinner.
  const isToCome = Number(total) === 0 && isCurrent && isReading;
  const { tooltip } = useTheme().balance;
  const tabIndex = isCurrent ? 0 : -1;
  // Also decides the layout: the available amount gets a flex of 0.5 beside a staked amount, and 1
  // without one.
  const hasStaking = showStakingUnconfirmed && tokenName !== WITHOUT_STAKING;

  // The fee is looked up at the press, not while drawing, so the tooltip gets what `statusStore`
  // returns at that moment. On TRON, `fees` stays undefined.
  const showTooltip = () =>
    handleTooltip({
      bandwidth,
      energy,
      fees: isOnTron ? undefined : statusStore.getEstimatedNetworkFee(tickerOf(family) ?? ''),
    });

  // Without a value to convert, the line below the total holds a no-break space. It keeps its
  // height that way, and the rest of the card doesn't move when the value arrives.
  return (
    <CarouselCard family={family} aria-hidden={!isCurrent}>
      <Row align="center">
        <Text color="balance.card.accountName" numberOfLines={1} testID="balance-account-name" style={styles.name}>
          {name}
        </Text>
        <IconButton
          name="copy"
          size={20}
          color="balance.card.address"
          padding={10}
          tabIndex={tabIndex}
          aria-label={t('settings.addressBook.shared.copy')}
          onPress={() => onCopy(address)}
        />
        {isVip && <VipBadge />}
      </Row>
      <Text font="regular" color="balance.card.address" numberOfLines={1} ellipsizeMode="middle" style={styles.address}>
        {shortenString(address)}
      </Text>
      {isToCome ? (
        <View style={styles.toCome}>
          <ActivityIndicatorStyled />
        </View>
      ) : (
        <CardTokenValue tokenBalance={total} text={isUnknown ? UNKNOWN_AMOUNT : formatNumber(total, true, precision)} />
      )}
      <Text font="regular" size="smaller" color="balance.card.amountUSD" numberOfLines={1}>
        {isToCome || isUnknown ? '\u00a0' : `≈ ${displayCurrency(formatSignPrice(price).price)} ${currency}`}
      </Text>
      <Divisory borderColor="balance.card.divisory" style={styles.divisory} />
      <Row align="center">
        <CardInfo
          label={t('balance.card.available').toUpperCase()}
          value={isUnknown ? UNKNOWN_AMOUNT : balance}
          isFormatedValue={isUnknown}
          isLoadingInfo={isToCome}
          precision={precision}
          flex={hasStaking ? 0.5 : 1}
          testID="balance-available-value"
        />
        {hasStaking && (
          <CardInfo
            label={t(`balance.card.stakingLabel.${stakingLabel}` as TextKey).toUpperCase()}
            value={isUnknown ? UNKNOWN_AMOUNT : staking}
            isFormatedValue={isUnknown}
            isLoadingInfo={isToCome}
            precision={isOnTron ? 0 : precision}
            testID="balance-staking-value"
          />
        )}
        <IconButton
          name="info-ballon"
          size={24}
          hitSlop={2}
          color="balance.card.address"
          aria-label={
            isOnTron ? `${t('balance.card.bandwidth')}, ${t('balance.card.energy')}` : t('balance.card.feesBySpeed')
          }
          aria-expanded={tooltipIsOpen}
          tabIndex={tabIndex}
          onPress={showTooltip}
          style={[styles.info, { backgroundColor: tooltipIsOpen ? tooltip.tooltipIsOpen : tooltip.tooltipIsClose }]}
        />
      </Row>
    </CarouselCard>
  );
}

CardWrapper.displayName = 'BalanceCard';

/**
 * On Android, the font size is calculated from the length of the amount. On other devices, the text component shrinks
 * the amount to fit.
 */
function CardTokenValue({ tokenBalance, text }: { tokenBalance: string; text: string }) {
  // Narrow Android screens start from a smaller font, because the size is calculated there. Other
  // devices always start from the large one.
  const isSmall = deviceOS === 'android' && ScreenSize.width <= MEDIUM_WIDTH;
  const base = isSmall ? FontSize.xmedium : FontSize.large;
  // The size is calculated from `tokenBalance`, the unformatted total, and not from `text`. The
  // amount may use the card's width minus 32: a card 328 wide would leave 296.
  return (
    <FadeIn>
      <Text
        numberOfLines={1}
        adjustsFontSizeToFit
        minimumFontScale={0.1}
        testID="balance-total-value"
        style={[styles.total, { fontSize: adjustsFontSizeToFit(base, accountCardWidth() - 32, 80, tokenBalance) }]}
      >
        {text}
      </Text>
    </FadeIn>
  );
}

/**
 * The radius of 18 is half of the image's 36, which makes it a circle. The text lies over its
 * lower edge and adds no height to the row.
 */
const VipBadge = () => (
  <View style={styles.vip}>
    <Img source={useTheme().images.zelVip} contentFit="cover" width={36} height={36} borderRadius={18} />
    <Text style={styles.vipText}>{t('balance.card.vipMember')}</Text>
  </View>
);

/**
 * `total` and `toCome` share the height 44, so that the card keeps its size when the amount
 * replaces the spinner. Change both together.
 */
const styles = StyleSheet.create({
  name: { flex: 1 },
  address: { fontSize: 12, maxWidth: 132, marginTop: -8 },
  total: { lineHeight: 44 },
  toCome: { height: 44, alignItems: 'flex-start', justifyContent: 'center' },
  divisory: { marginVertical: 8 },
  info: { width: 40, height: 40, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  vip: { height: 36, alignItems: 'center', justifyContent: 'center' },
  vipText: { position: 'absolute', bottom: 0, fontSize: 7 },
});
