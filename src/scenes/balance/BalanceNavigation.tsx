/** Row of buttons below the account cards, such as "Send" and "Receive". */
import { FadeIn } from '@ui/feedback';
import { CVIcon, Gradient, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { type ReactNode, type RefObject, useEffect, useRef } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { isMotionReduced, motionTime } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import { shownTiles, type TileAction, type TileFlags } from './actions';

interface Props {
  actions: TileFlags;
  onPress: (action: TileAction) => void;
}

const FADE_DELAY = deviceOS === 'android' ? 400 : 300;

export function BalanceNavigation({ actions, onPress }: Props) {
  const list = useRef<ScrollView>(null);
  const tiles = shownTiles(actions);
  const count = tiles.length;
  const isPulsing = useRef(false);
  // Scrolls back to the first button when the row gets more or fewer buttons, for example for another asset.
  useEffect(() => {
    if (count > 0) list.current?.scrollTo({ x: 0, animated: !isMotionReduced() });
  }, [count]);

  return count > 0 ? (
    <FadeIn delay={FADE_DELAY}>
      <ScrollView ref={list} horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.tiles}>
        {tiles.map(({ action, icon, text, testID }) => (
          <BalanceNavigationButton
            key={action}
            icon={<CVIcon name={icon} size={28} color="balance.balanceNavigation.textColor" />}
            text={t(text).toUpperCase()}
            isPulsing={isPulsing}
            onPress={() => onPress(action)}
            testID={testID}
          />
        ))}
      </ScrollView>
    </FadeIn>
  ) : null;
}

const PULSE = 400;

/**
 * Enlarges a button for a moment, and then calls `onEnd`.
 *
 * Buttons that share `isRunning` ignore presses while one of them is pulsing. Otherwise, quick taps on two buttons
 * would open two screens.
 */
function pulse(scale: Animated.Value, isRunning: RefObject<boolean>, onEnd: () => void) {
  if (isRunning.current) return;
  isRunning.current = true;
  const move = (toValue: number) =>
    Animated.timing(scale, { toValue, duration: motionTime(PULSE / 2), useNativeDriver: deviceOS !== 'web' });
  Animated.sequence([move(1.05), move(1)]).start(() => {
    isRunning.current = false;
    onEnd();
  });
}

interface ButtonProps {
  icon?: ReactNode;
  text: string;
  /** Shared by all buttons of the row. True while one of them is pulsing. */
  isPulsing: RefObject<boolean>;
  onPress: () => void;
  testID?: string;
}

function BalanceNavigationButton({ icon, text, isPulsing, onPress, testID }: ButtonProps) {
  const { common, balance } = useTheme();
  const scale = useConstant(() => new Animated.Value(1));
  return (
    <Animated.View style={{ transform: [{ scale }] }}>
      <Touchable onPress={() => pulse(scale, isPulsing, onPress)} testID={testID} style={styles.touched}>
        <Gradient colors={balance.balanceNavigation.buttonBorder} style={styles.border}>
          <View style={[styles.tile, { backgroundColor: common.background }]}>
            {icon}
            <Text
              weight="500"
              size="xtiny"
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.1}
              color="balance.balanceNavigation.textColor"
            >
              {text}
            </Text>
          </View>
        </Gradient>
      </Touchable>
    </Animated.View>
  );
}

const BORDER = 1.1;

const styles = StyleSheet.create({
  tiles: { flexGrow: 1, justifyContent: 'center', gap: 8, paddingHorizontal: 20, paddingVertical: 16 },
  touched: { borderRadius: 8 },
  border: { padding: BORDER, borderRadius: 8 },
  tile: {
    width: 71,
    height: 87,
    borderRadius: 8 - BORDER,
    paddingTop: 20,
    paddingBottom: 12,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'space-between',
  },
});
