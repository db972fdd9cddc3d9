/*
 * These tests drive the sign flow as a page and a user would together, against a sandbox that
 * plays the blockchains and the wallet's server. A request goes in through `ask` or `provide`, the
 * card's state is read with `flow.get()`, the user's buttons and PIN are played by method calls,
 * and the replies gather in a list. The wallet, its two accounts and the list of permissions are
 * shared by the tests in order, while each test gets a new flow. Signatures are checked with
 * independent libraries or by broadcasting to the sandbox.
 */
import { startWalletSandbox } from '@sandbox/testing';
import { Reply } from '@sandbox/types';
import { COIN } from '@wallet-sdk/coins';
import { Interface, verifyMessage, verifyTypedData } from 'ethers';
import { TronWeb, Trx, type Types, utils } from 'tronweb';
import { afterEach, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { withFastTimers } from '@/services/testing';
import type { DappReply, DappRequest, PageCall } from '../types';

// Static imports run before the first statement of a module. So the modules that must find this
// global and the running sandbox are loaded below with `await import`, and moving them up to the
// static imports would load them too early.
vi.stubGlobal('navigator', { onLine: true });
/**
 * Without starting coins, the accounts own just what `beforeAll` and single tests give them, so
 * balances can be compared exactly.
 */
const sandbox = await startWalletSandbox({ startingCoins: false });
const { createRequestDesk } = await import('../bridge/requestDesk');
const { createSignFlow } = await import('./signFlow');
const { ethProvider } = await import('./ethProvider');
const { autoSignList } = await import('./autoSignList');
const { dismissOverlay, showOverlay } = await import('@/platform/navigation/navigation');
const { walletSdk } = await import('@/wallet/sdk');
const { transactionStore } = await import('@/store/transactionStore');

const PIN = '482913';
const TRX = 1_000_000;
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const ETH_USDT = '0xdAC17F958D2ee523a2206206994597C13D831ec7';
const SITE = 'https://sunny.example/pay?x=1';
const CANCELLED = { error: { message: 'Cancel action' } };
/**
 * Returns a list because tests compare it with all replies to a request, which also proves that
 * there was exactly one. The error's text isn't compared, only its code.
 */
const refused = (code: number) => [{ error: expect.objectContaining({ code }) }];
const INVALID = refused(-32602);
const FAILED = refused(-32003);
const BUSY = refused(-32002);
const YOU = TronWeb.address.fromPrivateKey('08'.repeat(32)) as string;
const FRIEND = '0xCD2a3d9F938E13CD947Ec05AbC7FE734Df8DD826';
const MINUTE = 60_000;

const { chains } = sandbox;
/**
 * The key here is not that of `me`. Transactions name `me` as their sender explicitly, and only
 * the wallet can sign them for that account.
 */
const tron = new TronWeb({ fullHost: `${sandbox.url}/node/tron`, privateKey: '07'.repeat(32) });
const make = tron.transactionBuilder;
let me: string;
let mine: string;
const alert = vi.fn();
/**
 * Resolves at once, so the card takes no time to move. One test replaces it for a single call, to
 * act while the card is still sliding.
 */
const slide = vi.fn(async () => {});
let flow: ReturnType<typeof createSignFlow>;

beforeAll(async () => {
  // A fixed recovery phrase gives the same two accounts in every run.
  await walletSdk.generateKeyStore(PIN, `${'abandon '.repeat(11)}about`);
  const add = async (coin: typeof COIN.TRX | typeof COIN.ETH) => (await walletSdk.addAccount(PIN, coin, 0)).address;
  me = await add(COIN.TRX);
  mine = await add(COIN.ETH);
  chains.fund('TRX', me, BigInt(1000 * TRX));
  chains.fund('TRX', YOU, BigInt(TRX));
  // This is 10 ETH in wei. The test of failing payments relies on asking for more than that.
  chains.fund('ETH', mine, 10n ** 19n);
  await autoSignList.load();
});
beforeEach(() => {
  // A new flow has no open request and no saved PIN. So a test may end with its card still open
  // without making the next test's request fail as busy.
  flow = createSignFlow({ slide, alert });
});
afterEach(() => {
  vi.restoreAllMocks();
  // Also sets the call counts back to zero, which the tests that count calls of `alert` rely on.
  vi.resetAllMocks();
  // Some tests give this site a permission to sign messages automatically.
  autoSignList.remove(new URL(SITE).hostname, null);
});

type Request = Partial<DappRequest>;
/**
 * `replies` fills up later, while the test is already holding the list. `done` settles when
 * `trySign` returns: after a refusal or an automatic signature, but also as soon as the card has
 * slid in, when there is no reply yet.
 */
interface Asked {
  replies: DappReply[];
  done: Promise<void>;
}

/**
 * A request with a family goes to the Ethereum account, others to the TRON account. `trySign`
 * claims the flow before its first `await`, so a second `ask` right after this one already has its
 * busy reply when it returns.
 */
function ask(request: Request, account = request.family ? mine : me): Asked {
  const replies: DappReply[] = [];
  const done = flow.trySign({ url: SITE, type: 'contract', ...request }, account, (reply) => replies.push(reply));
  return { replies, done };
}

/** Waits until the card shows a request, and returns its signer. */
async function seeCard() {
  await vi.waitFor(() => expect(flow.get().signer).not.toBeNull());
  const { signer } = flow.get();
  // Can't happen after the wait above, but the type checker doesn't learn from `expect` that the
  // signer isn't null.
  if (!signer) throw new Error('There is no card');
  return signer;
}

const answered = (replies: DappReply[]) => vi.waitFor(() => expect(replies).toHaveLength(1));

/** Sends a request, confirms it with the PIN and returns the reply. */
async function agree(request: Request) {
  const { replies } = ask(request);
  await seeCard();
  flow.confirm();
  // `takePin` returns once the PIN is checked and doesn't wait for the signature. So the reply has
  // to be awaited separately.
  expect(await flow.takePin(PIN)).toBe(true);
  await answered(replies);
  return replies[0];
}

async function call(contract: string, selector: string, parameters: { type: string; value: unknown }[], paid = {}) {
  // With `txLocal`, TronWeb builds the transaction itself instead of asking a node. The fee limit
  // of 40,000,000 sun is what the card shows as "40 TRX". `paid` comes last, so that a test can
  // add a payment or override these options.
  const options = { feeLimit: 40 * TRX, txLocal: true, ...paid };
  const { transaction } = await make.triggerSmartContract(contract, selector, options, parameters, me);
  // The page's claim about which method is called. It isn't part of the signed bytes, so the
  // signer has to compare it with them.
  return { ...transaction, tavrindata: { functionSelector: selector } };
}
const toYou = (value: unknown) => [
  { type: 'address', value: YOU },
  { type: 'uint256', value },
];

/**
 * Each entry holds a builder and the facts that the card must show. The builders are functions
 * because `me` is still undefined when this table is created. It gets its value in `beforeAll`.
 * Amounts go in as the smallest unit and come out with the token's decimals: 2,500,000 units of
 * USDT, with 6 decimals, are shown as 2.5.
 */
const TRANSACTIONS: Record<string, [() => Promise<object>, object]> = {
  'a transfer': [
    () => make.sendTrx(YOU, 1.5 * TRX, me),
    { amount: '1.5', abbr: 'TRX', contractAddress: YOU, contractMethod: 'TransferContract', details: [] },
  ],
  'a transfer of a token without decimals': [
    () => make.sendToken(YOU, 5_000_000, '1000001', me),
    { amount: '5000000', contractAddress: YOU, details: [{ name: 'asset name', value: '1000001' }] },
  ],
  'a transfer of a token that nobody knows': [
    () => make.sendToken(YOU, 5_000_000, '1999999', me),
    { amount: '5000000', abbr: '#1999999' },
  ],
  "a transfer of a contract's token": [
    () => call(USDT, 'transfer(address,uint256)', toYou(2_500_000)),
    {
      amount: '2.5',
      abbr: 'USDT',
      contractAddress: USDT,
      contractMethod: 'transfer(address,uint256)',
      details: [
        { name: 'to', value: YOU },
        { name: 'value', value: '2.5 USDT' },
        { name: 'fee limit', value: '40 TRX' },
      ],
    },
  ],
  'an allowance without end': [
    () => call(USDT, 'approve(address,uint256)', toYou(String(2n ** 256n - 1n))),
    {
      amount: 'unlimited',
      abbr: 'USDT',
      contractMethod: 'approve(address,uint256)',
      details: [{ name: 'spender' }, { name: 'value', value: { unlimitedToken: 'USDT' } }, { name: 'fee limit' }],
    },
  ],
  'a call that pays': [
    () => call(USDT, 'enter()', [], { callValue: 2 * TRX }),
    { amount: '2', abbr: 'TRX', contractMethod: 'enter()', details: [{ value: '0xe97dcb62' }, { name: 'fee limit' }] },
  ],
  'a freeze': [
    () => make.freezeBalanceV2(7 * TRX, 'ENERGY', me),
    { amount: '7', abbr: 'TRX', contractAddress: null, details: [{ name: 'resource', value: 'ENERGY' }] },
  ],
  'a vote': [
    () => make.vote({ [YOU]: 3 }, me),
    {
      amount: '0',
      contractMethod: 'VoteWitnessContract',
      details: [{ name: 'votes', value: [{ value: [{ value: YOU }, { name: 'vote count', value: '3' }] }] }],
    },
  ],
};

test.each(Object.entries(TRANSACTIONS))(
  'the card describes a TRON transaction by the bytes to be signed: %s',
  async (_, [build, facts]) => {
    const data = await build();
    const { replies } = ask({ data });
    const signer = await seeCard();
    const { contractAddress, contractMethod, details, amount } = signer;
    // `toMatchObject` ignores properties that the table leaves out, but lists must have the same
    // length. So an additional line in `details` makes the test fail, even where the table gives
    // only the names.
    expect({ contractAddress, contractMethod, details, amount, abbr: signer.asset()?.abbr }).toMatchObject(facts);
    flow.reject();
    await answered(replies);
    expect(replies).toEqual([CANCELLED]);
  },
);

test('if a call pays with one token and moves another, each amount has the decimals of its own token', async () => {
  const gift = { id_token: '1000009', blockchain_id: COIN.TRX, name: 'Gift', abbr: 'GIFT', decimals: 6 };
  sandbox.steer('GET /wallet/tokens', new Reply(200, { tokens: [gift] }));
  const paid = { tokenId: '1000009', tokenValue: 3 };
  ask({ data: await call(USDT, 'transfer(address,uint256)', toYou(2_500_000), paid) });
  const signer = await seeCard();
  expect(signer.amount).toBe('0.000003');
  // The amount belongs to the token that is paid: 3 units with 6 decimals are 0.000003 GIFT. The
  // 2,500,000 in the call belong to the other token, so the card shows them as a plain number and
  // not as an amount of GIFT.
  expect(signer.asset()?.abbr).toBe('GIFT');
  expect(signer.details).toContainEqual({ name: 'value', value: '2,500,000' });
});

test("wrong decimals for USDT in the token list don't change the amount on the card", async () => {
  const listed = { id_token: USDT, blockchain_id: COIN.TRX, name: 'Tether', abbr: 'USDT', decimals: 8 };
  sandbox.steer('GET /wallet/tokens', new Reply(200, { tokens: [listed] }));
  ask({ data: await call(USDT, 'transfer(address,uint256)', toYou(2_500_000)) });
  // With the 8 decimals from the list, the card would show 0.025, a hundredth of what is really
  // transferred.
  expect((await seeCard()).amount).toBe('2.5');
});

test('a page gets its TRON transaction back with a signature added, and the network accepts it', async () => {
  const data = await call(USDT, 'transfer(address,uint256)', toYou(2_500_000));
  // Gives the account 9 USDT, so that the network can carry out the transfer of 2.5.
  chains.fund('TRX', me, 9_000_000n, USDT);
  // The page's description is left out here, because the signed transaction must come back without
  // it. A signature has 65 bytes, which are 130 hex digits.
  const { tavrindata, ...transaction } = data;
  const signed = (await agree({ data })) as Types.SignedTransaction;
  expect(signed).toEqual({ ...transaction, signature: [expect.stringMatching(/^[\da-f]{130}$/)] });
  expect(await tron.trx.sendRawTransaction(signed)).toMatchObject({ result: true });
  // Holds only while no earlier test broadcasts a USDT transfer to `YOU`.
  expect(chains.balance('TRX', YOU, USDT)).toBe(2_500_000n);
});

test("a transaction that differs from the page's description is neither shown nor signed", async () => {
  const harmless = await make.sendTrx(YOU, 1, me);
  const costly = await make.sendTrx(YOU, 900 * TRX, me);
  const approve = await call(USDT, 'approve(address,uint256)', toYou(5));
  // A thousand valid addresses that differ only in their last digits. If the votes are read like
  // the one in `TRANSACTIONS`, each counts as one field with two more inside, so `countFields`
  // gives 1 + 1,000 × 3 = 3,001.
  const candidates = Array.from({ length: 1_000 }, (_, number) => `41${String(number).padStart(40, '0')}`);
  const votes = Object.fromEntries(candidates.map((candidate) => [TronWeb.address.fromHex(candidate), 1]));
  // Keeps the bytes of the approval and changes only the claimed method. A contract call carries
  // just the first four bytes of the hash of its method's signature, and different signatures can
  // share them. So comparing these bytes alone would let a wrong name through.
  const named = (functionSelector: unknown) => ({ ...approve, tavrindata: { functionSelector } });
  const lies: Record<string, unknown> = {
    'shows one transfer and wants another signed': { ...harmless, raw_data_hex: costly.raw_data_hex },
    'shows one transfer, with the other ones id': {
      ...harmless,
      raw_data_hex: costly.raw_data_hex,
      txID: costly.txID,
    },
    'names another id': { ...costly, txID: harmless.txID },
    'names no id': { ...costly, txID: undefined },
    'names another method': named('claimReward()'),
    'names a method with the same first four bytes': named('watch_tg_invmru_2f69f1b(address,address)'),
    'gives a transfer a method': { ...costly, tavrindata: { functionSelector: 'claimReward()' } },
    'gives no bytes': { ...harmless, raw_data_hex: '' },
    'gives nothing': {},
    'gives a list': [costly],
    'gives more contracts than one': { ...harmless, raw_data_hex: '5a00'.repeat(60_000) },
    'gives more than anybody reads': await make.vote(votes, me),
  };
  for (const [lie, data] of Object.entries(lies)) {
    const { replies, done } = ask({ data });
    // Without this wait, the next lie would be refused as busy instead of being examined.
    await done;
    expect(replies, lie).toEqual(INVALID);
    expect(flow.get().signer, lie).toBeNull();
  }
  // The user is alerted once for each lie, because each one fails while it is still the current
  // request.
  expect(alert).toHaveBeenCalledTimes(Object.keys(lies).length);
});

test('messages are signed with the prefix of their chain, exactly as the card shows them', async () => {
  const hex = (text: string) => `0x${Buffer.from(text).toString('hex')}`;
  const text = 'Log in\n\nNonce: 5';
  ask({ type: 'signup', data: hex(text) });
  expect((await seeCard()).message).toBe(text);
  flow.cancel();

  // Without a version, the signature is checked over the hex form of the message, and with version
  // 2 over its text. The two calls use different checking functions for that reason.
  const old = (await agree({ type: 'signup', data: hex(text) })) as string;
  expect(Trx.verifySignature(hex(text), me, old)).toBe(true);
  const newer = (await agree({ type: 'signup', data: hex(text), version: 2 })) as string;
  expect(utils.message.verifyMessage(text, newer)).toBe(me);

  const family = COIN.ETH;
  for (const [data, signed] of [
    [hex(text), text],
    // Without "0x", the message is plain text, and the space at its end is signed, too.
    ['abcd ', 'abcd '],
    ['0x00ff', Uint8Array.of(0, 255)],
  ] as const) {
    const { result } = (await agree({ family, type: 'signup', data })) as { result: string };
    // ethers hashes a string as UTF-8 but a byte array as it is. So `0x00ff` must have been signed
    // as the two bytes 0 and 255, not as six characters.
    expect(verifyMessage(signed, result), data).toBe(mine);
  }
  ask({ family, type: 'signup', data: '0x00ff' });
  // The byte 255 never occurs in UTF-8, so this message has no text form and the card shows its
  // hex digits.
  expect((await seeCard()).message).toBe('0x00ff');
});

/**
 * The note contains a line break and then something that looks like another field. It tests
 * whether a page can fake a line on the card.
 */
const PERMIT = {
  types: {
    EIP712Domain: [
      { name: 'chainId', type: 'uint256' },
      { name: 'verifyingContract', type: 'address' },
    ],
    Permit: [
      { name: 'spender', type: 'address' },
      { name: 'note', type: 'string' },
    ],
  },
  primaryType: 'Permit',
  domain: { chainId: 1, verifyingContract: ETH_USDT },
  message: { spender: FRIEND, note: 'x\nspender: me' },
};

/** Makes a call as a page's Ethereum provider does. */
function provide(method: string, ...params: unknown[]) {
  const replies: DappReply[] = [];
  const page: PageCall = { id: 7, method, params, url: SITE, family: COIN.ETH };
  // The provider answers some calls directly through the first callback and hands requests for the
  // card to the second. Both end in the same list, so a test needn't know which way a call went.
  const done = ethProvider.resolve(
    mine,
    page,
    (reply) => replies.push(reply),
    (request, reply) => flow.trySign(request, mine, reply),
  );
  return { replies, done };
}

test('typed data is shown field by field and signed as EIP-712 requires', async () => {
  const { replies } = provide('eth_signTypedData_v4', mine, JSON.stringify(PERMIT));
  const { contractAddress, contractMethod, details, message, feeOptions } = await seeCard();
  expect({ contractAddress, contractMethod, message, feeOptions }).toEqual({
    contractAddress: ETH_USDT,
    contractMethod: 'Permit',
    message: '',
    feeOptions: null,
  });
  // The note appears in quotes with its line break escaped, so it stays one value and can't pass
  // for a second spender.
  expect(details).toMatchObject([{ value: FRIEND }, { value: '"x\\nspender: me"' }, { name: 'domain' }]);
  flow.confirm();
  await flow.takePin(PIN);
  await answered(replies);
  // ethers derives the domain's type from the domain itself. If `EIP712Domain` stayed among the
  // types, it would find two possible primary types and throw.
  const { EIP712Domain, ...types } = PERMIT.types;
  const [{ result }] = replies as [{ result: string }];
  expect(verifyTypedData(PERMIT.domain, types, PERMIT.message, result)).toBe(mine);

  const endless = {
    ...PERMIT,
    types: { ...PERMIT.types, Permit: [{ name: 'marks', type: 'uint8[]' }] },
    message: { marks: Array(2_000).fill(0) },
  };
  // The sandbox's wallet signs for chain 1, so typed data for chain 56 has to be refused.
  const otherChain = { ...PERMIT, domain: { ...PERMIT.domain, chainId: 56 } };
  const unsuitable = {
    'for another chain': otherChain,
    'without a message': { ...PERMIT, message: {} },
    'a number': 5,
    'a list that is too long': endless,
  };
  for (const [name, data] of Object.entries(unsuitable)) {
    const { replies: heard, done } = provide('eth_signTypedData', mine, data);
    await done;
    expect(heard, name).toEqual(INVALID);
  }
});

test('a plain text that looks like typed data is signed as plain text', async () => {
  const text = JSON.stringify(PERMIT);
  // `personal_sign` takes the message first and then the account, the reverse of
  // `eth_signTypedData`. The method decides how the data is treated, even if the text would parse
  // as typed data.
  const { replies } = provide('personal_sign', text, mine);
  expect((await seeCard()).message).toBe(text);
  flow.confirm();
  await flow.takePin(PIN);
  await answered(replies);
  const [{ result }] = replies as [{ result: string }];
  expect(verifyMessage(text, result)).toBe(mine);

  const recovered = provide('personal_ecRecover', text, result);
  // Recovering an address needs no card and no PIN, so the reply is there as soon as the call is
  // done.
  await recovered.done;
  expect(recovered.replies).toEqual([{ result: mine, error: null }]);
});

test("calls that can't be signed are refused immediately", async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const calls = { eth_chainId: [], eth_sign: [FRIEND, 'hello'], personal_ecRecover: ['a', 'b'] };
  for (const [method, params] of Object.entries(calls)) {
    const { replies, done } = provide(method, ...params);
    await done;
    expect(replies, method).toEqual(INVALID);
  }
});

