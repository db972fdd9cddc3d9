/** Decides which tokens the wallet lists at all. */
import type { CoinId } from '@wallet-sdk/coins';
import type { ScreenProps } from '@/navigation/open';
import * as balanceFilter from '@/store/slices/balanceFilter';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { TokenListRow } from './TokenListRow';
import { TokenVisibilityList } from './TokenVisibilityList';

export default function TokenList({ family, goBack }: ScreenProps & { family?: CoinId }) {
  const dispatch = useAppDispatch();
  const { filter, ...settings } = useAppSelector((state) => state.balanceFilter);
  return (
    <TokenVisibilityList
      {...settings}
      goBack={goBack}
      family={family}
      list={filter}
      renderRow={({ id, name, displayName, icon, hide, fixed, ...row }) => (
        <TokenListRow
          {...{ id, name, displayName, icon, family: row.family }}
          toogleVisible
          toogleValue={!hide}
          toogleDisabled={fixed ?? false}
          onToogleSwitch={({ value }) => dispatch(balanceFilter.toggleVisible(id, value))}
        />
      )}
      load={(chain) => dispatch(balanceFilter.load(chain))}
      search={(text, chain) => dispatch(balanceFilter.search(text, chain))}
      setFilter={(option, chain) => dispatch(balanceFilter.setFilter(option, chain))}
      toggleAllVisible={(value) => dispatch(balanceFilter.toggleAllVisible(value))}
      toggleSmallAllVisible={(value) => dispatch(balanceFilter.toggleSmallAllVisible(value))}
      cleanStore={() => dispatch(balanceFilter.cleanStore())}
    />
  );
}
