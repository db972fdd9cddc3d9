/** List of the assets that can be bought by card. */
import { SyncButton } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { ActivityIndicatorStyled, Empty, SafeAreaView } from '@ui/kit';
import { TokenItem } from '@ui/lists';
import { Spacing } from '@ui/tokens';
import { useLayoutEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { RowsList } from '@/platform/RowsList';
import type { BuyCryptoAsset } from '@/services/simplex/cryptos';
import { fetchCryptoCurrencies } from '@/store/slices/buyCrypto';
import { useAppDispatch, useAppSelector } from '@/store/store';

interface Props {
  /**
   * Receives the whole asset of the tapped row, not just its id.
   */
  onSelectCryptoCurrency: (asset: BuyCryptoAsset) => void;
}

/**
 * The rows come from the local copy `filteredList`, not directly from the store. The store fills
 * that copy only while it is empty, so the loading indicator and the sync button, which belong to
 * the empty state, disappear for good once the first assets have arrived.
 */
export function SelectCryptoCurrency({ onSelectCryptoCurrency }: Props) {
  const dispatch = useAppDispatch();
  const { simplexCryptoCurrencies, isLoadingCryptoCurrencies } = useAppSelector((state) => state.buyCrypto);
  const load = () => void dispatch(fetchCryptoCurrencies());
  // Starts the request on mount, before the first paint. `void` is needed because React would take
  // a returned promise for the effect's cleanup function.
  useLayoutEffect(() => void dispatch(fetchCryptoCurrencies()), [dispatch]);
  // Keeps the list as it was first loaded, so that a refresh doesn't move rows while the user is about to tap one.
  const [filteredList, setFilteredList] = useState(simplexCryptoCurrencies);
  // State is set during rendering, so React renders again at once, without first showing the empty
  // list. The condition prevents an endless loop: after the copy, `filteredList` is no longer
  // empty. If the store goes from 0 to 40 assets, 40 are copied; a later change to 41 still shows
  // 40 until the component is mounted anew.
  if (filteredList.length === 0 && simplexCryptoCurrencies.length > 0) setFilteredList(simplexCryptoCurrencies);

  // `getItemLayout` lets the list compute positions without measuring: the row with index 3 starts
  // at three times `ITEM_HEIGHT`. This holds only while all rows have exactly that height, with no
  // separators or list header.
  return (
    <RowsList
      data={filteredList}
      keyExtractor={({ id }) => id}
      getItemLayout={(_, index) => ({
        index,
        length: TokenItem.ITEM_HEIGHT,
        offset: TokenItem.ITEM_HEIGHT * index,
      })}
      contentContainerStyle={styles.list}
      renderItem={({ item, index }) => (
        <TokenItem
          icon={item.icon}
          name={item.abbr}
          badgeLabel={item.badgeLabel}
          testID={`buyCrypto-token-${index}`}
          onPress={() => onSelectCryptoCurrency(item)}
        />
      )}
      ListEmptyComponent={
        <View style={styles.empty}>
          {isLoadingCryptoCurrencies ? (
            <ActivityIndicatorStyled />
          ) : (
            <>
              <Empty text={t('buyCrypto.selectCrypto.emptyList')} imgWidth={100} imgHeight={100} />
              <SyncButton onPress={load} />
            </>
          )}
        </View>
      }
    />
  );
}

/** Shows `SelectCryptoCurrency` as a separate screen with a header. */
export default function SelectCryptoCurrencyScreen({ goBack, onSelectCryptoCurrency }: ScreenProps & Props) {
  return (
    <SafeAreaView>
      <NavigationHeader title={t('buyCrypto.title')} onBack={goBack} />
      <SelectCryptoCurrency onSelectCryptoCurrency={onSelectCryptoCurrency} />
    </SafeAreaView>
  );
}

/**
 * The list has horizontal padding only. Padding at the top would shift the rows away from the
 * offsets that `getItemLayout` returns.
 */
const styles = StyleSheet.create({
  list: { paddingHorizontal: Spacing.medium },
  empty: { minHeight: 200, alignItems: 'center', justifyContent: 'center' },
});