const erc20 = new Interface(['function approve(address spender, uint256 value)']);

test('an Ethereum transaction is sent at the fee that the user chose', async () => {
  // The value is 10^18 wei, which is 1 ETH. The page also suggests a gas price of 1 wei, which
  // must not reach the network.
  const { replies } = provide('eth_sendTransaction', { to: FRIEND, value: '0xde0b6b3a7640000', gasPrice: '0x1' });
  const signer = await seeCard();
  expect(signer).toMatchObject({ amount: '1', contractAddress: FRIEND, contractMethod: '', gasLimit: 21_000 });
  expect(signer.asset()?.abbr).toBe('ETH');
  // Has to come before the PIN, because the transaction is signed with the fee set at that moment.
  signer.setFee?.(signer.feeOptions?.fast ?? 0);
  flow.confirm();
  await flow.takePin(PIN);
  await answered(replies);
  const [{ result }] = replies as [{ result: string }];
  const record = chains.history('ETH', mine).records.find(({ hash }) => hash === result);
  expect(record).toMatchObject({ to: [FRIEND], amount: 10n ** 18n, gas: { limit: 21_000n } });
  // Neither the page's 1 wei nor another speed was used: the price on the chain is exactly the one
  // chosen on the card.
  expect(record?.gas?.price).toBe(BigInt(signer.feeOptions?.fast ?? 0));
});

