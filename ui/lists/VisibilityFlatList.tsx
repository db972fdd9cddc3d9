/**
 * A list that passes each row the flag `visible`, so that a row can leave out expensive content while it is off screen.
 */

import { memo, type ReactElement, type Ref, useImperativeHandle, useRef, useState, useSyncExternalStore } from 'react';
import { FlatList, type FlatListProps, type ViewToken } from 'react-native';
import { isMotionReduced } from '@/platform/motion';
import { observedValue } from '@/platform/observedValue';
import { RowsList } from '@/platform/RowsList';

interface Row {
  id: string | number;
}

interface Info<Item> {
  /** The row's data, with the flag `visible` added. */
  item: Item & { visible: boolean };
  index: number;
}

type OwnSettings =
  'renderItem' | 'extraData' | 'viewabilityConfig' | 'onViewableItemsChanged' | 'viewabilityConfigCallbackPairs';

interface Props<Item extends Row> extends Omit<FlatListProps<Item>, OwnSettings> {
  renderItem: (info: Info<Item>) => ReactElement | null;
  ref?: Ref<{ scrollTo: (index: number) => void }>;
}

const VIEWABILITY = { itemVisiblePercentThreshold: 90 };

/**
 * Pass `getItemLayout` for long lists: rows are then placed without being measured, which keeps scrolling smooth with
 * thousands of rows.
 */
export function VisibilityFlatList<Item extends Row>({ renderItem, getItemLayout, ref, ...props }: Props<Item>) {
  const [visibleRows] = useState(createVisibleRows);
  const list = useRef<FlatList<Item>>(null);
  useImperativeHandle(ref, () => ({
    scrollTo(index) {
      if (props.data?.length) list.current?.scrollToIndex({ index, animated: !isMotionReduced() });
    },
  }));

  const settings = {
    ...props,
    ref: list,
    viewabilityConfig: VIEWABILITY,
    onViewableItemsChanged: visibleRows.report,
    renderItem: ({ item, index }: { item: Item; index: number }) => (
      <VisibleRow item={item} index={index} visibleIds={visibleRows.ids} renderItem={renderItem} />
    ),
  };
  return getItemLayout ? <RowsList {...settings} getItemLayout={getItemLayout} /> : <FlatList {...settings} />;
}

type Ids = ReadonlySet<Row['id']>;

/**
 * Keeps the ids of the visible rows. Each row subscribes to them on its own, so that scrolling re-renders only rows
 * that appeared or disappeared, not the whole list.
 */
function createVisibleRows() {
  const ids = observedValue<Ids>(new Set());
  const report = ({ viewableItems }: { viewableItems: ViewToken<Row>[] }) =>
    ids.set(new Set(viewableItems.map(({ item }) => item.id)));
  return { ids, report };
}

interface VisibleRowProps<Item extends Row> {
  item: Item;
  index: number;
  visibleIds: ReturnType<typeof createVisibleRows>['ids'];
  renderItem: (info: Info<Item>) => ReactElement | null;
}

const VisibleRow = memo(function VisibleRow<Item extends Row>({
  item,
  index,
  visibleIds,
  renderItem,
}: VisibleRowProps<Item>) {
  const visible = useSyncExternalStore(visibleIds.subscribe, () => visibleIds.get().has(item.id));
  return renderItem({ item: { ...item, visible }, index });
}) as <Item extends Row>(props: VisibleRowProps<Item>) => ReactElement;
