import { gradientColors } from '@ui/kit';
import { useTheme } from '@ui/theme';
import { useId } from 'react';
import Svg, { Defs, LinearGradient, Path, Stop } from 'react-native-svg';

/**
 * Outline of the arrow in the icon font. Drawn as a path here, because the characters of a font can't be filled with a
 * gradient.
 */
const DOWN =
  'M845.7 408.2l-312.5 312.5c-8.8 8.8-20.7 13.8-33.2 13.8-12.5 0-24.4-5-33.2-13.8l-312.5-312.5c-18.3-18.3-18.3-48.1 0-66.4 18.3-18.3 48.1-18.3 66.4 0l279.3 279.3 279.3-279.4c18.3-18.3 48.1-18.3 66.4 0 18.3 18.3 18.3 48.1 0 66.4z';

/** Arrow beside the title of a collapsible section. Points up while the section is expanded. */
export function GradientArrow({ isUp, size }: { isUp: boolean; size: number }) {
  const id = useId();
  const [start, end] = gradientColors(useTheme());
  return (
    <Svg width={size} height={size} viewBox="0 0 1000 1000">
      <Defs>
        <LinearGradient id={id} x1="0" y1="0" x2="1" y2="1">
          <Stop offset="0" stopColor={start} />
          <Stop offset="1" stopColor={end} />
        </LinearGradient>
      </Defs>
      <Path d={DOWN} fill={`url(#${id})`} transform={isUp ? 'matrix(1 0 0 -1 0 1000)' : undefined} />
    </Svg>
  );
}
