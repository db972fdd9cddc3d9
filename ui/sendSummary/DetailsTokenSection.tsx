import { COIN } from '@wallet-sdk/coins';
import { FEES_PRIORITY } from '@/config/constants';
import { t } from '@/i18n/translator';
import { Text, View } from '../kit';
import { DetailsCustomFeeItems, exactAmount, type FeeProps, type SummaryToken } from './feeItems';
import { ItemWrapper } from './ItemWrapper';

interface Props extends Omit<FeeProps, 'isCustomFee'> {
  /** `amount` and `willReceive` are in coins or tokens, such as "1.5", not in base units. */
  amount: string;
  willReceive: number | string;
  token: SummaryToken;
  selectedFee: number;
  selectedFeeLabel: string;
  /** True if the whole balance is sent. The fee is then subtracted from the balance. */
  tryToSendMax: boolean;
}

/** Summary of a payment: the amount to send, the fee, and the amount that the recipient gets. */
export function DetailsTokenSection({
  amount,
  willReceive,
  token,
  selectedFee,
  selectedFeeLabel,
  tryToSendMax,
  ...fee
}: Props) {
  const { family, estimatedFee, feeToken, itemStyles } = fee;
  // TRON charges bandwidth and energy instead of a fee, so the fee details show only "-".
  const hasFee = family !== COIN.TRX;
  return (
    <>
      <View>
        <ItemWrapper label={t('send.details.amount')} value={exactAmount(amount, token)} style={itemStyles} />
        {tryToSendMax && (
          <ItemWrapper
            label={t('send.details.estimatedFee')}
            value={`(-) ${estimatedFee} ${feeToken.abbr}`}
            style={itemStyles}
          />
        )}
        <ItemWrapper
          label={t('send.details.totalReceived')}
          value={exactAmount(willReceive, token)}
          style={itemStyles}
        />
      </View>
      <View>
        <View marginTop={18} marginBottom={10}>
          <Text role="heading">{t('submitTransaction.feeSection.title')}</Text>
        </View>
        <ItemWrapper label={t('send.details.feeDetails')} value={hasFee ? selectedFeeLabel : '-'} style={itemStyles} />
        {hasFee && <DetailsCustomFeeItems {...fee} isCustomFee={selectedFee === FEES_PRIORITY.CUSTOM} />}
      </View>
    </>
  );
}
