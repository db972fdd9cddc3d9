import { ACCOUNT_TYPE } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { secretOf } from './secretOf';

/**
 * Checks both tabs of secretOf for each account type, and that only a leading "0x" or "0X" is
 * removed from a key.
 */
const { MNEMONIC, PRIVATEKEY, READONLY } = ACCOUNT_TYPE;
/**
 * Begins with a zero, so the third case would fail if secretOf removed leading zeros too.
 */
const KEY = '0c28fca386c7a227600b2fe50b7cae11ec86d3bf1fbe471be89827e19d72aa1d';

test.each([
  ['an account of the words', MNEMONIC, `0x${KEY}`, KEY, 'twelve words'],
  ['an imported account', PRIVATEKEY, `0X${KEY}`, KEY, null],
  ['a key that has zeros in front', PRIVATEKEY, KEY, KEY, null],
  ['a watched account', READONLY, '', null, null],
])('%s shows exactly the secrets that can restore it', (_, type, privatekey, key, words) => {
  const shown = (['privatekey', 'seed'] as const).map((tab) => {
    const { text, isSecret } = secretOf({ type, privatekey, mnemonic: 'twelve words' }, tab);
    return isSecret ? text : null;
  });
  expect(shown).toEqual([key, words]);
});
