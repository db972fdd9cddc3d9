/*
 * Drives the wallet against a sandbox of local chains, and compares its results with the sandbox's
 * own records and with what ethers and TronWeb accept. A transaction is built, signed, broadcast
 * and then mined; `deliver` does the last three steps, and `send` puts the building of a transfer
 * before them. The sandbox, the wallet and the addresses are shared variables that are set up anew
 * before each test, so no balance carries over. Time passes on the sandbox's clock when a test
 * advances it, and tests fund the addresses they spend from.
 */
import { keccak256, recoverAddress, toUtf8Bytes, verifyMessage, verifyTypedData } from 'ethers';
import { TronWeb, Trx, utils } from 'tronweb';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { DECIMALS } from '../sandbox/chains/tokens.ts';
import { feeOptions } from '../sandbox/fees.ts';
import { type Sandbox, startSandbox } from '../sandbox/index.ts';
import { ACCOUNT_TYPE, COIN, OPERATION, RESOURCE, type Ticker } from './coins.ts';
import type { WalletSdk } from './sdk.ts';
import { openWallet, PIN, WORDS } from './testWallet.ts';
import type { SdkBuild, SdkSendOptions } from './types.ts';

const TICKERS = Object.keys(COIN) as Ticker[];
const USDT = 'TR7NHqjeKQxGTCi8q8ZY4pL8otSzgjLj6t';
const TRC10 = '1003406';
const REPRESENTATIVE = 'TV5kjP2vjeQ1QYSe4JuHdoHxjo7knVFeg9';
/**
 * In sun, the smallest unit of TRON: 40 TRX, at 1,000,000 sun each.
 */
const FEE_LIMIT = 40_000_000;

/** The options that a transfer of each coin needs, and the optional memo or tag. */
const optionsOf = (ticker: Ticker): SdkSendOptions => ({
  ...feeOptions(ticker),
  ...(ticker === 'XRP' && { tag: '4294967295' }),
  ...(ticker === 'BNB' && { memo: 'Tea & <cake> für "two"' }),
});

let sandbox: Sandbox;
let wallet: WalletSdk;
/** The first two addresses of each coin. */
let addresses: Record<Ticker, [string, string]>;

beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1), startingCoins: false });
  wallet = openWallet({ url: sandbox.url });
  await wallet.generateKeyStore(PIN, WORDS);
  const add = async (ticker: Ticker, vaultNumber: number) =>
    (await wallet.addAccount(PIN, COIN[ticker], ACCOUNT_TYPE.MNEMONIC, { vaultNumber })).address;
  // The coins are added in parallel, but the two accounts of one coin one after the other, so
  // index 0 is the sender and index 1 the receiver in the tests below.
  const pairs = TICKERS.map(async (ticker) => [ticker, [await add(ticker, 0), await add(ticker, 1)]]);
  addresses = Object.fromEntries(await Promise.all(pairs));
});
afterEach(() => sandbox.close());

/**
 * Signs and broadcasts a transaction, and returns its id. First checks that the network refuses the same transaction
 * with a changed byte.
 */
async function deliver(built: SdkBuild): Promise<string> {
  // Time passes between building and signing, so the transaction must still be valid a few seconds
  // later.
  sandbox.clock.advance(5_000);
  const signed = await wallet.signTransaction(PIN, built);
  // `rawTX` is hexadecimal, two characters per byte, so the position must be even to hit a whole
  // byte. With 202 characters, floor(202 / 4) is 50, and the change starts at character 100.
  const middle = 2 * Math.floor(signed.rawTX.length / 4);
  const byte = Number.parseInt(signed.rawTX.slice(middle, middle + 2), 16) ^ 1;
  // `^ 1` flips the lowest bit, so the byte is certain to differ. Small values need the padding:
  // 0b becomes 0a, which `toString` writes as "a".
  const rawTX = signed.rawTX.slice(0, middle) + byte.toString(16).padStart(2, '0') + signed.rawTX.slice(middle + 2);
  // On some chains, a refusal is certain only after a few more blocks, so blocks are mined while the wallet waits.
  const miner = setInterval(() => sandbox.clock.advance(3_000), 200);
  // A chain may refuse by an outcome or by an error, so both are turned into the same word. The
  // timer must stop in either case, or blocks would go on being mined during the rest of the test.
  const outcomeOfDamaged = await wallet
    .broadcast(built.coin, { ...signed, rawTX })
    .then(
      ({ outcome }) => outcome,
      () => 'refused',
    )
    .finally(() => clearInterval(miner));
  expect(outcomeOfDamaged).toBe('refused');

  const id = wallet.transactionID(built.coin, signed);
  // The id was calculated from the signed transaction before the network answered, and has to
  // match the network's. This also shows that the refused copy doesn't block the intact
  // transaction.
  expect(await wallet.broadcast(built.coin, signed)).toEqual({ outcome: 'taken', txID: id, txid: id });
  sandbox.chains.mine();
  return id;
}

