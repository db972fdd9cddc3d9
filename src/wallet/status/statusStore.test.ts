/*
 * Exercises the settings store inside the wallet sandbox, with a mocked biometric prompt whose
 * signatures are predictable. The tests share one store and one prompt counter, which are reset
 * before each test. They cover the defaults, the PIN's encryption and migration, and which swap
 * back end answers get stored.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { beforeEach, expect, test, vi } from 'vitest';

const signature = vi.hoisted(() => ({ prompts: 0, refuses: false }));
vi.mock('@/platform/biometrics', () => ({
  createBiometricKey: async () => {},
  signWithBiometrics: async (payload: string) => {
    // Counted before the refusal, so a cancelled prompt counts too.
    signature.prompts++;
    if (signature.refuses) throw new Error('Cancelled');
    // The same payload gives the same passphrase, which lets a test encrypt a PIN as an older
    // version did.
    return `signature of "${payload}"`;
  },
}));

const sandbox = await startWalletSandbox();
/**
 * Imported only after the sandbox has started, because the module opens its database while it
 * loads.
 */
const { statusStore } = await import('./statusStore');
const { keyValueStorage } = await import('../keyValueStorage');
const { eraseDatabase } = await import('@/platform/database');
const { statusDatabase } = await import('./schema');
const PIN = '482913';

beforeEach(() => {
  Object.assign(signature, { prompts: 0, refuses: false });
  eraseDatabase(statusDatabase.path);
});

test('the settings have their default values at the first start', async () => {
  expect(statusStore.current).toMatchObject({
    amountVisible: true,
    homeOrderBy: 'RELEVANCE',
    notificationEnabled: true,
    alwaysAskPin: true,
    payFeeWithSwapToken: true,
    showAppePayAlert: true,
    isActive: false,
    referral: '',
    currency: { name: 'TRX', price: 1 },
  });
  // Read from the key-value storage, so it is independent of the record's `currency`, which is TRX
  // here.
  expect(await statusStore.getCurrency()).toBe('USD');
  expect(await statusStore.getGlobalTheme()).toBe('DARK');
  statusStore.initExplainFee();
  expect(statusStore.getExplainFee(1)?.show, 'TRON has tokens').toBe(true);
  expect(statusStore.getExplainFee(2)?.show, 'Bitcoin has no tokens').toBe(false);
});

test("the PIN can only be decrypted with the user's fingerprint or face", async () => {
  await statusStore.createBiometry(PIN);
  statusStore.biometry = true;
  expect(await statusStore.getEncryptedPin()).toBe(PIN);
  expect(statusStore.current.encryptedPin).not.toContain(PIN);
  signature.refuses = true;
  // The rejection passes through `openPin` uncaught. An empty PIN would instead mean that it can't
  // be decrypted any more.
  await expect(statusStore.getEncryptedPin()).rejects.toThrow('Cancelled');
});

test("a PIN from an older version needs a second biometric prompt once, and a decrypted text that isn't a PIN is ignored", async () => {
  statusStore.biometry = false;
  await statusStore.setEncryptedPin(PIN, 'signature of ""');
  await keyValueStorage.set('@Corvane:encryptedPin', statusStore.current.encryptedPin);
  await keyValueStorage.set('@Corvane:useBiometry', 'true');
  await statusStore.migrate.biometry();
  // The PIN is awaited first, so `prompts` includes the prompts of this call.
  const open = async () => ({ pin: await statusStore.getEncryptedPin(), prompts: signature.prompts });
  expect(await open()).toEqual({ pin: PIN, prompts: 2 });
  // The counter is cumulative: 2 prompts before, plus 1 now, because the first call stored the
  // resealed PIN.
  expect(await open()).toEqual({ pin: PIN, prompts: 3 });
  expect(await keyValueStorage.get('@Corvane:useBiometry')).toBeNull();
  await statusStore.setEncryptedPin('not a PIN', 'signature of ""');
  const before = statusStore.current.encryptedPin;
  expect(await statusStore.getEncryptedPin()).toBe('');
  expect(statusStore.current.encryptedPin).toBe(before);
});

test('a deposit address that is invalid on its network is never stored', async () => {
  const answer = (...addresses: object[]) =>
    sandbox.steer('/graphql/swap', new Reply(200, { data: { status: { addresses } } }));
  const address = 'bc1qcr8te4kr609gcawutmrza0j4xv80jy8z306fyu';
  // Only the BTC entry passes: the same address fails the check for LTC, and XYZ isn't a key of
  // `COIN`.
  answer({ network: 'BTC', address }, { network: 'LTC', address }, { network: 'XYZ', address });
  await statusStore.setSwapDepositAddress();
  // An empty list must not overwrite the stored address.
  answer();
  await statusStore.setSwapDepositAddress();
  expect(statusStore.getSwapDepositAddressByNetwork(2)).toMatchObject({ address });
  expect(statusStore.getSwapDepositAddressByNetwork(5)).toEqual({});
});

test('a fee below one gwei is stored', async () => {
  const estimatedFee = { low: 0.1, standard: 1.5, high: 2 };
  sandbox.steer('/graphql/swap', new Reply(200, { data: { estimatedFee } }));
  await statusStore.setEstimatedNetworkFee('ETH');
  expect(statusStore.getEstimatedNetworkFee('ETH')).toMatchObject(estimatedFee);
  // Low and standard are dropped before saving, so 0.1 and 1.5 remain, while high changes from 2
  // to 3.
  sandbox.steer('/graphql/swap', new Reply(200, { data: { estimatedFee: { low: 0, standard: 0, high: 3 } } }));
  await statusStore.setEstimatedNetworkFee('ETH');
  expect(statusStore.getEstimatedNetworkFee('ETH'), 'a fee of 0 counts as missing').toMatchObject({
    ...estimatedFee,
    high: 3,
  });
});
