import { BalanceAndPrice, HideBalance, PriceAndVariation, TokenItem } from '@ui/lists';
import type { PortfolioRow } from '@/store/assetRows';

interface Props {
  item: PortfolioRow;
  /** False if asterisks are shown instead of the amounts. */
  amountVisible: boolean;
  /** If missing, the row can't be pressed. */
  onPress?: () => void;
  testID: string;
}

/** Row of a coin or token in a list, with its price and the user's balance. */
export const AssetRow = ({ item, amountVisible, onPress, testID }: Props) => (
  <TokenItem
    icon={item.icon}
    name={item.abbr}
    badgeLabel={item.badgeLabel}
    testID={testID}
    disabled={!onPress}
    onPress={onPress}
    centerComponent={() => (
      <PriceAndVariation
        formatedPrice={item.formatedPrice}
        price={item.price}
        priceChange={item.priceChange}
        displayPriceChange={item.displayPriceChange}
        currencySymbol={item.currencySymbol}
      />
    )}
    rightComponent={() =>
      amountVisible ? (
        <BalanceAndPrice
          displayBalance={item.displayBalance}
          price={item.price}
          displayPrice={item.displayPrice}
          currency={item.currency}
        />
      ) : (
        <HideBalance />
      )
    }
  />
);
