/*
 * Feeds fixed assets, back-end listings and snapshots to the row converters and compares the
 * texts, signs and flags that come out. One factory builds a complete TRX asset, and a test
 * overrides the fields that matter to it. The converters are called directly, without a store or a
 * server, so the tests share no state and can run in any order.
 */
import { expect, test } from 'vitest';
import type { TokenListing } from '@/services/api/ApiClient';
import type { Asset, Snapshot } from '@/wallet/accounts/records';
import * as rows from './assetRows';

/**
 * The capital letters matter: ids are expected in lower case, which an address already in lower
 * case couldn't prove.
 */
const CONTRACT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';

const asset = (more: Partial<Asset>) =>
  ({
    id: '1',
    name: 'Tron',
    abbr: 'TRX',
    family: 1,
    precision: 6,
    icon: null,
    price: null,
    priceChange: null,
    currency: 'EUR',
    fixed: true,
    hide: false,
    hidePortfolio: false,
    ...more,
  }) as Asset;

test.each([
  [0.004, '<', 0.01],
  [0.01, '≈', 0.01],
  [0, '', 0],
  [12.5, '≈', 12.5],
  [null, '≈', null],
])('a total value of %s is shown with the sign "%s" and the amount %s', (total, sign, price) => {
  // null becomes NaN, which is neither zero nor below 0.01, so it ends in the "≈" branch.
  expect(rows.formatSignPrice(total)).toEqual({ sign, price });
});

test('the list for choosing a token shows the value of each balance, or none if the price is unknown', () => {
  const held = { ...asset({ priceChange: 1.234, price: 0.1 }), value: '0.3' };
  const [priced, unpriced, listed] = rows.parseAssetFromRealm(
    [held, { ...asset({ id: 'T1', abbr: '' }), value: '1234.5678' }, { ...held, id: '1002000', value: '3' }],
    [{ assetId: '1002000', price: 2 }],
  );
  // The asset's own price applies, as the price list has no entry for id 1: 0.3 × 0.1 = 0.03.
  expect(priced).toMatchObject({ sign: '≈', displayPrice: '0.03', priceChange: 1.23, displayName: 'TRX' });
  // An unknown price still gives "≈" and "0.00". The balance is cut off, not rounded, or 1234.5678
  // would end in .57.
  expect(unpriced).toMatchObject({
    sign: '≈',
    displayPrice: '0.00',
    priceChange: null,
    displayName: '#T1',
    abbr: 'Tron',
    displayValue: '1,234.56',
  });
  // The listed price 2 wins over the asset's own 0.1, so 3 × 2 = 6.00.
  expect(listed).toMatchObject({ price: 2, displayPrice: '6.00' });
});

test('tokens from the back end are converted to list rows, and to assets that are hidden at first', () => {
  const listings: TokenListing[] = [
    { id_token: CONTRACT, blockchain_id: 3, name: 'Tether', abbr: 'USDT', decimals: 6, icon: 'https://a.example/b' },
    { id_token: '3', blockchain_id: 3, name: 'Ethereum', decimals: 18, fixed: true, hidePortfolio: false },
    { id_token: 'T1', token_type: 'TRC20', name: 'One', decimals: 0 },
  ];
  expect(rows.parseAssetFromServiceToSave(listings)).toMatchObject([
    { id: CONTRACT.toLowerCase(), isERC20: true, hide: true, hidePortfolio: true, precision: 6, fixed: false },
    { id: '3', isERC20: false, abbr: 'Ethereum', fixed: true },
    { id: 'T1', family: 1, isTRC20: true, precision: 0, icon: expect.stringContaining('zel-no-image') },
  ]);
  // Unlike the assets to save, these rows keep a `hidePortfolio` of false from the back end; true
  // is just the default.
  const shown = rows.parseAssetFromServiceToShow(listings);
  expect(shown).toMatchObject([
    { badgeLabel: 'ERC20', displayName: `#${CONTRACT.toLowerCase()}`, hidePortfolio: true },
    { badgeLabel: null, displayName: 'Ethereum', hidePortfolio: false },
    { badgeLabel: 'TRC20', displayName: '#T1', hidePortfolio: true },
  ]);
  expect(shown.map(({ familyIcon }) => familyIcon?.uri.slice(-10))).toEqual(['/ETH/3.png', undefined, '/TRX/1.png']);
  // `sortByAbbr` sorts in place, hence the copy. Tether sorts by its ticker, "usdt".
  expect(rows.sortByAbbr([...shown]).map(({ name }) => name)).toEqual(['Ethereum', 'One', 'Tether']);
});

test('snapshots are converted to the rows and the total of the home screen', () => {
  expect(rows.parsePortfolio([])).toMatchObject({
    total: 0,
    displayTotal: '0.00',
    currency: 'USD',
    currencySymbol: '$',
  });
  const snapshot = (amount: number, totalPrice: number, price: number) =>
    ({ amount, totalPrice, asset: asset({ price, priceChange: -1.236 }) }) as Snapshot;
  const { list, ...totals } = rows.parsePortfolio([snapshot(12_340, 0.1, 0.00001), snapshot(0.5, 0.2, 0)]);
  // BigNumber adds exactly. With plain numbers, 0.1 + 0.2 would be 0.30000000000000004 and fail
  // here.
  expect(totals).toEqual({ total: 0.3, displayTotal: '0.30', currency: 'EUR', currencySymbol: '€' });
  // A price of 0 counts as unknown, so the second row shows no price change although its asset has
  // one.
  expect(list).toMatchObject([
    { displayBalance: '12.34K', formatedPrice: '0.00001', displayPriceChange: -1.24, displaySign: '≈' },
    { displayBalance: '0.5', formatedPrice: '-.--', displayPriceChange: null },
  ]);
});
