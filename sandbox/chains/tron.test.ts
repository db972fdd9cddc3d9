/*
 * Checks the sandbox's TRON chain from the outside, using TronWeb as a wallet would. TronWeb
 * builds, signs and sends each transaction over HTTP, and the results are then read either through
 * the node's routes or directly from the sandbox's ledger. Each test gets a fresh sandbox with two
 * funded accounts. Balances change as soon as a transaction is accepted, whereas receipts only
 * appear after `mine()`, and waiting is simulated by moving the sandbox's clock.
 */
import { TronWeb } from 'tronweb';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { TETHER_TOKEN_ADDRESS, ZBTC_ADDRESS, ZEL_SR_ADDRESS } from '../../src/config/tokens.ts';
import { type Sandbox, startSandbox } from '../index.ts';

const DAY = 86_400_000;
/**
 * One TRX in sun. Balances on the chain are counted in sun.
 */
const TRX = 1_000_000;

let sandbox: Sandbox;
let tron: TronWeb;
beforeEach(async () => {
  // Without starting coins, the addresses hold just what is funded below, so the tests can expect
  // exact balances.
  sandbox = await startSandbox({ now: Date.now(), startingCoins: false });
  tron = new TronWeb({ fullHost: `${sandbox.url}/node/tron`, privateKey: '07'.repeat(32) });
  sandbox.chains.fund('TRX', sender(), BigInt(1000 * TRX));
  // This payment also opens the receiver's account. Otherwise the first transfer to it would burn
  // another 1.1 TRX from the sender, and the expected balances would be wrong.
  sandbox.chains.fund('TRX', receiver, BigInt(TRX));
});
afterEach(() => sandbox.close());

const sender = () => tron.defaultAddress.base58 as string;
const receiver = TronWeb.address.fromPrivateKey('08'.repeat(32)) as string;
const balance = (address: string, token?: string) => Number(sandbox.chains.balance('TRX', address, token));

type Unsigned = Parameters<typeof tron.trx.sign>[0];
/**
 * A refusal by the node doesn't throw here: it comes back as an answer with a `code`, which the
 * tests compare.
 */
const send = async (transaction: Unsigned) => tron.trx.sendRawTransaction(await tron.trx.sign(transaction as never));

test('a signed transfer is accepted, and refused if any byte was changed', async () => {
  const signed = await tron.trx.sign(await tron.transactionBuilder.sendTrx(receiver, 5 * TRX, sender()));
  const raw = signed.raw_data_hex;
  // Encodes a length as a two-byte protobuf varint, lowest seven bits first, which is enough for
  // up to 16,383 bytes. For example, 133 becomes 0x85 0x01.
  const length = (size: number) => [(size & 127) | 128, size >> 7];
  // The signed transaction in protobuf form: field 1 (0x0a) holds the raw data, field 2 (0x12) the
  // signature of 65 bytes.
  const bytes = Buffer.concat([
    Buffer.from([0x0a, ...length(raw.length / 2)]),
    Buffer.from(raw, 'hex'),
    Buffer.from([0x12, 65]),
    Buffer.from(signed.signature[0] as string, 'hex'),
  ]);
  // Posts the bytes directly, so that damaged ones reach the node exactly as they are.
  const submit = async (transaction: Buffer) => {
    const body = JSON.stringify({ transaction: transaction.toString('hex') });
    const init = { method: 'POST', headers: { 'content-type': 'application/json' }, body };
    return (await fetch(`${sandbox.url}/node/tron/wallet/broadcasthex`, init)).json();
  };
  // Flips the lowest bit of one byte at a time, including the field tags and lengths. This must
  // come before the valid submission, which also shows that the refused attempts left nothing
  // behind.
  for (let place = 0; place < bytes.length; place++) {
    const changed = Buffer.from(bytes);
    changed.writeUInt8(bytes.readUInt8(place) ^ 1, place);
    expect(await submit(changed), `byte ${place}`).not.toMatchObject({ result: true });
  }
  expect(await submit(bytes)).toMatchObject({ result: true, txid: signed.txID });
  expect(await submit(bytes)).toMatchObject({ code: 'DUP_TRANSACTION_ERROR' });
  // 1 + 5 TRX for the receiver and 1000 - 5 for the sender. There is no fee, because the transfer
  // fits into the free bandwidth of 600 bytes.
  expect(balance(receiver)).toBe(6 * TRX);
  expect(balance(sender())).toBe(995 * TRX);

  expect(await tron.trx.getUnconfirmedTransactionInfo(signed.txID)).toEqual({});
  sandbox.chains.mine();
  expect(await tron.trx.getUnconfirmedTransactionInfo(signed.txID)).toMatchObject({ id: signed.txID });
});

