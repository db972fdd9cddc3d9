/*
 * Runs the account helpers on fixed examples. The test of uniqueness and aliases first saves an
 * account and a contact, because the helpers open both stores themselves and look for the records
 * there. The other tests need no saved records.
 */
import { COIN, type CoinId } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import { AccountHelpers } from './accountHelpers';
import { openAccountsStore } from './accountsStore';
import { Contact, openContactsStore } from './contactsStore';

const EVM = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';
const BTC = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
const BCH = 'qqyx49mu0kkn9ftfj6hje6g2wfer34yfnq5tahq3q6';

// An EVM address in mixed case carries its checksum in the case of its letters, so one changed
// digit or letter case makes it invalid. Written in a single case it carries none, so it is
// accepted and gets its checksum in the result.
test.each<[string, string | null, CoinId, string]>([
  ['small letters', EVM.toLowerCase(), 3, EVM],
  ['capitals', `0x${EVM.slice(2).toUpperCase()}`, 26, EVM],
  ['its own checksum', EVM, 3, EVM],
  ['one digit mistyped', EVM.replace('9858', '9859'), 3, ''],
  ['one letter in the wrong case', EVM.replace('EfFD', 'efFD'), 26, ''],
  ['a character too few', EVM.slice(0, -1), 3, ''],
  ['nothing', null, 3, ''],
  ['a cash address with its prefix', `bitcoincash:${BCH}`, 18, BCH],
  ['capitals, as codes hold it', BTC.toUpperCase(), 2, BTC],
  ['a TRON address', 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE', 1, 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE'],
])(
  'a typed address is converted to its usual form, or refused if it is mistyped: %s',
  (_, typed, family, formatted) => {
    expect(AccountHelpers.formatAddress(typed, family)).toBe(formatted);
  },
);

// One letter and up to 32 more characters are allowed, so 33 pass and 34 fail.
test.each([
  ['a', true],
  [`A${'b'.repeat(32)}`, true],
  [`A${'b'.repeat(33)}`, false],
  ['Ana 2', true],
  ['2 Ana', false],
  [' Ana', false],
  ['Ana-Lima', false],
  ['Zoë', false],
])('the name %j is valid: %s', (name, isValid) => {
  expect(AccountHelpers.isNameValid(name)).toBe(isValid);
});

test("a name or address can't be used twice in accounts and contacts, and an address is shown by its alias", async () => {
  const accounts = openAccountsStore();
  const contacts = openContactsStore();
  const account = { name: 'Savings', alias: '@savings', type: 0, hide: false, showOnHome: true, createdAt: 1 };
  await accounts.create({ id: `3-${EVM}`, address: EVM, family: 3, ...account });
  contacts.save(new Contact('Ana Lima', EVM, '@ana_lima', 26));

  const { isContactUnique, isAliasUniqueByFamily, getAliasByAddress } = AccountHelpers;
  // The account occupies the address on ETH and the contact occupies it on BSC, so only TRX is
  // left.
  expect([COIN.ETH, COIN.BSC, COIN.TRX].filter((family) => isContactUnique('address', EVM, family))).toEqual([
    COIN.TRX,
  ]);
  expect(['SAVINGS', 'ana lima', 'Bea'].filter((name) => isContactUnique('alias', name, 1))).toEqual(['Bea']);
  // The name belongs to the ETH account, so it is still free on BSC.
  expect([COIN.ETH, COIN.BSC].filter((family) => isAliasUniqueByFamily('savings', family))).toEqual([COIN.BSC]);
  // Empty and unknown addresses stay in the result, so each name keeps the position of its
  // address.
  expect(getAliasByAddress([EVM, '', '0x01'], 3)).toEqual(['@savings', '', '0x01']);
  expect(getAliasByAddress(EVM, 26)).toEqual(['@ana_lima']);
});

test('a new record gets the position after the last one', () => {
  const { greaterLastPosition } = AccountHelpers;
  expect(greaterLastPosition({ records: [{ position: 4 }, { position: 1 }] })).toBe(5);
  expect(greaterLastPosition({ records: [] })).toBe(0);
});

test('records are returned as copies', () => {
  const records = [{ position: 4 }];
  const copies = AccountHelpers.mapRealm({ records });
  expect(copies).toEqual(records);
  // Equal content isn't enough: each copy must be another object, so that changing its fields
  // leaves the record alone.
  expect(copies[0]).not.toBe(records[0]);
});

test('if both merged lists contain an item, the values of the first list are kept', () => {
  const first: { id: number; name: string; note?: string }[] = [{ id: 1, name: 'mine' }];
  const second = [
    { id: 1, name: 'theirs', note: 'kept' },
    { id: 2, name: 'new' },
  ];
  // Item 1 has no note in the first list, so the note from the second list fills the gap.
  expect(AccountHelpers.unionWith(first, second, 'id')).toEqual([
    { id: 1, name: 'mine', note: 'kept' },
    { id: 2, name: 'new' },
  ]);
});

test('the assets of a list of TRC20 tokens are marked as TRC20', () => {
  const assets = AccountHelpers.parseAssetMap([{ id: 'T1' }], 1, true);
  expect(assets).toEqual([{ id: 'T1', isTrc20: true, ruid: 'asset_1_T1' }]);
});
