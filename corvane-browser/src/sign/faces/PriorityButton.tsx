/*
 * Draws one fee as a radio button, with its title above the amount. The button keeps no state: the
 * parent decides through `isSelected` which one is marked, and a press only calls `onPress`. In
 * this document, `Fees` renders three of them in a radio group.
 */
import { Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { StyleSheet } from 'react-native';

interface Props {
  title: string;
  /** The fee in ETH. */
  value: string;
  onPress: () => void;
  isSelected: boolean;
  testID: string;
}

/** A button for one of the fees that the user can choose. */
export function PriorityButton({ title, value, onPress, isSelected, testID }: Props) {
  const { listItem, priorityButton } = useTheme().browser.sign;
  return (
    <Touchable
      role="radio"
      aria-checked={isSelected}
      onPress={onPress}
      testID={testID}
      style={[
        styles.button,
        { backgroundColor: listItem.background, borderColor: isSelected ? priorityButton.border : listItem.background },
      ]}
    >
      <Text color="browser.sign.listItem.value" numberOfLines={1} adjustsFontSizeToFit style={styles.title}>
        {title}
      </Text>
      <Text color="browser.sign.listItem.title" numberOfLines={1} adjustsFontSizeToFit style={styles.value}>
        {`${value} ETH`}
      </Text>
    </Touchable>
  );
}

/**
 * Three buttons of 0.322 fill 96.6% of the row, and the parent's `space-between` turns the rest
 * into two gaps. The border is 1 wide even when unselected, so selecting a button doesn't change
 * its size.
 */
const styles = StyleSheet.create({
  button: {
    flex: 0.322,
    minHeight: 54,
    borderRadius: 8,
    borderWidth: 1,
    alignItems: 'center',
    justifyContent: 'center',
    paddingHorizontal: 4,
  },
  title: { fontSize: 12, lineHeight: 18, fontWeight: '500' },
  value: { fontSize: 10, lineHeight: 16 },
});
