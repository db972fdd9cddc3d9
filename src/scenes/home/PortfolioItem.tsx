import type { PortfolioRow } from '@/store/assetRows';
import { useAppSelector } from '@/store/store';
import { UNKNOWN_AMOUNT } from '@/utils/amounts';
import { AssetRow } from '../shared/AssetRow';

interface Props {
  item: PortfolioRow;
  amountVisible: boolean;
  onPress: (item: PortfolioRow) => void;
  testID: string;
}

/** An asset of the wallet. A balance that nobody has read yet is not zero. */
export function PortfolioItem({ item, onPress, ...row }: Props) {
  const isKnown = useAppSelector(({ portfolio }) => portfolio.isTotalKnown) || item.amount > 0;
  const displayBalance = isKnown ? item.displayBalance : UNKNOWN_AMOUNT;
  return <AssetRow item={item} displayBalance={displayBalance} onPress={() => onPress(item)} {...row} />;
}