test('the card names the method of an Ethereum contract call, and ambiguous transactions are refused', async () => {
  const data = erc20.encodeFunctionData('approve', [FRIEND, 5_000_000]);
  provide('eth_sendTransaction', { to: ETH_USDT, data, gas: '0x186a0' });
  const signer = await seeCard();
  expect(signer).toMatchObject({ amount: '5', contractMethod: 'approve(address,uint256)' });
  expect(signer.asset()?.abbr).toBe('USDT');
  expect(signer.details).toEqual([
    { name: 'spender', value: FRIEND },
    { name: 'value', value: '5 USDT' },
  ]);
  // Frees the flow. Otherwise the following transactions would be refused as busy, not for what is
  // wrong with them.
  flow.cancel();
  // Each of these leaves doubt about what would be signed: `data` and `input` disagree, "1000"
  // could mean 1,000 or, in hex, 4,096, chain 0x38 is 56, the changed letter case breaks the
  // address's checksum, and data without a recipient would create a contract.
  for (const transaction of [
    { to: ETH_USDT, data, input: '0x' },
    { to: ETH_USDT, value: '1000' },
    { to: ETH_USDT, chainId: '0x38' },
    { to: ETH_USDT.replace('dAC', 'Dac') },
    { data },
    'nothing',
  ]) {
    const { replies, done } = provide('eth_sendTransaction', transaction);
    await done;
    expect(replies, JSON.stringify(transaction)).toEqual(INVALID);
  }
});

