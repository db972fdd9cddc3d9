/**
 * A list that draws only the rows near the visible area, and draws them before they become visible. React Native's own
 * list draws more rows than necessary, in batches, and only after the page has scrolled. On a slow computer, fast
 * scrolling then shows blank areas.
 */
// biome-ignore lint/plugin: the component inside memo(), `Row`, has no effects
import {
  type ComponentType,
  createElement,
  isValidElement,
  memo,
  type ReactElement,
  startTransition,
  useEffect,
  useEffectEvent,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { flushSync } from 'react-dom';
import { type ListRenderItem, ScrollView, StyleSheet, View, type ViewToken } from 'react-native';
import type { RowsListProps } from './RowsList';
import { screenSize } from './screen';

/** Number of additional rows that are drawn above and below the visible area. */
const SPARE = 8;

const indexAsKey = (_: unknown, index: number) => String(index);

export function RowsList<Item>({
  ref,
  data,
  renderItem,
  getItemLayout,
  keyExtractor = indexAsKey,
  ListHeaderComponent,
  ListEmptyComponent,
  ListFooterComponent,
  onEndReached,
  onEndReachedThreshold,
  viewabilityConfig,
  onViewableItemsChanged,
  onScroll,
  scrollEnabled,
  ...scroll
}: RowsListProps<Item>) {
  const items = Array.from(data ?? []);
  // Returns the position of a row, measured from the top of the first row. The offsets that `getItemLayout` returns may
  // include the height of a header.
  const place = (index: number) => {
    const { offset, length } = getItemLayout(data, index);
    return { top: offset - getItemLayout(data, 0).offset, height: length };
  };
  const rowAt = (y: number) => {
    let row = 0;
    for (let step = 2 ** Math.ceil(Math.log2(items.length + 1)); step >= 1; step /= 2) {
      if (row + step < items.length && place(row + step).top <= y) row += step;
    }
    return row;
  };
  const last = items.length ? place(items.length - 1) : { top: 0, height: 0 };
  const end = last.top + last.height;

  const scroller = useRef<ScrollView>(null);
  /** The scrolling element around this list, if `scrollEnabled` is false and so the list doesn't scroll itself. */
  const outerScroller = useRef<HTMLElement>(null);
  const block = useRef<View>(null);
  const reportedEnd = useRef<number>(undefined);
  /** Indexes of the rows at the upper and lower edges of the visible area. */
  const [{ top, bottom }, setEdges] = useState(() => ({ top: 0, bottom: rowAt(screenSize().height) }));
  const first = Math.max(0, Math.min(top, items.length - 1) - SPARE);

  function updateRows(rows: readonly Item[]) {
    // React Native reports the end of a scroll with a delay. The list may already be unmounted then.
    if (!block.current) return;
    const screen = (outerScroller.current ?? elementOf(scroller.current?.getScrollableNode())).getBoundingClientRect();
    const from = screen.top - elementOf(block.current).getBoundingClientRect().top;
    const to = from + screen.height;
    const firstRow = rowAt(from);
    const lastRow = rowAt(to);
    // Redraws the list only when new rows become visible. Rows that are no longer visible are removed in the same
    // update, which saves a second one.
    if (firstRow < top || lastRow > bottom) {
      const draw = () => setEdges({ top: firstRow, bottom: lastRow });
      // Draws with low priority while enough of the additional rows remain. So drawing doesn't interrupt the scrolling.
      if (Math.max(top - firstRow, lastRow - bottom) < SPARE / 2) startTransition(draw);
      else draw();
    }

    const viewableItems = rows.slice(firstRow, lastRow + 1).flatMap((item, count): ViewToken<Item>[] => {
      const index = firstRow + count;
      const row = place(index);
      const onScreen = Math.min(row.top + row.height, to) - Math.max(row.top, from);
      const isViewable = onScreen >= (row.height * (viewabilityConfig?.itemVisiblePercentThreshold ?? 0)) / 100;
      return isViewable ? [{ item, index, key: keyExtractor(item, index), isViewable }] : [];
    });
    onViewableItemsChanged?.({ viewableItems, changed: [] });

    const isNearEnd = end - to < (onEndReachedThreshold ?? 2) * screen.height;
    if (isNearEnd && end > 0 && reportedEnd.current !== end) onEndReached?.({ distanceFromEnd: end - to });
    reportedEnd.current = isNearEnd ? end : undefined;
  }
  const updateAtOnce = useEffectEvent(() => flushSync(() => updateRows(items)));
  const updateForNewData = useEffectEvent((newData: typeof data) => updateRows(Array.from(newData ?? [])));
  useLayoutEffect(() => {
    if (scrollEnabled !== false) return;
    const element = scrollerAround(elementOf(block.current));
    const updateOnScroll = () => updateAtOnce();
    outerScroller.current = element;
    element.addEventListener('scroll', updateOnScroll, { passive: true });
    return () => {
      outerScroller.current = null;
      element.removeEventListener('scroll', updateOnScroll);
    };
  }, [scrollEnabled]);
  useEffect(() => {
    // A higher window has room for more rows.
    const updateOnResize = () => updateAtOnce();
    window.addEventListener('resize', updateOnResize);
    return () => window.removeEventListener('resize', updateOnResize);
  }, []);
  useLayoutEffect(() => updateForNewData(data), [data]);

  useImperativeHandle(ref, () => ({
    scrollToIndex: ({ index, animated }) =>
      scroller.current?.scrollTo({
        y: elementOf(block.current).offsetTop + place(index).top,
        animated: animated ?? true,
      }),
  }));

  const content = (
    <>
      {drawn(ListHeaderComponent)}
      {items.length === 0 && drawn(ListEmptyComponent)}
      <View ref={block} style={{ height: end }}>
        {items.slice(first, bottom + 1 + SPARE).map((item, count) => (
          <Row
            key={keyExtractor(item, first + count)}
            item={item}
            index={first + count}
            {...place(first + count)}
            renderItem={renderItem}
          />
        ))}
      </View>
      {drawn(ListFooterComponent)}
    </>
  );
  if (scrollEnabled === false) return <View style={scroll.style}>{content}</View>;
  return (
    <ScrollView
      {...scroll}
      ref={scroller}
      scrollEventThrottle={1}
      onScroll={(event) => {
        flushSync(() => updateRows(items));
        onScroll?.(event);
      }}
    >
      {content}
    </ScrollView>
  );
}

function scrollerAround(element: HTMLElement): HTMLElement {
  const parent = element.parentElement;
  return !parent || /auto|scroll/.test(getComputedStyle(parent).overflowY)
    ? (parent ?? element)
    : scrollerAround(parent);
}

const elementOf = (view: unknown) => view as HTMLElement;

const drawn = (part?: ComponentType<object> | ReactElement | null) =>
  part && !isValidElement(part) ? createElement(part as ComponentType<object>) : (part as ReactElement | null);

interface RowProps<Item> {
  item: Item;
  index: number;
  top: number;
  height: number;
  renderItem?: ListRenderItem<Item> | null;
}

const separators = { highlight() {}, unhighlight() {}, updateProps() {} };

const Row = memo(function Row<Item>({ item, index, top, height, renderItem }: RowProps<Item>) {
  return <View style={[styles.row, { height, top }]}>{renderItem?.({ item, index, separators })}</View>;
}) as <Item>(props: RowProps<Item>) => ReactElement;

/**
 * `contain` lets the browser lay out and paint each row independently of the others. It also clips the row, so the
 * margin leaves room for the ring around a focused row.
 */
const contained = { contain: 'strict', overflowClipMargin: '8px' } as object;
const styles = StyleSheet.create({ row: { position: 'absolute', left: 0, right: 0, ...contained } });
