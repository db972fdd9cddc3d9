/*
 * Runs whole wallets over a map in memory that serves as the phone's storage, and checks what the
 * key store keeps and when it opens. Several wallets share one map: a newly opened one remembers
 * nothing, so it sees only what was really written. Failures are staged by replacing single
 * storage methods or by editing the stored text, which consists of a version number, a length and
 * the contents. Later tests cover simultaneous changes, the rules for accounts, and texts that
 * another phone with the same words can read.
 */
import { expect, test } from 'vitest';
import { ACCOUNT_TYPE, COIN } from '../coins.ts';
import { openWallet, PIN, storageOver, WORDS } from '../testWallet.ts';

const WRONG_PIN = '314158';
const KEY = '46'.repeat(32);

test('the key store opens only with the right PIN, and only on its device', async () => {
  const values = new Map<string, string>();
  const storage = storageOver(values);
  const wallet = openWallet({ storage });
  expect(await wallet.validatePIN(PIN)).toBe(false);

  const { mnemonic, initialized } = await wallet.generateKeyStore(PIN);
  expect(initialized).toBe(true);
  await wallet.addAccount(PIN, COIN.ETH, ACCOUNT_TYPE.PRIVATEKEY, { privateKey: KEY });
  const { privateKey } = await wallet.getAccount(PIN, COIN.ETH, '0x9d8A62f656a8d1615C1294fd71e9CFb3E4855A4F');
  expect(privateKey).toBe(KEY);

  // The first wallet may still hold the derived key in memory, while the second must stretch the
  // PIN again with the stored salt. Both have to give the same answers.
  for (const [name, same] of Object.entries({ wallet, 'after a restart': openWallet({ storage }) })) {
    expect(await same.validatePIN(PIN), name).toBe(true);
    expect(await same.getKeyStore(PIN), name).toEqual({ mnemonic });
    expect(await same.validatePIN(WRONG_PIN), name).toBe(false);
    await expect(same.getKeyStore(WRONG_PIN), name).rejects.toThrow('The PIN is wrong');
  }
  // The device's secret is part of the key. With another one, decryption fails although the PIN
  // and the storage are the same.
  expect(await openWallet({ storage, device: 'other' }).validatePIN(PIN)).toBe(false);

  const stored = [...values.values()].join();
  for (const [name, secret] of Object.entries({ mnemonic, KEY, PIN })) expect(stored, name).not.toContain(secret);
});

/** A key store that stretches the PIN with only 2,000 iterations. Phones without a native PBKDF2 wrote such files. */
const WEAKER = `1 455 {"salt":"U9A1tSczU7glOWjlqn8qlA==","iterations":2000,"version":1,"data":"${[
  '5Vj3lMjjIE9As5z7ufm9VkBSFbH1+pbMPAQn54aNvZ1DVyZwxvrVllidMn18VpjQp1UOghvri2UeYmc3HyfCAPmuHMSgmk5EKMXXT2BaW8LY',
  'daVrHVy8rzsdNF/VCPQxr07Y91odYq3w/I7PB6S4AX+Oucs6JcXJjebNb+idAwcjPESKpwMsteYo0GzvMZzWopi3x2/WPPS/XiicVDKqZStl',
  '6+hCS0jNRjI1GTROm6D8Lvho6YZQjv0PngSaWsF+HNcLytXiZwWsqc7YidZs5V9E4vz5icIkeNBsVjE+tJel9Z5YAngNHjFscPPaUOR6lsrs',
  'G8afDNxPkYp+imM6JIxrAfAnuBxoPFHRpVMSK4wwOMZwHU44SBh/OSrZ',
].join('')}"}`;

test('a key store with too few iterations opens, and is encrypted again as soon as it can be written', async () => {
  const values = new Map([['keystore.a', WEAKER]]);
  const storage = storageOver(values);
  const full = async () => Promise.reject(new Error('The disk is full'));
  // The new encryption would go to `keystore.b` and fails, but `open` ignores that error and
  // returns the contents it has already decrypted.
  expect(await openWallet({ storage: { ...storage, set: full } }).getKeyStore(PIN)).toEqual({ mnemonic: WORDS });
  // Decryption fails before `seal` is reached, so a wrong PIN can't encrypt the key store anew,
  // even when the storage works.
  expect(await openWallet({ storage }).validatePIN(WRONG_PIN)).toBe(false);
  expect(values).toEqual(new Map([['keystore.a', WEAKER]]));

  await openWallet({ storage }).addAccount(PIN, COIN.TRX, ACCOUNT_TYPE.MNEMONIC);
  expect([...values.values()].join()).toContain('"iterations":600000');
  const wallet = openWallet({ storage });
  expect(await wallet.getKeyStore(PIN)).toEqual({ mnemonic: WORDS });
  expect(await wallet.listAccounts(PIN)).toHaveLength(1);
});

