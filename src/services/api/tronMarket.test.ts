/*
 * Tests the TRON settings, account names, exchange list and type names against a sandbox instead
 * of real servers. The sandbox is started first, and the modules under test are imported
 * dynamically after it, so that they load in the prepared environment. Single tests then steer the
 * sandbox's answers by path. The node settings are shared by the whole file, so the test that
 * changes them also has to put them back.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { afterEach, expect, onTestFinished, test, vi } from 'vitest';

const sandbox = await startWalletSandbox({ startingCoins: false });
const { ApiClient } = await import('./ApiClient');
const { NodeSettings } = await import('./NodeSettings');
const { getAccountName } = await import('./tronNode');

const ADDRESS = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

afterEach(() => vi.restoreAllMocks());

test('custom TRON nodes are stored only when both URLs are set, and leaving the test network restores the default nodes', async () => {
  const defaults = await NodeSettings.getAllNodesIp();
  // Registered before the first change, so the default nodes come back even if an expectation
  // fails.
  onTestFinished(() => NodeSettings.switchTestnet(false));
  await NodeSettings.setNodeIp('main', 'own:1');
  // One URL alone doesn't count as a custom configuration yet.
  expect(await NodeSettings.getStorageNodes()).toBeNull();
  await NodeSettings.setNodeIp('solidity', 'own:2');
  await NodeSettings.initNodes();
  expect(await NodeSettings.getAllNodesIp()).toEqual({ nodeIp: 'own:1', nodeSolidityIp: 'own:2', isTestnet: false });
  await NodeSettings.switchTestnet(true);
  expect((await NodeSettings.getAllNodesIp()).isTestnet).toBe(true);
  await NodeSettings.switchTestnet(false);
  // The custom nodes are gone as well: the result is the defaults from the beginning, not own:1
  // and own:2.
  expect(await NodeSettings.getAllNodesIp()).toEqual(defaults);
});

// Nodes return names as hexadecimal text. The "ë" takes two bytes in UTF-8, so decoding byte by
// byte would fail here. An account without a name is shown by its address.
test.each([
  [{ account_name: Buffer.from('Zoë').toString('hex') }, 'Zoë'],
  [{}, ADDRESS],
])('the name of the account %o is %s', async (account, name) => {
  sandbox.steer('/node/tron/wallet/getaccount', new Reply(200, account));
  expect(await getAccountName(ADDRESS)).toBe(name);
});

test('exchanges get data from the CMS, and are sorted by the preferred token and then by price change', async () => {
  // The expected order is 4, 1, 3, 2. Exchange 4 comes first because of its token, despite its
  // small variation. Then 5 precedes -7, and a variation of 0 is sorted like a missing one, as
  // -999, which puts exchange 2 last.
  const listed = [
    { exchangeId: 1, variation: 5 },
    { exchangeId: 2, variation: 0 },
    { exchangeId: 3, variation: -7 },
    { exchangeId: 4, firstTokenId: '1000018', variation: 1 },
  ];
  // The CMS sends images separately: the entry only links to an asset by its id, and the asset's
  // URL has no protocol.
  const picture = { sys: { id: 'p' }, fields: { file: { url: '//images.example/one.png' } } };
  const link = { sys: { type: 'Link', linkType: 'Asset', id: 'p' } };
  const entry = (fields: object) => ({ sys: { id: 'e' }, fields });
  const answer = {
    total: 2,
    items: [
      entry({ exchangeId: 1, isEnabled: true, firstTokenAbbr: 'ONE', firstTokenImage: link }),
      entry({ exchangeId: 2, isEnabled: false, firstTokenAbbr: 'TWO' }),
    ],
    includes: { Asset: [picture] },
  };
  // Keeps the function from before the spy. Calling `fetch` by its global name inside the mock
  // would call the mock again, without end.
  const reach = fetch;
  vi.spyOn(globalThis, 'fetch').mockImplementation(async (address, init) =>
    String(address).startsWith('https://cdn.contentful.com/') ? Response.json(answer) : reach(address, init),
  );
  sandbox.steer('/exchange', new Reply(200, listed));
  const exchanges = await ApiClient.getExchangesList();
  expect(exchanges.map(({ exchangeId }) => exchangeId)).toEqual([4, 1, 3, 2]);
  expect(exchanges[1]).toMatchObject({ firstTokenAbbr: 'ONE', firstTokenImage: 'https://images.example/one.png' });
  // The entry for exchange 2 isn't enabled, so its data must not be merged.
  expect(exchanges[3]).not.toHaveProperty('firstTokenAbbr');
});

test('only known transaction types have a name', () => {
  // 0 and 45 aren't in the table, and '1' is a string whereas the keys are numbers. The cast lets
  // the wrong type through the compiler.
  const names = [31, 0, 45, '1'].map((contractType) => ApiClient.getContractType({ contractType } as object));
  expect(names).toEqual(['Smart Contract', ...Array(3).fill('Unregistred Name')]);
});
