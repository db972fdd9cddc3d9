/*
 * Tests the client for EVM chains against a sandbox that plays the node, with requests sent
 * through `fetch`. Each test gets a new sandbox, and `open` funds the sender there and creates the
 * client for ETH or BSC. A payment is built, signed and submitted, and stays pending until the
 * test calls `mine`, so the order of these steps decides which balances and nonces the client
 * sees. Results are compared with the sandbox's own ledger, down to the last wei.
 */
import { secp256k1 } from '@noble/curves/secp256k1.js';
import { Interface, verifyMessage } from 'ethers';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { CODED_ADDRESS } from '../../sandbox/chains/evmLedger.ts';
import { type Sandbox, startSandbox } from '../../sandbox/index.ts';
import { encodeAddress } from '../addresses/index.ts';
import { COIN } from '../coins.ts';
import { createJsonRequest } from '../http.ts';
import type { SdkBuild, SdkSendOptions } from '../types.ts';
import { createEvmChain } from './index.ts';

const GWEI = 10n ** 9n;
const ETHER = 10n ** 18n;
/**
 * Fee of a plain transfer at the default gas price of `open`: 21,000 gas at 20 gwei is 420,000
 * gwei, or 0.00042 ether.
 */
const GAS = 21_000n * 20n * GWEI;
const TOKENS = {
  ETH: '0xdAC17F958D2ee523a2206206994597C13D831ec7',
  BSC: '0x55d398326f99059fF775485246999027B3197955',
};

let sandbox: Sandbox;
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1), startingCoins: false });
});
afterEach(() => sandbox.close());

const KEY = new Uint8Array(32).fill(7);
const from = encodeAddress(COIN.ETH, secp256k1.getPublicKey(KEY));
/**
 * The recipient's key is 32 bytes of 8, so a test can also let the recipient pay.
 */
const to = encodeAddress(COIN.ETH, secp256k1.getPublicKey(new Uint8Array(32).fill(8)));

function open(ticker: keyof typeof TOKENS, wei: bigint) {
  const node = `${sandbox.url}/node/${ticker.toLowerCase()}`;
  const chain = createEvmChain(COIN[ticker], {
    node,
    request: createJsonRequest(fetch),
    // With these lists empty, the client can learn of a pending transaction only from the node.
    sent: () => [],
    lost: () => [],
  });
  if (wei) sandbox.chains.fund(ticker, from, wei);
  // The test's options are spread last, so they override the default gas limit and price.
  const build = (amount: bigint, options: SdkSendOptions = {}) =>
    chain.build({ from, to, amount, options: { gasLimit: '21000', gasPrice: String(20n * GWEI), ...options } });
  // Signs with the sender's key, so it can't submit payments from another address. A failed build
  // has an empty `rawTX`, for which `sign` throws.
  const submit = (planned: SdkBuild) => chain.submit(chain.sign(planned.rawTX, KEY));
  return {
    chain,
    build,
    submit,
    send: async (amount: bigint, options?: SdkSendOptions) => submit(await build(amount, options)),
    balance: (address: string, token?: string) => sandbox.chains.balance(ticker, address, token),
  };
}

