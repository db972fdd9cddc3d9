/**
 * The transaction history of the selected account, for the selected asset. The parent screen loads the newest
 * transactions and scrolls the list. This component loads older ones when the user asks for them.
 */
import { ActivityIndicatorStyled, Empty } from '@ui/kit';
import { LoadMoreButton, VisibilityFlatList } from '@ui/lists';
import { ScreenSize, Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent, useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { showToast } from '@/platform/toast';
import type { TransactionRow } from '@/services/chains/types';
import { historyState, loadMoreTx, renameRows, updatePendingRows, updateUIList } from '@/store/slices/transactions';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { type TransactionCallback, transactionStore } from '@/store/transactionStore';
import { openContactsStore } from '@/wallet/contactsStore';
import { RetryError } from '../shared/RetryError';
import { frameRows } from './rowContent';
import { TransactionListItem } from './TransactionListItem';

const openDetail = ({ id }: TransactionRow) => open('transactiondetail', { id });

/** `onSyncTransactions` must show the stored transactions first and then fetch new ones from the network. */
export function TransactionsScene({ onSyncTransactions }: { onSyncTransactions: () => void }) {
  const dispatch = useAppDispatch();
  const { transactions, loadingTransactions, loadMore } = useAppSelector((state) => state.transactions);
  const { family, currentAddress, selectedAsset } = useAppSelector((state) => state.assetControl);
  const history = useAppSelector(historyState);
  const frames = frameRows(transactions);

  // Runs before the screen is painted. Otherwise, the history of the previously selected account would be visible for a
  // moment.
  const sync = useEffectEvent(onSyncTransactions);
  const selection = currentAddress && `${currentAddress}-${selectedAsset.get('id')}`;
  useLayoutEffect(() => {
    if (selection) sync();
  }, [selection]);

  const onTransaction = useEffectEvent<TransactionCallback>((kind, { transaction, ...sent }) => {
    if (kind === 'failed' || !currentAddress || sent.family === undefined || !transaction) return;
    dispatch(updateUIList({ family: sent.family, transaction }, currentAddress));
  });
  useEffect(() => {
    const listener = transactionStore.notification('transaction', (...announcement) => onTransaction(...announcement));
    const changes = transactionStore.addListener(() => void dispatch(updatePendingRows()));
    const names = openContactsStore().addListener(() => void dispatch(renameRows()));
    return () => {
      listener?.remove();
      changes.remove();
      names.remove();
    };
  }, [dispatch]);

  async function showMore(address: string) {
    if (!(await dispatch(loadMoreTx(family, address)))) showToast(t('error.notUpdated'));
  }

  // An empty history is rendered without the list. If a list has no rows at first, it renders later ones only when the
  // browser is idle, so they would appear late.
  if (transactions.length === 0) {
    return (
      <View style={styles.empty}>
        {history === 'loading' && <ActivityIndicatorStyled />}
        {history === 'failed' && (
          <RetryError message={t('error.notUpdated')} loading={loadingTransactions} onPress={onSyncTransactions} />
        )}
        {history === 'read' && <Empty text={t('transactions.noRecords')} imgWidth={100} imgHeight={100} />}
      </View>
    );
  }
  return (
    <VisibilityFlatList
      data={transactions}
      renderItem={({ item, index }) => (
        <TransactionListItem item={item} onPress={openDetail} testID={`balance-transaction-list-item-${index}`} />
      )}
      keyExtractor={({ id }, index) => frames[index]?.key ?? id}
      getItemLayout={(_, index) => frames[index] ?? { index, length: 0, offset: 0 }}
      initialNumToRender={10}
      maxToRenderPerBatch={10}
      updateCellsBatchingPeriod={10}
      windowSize={3}
      removeClippedSubviews
      scrollEnabled={false}
      nestedScrollEnabled
      style={styles.list}
      ListFooterComponent={
        loadMore && currentAddress ? (
          <View style={styles.footer}>
            <LoadMoreButton isLoading={loadingTransactions} onPress={() => showMore(currentAddress)} />
          </View>
        ) : null
      }
    />
  );
}

const styles = StyleSheet.create({
  list: { width: ScreenSize.width },
  /** On a small phone, only the upper part of the history is visible. The low height keeps this message within it. */
  empty: { height: 200, paddingHorizontal: Spacing.medium },
  footer: { height: 40 },
});