// Only the first case reports an error. The other two resolve, so the wallet notices them only
// because `write` reads the value back and compares it.
test.each([
  ['fails', async () => Promise.reject(new Error('The disk is full'))],
  [
    'writes only a part',
    async (values: Map<string, string>, key: string, value: string) => void values.set(key, value.slice(9)),
  ],
  ['ignores every write', async () => {}],
])('if the storage %s, the wallet stays as it was', async (_, set) => {
  const values = new Map<string, string>();
  const good = storageOver(values);
  await openWallet({ storage: good }).generateKeyStore(PIN, WORDS);

  const broken = openWallet({ storage: { ...good, set: (key, value) => set(values, key, value) } });
  await expect(broken.generateKeyStore('000000')).rejects.toThrow();
  await expect(broken.addAccount(PIN, COIN.TRX, ACCOUNT_TYPE.MNEMONIC)).rejects.toThrow();
  const wallet = openWallet({ storage: good });
  expect(await wallet.getKeyStore(PIN)).toEqual({ mnemonic: WORDS });
  expect(await wallet.listAccounts(PIN)).toEqual([]);
});

test("writes that failed don't take effect later, even if a new version is complete and couldn't be removed", async () => {
  const values = new Map<string, string>();
  const good = storageOver(values);
  await openWallet({ storage: good }).generateKeyStore(PIN, WORDS);

  let isBroken = false;
  let canRemove = false;
  let written = 0;
  const refuse = async () => Promise.reject(new Error('The disk is busy'));
  const wallet = openWallet({
    storage: {
      get: (key) => (isBroken ? refuse() : good.get(key)),
      // The value arrives on the disk, but from here on reading is refused. So `write` can't
      // confirm it and rejects, and version 2 stays complete in `keystore.b`, because removing it
      // is refused too.
      set: (key, value) => {
        isBroken = true;
        written += 1;
        // The disk stores the first value completely, and nothing of the second.
        return written === 1 ? good.set(key, value) : refuse();
      },
      remove: (key) => (canRemove ? good.remove(key) : refuse()),
    },
  });
  // Both refused values must be remembered. After the second attempt, `keystore.b` still holds the
  // first one with the higher version number 2, so forgetting it would let the PIN 000000 win over
  // version 1.
  for (const pin of ['000000', '111111']) {
    await expect(wallet.generateKeyStore(pin), pin).rejects.toThrow('The disk is busy');
    isBroken = false;
    expect(await wallet.getKeyStore(PIN), `after ${pin}`).toEqual({ mnemonic: WORDS });
  }
  canRemove = true;
  // This read removes the rejected value at last. The wallet opened next knows of no rejected
  // values and would otherwise take version 2 as the newest.
  expect(await wallet.getKeyStore(PIN)).toEqual({ mnemonic: WORDS });
  expect(await openWallet({ storage: good }).getKeyStore(PIN), 'after a restart').toEqual({ mnemonic: WORDS });
});

test("an interrupted write is ignored, and a damaged key store isn't reported as a wrong PIN", async () => {
  const values = new Map<string, string>();
  const wallet = openWallet({ storage: storageOver(values) });
  await wallet.generateKeyStore(PIN, WORDS);
  const [[key, value] = ['', '']] = values;

  // Imitates an interrupted write: version 2 is newer, but its last character is missing, so the
  // length doesn't match and version 1 counts.
  values.set('keystore.b', value.replace(/^1/, '2').slice(0, -1));
  expect(await wallet.getKeyStore(PIN)).toEqual({ mnemonic: WORDS });
  // Now neither value is complete. Something is stored all the same, so the error is
  // `KeyStoreDamaged` and not `PinRefused`.
  values.set(key, value.slice(0, 40));
  await expect(wallet.validatePIN(PIN)).rejects.toThrow('The key store is damaged');
  // Writing needs no readable old version: the numbering starts again at 1 in `keystore.a`, and
  // the cut value in `keystore.b` stays ignored.
  await wallet.generateKeyStore(PIN, WORDS);
  expect(await wallet.validatePIN(PIN)).toBe(true);
});

