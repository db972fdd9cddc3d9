/*
 * Checks over HTTP how the simulated ETH node accepts, refuses, replaces and mines signed
 * transactions. Each test gets a fresh sandbox at a fixed time without starting coins, so it funds
 * the sender itself before sending. Transactions are signed with a fixed key and posted to the
 * node, and the results are read from the node's answers or directly from `sandbox.chains`. The
 * tests call `mine` to turn pending transactions into mined ones.
 */
import { Interface, Wallet } from 'ethers';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../index.ts';

const GWEI = 1_000_000_000n;
const ETHER = GWEI * GWEI;
const USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
const TOKEN = new Interface(['function transfer(address, uint256)']);

let sandbox: Sandbox;
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1), startingCoins: false });
});
afterEach(() => sandbox.close());

const sender = new Wallet(`0x${'07'.repeat(32)}`);
const receiver = new Wallet(`0x${'08'.repeat(32)}`).address;

const ask = async (path: string) => (await fetch(`${sandbox.url}/node/eth/api/v2/${path}`)).json();
const submit = (body: string) => fetch(`${sandbox.url}/node/eth/api/v2/sendtx/`, { method: 'POST', body });

/**
 * Signs the default transfer with `changes` laid over it and returns the answer's body, which
 * holds `result` or `error`. By default the fee is 21,000 gas at 20 gwei, or 420,000 gwei.
 */
const send = async (changes: object) => {
  const transfer = {
    type: 0,
    chainId: 1,
    nonce: 0,
    gasPrice: 20n * GWEI,
    gasLimit: 21_000,
    to: receiver,
    value: ETHER,
  };
  return (await submit(await sender.signTransaction({ ...transfer, ...changes }))).json();
};

test('a signed transfer is pending, then mined, and both balances and nonces follow', async () => {
  sandbox.chains.fund('ETH', sender.address, 2n * ETHER);
  const { result: txid } = await send({});
  // While pending, the transfer leaves `balance` alone and counts in `unconfirmedBalance` with its
  // full gas limit. The second transaction listed is the funding, which is mined at once.
  expect(await ask(`address/${sender.address}?details=txs&pageSize=11&confirmedNonce=true`)).toMatchObject({
    balance: String(2n * ETHER),
    unconfirmedBalance: String(-ETHER - 420_000n * GWEI),
    unconfirmedTxs: 1,
    nonce: '1',
    confirmedNonce: '0',
    transactions: [{ txid, confirmations: 0, ethereumSpecific: { status: -1, nonce: 0 } }, { confirmations: 1 }],
  });
  sandbox.chains.mine();
  expect(await ask(`address/${sender.address}?details=tokenBalances`)).toMatchObject({
    balance: String(ETHER - 420_000n * GWEI),
    unconfirmedBalance: '0',
    nonce: '1',
  });
  expect(sandbox.chains.balance('ETH', receiver)).toBe(ETHER);
});

test('a transaction with any byte changed is refused', async () => {
  sandbox.chains.fund('ETH', sender.address, 2n * ETHER);
  const transfer = {
    type: 0,
    chainId: 1,
    nonce: 0,
    gasPrice: 20n * GWEI,
    gasLimit: 21_000,
    to: receiver,
    value: ETHER,
  };
  const bytes = Buffer.from((await sender.signTransaction(transfer)).slice(2), 'hex');
  // Flips the lowest bit of one byte at a time. A change that still decodes yields another sender,
  // who has no coins to pay with, so it is refused too.
  for (let place = 0; place < bytes.length; place++) {
    const changed = Buffer.from(bytes);
    changed.writeUInt8(bytes.readUInt8(place) ^ 1, place);
    expect((await submit(`0x${changed.toString('hex')}`)).status, `byte ${place}`).toBe(400);
  }
});

// The values sit just past each limit: 2 ether leaves nothing for the fee, and 21 gwei is only 5%
// above the 20 gwei of the first transaction, where 10% is needed.
test.each([
  ['of another chain', { chainId: 56 }, 'invalid chain id'],
  ['that costs more than there is', { value: 2n * ETHER }, 'insufficient funds'],
  ['without the gas that it needs at least', { gasLimit: 20_999 }, 'intrinsic gas too low'],
  ['below the lowest gas price', { gasPrice: GWEI - 1n }, 'transaction underpriced'],
  ['that replaces another at hardly more', { gasPrice: 21n * GWEI }, 'replacement transaction underpriced'],
])('a transaction %s is refused', async (_, changes, reason) => {
  sandbox.chains.fund('ETH', sender.address, 2n * ETHER);
  if (reason.startsWith('replacement')) await send({});
  expect((await send(changes)).error).toContain(reason);
});

test('a transaction with the same nonce and a higher gas price replaces the first', async () => {
  sandbox.chains.fund('ETH', sender.address, 2n * ETHER);
  await send({});
  // 22 gwei is exactly 10% more than 20, the smallest increase that the ledger accepts.
  const { result } = await send({ gasPrice: 22n * GWEI });
  sandbox.chains.mine();
  expect(sandbox.chains.history('ETH', receiver).records.map(({ hash }) => hash)).toEqual([result]);
  expect((await send({})).error).toContain('nonce too low');
});

test('a token transfer moves the token, and a transfer of more than the balance fails but costs gas', async () => {
  sandbox.chains.fund('ETH', sender.address, ETHER);
  sandbox.chains.fund('ETH', sender.address, 500n, USDT);
  const pay = (nonce: number, amount: number) =>
    send({
      nonce,
      to: USDT,
      value: 0,
      gasLimit: 90_000,
      data: TOKEN.encodeFunctionData('transfer', [receiver, amount]),
    });
  // Both payments are simulated against the 500 tokens held on arrival, so both are accepted.
  // Mining runs them by nonce: the first leaves 300, and the second then fails because it needs
  // 301.
  await pay(0, 200);
  await pay(1, 301);
  expect(await ask(`address/${sender.address}?details=txs`)).toMatchObject({
    tokens: [{ contract: USDT, balance: '500' }],
  });
  sandbox.chains.mine();
  expect(sandbox.chains.balance('ETH', sender.address, USDT)).toBe(300n);
  // The failed payment is missing here because a failed transaction has no token transfers. What
  // remains is the payment of 200 and the funding of 500.
  const { records } = sandbox.chains.history('ETH', sender.address, { asset: USDT.toLowerCase() });
  expect(records).toMatchObject([{ amount: 200n, to: [receiver], token: { symbol: 'USDT' } }, { amount: 500n }]);
  expect(await ask(`address/${receiver}?details=txs&contract=${USDT}`)).toMatchObject({
    transactions: [{ confirmations: 1 }],
  });
});
