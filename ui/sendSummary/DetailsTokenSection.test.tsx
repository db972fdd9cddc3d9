// @vitest-environment happy-dom
import { COIN } from '@wallet-sdk/coins';
import type { ComponentProps } from 'react';
import { expect, test } from 'vitest';
import { FEES_PRIORITY } from '@/config/constants';
import { renderer } from '../testing';
import { DetailsTokenSection } from './DetailsTokenSection';

type Props = ComponentProps<typeof DetailsTokenSection>;

/**
 * A custom fee with the inputs of both fee kinds, so one object serves BTC, ETH and XRP and the
 * family alone decides which rows appear. The empty nonce stands for a field that the user left
 * blank.
 */
const custom: Partial<Props> = {
  selectedFee: FEES_PRIORITY.CUSTOM,
  customFee: {
    satsPerByte: { value: '12' },
    gasPrice: { value: '30' },
    gasLimit: { value: '21000' },
    nonce: { value: '' },
  },
};
/**
 * Spreads `customFee` as well, because replacing it with the nonce alone would drop the gas price
 * and gas limit.
 */
const withNonce = { ...custom, customFee: { ...custom.customFee, nonce: { value: '1234' } } };
/**
 * `textContent` joins a label and its value without a space, hence "Fee0.000226".
 */
const fee = 'Network Fee0.000226 FEE';

// Each case has a name for the title, the props that override the defaults below, and a text that
// the page must contain. The level stays "Low" even with a custom fee, because `selectedFeeLabel`
// isn't overridden.
test.for<[string, Partial<Props>, string]>([
  ['TRX', { family: COIN.TRX }, 'Fee option-'],
  ['BTC', { family: COIN.BTC }, `Fee optionLow${fee}`],
  ['BTC with a custom fee', { family: COIN.BTC, ...custom }, `Fee optionLowsat/byte12${fee}`],
  ['ETH with a custom fee', { family: COIN.ETH, ...custom }, `Gas price (gwei)30Gas limit21,000${fee}`],
  ['ETH with a custom fee and nonce', { family: COIN.ETH, ...withNonce }, `Nonce1,234Gas price (gwei)30`],
  ['XRP, where the fee level is shown instead of a custom fee', { family: COIN.XRP, ...custom }, `Fee optionLow${fee}`],
  [
    'a transfer of the whole balance',
    { family: COIN.BTC, tryToSendMax: true },
    'Network Fee(-) 0.000226 FEEWill Receive',
  ],
])('the summary shows the fees of %s', async ([, props, text]) => {
  const { page, render } = renderer();
  await render(
    <DetailsTokenSection
      amount="1"
      willReceive="1"
      token={{ abbr: 'COIN', precision: 8 }}
      feeToken={{ abbr: 'FEE', precision: 8 }}
      family={COIN.BTC}
      selectedFee={FEES_PRIORITY.LOW}
      selectedFeeLabel="Low"
      estimatedFee="0.000226"
      tryToSendMax={false}
      {...props}
    />,
  );
  expect(page.textContent).toContain(text);
});
