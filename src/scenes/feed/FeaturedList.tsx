/** Horizontal list of the articles that the editors recommend. */
import { Text, Touchable } from '@ui/kit';
import type { Ref } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { FeaturedArticle } from '@/services/cms/records';
import { capitalizeFirstLetter } from '@/utils/texts';
import { Author, FEATURED_WIDTH, FeaturedImg, ItemTitle, PublicationDate } from './articleParts';

interface Props {
  /**
   * Passed as an ordinary prop and handed to the inner list, so that the feed can scroll the cards
   * back to the first one.
   */
  ref: Ref<FlatList>;
  featuredList: readonly FeaturedArticle[];
  onPress: (article: FeaturedArticle) => void;
}

/**
 * Keys and test IDs are made from the position, so they stay unique even if an article occurs
 * twice. When the list changes, the card at a position is updated with the new article instead of
 * being replaced.
 */
export const FeaturedList = ({ ref, featuredList, onPress }: Props) => (
  <View style={styles.block}>
    <Text role="heading" font="bold" size="average" lineHeight={24} style={styles.title}>
      {capitalizeFirstLetter(t('feed.news.featured'))}
    </Text>
    <FlatList
      ref={ref}
      horizontal
      data={featuredList}
      keyExtractor={(_, index) => `featured-${index}`}
      showsHorizontalScrollIndicator={false}
      contentContainerStyle={styles.cards}
      renderItem={({ item, index }) => (
        <Touchable testID={`featured-${index}`} onPress={() => onPress(item)} style={styles.card}>
          <FeaturedImg url={item.thumbnailFeaturedUrl} />
          <View style={styles.text}>
            <ItemTitle>{item.title}</ItemTitle>
            <View style={styles.origin}>
              <Author>{item.author}</Author>
              <PublicationDate date={item.publicationDate} />
            </View>
          </View>
        </Touchable>
      )}
    />
  </View>
);

/**
 * `cards` has the same side padding as the title's margin, so the first card lines up with the
 * heading. `text` has to grow into the card's free height, because otherwise the automatic margin
 * of `origin` would have no space to take up.
 */
const styles = StyleSheet.create({
  block: { paddingTop: 16, paddingBottom: 24 },
  title: { marginBottom: 16, marginHorizontal: 16 },
  cards: { gap: 32, paddingHorizontal: 16 },
  card: { width: FEATURED_WIDTH, flexGrow: 1 },
  text: { flexGrow: 1, marginTop: 16 },
  /**
   * Moves author and date to the bottom of the card, so that they are in line on all cards even if some titles are
   * longer.
   */
  origin: { marginTop: 'auto' },
});
