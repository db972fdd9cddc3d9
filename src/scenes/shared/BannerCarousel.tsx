/*
 * Shows banners in a `CardCarousel` and remembers the selected one by its image instead of its
 * index. The index is looked up on each render, so the selection follows the banner if `data` is
 * reordered. Images also serve as keys, so each must occur once in `data`.
 */
import { Touchable } from '@ui/kit';
import FallbackImage from '@ui/kit/FallbackImage';
import { Spacing } from '@ui/tokens';
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { logError } from '@/config/logging';
import type { Banner } from '@/services/cms/records';
import { onOpenLinkOnBrowser } from '@/store/openers';
import { bannerName } from './bannerName';
import { CardCarousel } from './CardCarousel';

const HEIGHT = 184;

/** Swipeable banners. Pressing a banner opens its link, if it has one. */
export function BannerCarousel({ data }: { data: readonly Banner[] }) {
  // Undefined if `data` is empty at first. If the image isn't found later, `findIndex` returns -1
  // and `Math.max` turns it into 0, the first banner.
  const [current, setCurrent] = useState(data[0]?.image);
  // A link that fails to open is logged, and the user sees no message from here.
  const open = (href: string) => onOpenLinkOnBrowser(href).catch((error) => logError('pe_handle_banner_press', error));
  return (
    <View style={styles.carousel}>
      <CardCarousel
        data={data}
        keyOf={({ image }) => image}
        nameOf={bannerName}
        height={HEIGHT}
        current={Math.max(
          0,
          data.findIndex(({ image }) => image === current),
        )}
        onSettle={({ image }) => setCurrent(image)}
        renderItem={(banner) => (
          <Touchable
            role={banner.href ? 'link' : 'img'}
            aria-label={bannerName(banner)}
            disabled={!banner.href}
            onPress={() => open(banner.href)}
            style={styles.banner}
          >
            <FallbackImage
              source={banner.image}
              errorImage={null}
              resizeMode="cover"
              width="100%"
              height={HEIGHT}
              borderRadius={8}
            />
          </Touchable>
        )}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  carousel: { marginVertical: Spacing.medium },
  banner: { flex: 1, marginHorizontal: 4 },
});
