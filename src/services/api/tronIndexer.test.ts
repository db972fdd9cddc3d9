/*
 * Checks that an account is read the same from both formats of the TRON indexer. One table holds
 * two answers that describe the same account, and a single test body runs for each of them with
 * `fetch` replaced, so no request leaves the test. The result is compared directly and also after
 * `parseTRXFreezeObject`, which shows that the details suit the code that consumes them. A number
 * changed in one answer must be changed in the other too.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { parseTRXFreezeObject } from '@/utils/assets';
import { fetchTronAccount, type TronAccount } from './tronIndexer';

const ADDRESS = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const REPRESENTATIVE = 'TV5kjP2vjeQ1QYSe4JuHdoHxjo7knVFeg9';

/**
 * `address` must equal the requested one and `balance` must consist of digits, or
 * `fetchTronAccount` throws.
 */
const basics = { address: ADDRESS, balance: '5000000', unconfirmedBalance: '0', unconfirmedTxs: 0, txs: 3 };
const token = { type: 'TRC20', name: 'Tether USD', symbol: 'USDT', decimals: 6, balance: '1000000000' };

afterEach(() => vi.restoreAllMocks());

test.each([
  [
    'the format of newer indexers',
    {
      ...basics,
      tokens: [{ ...token, standard: 'TRC20', contract: USDT, transfers: 4 }],
      chainExtraData: {
        payloadType: 'tron',
        payload: {
          availableStakedBandwidth: 900,
          totalStakedBandwidth: 1500,
          availableFreeBandwidth: 255,
          totalFreeBandwidth: 600,
          availableEnergy: 64_000,
          totalEnergy: 70_000,
          stakingInfo: {
            stakedBalance: '30000000',
            stakedBalanceEnergy: '20000000',
            stakedBalanceBandwidth: '10000000',
            totalVotingPower: '30',
            availableVotingPower: '5',
            unclaimedReward: '1234',
            votes: [{ address: REPRESENTATIVE, voteCount: '25' }],
            latestWithdrawTime: 1_767_225_600,
          },
        },
      },
    },
  ],
  [
    'the format of older indexers',
    {
      ...basics,
      tokens: [{ ...token, id: USDT }],
      details: {
        frozenList: [
          { type: 'BANDWIDTH', amount: 10_000_000 },
          { type: 'ENERGY', amount: 20_000_000 },
        ],
        bandwidthTotal: 2100,
        bandwidthUsed: 945,
        energyTotal: 70_000,
        energyUsed: 6000,
        voteList: { [REPRESENTATIVE]: 25 },
        allowance: '1234',
        lastWithdraw: 1_767_225_600_000,
      },
    },
  ],
])('an account in %s is read with its tokens, resources, votes and rewards', async (_, answer) => {
  // A response's body can be read only once, so this mock serves a single request per test.
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(Response.json(answer));
  const account: TronAccount = await fetchTronAccount(ADDRESS);
  // A partial match, because the two formats leave different extra fields on the token.
  expect(account.tokens).toMatchObject([{ id: USDT, balance: '1000000000', decimals: 6, symbol: 'USDT' }]);
  const { voteList, allowance, lastWithdraw } = account.details ?? {};
  // The newer format reports the last withdrawal in seconds and vote counts as strings. Both are
  // expected in the older form: milliseconds and numbers.
  expect({ voteList, allowance, lastWithdraw }).toEqual({
    voteList: { [REPRESENTATIVE]: 25 },
    allowance: '1234',
    lastWithdraw: 1_767_225_600_000,
  });
  const nothingElse = { expires: '0', delegated: '0' };
  // The amounts are what is left: 900 + 255 = 1155 bandwidth in the newer format and 2100 - 945 =
  // 1155 in the older one, and 70000 - 6000 = 64000 energy. The frozen 10000000 and 20000000 sun
  // appear as 10 and 20 TRX.
  expect(parseTRXFreezeObject(account)).toEqual({
    address: ADDRESS,
    bandwidth: { amount: '1155', frozen: '10', ...nothingElse },
    energy: { amount: '64000', frozen: '20', ...nothingElse },
  });
});
