/** Helpers that several benchmarks share. */
import type { Page } from 'playwright-core';
import { PIN } from '../../e2e/steps.ts';

export const PHONE = { viewport: { width: 390, height: 844 } };

export function median(values: readonly number[]): number {
  const middle = [...values].sort((a, b) => a - b)[values.length >> 1];
  if (middle === undefined) throw new Error('Nothing was measured');
  return middle;
}

/** Enters the PIN. Returns the milliseconds from the last digit until the home screen is drawn. */
export async function timeToHome(page: Page): Promise<number> {
  await page.getByText('Enter your PIN').waitFor();
  await page.keyboard.type(PIN.slice(0, -1));
  return page.evaluate(async (key) => {
    window.dispatchEvent(new KeyboardEvent('keydown', { key }));
    const start = performance.now();
    while (!document.querySelector('[data-testid=menu-home-button]')) await new Promise(requestAnimationFrame);
    await new Promise(requestAnimationFrame);
    return performance.now() - start;
  }, PIN.slice(-1));
}
