import { Img, Touchable } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { ScreenSize } from '@ui/tokens';
import { useEffect, useRef, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import stakingBanner from '@/assets/pictures/staking-banner.svg';
import { PORTFOLIO_SWIPER } from '@/config/constants';
import { logError } from '@/config/logging';
import type { Banner } from '@/services/cms/records';

interface Props {
  banners: readonly Banner[];
  /** A banner shows only when the wallet has what it advertises. */
  openStakingModal?: () => void;
  openBuyModal?: () => void;
  onOpenLinkOnBrowser?: (url: string, goToPortfolio: boolean, showHeader: boolean) => void;
}

const PAUSE = 5_000;
const HEIGHT = 120;
const PAGE_WIDTH = ScreenSize.width - 16;

/** Turns by itself, round and round. */
export function BannerSwiper({ banners, openStakingModal, openBuyModal, onOpenLinkOnBrowser }: Props) {
  const { activeDot, inactiveDot } = useTheme().common;
  const scroller = useRef<ScrollView>(null);
  const place = useRef(1);
  const [page, setPage] = useState(0);

  const actionOf = ({ name, href }: Banner) => {
    if (name === PORTFOLIO_SWIPER.BUY_CRYPTO) return openBuyModal;
    if (name === PORTFOLIO_SWIPER.STAKING) return openStakingModal;
    return href ? onOpenLinkOnBrowser && (() => onOpenLinkOnBrowser(href, false, false)) : doNothing;
  };
  const shown = banners.flatMap((banner) => {
    const action = actionOf(banner);
    return action ? { ...banner, action } : [];
  });
  const count = shown.length;
  // Before the first one stands the last, and behind the last the first: whoever gets there is moved to the real one.
  const pages = count > 1 ? [...shown.slice(-1), ...shown, ...shown.slice(0, 1)] : shown;

  const moveTo = (target: number, animated: boolean) =>
    scroller.current?.scrollTo({ x: target * PAGE_WIDTH, animated });

  useEffect(() => {
    if (count < 2) return;
    const timer = setInterval(() => moveTo(place.current + 1, true), PAUSE);
    return () => clearInterval(timer);
  }, [count]);

  function follow(offset: number) {
    const exact = offset / PAGE_WIDTH;
    place.current = Math.round(exact);
    setPage((place.current - 1 + count) % count);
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
        onScroll={({ nativeEvent }) => count > 1 && follow(nativeEvent.contentOffset.x)}
      >
        {pages.map((banner, index) => {
          const isDouble = count > 1 && (index === 0 || index === count + 1);
          return (
            <Touchable
              // biome-ignore lint/suspicious/noArrayIndexKey: the places stay, and two of them show the same banner.
              key={index}
              aria-label={banner.name}
              aria-hidden={isDouble}
              tabIndex={isDouble ? -1 : 0}
              onPress={() => press(banner.action)}
              style={styles.page}
            >
              <Img source={banner.image || stakingBanner} contentFit="cover" style={styles.picture} />
            </Touchable>
          );
        })}
      </ScrollView>
      {count > 1 && (
        <View style={styles.dots}>
          {shown.map(({ name, image }, index) => (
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

const doNothing = () => {};

function press(action: () => void) {
  try {
    action();
  } catch (error) {
    logError('pe_handle_banner_press', error);
  }
}

const styles = StyleSheet.create({
  /** Wider than the list around it, which keeps 16 from the edges. */
  swiper: { marginHorizontal: -8, marginBottom: 24 },
  page: { width: PAGE_WIDTH, height: HEIGHT, alignItems: 'center', overflow: 'hidden' },
  picture: { width: ScreenSize.width - 20, height: HEIGHT, borderRadius: 8 },
  dots: { position: 'absolute', top: 130, right: 16, flexDirection: 'row', gap: 4 },
  dot: { width: 4, height: 4, borderRadius: 2 },
});
