import { Divisory, Text, Touchable } from '@ui/kit';
import { TokenItem } from '@ui/lists';
import { type ComponentProps, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { RowsList } from '@/platform/RowsList';
import { assetSectionByFamily } from '@/store/assetOrder';
import type { PortfolioRow } from '@/store/assetRows';
import { AssetRow } from '../shared/AssetRow';
import { GradientArrow } from '../shared/GradientArrow';

interface Section {
  title: string;
  isOpen: boolean;
}

/**
 * A row of the list: the heading of a section, or a token if `row` is set. `top` is its vertical position in pixels.
 */
type Entry = { section: Section; top: number; row?: PortfolioRow; index?: number };

type ListProps = Omit<ComponentProps<typeof RowsList<Entry>>, 'data' | 'renderItem' | 'getItemLayout'>;

interface Props extends ListProps {
  tokenList: readonly PortfolioRow[];
  amountVisible: boolean;
  onPress: (row: PortfolioRow) => void;
}

/**
 * Lists the tokens in a section for each chain. Pressing a heading collapses or expands its section.
 *
 * Content above the tokens must be passed as `ListHeaderComponent`, so that everything scrolls together. Inside another
 * scroll view, the list would render all rows at once.
 */
export function TokenSectionsByFamily({ tokenList, amountVisible, onPress, ...list }: Props) {
  const [closed, setClosed] = useState<{ ids: string; titles: readonly string[] }>();
  // When a token appears or disappears, all sections are expanded again. A refresh that only changes amounts expands
  // nothing. Otherwise, rows would move every minute, and a tap at that moment would open another token.
  const ids = tokenList
    .map(({ id }) => id)
    .sort()
    .join();
  const closedTitles = closed?.ids === ids ? closed.titles : [];
  const { entries, height } = entriesOf(tokenList, closedTitles);
  const toggle = ({ title, isOpen }: Section) =>
    setClosed({
      ids,
      titles: isOpen ? [...closedTitles, title] : closedTitles.filter((other) => other !== title),
    });

  return (
    <RowsList
      {...list}
      data={entries}
      getItemLayout={(_, index) => ({
        index,
        offset: entries[index]?.top ?? height,
        length: entries[index]?.row ? TokenItem.ITEM_HEIGHT : HEADER,
      })}
      keyExtractor={({ section, row, index }) => (row ? `${row.id}-${index}` : section.title)}
      renderItem={({ item: { section, row, index } }) =>
        row ? (
          <AssetRow
            item={row}
            amountVisible={amountVisible}
            onPress={() => onPress(row)}
            testID={`home-tokenItem-${section.title}-${index}`}
          />
        ) : (
          <SectionHeader section={section} onPress={() => toggle(section)} />
        )
      }
    />
  );
}

/** Height of a section heading in pixels, including the dividing line above the heading. */
const HEADER = 57;

/** Returns the headings and the tokens of the expanded sections, and the height of all of them together. */
function entriesOf(tokenList: Props['tokenList'], closedTitles: readonly string[]) {
  let height = 0;
  const place = (ownHeight: number) => {
    height += ownHeight;
    return height - ownHeight;
  };
  const entries = assetSectionByFamily(tokenList).flatMap(({ title, data }): Entry[] => {
    const section = { title, isOpen: !closedTitles.includes(title) };
    const rows = section.isOpen ? data : [];
    return [
      { section, top: place(HEADER) },
      ...rows.map((row, index) => ({ section, row, index, top: place(TokenItem.ITEM_HEIGHT) })),
    ];
  });
  return { entries, height };
}

const SectionHeader = ({ section, onPress }: { section: Section; onPress: () => void }) => (
  <View>
    <Divisory borderColor="common.divisoryTwo" />
    <Touchable aria-expanded={section.isOpen} onPress={onPress} style={styles.header}>
      <Text size="small" color="common.quietText" numberOfLines={1}>
        {section.title}
      </Text>
      <View style={styles.arrow}>
        <GradientArrow isUp={section.isOpen} size={17} />
      </View>
    </Touchable>
  </View>
);

const styles = StyleSheet.create({
  header: { height: 56, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  arrow: { width: 20, height: 20, alignItems: 'center', justifyContent: 'center' },
});
