/** Components that the list of articles and the article screen share. */
import { CVIcon, Text, View } from '@ui/kit';
import FallbackImage from '@ui/kit/FallbackImage';
import { postFormat } from '@ui/lists';
import { useTheme } from '@ui/theme';
import { ScreenSize } from '@ui/tokens';
import { StyleSheet } from 'react-native';
import { useClock } from '../shared/useClock';

/** @public */
export const TOTAL_HORIZONTAL_PADDING = 32;
/**
 * Computed once when the module loads, so sizes derived from it don't change later. On a screen
 * 390 wide it is 390 - 32 = 358.
 */
export const CONTAINER_WIDTH = ScreenSize.width - TOTAL_HORIZONTAL_PADDING;

interface PictureProps {
  url?: string;
  width: number;
  height: number;
  /** Size of the icon that is shown if there is no picture. */
  iconSize: number;
}

/**
 * Both branches fill a box of the same size, so a list keeps its layout whether or not an article
 * has a picture. An empty `url` counts as missing and leads to the icon.
 */
const Picture = ({ url, width, height, iconSize }: PictureProps) => {
  const { thumbBorder, defaultImgBg } = useTheme().feed;
  return url ? (
    <FallbackImage
      source={{ uri: url }}
      width={width}
      height={height}
      borderRadius={RADIUS}
      resizeMode="cover"
      style={{ borderWidth: 1, borderColor: thumbBorder, overflow: 'hidden' }}
    />
  ) : (
    <View
      width={width}
      height={height}
      align="center"
      justify="center"
      borderRadius={RADIUS}
      style={{ backgroundColor: defaultImgBg }}
    >
      <CVIcon name="feed" size={iconSize} color="feed.defaultIcon" />
    </View>
  );
};

/**
 * Declared below `Picture`, which works because `Picture` reads it only when it renders, after the
 * whole module has run.
 */
const RADIUS = 8;
/**
 * The factor keeps the picture's proportions until the caps apply. A container 358 wide gives 358
 * by about 202. One 800 wide would give 451 in height, so both caps apply and the result is 692 by
 * 388.
 */
const THUMB = { width: Math.min(CONTAINER_WIDTH, 692), height: Math.min(0.564 * CONTAINER_WIDTH, 388), iconSize: 50 };
export const FEATURED_WIDTH = 248;
const FEATURED = { width: FEATURED_WIDTH, height: 96, iconSize: 30 };

export const Thumbnail = ({ url }: { url?: string }) => (
  <View align="center">
    <Picture url={url} {...THUMB} />
  </View>
);

export const FeaturedImg = ({ url }: { url?: string }) => <Picture url={url} {...FEATURED} />;

interface TitleProps {
  children: string;
  numberOfLines?: number;
  marginBottom?: number;
}

export const ItemTitle = ({ children, numberOfLines = 3, marginBottom = 8 }: TitleProps) => (
  <Text size="medium" font="light" lineHeight={28} numberOfLines={numberOfLines} marginBottom={marginBottom}>
    {children}
  </Text>
);

export const Author = ({ children }: { children: string }) => (
  <Text size="mediumTiny" weight="500" lineHeight={16} numberOfLines={1}>
    {children}
  </Text>
);

/**
 * An empty `date` skips `postFormat` and yields an empty text, for which nothing is rendered.
 */
export function PublicationDate({ date }: { date: string }) {
  const text = useClock(() => date && postFormat(date));
  return text ? (
    <Text size="mediumTiny" lineHeight={16} color="feed.secondaryText" style={styles.date}>
      {text}
    </Text>
  ) : null;
}

/**
 * An empty name renders nothing. Otherwise the padding and background would still draw an empty
 * coloured label.
 */
export const TokenLabel = ({ name }: { name: string }) =>
  name ? (
    <View paddingX="xaverage" borderRadius={4} background="feed.tokenBg" style={styles.token}>
      <Text size="button" font="bold" lineHeight={24} numberOfLines={1}>
        {name}
      </Text>
    </View>
  ) : null;

/** A token's label shrinks if its name is long. The date beside it is always shown in full. */
const styles = StyleSheet.create({ date: { flexShrink: 0 }, token: { flexShrink: 1 } });
