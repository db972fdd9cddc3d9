/** Row of buttons below the account cards, such as "Send" and "Receive". */
import { FadeIn } from '@ui/feedback';
import { CVIcon, Gradient, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { type ReactNode, type RefObject, useEffect, useRef, useState } from 'react';
import { Animated, ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { isMotionReduced, motionTime } from '@/platform/motion';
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
  useEffect(() => list.current?.scrollTo({ x: 0, animated: !isMotionReduced() }), [count]);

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
 * Returns the animated scale of a button, and a function that starts its pulse animation. `onEnd` is called when the
 * animation has ended.
 *
 * Buttons that share `isRunning` ignore presses while one of them is pulsing. Otherwise, quick taps on two buttons
 * would open two screens.
 */
function usePulse(isRunning: RefObject<boolean>, onEnd: () => void) {
  const [scale] = useState(() => new Animated.Value(1));
  const move = (toValue: number) =>
    Animated.timing(scale, { toValue, duration: motionTime(PULSE / 2), useNativeDriver: deviceOS !== 'web' });
  const start = () => {
    if (isRunning.current) return;
    isRunning.current = true;
    Animated.sequence([move(1.05), move(1)]).start(() => {
      isRunning.current = false;
      onEnd();
    });
  };
  return { scale, start };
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
  const { scale, start } = usePulse(isPulsing, onPress);
  return (
    <Animated.View style={{ transform: [{ scale }] }}>
      <Touchable onPress={start} testID={testID} style={styles.touched}>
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
