/** Makes the lines that describe the result of a contract call, or one internal transaction of the contract. */
import type { CoinId } from '@wallet-sdk/coins';
import { type TextKey, t } from '@/i18n/translator';
import { shortenString } from '@/utils/texts';
import { AccountHelpers } from '@/wallet/accountHelpers';

const LABELS: Readonly<Record<string, TextKey>> = {
  originEnergyUsage: 'transactionDetail.originEnergyUsage',
  energyUsageTotal: 'transactionDetail.energyUsageTotal',
  energyFee: 'transactionDetail.energyFee',
  netFee: 'transactionDetail.netFee',
  netUsage: 'transactionDetail.netUsage',
  result: 'transactionDetail.result',
  fromAddress: 'transactionDetail.from',
  toAddress: 'transactionDetail.to',
  name: 'transactionDetail.asset',
  amount: 'transactionDetail.amount',
  contractAddress: 'transactionDetail.contractAddress',
  note: 'transactionDetail.note',
  callerAddress: 'transactionDetail.contractAddress',
  hash: 'transactionDetail.hash',
  transferToAddress: 'transactionDetail.to',
};

const ADDRESSES = ['fromAddress', 'toAddress'];

/** Returns a line for each field of the record, in the order of the fields. Skips fields that contain objects. */
export function linesOf(record: object, family: CoinId) {
  return Object.entries(record).flatMap(([name, held]) => {
    const first: unknown = Array.isArray(held) ? held[0] : held;
    if (typeof first === 'object' && first !== null) return [];
    const value = String(first ?? '');
    const isNamed = value !== '' && ADDRESSES.includes(name);
    const text = isNamed ? shortenString(AccountHelpers.getAliasByAddress(value, family)[0] ?? value, 10) : value;
    const label = LABELS[name];
    return [{ label: label && t(label), value, text }];
  });
}