async function send(ticker: Ticker, amount: string, jsonOptions?: SdkSendOptions) {
  const [from, to] = addresses[ticker];
  const built = await wallet.send({ from, to, amount, coin: COIN[ticker], jsonOptions });
  expect(built).toMatchObject({ success: true, address: from, coin: COIN[ticker], txID: '', signature: null });
  return { id: await deliver(built), fees: BigInt(built.specific?.fees ?? 0) };
}

test.each(TICKERS)('%s: a transfer arrives once and costs the fee that was announced', async (ticker) => {
  // One whole coin where a coin has 18 decimals, otherwise 900,000,000 of the smallest unit. The
  // sender gets ten times as much, so fees never decide whether the transfer succeeds.
  const amount = DECIMALS[ticker] === 18 ? 10n ** 18n : 900_000_000n;
  const options = optionsOf(ticker);
  const [from, to] = addresses[ticker];
  const before = 10n * amount;
  sandbox.chains.fund(ticker, from, before);
  sandbox.chains.mine();
  const { id, fees } = await send(ticker, String(amount), options);

  expect(sandbox.chains.balance(ticker, to)).toBe(amount);
  const [record] = sandbox.chains.history(ticker, from).records;
  // Chains differ in whether they write hashes in upper or lower case, so the case is ignored.
  expect(record?.hash.toLowerCase()).toBe(id.toLowerCase());
  // The sandbox reports the XRP tag in the same field as a memo. An empty memo is turned into
  // undefined, to match coins for which neither option is set.
  expect(record?.memo || undefined).toBe(options?.memo ?? options?.tag);
  const { balance } = await wallet.getNetworkAccount(COIN[ticker], from);
  // On TRON, the free bandwidth of each day covers the transfer, but a new receiver costs 1.1 TRX.
  expect(before - BigInt(balance) - amount).toBe(ticker === 'TRX' ? 1_100_000n : fees);
});

test.each<[Ticker, string, SdkSendOptions]>([
  ['TRX', TRC10, { feeLimit: FEE_LIMIT }],
  ['TRX', USDT, { feeLimit: FEE_LIMIT }],
  ['BNB', 'AVA-645', { memo: '' }],
  ['XRP', 'USD.rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', { fee: 12 }],
])('%s: a transfer of the token %s arrives', async (ticker, tokenID, options) => {
  const [from, to] = addresses[ticker];
  // Both sides get the chain's own coin as well: the sender pays the fee with it, and on the XRP
  // Ledger an address must hold some before it exists as an account.
  for (const address of [from, to]) sandbox.chains.fund(ticker, address, 10n ** 9n);
  sandbox.chains.fund(ticker, from, 700n, tokenID);
  // On the XRP Ledger, an account can receive a token only after accepting it. Funding with 0 does that.
  sandbox.chains.fund(ticker, to, 0n, tokenID);
  await send(ticker, '300', { ...options, tokenID });
  expect(sandbox.chains.balance(ticker, from, tokenID)).toBe(400n);
  expect(sandbox.chains.balance(ticker, to, tokenID)).toBe(300n);
});

test('TRON: freezing, voting, withdrawing rewards and unfreezing work', async () => {
  const [owner, receiver] = addresses.TRX;
  for (const address of [owner, receiver]) sandbox.chains.fund('TRX', address, 1_000_000_000n);
  const latest = () => sandbox.chains.history('TRX', owner).records[0];
  const bank = async (request: Parameters<typeof wallet.banking>[2]) =>
    deliver(await wallet.banking(COIN.TRX, owner, request));

  // One frozen TRX gives one vote, so these 300 TRX alone cover the 250 + 50 votes cast below.
  await bank({ operation: OPERATION.FREEZE, amount: 300_000_000, resource: RESOURCE.BANDWIDTH });
  expect(latest()).toMatchObject({ kind: 'freeze', amount: 300_000_000n, resource: 'BANDWIDTH' });
  // Used for freezing and again for unfreezing, because coins frozen for another account are
  // released by naming the same resource and receiver.
  const lent = { resource: RESOURCE.ENERGY, delegateTo: receiver };
  await bank({ operation: OPERATION.FREEZE, amount: '100000000', ...lent });
  expect(latest()).toMatchObject({ kind: 'freeze', resource: 'ENERGY', to: [receiver] });

  const other = 'TJAMxc55Vge2D5aveLPjrZ66K3ct91PU9x';
  await deliver(await wallet.staking(COIN.TRX, owner, { votes: [{ [REPRESENTATIVE]: 250 }, { [other]: 50 }] }));
  expect(latest()?.votes).toEqual([
    { address: REPRESENTATIVE, count: 250 },
    { address: other, count: 50 },
  ]);

  // Coins frozen in this way stay locked for three days, and rewards build up only while time
  // passes. Four days cover both.
  sandbox.clock.advance(4 * 86_400_000);
  await bank({ operation: OPERATION.WITHDRAW });
  expect(latest()?.kind).toBe('rewards');
  // Only the 100 TRX lent as energy come back. The 300 TRX frozen for bandwidth aren't part of
  // this request.
  await bank({ operation: OPERATION.UNFREEZE, ...lent });
  expect(latest()).toMatchObject({ kind: 'unfreeze', amount: 100_000_000n, to: [receiver] });

  const { tronWitenesses, totalVotes, totalPages } = await wallet.witnessList(COIN.TRX, 1, 5);
  expect(tronWitenesses).toHaveLength(5);
  expect(tronWitenesses[0]).toMatchObject({ rank: 1, name: expect.not.stringContaining('/') });
  expect(totalVotes).toBeGreaterThan(tronWitenesses.reduce((sum, { votes }) => sum + votes, 0));
  expect(totalPages).toBeGreaterThan(1);
});

