/*
 * Renders one chip per entry in a horizontal row and hands presses straight to the parent's
 * `onSelect`. Each chip gets the selected `family` along with its own value, and the parent has to
 * pass the new `family` back in for the selection to move.
 */
import { ChipSelectorItem } from '@ui/lists';
import { tickerOf } from '@wallet-sdk/coins';
import { ScrollView, StyleSheet } from 'react-native';
import type { FamilyFilter } from '@/config/coins';

export interface FamilyEntry {
  /**
   * Also the React key of the chip, so it must be unique within the list.
   */
  family: FamilyFilter;
  abbr: string;
}

interface Props {
  family: FamilyFilter;
  familyAssets: readonly FamilyEntry[];
  onSelect: (family: FamilyFilter) => void;
}

/**
 * The ticker takes precedence. `abbr` is only used if `tickerOf` returns null or undefined.
 */
const labelOf = ({ family, abbr }: FamilyEntry) => tickerOf(family) ?? abbr;

/** Row of buttons for choosing a chain. */
export const SelectFamilyList = ({ family, familyAssets, onSelect }: Props) => (
  <ScrollView
    horizontal
    role="tablist"
    showsHorizontalScrollIndicator={false}
    keyboardShouldPersistTaps="always"
    keyboardDismissMode="on-drag"
    style={styles.list}
    contentContainerStyle={styles.chips}
  >
    {familyAssets.map((entry) => (
      <ChipSelectorItem
        key={entry.family}
        item={{ label: labelOf(entry), value: entry.family }}
        selected={family}
        onPress={onSelect}
        width="auto"
        radius={16}
        unselectedColor="common.quietText"
      />
    ))}
  </ScrollView>
);

const styles = StyleSheet.create({
  // The negative margins make up for the invisible touch area around each button.
  list: { flexGrow: 0, flexShrink: 0, marginTop: -3, marginBottom: -11 },
  chips: { gap: 8, paddingHorizontal: 16 },
});
