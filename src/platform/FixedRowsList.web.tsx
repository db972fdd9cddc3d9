/**
 * The toolkit's list draws its rows in batches after the page has scrolled, and many that nobody sees: on a slow computer
 * a fling outruns it and shows blanks. This one draws just the rows that come into view, before they are shown.
 */
import {
  type ComponentType,
  createElement,
  isValidElement,
  memo,
  type ReactElement,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { type ListRenderItem, ScrollView, StyleSheet, View, type ViewToken } from 'react-native';
import type { FixedRowsListProps } from './FixedRowsList';
import { screenSize } from './screen';

/** Rows that are ready above and below the screen. */
const SPARE = 5;

export function FixedRowsList<Item>({
  ref,
  data,
  renderItem,
  getItemLayout,
  keyExtractor = (_, index) => String(index),
  extraData,
  ListHeaderComponent,
  ListEmptyComponent,
  ListFooterComponent,
  onEndReached,
  onEndReachedThreshold,
  viewabilityConfig,
  onViewableItemsChanged,
  onScroll,
  ...scroll
}: FixedRowsListProps<Item>) {
  // The list may be null or array-like. A real array lets the code below use `slice` and `map`,
  // and no data becomes an empty list.
  const items = Array.from(data ?? []);
  const height = getItemLayout(data, 0).length;
  const rowsOnScreen = Math.ceil(screenSize().height / height);

  const scroller = useRef<ScrollView>(null);
  const block = useRef<View>(null);
  // Number of items when the end was last reported. Scrolling near the same end doesn't report it
  // again until the list is longer.
  const lengthAtEnd = useRef(0);
  /** The row at the upper edge of the screen. */
  const [top, setTop] = useState(0);
  // Near the end, the window of rows stops moving. With 100 items, 16 rows on screen and `top` at
  // 95, drawing begins at min(95, 84) - 5 = 79.
  const first = Math.max(0, Math.min(top, items.length - rowsOnScreen) - SPARE);

  function follow() {
    const screen = elementOf(scroller.current?.getScrollableNode()).getBoundingClientRect();
    // Counted in rows, with fractions: 3.4 means that three rows and 40% of the next are above the
    // edge. It is negative while a header still shows above the rows.
    const start = (screen.top - elementOf(block.current).getBoundingClientRect().top) / height;
    const end = start + screen.height / height;
    setTop(Math.max(0, Math.floor(start)));

    // The part of a row that may be out of sight while the row counts as viewable. With a
    // threshold of 50 it is 0.5: at a `start` of 3.4 row 3 counts, at 3.6 the first is row 4.
    const mayHide = 1 - (viewabilityConfig?.itemVisiblePercentThreshold ?? 0) / 100;
    const firstSeen = Math.max(0, Math.ceil(start - mayHide));
    const seen = items.slice(firstSeen, Math.max(0, Math.floor(end + mayHide)));
    const viewableItems = seen.map((item, place): ViewToken<Item> => {
      const index = firstSeen + place;
      return { item, index, key: keyExtractor(item, index), isViewable: true };
    });
    // `changed` is always empty, so listeners must read `viewableItems`.
    onViewableItemsChanged?.({ viewableItems, changed: [] });

    const rowsLeft = items.length - end;
    // The threshold is in screens: by default, with 16 rows on screen, the end is near when fewer
    // than 32 rows are left.
    if (rowsLeft < (onEndReachedThreshold ?? 2) * rowsOnScreen && items.length > lengthAtEnd.current) {
      lengthAtEnd.current = items.length;
      onEndReached?.({ distanceFromEnd: rowsLeft * height });
    }
  }
  // New data can leave the end near without any scrolling, so the position is measured again.
  useEffect(follow, [data]);

  useImperativeHandle(ref, () => ({
    scrollToIndex: ({ index, animated }) =>
      scroller.current?.scrollTo({
        y: elementOf(block.current).offsetTop + index * height,
        animated: animated ?? true,
      }),
  }));

  return (
    <ScrollView
      {...scroll}
      ref={scroller}
      scrollEventThrottle={1}
      onScroll={(event) => {
        // Renders the new rows before the event handler returns. If React did it later, the
        // scrolling could outrun the spare rows.
        flushSync(follow);
        onScroll?.(event);
      }}
    >
      {drawn(ListHeaderComponent)}
      {items.length === 0 && drawn(ListEmptyComponent)}
      <View ref={block} style={{ height: items.length * height }}>
        {items.slice(first, first + rowsOnScreen + 2 * SPARE).map((item, place) => (
          <Row
            key={keyExtractor(item, first + place)}
            item={item}
            index={first + place}
            height={height}
            renderItem={renderItem}
            extraData={extraData}
          />
        ))}
      </View>
      {drawn(ListFooterComponent)}
    </ScrollView>
  );
}

const elementOf = (view: unknown) => view as HTMLElement;

const drawn = (part?: ComponentType<object> | ReactElement | null) =>
  part && !isValidElement(part) ? createElement(part as ComponentType<object>) : (part as ReactElement | null);

interface RowProps<Item> {
  item: Item;
  index: number;
  height: number;
  renderItem?: ListRenderItem<Item> | null;
  /** What the rows show besides their items: they are drawn again when it changes. */
  extraData: unknown;
}

const separators = { highlight() {}, unhighlight() {}, updateProps() {} };

/**
 * `extraData` isn't read here, but `memo` compares it. A `renderItem` that is new at each render
 * makes all drawn rows render again.
 */
const Row = memo(function Row<Item>({ item, index, height, renderItem }: RowProps<Item>) {
  return <View style={[styles.row, { height, top: index * height }]}>{renderItem?.({ item, index, separators })}</View>;
}) as <Item>(props: RowProps<Item>) => ReactElement;

/**
 * Rows are placed by `top` alone, so the undrawn ones above them need no placeholders.
 */
const styles = StyleSheet.create({ row: { position: 'absolute', left: 0, right: 0 } });
