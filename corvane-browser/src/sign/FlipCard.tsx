import { type ReactNode, useEffect, useState } from 'react';
import { Animated, StyleSheet } from 'react-native';
import { deviceOS } from '@/platform/device';
import { motionTime } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import { TURN_TIME } from './signFlow';

interface Props {
  isTurned: boolean;
  front: ReactNode;
  back: ReactNode;
}

/**
 * A card with two sides, each as high as its content. The side that is turned away stays mounted but can't be pressed.
 */
export function FlipCard({ isTurned, front, back }: Props) {
  const turn = useConstant(() => new Animated.Value(0));
  const [restsTurned, setRestsTurned] = useState(isTurned);
  useEffect(() => {
    const move = { toValue: isTurned ? 1 : 0, duration: motionTime(TURN_TIME), useNativeDriver: deviceOS !== 'web' };
    const animation = Animated.timing(turn, move);
    animation.start(({ finished }) => finished && setRestsTurned(isTurned));
    return () => animation.stop();
  }, [isTurned]);

  const side = (content: ReactNode, isBack: boolean) => {
    const isSeen = isTurned === isBack;
    const angle = turn.interpolate({
      inputRange: [0, 1],
      outputRange: isBack ? ['180deg', '360deg'] : ['0deg', '180deg'],
    });
    // Hides the side that faces away, because some phones ignore `backfaceVisibility`.
    const opacity = turn.interpolate({
      inputRange: [0, 0.5, 0.51, 1],
      outputRange: isBack ? [0, 0, 1, 1] : [1, 1, 0, 0],
    });
    const isAway = !isSeen && restsTurned === isTurned;
    return (
      <Animated.View
        style={[
          StyleSheet.absoluteFill,
          styles.side,
          isSeen ? styles.inReach : styles.outOfReach,
          { opacity, transform: [{ perspective: 1000 }, { rotateY: angle }] },
          isAway && styles.away,
        ]}
      >
        {content}
      </Animated.View>
    );
  };
  return (
    <>
      {side(front, false)}
      {side(back, true)}
    </>
  );
}

const styles = StyleSheet.create({
  side: { backfaceVisibility: 'hidden', alignItems: 'center', justifyContent: 'center' },
  // React Native for the web applies these values of `pointerEvents` only from a style sheet, not from inline styles.
  inReach: { pointerEvents: 'box-none' },
  outOfReach: { pointerEvents: 'none' },
  away: { display: 'none' },
});
