// @vitest-environment happy-dom
import { renderer } from '@ui/testing';
import { expect, test } from 'vitest';
import { TotalAmountHeader } from './TotalAmountHeader';

// The two plurals switch at different counts: one account is still singular, while one coin
// already takes the plural and zero takes the singular.
test.each([
  [1, 1, '1 account / 1 cryptos'],
  [2, 0, '2 accounts / 0 crypto'],
])(
  'the header counts %i accounts and %i coins as "%s", and hides the amount on request',
  async (totalAccounts, totalCryptos, caption) => {
    const { page, render } = renderer();
    const total = { displayTotal: '1,234.50', currencySymbol: '€', totalAccounts, totalCryptos };

    await render(<TotalAmountHeader {...total} amountVisible amountVisiblePress={() => {}} />);
    // `textContent` joins neighbouring texts without a space, so the caption follows the title
    // directly.
    expect(page.textContent).toContain(`Total balance${caption}`);
    expect(page.textContent).toContain('€ 1,234.50');
    await render(<TotalAmountHeader {...total} amountVisible={false} amountVisiblePress={() => {}} />);
    // Neither the symbol nor the digits may remain.
    expect(page.textContent).not.toMatch(/€|1,234/);
  },
);
