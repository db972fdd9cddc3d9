import { COIN } from '@wallet-sdk/coins';
import { FEES_PRIORITY } from '@/config/constants';
import { t } from '@/i18n/translator';
import { Text, View } from '../kit';
import { DetailsCustomFeeItems, exactAmount, type FeeProps, type SummaryToken } from './feeItems';
import { ItemWrapper } from './ItemWrapper';

interface Props extends Omit<FeeProps, 'isCustomFee'> {
  /** The amount to send, in whole tokens, not base units. The same goes for `willReceive`. */
  amount: string;
  willReceive: number | string;
  token: SummaryToken;
  selectedFee: number;
  selectedFeeLabel: string;
  /** The whole balance is sent, and the fee is subtracted from it. */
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
  // TRON charges bandwidth and energy instead of a fee.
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
