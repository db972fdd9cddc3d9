/**
 * Lets the user choose one of the two assets of a swap: the one to pay with, together with the account that pays, or
 * the one to receive.
 */

import { NavigationHeader } from '@ui/header';
import { Container, Divisory, Empty } from '@ui/kit';
import { TokenItem } from '@ui/lists';
import { useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { ALL_FAMILIES, type FamilyFilter } from '@/config/coins';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { dismissAllModals } from '@/platform/navigation/navigation';
import type { SwapFormAsset } from '@/services/swap/arithmetic';
import { getBaseTokens, getQuoteTokens, type SwapToken } from '@/services/swap/tokenLists';
import { useAppSelector } from '@/store/store';
import { formatID } from '@/utils/assets';
import { openAccountsStore } from '@/wallet/accountsStore';
import { AssetSearchInput } from '../shared/AssetSearchInput';
import { SelectFamilyList } from '../shared/SelectFamilyList';
import { SwapTokenIcon } from './SwapAmountCard';
import { toFormAsset } from './toFormAsset';

interface Props extends ScreenProps {
  /**
   * True if the user chooses the asset to receive. `assetId` is then the asset paid, and the list contains only assets
   * that it can be swapped for.
   */
  isQuote: boolean;
  /**
   * Matters only if `isQuote` is true. The list of assets to pay with is built without it.
   */
  assetId: string;
  /** If true, the user also chooses the account that pays, after choosing the asset. */
  shouldOpenAccounts?: boolean;
  /**
   * Awaited before the modal closes, so the modal stays open if the promise rejects. `address` is
   * passed only if the user has chosen an account on the next screen.
   */
  onSelectedAsset: (asset: SwapFormAsset, address?: string) => Promise<void>;
}

/**
 * The list computes the position of a row from this height instead of measuring it: row 3 starts
 * at three times the height. Rows of another height, or a gap between rows, would make the list
 * scroll to wrong places.
 */
const { ITEM_HEIGHT } = TokenItem;

export default function SelectAssetModal({
  isQuote,
  assetId,
  shouldOpenAccounts = false,
  onSelectedAsset,
  componentId,
  goBack,
}: Props) {
  const { keyPairs, swapTokens } = useAppSelector((state) => state.swap);
  const familyAssets = useAppSelector((state) => state.assetControl.familyAssets);
  const [inputSearch, setInputSearch] = useState('');
  const [selectedFamily, setSelectedFamily] = useState<FamilyFilter>(ALL_FAMILIES);

  // Gives the tokens that can be chosen within one family. The asset paid is removed from the
  // assets to receive, so that it can't be swapped for itself.
  const tokensOf = (family: FamilyFilter) =>
    isQuote
      ? getQuoteTokens(keyPairs, swapTokens, family, assetId).filter(({ id }) => id !== assetId)
      : getBaseTokens(keyPairs, swapTokens, family);
  // Doesn't depend on the selected family or the search text. If the family filter were built from
  // the shown tokens instead, choosing one family would remove the others from it.
  const all = tokensOf(ALL_FAMILIES);
  const wanted = inputSearch.toUpperCase();
  // Both sides are in capital letters, so case doesn't matter. An empty search is contained in any
  // name and therefore keeps the whole list.
  const shown = tokensOf(selectedFamily).filter(({ name }) => name.toUpperCase().includes(wanted));
  // A family is offered only if at least one token of this swap list belongs to it, so that the
  // filter doesn't lead to an empty list.
  const families = familyAssets.filter(
    ({ hasTokens, family }) => hasTokens && all.some((token) => token.family === family),
  );

  // Finishes in one of two ways: it reports the asset and goes back, or it opens the account
  // screen, which then reports the asset together with the address.
  async function select(token: SwapToken) {
    const asset = toFormAsset(token);
    const { family } = asset;
    // With no account or a single one that can sign, there is nothing to choose. Watched accounts
    // don't count here, and the account screen is told to hide them as well.
    if (!shouldOpenAccounts || openAccountsStore().getAddressesWithoutWatchMode(family).length < 2) {
      await onSelectedAsset(asset);
      return goBack();
    }
    await push(componentId, 'SelectAccounts', {
      hideWatchMode: true,
      isSwap: true,
      canShowSelectFamilyList: false,
      item: asset,
      assetId: asset.assetId,
      // Runs while the account screen lies above this one. Going back once would only return to
      // the asset list, so all modals are closed, but not before the caller has handled the
      // choice.
      onSubmit: async (address: string) => {
        await onSelectedAsset(asset, address);
        await dismissAllModals();
      },
    });
  }

  return (
    <Container>
      <NavigationHeader
        title={t('swap.selectAsset.title')}
        onBack={goBack}
        rightComponent={isQuote && <SwapTokenIcon source={swapTokens.find(({ id }) => id === assetId)?.icon ?? ''} />}
      />
      <View style={styles.side}>
        <AssetSearchInput
          placeholder={t('swap.selectAsset.searchInput')}
          value={inputSearch}
          onChangeText={setInputSearch}
          onClear={() => setInputSearch('')}
        />
      </View>
      <SelectFamilyList
        family={selectedFamily}
        familyAssets={[{ abbr: t('tokenFilter.allBlockchain'), family: ALL_FAMILIES }, ...families]}
        onSelect={(family) => {
          // Text typed for the previous family would also filter the new one and could hide its
          // tokens.
          setInputSearch('');
          setSelectedFamily(family);
        }}
      />
      <View style={styles.line}>
        <Divisory />
      </View>
      <FlatList
        testID="tokenFlatList"
        data={shown}
        keyExtractor={({ id }) => id}
        getItemLayout={(_, index) => ({ index, length: ITEM_HEIGHT, offset: ITEM_HEIGHT * index })}
        keyboardDismissMode="on-drag"
        keyboardShouldPersistTaps="always"
        showsVerticalScrollIndicator={false}
        contentContainerStyle={styles.side}
        ListEmptyComponent={Empty}
        renderItem={({ item }) => (
          <TokenItem
            icon={item.icon}
            familyIcon={item.familyIcon ?? undefined}
            name={item.abbr || item.name}
            displayName={formatID(item.id, item.abbr, item.name, item.family)}
            badgeLabel={item.badgeLabel}
            testID={`swap-token-list-item-${item.name}`}
            onPress={() => select(item)}
          />
        )}
      />
    </Container>
  );
}

const styles = StyleSheet.create({
  side: { paddingHorizontal: 16 },
  line: { paddingTop: 16 },
});
