/*
 * Feeds a fixed array of generated tokens to a virtualised list. getItemLayout computes a row's
 * position from its index alone, so rows need not be measured before jumping to them: row 10
 * starts at ten times ITEM_HEIGHT. This holds as long as rows have exactly that height and nothing
 * stands above or between them.
 */
import btc from '@/assets/coins/btc.svg';
import eth from '@/assets/coins/eth.svg';
import trx from '@/assets/coins/trx.svg';
import { BalanceAndPrice, PriceAndVariation, TokenItem, VisibilityFlatList } from '../../lists';
import { ScreenSize } from '../../tokens';

const ICONS = [btc, eth, trx];
/**
 * Built once at module load, so the list gets the same array on later renders. The icons repeat in
 * threes: id 4 has remainder 1 and gets the eth icon with the name TOKEN4.
 */
const TOKENS = Array.from({ length: 5000 }, (_, id) => ({ id, icon: ICONS[id % 3], abbr: `TOKEN${id}` }));

/** A list of 5,000 tokens, to check that long lists scroll as smoothly as short ones. */
export const LongList = () => (
  <VisibilityFlatList
    data={TOKENS}
    keyExtractor={({ id }) => String(id)}
    getItemLayout={(_, index) => ({ length: TokenItem.ITEM_HEIGHT, offset: TokenItem.ITEM_HEIGHT * index, index })}
    testID="long-list"
    style={{ height: ScreenSize.height - 60, paddingHorizontal: 16 }}
    renderItem={({ item }) => (
      <TokenItem
        icon={item.icon}
        familyIcon={trx}
        name={item.abbr}
        badgeLabel="TRC20"
        testID={`row-${item.id}`}
        centerComponent={() => (
          <PriceAndVariation
            formatedPrice="1.25"
            price={1.25}
            priceChange={2.5}
            displayPriceChange={2.5}
            currencySymbol="$"
          />
        )}
        rightComponent={() => (
          <BalanceAndPrice displayBalance={`${item.id}.00`} price={1.25} displayPrice="1,234.56" currency="USD" />
        )}
      />
    )}
  />
);