test('accounts that are added at the same time are all kept', async () => {
  const wallet = openWallet();
  await wallet.generateKeyStore(PIN, WORDS);
  const vaults = [0, 1, 2, 3, 4];
  // The calls overlap. Without the queue in `inTurn`, several would read the same list, and the
  // last write would drop the accounts of the others.
  await Promise.all(
    vaults.map((vaultNumber) => wallet.addAccount(PIN, COIN.BTC, ACCOUNT_TYPE.MNEMONIC, { vaultNumber })),
  );
  expect((await wallet.listAccounts(PIN)).map(({ vaultNumber }) => vaultNumber)).toEqual(vaults);
  expect(await wallet.listAccounts(PIN, COIN.ETH)).toEqual([]);
});

test('holds derived, imported and watched accounts, and refuses duplicates', async () => {
  const wallet = openWallet();
  await wallet.generateKeyStore(PIN, WORDS);
  const add = (...request: Parameters<typeof wallet.addAccount> extends [string, ...infer Rest] ? Rest : never) =>
    wallet.addAccount(PIN, ...request);

  const path = "44'/195'/1'";
  const { address } = await add(COIN.TRX, ACCOUNT_TYPE.MNEMONIC, { vaultNumber: 1, path });
  expect(address).toBe('TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2');
  const { privateKey } = await wallet.getAccount(PIN, COIN.TRX, address);
  expect(await wallet.getAddressFromPK(COIN.TRX, privateKey)).toEqual({ address });
  await expect(add(COIN.TRX, ACCOUNT_TYPE.PRIVATEKEY, { privateKey })).rejects.toThrow('account already exists');

  // This is the first Ethereum address of the words, in lower case. The duplicate below must be
  // found whatever the case of the letters, while the same address on BSC is a separate account.
  const watched = '0x9858effd232b4033e47d90003d41ec34ecaeda94';
  await add(COIN.ETH, ACCOUNT_TYPE.READONLY, { address: watched });
  await add(COIN.BSC, ACCOUNT_TYPE.MNEMONIC);
  await expect(add(COIN.ETH, ACCOUNT_TYPE.MNEMONIC)).rejects.toThrow('account already exists');
  await expect(wallet.signMessage(PIN, COIN.ETH, watched, '00')).rejects.toThrow('only watches');

  expect(await wallet.deleteAccount(PIN, COIN.ETH, watched)).toEqual({ success: true });
  expect(await wallet.deleteAccount(PIN, COIN.ETH, watched)).toEqual({ success: false });
  expect(await wallet.getAccount(PIN, COIN.BSC, watched)).toMatchObject({ type: ACCOUNT_TYPE.MNEMONIC });

  await expect(wallet.deleteAlldata(WRONG_PIN)).rejects.toThrow('The PIN is wrong');
  await wallet.deleteAlldata(PIN);
  expect(await wallet.validatePIN(PIN)).toBe(false);
});

test("a restored wallet can decrypt its texts under a new PIN, another wallet can't", async () => {
  const old = openWallet();
  const restored = openWallet({ device: 'new phone' });
  const other = openWallet();
  await old.generateKeyStore(PIN, WORDS);
  // The device, the PIN and the case of the words differ, but the words give the same seed, and
  // the key for texts depends on nothing else.
  await restored.generateKeyStore('271828', WORDS.toUpperCase());
  await other.generateKeyStore(PIN);

  const { message } = await old.encryptInfo(PIN, 'Zoë, 0x12');
  expect(Buffer.from(message, 'base64').toString('latin1')).not.toContain('0x12');
  expect(await restored.decryptInfo('271828', message)).toEqual({ message: 'Zoë, 0x12' });
  await expect(other.decryptInfo(PIN, message)).rejects.toThrow('not encrypted by this wallet');
  await expect(old.decryptInfo(WRONG_PIN, message)).rejects.toThrow('The PIN is wrong');
});
