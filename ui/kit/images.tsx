/** Pictures of tokens, the picture of an empty list, and icons. */
import type { ComponentProps } from 'react';
import type { StyleProp } from 'react-native';
import { CVIcon as IconFont } from '../icons/CVIcon';
import { useTheme } from '../theme';
import { Colors, Units } from '../tokens';
import { Img, View } from './boxes';
import { iconColor } from './colors';
import FallbackImage from './FallbackImage';
import { step } from './lengths';
import { type Declarations, styled } from './styled';
import { Text } from './texts';

/**
 * `styled` returns a new component, so the static `getImageSource` is attached again for callers
 * that need it on `CVIcon` itself. The icon takes the theme's icon colour unless `color` is given.
 */
export const CVIcon = Object.assign(styled(IconFont, iconColor), { getImageSource: IconFont.getImageSource });

/**
 * Has no `color` rule, so its colour stays the same in both themes.
 */
export const FormIcon = styled(IconFont, {
  fixed: { paddingHorizontal: step('small'), color: Colors.lightestBackground },
});

/**
 * Derived from the property of `FallbackImage`, so the two types can't drift apart.
 */
export type TokenPicture = ComponentProps<typeof FallbackImage>['source'];

interface TokenImageProps {
  source: TokenPicture;
  /** The picture of the chain on which the token lives. */
  sourceFamily?: TokenPicture;
  width?: number;
  height?: number;
  borderRadius?: number;
  testID?: string;
}

/**
 * Draws the token's picture and, if `sourceFamily` is given, a small picture of the chain over its
 * lower right corner. Each picture falls back to the default icon on its own. `testID` belongs to
 * the token's picture only.
 */
export function TokenImage({
  source,
  sourceFamily,
  width = 48,
  height = 48,
  borderRadius = 8,
  testID,
}: TokenImageProps) {
  // The hook must run before the early return below, because React needs the same hooks in each
  // render.
  const { tokenItemBg, tokenItemBorder } = useTheme().common;
  const token = (
    <FallbackImage
      source={source}
      width={Units.px(width)}
      height={Units.px(height)}
      borderRadius={borderRadius}
      resizeMode="cover"
      style={{ borderWidth: 1, borderColor: tokenItemBorder, backgroundColor: tokenItemBg }}
      testID={testID}
    />
  );
  if (!sourceFamily) return token;
  // "flex-end" lines both pictures up on the right. The negative top margin then pulls the chain's
  // picture up over the token, and the right margin of -8 pushes it 8 units past the token's edge.
  // Change its size and its top margin together, or the overlap shifts.
  return (
    <View align="flex-end">
      {token}
      <FallbackImage
        source={sourceFamily}
        width={Units.px(15)}
        height={Units.px(15)}
        borderRadius={4}
        resizeMode="cover"
        style={{ backgroundColor: tokenItemBg, marginRight: -8, marginTop: -15 }}
      />
    </View>
  );
}

export interface EmptyProps {
  text?: string;
  imgWidth?: number;
  imgHeight?: number;
  textAlign?: ComponentProps<typeof Text>['align'];
  style?: StyleProp<Declarations>;
}

/**
 * Fills the free space and centres the theme's picture for empty lists. The text is left out when
 * there is none; its box is 250 wide, so longer texts wrap whatever the width of the picture.
 */
export const Empty = ({ text, imgWidth = 200, imgHeight = 200, textAlign = 'center', style }: EmptyProps) => (
  <View flex={1} align="center" justify="center" style={style}>
    <Img source={useTheme().images.empty} contentFit="contain" width={imgWidth} height={imgHeight} />
    {text ? (
      <View width={250}>
        <Text size="tiny" align={textAlign}>
          {text}
        </Text>
      </View>
    ) : null}
  </View>
);
