/*
 * Checks the helpers for assets and texts with fixed inputs, without a store or a network. Simple
 * calls sit in one table of name, result and expected value. The parsers of TRON resources and of
 * account balances have tests of their own, since they return nested objects, and the badges have
 * a table by chain, asset and contract flag.
 */
import type { CoinId } from '@wallet-sdk/coins';
import { expect, test } from 'vitest';
import * as assets from './assets';
import * as texts from './texts';

/**
 * Mixed case on purpose: the id must come out in lower case, and USDT must be recognised in
 * capitals as well.
 */
const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
/**
 * TRON addresses are case-sensitive, so normalizing must leave this one as it is.
 */
const TRON_ADDRESS = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
/**
 * Adds up to 1.5 + 2 + 3 = 6.5 TRX; the missing delegated energy counts as zero.
 */
const freeze = { bandwidth: { frozen: '1.5', delegated: '2' }, energy: { frozen: '3' } };

/**
 * The helpers are called while this table is built, so one that throws stops the whole file, not
 * just its own row. Fees are given in base units: 37500 becomes 0.000375 BNB with 8 decimals, and
 * 15 becomes 0.000015 XRP with 6. Ten characters are already shortened, nine are not, and an empty
 * text counts as one word.
 */
const cases: [string, unknown, unknown][] = [
  ['an Ethereum token id', assets.normalizeAssetId(3, USDT), USDT.toLowerCase()],
  ['an id of a family given by ticker', assets.normalizeAssetId('BSC', 'ABC'), 'abc'],
  ['a ticker as id', assets.normalizeAssetId(3, 'TRX'), '1'],
  ['a TRON token id', assets.normalizeAssetId(1, TRON_ADDRESS), TRON_ADDRESS],
  ['a coin id as number', assets.isMainToken(26), true],
  ['a TRC10 id', assets.isMainToken('1002000'), false],
  ['the flag of a BEP20 token', assets.getAssetOptions({ family: 26, isBEP20: true }), true],
  ['the flag of a bitcoin', assets.getAssetOptions({ family: 2 }), null],
  ['USDT in capitals', assets.isUSDT(USDT.toUpperCase()), true],
  ['a token without ticker', assets.formatID('1002000', '', 'BitTorrent', 1), '#1002000'],
  ['a coin without ticker', assets.formatID('1', '', 'Tron', 1), 'Tron'],
  ['frozen TRX', assets.parseFrozenByCoin({ id: '1', freeze }, 1), '6.5'],
  ['frozen TRX of a token', assets.parseFrozenByCoin({ id: '1002000', freeze }, 1), '0'],
  ['reserved XRP', assets.parseFrozenByCoin({ reservedBalance: 20 }, 4), '20'],
  ['unconfirmed bitcoin', assets.parseFrozenByCoin({ unconfirmedBalance: '0.5' }, 2), '0.5'],
  ['a BNB fee', assets.convertCurrentNetworkFee('BNB', { low: 37500 }).low, 0.000375],
  ['an XRP fee', assets.convertCurrentNetworkFee('XRP', { high: 15 }).high, 0.000015],
  ['a shortened address', texts.shortenString(TRON_ADDRESS), 'TGrLpr...EsbKsE'],
  ['a long alias', texts.shortenString('@Pelora_Rewards'), '@Pelora_Rewards'],
  ['exactly ten characters', texts.middleEllipsizeMode('abcdefghij'), 'abcde...fghij'],
  ['nine characters', texts.middleEllipsizeMode('abcdefghi'), 'abcdefghi'],
  ['an alias', texts.formatAlias(' Ana Lima '), '@ana_lima'],
  ['an alias of an alias', texts.formatAlias('@Ana'), '@ana'],
  ['no alias', texts.formatAlias(''), null],
  ['twelve words', texts.countWords('  a b  c d e f g h i   j k l '), 12],
  ['words one a line', texts.countWords('a\nb\r\nc\td'), 4],
  ['no words', texts.countWords(''), 1],
  ['a cash address', texts.removeBCHPrefix('bitcoincash:qq'), 'qq'],
  ['an address twice prefixed', texts.addBCHPrefix('bitcoincash:qq'), 'bitcoincash:qq'],
];

test.each(cases)('helpers for assets and texts return the right value: %s', (_name, answer, expected) =>
  expect(answer).toEqual(expected),
);

test('the resources of a TRON account are divided into frozen for itself, frozen for others, and still available', () => {
  // Amounts are in millionths of a TRX, as numbers or strings. Entries with `delegateTo` are
  // frozen for others.
  const frozenList = [
    { type: 'ENERGY', amount: 5_000_000, delegateTo: 'T1' },
    { type: 'BANDWIDTH', amount: '1500000', freezeExpire: 1700 },
    { type: 'ENERGY', amount: 250_000, delegateTo: 'T2' },
  ];
  const details = { frozenList, bandwidthTotal: 600, bandwidthUsed: '20' };
  // Available bandwidth is 600 - 20 = 580, and the two delegated energy entries add up to 5 + 0.25
  // = 5.25. Energy has no totals here, so its amount is '0' rather than NaN.
  expect(assets.parseTRXFreezeObject({ address: 'T', details })).toEqual({
    address: 'T',
    bandwidth: { expires: '1700', amount: '580', frozen: '1.5', delegated: '0' },
    energy: { expires: '0', amount: '0', frozen: '0', delegated: '5.25' },
  });
});

test('balances are grouped by address and asset, with the frozen part separate', () => {
  // The balance must be exactly 0.3, while plain floating-point subtraction of 5 from 5.3 gives
  // 0.2999999999999998. The second asset has no amounts and the second account no balances: they
  // yield zeros and an empty object.
  const balances = [{ id: 1, amount: '5.3', totalFrozen: 5, precision: 6 }, { id: '1002000' }];
  expect(assets.parseAllAccountsBalanceAPI([{ address: 'T1', balances }, { address: 'T2' }])).toEqual([
    {
      address: 'T1',
      tokens: { 1: { balance: 0.3, frozen: 5, precision: 6 }, 1002000: { balance: 0, frozen: 0, precision: 0 } },
    },
    { address: 'T2', tokens: {} },
  ]);
});

// Where the id equals the chain's number, the asset is the chain's own coin. It has no badge on 1,
// 2 and 3, but does on 26 and 17.
test.each<[CoinId, string, boolean | null, string | null]>([
  [1, '1', false, null],
  [1, '1002000', false, 'TRC10'],
  [1, 'T1', true, 'TRC20'],
  [3, '3', false, null],
  [3, '0xa', true, 'ERC20'],
  [26, '26', false, 'BEP20'],
  [17, '17', false, 'BEP2'],
  [2, '2', null, null],
])('on the chain %i, the asset %s (with a contract: %s) has the badge %s', (family, id, flag, label) => {
  expect(assets.getBadgeLabel(family, id, flag)).toBe(label);
});