test('TRON: a contract can be called, and only its address is reported as a contract', async () => {
  const [owner, spender] = addresses.TRX;
  sandbox.chains.fund('TRX', owner, 1_000_000_000n);
  // Each entry maps one type to its value, in the order of the method's parameters. The cast is
  // needed because the two objects have different keys.
  const parameters = [{ address: spender }, { uint256: '5000000' }] as Record<string, string>[];
  const options = { feeLimit: FEE_LIMIT };
  await deliver(await wallet.triggerContract(COIN.TRX, owner, USDT, 'approve(address,uint256)', parameters, options));
  expect(sandbox.chains.history('TRX', owner).records[0]).toMatchObject({
    kind: 'contract',
    call: { method: 'approve(address,uint256)', values: [spender, '5000000'] },
  });
  expect(await wallet.isContract(COIN.TRX, USDT)).toBe(true);
  expect(await wallet.isContract(COIN.TRX, owner)).toBe(false);
  // Undefined, unlike false, says that the question doesn't apply to this chain.
  expect(await wallet.isContract(COIN.BTC, addresses.BTC[0])).toBeUndefined();
});

test("messages are signed with their chain's prefix, and other libraries accept the signatures", async () => {
  const [ethereum] = addresses.ETH;
  const [tron] = addresses.TRX;
  const message = '48656c6c6f';
  const ofEthereum = await wallet.signMessage(PIN, COIN.ETH, ethereum, message);
  expect(verifyMessage('Hello', ofEthereum.signature)).toBe(ethereum);
  // 48656c6c6f is "Hello" in hexadecimal. Text that isn't hexadecimal is signed as it stands, so
  // both spellings must give the same signature.
  expect(await wallet.signMessage(PIN, COIN.ETH, ethereum, 'Hello')).toEqual(ofEthereum);

  const { signature } = await wallet.signMessage(PIN, COIN.TRX, tron, message);
  expect(Trx.verifySignature(message, tron, signature)).toBe(true);
  // Version 2 hashes the message differently from the older form, so TronWeb has a separate
  // function to check it.
  const newer = await wallet.signMessage(PIN, COIN.TRX, tron, message, { version: 2 });
  expect(utils.message.verifyMessage('Hello', newer.signature)).toBe(tron);

  const domain = { name: 'Pelora' };
  const types = { Note: [{ name: 'text', type: 'string' }] };
  const typed = { domain, primaryType: 'Note', message: { text: 'Hello' } };
  // Wallets receive the domain's type inside `types`. ethers works it out from the domain itself
  // and doesn't accept it as a further type, so the check below passes `types` without it.
  const data = JSON.stringify({ ...typed, types: { ...types, EIP712Domain: [{ name: 'name', type: 'string' }] } });
  const ofData = await wallet.signTypedData(PIN, COIN.ETH, ethereum, data);
  expect(verifyTypedData(domain, types, typed.message, ofData.signature)).toBe(ethereum);
  await expect(wallet.signTypedData(PIN, COIN.ETH, ethereum, 'Hello')).rejects.toThrow('no structured message');
  await expect(wallet.signMessage(PIN, COIN.BTC, addresses.BTC[0], message)).rejects.toThrow('no signed messages');
});