test('a page receives the reason why its transaction failed, but never the PIN or a key', async () => {
  // The value is more than 65,536 times the 10 ETH that the account owns, so the payment can't be
  // covered.
  const request = { family: COIN.ETH, params: [{ to: FRIEND, value: '0x8ac7230489e80000ffff' }] };
  expect(await agree(request)).toEqual({ result: null, error: expect.stringMatching(/fee/i) });
  // The signer returned this error as a reply instead of throwing, so `fail` was never reached.
  expect(alert).not.toHaveBeenCalled();
  // One reason contains the PIN and the other 64 hex digits, the length of a private key. In both
  // cases the page must get a fixed text instead.
  for (const reason of [`PIN ${PIN} was refused`, `Key ${'ab'.repeat(32)}`]) {
    vi.spyOn(walletSdk, 'triggerContract').mockRejectedValueOnce(new Error(reason));
    expect(await agree(request), reason).toEqual({ result: null, error: 'signContract - ERROR' });
  }
});

test("if the node doesn't answer, the page gets the transaction's id, and the wallet keeps tracking the transaction", async () => {
  // Both the broadcast and the later lookup fail, so the wallet can't know whether the network has
  // the transaction. Reporting a failure could lead the page to ask for the same payment again.
  sandbox.steer('POST /node/eth/api/v2/sendtx', 'cut');
  sandbox.steer('GET /node/eth/api/v2/tx', 'cut');
  const reply = (await withFastTimers(() =>
    agree({ family: COIN.ETH, params: [{ to: FRIEND, value: '0x5' }] }),
  )) as object;
  expect(reply).toEqual({ result: expect.stringMatching(/^0x[\da-f]{64}$/), error: null });
  const { result } = reply as { result: string };
  const [record] = transactionStore.findBy('hash == $0', result).records;
  expect(record).toMatchObject({ toAddress: FRIEND, fromAddress: mine, handOver: { isTaken: false } });
});

