/** Lists the tokens that can be staked, with the amount staked by everybody or by the user. */
import { ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { BalanceAndRate, BalanceAndVariation, ChipSelector, TokenItem } from '@ui/lists';
import { Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { setSelectedAsset } from '@/store/slices/assetControl';
import {
  changeAccount,
  loadAccounts,
  loadBanners,
  loadTokenList,
  type StakingToken,
  setToken,
} from '@/store/slices/staking';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { BannerCarousel } from '../shared/BannerCarousel';
import { RetryError } from '../shared/RetryError';
import { ListHeader, TokenPlaceholder } from './parts';

/**
 * Both tabs list the same tokens. The choice changes just the right side of each row and its
 * heading: the network's total with the rate, or the user's own stake.
 */
type Tab = 'available' | 'myStake';

export default function StakingHome({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  // Selects the whole staking slice, so the screen renders again after a change to any part of it.
  // `loading` is simply the rest of the slice, from which the loading flags are read.
  const { stakingTokenList, bannerList, ...loading } = useAppSelector((state) => state.staking);
  const { isLoadingTokens, isLoadingBanners } = loading;
  const [tab, setTab] = useState<Tab>('available');

  // As an effect event, this reads the current loading flags without making them dependencies of
  // the effect. Otherwise each change of a flag could start another load.
  const load = useEffectEvent(() => {
    // A list that is already being loaded isn't requested a second time when the screen opens.
    if (!isLoadingTokens) void dispatch(loadTokenList());
    if (!isLoadingBanners) void dispatch(loadBanners());
  });
  useEffect(() => load(), []);

  // Pulling down reloads both lists without looking at the loading flags. The arguments mark the
  // loads as a refresh, and the spinner stays visible while either of the two refresh flags is
  // set.
  function refresh() {
    void dispatch(loadBanners(true));
    void dispatch(loadTokenList({ refresh: true }));
  }

  // StakingWithdraw receives no token through navigation: it reads the token, its accounts and the
  // current address from the store. These dispatches must therefore come before `push`, or the
  // screen could first show the token that was opened before.
  function openToken(token: StakingToken) {
    // Not awaited, so a slow or failing selection doesn't hold up the next screen. Without the
    // `catch`, a failure would become an unhandled rejection.
    dispatch(setSelectedAsset(token.id)).catch(() => {}); // Errors are logged where they occur.
    dispatch(loadAccounts(token.id));
    // No address is given here, whereas StakingWithdraw passes the one that the user swiped to.
    dispatch(changeAccount(token.id));
    dispatch(setToken(token));
    void push(componentId, 'StakingWithdraw');
  }

  const isMine = tab === 'myStake';
  // An empty list shows three placeholders while tokens are being loaded, and otherwise an error
  // with a retry button. As soon as the list has entries, they stay visible during later loads.
  // The banner takes no space while there are no banners.
  return (
    <Container>
      <NavigationHeader title={t('staking.title')} onBack={goBack} />
      <ScrollView
        refreshControl={
          <ThemedRefreshControl
            refreshing={loading.isLoadingTokensRefresh || loading.isLoadingBannersRefresh}
            onRefresh={refresh}
          />
        }
      >
        {bannerList.length > 0 && <BannerCarousel data={bannerList} />}
        <View style={styles.content}>
          <ChipSelector
            items={[
              { label: t('staking.tabOptOne'), value: 'available' },
              { label: t('staking.tabOptTwo'), value: 'myStake' },
            ]}
            selected={tab}
            onPress={setTab}
            width={150}
            size="tiny"
            unselectedColor="common.quietText"
          />
          <ListHeader leftText={t('staking.coins')} rightText={t(isMine ? 'staking.stake' : 'staking.totalFrozen')} />
          <View>
            {stakingTokenList.map((token, index) => (
              <TokenItem
                key={token.id}
                icon={token.icon}
                name={token.abbr}
                testID={`home-tokenItem-${token.family}-${index}`}
                onPress={() => openToken(token)}
                rightComponent={() =>
                  isMine ? (
                    <BalanceAndVariation displayBalance={token.totalStaking} balanceVariation={0} />
                  ) : (
                    <BalanceAndRate displayBalance={token.totalNetworkStaking} apr={token.apr} />
                  )
                }
              />
            ))}
            {stakingTokenList.length === 0 &&
              (isLoadingTokens ? (
                ['1', '2', '3'].map((place) => <TokenPlaceholder key={place} />)
              ) : (
                <RetryError message={t('error.notUpdated')} onPress={() => dispatch(loadTokenList())} />
              ))}
          </View>
        </View>
      </ScrollView>
    </Container>
  );
}

const styles = StyleSheet.create({
  content: { padding: Spacing.medium, gap: Spacing.medium },
});
