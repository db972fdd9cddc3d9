/** List of the user's card purchases: at first the stored ones, then the current list from the payment partner. */
import { ThemedRefreshControl } from '@ui/feedback';
import { Empty } from '@ui/kit';
import { LoadMoreButton } from '@ui/lists';
import { Spacing } from '@ui/tokens';
import { useLayoutEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { FIRST_PAGE } from '@/config/constants';
import { t } from '@/i18n/translator';
import { RowsList } from '@/platform/RowsList';
import { fetchPaymentHistory, loadMoreOrders, loadPaymentHistoryFromCache } from '@/store/slices/buyCrypto';
import { useAppDispatch, useAppSelector } from '@/store/store';
import type { SimplexPayments } from '@/wallet/accounts/records';
import { RetryError } from '../shared/RetryError';
import { PaymentHistoryRow } from './PaymentHistoryRow';

/**
 * Shows the orders held in the buyCrypto slice and starts loading them on mount, first from the
 * cache and then from the network. Pulling the list down requests the first page again, the button
 * below the rows loads further orders, and the retry button repeats the plain request. Results and
 * loading flags all arrive through the store, so the component has no state of its own. A tap on a
 * row hands the stored order to onSelectOrder.
 */
interface Props {
  onSelectOrder: (order: SimplexPayments) => void;
}

export function PaymentHistory({ onSelectOrder }: Props) {
  const dispatch = useAppDispatch();
  // The two loading flags have separate uses. isLoadingPullHistory drives only the spinner of the
  // pull gesture, while isLoadindPaymentHistory drives the retry and load-more buttons and holds
  // back the text for an empty list.
  const { paymentHistory, loadMore, isLoadindPaymentHistory, isLoadingPullHistory, isHistoryUnread } = useAppSelector(
    (state) => state.buyCrypto,
  );
  // A layout effect runs before the screen is painted, so orders that the cache delivers at once
  // can be part of the first frame. The request is passed as a callback and not dispatched beside
  // the loader, so that the loader decides when it starts.
  useLayoutEffect(() => {
    dispatch(loadPaymentHistoryFromCache(() => void dispatch(fetchPaymentHistory())));
  }, [dispatch]);

  // Either false or the message, built once because it has two possible places. If there are no
  // orders, it stands above the list, and ListEmptyComponent stays null, so that a failed load
  // isn't presented as an empty history.
  const failure = isHistoryUnread && (
    <View style={styles.failure}>
      <RetryError
        message={t('error.notUpdated')}
        loading={isLoadindPaymentHistory}
        onPress={() => void dispatch(fetchPaymentHistory())}
      />
    </View>
  );
  // The list computes row positions instead of measuring them: with a HEIGHT of 90, row 3 starts
  // at 270. This holds only while each row is exactly that high and nothing, such as a header or
  // top padding, comes before the first row.
  return (
    <>
      {paymentHistory.length === 0 && failure}
      <RowsList
        data={paymentHistory}
        // The payment partner may list a payment twice, so its id alone isn't a unique key.
        keyExtractor={({ paymentId }, index) => `${index}-${paymentId}`}
        getItemLayout={(_, index) => ({
          index,
          length: PaymentHistoryRow.HEIGHT,
          offset: PaymentHistoryRow.HEIGHT * index,
        })}
        contentContainerStyle={styles.list}
        refreshControl={
          <ThemedRefreshControl
            refreshing={isLoadingPullHistory}
            onRefresh={() => void dispatch(fetchPaymentHistory(FIRST_PAGE, true))}
          />
        }
        renderItem={({ item, index }) => (
          <PaymentHistoryRow item={item} onSelectOrder={onSelectOrder} testID={`buyCrypto-payment-history-${index}`} />
        )}
        ListEmptyComponent={
          isLoadindPaymentHistory || isHistoryUnread ? null : (
            <View style={styles.empty}>
              <Empty text={t('transactions.noRecords')} imgWidth={100} imgHeight={100} />
            </View>
          )
        }
        ListFooterComponent={
          loadMore && paymentHistory.length > 0 ? (
            <View style={styles.more}>
              <LoadMoreButton isLoading={isLoadindPaymentHistory} onPress={() => void dispatch(loadMoreOrders())} />
            </View>
          ) : null
        }
      />
      {/* Below the rows, so that they don't move when the message appears. A tap would open another order. */}
      {paymentHistory.length > 0 && failure}
    </>
  );
}

const styles = StyleSheet.create({
  failure: { paddingHorizontal: Spacing.medium },
  list: { flexGrow: 1 },
  empty: { height: 200 },
  more: { height: 40 },
});
