/*
 * Broadcasts the same transaction twice and then undoes both in reverse order, using the functions
 * that `add` returned.
 */
import { COIN, type Sent } from '@wallet-sdk';
import { expect, test } from 'vitest';
import { TransactionStatus, TransactionType } from './accounts/transactionCodes';
import { journal } from './journal';

/**
 * `list` normalises the stored address but not its argument, so this one must already be in the
 * normal form.
 */
const ADDRESS = '0x9858EfFD232B4033E47d90003D41EC34EcaEda94';

test("if the entry of a payment's second broadcast is removed from the journal, that of the first one is restored", async () => {
  const note = {
    status: TransactionStatus.UNCONFIRMED,
    confirmations: 0,
    toAddress: '0xb',
    type: TransactionType.TRANSFER,
    assetId: '3',
    assetName: 'ETH',
    family: COIN.ETH,
    amount: 1,
  };
  const sent = (time: number): Sent => ({
    key: '0xa',
    rawTX: '00',
    signature: '00',
    payment: '',
    state: 'unanswered',
    time,
    wasUnanswered: false,
    isEntrusted: false,
    isYielding: false,
    missedAt: null,
  });
  const times = () => journal.list(COIN.ETH, ADDRESS).map(({ time }) => time);
  const forgetFirst = await journal.add(COIN.ETH, ADDRESS, sent(1), note);
  const forgetSecond = await journal.add(COIN.ETH, ADDRESS, sent(2), note);
  // Both broadcasts have the key 0xa, so the second record replaces the first instead of joining
  // it.
  expect(times()).toEqual([2]);
  forgetSecond();
  expect(times()).toEqual([1]);
  // Nothing was stored before the first broadcast, so nothing is restored.
  forgetFirst();
  expect(times()).toEqual([]);
});
