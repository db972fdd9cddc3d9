/** Row of a TRON representative, with the number of votes from the user's account at the end. */
import { Gradient, Text, Touchable } from '@ui/kit';
import { Colors, useTheme } from '@ui/theme';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { RepresentativeRow } from '@/store/slices/vote';
import { formatNumber } from '@/utils/amounts';

/**
 * `onPress` receives the whole item, so a parent can pass the same function to every row.
 */
interface Props {
  item: RepresentativeRow;
  disabled: boolean;
  onPress: (item: RepresentativeRow) => void;
}

export function VoteItem({ item, disabled, onPress }: Props) {
  // `votes` is the figure under the name, and `votesCount` is the one at the end of the row.
  const { rank, name, votes, votesCount, official } = item;
  // Renamed because `votes` is already taken by the item's own number.
  const { votes: palette } = useTheme();
  // Any count above zero highlights the rank and the number at the end. With 0, the row still
  // shows the number, but in the secondary colour.
  const isChosen = votesCount > 0;
  return (
    <Touchable
      disabled={disabled}
      testID={name === 'CorvaneMe' ? 'super-representative-label' : undefined}
      onPress={() => onPress(item)}
      style={styles.row}
    >
      <View style={[styles.rank, { backgroundColor: isChosen ? Colors.darkModerateBlue : palette.background }]}>
        <Text size="tiny" numberOfLines={1} color={isChosen ? 'white' : 'votes.text'}>
          {`#${rank}`}
        </Text>
      </View>
      <View style={styles.names}>
        <Text size="smaller" numberOfLines={1}>
          {name}
        </Text>
        <Text size="tiny" numberOfLines={1} color="votes.secondaryText">
          {formatNumber(votes)}
        </Text>
      </View>
      {official && (
        <Gradient style={styles.official}>
          <Text size="mediumTiny" color="white">
            {t('votes.official')}
          </Text>
        </Gradient>
      )}
      <Text size="smaller" color={isChosen ? 'common.text' : 'votes.secondaryText'}>
        {formatNumber(votesCount)}
      </Text>
    </Touchable>
  );
}

/**
 * The height is fixed, so it doesn't grow with the content. Rank, name and votes are therefore
 * limited to one line each.
 */
const ROW_HEIGHT = 64;

/**
 * The minimum width of `rank` lets the names line up below each other for short ranks; a longer
 * rank widens its box. `names` takes the remaining width, which pushes the label and the count to
 * the end.
 */
const styles = StyleSheet.create({
  row: { height: ROW_HEIGHT, flexDirection: 'row', alignItems: 'center', gap: 12 },
  rank: { minWidth: 44, paddingVertical: 6, paddingHorizontal: 6, borderRadius: 6, alignItems: 'center' },
  names: { flex: 1, gap: 4 },
  official: { borderRadius: 10, paddingVertical: 3, paddingHorizontal: 8 },
});
