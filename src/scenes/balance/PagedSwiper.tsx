/** Pages that lie side by side, for swiping from one to the next. */

import { ScreenSize } from '@ui/tokens';
import { Children, type ReactNode, type Ref, useImperativeHandle, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { isMotionReduced } from '@/platform/motion';

interface Props {
  /**
   * Each direct child becomes one page, and a null among several children still takes up an empty
   * page.
   */
  children: ReactNode;
  /** Drawn above the pages. */
  renderHeader?: () => ReactNode;
  /**
   * Called on every scroll event, so often several times in a row with the same index.
   */
  onIndexChanged: (index: number) => void;
  /** Height in pixels, or "auto" for the height of the visible page. */
  height?: number | 'auto';
  /** Minimum height in pixels. Also applies if `height` is "auto". */
  minHeight?: number;
  ref?: Ref<{ onSelect: (index: number) => void }>;
}

const PAGE_WIDTH = ScreenSize.width;

/**
 * The scroll position decides which page is active. `onSelect` only scrolls; the scroll events
 * that follow then update `activePage` and call `onIndexChanged`, just as after a swipe.
 */
export function PagedSwiper({ children, renderHeader, onIndexChanged, height = 'auto', minHeight, ref }: Props) {
  const scrollView = useRef<ScrollView>(null);
  const [activePage, setActivePage] = useState(0);
  // Measured heights by page index. Until the active page is measured, its entry is undefined and
  // no height is set.
  const [heights, setHeights] = useState<readonly number[]>([]);
  useImperativeHandle(ref, () => ({
    onSelect: (index) => scrollView.current?.scrollTo({ x: index * PAGE_WIDTH, y: 0, animated: !isMotionReduced() }),
  }));

  function follow(offset: number) {
    // The page changes halfway: with pages 400 wide, offset 190 gives 0 and offset 210 gives 1.
    const index = Math.round(offset / PAGE_WIDTH);
    setActivePage(index);
    onIndexChanged(index);
  }
  // Returns the same array if the height is unchanged, so that React has no new state to render.
  const measure = (index: number, measured: number) =>
    setHeights((known) => (known[index] === measured ? known : Object.assign([...known], { [index]: measured })));

  return (
    <>
      {renderHeader?.()}
      <ScrollView
        ref={scrollView}
        horizontal
        pagingEnabled
        snapToInterval={PAGE_WIDTH}
        decelerationRate="fast"
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => follow(nativeEvent.contentOffset.x)}
        style={[styles.pages, { height: height === 'auto' ? heights[activePage] : height, minHeight }]}
        contentContainerStyle={styles.content}
      >
        {Children.map(children, (page, index) => (
          <View onLayout={({ nativeEvent }) => measure(index, nativeEvent.layout.height)} style={styles.page}>
            {page}
          </View>
        ))}
      </ScrollView>
    </>
  );
}

/**
 * `flex-start` lets each page keep its own height. Stretched pages would all measure as tall as
 * the tallest one.
 */
const styles = StyleSheet.create({
  pages: { width: PAGE_WIDTH, flexGrow: 0 },
  content: { alignItems: 'flex-start' },
  page: { width: PAGE_WIDTH },
});
