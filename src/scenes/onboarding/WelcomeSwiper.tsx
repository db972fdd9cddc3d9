/*
 * Shows pages side by side in a horizontal scroll view, with dots below that tell which page is
 * visible. The layout event supplies the size of the scroll view, and each page takes this size,
 * so that paging stops at page boundaries. The current page follows from the scroll offset alone:
 * swiping and tapping the dots both move the scroll view, and its scroll event then updates
 * `page`, the label and the colours of the dots.
 */
import { Img, Text, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { theme as modes, Spacing } from '@ui/tokens';
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { isMotionReduced } from '@/platform/motion';

/**
 * Pages after the welcome page, in this order. `picture` is a function that is called with the
 * theme during rendering, so the image follows a change of theme. `title` also serves as the React
 * key of the page and its dot, so it must be unique.
 */
const FEATURES = [
  { picture: modes.security, title: 'welcome.securityTitle', subtitle: 'welcome.securitySubtitle' },
  { picture: modes.vote, title: 'welcome.votesTitle', subtitle: 'welcome.votesSubtitle' },
  { picture: modes.addressBook.feature, title: 'welcome.addressbookTitle', subtitle: 'welcome.addressbookSubtitle' },
  { picture: modes.multipleAccounts, title: 'welcome.multiAccountsTitle', subtitle: 'welcome.multiAccountsSubtitle' },
] as const;

/** Pages that introduce the wallet's features. The user swipes from one to the next. */
export function WelcomeSwiper() {
  const theme = useTheme();
  const scroller = useRef<ScrollView>(null);
  // Zero until the first layout event. A later one, for example after a rotation, resizes the
  // pages.
  const [size, setSize] = useState({ width: 0, height: 0 });
  const [page, setPage] = useState(0);

  const pages = [
    <View key="welcome" testID="welcome-title" style={[styles.page, size]}>
      <Img source={theme.images.peloraLogo} contentFit="contain" width={180} height={60} />
      <Text
        role="heading"
        numberOfLines={1}
        adjustsFontSizeToFit
        size="large"
        align="center"
        style={[styles.text, styles.line]}
      >
        {t('welcome.title')}
      </Text>
      <View testID="welcome-subtitle" style={styles.space} />
      <Text size="small" font="regular" align="center" color="common.quietText">
        {t('welcome.subtitle')}
      </Text>
    </View>,
    ...FEATURES.map(({ picture, title, subtitle }) => (
      <View key={title} style={[styles.page, size]}>
        <Img source={picture({ theme })} contentFit="contain" width={150} height={150} />
        <Text role="heading" size="medium" align="center" style={styles.text}>
          {t(title)}
        </Text>
        <View style={styles.space} />
        <Text size="small" lineHeight={20} font="regular" align="center" color="common.quietText" style={styles.lines}>
          {t(subtitle)}
        </Text>
      </View>
    )),
  ];

  // Doesn't set `page` itself. With a width of 390, index 2 scrolls to 780, and `onScroll` turns
  // 780 / 390 into page 2. With reduced motion, the view jumps there without an animation.
  const scrollTo = (index: number) =>
    scroller.current?.scrollTo({ x: index * size.width, animated: !isMotionReduced() });

  // Rounding switches the dot halfway between two pages: at a width of 390, an offset of 190 is
  // still page 0 and 200 is page 1. On the last of the five pages, the dots lead to (4 + 1) % 5 =
  // 0, back to the welcome page.
  return (
    <View style={styles.swiper}>
      <ScrollView
        ref={scroller}
        tabIndex={0}
        onLayout={({ nativeEvent: { layout } }) => setSize({ width: layout.width, height: layout.height })}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onScroll={({ nativeEvent }) => setPage(Math.round(nativeEvent.contentOffset.x / size.width))}
      >
        {pages}
      </ScrollView>
      {/* A single dot is too small to tap, so all dots together are one button, which opens the next page. */}
      <Touchable
        aria-label={`${t('swap.button.next')}, ${page + 1}/${pages.length}`}
        onPress={() => scrollTo((page + 1) % pages.length)}
        style={styles.dots}
      >
        {pages.map(({ key }, index) => (
          <View
            key={key}
            style={[
              styles.dot,
              { backgroundColor: index === page ? theme.common.activeDot : theme.common.inactiveDot },
            ]}
          />
        ))}
      </Touchable>
    </View>
  );
}

const styles = StyleSheet.create({
  swiper: { flex: 1 },
  page: { alignItems: 'center', justifyContent: 'center', paddingHorizontal: Spacing.medium },
  text: { marginTop: Spacing.large },
  /** Makes the title as wide as the page, so that it shrinks to fit if the letters are large. */
  line: { alignSelf: 'stretch' },
  /** Space for two lines, so that the titles of all pages are at the same height. */
  lines: { minHeight: 40 },
  space: { height: Spacing.small },
  dots: {
    flexDirection: 'row',
    alignItems: 'center',
    alignSelf: 'flex-start',
    gap: 8,
    height: 44,
    paddingHorizontal: Spacing.medium,
  },
  dot: { width: 8, height: 8, borderRadius: 4 },
});
