/** Colours that are the same in both themes. They stand here because rows built by services carry them too. */
import { COIN, type CoinId } from '@wallet-sdk/coins';

/** A colour itself, in contrast to a path into the palettes. */
export type LiteralColor = `#${string}` | `rgb${string}` | 'white' | 'black' | 'transparent' | 'green';
export type GradientColors = readonly [LiteralColor, LiteralColor, ...LiteralColor[]];

/** The two colours of a coin. */
export const Family: Record<CoinId, GradientColors> = {
  [COIN.TRX]: ['rgb(255, 36, 63)', 'rgb(226, 13, 0)'],
  [COIN.BTC]: ['rgb(255, 200, 55)', 'rgb(255, 128, 8)'],
  [COIN.ETH]: ['rgb(70, 147, 215)', 'rgb(0, 100, 196)'],
  [COIN.LTC]: ['rgb(95, 138, 202)', 'rgb(48, 92, 166)'],
  [COIN.DGB]: ['rgb(75, 160, 247)', 'rgb(14, 108, 210)'],
  [COIN.DOGE]: ['rgb(213, 187, 76)', 'rgb(187, 157, 41)'],
  [COIN.DASH]: ['rgb(95, 192, 255)', 'rgb(22, 141, 227)'],
  [COIN.BNB]: ['rgb(244, 205, 64)', 'rgb(240, 185, 11)'],
  [COIN.XRP]: ['rgb(200, 201, 217)', 'rgb(65, 66, 111)'],
  [COIN.BCH]: ['rgb(186, 229, 116)', 'rgb(138, 187, 56)'],
  [COIN.BSC]: ['rgb(244, 205, 64)', 'rgb(240, 185, 11)'],
};

export const Colors = {
  /** Succeeded. */
  limeGreen: '#37DD72',
  /** Pending. */
  brightOrange: '#fbb733',
  /** Failed, and texts of errors. */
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
  /** For a coin without colours of its own. */
  defaultColorGradient: ['rgb(38, 40, 64)', 'rgb(38, 40, 64)', 'rgb(48, 50, 76)'],
  Family,
} as const;
