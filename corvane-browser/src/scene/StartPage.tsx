/*
 * Shows the scrolling content of the start page, with a background picture behind it in portrait.
 * The caller creates the animated values with `useCollapsing` and passes them in, and each scroll
 * event writes the offset into `scrolled`, from which the header's height and both opacities
 * follow. Through the ref, the caller can scroll to either end of that range.
 */
import { type ReactNode, type Ref, useImperativeHandle, useRef } from 'react';
import { Animated, type ScrollView, StyleSheet } from 'react-native';
import { isMotionReduced } from '@/platform/motion';
import { Picture } from '@/platform/Picture';
import { useConstant } from '@/platform/useConstant';
import darkPicture from '../assets/background-dark.svg';
import lightPicture from '../assets/background-light.svg';
import { THEMES } from '../base/constants';
import { useTheme } from '../base/contexts';
import { HEADER_HEIGHT } from '../header/BrowserHeader';

export interface StartPageHandle {
  /** Scrolls until the URL field is at the top of the screen. */
  collapse(animated?: boolean): void;
  expand(): void;
}

/**
 * Returns the sizes and animated values of the start page's header. The header is high at first and shrinks as the page
 * scrolls.
 */
export function useCollapsing({ width, height }: { width: number; height: number }) {
  // Has to stay the same object across renders, because the scroll event writes to it and the
  // interpolations below read from it.
  const scrolled = useConstant(() => new Animated.Value(0));
  // 30% of the longer side, but at most 40% of the height. At 400 x 800 that is 240; at 800 x 400
  // the limit applies and gives 160.
  const highest = Math.min(0.3 * Math.max(width, height), 0.4 * height);
  // Distance to scroll until the header has its final height. Zero if the header has no room to
  // shrink.
  const way = Math.max(0, highest - HEADER_HEIGHT);
  // Maps the offset to a value and holds it at the ends when the user scrolls further. The upper
  // input is at least 1, so the range isn't empty when `way` is 0. With `way` at 180, the title is
  // gone at 90, when the picture is still at half opacity.
  const follow = (outputRange: number[], until = way) =>
    scrolled.interpolate({ inputRange: [0, Math.max(until, 1)], outputRange, extrapolate: 'clamp' });
  return {
    scrolled,
    highest,
    way,
    headerHeight: follow([highest, HEADER_HEIGHT]),
    titleOpacity: follow([1, 0], way / 2),
    pictureOpacity: follow([1, 0]),
  };
}

interface Props {
  ref?: Ref<StartPageHandle>;
  collapsing: ReturnType<typeof useCollapsing>;
  size: { width: number; height: number };
  isPortrait: boolean;
  /**
   * False only stops scrolling by the user; the content stays rendered.
   */
  isShown: boolean;
  top: number;
  children: ReactNode;
}

export function StartPage({ ref, collapsing, size, isPortrait, isShown, top, children }: Props) {
  const { theme } = useTheme();
  const scroller = useRef<ScrollView>(null);
  const { scrolled, way, pictureOpacity } = collapsing;
  // Without a dependency list, the handle is renewed on each render, so `collapse` uses the
  // current `way` after a rotation.
  useImperativeHandle(ref, () => ({
    collapse: (animated = true) => scroller.current?.scrollTo({ y: way, animated: animated && !isMotionReduced() }),
    expand: () => scroller.current?.scrollTo({ y: 0, animated: !isMotionReduced() }),
  }));
  return (
    <>
      {isPortrait && (
        <Animated.View
          style={[styles.picture, { width: size.width, height: size.height + 150, opacity: pictureOpacity }]}
        >
          <Picture source={theme.mode === THEMES.dark ? darkPicture : lightPicture} style={StyleSheet.absoluteFill} />
        </Animated.View>
      )}
      <Animated.ScrollView
        ref={scroller}
        scrollEnabled={isShown}
        scrollEventThrottle={16}
        onScroll={Animated.event([{ nativeEvent: { contentOffset: { y: scrolled } } }], { useNativeDriver: false })}
        showsVerticalScrollIndicator={false}
        // The scroll view begins below the URL field, so that taps on the field reach the header.
        style={[StyleSheet.absoluteFill, { top: top + HEADER_HEIGHT }]}
        contentContainerStyle={{ minHeight: size.height + way, paddingTop: way + 16, paddingBottom: 32 }}
      >
        {children}
      </Animated.ScrollView>
    </>
  );
}

const styles = StyleSheet.create({ picture: { position: 'absolute', top: 0, left: 0 } });
