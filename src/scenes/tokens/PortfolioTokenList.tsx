/** Lets the user choose which tokens belong to the portfolio on the home screen. */
import type { CoinId } from '@wallet-sdk/coins';
import { useState } from 'react';
import type { ScreenProps } from '@/navigation/open';
import * as portfolioFilter from '@/store/slices/portfolioFilter';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { openAccountsStore } from '@/wallet/accountsStore';
import { TokenListRow } from './TokenListRow';
import { TokenVisibilityList } from './TokenVisibilityList';

interface Props extends ScreenProps {
  /** The chain whose tokens are listed. Undefined lists the tokens of all chains. */
  family?: CoinId;
}

export default function PortfolioTokenList({ family, goBack }: Props) {
  const dispatch = useAppDispatch();
  const { filter, loading, loadMore } = useAppSelector((state) => state.portfolioFilter);
  const holdings = useAppSelector((state) => state.portfolio.list);
  const [filterOption, setFilterOption] = useState(() => openAccountsStore().getBalanceFilter());

  // The search returns the tokens sorted by name, with the visible ones first. To sort them by value, the values are
  // taken from the portfolio.
  const worth = new Map(holdings.map(({ id, totalPrice }) => [id, totalPrice]));
  const worthOf = ({ id }: { id: string }) => worth.get(id) ?? 0;
  const list = filterOption === 'NAME' ? filter : [...filter].sort((one, other) => worthOf(other) - worthOf(one));

  return (
    <TokenVisibilityList
      goBack={goBack}
      list={list}
      filterOption={filterOption}
      loading={loading}
      showIgnoreLow={false}
      renderRow={(row) => (
        <TokenListRow
          id={row.id}
          name={row.abbr}
          displayName={row.displayName}
          icon={row.icon}
          family={row.family}
          toogleVisible
          toogleValue={!row.hidePortfolio}
          onToogleSwitch={({ value }) => dispatch(portfolioFilter.toggleVisible(row.id, value))}
        />
      )}
      load={() => dispatch(portfolioFilter.searchTokens('', family))}
      search={(text) => dispatch(portfolioFilter.searchTokens(text, family))}
      setFilter={(option) => {
        setFilterOption(option);
        void openAccountsStore().setBalanceFilter(option);
      }}
      loadMore={loadMore ? () => dispatch(portfolioFilter.loadMoreAction()) : undefined}
      cleanStore={() => dispatch(portfolioFilter.cleanStore())}
    />
  );
}