test.each(TICKERS)(
  '%s: a transfer is found on the network after the response to its broadcast was lost',
  async (ticker) => {
    let isBreaking = false;
    // The request reaches the network and takes effect; only the answer is thrown away. Resetting
    // the flag first limits the loss to one response, so the wallet can then ask the network what
    // became of the transaction.
    const breaking: typeof fetch = async (...request) => {
      const response = await fetch(...request);
      if (!isBreaking) return response;
      isBreaking = false;
      sandbox.chains.mine();
      throw new Error('Connection reset');
    };
    const traveller = openWallet({ url: sandbox.url, fetch: breaking });
    await traveller.generateKeyStore(PIN, WORDS);
    const [from, to] = addresses[ticker];
    await traveller.addAccount(PIN, COIN[ticker], ACCOUNT_TYPE.MNEMONIC);
    const amount = 10n ** BigInt(DECIMALS[ticker]) * 20n;
    // Three times the amount leaves enough for a second payment. If the wallet paid twice, the
    // transfer would succeed and show in the receiver's balance, instead of failing for lack of
    // coins.
    sandbox.chains.fund(ticker, from, 3n * amount);
    sandbox.chains.mine();

    const request = { from, to, amount: String(amount), coin: COIN[ticker], jsonOptions: optionsOf(ticker) };
    const signed = await traveller.signTransaction(PIN, await traveller.send(request));
    isBreaking = true;
    expect(await traveller.broadcast(COIN[ticker], signed)).toMatchObject({ outcome: 'taken' });
    expect(sandbox.chains.balance(ticker, to)).toBe(amount);
    // The network already has the transaction, so broadcasting it again must not pay twice. The outcome "pending" means
    // that no new payment was made.
    expect(await traveller.isKnown(COIN[ticker], signed)).toBe(true);
    expect(await traveller.broadcast(COIN[ticker], signed)).toMatchObject({ outcome: 'pending' });
    expect(sandbox.chains.balance(ticker, to)).toBe(amount);
  },
);

test('signs only transactions that could be built, and only for accounts in the key store', async () => {
  const [from, to] = addresses.TRX;
  sandbox.chains.fund('TRX', from, 5_000_000n);
  const request = { from, to, amount: '1000', coin: COIN.TRX };
  const built = await wallet.send(request);
  const sign = (changes: Partial<SdkBuild>) => wallet.signTransaction(PIN, { ...built, ...changes });
  await expect(sign({ success: false })).rejects.toThrow("couldn't be built");
  await expect(sign({ rawTX: '' })).rejects.toThrow('no transaction to sign');
  await expect(sign({ rawTX: built.rawTX.slice(0, -2) })).rejects.toThrow();
  await expect(sign({ address: REPRESENTATIVE })).rejects.toThrow('no such account');
  await expect(sign({ coin: COIN.ETH })).rejects.toThrow();
  await expect(wallet.signTransaction('271828', built)).rejects.toThrow('The PIN is wrong');
  await expect(wallet.broadcast(COIN.TRX, built)).rejects.toThrow('not signed');

  // Transactions from web pages have no `success` field.
  const { success, ...ofPage } = built;
  expect(success).toBe(true);
  // A missing `success` is accepted; only an explicit false, as tested above, is refused.
  await deliver(ofPage as SdkBuild);

  // A plain `BigInt` conversion would accept some of these: '' becomes 0, ' 1' becomes 1 and
  // '0x10' becomes 16. The last amount is 10^78, which is more than 256 bits can hold (about 1.16
  // * 10^77).
  for (const amount of ['1.5', '-1', '1e3', ' 1', '', '0x10', `1${'0'.repeat(78)}`]) {
    await expect(wallet.send({ ...request, amount }), amount).rejects.toThrow('The amount is no whole number');
  }
});

test('a configuration is saved with the signature of its main address', async () => {
  const [mainAddress] = addresses.TRX;
  const sent: { configs: string; signature: string }[] = [];
  const service: typeof fetch = async (_, init) => {
    sent.push(JSON.parse(String(init?.body)));
    return new Response('{}');
  };
  const owner = openWallet({ fetch: service });
  await owner.generateKeyStore(PIN, WORDS);
  await owner.addAccount(PIN, COIN.TRX, ACCOUNT_TYPE.MNEMONIC);
  const configs = JSON.stringify({ mainAddress, contacts: ['Zoë'] });
  await owner.saveConfigs(PIN, configs);
  expect(sent).toHaveLength(1);
  const [{ signature = '', ...saved } = {}] = sent;
  // Nothing besides the signature and the unchanged text may be sent, so an additional field would
  // fail here.
  expect(saved).toEqual({ configs });
  const digest = keccak256(toUtf8Bytes(`\x19Pelora User Configuration:\n${configs}`));
  // TRON and Ethereum derive the same 20 bytes from a key. Replacing the leading 0x with 41
  // therefore turns the recovered address into TRON's hexadecimal form.
  expect(`41${recoverAddress(digest, signature).slice(2).toLowerCase()}`).toBe(TronWeb.address.toHex(mainAddress));
});
