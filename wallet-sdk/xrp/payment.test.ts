/*
 * Builds payments, signs them with a fixed key and decodes the bytes with ripple-binary-codec, so
 * the encoder is checked against an independent implementation rather than its own decoder.
 */
import { bytesToHex } from '@noble/hashes/utils.js';
import { decode, encodeForSigning } from 'ripple-binary-codec';
import { verify } from 'ripple-keypairs';
import { expect, test } from 'vitest';
import { decodeXrpAddress } from '../addresses/accounts.ts';
import { coinAmount, encodePayment, signPayment, tokenAmount } from './payment.ts';

const ISSUER = 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B';
const CODE = '0158415500000000C1F76FF6ECB0BAC600000000';
const account = 'rHsMGQEkVNJmpGWs8XUBoTBiAAbwxZN5v3';

// Token units are millionths, so 7n becomes 0.000007. The last case has 19 digits but fits the
// 16-digit limit because its three trailing zeros move into the exponent.
test.each([
  [coinAmount(1_234_567n), '1234567'],
  [tokenAmount(1_500_000n, `USD.${ISSUER}`), { value: '1.5', currency: 'USD', issuer: ISSUER }],
  [tokenAmount(7n, `USD.${ISSUER}`), { value: '0.000007', currency: 'USD', issuer: ISSUER }],
  [
    tokenAmount(1_234_567_890_123_456_000n, `${CODE}.${ISSUER}`),
    { value: '1234567890123.456', currency: CODE, issuer: ISSUER },
  ],
])("the ledger's own library can decode a signed payment and verify its signature", (amount, expected) => {
  const parties = { account: decodeXrpAddress(account).account, destination: decodeXrpAddress(ISSUER).account };
  const payment = encodePayment({ ...parties, sequence: 7, destinationTag: 99, lastLedger: 1000, amount, fee: 12n });
  const { TxnSignature, SigningPubKey, ...rest } = decode(
    bytesToHex(signPayment(payment, new Uint8Array(32).fill(7)).raw),
  );
  expect(rest).toEqual({
    TransactionType: 'Payment',
    Account: account,
    Destination: ISSUER,
    Sequence: 7,
    DestinationTag: 99,
    LastLedgerSequence: 1000,
    Amount: expected,
    Fee: '12',
  });
  // The signature covers the public key but not itself, so only SigningPubKey goes back in before
  // the signed bytes are rebuilt.
  const signed = encodeForSigning({ ...rest, SigningPubKey });
  expect(verify(signed, String(TxnSignature), String(SigningPubKey))).toBe(true);
});
