/** A list that knows where its rows are before it draws them: `getItemLayout` returns their positions. */
import type { Ref } from 'react';
import { FlatList, type FlatListProps } from 'react-native';

export interface RowsListProps<Item> extends FlatListProps<Item> {
  getItemLayout: NonNullable<FlatListProps<Item>['getItemLayout']>;
  ref?: Ref<Pick<FlatList<Item>, 'scrollToIndex'>>;
}

export const RowsList = <Item,>({ ref, ...props }: RowsListProps<Item>) => (
  <FlatList {...props} ref={ref as Ref<FlatList<Item>>} />
);
