/*
 * Shows token rows with different contents at their centre and right, then chips, stars and a
 * button for loading more. The rows receive those contents as functions that return elements, so a
 * row sets the layout and the caller chooses what fills it. State covers the chosen tab, the
 * chosen period and the loading flag; the figures in the rows are fixed.
 */
import { useState } from 'react';
import btc from '@/assets/coins/btc.svg';
import eth from '@/assets/coins/eth.svg';
import trx from '@/assets/coins/trx.svg';
import usdt from '@/assets/coins/usdt.svg';
import zel from '@/assets/coins/zel.svg';
import { showToast } from '@/platform/toast';
import { VerticalSpacer } from '../../kit';
import {
  BalanceAndPrice,
  BalanceAndRate,
  BalanceAndVariation,
  ChipSelector,
  HideBalance,
  LoadMoreButton,
  PriceAndVariation,
  StarRating,
  TokenItem,
} from '../../lists';
import { Toggle } from '../../toggles';
import { Sample } from '../Sample';

/**
 * Label and value are the same word, so the state can hold the value and still be read as the
 * caption. The start value of tab must match one of these.
 */
const TABS = ['Accounts', 'Contacts', 'Watched', 'Hidden'].map((label) => ({ label, value: label }));
const PERIODS = ['1H', '1D', '1W', '1M', '1Y'].map((label) => ({ label, value: label }));

export function Lists() {
  // Two selectors read this value. The first one changes it, and the disabled one at the end has
  // no handler but follows along, so picking Watched above marks it below too.
  const [tab, setTab] = useState('Accounts');
  // Kept apart from tab, so choosing a period does not move the tabs.
  const [period, setPeriod] = useState('1D');
  const [isLoading, setLoading] = useState(false);
  // Numbers and their display strings are passed side by side, for example price 61234.56 with
  // 61,234.56. Nothing here derives one from the other, so a changed price needs its string
  // changed by hand.
  return (
    <>
      <Sample name="TokenItem">
        <TokenItem
          icon={btc}
          name="BTC"
          testID="row-btc"
          onPress={() => showToast('BTC')}
          centerComponent={() => (
            <PriceAndVariation
              formatedPrice="61,234.56"
              price={61234.56}
              priceChange={2.5}
              displayPriceChange={2.5}
              currencySymbol="$"
            />
          )}
          rightComponent={() => (
            <BalanceAndPrice displayBalance="0.12345678" price={61234.56} displayPrice="7,559.79" currency="USD" />
          )}
        />
        <TokenItem
          icon={usdt}
          familyIcon={trx}
          name="USDT"
          badgeLabel="TRC20"
          testID="row-usdt"
          centerComponent={() => (
            <PriceAndVariation
              formatedPrice="1.00"
              price={1}
              priceChange={-0.02}
              displayPriceChange={-0.02}
              currencySymbol="$"
            />
          )}
          rightComponent={() => <HideBalance />}
        />
        <TokenItem
          icon={eth}
          name="ETH"
          badgeLabel="ERC20"
          displayName="#0xdac17f958d2ee523a2206206994597c13d831ec7"
          testID="row-eth"
          rightComponent={() => <Toggle value />}
        />
        <TokenItem
          icon={zel}
          name="ZEL"
          testID="row-zel"
          rightComponent={() => <BalanceAndRate displayBalance="1,250,000" apr={4.2} />}
        />
        <TokenItem
          icon={trx}
          name="TRX"
          testID="row-trx"
          disabled
          rightComponent={() => (
            <BalanceAndVariation displayBalance="25,000.00" balanceVariation={1.5} displayBalanceVariation={1.5} />
          )}
        />
      </Sample>
      <Sample name="ChipSelector">
        <ChipSelector items={TABS} selected={tab} onPress={setTab} />
        <VerticalSpacer size="medium" />
        <ChipSelector
          items={PERIODS}
          selected={period}
          onPress={setPeriod}
          width="auto"
          unselectedColor="common.secondaryText"
        />
        <VerticalSpacer size="medium" />
        <ChipSelector items={TABS} selected={tab} disabled colors="common.gradient.secondary" />
      </Sample>
      <Sample name="StarRating">
        <StarRating initialValue={3} color="components.review.stars" size={32} />
      </Sample>
      <Sample name="LoadMoreButton">
        <LoadMoreButton
          isLoading={isLoading}
          onPress={() => {
            // Raised before the timer is set, so the button shows loading straight after the
            // press.
            setLoading(true);
            // The timer takes the place of a request: after 2000 ms the button is ready again, and
            // no rows have been added.
            setTimeout(() => setLoading(false), 2000);
          }}
        />
      </Sample>
    </>
  );
}
