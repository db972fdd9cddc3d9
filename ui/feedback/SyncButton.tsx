import { useEffect, useRef } from 'react';
import { Animated, Easing, View } from 'react-native';
import { t } from '@/i18n/translator';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { Picture, type PictureSource } from '@/platform/Picture';
import { useConstant } from '@/platform/useConstant';
import { Touchable } from '../kit';
import { useTheme } from '../theme';
import { Spacing } from '../tokens';

interface Props {
  /** Called when the user presses the button. Without this callback, the icon is shown but can't be pressed. */
  onPress?: () => void;
  source?: PictureSource;
  size?: number;
  padding?: number;
  /** Spins the icon and disables the button. */
  loading?: boolean;
  testID?: string;
}

/** Duration of one full turn, in milliseconds. */
const TURN = 900;

/** Returns the icon's angle, which turns while `loading` is true. When loading ends, the current turn is completed. */
function useTurning(loading: boolean) {
  const turned = useConstant(() => new Animated.Value(0));
  const isLoading = useRef(false);
  const isTurning = useRef(false);

  useEffect(() => {
    isLoading.current = loading;
    const turn = () => {
      isTurning.current = isLoading.current && !isMotionReduced();
      if (!isTurning.current) return;
      turned.setValue(0);
      Animated.timing(turned, {
        toValue: 1,
        duration: TURN,
        easing: Easing.linear,
        useNativeDriver: deviceOS !== 'web',
        // The animation must not count as an interaction. During interactions, React Native's lists delay rendering
        // further rows, and this animation may run for long.
        isInteraction: false,
      }).start(({ finished }) => {
        if (finished) requestAnimationFrame(turn);
        else isTurning.current = false;
      });
    };
    if (!isTurning.current) turn();
  }, [loading]);
  useEffect(() => () => turned.stopAnimation(), []);

  return turned.interpolate({ inputRange: [0, 1], outputRange: ['0deg', '360deg'] });
}

export function SyncButton({
  onPress,
  source,
  size = 17,
  padding = Spacing.medium,
  loading = false,
  testID = 'sync-button',
}: Props) {
  const { images } = useTheme();
  const icon = (
    <Animated.View style={{ opacity: loading ? 0.4 : 1, transform: [{ rotate: useTurning(loading) }] }}>
      <Picture source={source ?? images.refresh} style={{ width: size, height: size }} />
    </Animated.View>
  );
  return onPress ? (
    <Touchable
      aria-label={t('buttons.refresh')}
      onPress={onPress}
      disabled={loading}
      aria-busy={loading}
      testID={testID}
      style={{ padding }}
    >
      {icon}
    </Touchable>
  ) : (
    <View style={{ padding }}>{icon}</View>
  );
}
