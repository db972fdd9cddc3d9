import { Text } from '@ui/kit';
import FallbackImage, { peloraDefaultIcon } from '@ui/kit/FallbackImage';
import { type ComponentType, useEffect, useState } from 'react';
import { Animated, Easing, Image, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';
import { useTheme } from '../base/contexts';

/** An address, or a picture of the app's own. */
export type SitePicture = string | number | null;

interface Props {
  /** In the order in which the page named them. */
  images?: readonly SitePicture[];
  favicons?: readonly (string | null)[];
  /** Draws the chosen picture, in the caller's size. */
  ImageComponent?: ComponentType<PictureProps>;
  /** A tab without a picture shows its title, or its place. */
  isTab?: boolean;
  title?: string;
  index?: number;
  SpanComponent?: ComponentType<{ children: string }>;
}

interface PictureProps {
  source: string | number;
}

/** What draws a site's picture in a size. */
export const pictureOf =
  (width: number, height = width) =>
  ({ source }: PictureProps) => (
    <FallbackImage source={source} width={width} height={height} borderRadius={8} resizeMode="cover" />
  );

const SIZE = 50;
const SquarePicture = pictureOf(SIZE);
const Label = ({ children }: { children: string }) => (
  <Text size="tiny" numberOfLines={3}>
    {children}
  </Text>
);

const widthOf = (url: string) =>
  new Promise<number>((resolve, reject) => Image.getSize(url, (width) => resolve(width), reject));

async function widest(icons: readonly string[]): Promise<SitePicture> {
  const widths = await Promise.all(icons.map(widthOf));
  return icons[widths.indexOf(Math.max(...widths))] ?? null;
}

/** The site's first picture. One that moves or is drawn stands back behind an icon: the widest of several. */
export function choosePicture(images: readonly SitePicture[], favicons: readonly (string | null)[]) {
  const [image = null] = images;
  const icons = favicons.flatMap((icon) => icon ?? []);
  if (typeof image === 'number' || (image && !/\.(gif|svg)$/.test(image))) return image;
  return icons.length > 1 ? { widestOf: icons } : (icons[0] ?? image);
}

/** Undefined until it is known. */
function usePicture(images: readonly SitePicture[], favicons: readonly (string | null)[]) {
  const [measured, setMeasured] = useState<{ picture: SitePicture; of: string }>();
  const choice = choosePicture(images, favicons);
  const icons = typeof choice === 'object' && choice ? choice.widestOf : [];
  const of = icons.join(' ');
  useEffect(() => {
    if (!of) return;
    let isWanted = true;
    const keep = (picture: SitePicture) => isWanted && setMeasured({ picture, of });
    widest(icons).then(keep, () => keep(null));
    return () => {
      isWanted = false;
    };
  }, [of]);
  if (typeof choice !== 'object' || !choice) return choice;
  return measured?.of === of ? measured.picture : undefined;
}

export function DappThumbnail({ images = [], favicons = [], ImageComponent = SquarePicture, ...tab }: Props) {
  const { isTab = false, title = '', index = 0, SpanComponent = Label } = tab;
  const picture = usePicture(images, favicons);
  if (picture === undefined) return <Placeholder />;
  if (typeof picture === 'number' || picture?.includes('http')) return <ImageComponent source={picture} />;
  if (isTab) return <SpanComponent>{title || String(index + 1)}</SpanComponent>;
  return <ImageComponent source={peloraDefaultIcon} />;
}

function Placeholder() {
  const { get } = useTheme();
  const [opacity] = useState(() => new Animated.Value(1));
  useEffect(() => {
    const fade = (toValue: number) =>
      Animated.timing(opacity, {
        toValue,
        duration: 600,
        easing: Easing.inOut(Easing.quad),
        useNativeDriver: deviceOS !== 'web',
        isInteraction: false,
      });
    const breathing = Animated.loop(Animated.sequence([fade(0.5), fade(1)]));
    breathing.start();
    return () => breathing.stop();
  }, [opacity]);
  const color = (name: string) => ({ backgroundColor: get(`browser.thumbnail.${name}`) as string });
  return (
    <Animated.View style={[styles.block, color('loadingSecondary'), { opacity }]}>
      <View style={[styles.media, color('loadingPrimary')]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  block: { borderRadius: 8, overflow: 'hidden' },
  media: { width: SIZE, height: SIZE },
});
