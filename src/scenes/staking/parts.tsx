/** Small components that the staking screens share. */
import { Row, Text, TokenImage, Touchable } from '@ui/kit';
import { ItemWrapper, WholeAddress } from '@ui/sendSummary';
import { Colors, useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { useEffect } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';

/**
 * Limited to one line, so a long translation is cut off instead of making the row higher.
 */
const Caption = ({ children }: { children: string }) => (
  <Text size="mediumTiny" weight="500" color="common.quietText" numberOfLines={1}>
    {children}
  </Text>
);

export const ListHeader = ({ leftText, rightText }: { leftText: string; rightText: string }) => (
  <Row justify="space-between">
    <Caption>{leftText}</Caption>
    <Caption>{rightText}</Caption>
  </Row>
);

/** Animated placeholder for the row of a token that is being loaded. */
export function TokenPlaceholder() {
  const { color, fadeColor } = useTheme().staking.tokenPlaceholder;
  // All blocks of a placeholder share this value, so they fade in step. It has to survive
  // re-renders, or the running animation would drive a value that is no longer on display.
  const fading = useConstant(() => new Animated.Value(0));
  useEffect(() => {
    // With reduced motion the value stays at 0, so the fading layer remains transparent and the
    // blocks are plain.
    if (isMotionReduced()) return;
    // One direction takes 600 ms, so a full cycle takes 1.2 seconds. The native driver is left out
    // on the web, where it isn't available. `isInteraction: false` keeps the endless loop from
    // holding back work that waits for interactions to finish.
    const fade = (toValue: number) =>
      Animated.timing(fading, { toValue, duration: 600, useNativeDriver: deviceOS !== 'web', isInteraction: false });
    // Ends at 0, where it began, so the repetition doesn't jump.
    const animation = Animated.loop(Animated.sequence([fade(1), fade(0)]));
    animation.start();
    // The loop has no end of its own and would go on after the row has been replaced by real
    // tokens.
    return () => animation.stop();
  }, []);

  // A block has two layers: a base of constant color, and above it a layer whose opacity is
  // animated. Changing only the opacity is something the native driver can do, which isn't true of
  // a background color. The height is 16 unless another is given.
  const block = (width: number, height = 16) => (
    <View style={[styles.block, { width, height, backgroundColor: color }]}>
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: fadeColor, opacity: fading }]} />
    </View>
  );
  // Hidden from screen readers, as the blocks carry no information. The layout imitates a token
  // row: a square icon, the name, and two lines on the right.
  return (
    <View aria-hidden style={styles.placeholder}>
      {block(48, 48)}
      <View style={styles.grow}>{block(40)}</View>
      <View style={styles.right}>
        {block(60)}
        {block(40)}
      </View>
    </View>
  );
}

/** Shows the address that receives the tokens, and the date from which the operation is possible. */
export const Receiver = ({ address, date }: { address: string; date?: string }) => (
  <>
    <ItemWrapper label={t('staking.details.to')}>
      <WholeAddress address={address} />
    </ItemWrapper>
    <ItemWrapper label={t('staking.details.date')} value={date} />
  </>
);

/** Error message. Keeps its height while there is no error, so that nothing moves. */
export const ErrorLabel = ({ text }: { text: string | false }) => (
  <View style={styles.error}>
    {text && (
      <Text role="alert" size="xsmall" lineHeight={16} align="center" color="common.errorText">
        {text}
      </Text>
    )}
  </View>
);

/**
 * Stands at the right of the header in the first step.
 */
export const StepLabel = ({ children }: { children: string }) => (
  <Text size="tiny" color="common.quietText" letterSpacing={0.6}>
    {children}
  </Text>
);

interface TokenStakingProps {
  tokenName: string;
  icon: string;
  /**
   * Shown as it is, so it must be formatted already. An empty string leaves the line blank.
   */
  displayBalance: string;
}

/**
 * The name takes all the free width and is cut off if it's too long, so the balance stays at the
 * right edge.
 */
export const TokenStaking = ({ tokenName, icon, displayBalance }: TokenStakingProps) => (
  <Row align="center">
    <TokenImage source={icon} />
    <Text marginX={Spacing.medium} numberOfLines={1} style={styles.grow}>
      {tokenName}
    </Text>
    <View style={styles.right}>
      <Caption>{t('staking.withdraw.totalStaking')}</Caption>
      <Text numberOfLines={1} testID="staking-total">
        {displayBalance}
      </Text>
    </View>
  </Row>
);

/**
 * Both texts have to be translated by the caller. `onPress` and `testID` aren't used by the button
 * itself but go straight to Touchable.
 */
interface ButtonProps {
  title: string;
  subTitle: string;
  disabled: boolean;
  onPress: () => void;
  testID: string;
}

/**
 * Button for a staking operation. While the button is disabled, its text stays readable, because `subTitle` says when
 * the operation will be possible.
 */
export function BtnWithdraw({ title, subTitle, disabled, ...press }: ButtonProps) {
  const background = useTheme().components.itemWrapper.background;
  // Quiet text belongs with the theme's background and white text with the blue of `enabled`, so
  // this condition has to match the one for the style below.
  const color = disabled ? 'common.quietText' : 'white';
  // Both texts shrink to fit on their single line, so that a long translation or date isn't cut
  // off.
  return (
    <Touchable
      {...press}
      disabled={disabled}
      style={[styles.button, disabled ? { backgroundColor: background } : styles.enabled]}
    >
      <Text font="bold" size="smaller" color={color} align="center" numberOfLines={1} adjustsFontSizeToFit>
        {title}
      </Text>
      <Text font="light" size="tiny" color={color} align="center" numberOfLines={1} adjustsFontSizeToFit>
        {subTitle}
      </Text>
    </Touchable>
  );
}

/**
 * `grow` and `right` are used by the placeholder as well as by TokenStaking, so a change affects
 * both. The 32 in `error` is twice the line height of 16 in ErrorLabel, and the two have to be
 * changed together.
 */
const styles = StyleSheet.create({
  placeholder: { flexDirection: 'row', alignItems: 'center', marginBottom: 30, gap: Spacing.medium },
  block: { borderRadius: 4, overflow: 'hidden' },
  grow: { flex: 1 },
  right: { alignItems: 'flex-end', gap: 8 },
  /** Space for two lines, so that nothing moves when an error appears. */
  error: { minHeight: 32, justifyContent: 'center' },
  button: { alignSelf: 'stretch', gap: 4, padding: 10, borderRadius: 8 },
  enabled: { backgroundColor: Colors.darkModerateBlue, boxShadow: '0 2px 4px rgba(0, 0, 0, 0.3)' },
});
