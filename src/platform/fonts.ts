/** Loads the fonts that texts are drawn in. */
import { loadAsync } from 'expo-font';

export interface Font {
  family: string;
  source: number;
  /** For the weights from 600 up. A phone makes them itself. */
  bold?: number;
}

/** A font that cannot be loaded holds nothing up: the phone's own takes its place. */
export const loadFonts = (fonts: readonly Font[]): Promise<void> =>
  loadAsync(Object.fromEntries(fonts.map(({ family, source }) => [family, source]))).catch(() => {});
