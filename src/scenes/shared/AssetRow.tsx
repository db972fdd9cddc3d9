import { BalanceAndPrice, HideBalance, PriceAndVariation, TokenItem } from '@ui/lists';
import type { PortfolioRow } from '@/store/assetRows';

interface Props {
  item: PortfolioRow;
  /** Else asterisks stand for the amounts. */
  amountVisible: boolean;
  /** Without it the row is only read. */
  onPress?: () => void;
  testID: string;
}

/** A coin or token: its price, and what the user has of it. */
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
