/** What a call of a TRON contract answered, and what the contract did in turn. */
import { type TextKey, t } from '@/i18n/translator';
import { shortenString } from '@/utils/texts';
import type { TransactionDetail } from '@/utils/transactions';
import { AccountHelpers } from '@/wallet/accountHelpers';
import { Line, SectionDetail } from './sections';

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

/** A line for each field, in the order of the fields; none for what holds records of its own. */
export function linesOf(record: object, family: number) {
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

// biome-ignore lint/suspicious/noArrayIndexKey: the lines never change.
const draw = (lines: ReturnType<typeof linesOf>) => lines.map((line, index) => <Line key={index} {...line} />);

interface Props extends Pick<TransactionDetail, 'contractAddress'> {
  smartContract: NonNullable<TransactionDetail['smartContract']>;
  family: number;
}

export function SmartContractSection({ smartContract, contractAddress, family }: Props) {
  const { result, internalTransactions } = smartContract;
  const calls = internalTransactions.filter((call): call is object => typeof call === 'object' && call !== null);
  return (
    <>
      <SectionDetail title={t('transactionDetail.detail')}>
        {draw(linesOf({ result, contractAddress }, family))}
      </SectionDetail>
      {calls.length > 0 && (
        <SectionDetail title={t('transactionDetail.internalTransactions')}>
          {draw(calls.flatMap((call) => linesOf(call, family)))}
        </SectionDetail>
      )}
    </>
  );
}
