/** The icon font: one character per icon. Its glyphs are drawn by scripts/icons.mjs. */
import { Text, type TextProps } from 'react-native';
import { glyphCodes } from './glyphCodes';

export type IconName = keyof typeof glyphCodes;

interface Props extends TextProps {
  name: IconName;
  size?: number;
  /** A colour, not a palette path: the kit's icon resolves those. */
  color?: string;
}

/** Decoration to a screen reader: the control around it carries the name. */
export function CVIcon({ name, size = 12, color, style, ...text }: Props) {
  const glyph = { fontFamily: 'corvane', fontSize: size, lineHeight: size, color } as const;
  return (
    <Text aria-hidden allowFontScaling={false} selectable={false} {...text} style={[glyph, upright, style]}>
      {String.fromCharCode(glyphCodes[name])}
    </Text>
  );
}

/** Bold or slanted surroundings must not reach the glyph. */
const upright = { fontWeight: 'normal', fontStyle: 'normal' } as const;

/** A picture of an icon, for what takes pictures only. It is black, to be tinted by whoever shows it. */
CVIcon.getImageSource = async (name: IconName, size: number) => {
  const { iconGlyphMap } = await import('./glyphMap');
  const side = iconGlyphMap.units_per_em;
  const path = iconGlyphMap.glyphs.find(({ css }) => css === name)?.svg.path;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${side} ${side}"><path d="${path}"/></svg>`;
  return { uri: `data:image/svg+xml;base64,${btoa(svg)}`, width: size, height: size };
};
