/*
 * Checks the sizes that the current and the legacy tokens derive from the screen. Each case sets a
 * mocked screen size, loads both modules afresh through `load`, and compares the results.
 */
import { expect, test, vi } from 'vitest';
import { screenSize } from '@/platform/screen';

vi.mock('@/platform/screen', () => ({ screenSize: vi.fn() }));

/** Loads the tokens anew for a screen of this size, because they read the screen's size only while they are loaded. */
async function load(width: number, height: number) {
  // Without this, the imports below would return the modules of an earlier case, with that
  // screen's sizes.
  vi.resetModules();
  // Has to come before the imports, which read the size while they run.
  vi.mocked(screenSize).mockReturnValue({ width, height });
  return { current: await import('./index'), legacy: await import('./legacy') };
}

// The factor is width * (1.8 - 0.002 * width) / 400, with the width capped at 600. For 320, that
// is 320 * 1.16 / 400 = 0.928; from 600 on, it stays at 0.9.
test.for([
  { side: 320, factor: 0.928 },
  { side: 360, factor: 0.972 },
  { side: 375, factor: 0.984375 },
  { side: 411, factor: 1.004895 },
  { side: 450, factor: 1.0125 },
  { side: 600, factor: 0.9 },
  { side: 768, factor: 0.9 },
  { side: 1024, factor: 0.9 },
])('a screen $side wide scales fonts by $factor', async ({ side, factor }) => {
  // A height of 2000 keeps `side` the shorter side in all cases.
  const { FontSize, getAdjustedFontSize } = (await load(side, 2000)).current;
  expect(FontSize.small).toBeCloseTo(16 * factor, 6);
  expect(FontSize.huge).toBeCloseTo(54 * factor, 6);
  expect(getAdjustedFontSize('14.7')).toBeCloseTo(14 * factor, 6);
});

test('a phone that starts in landscape gets the design tokens for portrait, except for the screen size in the legacy tokens', async () => {
  const { current, legacy } = await load(800, 360);
  expect(current.ScreenSize).toEqual({ width: 360, height: 800 });
  expect(legacy.ScreenSize).toEqual({ width: 800, height: 360 });
  expect(legacy.FontSize.small).toBe(current.FontSize.small);
});

// A width of 400 gives 0.85 * 400 = 340 and, for legacy, 0.8 * 400 = 320. A width of 700 is above
// 640, where both stop growing.
test.for([
  { width: 400, card: 340, legacyCard: 320 },
  { width: 700, card: 640, legacyCard: 640 },
])('account cards on a screen $width wide are $card wide', async ({ width, card, legacyCard }) => {
  const { current, legacy } = await load(width, 1000);
  expect(current.accountCardWidth()).toBe(card);
  expect(legacy.accountCardWidth()).toBe(legacyCard);
});
