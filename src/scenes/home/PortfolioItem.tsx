import { BalanceAndPrice, HideBalance, PriceAndVariation, TokenItem } from '@ui/lists';
import { useAppSelector } from '@/store/store';
import { UNKNOWN_AMOUNT } from '@/utils/amounts';
import type { PortfolioRow } from '@/utils/assetRows';

interface Props {
  item: PortfolioRow;
  amountVisible: boolean;
  onPress: (item: PortfolioRow) => void;
  testID: string;
}

/** A coin or token of the wallet: its price, and what the user has of it. */
export function PortfolioItem({ item, amountVisible, onPress, testID }: Props) {
  const isKnown = useAppSelector(({ portfolio }) => portfolio.isTotalKnown) || item.amount > 0;
  return (
    <TokenItem
      icon={item.icon}
      name={item.abbr}
      badgeLabel={item.badgeLabel}
      testID={testID}
      onPress={() => onPress(item)}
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
            displayBalance={isKnown ? item.displayBalance : UNKNOWN_AMOUNT}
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
}
