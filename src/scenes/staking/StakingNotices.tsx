/*
 * Shows two modal messages of the staking screen: the reason why the account can't stake yet, and
 * a notice that the store asks for. The parent opens and closes the first one through props, while
 * the second follows a flag in the staking slice. Both are drawn by the same component from
 * constant sets of translation keys.
 */
import { AlertModal } from '@ui/feedback';
import { Text } from '@ui/kit';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { showVoteModal } from '@/store/slices/staking';
import { useAppDispatch, useAppSelector } from '@/store/store';

interface Props {
  /**
   * True after the user tapped the stake button while the account can't stake yet. The notice then explains the reason.
   */
  isExplaining: boolean;
  /**
   * Called when the button of the explanation is pressed. The notice keeps no state of its own, so
   * it stays open until the parent sets `isExplaining` to false.
   */
  onExplained: () => void;
  /** True if the account's stake still earns an old rate, which isn't available for new stakes. */
  isOldApr: boolean;
}

export function StakingNotices({ isExplaining, onExplained, isOldApr }: Props) {
  const dispatch = useAppDispatch();
  const isExpired = useAppSelector((state) => state.staking.showCorvaneVotesModal);
  // Anything but an old rate is explained by the unfrozen balance, so a further reason for not
  // being able to stake would need its own case here.
  const explanation = isOldApr ? OLD_APR : UNFROZEN_BALANCE;
  return (
    <>
      <Notice isShown={isExplaining} {...explanation} onPress={onExplained} />
      <Notice isShown={isExpired} {...EXPIRED} onPress={() => dispatch(showVoteModal())} />
    </>
  );
}

/**
 * Holds keys instead of finished texts, because the constants below are created when the module
 * loads, whereas Notice translates them each time it renders.
 */
interface Content {
  title: TextKey;
  paragraphs: readonly TextKey[];
}

const OLD_APR: Content = {
  title: 'staking.withdraw.oldAprTitle',
  paragraphs: ['staking.withdraw.oldAprMessage1', 'staking.withdraw.oldAprMessage2'],
};
const UNFROZEN_BALANCE: Content = {
  title: 'staking.withdraw.hasUnfrozenBalanceTitle',
  paragraphs: ['staking.withdraw.hasUnfozenBalanceMessage1', 'staking.withdraw.hasUnfozenBalanceMessage2'],
};
const EXPIRED: Content = {
  title: 'staking.withdraw.stakingModalTitle',
  paragraphs: ['staking.withdraw.stakingModalText'],
};

/**
 * Each translation key also serves as the React key of its paragraph, so a key must not occur
 * twice in one notice.
 */
const Notice = ({ isShown, title, paragraphs, onPress }: Content & { isShown: boolean; onPress: () => void }) => (
  <AlertModal
    showModal={isShown}
    title={t(title)}
    message={
      <View style={styles.paragraphs}>
        {paragraphs.map((key) => (
          <Text key={key} font="regular" size="smaller" align="center" color="common.quietText">
            {t(key)}
          </Text>
        ))}
      </View>
    }
    buttonText={t('staking.withdraw.explanationAprMessageButton')}
    onPress={onPress}
  />
);

const styles = StyleSheet.create({ paragraphs: { gap: 12 } });
