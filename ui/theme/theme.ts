/** The theme: one of two palettes, with a look-up by dotted path. Its name is set at start and changes with a restart. */
import type { GradientColors, LiteralColor } from '@/config/colors';
import { THEMES, type ThemeName } from '@/config/constants';
import { setAppearance } from '@/platform/appearance';
import { valueAt } from '@/utils/valueAt';
import { darkPalette, lightPalette, type Palette } from './palettes';

type Paths<Tree> = {
  [Key in keyof Tree & string]: Tree[Key] extends string | number | readonly unknown[]
    ? Key
    : Key | `${Key}.${Paths<Tree[Key]>}`;
}[keyof Tree & string];
type ValueAt<Tree, Path> = Path extends `${infer Key extends keyof Tree & string}.${infer Rest}`
  ? ValueAt<Tree[Key], Rest>
  : Path extends keyof Tree
    ? Tree[Path]
    : never;
type PathsTo<Value> = {
  [Path in PalettePath]: ValueAt<Palette, Path> extends Value ? Path : never;
}[PalettePath];

export type PalettePath = Paths<Palette>;
/** What a colour property takes: a path into the palette, or a colour itself. */
export type Color = PathsTo<LiteralColor> | LiteralColor;
export type Gradient = PathsTo<GradientColors> | GradientColors;

export interface Theme extends Palette {
  /** The value at a path, a colour or a whole section; the fallback for a path that leads nowhere. */
  getColor<Path extends PalettePath>(path: Path, fallback?: ValueAt<Palette, Path>): ValueAt<Palette, Path>;
}

/** The fallback is for paths that lead nowhere, unless the caller names one. */
export function createTheme(palette: Palette, noColor: LiteralColor = '#f00'): Theme {
  const getColor = (path: string, fallback: unknown = noColor) => valueAt(palette, path) ?? fallback;
  return { ...palette, getColor: getColor as Theme['getColor'] };
}

const darkTheme = createTheme(darkPalette);
const lightTheme = createTheme(lightPalette);

let current: ThemeName = THEMES.dark;

/** Themes that were already handed out stay as they are. */
export function setTheme(name: ThemeName) {
  current = name;
  setAppearance(name === THEMES.dark ? 'dark' : 'light');
}

export const getTheme = (): Theme => (current === THEMES.dark ? darkTheme : lightTheme);
