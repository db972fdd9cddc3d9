/** A list whose rows are all equally high, as `getItemLayout` tells. */
import type { Ref } from 'react';
import { FlatList, type FlatListProps } from 'react-native';

export interface FixedRowsListProps<Item> extends FlatListProps<Item> {
  getItemLayout: NonNullable<FlatListProps<Item>['getItemLayout']>;
  ref?: Ref<Pick<FlatList<Item>, 'scrollToIndex'>>;
}

export const FixedRowsList = <Item,>({ ref, ...props }: FixedRowsListProps<Item>) => (
  <FlatList {...props} ref={ref as Ref<FlatList<Item>>} />
);
