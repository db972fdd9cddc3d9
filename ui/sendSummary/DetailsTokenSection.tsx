import { COIN } from '@wallet-sdk/coins';
import { FEES_PRIORITY } from '@/config/constants';
import { t } from '@/i18n/translator';
import { Text, View } from '../kit';
import { DetailsCustomFeeItems, exactAmount, type FeeProps, type SummaryToken } from './feeItems';
import { ItemWrapper } from './ItemWrapper';

interface Props extends Omit<FeeProps, 'isCustomFee'> {
  /** In units of the token, as is `willReceive`. */
  amount: string;
  willReceive: number | string;
  token: SummaryToken;
  selectedFee: number;
  selectedFeeLabel: string;
  /** The whole balance is sent, and the fee comes out of it. */
  tryToSendMax: boolean;
}

/** What is sent, what it costs and what arrives. */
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
  // TRON takes bandwidth and energy instead.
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