test.each(['ETH', 'BSC'] as const)(
  '%s: coins and tokens arrive, but a transaction with a changed digit is refused',
  async (ticker) => {
    const { chain, build, submit, balance } = open(ticker, 2n * ETHER);
    const tokenID = TOKENS[ticker];
    sandbox.chains.fund(ticker, from, 500n, tokenID);

    const planned = await build(ETHER);
    expect(planned).toMatchObject({ success: true, address: from, txID: '', specific: { fees: String(GAS) } });
    const signed = chain.sign(planned.rawTX, KEY);
    for (let place = 0; place < signed.rawTX.length; place += 7) {
      // The replacement always differs from the old digit: 0 becomes 1, and anything else becomes
      // 0.
      const digit = signed.rawTX[place] === '0' ? '1' : '0';
      const rawTX = signed.rawTX.slice(0, place) + digit + signed.rawTX.slice(place + 1);
      await expect(chain.submit({ ...signed, rawTX }), `digit ${place}`).rejects.toThrow('refused');
    }
    const id = chain.transactionId(signed);
    // The id is known from the signed bytes before the broadcast. That nothing is found also shows
    // that the refused copies left no transaction under this id.
    expect(await chain.find(id)).toBeUndefined();
    await chain.submit(signed);
    expect(await chain.find(id)).toMatchObject({ isFailed: false });

    // The first transaction is still pending, so the second one takes the next nonce.
    await submit(await build(200n, { tokenID, gasLimit: '90000' }));
    sandbox.chains.mine();
    expect(balance(to)).toBe(ETHER);
    expect(balance(to, tokenID)).toBe(200n);
    // Of the 500 token units, 200 were sent, so 300 remain.
    expect(await chain.account(from)).toMatchObject({
      balance: String(balance(from)),
      unconfirmedTxs: 0,
      tokens: { [tokenID]: { id: tokenID, balance: '300' } },
    });
    expect(await chain.isContract?.(tokenID)).toBe(true);
    expect(await chain.isContract?.(to)).toBe(false);
  },
);

test('sending the whole balance pays the fee from it, also when a transfer with a higher fee replaces the first', async () => {
  const { build, submit, balance } = open('ETH', ETHER);
  // The amount equals the balance, so the fee can't be added on top. The build succeeds by
  // lowering the amount that arrives.
  const planned = await build(ETHER);
  expect(planned).toMatchObject({ success: true, specific: { fees: String(GAS) } });
  await submit(planned);
  // Without the nonce of the pending transfer, the wallet doesn't know that the new one replaces it, and the balance
  // counts as reserved. So the result contains the fee, but no transaction to sign.
  expect(await build(ETHER, { gasPrice: String(40n * GWEI) })).toMatchObject({
    success: true,
    rawTX: '',
    specific: { fees: String(2n * GAS) },
  });
  // Nonce 0 is the one that the pending transfer uses, so only one of the two can be mined. The
  // recipient gets 1 ether less 0.00084, the doubled fee.
  await submit(await build(ETHER, { nonce: '0', gasPrice: String(40n * GWEI) }));
  sandbox.chains.mine();
  expect(balance(from)).toBe(0n);
  expect(balance(to)).toBe(ETHER - 2n * GAS);
});

test.each<[string, wei: bigint, amount: bigint, SdkSendOptions, reason: Partial<SdkBuild>]>([
  ['the gas costs the whole balance', GAS, GAS, {}, { code: 1 }],
  ['the gas limit is lower than any transfer needs', ETHER, 1n, { gasLimit: '20999' }, { code: 1 }],
  ['the gas price is 0', ETHER, 1n, { gasPrice: '0' }, { code: 1 }],
  ['the amount exceeds the balance', ETHER, ETHER + 1n, {}, { sendAll: true }],
  ['the amount exceeds the token balance', ETHER, 1n, { tokenID: TOKENS.ETH, gasLimit: '90000' }, { sendAll: false }],
])("a transfer can't be built: %s", async (_, wei, amount, options, reason) => {
  const { success, rawTX, code, sendAll } = await open('ETH', wei).build(amount, options);
  // `toEqual` ignores properties that are undefined. So a row that names only `code` also requires
  // `sendAll` to be undefined, and the other way round.
  expect({ success, rawTX, code, sendAll }).toEqual({ success: false, rawTX: '', ...reason });
});

test('a contract receives coins at the price of a plain transfer, unless the whole balance is sent', async () => {
  const { chain, submit, balance } = open('ETH', ETHER);
  const options = { gasLimit: '21000', gasPrice: String(20n * GWEI) };
  const pay = (amount: bigint) => chain.build({ from, to: CODED_ADDRESS, amount, options });
  const planned = await pay(ETHER / 2n);
  expect(planned.specific?.fees).toBe(String(GAS));
  await submit(planned);
  sandbox.chains.mine();
  expect(balance(CODED_ADDRESS)).toBe(ETHER / 2n);
  // The contract uses 33 gas more than a plain transfer, so the sender pays 420,660 gwei although
  // the build showed 420,000. A transaction can't use more gas than its limit, so the signed limit
  // must be above the 21,000 in `options`.
  expect(balance(from)).toBe(ETHER / 2n - 21_033n * 20n * GWEI);
  expect(await pay(balance(from))).toMatchObject({ success: true, specific: { fees: String(GAS) } });
});

