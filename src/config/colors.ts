/**
 * Colours that are the same in both themes. They are here and not in `ui`, because services put them into list rows and
 * can't import `ui`.
 */
import { byCoin, type CoinId } from '@wallet-sdk/coins';
import { COIN_PROFILES } from './coins';

/** A colour value, as opposed to the name of a colour in a theme. */
export type LiteralColor = `#${string}` | `rgb${string}` | 'white' | 'black' | 'transparent' | 'green';
export type GradientColors = readonly [LiteralColor, LiteralColor, ...LiteralColor[]];

/** The two colours of each coin's gradient, by the coin's numeric id. */
export const Family: Readonly<Record<CoinId, GradientColors>> = byCoin((ticker) => COIN_PROFILES[ticker].colors);

export const Colors = {
  /** Colour of successful states. */
  limeGreen: '#37DD72',
  /** Colour of pending states. */
  brightOrange: '#fbb733',
  /** Colour of failed states and of error messages. */
  brightRed: '#F43942',
  moderatePink: '#CB3485',
  strongViolet: '#8520d0',
  moderateMagenta: '#aa33b5',
  darkModerateBlue: '#443083',
  darkBlue: '#1f6986',
  blue: '#4C6CDF',
  softBlue: '#4a69e2',
  brightCyan: '#25b9e3',
  veryDarkDesaturatedBlue: '#3D3F70',
  veryDarkBlue: '#0B0B1E',
  royalBlue: '#4F4CDF',
  slateGrey: '#51526b',
  white: '#ffffff',
  veryLightGray: '#ededed',
  black: '#000000',
  cardText: '#C6C7EB',
  /** Gradient for a coin that isn't in `Family`. */
  defaultColorGradient: ['rgb(38, 40, 64)', 'rgb(38, 40, 64)', 'rgb(48, 50, 76)'],
  Family,
} as const;
