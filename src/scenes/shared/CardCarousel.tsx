/** Cards to swipe through: the one in the middle is the current one, and its neighbours peek out beside it. */

import { accountCardWidth, ScreenSize } from '@ui/tokens';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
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

/** What the screen asks of the cards. */
export interface CarouselHandle {
  /** Moves to a card, which is reported like one that the user swiped to. */
  snapToItem(index: number): void;
  /** Of the card in the middle. */
  index(): number;
}

interface Props<Item> {
  data: readonly Item[];
  /** Tells the items apart. */
  keyOf: (item: Item) => string;
  /** For assistive technology. */
  nameOf: (item: Item) => string;
  renderItem: (item: Item, isCurrent: boolean) => ReactNode;
  height: number;
  firstItem?: number;
  /** The place of the one that counts now; -1 for none. */
  current: number;
  /** Another card came to rest in the middle. */
  onSettle: (item: Item) => void;
  onScroll?: () => void;
  ref?: Ref<CarouselHandle>;
}

const WIDTH = accountCardWidth();
/** Left and right of the card in the middle, where its neighbours peek out. */
const INSET = (ScreenSize.width - WIDTH) / 2;
const INACTIVE_SCALE = 0.93;
/** Phones snap by the interval, browsers to the cards' left edges: the one in the middle begins so far in. */
const SNAPPED = { scrollPaddingLeft: INSET } as object;
/** What a smaller card loses on either side: it moves closer by that. */
const SHRUNK = ((1 - INACTIVE_SCALE) / 2) * WIDTH;
/** Milliseconds without movement after which a card counts as settled. */
const REST = 120;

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
  const [first] = useState(() => Math.min(Math.max(firstItem, 0), Math.max(data.length - 1, 0)));
  const [scrolled] = useState(() => new Animated.Value(first * WIDTH));
  const position = useRef({ offset: first * WIDTH, settled: first, isHeld: false });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const scrollTo = (index: number, animated: boolean) =>
    scrollView.current?.scrollTo({ x: index * WIDTH, y: 0, animated: animated && !isMotionReduced() });

  function settle(index: number) {
    const item = data[index];
    position.current.settled = index;
    if (item) onSettle(item);
  }
  function settleSoon() {
    clearTimeout(timer.current);
    timer.current = setTimeout(() => {
      const { offset, settled, isHeld } = position.current;
      const index = Math.round(offset / WIDTH);
      if (!isHeld && index !== settled) settle(index);
    }, REST);
  }
  const hold = () => {
    position.current.isHeld = true;
  };
  const letGo = () => {
    position.current.isHeld = false;
    settleSoon();
  };
  function follow(offset: number) {
    if (offset === position.current.offset) return;
    position.current.offset = offset;
    onScroll?.();
    settleSoon();
  }

  function snapToItem(index: number) {
    scrollTo(index, true);
    settle(index);
  }
  useImperativeHandle(ref, () => ({ snapToItem, index: () => position.current.settled }));

  return (
    <Animated.ScrollView
      ref={scrollView}
      horizontal
      pagingEnabled
      snapToInterval={WIDTH}
      decelerationRate={0.7}
      showsHorizontalScrollIndicator={false}
      contentOffset={{ x: first * WIDTH, y: 0 }}
      onContentSizeChange={() => scrollTo(position.current.settled, false)}
      scrollEventThrottle={16}
      onScroll={Animated.event([{ nativeEvent: { contentOffset: { x: scrolled } } }], {
        useNativeDriver: deviceOS !== 'web',
        listener: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => follow(nativeEvent.contentOffset.x),
      })}
      onTouchStart={hold}
      onTouchEnd={letGo}
      onScrollBeginDrag={hold}
      onScrollEndDrag={letGo}
      style={[styles.carousel, { minHeight: height }, deviceOS === 'web' && SNAPPED]}
      contentContainerStyle={styles.cards}
    >
      {data.map((item, index) => {
        const isCurrent = index === current;
        // A keyboard and a screen reader go from card to card, too, not through all of them.
        const isNeighbour = Math.abs(index - current) === 1;
        /** From the card before it in the middle, over itself, to the one after it. */
        const between = (outputRange: [number, number, number]) =>
          scrolled.interpolate({
            inputRange: [(index - 1) * WIDTH, index * WIDTH, (index + 1) * WIDTH],
            outputRange,
            extrapolate: 'clamp',
          });
        const transform = [
          { translateX: between([-SHRUNK, 0, SHRUNK]) },
          { scale: between([INACTIVE_SCALE, 1, INACTIVE_SCALE]) },
        ];
        return (
          <Animated.View
            key={keyOf(item)}
            {...(isCurrent && { role: 'group', 'aria-label': nameOf(item) })}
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
