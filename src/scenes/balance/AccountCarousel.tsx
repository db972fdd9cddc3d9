/**
 * Swipeable cards of all accounts on the chain of the selected asset. The card in the middle is the selected account.
 */
import type { Ref } from 'react';
import type { AccountRow } from '@/store/slices/accounts';
import { CardCarousel, type CarouselHandle } from '../shared/CardCarousel';
import { type BalanceCardProps, CardWrapper } from './BalanceCard';

/**
 * The carousel fills in `account` and `isCurrent` for each card, so callers pass the other card
 * props once for all cards.
 */
interface Props extends Omit<BalanceCardProps, 'account' | 'isCurrent'> {
  data: readonly AccountRow[];
  firstItem: number;
  currentAddress: string | null;
  /**
   * Gets the address of the card on which the carousel comes to rest.
   */
  onChangeAccount: (address: string) => void;
  closeTooltip: () => void;
  ref?: Ref<CarouselHandle>;
}

/**
 * `tooltipIsOpen` is one flag for the whole row, so it is combined with `isCurrent` to mark only
 * the selected card as open. `current` is -1 if `currentAddress` is null or not in `data`.
 */
export const AccountCarousel = ({
  data,
  firstItem,
  currentAddress,
  tooltipIsOpen,
  onChangeAccount,
  closeTooltip,
  ref,
  ...card
}: Props) => (
  <CardCarousel
    ref={ref}
    data={data}
    keyOf={({ address }) => address}
    nameOf={({ name }) => name}
    height={232}
    firstItem={firstItem}
    current={data.findIndex(({ address }) => address === currentAddress)}
    onSettle={({ address }) => onChangeAccount(address)}
    onScroll={closeTooltip}
    renderItem={(account, isCurrent) => (
      <CardWrapper {...card} account={account} isCurrent={isCurrent} tooltipIsOpen={tooltipIsOpen && isCurrent} />
    )}
  />
);
