/**
 * Stars of a token in each category: either the average of all users, or the user's own rating, which can be changed.
 */
import { Row, Text } from '@ui/kit';
import { StarRating } from '@ui/lists';
import { StyleSheet, View } from 'react-native';
import { type TextKey, t } from '@/i18n/translator';
import { snakeToCamelCase } from './rules';

interface Props {
  /** `name` is a category in snake case, such as "team_rating". */
  ratings: readonly { name: string; stars: number }[];
  disabled?: boolean;
  onRating?: (name: string, stars: number) => void;
}

export const RatingList = ({ ratings, disabled = false, onRating }: Props) => (
  <View testID="rateFlatList" style={[styles.list, disabled && styles.apart]}>
    {ratings.map(({ name, stars }) => (
      <Row key={name} align="center" justify="space-between">
        <Text size="smaller">{t(`balance.tokenInfo.${snakeToCamelCase(name)}` as TextKey)}</Text>
        <StarRating
          initialValue={stars}
          disabled={disabled}
          color="balance.tokenInfo.starColor"
          onRating={(rank) => onRating?.(name, rank + 1)}
        />
      </Row>
    ))}
  </View>
);

const styles = StyleSheet.create({ list: { marginBottom: 32 }, apart: { gap: 16 } });
