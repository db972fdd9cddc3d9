/** Shows a news article. The user can change the size of its text. */
import { NavigationHeader } from '@ui/header';
import { Container, CVIcon, Row, Touchable, View } from '@ui/kit';
import FallbackImage from '@ui/kit/FallbackImage';
import { FontSize, Spacing } from '@ui/tokens';
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { showToast, TOAST_LONG } from '@/platform/toast';
import type { NewsArticle } from '@/services/cms/records';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { isUrl, parseUrl } from '@/utils/texts';
import { Author, ItemTitle, PublicationDate, Thumbnail, TokenLabel } from './articleParts';
import { MessageHtml } from './MessageHtml';

/**
 * The article's fields arrive as props of the screen, because the feed opens it with the whole
 * article object. So nothing has to be loaded here.
 */
export default function Article({
  thumbnailUrl,
  title,
  message,
  author,
  authorSiteUrl,
  authorImgUrl,
  publicationDate,
  tokenName,
  goBack,
}: NewsArticle & ScreenProps) {
  // Size and line height are kept together because `MessageHtml` receives both. They last as long
  // as the screen is mounted, so a newly opened article starts with these values again.
  const [textSize, setTextSize] = useState<{ fontSize: number; lineHeight: number }>({
    fontSize: FontSize.button,
    lineHeight: Spacing.big,
  });

  // Makes the text one unit larger. The limit is checked against the current size, so
  // `FontSize.huge` itself can be reached but not exceeded. Up to `FontSize.medium` the line
  // height stays as it is. Above that it is the new size plus 5, so a step to 21, for example,
  // would give 26.
  function enlarge() {
    const fontSize = textSize.fontSize + 1;
    if (textSize.fontSize >= FontSize.huge) return;
    setTextSize({ fontSize, lineHeight: fontSize > FontSize.medium ? fontSize + 5 : textSize.lineHeight });
  }
  // Makes the text one unit smaller, down to `FontSize.micro`. The line height is kept while the
  // new size is still medium or larger, and is set to `Spacing.big` below that.
  function shrink() {
    const fontSize = textSize.fontSize - 1;
    if (textSize.fontSize <= FontSize.micro) return;
    setTextSize({ fontSize, lineHeight: fontSize < FontSize.medium ? Spacing.big : textSize.lineHeight });
  }

  const refuse = () => showToast(t('feed.error.url'), { duration: TOAST_LONG });
  // A link that can't be opened ends in the toast, so neither `openAuthorSite` nor `MessageHtml`
  // has to handle a rejected promise.
  const openLink = (url: string) => onOpenLinkOnBrowser(url, false, false).catch(refuse);
  function openAuthorSite() {
    const url = parseUrl(authorSiteUrl);
    // The scheme is tested in addition to `isUrl`, so that only web pages reach the browser. A
    // result that starts with `mailto:`, for example, leads to the toast.
    if (isUrl(url) && /^https?:/.test(url)) void openLink(url);
    else refuse();
  }

  return (
    <Container>
      <NavigationHeader
        title={t('feed.article')}
        rightComponent={<FontSizeComponent onDecreaseFontSize={shrink} onIncreaseFontSize={enlarge} />}
        onBack={goBack}
      />
      <ScrollView contentContainerStyle={styles.content}>
        <Thumbnail url={thumbnailUrl} />
        <View style={styles.title}>
          <ItemTitle numberOfLines={6} marginBottom={20}>
            {title}
          </ItemTitle>
        </View>
        <Row align="center" style={styles.authorRow}>
          <Touchable role="link" testID="article-author" hitSlop={6} onPress={openAuthorSite} style={styles.author}>
            <AuthorImage imgUrl={authorImgUrl} />
            <View flex={1}>
              <Author>{author}</Author>
              <Author>{authorSiteUrl}</Author>
            </View>
          </Touchable>
          <Row align="center" justify="flex-end" style={styles.facts}>
            <TokenLabel name={tokenName} />
            <PublicationDate date={publicationDate} />
          </Row>
        </Row>
        <MessageHtml message={message} {...textSize} onOpenLink={openLink} />
      </ScrollView>
    </Container>
  );
}

interface FontSizeProps {
  onDecreaseFontSize: () => void;
  onIncreaseFontSize: () => void;
}

/**
 * Holds no state. The buttons stay enabled at the smallest and the largest size, where `shrink`
 * and `enlarge` ignore the press.
 */
const FontSizeComponent = ({ onDecreaseFontSize, onIncreaseFontSize }: FontSizeProps) => (
  <Row align="center" style={styles.sizes}>
    <Touchable aria-label={t('feed.smallerText')} onPress={onDecreaseFontSize} style={styles.size}>
      <CVIcon name="decreasesfont" size={25} color="common.icon" />
    </Touchable>
    <Touchable aria-label={t('feed.largerText')} onPress={onIncreaseFontSize} style={styles.size}>
      <CVIcon name="enhancefont" size={25} color="common.icon" />
    </Touchable>
    <View width={1} height={24} marginLeft={8} background="common.divisory" />
  </Row>
);

/**
 * Shared by the picture and its placeholder, so that the row looks the same with either. The
 * radius is half the side, which gives a circle.
 */
const AVATAR = { width: 32, height: 32, borderRadius: 16 };

const AuthorImage = ({ imgUrl }: { imgUrl: string }) =>
  imgUrl ? (
    <FallbackImage source={{ uri: imgUrl }} {...AVATAR} resizeMode="cover" />
  ) : (
    <View {...AVATAR} align="center" justify="center" background="feed.defaultImgBg">
      <CVIcon name="user" size={16} color="feed.defaultIcon" />
    </View>
  );

/**
 * `author` and `facts` both have `flex: 1` and therefore share the row equally. On a screen 375
 * wide, 343 remain inside the padding and 335 without the gap, so each gets 167.5. `size` gives
 * the icons of 25 a touch area of 44.
 */
const styles = StyleSheet.create({
  content: { padding: 16 },
  title: { marginTop: 16 },
  authorRow: { paddingBottom: 24, gap: 8 },
  author: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8 },
  facts: { flex: 1, gap: 12 },
  sizes: { height: 45 },
  size: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
});
