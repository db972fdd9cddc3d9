/** Sizes of the amount entry's parts, by the height of the screen, so that everything fits on a small one. */
import { FontSize, ScreenSize } from '../tokens';

export function metricsOf(screenHeight: number) {
  const room = 0.35 * screenHeight;
  const heightContainer = room >= 220 ? 242 : 185;
  const keypad = { heightContainer, heightKeyPad: heightContainer === 242 ? 52 : 0.21 * heightContainer };
  if (room <= 220) return { ...keypad, marginButtons: 0, marginAmount: 2, amountFontSize: FontSize.large };
  if (room <= 250) return { ...keypad, marginButtons: 10, marginAmount: 5, amountFontSize: FontSize.large };
  return { ...keypad, marginButtons: 20, marginAmount: 20, amountFontSize: FontSize.xhuge };
}

export const adjustScreen = () => metricsOf(ScreenSize.height);
