import { CVIcon, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import type { CoinId } from '@wallet-sdk/coins';
import { useEffect, useRef } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open } from '@/navigation/open';
import { type CoinEntry, isCoin } from '@/store/slices/selectAccounts';
import { chainsOfSharedSymbols } from './sharedSymbols';
import { Item } from './tokenTiles';

interface Props {
  coins: readonly CoinEntry[];
  selectedCoin: string;
  onSelect: (family: CoinId, id: string) => void;
  /** Title of the screen that lists all coins. */
  title?: string;
  /**
   * Called with the id of the coin that the user has picked on the screen with all coins. The caller then moves this
   * coin to the front of `coins`.
   */
  organizeCoinsList?: (id: string) => void;
}

/** Row of coins to choose from. The first tile opens a screen with all coins. */
export function CoinSelectorList({ coins, selectedCoin, onSelect, title, organizeCoinsList }: Props) {
  const { background, iconColor } = useTheme().selectAccount.selectCoinList;
  const list = useRef<FlatList>(null);
  const chains = chainsOfSharedSymbols(coins);
  // When the order changes, the coin that the user has searched for or picked comes first. Scrolls back to the start to
  // show it.
  useEffect(() => {
    if (coins.length > 0) list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [coins]);
  const openGrid = () =>
    open('AllTokens', { coins, title, selected: selectedCoin, onItemPress: onSelect, organizeCoinsList });

  return (
    <FlatList
      ref={list}
      horizontal
      role="radiogroup"
      data={coins}
      keyExtractor={({ id }) => id}
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="always"
      keyboardDismissMode="on-drag"
      contentContainerStyle={styles.tiles}
      ItemSeparatorComponent={Gap}
      renderItem={({ item, index }) =>
        isCoin(item) ? (
          <Item
            name={item.abbr || item.name}
            assetId={item.id}
            icon={item.icon}
            familyIcon={item.familyIcon}
            chain={chains.get(item.id)}
            selected={item.id === selectedCoin}
            testID={`add-account-family-${index}`}
            onPress={() => onSelect(item.family, item.id)}
          />
        ) : (
          <Touchable
            aria-label={t('selectAccount.tokenList')}
            onPress={openGrid}
            style={[styles.all, { backgroundColor: background }]}
          >
            <CVIcon name="grid-list" size={24} color={iconColor} />
          </Touchable>
        )
      }
    />
  );
}

const Gap = () => <View style={styles.gap} />;

const styles = StyleSheet.create({
  tiles: { alignItems: 'center', paddingHorizontal: 16 },
  gap: { width: 16 },
  all: { width: 45, height: 61, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
});
