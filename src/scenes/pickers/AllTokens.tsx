/** Grid with all coins and tokens that an account picker offers. */

import { NavigationHeader } from '@ui/header';
import { Divisory, SafeAreaView } from '@ui/kit';
import type { CoinId } from '@wallet-sdk/coins';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { ALL_FAMILIES, type FamilyFilter } from '@/config/coins';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { type CoinEntry, isCoin } from '@/store/slices/selectAccounts';
import { useAppSelector } from '@/store/store';
import { SelectFamilyList } from '../shared/SelectFamilyList';
import { chainsOfSharedSymbols } from '../shared/sharedSymbols';
import { AllTokensItem, EmptyCell } from '../shared/tokenTiles';
import { createRows } from './coinLists';

/**
 * The choice goes back through callbacks, so the grid changes no selection in the store itself.
 */
interface Props extends ScreenProps {
  coins: readonly CoinEntry[];
  title?: string;
  /** Id of the selected coin or token. */
  selected: string;
  /**
   * Called after `organizeCoinsList` and before the grid closes.
   */
  onItemPress: (family: CoinId, id: string) => void;
  /**
   * Called with the id of the chosen coin. The previous screen then moves that coin to the front of its row of coins.
   */
  organizeCoinsList?: (id: string) => void;
}

/**
 * Both `numColumns` and `createRows` need this number. If they differed, the blank cells wouldn't
 * complete the last row.
 */
const COLUMNS = 4;

/**
 * The entries pass through the chain filter, are padded with blank cells and then drawn as tiles.
 * Nine coins become twelve cells, and eight coins also become twelve, because a full last row is
 * followed by a blank one. The blank cells have ids such as `empty-1`, which serve as list keys
 * next to the ids of the coins.
 */
export default function AllTokens({
  coins,
  title = t('selectAccount.tokenList'),
  selected,
  onItemPress,
  organizeCoinsList,
  goBack,
}: Props) {
  const familyAssets = useAppSelector((state) => state.assetControl.familyAssets);
  const [selectedFamily, setSelectedFamily] = useState<FamilyFilter>(ALL_FAMILIES);

  useBackKey(goBack);

  // A chain is offered as a filter only if it has tokens and its own coin is among `coins`. When
  // the caller passes a reduced list, such as the one for the browser, the filter shrinks with it.
  const families = familyAssets.filter(({ id, hasTokens }) => hasTokens && coins.some((coin) => coin.id === id));
  // The filter only hides tiles. The selected coin stays selected even if its chain is filtered
  // out.
  const shown = coins
    .filter(isCoin)
    .filter(({ family }) => selectedFamily === ALL_FAMILIES || family === selectedFamily);

  // Worked out from the entries on display rather than from all `coins`, so it follows the chosen
  // filter.
  const chains = chainsOfSharedSymbols(shown);

  return (
    <SafeAreaView>
      <NavigationHeader title={title} onBack={goBack} />
      <SelectFamilyList
        family={selectedFamily}
        familyAssets={[{ abbr: t('tokenFilter.allBlockchain'), family: ALL_FAMILIES }, ...families]}
        onSelect={setSelectedFamily}
      />
      <View style={styles.line}>
        <Divisory borderColor="selectAccount.allTokens.divisory" />
      </View>
      <FlatList
        numColumns={COLUMNS}
        role="radiogroup"
        data={createRows(shown, COLUMNS)}
        keyExtractor={({ id }) => id}
        showsVerticalScrollIndicator={false}
        keyboardShouldPersistTaps="always"
        contentContainerStyle={styles.grid}
        renderItem={({ item, index }) =>
          'empty' in item ? (
            <EmptyCell />
          ) : (
            <AllTokensItem
              name={item.abbr || item.name}
              assetId={item.id}
              icon={item.icon}
              familyIcon={item.familyIcon}
              chain={chains.get(item.id)}
              selected={item.id === selected}
              testID={`add-account-family-${index}`}
              onPress={() => {
                // Both callbacks run before the grid closes, so the previous screen already knows
                // the new order and the new coin when it appears again. Closing isn't awaited, as
                // nothing follows it.
                organizeCoinsList?.(item.id);
                onItemPress(item.family, item.id);
                void goBack();
              }}
            />
          )
        }
      />
    </SafeAreaView>
  );
}

const styles = StyleSheet.create({
  line: { paddingVertical: 16 },
  grid: { gap: 16, paddingHorizontal: 16, paddingBottom: 16 },
});