test("only one request is open at a time, and it fails if the current fees don't arrive in time", async () => {
  sandbox.steer('/graphql/swap', 'hang');
  const first = await withFastTimers(async () => {
    const asked = ask({ family: COIN.ETH, params: [{ to: FRIEND }] });
    // Checked without waiting: the second request is refused at once, while the first still waits
    // for the fees.
    expect(ask({ type: 'signup', data: 'ab' }).replies).toEqual(BUSY);
    await asked.done;
    return asked;
  });
  expect(first.replies).toEqual(FAILED);
  sandbox.release();

  // Now the server answers, but one of the three fees is missing. That counts as unknown fees,
  // too.
  sandbox.steer('/graphql/swap', new Reply(200, { data: { estimatedFee: { low: 1, standard: null, high: 3 } } }));
  const third = ask({ family: COIN.ETH, params: [{ to: FRIEND }] });
  await third.done;
  expect(third.replies).toEqual(FAILED);
  // Messages cost no fee, so they can still be signed. This also shows that the failed requests
  // have freed the flow.
  expect(await agree({ type: 'signup', data: 'ab' })).toMatch(/^0x/);
});

test('nothing is signed after the page was closed or the user went back from the PIN entry', async () => {
  const sign = vi.spyOn(walletSdk, 'signMessage');
  const { replies } = ask({ type: 'signup', data: 'ab' });
  await seeCard();
  flow.confirm();
  expect(await flow.takePin('111111')).toBe(false);
  // Not awaited, so that the user can go back while the check is running. `back` raises the count
  // that `takePin` remembered at its start, and the correct PIN then signs nothing.
  const testing = flow.takePin(PIN);
  flow.back();
  // The user went back while the first PIN was still being checked. That PIN is correct, but the user must enter the
  // PIN again.
  flow.confirm();
  expect(await testing).toBe(true);
  expect(flow.get().face).toBe('pin');
  expect(replies).toEqual([]);

  // The page is closed while the card slides out.
  let arrive = () => {};
  // Holds the card halfway out. The decision has been made, but signing begins only when `arrive`
  // is called.
  slide.mockImplementationOnce(() => new Promise((resolve) => (arrive = resolve)));
  await flow.takePin(PIN);
  flow.cancel();
  arrive();
  // Lets the steps that wait for the slide run to their end. Without this pause, the check that
  // nothing was signed would come too early to prove anything.
  await new Promise((resolve) => setTimeout(resolve));
  expect(replies).toEqual([CANCELLED]);
  expect(sign).not.toHaveBeenCalled();
});

