/*
 * Looks up an icon's outline in the glyph map of the icon font and draws it as an SVG path with a
 * gradient fill.
 */
import type { IconName } from '@ui/icons/CVIcon';
import { iconGlyphMap } from '@ui/icons/glyphMap';
import { gradientColors } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useId } from 'react';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';

/** An icon filled with the wallet's gradient, which a font cannot do. */
export function GradientIcon({ name, size }: { name: IconName; size: number }) {
  // The fill refers to the gradient by id, so each icon needs its own.
  const id = useId();
  const [start, end] = gradientColors(useTheme());
  // The outlines are in font units, so the view box must span one em for the icon to fit `size`.
  const side = iconGlyphMap.units_per_em;
  const path = iconGlyphMap.glyphs.find(({ css }) => css === name)?.svg.path;
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${side} ${side}`}>
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
          <Stop offset="0" stopColor={start} />
          <Stop offset="1" stopColor={end} />
        </LinearGradient>
      </Defs>
      <Path d={path} fill={`url(#${id})`} />
    </Svg>
  );
}
