/**
 * The rows of a payment summary that show the fee. Chains with gas, such as Ethereum, have other rows than Bitcoin and
 * similar coins.
 */
import { type CoinId, isEvm, kindOf } from '@wallet-sdk/coins';
import type { StyleProp, ViewStyle } from 'react-native';
import { t } from '@/i18n/translator';
import { formatFloat, formatNumber } from '@/utils/amounts';
import { getFeeUnity } from '@/utils/assets';
import { ItemWrapper } from './ItemWrapper';

interface FeeInput {
  value: string | number;
}

/**
 * Fee settings that the user typed in: satoshis per byte for Bitcoin and similar coins, gas and nonce for Ethereum and
 * similar chains.
 */
export type CustomFeeInputs = Partial<Record<'satsPerByte' | 'gasPrice' | 'gasLimit' | 'nonce', FeeInput>>;

export interface SummaryToken {
  abbr: string;
  precision: number;
}

/** Formats an amount with all its decimals, because the user confirms exactly this amount. */
export const exactAmount = (amount: string | number, { precision, abbr }: SummaryToken) =>
  `${precision > 0 ? formatFloat(amount, precision) : formatNumber(amount)} ${abbr}`;

interface ValueProps {
  label: string;
  value: string;
  itemStyles?: StyleProp<ViewStyle>;
}

export const DetailsCustomFeeValue = ({ label, value, itemStyles }: ValueProps) => (
  <ItemWrapper label={label} value={value} style={itemStyles} />
);

const wholeNumber = (input?: FeeInput) => formatNumber(input?.value || 0, false, 0);

interface FamilyFeeProps {
  customFee?: CustomFeeInputs;
  itemStyles?: StyleProp<ViewStyle>;
}

const DetailsSatsFeeItems = ({ family, customFee, itemStyles }: FamilyFeeProps & { family: CoinId }) => (
  <DetailsCustomFeeValue
    label={getFeeUnity(family)}
    value={wholeNumber(customFee?.satsPerByte)}
    itemStyles={itemStyles}
  />
);

const DetailsGasFeeItems = ({ customFee, itemStyles }: FamilyFeeProps) => (
  <>
    {customFee?.nonce && customFee.nonce.value !== '' && (
      <DetailsCustomFeeValue label="Nonce" value={wholeNumber(customFee.nonce)} itemStyles={itemStyles} />
    )}
    <DetailsCustomFeeValue
      label={t('send.feeSelector.customInputs.gasPrice')}
      value={wholeNumber(customFee?.gasPrice)}
      itemStyles={itemStyles}
    />
    <DetailsCustomFeeValue
      label={t('send.feeSelector.customInputs.gasLimit')}
      value={wholeNumber(customFee?.gasLimit)}
      itemStyles={itemStyles}
    />
  </>
);

export interface FeeProps extends FamilyFeeProps {
  family: CoinId;
  isCustomFee: boolean;
  /** The estimated fee as an amount of `feeToken`, such as "0.002" ETH, not in base units. */
  estimatedFee: string;
  feeToken: SummaryToken;
}

export const DetailsCustomFeeItems = ({
  family,
  isCustomFee,
  customFee,
  estimatedFee,
  feeToken,
  itemStyles,
}: FeeProps) => (
  <>
    {isCustomFee && kindOf(family) === 'utxo' && (
      <DetailsSatsFeeItems family={family} customFee={customFee} itemStyles={itemStyles} />
    )}
    {isCustomFee && isEvm(family) && <DetailsGasFeeItems customFee={customFee} itemStyles={itemStyles} />}
    <DetailsCustomFeeValue
      label={t('send.details.estimatedFee')}
      value={exactAmount(estimatedFee, feeToken)}
      itemStyles={itemStyles}
    />
  </>
);
