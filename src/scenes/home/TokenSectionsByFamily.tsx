import { Divisory, Text, Touchable } from '@ui/kit';
import { type ComponentProps, useState } from 'react';
import { SectionList, StyleSheet, View } from 'react-native';
import { assetSectionByFamily } from '@/store/assetOrder';
import type { PortfolioRow } from '@/utils/assetRows';
import { GradientIcon } from '../shared/GradientIcon';
import { PortfolioItem } from './PortfolioItem';

type ListProps = Omit<ComponentProps<typeof SectionList<PortfolioRow, Section>>, 'sections'>;

interface Section {
  title: string;
  isOpen: boolean;
}

interface Props extends ListProps {
  tokenList: readonly PortfolioRow[];
  amountVisible: boolean;
  onPress: (row: PortfolioRow) => void;
}

/**
 * The tokens of each chain under a heading that folds them away. It scrolls, together with what `ListHeaderComponent`
 * puts above the tokens, so that only rows in sight are drawn.
 */
export function TokenSectionsByFamily({ tokenList, amountVisible, onPress, ...list }: Props) {
  const [closed, setClosed] = useState<{ tokenList: Props['tokenList']; titles: readonly string[] }>();
  // A fresh list comes with all sections open.
  const closedTitles = closed?.tokenList === tokenList ? closed.titles : [];

  const sections = assetSectionByFamily(tokenList).map(({ title, data }) => {
    const isOpen = !closedTitles.includes(title);
    return { title, isOpen, data: isOpen ? data : [] };
  });
  const toggle = ({ title, isOpen }: Section) =>
    setClosed({
      tokenList,
      titles: isOpen ? [...closedTitles, title] : closedTitles.filter((other) => other !== title),
    });

  return (
    <SectionList
      {...list}
      sections={sections}
      stickySectionHeadersEnabled={false}
      keyExtractor={({ id }, index) => `${id}-${index}`}
      renderSectionHeader={({ section }) => <SectionHeader section={section} onPress={() => toggle(section)} />}
      renderItem={({ item, index, section }) => (
        <PortfolioItem
          item={item}
          amountVisible={amountVisible}
          onPress={onPress}
          testID={`home-tokenItem-${section.title}-${index}`}
        />
      )}
    />
  );
}

const SectionHeader = ({ section, onPress }: { section: Section; onPress: () => void }) => (
  <View>
    <Divisory borderColor="common.divisoryTwo" />
    <Touchable aria-expanded={section.isOpen} onPress={onPress} style={styles.header}>
      <Text size="small" color="common.quietText">
        {section.title}
      </Text>
      <View style={styles.arrow}>
        <GradientIcon name={section.isOpen ? 'gradient-arrow-up' : 'gradient-arrow'} size={17} />
      </View>
    </Touchable>
  </View>
);

const styles = StyleSheet.create({
  header: { height: 56, flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  arrow: { width: 20, height: 20, alignItems: 'center', justifyContent: 'center' },
});
