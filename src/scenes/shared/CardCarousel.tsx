/** Swipeable cards. The selected card is in the middle, and the edges of its neighbours are visible on both sides. */

import { accountCardWidth, ScreenSize } from '@ui/tokens';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef } from 'react';
import {
  Animated,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Pressable,
  type ScrollView,
  StyleSheet,
} from 'react-native';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';

/** Functions that the parent component can call through `ref`. */
export interface CarouselHandle {
  /** Scrolls to a card, and calls `onSettle` as if the user had swiped to this card. */
  snapToItem(index: number): void;
  /** Returns the index of the card in the middle. */
  index(): number;
}

interface Props<Item> {
  data: readonly Item[];
  /** Returns a unique key for an item. */
  keyOf: (item: Item) => string;
  /** Returns the name of an item for screen readers. */
  nameOf: (item: Item) => string;
  renderItem: (item: Item, isCurrent: boolean) => ReactNode;
  height: number;
  firstItem?: number;
  /** Index of the selected item, or -1 if none is selected. */
  current: number;
  /** Called when the user has moved another card to the middle. */
  onSettle: (item: Item) => void;
  onScroll?: () => void;
  ref?: Ref<CarouselHandle>;
}

const WIDTH = accountCardWidth();
/** Space on each side of the card in the middle, in pixels. The neighbouring cards are partly visible there. */
const INSET = (ScreenSize.width - WIDTH) / 2;
const INACTIVE_SCALE = 0.93;
/**
 * Only for browsers, which align the left edge of a card with the left edge of the screen. This padding moves the card
 * to the middle. Phones use `snapToInterval` instead.
 */
const SNAP_PADDING = { scrollPaddingLeft: INSET } as object;
/**
 * Cards beside the selected one are scaled down, which would leave a gap of this many pixels. They are moved towards
 * the middle by the same distance.
 */
const SCALING_GAP = ((1 - INACTIVE_SCALE) / 2) * WIDTH;
/** Time without movement after which the card in the middle counts as selected, in milliseconds. */
const SETTLE_DELAY = 120;

/**
 * Follows the position of the cards while the user scrolls, and finds out on which card they come to rest. `onSettle`
 * is called with the index of that card, unless it is the card that was in the middle before.
 */
function createPosition(first: number) {
  let offset = first * WIDTH;
  let settled = first;
  let isHeld = false;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function settleSoon(onSettle: (index: number) => void) {
    clearTimeout(timer);
    timer = setTimeout(() => {
      const index = Math.round(offset / WIDTH);
      if (!isHeld && index !== settled) onSettle(index);
    }, SETTLE_DELAY);
  }

  return {
    /** Returns the index of the card that came to rest in the middle. */
    settled: () => settled,
    settleAt(index: number) {
      settled = index;
    },
    /** Returns whether the cards have moved. */
    follow(now: number, onSettle: (index: number) => void) {
      if (now === offset) return false;
      offset = now;
      settleSoon(onSettle);
      return true;
    },
    /** While the user touches the cards, they don't come to rest. */
    hold() {
      isHeld = true;
    },
    letGo(onSettle: (index: number) => void) {
      isHeld = false;
      settleSoon(onSettle);
    },
    stop: () => clearTimeout(timer),
  };
}

export function CardCarousel<Item>({
  data,
  keyOf,
  nameOf,
  renderItem,
  height,
  firstItem = 0,
  current,
  onSettle,
  onScroll,
  ref,
}: Props<Item>) {
  const scrollView = useRef<ScrollView>(null);
  const first = useConstant(() => Math.min(Math.max(firstItem, 0), Math.max(data.length - 1, 0)));
  const scrolled = useConstant(() => new Animated.Value(first * WIDTH));
  const position = useConstant(() => createPosition(first));
  useEffect(() => position.stop, []);

  const scrollTo = (index: number, animated: boolean) =>
    scrollView.current?.scrollTo({ x: index * WIDTH, y: 0, animated: animated && !isMotionReduced() });

  function settle(index: number) {
    const item = data[index];
    position.settleAt(index);
    if (item) onSettle(item);
  }
  const letGo = () => position.letGo(settle);

  function snapToItem(index: number) {
    scrollTo(index, true);
    settle(index);
  }
  useImperativeHandle(ref, () => ({ snapToItem, index: position.settled }));

  return (
    <Animated.ScrollView
      ref={scrollView}
      horizontal
      pagingEnabled
      snapToInterval={WIDTH}
      decelerationRate={0.7}
      showsHorizontalScrollIndicator={false}
      contentOffset={{ x: first * WIDTH, y: 0 }}
      onContentSizeChange={() => scrollTo(position.settled(), false)}
      scrollEventThrottle={16}
      onScroll={Animated.event([{ nativeEvent: { contentOffset: { x: scrolled } } }], {
        useNativeDriver: deviceOS !== 'web',
        listener({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
          if (position.follow(nativeEvent.contentOffset.x, settle)) onScroll?.();
        },
      })}
      onTouchStart={position.hold}
      onTouchEnd={letGo}
      onScrollBeginDrag={position.hold}
      onScrollEndDrag={letGo}
      style={[styles.carousel, { minHeight: height }, deviceOS === 'web' && SNAP_PADDING]}
      contentContainerStyle={styles.cards}
    >
      {data.map((item, index) => {
        const isCurrent = index === current;
        // The keyboard and screen readers only reach the two neighbours of the selected card. Otherwise, the user would
        // have to pass all cards to leave the carousel.
        const isNeighbour = Math.abs(index - current) === 1;
        /**
         * Animates a style value while the user scrolls. The three values of `outputRange` apply when the middle of the
         * screen shows the previous card, this card and the next card.
         */
        const between = (outputRange: [number, number, number]) =>
          scrolled.interpolate({
            inputRange: [(index - 1) * WIDTH, index * WIDTH, (index + 1) * WIDTH],
            outputRange,
            extrapolate: 'clamp',
          });
        const transform = [
          { translateX: between([-SCALING_GAP, 0, SCALING_GAP]) },
          { scale: between([INACTIVE_SCALE, 1, INACTIVE_SCALE]) },
        ];
        return (
          <Animated.View
            key={keyOf(item)}
            role={isCurrent ? 'group' : undefined}
            aria-label={isCurrent ? nameOf(item) : undefined}
            style={[styles.item, { height, transform }]}
          >
            {renderItem(item, isCurrent)}
            {!isCurrent && (
              <Pressable
                role="button"
                aria-label={nameOf(item)}
                aria-hidden={!isNeighbour}
                tabIndex={isNeighbour ? 0 : -1}
                onPress={() => snapToItem(index)}
                style={StyleSheet.absoluteFill}
              />
            )}
          </Animated.View>
        );
      })}
    </Animated.ScrollView>
  );
}

const styles = StyleSheet.create({
  carousel: { flexGrow: 0 },
  cards: { paddingHorizontal: INSET },
  item: { width: WIDTH },
});
