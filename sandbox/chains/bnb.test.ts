/*
 * Sends transfers that were signed in advance to the BNB node over HTTP, then checks the account
 * that the node reports and the history in the ledger. Each test gets a new sandbox, because the
 * signed bytes fit just one account number and one sequence number each.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { AVA_ADDRESS } from '../../src/config/tokens.ts';
import { type Sandbox, startSandbox } from '../index.ts';

const SENDER = 'bnb150rtrmj2f8vl9tem8qpfw36ylw5jg9j23849ch';
const RECEIVER = 'bnb1rnl0x4c644dlzct5a8fej29drft3va5nn6kqzj';
/**
 * Two transfers signed with the chain's own library: first 1.23456789 BNB with the memo "invoice 42", then 500 units of
 * the token AVA.
 */
const COINS =
  'cc01f0625dee0a4c2a2c87fa0a220a14a3c6b1ee4a49d9f2af3b3802974744fba924164a120a0a03424e4210959aef3a12220a141cfef3571aad5bf16174e9d39928ad1a57167693120a0a03424e4210959aef3a126c0a26eb5ae9872102989c0b76cb563971fdc9bef31ec06c3560f3249d6ee9e5d83c57625596e05f6f124062a10aa8542b119f3e4428be28686da916d3a77546abe802fbc2487f0b2512560f3decd7648cb8505f0e9717230efdc484fd894b37535a2263b6dca0b8e195bf18011a0a696e766f696365203432';
const TOKENS =
  'c601f0625dee0a502a2c87fa0a240a14a3c6b1ee4a49d9f2af3b3802974744fba924164a120c0a074156412d36343510f40312240a141cfef3571aad5bf16174e9d39928ad1a57167693120c0a074156412d36343510f403126e0a26eb5ae9872102989c0b76cb563971fdc9bef31ec06c3560f3249d6ee9e5d83c57625596e05f6f124053bf991719ab9fefa2b8140d3f6a409b1e8f14d0b7784b877f4f3b57a5062ccc02c33f21bf8a327d493d74abe9e7cd3234eff90188d417fd5b8a958c2744536618012001';

let sandbox: Sandbox;
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1), startingCoins: false });
  // The sender has to be the first address that receives anything. Accounts are numbered in the
  // order of their first payment, and the signed transfers name the number that results.
  sandbox.chains.fund('BNB', SENDER, 200_000_000n);
  sandbox.chains.fund('BNB', SENDER, 700n, AVA_ADDRESS);
});
afterEach(() => sandbox.close());

const submit = (body: string) => fetch(`${sandbox.url}/node/bnb/api/v1/broadcast?sync=true`, { method: 'POST', body });

test('signed transfers are accepted in the order of their sequence numbers, and refused if any byte was changed', async () => {
  const bytes = Buffer.from(COINS, 'hex');
  for (let place = 0; place < bytes.length; place++) {
    const changed = Buffer.from(bytes);
    // Flips the lowest bit of one byte. Refused attempts must leave the ledger as it was, or the
    // unchanged transfer would fail below.
    changed.writeUInt8(bytes.readUInt8(place) ^ 1, place);
    expect((await submit(changed.toString('hex'))).status, `byte ${place}`).toBe(400);
  }
  // This transfer carries sequence number 1 while the account still expects 0. After the first
  // transfer, the same bytes are accepted.
  expect((await submit(TOKENS)).status).toBe(400);
  const [{ hash }] = await (await submit(COINS)).json();
  expect((await submit(COINS)).status).toBe(400);
  expect((await submit(TOKENS)).status).toBe(200);
  // The node leaves pending transfers out of `sequence`, so without new blocks it would report 0
  // instead of 2.
  sandbox.chains.mine();

  const account = await (await fetch(`${sandbox.url}/node/bnb/api/v1/account/${SENDER}`)).json();
  // Of 200,000,000 units, 123,456,789 were sent and two fees of 37,500 were paid, which leaves
  // 76,468,211. Of the 700 units of AVA, 200 remain.
  expect(account).toMatchObject({
    sequence: 2,
    balances: [
      { symbol: 'BNB', free: '0.76468211' },
      { symbol: AVA_ADDRESS, free: '0.00000200' },
    ],
  });
  expect(sandbox.chains.history('BNB', RECEIVER, { asset: 'BNB' }).records).toMatchObject([
    { hash, amount: 123_456_789n, memo: 'invoice 42', from: [SENDER] },
  ]);
});
