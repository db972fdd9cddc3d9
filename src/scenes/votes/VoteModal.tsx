/** Dialog in which the user enters how many votes a representative gets. */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Gradient, SafeAreaView, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { Spacing } from '@ui/tokens';
import { useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { Modal } from '@/platform/navigation/Modal';
import { formatNumber } from '@/utils/amounts';
import { shortenUrl } from '@/utils/texts';

/**
 * Each pair holds a button's label and the number of votes it adds. The label also serves as React
 * key and as part of the test id, so no label may occur twice. Four buttons fill a row, so the
 * twelve pairs make three rows. The filter on `LARGE` removes exactly the last four, which leaves
 * two full rows and no gap.
 */
const KEYS = [
  ['1', 1],
  ['5', 5],
  ['10', 10],
  ['25', 25],
  ['50', 50],
  ['100', 100],
  ['500', 500],
  ['1000', 1000],
  ['10k', 10_000],
  ['100k', 100_000],
  ['500k', 500_000],
  ['1m', 1_000_000],
] as const;

/** If the account has frozen fewer TRX than this, the buttons that add this many votes or more are hidden. */
const LARGE = 10_000;

interface Props {
  candidateUrl: string;
  /** Votes that the representative has from this account now. */
  currentVoteCount: number;
  /**
   * Maximum number of votes that the representative can get from this account: all votes that aren't given to others.
   */
  available: number;
  /**
   * Decides just which buttons appear. The limit for the votes is `available`, and `VotesScreen`
   * rounds only that one down, so this number can have a fraction.
   */
  totalFrozen: number;
  /**
   * Receives the representative's new total, not the difference from `currentVoteCount`. After a
   * tap on the clear button the total can be 0.
   */
  acceptCurrentVote: (count: number) => void;
  /**
   * Called by the header's back button and by the modal's own close request. The entered number is
   * then lost, because it exists only in this dialog's state.
   */
  closeModal: () => void;
}

/**
 * Keeps the entered number to itself until the user taps the button that sets it. It starts from
 * the current votes, so the keys add to them. With 30 current votes and 100 available, 70 remain;
 * +50 makes 80 and leaves 20; a tap on +25 then changes nothing but shows the message.
 */
export function VoteModal({
  candidateUrl,
  currentVoteCount,
  available,
  totalFrozen,
  acceptCurrentVote,
  closeModal,
}: Props) {
  // React uses the initial value at mounting only. `VotesScreen` removes the dialog when no
  // representative is chosen, so the next one starts with its own count.
  const [amountToVote, setAmountToVote] = useState(currentVoteCount);
  const [notEnoughTrx, setNotEnoughTrx] = useState(false);
  // Can't go below 0, even if the account has given more votes than its frozen TRX now allow. With
  // 40 votes and 30 available this is 0 instead of -10, which dims every key.
  const totalRemaining = Math.max(0, available - amountToVote);

  // Sets the whole number, not a difference, and removes the message of an earlier refused tap.
  function vote(amount: number) {
    setAmountToVote(amount);
    setNotEnoughTrx(false);
  }
  // Refuses a value that is too large instead of adding what is left. With 10 remaining, +10 is
  // accepted and leaves 0, while +25 keeps the number as it is.
  const add = (value: number) => (value > totalRemaining ? setNotEnoughTrx(true) : vote(amountToVote + value));

  return (
    <Modal aria-label={t('votes.title')} animationType="slide" onRequestClose={closeModal}>
      <SafeAreaView>
        <NavigationHeader
          // The standard title would begin with a capital letter, which is wrong for a web address.
          titleComponent={
            <Text role="heading" size="average" numberOfLines={1} style={styles.title}>
              {shortenUrl(candidateUrl)}
            </Text>
          }
          onBack={closeModal}
        />
        <ScrollView contentContainerStyle={styles.content}>
          <View style={styles.amounts}>
            <Text size="xsmall" color="votes.secondaryText">
              {t('votes.voteModal.title')}
            </Text>
            <Text size="large" numberOfLines={1} adjustsFontSizeToFit testID="vote-amount">
              {formatNumber(amountToVote)}
            </Text>
            <Text size="xsmall" color="votes.secondaryText">
              {`${t('votes.voteModal.votesRemaining')}: ${formatNumber(totalRemaining)}`}
            </Text>
          </View>
          <View style={styles.keys}>
            {KEYS.filter(([, value]) => totalFrozen >= LARGE || value < LARGE).map(([name, value]) => (
              <View key={name} style={styles.quarter}>
                <OptionVote
                  text={`+${name}`}
                  isDim={value > totalRemaining}
                  onPress={() => add(value)}
                  testID={`vote-button-${name}`}
                />
              </View>
            ))}
            <View style={styles.half}>
              <OptionVote
                text={t('votes.voteModal.clear')}
                disabled={amountToVote === 0}
                onPress={() => vote(0)}
                testID="vote-clear-button"
              />
            </View>
            <View style={styles.half}>
              <OptionVote
                isFilled
                text={t('votes.voteModal.allIn')}
                disabled={totalRemaining === 0}
                onPress={() => vote(available)}
                testID="vote-all-in-button"
              />
            </View>
          </View>
          <GradientButton
            text={t('votes.voteModal.setVote')}
            onPress={() => acceptCurrentVote(amountToVote)}
            testID="set-vote-button"
          />
          {notEnoughTrx && (
            <Text role="alert" size="xsmall" align="center">
              {t('votes.voteModal.moreVotes')}
            </Text>
          )}
        </ScrollView>
      </SafeAreaView>
    </Modal>
  );
}

interface OptionVoteProps {
  text: string;
  onPress: () => void;
  /**
   * Leaves out the inner background, so the gradient fills the whole button instead of just its
   * edge.
   */
  isFilled?: boolean;
  disabled?: boolean;
  /** If true, the button looks disabled. Tapping it still shows why the votes can't be added. */
  isDim?: boolean;
  testID: string;
}

/**
 * A gradient can't be used as a border colour, so the outline is a gradient box with 1.5 of
 * padding, mostly covered by an inner box in the theme's background colour. The inner radius is
 * the outer one less the padding, 8 - 1.5 = 6.5, which keeps the edge equally wide at the corners.
 */
function OptionVote({ text, onPress, isFilled = false, disabled = false, isDim = false, testID }: OptionVoteProps) {
  const { background } = useTheme().common;
  return (
    <Touchable disabled={disabled} onPress={onPress} testID={testID} style={{ opacity: isDim || disabled ? 0.6 : 1 }}>
      <Gradient style={styles.ring}>
        <View style={[styles.option, !isFilled && { backgroundColor: background }]}>
          <Text size="smaller" numberOfLines={1} color={isFilled ? 'white' : 'votes.outlineButtonText'}>
            {text}
          </Text>
        </View>
      </Gradient>
    </Touchable>
  );
}

/**
 * Each cell has half of this as padding, so neighbours are 4 + 4 = 8 apart, and the negative
 * margin of the container cancels the outer 4. A `gap` wouldn't work here: four cells of 25% plus
 * three gaps are wider than the row, and the fourth would wrap.
 */
const GAP = 8;

const styles = StyleSheet.create({
  title: { flexShrink: 1 },
  content: { flexGrow: 1, padding: Spacing.medium, gap: Spacing.big },
  amounts: { alignItems: 'center', gap: 12 },
  keys: { flexDirection: 'row', flexWrap: 'wrap', margin: -GAP / 2 },
  quarter: { width: '25%', padding: GAP / 2 },
  half: { width: '50%', padding: GAP / 2 },
  ring: { borderRadius: 8, padding: 1.5 },
  option: { height: 45, borderRadius: 6.5, alignItems: 'center', justifyContent: 'center' },
});
