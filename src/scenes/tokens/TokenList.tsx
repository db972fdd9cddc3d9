/** Lets the user choose which tokens the wallet lists for an account. */
import type { CoinId } from '@wallet-sdk/coins';
import type { ScreenProps } from '@/navigation/open';
import * as balanceFilter from '@/store/slices/balanceFilter';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { TokenListRow } from './TokenListRow';
import { TokenVisibilityList } from './TokenVisibilityList';

interface Props extends ScreenProps {
  /** The chain whose tokens are listed. Undefined lists the tokens of all chains. */
  family?: CoinId;
}

/**
 * Connects `TokenVisibilityList`, which knows nothing about the store, to the `balanceFilter`
 * slice. `family` goes along with loading, searching and sorting, so that each of them stays
 * within the same chain. The actions of the switches don't take it.
 */
export default function TokenList({ family, goBack }: Props) {
  const dispatch = useAppDispatch();
  // `filter` holds the rows themselves, and `filterOption` the order in which they are sorted. The
  // store records what is hidden but the switch shows what is visible, hence the negated `hide`
  // below. A row with `fixed` has a switch that stays on.
  const { filter, filterOption, hideSmallTokens, hideAllTokens } = useAppSelector((state) => state.balanceFilter);
  return (
    <TokenVisibilityList
      goBack={goBack}
      list={filter}
      filterOption={filterOption}
      hideSmallTokens={hideSmallTokens}
      hideAllTokens={hideAllTokens}
      renderRow={(row) => (
        <TokenListRow
          id={row.id}
          name={row.name}
          displayName={row.displayName}
          icon={row.icon}
          family={row.family}
          toogleVisible
          toogleValue={!row.hide}
          toogleDisabled={row.fixed ?? false}
          onToogleSwitch={({ value }) => dispatch(balanceFilter.toggleVisible(row.id, value))}
        />
      )}
      load={() => dispatch(balanceFilter.load(family))}
      search={(text) => dispatch(balanceFilter.search(text, family))}
      setFilter={(option) => dispatch(balanceFilter.setFilter(option, family))}
      toggleAllVisible={(value) => dispatch(balanceFilter.toggleAllVisible(value))}
      toggleSmallAllVisible={(value) => dispatch(balanceFilter.toggleSmallAllVisible(value))}
      cleanStore={() => dispatch(balanceFilter.cleanStore())}
    />
  );
}
