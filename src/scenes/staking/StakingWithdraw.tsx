/**
 * Shows the stakes of one token: a carousel of the accounts, and all staking operations of the account in the middle.
 */
import { SyncButton, ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { syncBalance } from '@/store/slices/accounts';
import { changeAccount, getZelPrice, loadAccountData, selectStakingAccount } from '@/store/slices/staking';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { CardCarousel } from '../shared/CardCarousel';
import { copyAddress } from '../shared/copyAddress';
import { RetryError } from '../shared/RetryError';
import { useClock } from '../shared/useClock';
import { TokenStaking } from './parts';
import { StakingAccountCard } from './StakingAccountCard';
import { StakingActions } from './StakingActions';
import { StakingNotices } from './StakingNotices';

/**
 * One shared array, so that the carousel gets the same reference on every render while there are
 * no accounts. A new `[]` each time would look like changed data.
 */
const NOBODY: readonly never[] = [];

/**
 * Defined outside the component, so that the cards get the same function on every render. The text
 * is translated at the moment of copying.
 */
const copy = (address: string) => copyAddress(address, t('staking.withdraw.clipboardCopied'));

export default function StakingWithdraw({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  // The token comes from the store, not from navigation, so it has to be set before this screen is
  // opened, as StakingHome does.
  const { stakingTokenList, lastSelectedAccount, isLoadingInfoRefresh, ...state } = useAppSelector(
    ({ staking }) => staking,
  );
  const { token } = state;
  // Accounts and the chosen address are stored by token id, so each token has its own current
  // account.
  const accounts = state.accounts[token.id] ?? NOBODY;
  const address = state.currentAddress[token.id] ?? '';
  const account = useAppSelector((whole) => selectStakingAccount(whole, token.id, address));
  const isLoadingInfo = state.isLoadingInfo > 0;
  // Until the account's data is loaded for the first time, its possible operations are unknown.
  const isUnknown = account !== undefined && account.stakingBalance === undefined && !account.error;
  // A failed first load doesn't count as unknown. Otherwise loading would never seem to end, and
  // the error with its retry button, which waits for `isLoading` to be false, would never appear.
  const isLoading = isLoadingInfo || isLoadingInfoRefresh || isUnknown;
  // Kept here because StakingActions opens the explanation and StakingNotices closes it, and
  // neither contains the other.
  const [isExplaining, setExplaining] = useState(false);

  // `force` is handed on to loadAccountData. Opening the screen and retrying set it, while swiping
  // to another account doesn't.
  function load(owner: string, force = false) {
    // The fees of operations with a token are paid in the chain's own coin, so the balance of that coin is refreshed,
    // too.
    const coinId = String(token.family);
    // For TRX itself, the id "1" equals the family 1 as a string, so the extra request is skipped.
    // For ZEL, the TRX balance is loaded as well.
    if (token.id !== coinId) void dispatch(syncBalance(owner, token.family, coinId));
    void dispatch(loadAccountData(owner, token, { force }));
  }
  // An effect event sees the current address and token without making the effect depend on them.
  const loadAtOnce = useEffectEvent(() => {
    void dispatch(getZelPrice());
    load(address, true);
  });
  // Runs when the screen opens, and not again for another address: `choose` does the loading after
  // a swipe.
  useEffect(() => loadAtOnce(), []);
  // When more becomes possible, the stake is loaded again, because only the servers know the amounts.
  const isOutdated = useClock(() => Boolean(account?.nextChangeTimestamp && account.nextChangeTimestamp < Date.now()));
  const loadAgain = useEffectEvent(() => void dispatch(loadAccountData(address, token, { force: true })));
  // The effect depends on the boolean and not on the time, so passing the timestamp causes one
  // reload instead of one per tick. If the new data has a later timestamp, `isOutdated` becomes
  // false again and the next change can trigger the next reload.
  useEffect(() => {
    if (isOutdated) loadAgain();
  }, [isOutdated]);

  // The owner is passed to `load` explicitly, because `address` still holds the previous account
  // until the next render.
  function choose(owner: string) {
    dispatch(changeAccount(token.id, owner));
    load(owner);
  }

  // The total on top is looked up in the token list and covers the token as a whole, so it doesn't
  // change with a swipe. `current` is -1 if the chosen address isn't among the accounts. The
  // operations appear once the selected account is in the store, and they follow the carousel,
  // since settling on a card changes the current address.
  return (
    <Container>
      <NavigationHeader
        title={t('staking.withdraw.title')}
        onBack={goBack}
        rightComponent={isLoadingInfo && <SyncButton loading />}
      />
      <ScrollView
        contentContainerStyle={styles.content}
        refreshControl={
          <ThemedRefreshControl
            refreshing={isLoadingInfoRefresh}
            onRefresh={() => dispatch(loadAccountData(address, token, { refresh: true, force: true }))}
          />
        }
      >
        <View style={styles.section}>
          <TokenStaking
            icon={token.icon}
            tokenName={token.abbr}
            displayBalance={stakingTokenList.find(({ id }) => id === token.id)?.totalStaking ?? ''}
          />
        </View>
        <View style={styles.gap}>
          {account?.error && !isLoading && (
            <View style={styles.error}>
              <RetryError message={t('staking.withdraw.errorLoadingData')} onPress={() => load(address, true)} />
            </View>
          )}
        </View>
        <CardCarousel
          data={accounts}
          keyOf={(one) => one.address}
          nameOf={({ name }) => name}
          height={160}
          firstItem={lastSelectedAccount}
          current={accounts.findIndex((one) => one.address === address)}
          onSettle={(one) => choose(one.address)}
          renderItem={(one, isCurrent) => (
            <StakingAccountCard
              account={one}
              precision={token.precision}
              isCurrent={isCurrent}
              isLoading={isLoading}
              onCopy={copy}
            />
          )}
        />
        {account && (
          <View style={styles.section}>
            <StakingActions
              token={token}
              account={account}
              isLoading={isLoading}
              zelPrice={state.zelPrice}
              isLoadingZelPrice={state.isLoadingZelPrice}
              componentId={componentId}
              onExplain={() => setExplaining(true)}
            />
          </View>
        )}
      </ScrollView>
      <StakingNotices
        isExplaining={isExplaining}
        onExplained={() => setExplaining(false)}
        isOldApr={account?.isOldApr ?? false}
      />
    </Container>
  );
}

/**
 * `gap` belongs to a view that is rendered even without an error, so there is some distance
 * between the total and the cards in either case.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingVertical: Spacing.medium },
  section: { paddingHorizontal: Spacing.medium },
  gap: { minHeight: Spacing.big },
  error: { paddingHorizontal: Spacing.medium, paddingVertical: Spacing.small },
});
