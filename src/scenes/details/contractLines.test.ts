import { expect, test } from 'vitest';
import { Contact, openContactsStore } from '@/wallet/contactsStore';
import { linesOf } from './contractLines';

const FRIEND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const STRANGER = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

test('a contract call has a line for each field, with aliases in place of known addresses', () => {
  openContactsStore().save(new Contact('Ana Lima', FRIEND, '@ana_lima_of_lisbon', 1));
  const call = {
    transferToAddress: STRANGER,
    callValueInfo: [{ callValue: 3 }],
    toAddress: FRIEND,
    fromAddress: STRANGER,
    amount: 0,
    unheardOf: true,
  };
  expect(linesOf(call, 1).map(({ label, text }) => [label, text])).toEqual([
    ['To', STRANGER],
    ['To', '@ana_lima_of_lisbon'],
    ['From', 'TGrLp...sbKsE'],
    ['Amount', '0'],
    [undefined, 'true'],
  ]);
  const answer = linesOf({ result: null, contractAddress: [] }, 1);
  expect(answer.map(({ label, value }) => [label, value])).toEqual([
    ['Result', ''],
    ['Contract Address', ''],
  ]);
  expect(linesOf({ contractAddress: [FRIEND, STRANGER] }, 1)[0]?.value).toBe(FRIEND);
});
