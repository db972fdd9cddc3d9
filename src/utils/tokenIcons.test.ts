/*
 * Checks which picture URL the icon helpers build for a coin or token, comparing only the path
 * after the host name.
 */
import { expect, test } from 'vitest';
import { TETHER_TOKEN_ADDRESS } from '@/config/tokens';
import { TokenIcons } from './tokenIcons';

const pathOf = (address: string) =>
  address.slice(address.indexOf(TokenIcons.hostNameAWS) + TokenIcons.hostNameAWS.length);

// An id names the file only if the coin's profile has `tokenFlag`, so family 2 ignores it.
test.each([
  [{ family: 1, id: TETHER_TOKEN_ADDRESS }, `/TRX/${TETHER_TOKEN_ADDRESS.toLowerCase()}.png`],
  [{ family: 1 }, '/TRX/1.png'],
  [{ family: 2, id: 'anything' }, '/BTC/2.png'],
  [{ family: 17, id: 'AVA-645' }, '/BNB/ava-645.png'],
  [{ family: 26 }, '/BSC/26.png'],
  [{ family: '1' as unknown as number }, '/zel-no-image.png'],
])('the icon of %o is at %s', (asset, path) => expect(pathOf(TokenIcons.getTokenIcon(asset))).toBe(path));

test('an unknown coin has no icon, and ETH and BSC count as Ethereum-based', () => {
  // `getTokenIcon` would return the default picture here instead of an empty text.
  expect(TokenIcons.getFamilyIcon(99)).toBe('');
  expect(pathOf(TokenIcons.getFamilyIcon(18))).toBe('/BCH/18.png');
  expect(TokenIcons.isEthBased('26')).toBe(true);
  expect(TokenIcons.isEthBased(17)).toBe(false);
});
