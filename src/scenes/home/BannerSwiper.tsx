import { Text, Touchable } from '@ui/kit';
import FallbackImage from '@ui/kit/FallbackImage';
import { useTheme } from '@ui/theme';
import { ScreenSize } from '@ui/tokens';
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import stakingBanner from '@/assets/pictures/staking-banner.svg';
import { PORTFOLIO_SWIPER } from '@/config/constants';
import { logError } from '@/config/logging';
import { open } from '@/navigation/open';
import { isMotionReduced } from '@/platform/motion';
import type { Banner } from '@/services/cms/records';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { bannerName } from '../shared/bannerName';

const PAUSE = 5_000;
const HEIGHT = 120;
const PAGE_WIDTH = ScreenSize.width - 16;

function follow({ name, href }: Banner) {
  if (name === PORTFOLIO_SWIPER.BUY_CRYPTO) open('BuyCrypto');
  else if (name === PORTFOLIO_SWIPER.STAKING) open('StakingHome');
  else onOpenLinkOnBrowser(href, false, false).catch((error) => logError('pe_handle_banner_press', error));
}

/**
 * Shows banners in an endless loop. Moves to the next one automatically, unless the user has turned on reduced motion.
 */
export function BannerSwiper({ banners }: { banners: readonly Banner[] }) {
  const { activeDot, inactiveDot } = useTheme().common;
  const scroller = useRef<ScrollView>(null);
  const position = useRef(1);
  const [page, setPage] = useState(0);

  const count = banners.length;
  // For the endless loop, a copy of the last banner comes before the first one, and a copy of the first after the last
  // one. When the user reaches a copy, `settle` jumps to the original.
  const pages = count > 1 ? [...banners.slice(-1), ...banners, ...banners.slice(0, 1)] : banners;

  const moveTo = (target: number, animated: boolean) =>
    scroller.current?.scrollTo({ x: target * PAGE_WIDTH, animated });

  const showNext = useEffectEvent(() => moveTo(position.current + 1, true));
  useEffect(() => {
    if (count < 2 || isMotionReduced()) return;
    const timer = setInterval(() => showNext(), PAUSE);
    return () => clearInterval(timer);
  }, [count]);

  function settle(offset: number) {
    const exact = offset / PAGE_WIDTH;
    position.current = Math.round(exact);
    setPage((position.current - 1 + count) % count);
    if (exact <= 0) moveTo(count, false);
    else if (exact >= count + 1) moveTo(1, false);
  }

  if (count === 0) return null;
  return (
    <View style={styles.swiper}>
      <ScrollView
        ref={scroller}
        horizontal
        pagingEnabled
        showsHorizontalScrollIndicator={false}
        scrollEventThrottle={16}
        onContentSizeChange={() => count > 1 && moveTo(1, false)}
        onScroll={({ nativeEvent }) => count > 1 && settle(nativeEvent.contentOffset.x)}
      >
        {pages.map((banner, index) => {
          const isDouble = count > 1 && (index === 0 || index === count + 1);
          return (
            <Touchable
              // With the index as the key, a tap at the moment when the CMS's banners arrive would open another banner.
              key={`${isDouble ? 'copy' : ''}${banner.name}${banner.image}`}
              aria-label={bannerName(banner)}
              aria-hidden={isDouble}
              tabIndex={isDouble ? -1 : 0}
              onPress={() => follow(banner)}
              style={styles.page}
            >
              <FallbackImage
                source={banner.image || stakingBanner}
                errorImage={null}
                resizeMode="cover"
                width={ScreenSize.width - 20}
                height={HEIGHT}
                borderRadius={8}
              />
              {!banner.image && (
                <View style={styles.caption}>
                  <Text color="white" size="average" lineHeight={24} numberOfLines={3}>
                    {bannerName(banner)}
                  </Text>
                </View>
              )}
            </Touchable>
          );
        })}
      </ScrollView>
      {count > 1 && (
        <View style={styles.dots}>
          {banners.map(({ name, image }, index) => (
            <View
              key={name + image}
              style={[styles.dot, { backgroundColor: index === page ? activeDot : inactiveDot }]}
            />
          ))}
        </View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  /** Extends 8 pixels into the side padding of the list, so that the banners are wider than the rows of the list. */
  swiper: { marginHorizontal: -8, marginBottom: 24 },
  page: { width: PAGE_WIDTH, height: HEIGHT, alignItems: 'center', overflow: 'hidden', borderRadius: 8 },
  /** Covers only the left part of the banner, because the built-in picture shows coins on the right. */
  caption: { position: 'absolute', left: 24, width: '54%', height: '100%', justifyContent: 'center' },
  dots: { position: 'absolute', top: 130, right: 16, flexDirection: 'row', gap: 4 },
  dot: { width: 4, height: 4, borderRadius: 2 },
});
