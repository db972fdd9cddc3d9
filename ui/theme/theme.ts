/**
 * The theme: the dark or the light palette, with a function that looks colours up by dotted path. The user's choice is
 * set at start; changing it restarts the app.
 */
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
/** Value of a colour property: a path in the palette, such as "common.text", or a colour itself. */
export type Color = PathsTo<LiteralColor> | LiteralColor;
export type Gradient = PathsTo<GradientColors> | GradientColors;

export interface Theme extends Palette {
  /**
   * Returns the value at a path: a colour or a whole section of the palette. Returns the fallback if the path doesn't
   * exist.
   */
  getColor<Path extends PalettePath>(path: Path, fallback?: ValueAt<Palette, Path>): ValueAt<Palette, Path>;
}

/**
 * Creates a theme from a palette. `getColor` returns `noColor` for paths that don't exist, unless it is called with a
 * fallback. The default is a bright red, so that developers notice a wrong path.
 */
export function createTheme(palette: Palette, noColor: LiteralColor = '#f00'): Theme {
  const getColor = (path: string, fallback: unknown = noColor) => valueAt(palette, path) ?? fallback;
  return { ...palette, getColor: getColor as Theme['getColor'] };
}

const darkTheme = createTheme(darkPalette);
const lightTheme = createTheme(lightPalette);

let current: ThemeName = THEMES.dark;

/** Changes what `getTheme` returns from now on. Theme objects that were returned earlier don't change. */
export function setTheme(name: ThemeName) {
  current = name;
  setAppearance(name === THEMES.dark ? 'dark' : 'light');
}

export const getTheme = (): Theme => (current === THEMES.dark ? darkTheme : lightTheme);
