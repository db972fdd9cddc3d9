/** Tab that lists the tokens of the selected account on the coin's chain. */
import { Empty } from '@ui/kit';
import { VisibilityFlatList } from '@ui/lists';
import { ScreenSize } from '@ui/tokens';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { BalanceTokenRow } from '@/store/slices/balanceTokens';
import { AssetRow } from '../shared/AssetRow';
import { BALANCE_SWIPER } from './swiperHeight';

interface Props {
  /** False if asterisks are shown instead of the amounts. */
  amountVisible: boolean;
  tokens: readonly BalanceTokenRow[];
}

/**
 * Must match the height at which a row is really drawn. `getItemLayout` places rows by it without
 * measuring: row 3 starts at 3 * `ROW`. A wrong value would make the list render the wrong rows
 * for a scroll position.
 */
const ROW = BALANCE_SWIPER.TOKEN_ITEM_HEIGHT;

/**
 * The list doesn't scroll by itself, since the page around the tabs does. Keys include the index,
 * so two tokens with the same id still get different keys.
 */
export const BalanceTokensTab = ({ amountVisible, tokens }: Props) =>
  tokens.length === 0 ? (
    <View style={styles.empty}>
      <Empty text={t('balance.swiper.emptyTokens')} imgWidth={100} imgHeight={100} />
    </View>
  ) : (
    <VisibilityFlatList
      data={tokens}
      renderItem={({ item, index }) => (
        <AssetRow
          item={item}
          amountVisible={amountVisible}
          testID={`home-tokenItem-${t('portfolio.trxTokens')}-${index}`}
        />
      )}
      keyExtractor={({ id }, index) => `${id}-${index}`}
      getItemLayout={(_, index) => ({ index, length: ROW, offset: ROW * index })}
      initialNumToRender={10}
      maxToRenderPerBatch={10}
      updateCellsBatchingPeriod={10}
      scrollEnabled={false}
      style={styles.list}
    />
  );

const styles = StyleSheet.create({
  list: { width: ScreenSize.width, paddingHorizontal: 16 },
  empty: { height: 200, justifyContent: 'center' },
});
