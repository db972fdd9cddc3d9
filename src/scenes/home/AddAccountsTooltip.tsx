/*
 * Fades a hint in when `enable` becomes true, and out when it becomes false, the bubble is tapped
 * or 15 seconds have passed. `shown` is the state that the fade aims for, while `isDrawn` keeps
 * the view mounted until a fade-out has ended. One animated opacity lasts across renders, so a
 * fade that reverses midway continues from the current value.
 */
import { Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useEffect, useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';

const SHOWN_FOR = 15_000;
const FADE_IN = 1000;
const FADE_OUT = 200;

/** Tooltip that shows a new user the button for adding accounts, which is in the header. */
export function AddAccountsTooltip({ enable }: { enable: boolean }) {
  const [shown, setShown] = useState(enable);
  const [isDrawn, setDrawn] = useState(enable);
  // Setting state during rendering makes React render again at once, so the view is mounted before
  // the fade-in starts. The condition is false in that next render, which prevents a loop.
  if (shown && !isDrawn) setDrawn(true);
  const opacity = useConstant(() => new Animated.Value(0));
  const { container } = useTheme().balance.tooltip;

  // A change of `enable` clears the old timer, so each showing gets its full time.
  useEffect(() => {
    setShown(enable);
    const timer = setTimeout(() => setShown(false), SHOWN_FOR);
    return () => clearTimeout(timer);
  }, [enable]);
  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: shown ? 1 : 0,
      duration: motionTime(shown ? FADE_IN : FADE_OUT),
      useNativeDriver: deviceOS !== 'web',
    });
    // A fade that is stopped reports `finished` as false. If the tooltip is shown again during a
    // fade-out, the view therefore stays mounted.
    fade.start(({ finished }) => finished && !shown && setDrawn(false));
    return () => fade.stop();
  }, [shown]);

  return isDrawn ? (
    <Animated.View style={[styles.place, { opacity }]}>
      <ToolTipArrow color={container} />
      <Touchable hitSlop={4} onPress={() => setShown(false)} style={[styles.bubble, { backgroundColor: container }]}>
        <Text size="xsmall">{t('portfolio.addAccountsHere')}</Text>
      </Touchable>
    </Animated.View>
  ) : null;
}

const ToolTipArrow = ({ color }: { color: string }) => <View style={[styles.arrow, { borderBottomColor: color }]} />;

const styles = StyleSheet.create({
  /**
   * Places the tooltip below the last button of the header. Taps beside the tooltip's bubble reach the screen behind.
   */
  place: {
    position: 'absolute',
    zIndex: 1,
    left: '35%',
    right: '1%',
    top: 46,
    alignItems: 'flex-end',
    pointerEvents: 'box-none',
  },
  bubble: {
    paddingHorizontal: 16,
    paddingVertical: 12,
    borderRadius: 8,
    boxShadow: '0px 4px 16px rgba(0, 0, 0, 0.35)',
  },
  arrow: {
    marginRight: 24,
    borderLeftWidth: 8,
    borderRightWidth: 8,
    borderBottomWidth: 10,
    borderColor: 'transparent',
  },
});