test('a payment that needs unconfirmed incoming coins has to wait for them', async () => {
  const { chain, build } = open('ETH', 0n);
  sandbox.chains.fund('ETH', to, 2n * ETHER);
  const options = { gasLimit: '21000', gasPrice: String(20n * GWEI) };
  const gift = await chain.build({ from: to, to: from, amount: ETHER, options });
  // Signed with the recipient's key, because this payment goes the other way. It isn't mined yet,
  // so the next build fails with code 2, and the same build succeeds after `mine`.
  await chain.submit(chain.sign(gift.rawTX, new Uint8Array(32).fill(8)));
  expect(await build(ETHER / 2n)).toMatchObject({ success: false, code: 2 });
  sandbox.chains.mine();
  expect(await build(ETHER / 2n)).toMatchObject({ success: true });
});

test('a contract is called by method and parameters, or with the data and value that a web page gives', async () => {
  const { chain, submit, balance } = open('BSC', ETHER);
  const token = TOKENS.BSC;
  sandbox.chains.fund('BSC', from, 500n, token);
  const gas = { gasLimit: '90000', gasPrice: String(20n * GWEI) };
  const call = (contract: string, method: string, parameters: Record<string, string>[], options = {}) =>
    chain.call?.(from, contract, method, parameters, { ...gas, ...options }) as Promise<SdkBuild>;

  await submit(await call(token, 'transfer(address,uint256)', [{ address: to }, { uint256: '100' }]));
  const contractData = new Interface(['function transfer(address, uint256)']).encodeFunctionData('transfer', [to, 50]);
  await submit(await call(token, '', [], { contractData, callValue: '' }));
  // Without a method or data, the call is a plain transfer to an ordinary address. The value may
  // be hexadecimal: 0x10 is 16 wei.
  await submit(await call(to, '', [], { contractData: '', callValue: '0x10' }));
  sandbox.chains.mine();
  expect(balance(to, token)).toBe(150n);
  expect(balance(to)).toBe(16n);
  // The amount sent to a contract is never reduced to fit the balance.
  expect(await call(to, '', [], { callValue: String(ETHER) })).toMatchObject({ success: false, code: 1 });
  // The method takes two parameters but gets one. This rejects, unlike a lack of coins, which
  // resolves with a code.
  await expect(call(token, 'approve(address,uint256)', [{ uint256: '1' }])).rejects.toThrow("don't fit");
});

test("a message is signed with Ethereum's prefix", () => {
  const signature = open('ETH', 0n).chain.signMessage?.(new TextEncoder().encode('Sign in'), KEY);
  // `verifyMessage` adds the prefix itself and recovers the signer's address, so the result
  // matches only if the client signed the same prefixed bytes.
  expect(verifyMessage('Sign in', signature ?? '')).toBe(from);
});

test("refuses to sign for another chain, with another key, or bytes that aren't a transaction", async () => {
  const { chain, build } = open('ETH', ETHER);
  const { rawTX } = await build(1n);
  // The transaction was built for chain id 1, while the BSC client expects 56.
  expect(() => open('BSC', 0n).chain.sign(rawTX, KEY)).toThrow('another chain');
  expect(() => chain.sign(rawTX, new Uint8Array(32).fill(8))).toThrow('another key');
  // Bytes left over after a complete transaction must be refused too, not ignored.
  for (const damaged of ['', 'c0', rawTX.slice(2), `${rawTX}00`, 'zz']) {
    expect(() => chain.sign(damaged, KEY), damaged).toThrow();
  }
});
