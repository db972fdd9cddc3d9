import { ChipSelectorItem } from '@ui/lists';
import { COIN } from '@wallet-sdk/coins';
import { ScrollView, StyleSheet } from 'react-native';

export interface FamilyEntry {
  /** 0 for all chains. */
  family: number;
  abbr: string;
}

interface Props {
  family: number;
  familyAssets: readonly FamilyEntry[];
  onSelect: (family: number) => void;
}

const labelOf = ({ family, abbr }: FamilyEntry) => Object.entries(COIN).find(([, id]) => id === family)?.[0] ?? abbr;

/** A row of chips, one for each chain. */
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
        width={75}
        radius={16}
        unselectedColor="common.quietText"
      />
    ))}
  </ScrollView>
);

const styles = StyleSheet.create({
  // The chips bring room for touches along.
  list: { flexGrow: 0, flexShrink: 0, marginTop: -3, marginBottom: -11 },
  chips: { gap: 16, paddingHorizontal: 16 },
});
