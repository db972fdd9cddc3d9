/** A list that knows beforehand where its rows are: `getItemLayout` tells. */
import type { Ref } from 'react';
import { FlatList, type FlatListProps } from 'react-native';

export interface RowsListProps<Item> extends FlatListProps<Item> {
  getItemLayout: NonNullable<FlatListProps<Item>['getItemLayout']>;
  ref?: Ref<Pick<FlatList<Item>, 'scrollToIndex'>>;
}

export const RowsList = <Item,>({ ref, ...props }: RowsListProps<Item>) => (
  <FlatList {...props} ref={ref as Ref<FlatList<Item>>} />
);
