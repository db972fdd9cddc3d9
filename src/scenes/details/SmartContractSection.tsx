/** Shows the result of a call to a TRON contract, and the internal transactions that the contract made. */
import type { CoinId } from '@wallet-sdk/coins';
import { t } from '@/i18n/translator';
import type { TransactionDetail } from '@/services/chains/transactionWords';
import { linesOf } from './contractLines';
import { Line, SectionDetail } from './sections';

// biome-ignore lint/suspicious/noArrayIndexKey: the lines never change.
const draw = (lines: ReturnType<typeof linesOf>) => lines.map((line, index) => <Line key={index} {...line} />);

interface Props extends Pick<TransactionDetail, 'contractAddress'> {
  smartContract: NonNullable<TransactionDetail['smartContract']>;
  family: CoinId;
}

/**
 * The result and the contract address go through linesOf as one small record, which fixes their
 * order. The lines of all internal calls are joined into a single list under one title, with
 * nothing to mark where one call ends and the next begins.
 */
export function SmartContractSection({ smartContract, contractAddress, family }: Props) {
  const { result, internalTransactions } = smartContract;
  // Drops null and plain values, because linesOf lists the fields of a record: Object.entries
  // would throw on null. If nothing is left, the second section disappears together with its
  // title.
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
