/** A list whose rows have known positions: `getItemLayout` returns the position of each row before the row is drawn. */
import type { Ref } from 'react';
import { FlatList, type FlatListProps } from 'react-native';

/** `extraData` is missing, because rows are drawn again whenever `renderItem` changes. */
export interface RowsListProps<Item> extends Omit<FlatListProps<Item>, 'extraData'> {
  getItemLayout: NonNullable<FlatListProps<Item>['getItemLayout']>;
  ref?: Ref<Pick<FlatList<Item>, 'scrollToIndex'>>;
}

export const RowsList = <Item,>({ ref, ...props }: RowsListProps<Item>) => (
  <FlatList {...props} ref={ref as Ref<FlatList<Item>>} />
);
