import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { getItem, setItem } from '@/platform/keyValueStore';
import { AUTOSIGN_LIST } from '../base/constants';

const SITE = 'sunny.example';

/** Loads the module again, as when the wallet starts, with the list that is stored. */
async function open() {
  vi.resetModules();
  return (await import('./autoSignList')).autoSignList;
}
const stored = async () => JSON.parse((await getItem(AUTOSIGN_LIST)) ?? 'null');

beforeEach(() => vi.useFakeTimers({ toFake: ['Date'], now: 1000 }));
afterEach(() => vi.useRealTimers());

test('permissions survive a restart of the wallet and expire on time', async () => {
  await setItem(AUTOSIGN_LIST, 'no JSON');
  const list = await open();
  list.add(SITE, null, 5000);
  expect(list.isValid(SITE, null)).toBe(false);

  await list.load();
  list.add(SITE, 'TContract', 2000);
  list.add(SITE, null, 1500);
  list.add(SITE, 'TContract', 3000);
  const contract = { address: 'TContract', expireAt: 3000 };
  const message = { address: null, expireAt: 1500 };
  await vi.waitFor(async () => expect(await stored()).toEqual({ [SITE]: [contract, message] }));

  const next = await open();
  await next.load();
  vi.setSystemTime(1500);
  expect(next.isValid(SITE, null)).toBe(true);
  expect(next.isValid(`www.${SITE}`, null)).toBe(false);
  expect(next.isValid('constructor', null)).toBe(false);
  vi.setSystemTime(1501);
  expect(next.isValid(SITE, null)).toBe(false);
  expect(next.isValid(SITE, 'TContract')).toBe(true);
  await vi.waitFor(async () => expect(await stored()).toEqual({ [SITE]: [contract] }));
  next.remove(SITE, 'TContract');
  await vi.waitFor(async () => expect(await stored()).toEqual({ [SITE]: [] }));
});

test.each(['[]', '5', '{"sunny.example":5}', '{"sunny.example":[null]}'])(
  'stored data of the form %s gives no permission',
  async (text) => {
    await setItem(AUTOSIGN_LIST, text);
    const list = await open();
    await list.load();
    expect(list.isValid(SITE, null)).toBe(false);
  },
);
