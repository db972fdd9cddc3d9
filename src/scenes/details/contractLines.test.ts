/*
 * Checks which fields of a contract call become lines, and how their labels, values and shortened
 * texts come out.
 */
import { expect, test } from 'vitest';
import { Contact, openContactsStore } from '@/wallet/contactsStore';
import { linesOf } from './contractLines';

const FRIEND = 'TK9cxuoMsnURHxDB8RVNRutZL8i481SJg2';
const STRANGER = 'TGrLpry8MNqMuMUTe2VXv5wYkRuFEsbKsE';

test('a contract call has a line for each field, with aliases in place of known addresses', () => {
  openContactsStore().save(new Contact('Ana Lima', FRIEND, '@ana_lima_of_lisbon', 1));
  // The list of objects yields no line, 0 is kept as text, and a field without a label still
  // appears. The first address stays whole because its field isn't among those that get aliases.
  const call = {
    transferToAddress: STRANGER,
    callValueInfo: [{ callValue: 3 }],
    toAddress: FRIEND,
    fromAddress: STRANGER,
    amount: 0,
    unheardOf: true,
  };
  expect(linesOf(call, 1)).toMatchObject([
    { label: 'To', text: STRANGER },
    { label: 'To', text: '@ana_lima_of_lisbon' },
    { label: 'From', text: 'TGrLp...sbKsE' },
    { label: 'Amount', text: '0' },
    { label: undefined, text: 'true' },
  ]);
  // Null and an empty list both give an empty value, not a missing line.
  expect(linesOf({ result: null, contractAddress: [] }, 1)).toMatchObject([
    { label: 'Result', value: '' },
    { label: 'Contract Address', value: '' },
  ]);
  expect(linesOf({ contractAddress: [FRIEND, STRANGER] }, 1)[0]?.value).toBe(FRIEND);
});