test('a cancelled request is refused, unless it is already being signed', async () => {
  const { replies } = ask({ type: 'signup', data: 'ab' });
  await seeCard();
  flow.cancel();
  expect(flow.get().signer).toBeNull();
  expect(replies).toEqual([CANCELLED]);

  const payment = ask({ family: COIN.ETH, params: [{ to: FRIEND, value: '0x6' }] });
  await seeCard();
  flow.confirm();
  await flow.takePin(PIN);
  // The card is emptied in the same uninterrupted step in which signing begins. So once the signer
  // is null, `cancel` finds a request that is being signed: it gives up its place but still owes
  // its reply.
  await vi.waitFor(() => expect(flow.get().signer).toBeNull());
  flow.cancel();
  // The next request is accepted while the payment is still being sent.
  const next = ask({ type: 'signup', data: 'ab' });
  await seeCard();
  await answered(payment.replies);
  expect(payment.replies).toEqual([{ result: expect.stringMatching(/^0x/), error: null }]);
  // The late reply to the payment must not close the card, which belongs to the next request by
  // now.
  expect(flow.get().signer).not.toBeNull();
  expect(next.replies).toEqual([]);
});

test('a request is cancelled when another account is selected than the one for which the card has shown it', async () => {
  const { replies } = ask({ type: 'signup', data: 'ab' });
  await seeCard();
  flow.accountChanged(me);
  expect(replies).toEqual([]);
  flow.accountChanged(mine);
  expect(flow.get().signer).toBeNull();
  expect(replies).toEqual([CANCELLED]);
});

