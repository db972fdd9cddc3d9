/** The icon font: one character per icon. `scripts/icons.mjs` generates its glyphs. */
import { Text, type TextProps } from 'react-native';
import { glyphCodes } from './glyphCodes';

export type IconName = keyof typeof glyphCodes;

interface Props extends TextProps {
  name: IconName;
  size?: number;
  /** A colour, not a palette path. Use `CVIcon` of the kit for palette paths. */
  color?: string;
}

/** Draws an icon, which screen readers skip. The control around the icon must have a name. */
export function CVIcon({ name, size = 12, color, style, ...text }: Props) {
  const glyph = { fontFamily: 'corvane', fontSize: size, lineHeight: size, color } as const;
  return (
    <Text aria-hidden allowFontScaling={false} selectable={false} {...text} style={[glyph, upright, style]}>
      {String.fromCharCode(glyphCodes[name])}
    </Text>
  );
}

/** Keeps the bold or italic style of a surrounding text away from the icon. */
const upright = { fontWeight: 'normal', fontStyle: 'normal' } as const;

/**
 * Returns an icon as a picture, for components that accept only pictures. The icon is black; the component that shows
 * it has to tint it.
 */
CVIcon.getImageSource = async (name: IconName, size: number) => {
  const { iconGlyphMap } = await import('./glyphMap');
  const side = iconGlyphMap.units_per_em;
  const path = iconGlyphMap.glyphs.find(({ css }) => css === name)?.svg.path;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${side} ${side}"><path d="${path}"/></svg>`;
  return { uri: `data:image/svg+xml;base64,${btoa(svg)}`, width: size, height: size };
};
