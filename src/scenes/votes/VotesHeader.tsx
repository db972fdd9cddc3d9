/**
 * Shown above the list of representatives: the network's votes, the account's unused votes and rewards, and the
 * representative of the company behind the wallet.
 */
import { CVIcon, Divisory, Gradient, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { RepresentativeRow, VoteState } from '@/store/slices/vote';
import { formatNumber } from '@/utils/amounts';

/**
 * The figures are picked from the vote state, so `VotesScreen` can spread that state into the
 * component and their types follow the slice.
 */
interface Props extends Pick<VoteState, 'totalVotes' | 'totalRemaining' | 'allowance' | 'peloraVote'> {
  /**
   * Just enables the button. `voting.withdraw` checks the same condition again when it is tapped.
   */
  canWithdraw: boolean;
  /**
   * False while the list loads or refreshes, as for the rows of the list.
   */
  canVote: boolean;
  onWithdraw: () => void;
  onVote: (item: RepresentativeRow) => void;
}

/**
 * Has no state of its own: figures come in as props and taps go out through the callbacks. The
 * card at the end is left out if there is no `peloraVote`. The reward is printed with `String`,
 * not `formatNumber`, so 1.5 appears as 1.5.
 */
export const VotesHeader = ({
  totalVotes,
  totalRemaining,
  allowance,
  peloraVote,
  canWithdraw,
  canVote,
  onWithdraw,
  onVote,
}: Props) => (
  <View style={styles.header}>
    <View style={styles.row}>
      <Figure label={t('votes.totalVotes')} value={formatNumber(totalVotes)} />
      <Figure label={t('votes.votesAvailable')} value={formatNumber(totalRemaining)} />
    </View>
    <Divisory />
    <View style={styles.row}>
      <Figure label={t('votes.rewards').toUpperCase()} value={String(allowance)} />
      <SmallButton
        text={t('votes.withdraw').toUpperCase()}
        disabled={!canWithdraw}
        onPress={onWithdraw}
        testID="withdraw-vote-button"
      />
    </View>
    <View style={styles.note}>
      <CVIcon name="info-ballon" size={16} color="votes.secondaryText" />
      <Text size="tiny" lineHeight={16} color="votes.secondaryText" style={styles.noteText}>
        {t('votes.withdrawDescription')}
      </Text>
    </View>
    {peloraVote && <VoteCard item={peloraVote} disabled={!canVote} onPress={() => onVote(peloraVote)} />}
  </View>
);

/**
 * Takes all free width. Two figures in a row therefore get half each, and one beside a button gets
 * what the button leaves. A long value shrinks to stay on one line.
 */
const Figure = ({ label, value }: { label: string; value: string }) => (
  <View style={styles.figure}>
    <Text size="mediumTiny" letterSpacing={0.6} color="votes.secondaryText">
      {label}
    </Text>
    <Text size="small" numberOfLines={1} adjustsFontSizeToFit>
      {value}
    </Text>
  </View>
);

/**
 * Uses the representative's name as the label of a figure. The number is `votes`, not
 * `votesCount`, from which the dialog starts.
 */
function VoteCard({ item, disabled, onPress }: { item: RepresentativeRow; disabled: boolean; onPress: () => void }) {
  return (
    <View style={[styles.card, { backgroundColor: useTheme().votes.secondaryBackground }]}>
      <Figure label={item.name} value={formatNumber(item.votes)} />
      <SmallButton
        text={t('votes.transactionType').toUpperCase()}
        disabled={disabled}
        onPress={onPress}
        testID="vote-corvane-button"
      />
    </View>
  );
}

interface SmallButtonProps {
  text: string;
  disabled: boolean;
  onPress: () => void;
  testID: string;
}

/**
 * The button is 40 high, and `hitSlop` extends the area that reacts by 3 on each side, to 46. If
 * the button is enabled, `style` is false, which React Native treats as no style.
 */
const SmallButton = ({ text, disabled, onPress, testID }: SmallButtonProps) => (
  <Touchable hitSlop={3} disabled={disabled} onPress={onPress} testID={testID} style={disabled && styles.disabled}>
    <Gradient style={styles.button}>
      <Text font="bold" size="tiny" color="white">
        {text}
      </Text>
    </Gradient>
  </Touchable>
);

/**
 * `noteText` needs its `flex: 1`: without it, the long text wouldn't wrap within the space beside
 * the icon.
 */
const styles = StyleSheet.create({
  header: { gap: Spacing.medium, paddingBottom: Spacing.medium },
  row: { flexDirection: 'row', alignItems: 'center', gap: 16 },
  figure: { flex: 1, gap: 6 },
  note: { flexDirection: 'row', gap: 10 },
  noteText: { flex: 1 },
  card: { flexDirection: 'row', alignItems: 'center', gap: 16, padding: 16, borderRadius: 8 },
  button: { minWidth: 100, height: 40, borderRadius: 8, alignItems: 'center', justifyContent: 'center' },
  disabled: { opacity: 0.6 },
});