test('TRC10 and TRC20 tokens can be transferred', async () => {
  sandbox.chains.fund('TRX', sender(), 700n, ZBTC_ADDRESS);
  sandbox.chains.fund('TRX', sender(), 900n, TETHER_TOKEN_ADDRESS);
  await send(await tron.transactionBuilder.sendToken(receiver, 300, ZBTC_ADDRESS, sender()));
  const parameters = [
    { type: 'address', value: receiver },
    { type: 'uint256', value: 400 },
  ];
  // `txLocal` makes TronWeb build the transaction itself. The fee limit of 40 TRX allows 400,000
  // energy at 100 sun each, more than the transfer needs.
  const call = ['transfer(address,uint256)', { txLocal: true, feeLimit: 40 * TRX }, parameters, sender()] as const;
  const { transaction } = await tron.transactionBuilder.triggerSmartContract(TETHER_TOKEN_ADDRESS, ...call);
  const { txid } = await send(transaction);
  expect(balance(receiver, ZBTC_ADDRESS)).toBe(300);
  expect(balance(receiver, TETHER_TOKEN_ADDRESS)).toBe(400);

  sandbox.chains.mine();
  // The higher of the two prices for USDT, because the receiver held none before.
  expect(await tron.trx.getUnconfirmedTransactionInfo(txid)).toMatchObject({
    receipt: { result: 'SUCCESS', energy_usage_total: 130_285 },
  });
  expect(sandbox.chains.history('TRX', receiver, { asset: TETHER_TOKEN_ADDRESS }).records).toMatchObject([
    { hash: txid, from: [sender()], amount: 400n },
  ]);
});

test('frozen TRX gives resources and votes, votes earn rewards, and TRX can be unfrozen after three days', async () => {
  await send(await tron.transactionBuilder.freezeBalance(200 * TRX, 3, 'ENERGY', sender()));
  expect(balance(sender())).toBe(800 * TRX);
  // 200 frozen TRX give 200 × 10 energy and one vote each, so the 201 votes below are one too
  // many.
  expect(await tron.trx.getAccountResources(sender())).toMatchObject({ EnergyLimit: 2000, tronPowerLimit: 200 });
  expect(await send(await tron.transactionBuilder.vote({ [ZEL_SR_ADDRESS]: 201 }, sender()))).toMatchObject({
    code: 'CONTRACT_VALIDATE_ERROR',
  });
  await send(await tron.transactionBuilder.vote({ [ZEL_SR_ADDRESS]: 200 }, sender()));

  expect(await send(await tron.transactionBuilder.unfreezeBalance('ENERGY', sender()))).toMatchObject({
    code: 'CONTRACT_VALIDATE_ERROR',
  });
  sandbox.clock.advance(3 * DAY);
  const address = `${sandbox.url}/node/tron/api/v2/address/${sender()}?details=basic`;
  // The reward is 140 sun per vote and day: 200 × 140 × 3 = 84,000 sun.
  expect(await (await fetch(address)).json()).toMatchObject({
    chainExtraData: {
      payload: {
        stakingInfo: {
          votes: [{ address: ZEL_SR_ADDRESS, voteCount: '200' }],
          unclaimedReward: String(200 * 140 * 3),
        },
      },
    },
    details: { frozenList: [{ type: 'ENERGY', amount: 200 * TRX }] },
  });
  await send(await tron.transactionBuilder.withdrawBlockRewards(sender()));
  await send(await tron.transactionBuilder.unfreezeBalance('ENERGY', sender()));
  expect(balance(sender())).toBe(1000 * TRX + 200 * 140 * 3);
});
