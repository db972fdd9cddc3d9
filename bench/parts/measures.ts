/** Helpers of the benchmarks that run in a browser. */
import type { Page } from 'playwright-core';
import { PIN } from '../../e2e/steps.ts';

export const PHONE = { viewport: { width: 390, height: 844 } };

export const median = (values: readonly number[]) => [...values].sort((a, b) => a - b)[values.length >> 1] as number;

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