test("a page that cancels its request while the PIN is being typed doesn't receive the remaining digits", async () => {
  ask({ type: 'signup', data: 'ab' });
  await seeCard();
  flow.cancel();
  // The user wasn't typing a PIN, so the page is uncovered at once.
  expect(flow.get()).toMatchObject({ signer: null, isCovering: false });

  ask({ type: 'signup', data: 'ab' });
  await seeCard();
  flow.confirm();
  await withFastTimers(async () => {
    flow.cancel();
    expect(flow.get()).toMatchObject({ signer: null, isCovering: true });
    // Longer than the 1,500 milliseconds for which the layer stays.
    await new Promise((resolve) => setTimeout(resolve, 2000));
  });
  expect(flow.get().isCovering).toBe(false);
});

test('requests of a page without a host name are refused', async () => {
  for (const url of ['', 'about:blank', 'data:text/html,hi']) {
    const { replies, done } = ask({ url, type: 'signup', data: 'ab' });
    await done;
    expect(replies, url).toEqual(INVALID);
  }
});

test('a permission signs later requests of the same site and contract without the card until it expires', async () => {
  // Only the date is faked, because permissions expire by it. Timers stay real.
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const message = { type: 'signup', data: 'ab' } as const;
  const first = ask(message);
  await seeCard();
  flow.toggle(true);
  expect(flow.get()).toMatchObject({ face: 'durations', isAutoSign: true });
  flow.allow(5 * MINUTE);
  flow.reject();
  await answered(first.replies);
  expect(first.replies).toEqual([CANCELLED]);

  // The permission exists although the first request was refused. The card still appears, because the wallet doesn't
  // have the PIN yet.
  const second = ask(message);
  await seeCard();
  expect(flow.get().isAutoSign).toBe(true);
  flow.confirm();
  await flow.takePin(PIN);
  await answered(second.replies);

  const third = ask(message);
  // Settles only after the reply, since an automatic signature is made within `trySign`. If the
  // card had appeared instead, there would be no reply here.
  await third.done;
  expect(third.replies).toEqual(second.replies);

  // The PIN was entered for another account than `YOU`, so the card appears again.
  const ofAnother = ask(message, YOU);
  await seeCard();
  flow.cancel();
  expect(ofAnother.replies).toEqual([CANCELLED]);

  const behindLock = ask(message);
  // Runs before the request has got past its first `await`, so the lock screen is already there
  // when the flow decides whether to sign automatically.
  showOverlay({ id: 'lock', name: 'pin', props: {} });
  await seeCard();
  dismissOverlay('lock');
  flow.cancel();
  expect(behindLock.replies).toEqual([CANCELLED]);

  // A permission for login messages applies to nothing else: not to another site, votes, payments or permissions for
  // tokens.
  const others = [
    { ...message, url: 'https://other.example' },
    // Without HTTPS, anybody in the same network can pose as this site.
    { ...message, url: SITE.replace('https:', 'http:') },
    { data: await make.vote({ [YOU]: 3 }, me) },
    { data: await make.sendTrx(YOU, 5, me) },
    { family: COIN.ETH, type: 'signup', data: JSON.stringify(PERMIT) } as const,
  ];
  for (const request of others) {
    ask(request);
    await seeCard();
    expect(flow.get().isAutoSign, JSON.stringify(request)).toBe(false);
    flow.cancel();
  }

  // One millisecond beyond the permission's duration. The PIN is still saved in the flow, so only
  // the expiry brings the card back.
  vi.advanceTimersByTime(5 * MINUTE + 1);
  ask(message);
  await seeCard();
  expect(flow.get().isAutoSign).toBe(false);
});

