/**
 * A card of the swap form with an amount and its asset. The form has two of them: what the user pays and what the user
 * receives.
 */
import { formatValue } from '@ui/inputs';
import { CVIcon, Row, Text, Touchable, View } from '@ui/kit';
import FallbackImage from '@ui/kit/FallbackImage';
import { useTheme } from '@ui/theme';
import type { ReactNode } from 'react';
import { StyleSheet, View as ToolkitView } from 'react-native';
import { profileOf } from '@/config/coins';
import { t } from '@/i18n/translator';
import { formatAmount, type SwapForm, type SwapFormAsset } from '@/services/swap/arithmetic';
import { balanceStatus } from '@/store/slices/accounts';
import { useAppSelector } from '@/store/store';
import { UNKNOWN_AMOUNT } from '@/utils/amounts';
import { familyIconOf } from '@/utils/tokenIcons';
import type { Side } from './swapForm';

interface Props {
  data: SwapForm;
  type: Side;
  header: string;
  /** True if the keypad changes the amount of this card. */
  active: boolean;
  setActiveItem: (side: Side) => void;
  onSelectAsset: () => void;
  /** True if the amount is an estimate, which is shown with "≈". */
  proximity?: boolean;
  hasKeyPairs: boolean;
  testID: string;
}

const tickerOf = ({ abbr, name }: SwapFormAsset) => abbr || name;

export function SwapAmountCard({
  data: { available, amount, selectedAsset },
  type,
  header,
  active,
  setActiveItem,
  onSelectAsset,
  proximity,
  hasKeyPairs,
  testID,
}: Props) {
  const { borderColor, gradient } = useTheme().common;
  const { assetId, precision } = selectedAsset;
  const shownAmount = formatValue(amount, true, 'float', precision);
  const isKnown = useAppSelector(
    (state) => balanceStatus(state, state.assetControl.currentAddress ?? '', assetId) === 'known',
  );
  return (
    <View
      background="components.itemWrapper.background"
      style={[styles.card, { borderColor: active ? gradient.primary[0] : borderColor }]}
    >
      <Touchable
        role="radio"
        aria-checked={active}
        aria-label={`${header} ${shownAmount}`}
        testID={testID}
        onPress={() => setActiveItem(type)}
        style={styles.amount}
      >
        <Text
          size="tiny"
          textTransform="uppercase"
          letterSpacing={0.6}
          color={active ? 'common.text' : 'swap.notSelectedTextColor'}
          testID={active ? 'swap-input-active' : 'swap-input-inactive'}
        >
          {header}
        </Text>
        <SwapAmountText value={shownAmount} active={active} proximity={proximity} testID={`${testID}-amount`} />
      </Touchable>
      <View style={styles.asset}>
        {type === 'youPay' && (
          <Text size="tiny" align="right" numberOfLines={1} color="swap.availableTextColor" testID="swap-available">
            {`${t('swap.available')} ${isKnown ? formatAmount(available, precision) : UNKNOWN_AMOUNT} ${tickerOf(selectedAsset)}`}
          </Text>
        )}
        <SelectTokenSwap
          data={selectedAsset}
          hasKeyPairs={hasKeyPairs}
          onPress={onSelectAsset}
          testID={`${testID}-dropdown`}
        />
      </View>
    </View>
  );
}

interface TokenProps {
  data: SwapFormAsset;
  hasKeyPairs: boolean;
  onPress: () => void;
  testID: string;
}

function SelectTokenSwap({ data, hasKeyPairs, onPress, testID }: TokenProps) {
  const { borderColor, tokenBackground } = useTheme().components.selectTokenSwap;
  const ticker = tickerOf(data);
  const chain = familyIconOf(data.family, data.assetId) ? profileOf(data.family)?.name : '';
  return (
    <Touchable
      aria-label={[t('swap.selectToken'), ticker, chain].join(' ').trim()}
      disabled={!hasKeyPairs}
      hitSlop={3}
      onPress={onPress}
      testID={testID}
      style={[styles.token, { borderColor }, !hasKeyPairs && styles.disabled]}
    >
      {ticker ? (
        <SwapTokenIcon source={data.icon} />
      ) : (
        <View style={[styles.noIcon, { backgroundColor: tokenBackground }]} />
      )}
      <Text size="small" numberOfLines={1} testID={`swap-selected-token-${ticker}`} style={styles.ticker}>
        {ticker}
      </Text>
      {ticker ? <ChainMark {...data} /> : null}
      <CVIcon name="arrow-line-down" size={16} color="common.icon" />
    </Touchable>
  );
}

export const SwapTokenIcon = ({ source }: { source: string }) => (
  <FallbackImage source={source || undefined} width={28} height={28} borderRadius={6} resizeMode="cover" />
);

/**
 * Shows the icon of a token's chain next to the token. Tokens with the same name exist on several chains. If a token is
 * sent to an address on the wrong chain, it is lost.
 */
export function ChainMark({ family, assetId }: Pick<SwapFormAsset, 'family' | 'assetId'>) {
  const source = familyIconOf(family, assetId);
  return source ? (
    <ToolkitView role="img" aria-label={profileOf(family)?.name} testID={`swap-chain-${family}`}>
      <FallbackImage source={source} width={18} height={18} borderRadius={4} resizeMode="cover" />
    </ToolkitView>
  ) : null;
}

interface AmountProps {
  value: string;
  token?: string;
  /** Icon that is shown after the token's ticker. */
  mark?: ReactNode;
  active?: boolean;
  proximity?: boolean;
  testID?: string;
}

/** Shows an amount on a single line. The text shrinks if the amount is long. */
export const SwapAmountText = ({ value, token, mark, active, proximity, testID }: AmountProps) => (
  <Row align="baseline" style={styles.line}>
    <Text
      numberOfLines={1}
      adjustsFontSizeToFit
      minimumFontScale={0.1}
      size={active ? 'medium' : 'average'}
      testID={testID}
      style={styles.value}
    >
      {proximity ? `≈ ${value}` : value}
    </Text>
    {token ? (
      <Text size="button" style={styles.unit}>
        {token}
      </Text>
    ) : null}
    {mark ? <ToolkitView style={styles.mark}>{mark}</ToolkitView> : null}
  </Row>
);

const styles = StyleSheet.create({
  card: {
    flexDirection: 'row',
    // The amount and the asset wrap onto two lines if the card is narrow, for example in a zoomed browser.
    flexWrap: 'wrap',
    alignItems: 'center',
    minHeight: 80,
    paddingHorizontal: 12,
    paddingVertical: 8,
    gap: 12,
    borderRadius: 8,
    borderWidth: 1,
  },
  amount: { flex: 1, minWidth: 100, alignSelf: 'stretch', justifyContent: 'center', gap: 4 },
  asset: { width: 150, maxWidth: '100%', gap: 6 },
  token: { flexDirection: 'row', alignItems: 'center', gap: 10, borderWidth: 1, borderRadius: 8, padding: 5 },
  disabled: { opacity: 0.5 },
  noIcon: { width: 28, height: 28, borderRadius: 6 },
  ticker: { flex: 1 },
  line: { height: 36, maxWidth: '100%' },
  value: { flexShrink: 1, lineHeight: 36 },
  unit: { marginLeft: 6, flexShrink: 0 },
  mark: { alignSelf: 'center', marginLeft: 6 },
});
