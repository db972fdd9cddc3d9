/*
 * Sends signed payments to the sandbox's XRP node over HTTP and checks both the replies and the
 * resulting balances. Each test starts its own sandbox, in which only the sender has been given
 * XRP. `signPayment` asks the node for the current sequence number and ledger before it signs, so
 * it must run after the sandbox has started and again after each accepted payment.
 */
import { encode, encodeForSigning } from 'ripple-binary-codec';
import { deriveAddress, deriveKeypair, sign } from 'ripple-keypairs';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { type Sandbox, startSandbox } from '../index.ts';

const XRP = 1_000_000n;
/**
 * Currency and issuer joined by a dot, the same key that the ledger uses for token balances.
 * `USD.slice(4)` cuts off "USD." and leaves the issuer.
 */
const USD = 'USD.rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B';
const keys = deriveKeypair('snoPBrXtMeMyMHUVTgbuqAfg1SUTb');
const sender = deriveAddress(keys.publicKey);
/**
 * One of the ledger's `NEVER_ACTIVE` addresses, so looking it up doesn't open an account.
 */
const receiver = 'rrrrrrrrrrrrrrrrrrrrBZbvji';

let sandbox: Sandbox;
beforeEach(async () => {
  sandbox = await startSandbox({ now: Date.UTC(2026, 0, 1), startingCoins: false });
  sandbox.chains.fund('XRP', sender, 100n * XRP);
});
afterEach(() => sandbox.close());

async function ask(method: string, parameters: object) {
  const body = JSON.stringify({ method, params: [parameters] });
  const init = { method: 'POST', headers: { 'content-type': 'application/json' }, body };
  return (await (await fetch(`${sandbox.url}/node/xrp`, init)).json()).result;
}

/**
 * The changes are merged before signing, so a changed payment still has a valid signature and
 * reaches the ledger's own checks instead of failing in `readPayment`.
 */
async function signPayment(changes: object) {
  const { account_data, ledger_current_index } = await ask('account_info', {
    account: sender,
    ledger_index: 'current',
  });
  const payment = {
    TransactionType: 'Payment',
    Account: sender,
    Destination: receiver,
    Amount: '30000000',
    Fee: '12',
    Sequence: account_data.Sequence,
    LastLedgerSequence: ledger_current_index + 20,
    SigningPubKey: keys.publicKey,
    ...changes,
  };
  return encode({ ...payment, TxnSignature: sign(encodeForSigning(payment), keys.privateKey) });
}
const submit = async (tx_blob: string) => ask('submit', { tx_blob });

test("a signed payment is accepted and creates the receiver's account, and is refused if any byte was changed", async () => {
  const bytes = Buffer.from(await signPayment({ DestinationTag: 7 }), 'hex');
  for (let place = 0; place < bytes.length; place++) {
    const changed = Buffer.from(bytes);
    // Flips the lowest bit of one byte. Each such payment has to fail before it is booked, or the
    // unchanged one below would find its sequence number used.
    changed.writeUInt8(bytes.readUInt8(place) ^ 1, place);
    expect(await submit(changed.toString('hex')), `byte ${place}`).toMatchObject({ error: 'invalidTransaction' });
  }
  expect(await ask('account_info', { account: receiver })).toMatchObject({ error: 'actNotFound' });
  const { engine_result, tx_json } = await submit(bytes.toString('hex'));
  expect(engine_result).toBe('tesSUCCESS');
  // `tx` finds a payment only after it is in a block, so the block must be mined first.
  sandbox.chains.mine();
  expect(await ask('tx', { transaction: tx_json.hash })).toMatchObject({ validated: true, DestinationTag: 7 });
  expect(await ask('account_info', { account: receiver })).toMatchObject({ account_data: { Balance: '30000000' } });
  expect(sandbox.chains.balance('XRP', sender)).toBe(70n * XRP - 12n);
});

// The amounts sit right at the limits. 999999 drops is one less than the base reserve that opens
// an account. 99000001 plus the reserve of 1000000 is one drop more than the sender's 100000000.
// The outer status remains "success" because the node did process the request.
test.each([
  ['tecNO_DST_INSUF_XRP', { Amount: '999999' }],
  ['tecUNFUNDED_PAYMENT', { Amount: '99000001' }],
  ['tefPAST_SEQ', { Sequence: 1 }],
  ['tefMAX_LEDGER', { LastLedgerSequence: 1 }],
  ['telINSUF_FEE_P', { Fee: '9' }],
  ['tecNO_DST', { Amount: { currency: 'USD', issuer: USD.slice(4), value: '1' } }],
])('the result is %s for a payment with %o', async (result, changes) => {
  expect(await submit(await signPayment(changes))).toMatchObject({ engine_result: result, status: 'success' });
});

test('tokens can be transferred between accounts that hold them', async () => {
  sandbox.chains.fund('XRP', receiver, 30n * XRP);
  // A gift of zero creates the receiver's entry for the token. Without an entry on both sides, the
  // transfer ends in `tecPATH_DRY`.
  sandbox.chains.fund('XRP', receiver, 0n, USD);
  // Tokens have six decimals, so this is 5.5 USD, and 4.25 remain after 1.25 are sent. The fee is
  // taken from the XRP balance.
  sandbox.chains.fund('XRP', sender, 5_500_000n, USD);
  const Amount = { currency: 'USD', issuer: USD.slice(4), value: '1.25' };
  expect(await submit(await signPayment({ Amount }))).toMatchObject({ engine_result: 'tesSUCCESS' });
  expect(await ask('account_lines', { account: sender })).toMatchObject({
    lines: [{ currency: 'USD', balance: '4.25' }],
  });
  expect(sandbox.chains.balance('XRP', receiver, USD)).toBe(1_250_000n);
});