test("automatic signatures don't let a page ask for payments more often than its user can refuse them", async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  onTestFinished(() => void vi.useRealTimers());
  const heard: Record<string, DappReply> = {};
  // The desk stands between the page and the flow, as in the browser. The flow itself doesn't
  // limit how often a page may ask, so the limit tested here comes from the desk.
  const desk = createRequestDesk({
    host: () => ({
      address: me,
      // `reply` is passed on as it is, because the flow calls it with a second argument that tells
      // whether the signature was automatic.
      onSign: (request, reply) => flow.trySign(request, me, reply),
      onRequestAction() {},
      async onChooseAccount() {},
    }),
    url: () => SITE,
    isCovered: () => false,
    postSign: (id, reply) => {
      heard[id] = reply;
    },
    postAction() {},
    tellAsking() {},
    whenRendered: (next) => next(),
  });
  const request = (eventId: string, data: unknown) => desk.sign(JSON.stringify({ eventId, data }));
  const payment = await make.sendTrx(YOU, 5, me);

  request('first login', 'ab');
  await seeCard();
  // The permission must exist before the PIN is entered, because the flow keeps the PIN only for a
  // permitted request.
  flow.allow(5 * MINUTE);
  flow.confirm();
  await flow.takePin(PIN);
  await vi.waitFor(() => expect(heard).toHaveProperty('first login'));

  const cards: number[] = [];
  for (let second = 0; second < 30; second += 2) {
    const login = `login ${second}`;
    request(login, 'ab');
    await vi.waitFor(() => expect(heard).toHaveProperty([login]));
    const pay = `payment ${second}`;
    request(pay, payment);
    // Each payment ends in one of two ways: its card appears, or the desk refuses it without a
    // card and the reply is already there.
    await vi.waitFor(() => expect(flow.get().signer !== null || pay in heard, pay).toBe(true));
    if (flow.get().signer) cards.push(second);
    flow.reject();
    await vi.waitFor(() => expect(heard[pay], pay).toEqual(CANCELLED));
    vi.advanceTimersByTime(2000);
  }
  // Four cards are refused, then the payments at 8 to 14 seconds get none. From 16 on there are
  // four more, and those from 24 to 28 are blocked again. The logins in between are signed but
  // don't reset this count.
  expect(cards).toEqual([0, 2, 4, 6, 16, 18, 20, 22]);
  expect(heard['login 2']).toEqual(heard['first login']);
});
