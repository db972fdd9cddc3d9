/** News feed: the recommended articles, then all articles, newest first. */
import { SyncButton, ThemedRefreshControl } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { Container, Divisory, Empty, Row, Text, Touchable } from '@ui/kit';
import { LoadMoreButton } from '@ui/lists';
import { useRef } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import type { NewsArticle } from '@/services/cms/records';
import { CoinSelectorList } from '../shared/CoinSelectorList';
import { RetryError } from '../shared/RetryError';
import { ItemTitle, PublicationDate, Thumbnail, TokenLabel } from './articleParts';
import { FeaturedList } from './FeaturedList';
import { type Activity, useNews } from './useNews';

/**
 * Used for recommended and ordinary articles alike. The article's fields become the props of the
 * screen that opens.
 */
const openArticle = (article: NewsArticle) => open('article', article);

/**
 * Draws what `useNews` supplies and reports the user's actions back through `load` and
 * `selectAsset`. `activity` names the kind of loading in progress, so that only the matching
 * indicator is shown, and is null when nothing is being loaded.
 */
export default function Feed({ componentId }: ScreenProps) {
  const list = useRef<FlatList>(null);
  const strip = useRef<FlatList>(null);
  const { assetList, newsList, featuredList, hasNextPage, fetchError, activity, selectedAsset, selectAsset, load } =
    useNews(componentId, (begun: Activity) => {
      // The cards scroll sideways, so a pull to refresh can begin while they are at any position,
      // and they are reset for that too. They aren't mounted while there are no recommended
      // articles, hence the optional call.
      strip.current?.scrollToOffset({ offset: 0, animated: false });
      // After a pull to refresh, the list is at its start already, so it doesn't have to be scrolled.
      if (begun !== 'refreshing') list.current?.scrollToOffset({ offset: 0, animated: false });
    });

  // Placed above the list if there are no articles and below it otherwise. The two conditions
  // exclude each other, so the message is never shown twice.
  const failure = fetchError && (
    <View style={styles.side}>
      <RetryError loading={activity === 'retrying'} onPress={() => load('retrying')} />
    </View>
  );
  // The token filter disappears only if there are no tokens and loading has failed or ended. The
  // text for an empty list needs both an idle state and no error, so it doesn't claim that there
  // is no news while loading or after a failure. After an error, the button for more articles
  // gives way to the retry message.
  return (
    <Container>
      <NavigationHeader
        title={t('feed.news.title')}
        rightComponent={activity === 'loading' && <SyncButton loading />}
      />
      {/* The space for the token filter is reserved while the tokens are being loaded, so that the news below don't move. */}
      {(assetList.length > 0 || !(fetchError || activity === null)) && (
        <View style={styles.tokens}>
          <CoinSelectorList
            coins={assetList}
            selectedCoin={selectedAsset?.id ?? ''}
            onSelect={(_, id) => selectAsset(id)}
            title={t('feed.news.filterTokens')}
          />
        </View>
      )}
      {newsList.length === 0 && failure}
      <FlatList
        ref={list}
        data={newsList}
        keyExtractor={(_, index) => `news-${index}`}
        refreshControl={
          <ThemedRefreshControl refreshing={activity === 'refreshing'} onRefresh={() => load('refreshing')} />
        }
        showsVerticalScrollIndicator={false}
        ItemSeparatorComponent={Line}
        renderItem={({ item, index }) => (
          <NewsItem article={item} testID={`news-${index}`} onPress={() => openArticle(item)} />
        )}
        ListHeaderComponent={
          featuredList.length > 0 ? (
            <View style={styles.featured}>
              <FeaturedList ref={strip} featuredList={featuredList} onPress={openArticle} />
            </View>
          ) : null
        }
        ListFooterComponent={
          hasNextPage && !fetchError ? (
            <View style={styles.more}>
              <LoadMoreButton isLoading={activity === 'loadingMore'} onPress={() => load('loadingMore')} />
            </View>
          ) : newsList.length > 0 ? (
            <Line />
          ) : null
        }
        ListEmptyComponent={
          activity === null && !fetchError ? (
            <View style={styles.empty}>
              <Empty text={t('feed.news.emptyList')} />
            </View>
          ) : null
        }
      />
      {/* Below the articles, so that they don't move when the message appears. A tap would open another article. */}
      {newsList.length > 0 && failure}
    </Container>
  );
}

interface ItemProps {
  article: NewsArticle;
  testID: string;
  onPress: () => void;
}

/**
 * Sets no distance to its neighbours, because `Line` provides it between the articles.
 */
const NewsItem = ({ article, testID, onPress }: ItemProps) => (
  <Touchable testID={testID} onPress={onPress} style={styles.side}>
    <Thumbnail url={article.thumbnailUrl} />
    <View style={styles.text}>
      <ItemTitle marginBottom={16}>{article.title}</ItemTitle>
      <Row align="center" style={styles.facts}>
        <TokenLabel name={article.tokenName} />
        <PublicationDate date={article.publicationDate} />
      </Row>
      <Text size="button" lineHeight={24} align="justify" color="feed.secondaryText">
        {article.description}
      </Text>
    </View>
  </Touchable>
);

/**
 * `FlatList` draws separators only between items, so the feed also uses this line as the footer
 * after the last article. It is defined outside `Feed` because a component created during
 * rendering would be mounted anew each time.
 */
const Line = () => (
  <View style={styles.line}>
    <Divisory />
  </View>
);

/**
 * The padding of 16 is on the single items through `side`, not on the whole list, so that the
 * recommended cards can scroll up to the edges of the screen.
 */
const styles = StyleSheet.create({
  tokens: { height: 80, marginBottom: 16 },
  side: { paddingHorizontal: 16 },
  featured: { marginBottom: 32 },
  text: { marginTop: 16 },
  facts: { gap: 12, marginBottom: 8 },
  line: { paddingVertical: 32 },
  more: { height: 40, marginVertical: 16 },
  empty: { paddingTop: 32 },
});
