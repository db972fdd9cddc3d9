/**
 * Draws the toasts (short messages) that are shown through `@/platform/toast`. The app renders one `ToastHost`, above
 * everything else.
 */
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { SafeAreaView } from 'react-native-safe-area-context';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { OverlayWindow } from '@/platform/navigation/OverlayWindow';
import { currentToast, subscribeToast } from '@/platform/toast';
import { useConstant } from '@/platform/useConstant';
import { Text } from '../kit';
import { useTheme } from '../theme';

/**
 * Maps a toast's position to `justifyContent`, which works vertically here because the screen
 * style is a column.
 */
const PLACES = { top: 'flex-start', center: 'center', bottom: 'flex-end' } as const;

export function ToastHost() {
  const toast = useSyncExternalStore(subscribeToast, currentToast);
  // The toast being drawn. Stays set after the toast has expired, until the fade-out has ended.
  const [drawnToast, setDrawnToast] = useState(toast);
  // Copies a new toast while rendering, but never null, so the message stays readable while it
  // fades out.
  if (toast && toast !== drawnToast) setDrawnToast(toast);
  const opacity = useConstant(() => new Animated.Value(0));
  const { background } = useTheme().components.clipboardTip;

  const isVisible = toast !== null;
  // Depends on visibility and not on the toast itself. When one toast directly replaces another,
  // the text changes at the current opacity and no new fade starts.
  useEffect(() => {
    const fade = Animated.timing(opacity, {
      toValue: isVisible ? 1 : 0,
      duration: motionTime(200),
      useNativeDriver: deviceOS !== 'web',
    });
    // `finished` is false when the fade was stopped, so a toast that arrives during a fade-out
    // isn't cleared by the old animation.
    fade.start(({ finished }) => finished && !isVisible && setDrawnToast(null));
    // Stops the running fade before the opposite one starts. The new fade continues from the
    // opacity reached so far, such as from 0.5 up to 1.
    return () => fade.stop();
  }, [isVisible]);

  return drawnToast ? (
    <OverlayWindow>
      <SafeAreaView style={[styles.screen, { justifyContent: PLACES[drawnToast.position] }]}>
        <Animated.View
          role={drawnToast.isSpoken ? 'alert' : undefined}
          aria-hidden={!drawnToast.isSpoken}
          style={[styles.toast, { opacity, backgroundColor: background }]}
        >
          <Text size="smaller" align="center">
            {drawnToast.message}
          </Text>
        </Animated.View>
      </SafeAreaView>
    </OverlayWindow>
  ) : null;
}

/**
 * `pointerEvents: 'none'` keeps this view, which fills the whole window, from catching presses.
 */
const styles = StyleSheet.create({
  screen: { flex: 1, alignItems: 'center', padding: 32, pointerEvents: 'none' },
  toast: {
    maxWidth: '100%',
    borderRadius: 12,
    paddingVertical: 12,
    paddingHorizontal: 20,
    boxShadow: '0px 4px 16px rgba(0, 0, 0, 0.35)',
  },
});
