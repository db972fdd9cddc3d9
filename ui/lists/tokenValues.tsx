/**
 * The columns of a token row: balances, prices and their changes. Texts such as `displayPrice` are shown as given.
 * Numbers such as `price` only decide whether something is shown, and in which colour.
 */
import type { ComponentProps, ReactNode } from 'react';
import { CVIcon, Row, Text, View } from '../kit';
import type { Color } from '../theme';
import { FontSize, ScreenSize } from '../tokens';
import { adjustsFontSizeToFit } from './fontFit';

/**
 * `base` is the largest font size, and `factor` scales the width in the Android formula. With a
 * width of 360, a factor of 4 and ten characters, the size is at most √(1440 / 10) = 12. A
 * `measured` that is a number, null or an empty string counts as one character.
 */
type Fitting = ComponentProps<typeof Text> & { base?: number; factor?: number; measured?: string | number | null };

/** A text on one line. On Android, the length of `measured` determines the font size. */
const Line = ({ base = FontSize.small, factor = 4, measured, style, ...text }: Fitting) => (
  <Text
    numberOfLines={1}
    adjustsFontSizeToFit
    minimumFontScale={0.1}
    {...text}
    style={[{ fontSize: adjustsFontSizeToFit(base, ScreenSize.width, factor, measured) }, style]}
  />
);

/**
 * Holds the place of a second line that is not shown, so that the column keeps some height below
 * its first text.
 */
const Blank = ({ height }: { height: number }) => <View height={height} />;

interface BalanceProps {
  displayBalance: string;
}

const BalanceColumn = ({
  displayBalance,
  measured,
  children,
}: BalanceProps & { measured?: string | number | null; children: ReactNode }) => (
  <View align="flex-end">
    <Line measured={measured}>{displayBalance}</Line>
    {children}
  </View>
);

interface PriceProps extends BalanceProps {
  price?: number | null;
  displayPrice: string;
  currency: string;
}

/**
 * A price that is missing, 0 or negative leaves a blank instead of the second line. The ternary
 * matters: with `price && …` alone, a price of 0 would itself be rendered, and React Native
 * rejects a bare number outside a text.
 */
export const BalanceAndPrice = ({ displayBalance, price, displayPrice, currency }: PriceProps) => (
  <BalanceColumn displayBalance={displayBalance} measured={displayPrice}>
    {price && price > 0 ? (
      <Text size="tiny" font="regular" lineHeight={16} color="components.tokenItem.currencyBalance" numberOfLines={1}>
        {`≈ ${displayPrice} ${currency}`}
      </Text>
    ) : (
      <Blank height={20} />
    )}
  </BalanceColumn>
);

interface VariationProps extends BalanceProps {
  balanceVariation?: number | null;
  displayBalanceVariation?: number | null;
}

/**
 * Only a variation above 0 gets this far as a text, so `PriceChange` shows it with a plus sign
 * here. If `displayBalanceVariation` is missing, `PriceChange` puts its own blank there.
 */
export const BalanceAndVariation = ({ displayBalance, balanceVariation, displayBalanceVariation }: VariationProps) => (
  <BalanceColumn displayBalance={displayBalance} measured={balanceVariation}>
    {balanceVariation && balanceVariation > 0 ? (
      <PriceChange priceChange={balanceVariation} displayPriceChange={displayBalanceVariation} />
    ) : (
      <Blank height={10} />
    )}
  </BalanceColumn>
);

/**
 * An `apr` of 0 leaves a blank here, although `PercentageRate` on its own would show it.
 */
export const BalanceAndRate = ({ displayBalance, apr }: BalanceProps & { apr?: number | null }) => (
  <BalanceColumn displayBalance={displayBalance} measured={apr}>
    {apr && apr > 0 ? <PercentageRate apr={apr} /> : <Blank height={10} />}
  </BalanceColumn>
);

interface PriceAndVariationProps {
  formatedPrice?: string;
  price?: number | null;
  priceChange?: number | null;
  displayPriceChange?: number | null;
  currencySymbol: string;
}

/**
 * The currency symbol and the change appear only with a price above 0: "2.00" with the symbol "$"
 * becomes "$ 2.00". Otherwise `formatedPrice` stands alone, so a caller can pass a placeholder
 * text through it.
 */
export function PriceAndVariation({
  formatedPrice = '',
  price,
  priceChange,
  displayPriceChange,
  currencySymbol,
}: PriceAndVariationProps) {
  const hasPrice = Boolean(price && price > 0);
  return (
    <View align="flex-start">
      <Line base={FontSize.smaller} factor={5} measured={formatedPrice}>
        {hasPrice ? `${currencySymbol} ${formatedPrice}` : formatedPrice}
      </Line>
      {hasPrice ? (
        <PriceChange priceChange={priceChange} displayPriceChange={displayPriceChange} />
      ) : (
        <Blank height={10} />
      )}
    </View>
  );
}

interface ChangeProps {
  priceChange?: number | null;
  displayPriceChange?: number | null;
}

/**
 * The sign and colour come from `priceChange`, the digits from `displayPriceChange`. A change of
 * 2.5 gives "+ 2.5%"; for -2.5 no sign is added, because the number brings its own minus. A change
 * of 0 counts as rising.
 */
export function PriceChange({ priceChange, displayPriceChange }: ChangeProps) {
  // Checking the type instead of the truth of the values lets 0 through, while null and undefined
  // leave a blank.
  if (typeof priceChange !== 'number' || typeof displayPriceChange !== 'number')
    return <Blank height={FontSize.tiny} />;
  const rising = priceChange >= 0;
  return (
    <Text size="tiny" color={rising ? 'common.successText' : 'common.errorText'}>
      {`${rising ? '+' : ''} ${displayPriceChange}%`}
    </Text>
  );
}

/**
 * Without a rate nothing is rendered, not even a blank, so callers that need the height must add
 * it. A rate of 4.2 gives "APR: ≈ 4.2%"; a negative one loses the prefix and takes the error
 * colour.
 */
export function PercentageRate({ apr }: { apr?: number | null }) {
  if (apr === undefined || apr === null) return null;
  return (
    <Text size="tiny" color={apr >= 0 ? 'common.text' : 'common.errorText'}>
      {`${apr >= 0 ? 'APR: ≈' : ''} ${apr}%`}
    </Text>
  );
}

interface HideBalanceProps {
  iconSize?: number;
  iconColor?: Color;
}

/**
 * The number of asterisks is fixed, so the row gives no hint of how long the hidden balance is.
 */
export const HideBalance = ({ iconSize = 16, iconColor = 'components.tokenItem.asteriskColor' }: HideBalanceProps) => (
  <Row height={36} align="center">
    {['1', '2', '3', '4', '5'].map((place) => (
      <CVIcon key={place} name="asterisk" size={iconSize} color={iconColor} />
    ))}
  </Row>
);
