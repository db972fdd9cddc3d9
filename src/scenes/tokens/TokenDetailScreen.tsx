/** Details of an asset: its price, a price chart, and buttons such as "Send" and "Receive". */
import { NavigationHeader } from '@ui/header';
import type { IconName } from '@ui/icons/CVIcon';
import { Container, CVIcon, Empty, Gradient, Row, Text, TokenImage, Touchable, View } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { Colors } from '@ui/tokens/legacy';
import { ACCOUNT_TYPE, type CoinId, tickerOf } from '@wallet-sdk/coins';
import { type ReactNode, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import noImage from '@/assets/pictures/zel-no-image.svg';
import { profileOf } from '@/config/coins';
import { logError } from '@/config/logging';
import { type TextKey, t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import { ApiClient } from '@/services/api/ApiClient';
import type { PricePoint } from '@/services/api/graphql';
import { useAppSelector } from '@/store/store';
import { latest } from '@/utils/latest';
import { openAccountsStore } from '@/wallet/accountsStore';
import { Graph, type Span } from './Graph';
import { MotionValue } from './MotionValue';

/**
 * Passed to `onPress`, to say which button was pressed. `rating` and `chat` are disabled in
 * `ACTIONS`.
 */
export type TokenAction = 'send' | 'receive' | 'rating' | 'chat';

interface Props extends ScreenProps {
  assetId: string;
  /**
   * Gets the asset's family along with its ID. If it is left out, the enabled buttons still pulse,
   * but nothing follows.
   */
  onPress?: (action: TokenAction, assetId: string, family: CoinId) => void;
  /** Shows the buttons even if the selected account is watch-only. */
  fromPortfolio?: boolean;
}

interface Action {
  action: TokenAction;
  text: TextKey;
  icon?: IconName;
  /**
   * Size of the icon, not of the button. It has no effect for an action without an icon.
   */
  size: number;
  enabled: boolean;
}

/**
 * The buttons appear in this order. `action` is also the React key and part of the test ID, so it
 * must be unique in this list.
 */
const ACTIONS: readonly Action[] = [
  { action: 'send', text: 'tokenDetail.send', icon: 'send', size: 18, enabled: true },
  { action: 'receive', text: 'tokenDetail.receive', icon: 'receive', size: 18, enabled: true },
  { action: 'rating', text: 'tokenDetail.ratings', size: 18, enabled: false },
  { action: 'chat', text: 'tokenDetail.chat', icon: 'chat', size: 22, enabled: false },
];

const doNothing = () => {};

/**
 * While this screen is open, the wallet may ask it to show another token. Because of the key, the screen then starts
 * anew. Otherwise, "Send" would send that token under the name of the previous one.
 */
export default function TokenDetailScreen(props: Props) {
  return <TokenDetails key={props.assetId} {...props} />;
}

/**
 * `Graph` drives the loading: it calls `load` with a time span, `load` stores the answer in
 * `priceHistory`, and this goes back to `Graph` as its data. The current price and its change come
 * from the asset, not from the history.
 */
function TokenDetails({ assetId, onPress = doNothing, fromPortfolio = false, goBack }: Props) {
  const { currentMode } = useAppSelector((state) => state.assetControl);
  const asset = useConstant(() => openAccountsStore().getAsset(assetId));
  const [priceHistory, setPriceHistory] = useState<readonly PricePoint[]>([]);
  const [error, setError] = useState(false);
  const ask = useConstant(latest);

  async function load(span: Span) {
    // Has to run before the `await`, so that the order of the requests counts, not that of the
    // answers. If span A is requested, then B, and A's answer arrives last, A's check fails and
    // the graph keeps the prices of B.
    const isLatest = ask();
    // Without an asset, or without a `historyName` in the family's profile, no request is made and
    // the graph keeps its empty list.
    const historyName = asset && profileOf(asset.family).historyName;
    if (!historyName) return;
    // If there is no ticker for this number, the ID itself is sent as the ticker. An ID that isn't
    // numeric becomes NaN here.
    const ticker = tickerOf(Number(assetId)) ?? assetId;
    try {
      const history = await ApiClient.getPriceHistory(historyName, ticker, span.toLowerCase());
      if (!isLatest()) return;
      setPriceHistory(history);
      setError(false);
    } catch (failure) {
      // The failure of an outdated request is logged too, but it mustn't replace the result of a
      // newer request with the error message.
      logError('cv_load_token_status', failure);
      if (isLatest()) setError(true);
    }
  }

  // The hooks are all called above this line, because React needs the same hooks in each render.
  // Below it, `asset` is known to exist.
  if (!asset) return <Container />;
  const { name, icon, family, price, priceChange, currency } = asset;
  return (
    <Container>
      <NavigationHeader
        title={name}
        titleSize="average"
        uppercaseTitle
        leftComponent={
          <View style={styles.icon}>
            <TokenImage source={icon ? { uri: icon } : noImage} width={38} height={38} />
          </View>
        }
        rightComponent={asset.isTRC20 && <OutlineBadge text="TRC20" />}
        onBack={goBack}
      />
      <View flex={1} style={styles.page}>
        {error ? (
          <Empty text={t('tokenDetail.error')} imgWidth={100} imgHeight={100} />
        ) : (
          <>
            <View align="center" style={styles.price}>
              <Text size="tiny" color="common.quietText">
                {t('balance.tokenPrice.lastPriceTitle')}
              </Text>
              <Row align="center" style={styles.values}>
                <MotionValue value={price ?? 0} size="large" />
                <Text size="xsmall">{currency}</Text>
                {priceChange !== null && priceChange !== undefined && <Change value={priceChange} />}
              </Row>
            </View>
            <Graph data={priceHistory} fetchData={load} />
          </>
        )}
      </View>
      {(fromPortfolio || currentMode !== ACCOUNT_TYPE.READONLY) && (
        <View background="components.itemWrapper.background" style={styles.actions}>
          {ACTIONS.map((item) => (
            <TokenInfoActionButton
              key={item.action}
              item={item}
              onPress={() => onPress(item.action, assetId, family)}
            />
          ))}
        </View>
      )}
    </Container>
  );
}

/**
 * The sign of the unrounded value selects the triangle, and zero counts as a rise. So 0 gives
 * "0.00%" with the upward triangle, and -0.004 gives "-0.00%" with the downward one.
 */
const Change = ({ value }: { value: number }) => (
  <Row align="center" style={styles.change}>
    <Text size="xsmall">{`${value.toFixed(2)}%`}</Text>
    <CVIcon
      name={value < 0 ? 'triangle-down' : 'triangle-up'}
      size={8}
      color={value < 0 ? Colors.watermelon : Colors.weirdGreen}
    />
  </Row>
);

const OutlineBadge = ({ text }: { text: string }) => (
  <View borderColor="common.borderColor" style={styles.badge}>
    <Text size="xtiny" color="common.quietText">
      {text}
    </Text>
  </View>
);

/**
 * Length of the whole pulse in milliseconds. Growing and shrinking get half of it each, so 200 ms,
 * which `motionTime` may adjust.
 */
const PULSE = 400;

/** A button that pulses when it is pressed. `onPress` is called after this animation. */
function TokenInfoActionButton({ item, onPress }: { item: Action; onPress: () => void }) {
  const scale = useConstant(() => new Animated.Value(1));
  // Creates one half of the pulse without starting it. The press handler joins two of them: from 1
  // to 1.1, and back to 1. The web has no native driver, so the animation runs in JavaScript
  // there.
  const move = (toValue: number) =>
    Animated.timing(scale, { toValue, duration: motionTime(PULSE / 2), useNativeDriver: deviceOS !== 'web' });
  const { text, icon, size, enabled } = item;
  return (
    <Animated.View style={{ transform: [{ scale }] }}>
      <RoundIconButton
        text={t(text)}
        size={50}
        disabled={!enabled}
        icon={icon && <CVIcon name={icon} size={size} color={enabled ? 'common.icon' : 'common.quietText'} />}
        onPress={() => Animated.sequence([move(1.1), move(1)]).start(onPress)}
        testID={`token-detail-${item.action}`}
      />
    </Animated.View>
  );
}

interface RoundIconButtonProps {
  text: string;
  icon?: ReactNode;
  size?: number;
  disabled?: boolean;
  onPress?: () => void;
  testID?: string;
}

/** A round button with an icon, and with a caption below it. */
function RoundIconButton({ text, icon, size = 64, disabled = false, onPress, testID }: RoundIconButtonProps) {
  const { background, borderColor } = useTheme().common;
  // A radius of half the side turns a square into a circle: a diameter of 50 gets a radius of 25.
  const circle = (diameter: number) => ({ width: diameter, height: diameter, borderRadius: diameter / 2 });
  // The inner disc covers 95 % of the diameter and has the colour of the background. For a size of
  // 50 it measures 47.5, so the gradient behind it shows as a ring 1.25 wide.
  const inner = (
    <View style={[styles.centre, circle(size * 0.95), { backgroundColor: background }]}>
      {icon ?? (
        <Text size="small" color="common.quietText">
          4.9
        </Text>
      )}
    </View>
  );
  // A disabled button has a plain border in place of the gradient ring. Both variants have the
  // same outer size, so the captions in a row stay level.
  return (
    <Touchable disabled={disabled} onPress={onPress} testID={testID} aria-label={text} style={styles.button}>
      {disabled ? (
        <View style={[styles.centre, circle(size), { borderWidth: 2, borderColor }]}>{inner}</View>
      ) : (
        <Gradient start={{ x: 0.2, y: 0.2 }} style={[styles.centre, circle(size)]}>
          {inner}
        </Gradient>
      )}
      <Text size="tiny" color="common.quietText" numberOfLines={1}>
        {text}
      </Text>
    </Touchable>
  );
}

const styles = StyleSheet.create({
  icon: { marginRight: 14 },
  page: { paddingHorizontal: Spacing.medium, paddingBottom: Spacing.medium },
  price: { paddingVertical: Spacing.medium, gap: 8 },
  values: { gap: 8 },
  change: { gap: 4 },
  badge: {
    minWidth: 50,
    borderWidth: 1,
    borderRadius: 12,
    paddingVertical: 2,
    paddingHorizontal: 5,
    alignItems: 'center',
  },
  actions: { flexDirection: 'row', justifyContent: 'space-around', paddingVertical: Spacing.medium },
  centre: { alignItems: 'center', justifyContent: 'center', overflow: 'hidden' },
  button: { alignItems: 'center', gap: 4 },
});
