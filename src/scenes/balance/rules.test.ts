/*
 * Checks the rules of the balance screen as plain function calls, without rendering a component:
 * which buttons an asset gets, which accounts may use a feature, and how high a tab is. Button
 * captions are compared after translation, so the expected words are the English texts.
 */
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { t } from '@/i18n/translator';
import { shownTiles, type TileFlags } from './actions';
import { isPermitted } from './PermissionGate';
import { getSwiperHeight } from './swiperHeight';

// The token case leaves out `staking` and `buyCrypto`, which shows that buttons without a flag or
// a default stay hidden.
test.each<[string, TileFlags, captions: string[]]>([
  [
    'the TRX coin with everything on',
    { freeze: true, votes: true, staking: true, buyCrypto: true },
    ['Send', 'Receive', 'Staking', 'Freeze', 'Votes', 'Scan', 'Charge', 'Buy'],
  ],
  ['a token', { freeze: false, votes: false }, ['Send', 'Receive', 'Scan', 'Charge']],
])('the balance screen shows the right buttons for %s', (_, flags, captions) => {
  expect(shownTiles(flags).map(({ text }) => t(text))).toEqual(captions);
});

test('actions that need a private key are permitted only for account types that have one, including MNEMONIC, whose value is 0', () => {
  // `others` holds the remaining account types, so a newly added type is expected to be refused
  // until it is listed here.
  const { MNEMONIC, PRIVATEKEY, ...others } = ACCOUNT_TYPE;
  const signing = [MNEMONIC, PRIVATEKEY];
  expect(isPermitted(signing, MNEMONIC)).toBe(true);
  expect(isPermitted(signing, PRIVATEKEY)).toBe(true);
  expect(Object.values(others).filter((mode) => isPermitted(signing, mode))).toEqual([]);
  expect(isPermitted(signing, MNEMONIC, [COIN.TRX], COIN.ETH)).toBe(false);
  expect(() => isPermitted(signing, undefined)).toThrow('mode parameter is required');
});

const { MNEMONIC, READONLY } = ACCOUNT_TYPE;
// The first case adds the empty picture: 600 - 500 + 250 = 350, because 600 is below 500 + 150.
// For the watched account, 380 + 10 * 80 exceeds 800, so the rows alone count: 800. Two tokens
// leave room, so the tab fills the rest: 800 - 500 = 300.
test.each([
  ['tokens', 1, MNEMONIC, 600, 0, 350],
  ['tokens of a watched account', 1, READONLY, 800, 10, 800],
  ['a few tokens', 1, MNEMONIC, 800, 2, 300],
  ['the price', 2, MNEMONIC, 600, 0, 500],
  ['the token information, however long', 3, MNEMONIC, 600, 0, 'auto'],
  ['the history', 0, MNEMONIC, 600, 5, 'auto'],
])('the height of a tab fits its content: %s', (_, tab, mode, safeArea, tokens, height) => {
  expect(getSwiperHeight(tab, mode, safeArea, tokens)).toBe(height);
});
