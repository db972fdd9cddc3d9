import { Text } from '@ui/kit';
import FallbackImage, { peloraDefaultIcon } from '@ui/kit/FallbackImage';
import { type ComponentType, useEffect, useState } from 'react';
import { Animated, Easing, Image, StyleSheet, View } from 'react-native';
import { deviceOS } from '@/platform/device';
import { isMotionReduced } from '@/platform/motion';
import { useConstant } from '@/platform/useConstant';
import { useTheme } from '../base/contexts';
import { choosePicture, type SitePicture } from './sitePicture';

interface Props {
  /** Pictures of the site, in the order in which its page names them. */
  images?: readonly SitePicture[];
  favicons?: readonly (string | null)[];
  /** Renders the chosen picture in the size that the caller needs. */
  ImageComponent?: ComponentType<PictureProps>;
  /** True for a tab. If a tab has no picture, its title or its position is shown. */
  isTab?: boolean;
  title?: string;
  index?: number;
  SpanComponent?: ComponentType<{ children: string }>;
}

interface PictureProps {
  source: SitePicture;
}

/** Creates a component that shows the picture of a site in the given size. */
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

/** Returns the picture of a site. Undefined while the picture is being chosen, null if the site has none. */
function usePicture(images: readonly SitePicture[], favicons: readonly (string | null)[]) {
  const [measured, setMeasured] = useState<{ picture: SitePicture; of: string }>();
  const { picture, icons = [] } = choosePicture(images, favicons);
  const of = icons.join('\n');
  useEffect(() => {
    if (!of) return;
    let isWanted = true;
    const keep = (found: SitePicture) => isWanted && setMeasured({ picture: found, of });
    widest(of.split('\n')).then(keep, () => keep(null));
    return () => {
      isWanted = false;
    };
  }, [of]);
  if (!of) return picture;
  return measured?.of === of ? measured.picture : undefined;
}

export function DappThumbnail({ images = [], favicons = [], ImageComponent = SquarePicture, ...tab }: Props) {
  const { isTab = false, title = '', index = 0, SpanComponent = Label } = tab;
  const picture = usePicture(images, favicons);
  if (picture === undefined) return <Placeholder />;
  if (picture && (typeof picture !== 'string' || picture.includes('http'))) return <ImageComponent source={picture} />;
  if (isTab) return <SpanComponent>{title || String(index + 1)}</SpanComponent>;
  return <ImageComponent source={peloraDefaultIcon} />;
}

function Placeholder() {
  const { get } = useTheme();
  const opacity = useConstant(() => new Animated.Value(1));
  useEffect(() => {
    if (isMotionReduced()) return;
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
  }, []);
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
