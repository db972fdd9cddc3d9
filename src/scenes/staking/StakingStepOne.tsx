/** First step of a new stake: the user enters the amount. Only an integer can be entered, such as 5 ZEL but not 5.5. */
import { AmountDisplay, adjustScreen, SelectorTiles, SelectTokenButton } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { Spacing } from '@ui/tokens';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { push } from '@/navigation/open';
import { selectStakingAccount } from '@/store/slices/staking';
import { useAppSelector } from '@/store/store';
import { formatNumber } from '@/utils/amounts';
import { ErrorLabel, StepLabel } from './parts';
import type { StakingStepProps } from './types';

/**
 * For 25 this gives the label "25%", the value 0.25, by which the balance is multiplied, and the
 * test ID "25-percentage-button".
 */
const SHARES = [25, 50, 75, 100].map((percent) => ({
  label: `${percent}%`,
  value: percent / 100,
  testID: `${percent}-percentage-button`,
}));

export default function StakingStepOne({ token, address, componentId, goBack }: StakingStepProps) {
  const { abbr, icon, precision } = token;
  const account = useAppSelector((state) => selectStakingAccount(state, token.id, address));
  // `isLoadingInfo` is a number, not a flag: anything above 0 means that loading is still going
  // on.
  const isLoading = useAppSelector((state) => state.staking.isLoadingInfo > 0);
  // Kept as a string of digits and never empty: "0" stands for no input. The first key replaces
  // that zero, so 0 and then 5 gives "5", not "05". Deleting the last digit leads back to "0".
  const [amount, setAmount] = useState('0');
  const { heightContainer, heightKeyPad, marginButtons } = adjustScreen();
  // Until the account is in the store, it counts as having no balance and not being able to stake,
  // which keeps the next button disabled.
  const { balance = '0', canStaking = false, error = false } = account ?? {};

  // Compared as decimal numbers, since comparing the strings would put "10" before "9". The
  // initial "0" is affordable even with an empty balance, so no error appears before the user
  // types.
  const isAffordable = new BigNumber(balance).gte(amount);
  const isReady = canStaking && new BigNumber(amount).gt(0) && isAffordable;
  // The order sets the priority, as there is room for one message: a failed load comes first,
  // because the other values can't be relied on then. That the account can't stake is reported
  // only after loading, since until then `canStaking` may just be the default. Returns false if
  // there is no problem.
  function findProblem() {
    if (error) return t('staking.withdraw.errorLoadingData');
    if (!isLoading && !canStaking) return t('staking.stepOne.cannotStaking');
    return !isAffordable && t('send.error.insufficientBalance');
  }

  // Shares are rounded down to whole tokens, so they never exceed the balance: 25% of 10.9 is
  // 2.725 and gives "2". With a balance of 3, the same button gives "0" and the user can't go on.
  // `toFixed` also avoids exponents, to which the number pad couldn't append digits. The amount
  // goes to StakingDetails as this plain string, not as the formatted text on display.
  return (
    <Container>
      <NavigationHeader
        title={t('staking.title')}
        onBack={goBack}
        rightComponent={<StepLabel>{t('staking.stepOne.label')}</StepLabel>}
      />
      <ScrollView contentContainerStyle={styles.content}>
        <SelectTokenButton
          value={balance}
          precision={precision}
          icon={icon}
          name={abbr}
          text={t('staking.stepOne.available')}
          testID="select-token-dropdown-button"
        />
        <View style={styles.amount}>
          <AmountDisplay text={t('staking.amount')} value={formatNumber(amount, false, precision)} token={abbr} />
          <ErrorLabel text={findProblem()} />
        </View>
        <View style={[styles.tiles, { marginTop: marginButtons }]}>
          <SelectorTiles
            options={SHARES}
            onItemPress={(share) => setAmount(new BigNumber(balance).times(share).toFixed(0, BigNumber.ROUND_DOWN))}
          />
        </View>
        <NumPad
          height={heightKeyPad}
          heightContainer={heightContainer}
          testContainer="container-key-pad"
          onChange={(key) => setAmount(amount === '0' ? key : amount + key)}
          onDelete={() => setAmount(amount.slice(0, -1) || '0')}
          onClear={() => setAmount('0')}
        />
      </ScrollView>
      <View style={styles.action}>
        <GradientButton
          text={t('staking.stepOne.next')}
          disabled={!isReady}
          onPress={() => push(componentId, 'StakingDetails', { token, address, amount })}
          testID="staking-next-button"
        />
      </View>
    </Container>
  );
}

/**
 * `flexGrow` and `flex` let the amount take up the free height, which pushes the tiles and the
 * number pad down. The button is outside the scroll view, so it stays visible on small screens.
 */
const styles = StyleSheet.create({
  content: { flexGrow: 1 },
  amount: { flex: 1, justifyContent: 'center', marginHorizontal: Spacing.medium },
  tiles: { marginHorizontal: 12 },
  action: { paddingHorizontal: Spacing.medium, paddingBottom: Spacing.medium },
});
