/** The side of the sign card on which the user chooses how long later requests are signed automatically. */
import { Text, Touchable, View } from '@ui/kit';
import { ScrollView, StyleSheet } from 'react-native';
import { useTerms } from '../../base/contexts';
import { ItemWrap, Title } from './parts';

/**
 * Milliseconds, the unit in which `onSelect` gets its duration.
 */
const MINUTE = 60_000;
/**
 * Each `time` must differ from the others, because it is the React key of its row and part of its
 * test ID: 5 * 60_000 gives `sign-duration-300000`. Each `unit` is the last part of a term's key,
 * such as `sign.options.time.hour`, so a new unit needs a term of its own. Singular and plural are
 * separate units, since the count is simply put before the term.
 */
const DURATIONS = [
  { count: 5, unit: 'minutes', time: 5 * MINUTE },
  { count: 10, unit: 'minutes', time: 10 * MINUTE },
  { count: 30, unit: 'minutes', time: 30 * MINUTE },
  { count: 1, unit: 'hour', time: 60 * MINUTE },
  { count: 1, unit: 'day', time: 24 * 60 * MINUTE },
] as const;

/** `onSelect` receives the duration in milliseconds. */
export function AutoSignOptions({ onSelect }: { onSelect: (duration: number) => void }) {
  const { get } = useTerms();
  return (
    <View style={styles.face}>
      <View justify="center" style={styles.header}>
        <Title>{get('sign.options.title')}</Title>
      </View>
      <ScrollView contentContainerStyle={styles.list}>
        {DURATIONS.map(({ count, unit, time }) => (
          <Touchable key={time} onPress={() => onSelect(time)} testID={`sign-duration-${time}`}>
            <ItemWrap align="center" style={styles.row}>
              <Text color="browser.sign.listItem.value" style={styles.text}>
                {`${count} ${get(`sign.options.time.${unit}`)}`}
              </Text>
            </ItemWrap>
          </Touchable>
        ))}
      </ScrollView>
    </View>
  );
}

const styles = StyleSheet.create({
  face: { flexShrink: 1 },
  header: { height: 40, marginBottom: 12 },
  list: { gap: 8 },
  row: { height: 56 },
  text: { fontSize: 12 },
});
