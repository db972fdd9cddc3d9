/** The icon font: one character per icon. Its glyphs are drawn by scripts/icons.mjs. */
import { Text, type TextProps } from 'react-native';
import { iconGlyphMap } from './glyphMap';

type Glyph = (typeof iconGlyphMap.glyphs)[number];
export type IconName = Glyph['css'];

const glyphs = new Map<IconName, Glyph>(iconGlyphMap.glyphs.map((glyph) => [glyph.css, glyph]));

interface Props extends TextProps {
  name: IconName;
  size?: number;
  /** A colour, not a palette path: the kit's icon resolves those. */
  color?: string;
}

/** Decoration to a screen reader: the control around it carries the name. */
export function CVIcon({ name, size = 12, color, style, ...text }: Props) {
  const glyph = { fontFamily: iconGlyphMap.name, fontSize: size, lineHeight: size, color } as const;
  return (
    <Text aria-hidden allowFontScaling={false} selectable={false} {...text} style={[glyph, upright, style]}>
      {String.fromCharCode(glyphs.get(name)?.code ?? 0)}
    </Text>
  );
}

/** Bold or slanted surroundings must not reach the glyph. */
const upright = { fontWeight: 'normal', fontStyle: 'normal' } as const;

/** A picture of an icon, for what takes pictures only. It is black, to be tinted by whoever shows it. */
CVIcon.getImageSource = async (name: IconName, size: number) => {
  const side = iconGlyphMap.units_per_em;
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" width="${size}" height="${size}" viewBox="0 0 ${side} ${side}"><path d="${glyphs.get(name)?.svg.path}"/></svg>`;
  return { uri: `data:image/svg+xml;base64,${btoa(svg)}`, width: size, height: size };
};
