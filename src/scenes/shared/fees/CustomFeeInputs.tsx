/**
 * Input fields for a custom fee. Chains such as Bitcoin have one field, the fee per byte. Chains such as Ethereum have
 * gas price, gas limit and nonce.
 */

import { LabeledTextInput } from '@ui/inputs';
import { CVIcon, Text, Touchable } from '@ui/kit';
import type { CoinId } from '@wallet-sdk/coins';
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { GAS_LIMIT_ETH_MIN, GAS_LIMIT_ETH_TOKENS_MIN, GAS_PRICE_ETH_MIN } from '@/config/constants';
import { t } from '@/i18n/translator';
import { ALERT_TYPES, type AlertType, customFeeRange } from '@/services/chains/sendRules';
import type { CustomFee } from '@/services/chains/types';
import { formatNumber } from '@/utils/amounts';
import { getFeeUnity, isMainToken } from '@/utils/assets';
import type { CustomFeeRecord } from './feeChoice';

/**
 * Props that both groups of inputs take. Each group spreads them unchanged into its fields, and a
 * field then picks its own entry of `values` by its `name`.
 */
interface Props {
  /**
   * Holds the text and the error flag of each field. Invalid text stays in here as it was typed,
   * with `error` set, so the user can correct it.
   */
  values: CustomFeeRecord;
  disabled?: boolean;
  /**
   * Gets the text unchecked. The caller has to validate it and pass it back in `values`, or the
   * field doesn't change.
   */
  onChangeInputs: (text: string, name: keyof CustomFee) => void;
  onPressInfo: (explanation: AlertType) => void;
}

/** Adds the allowed range to an error message, because the translated texts don't contain the range. */
const withRange = (text: string, [min, max]: readonly [number, number]) =>
  `${text} (${formatNumber(min)} – ${formatNumber(max)})`;

/**
 * `family` decides both the unit and the allowed range. The unit serves as the label and is also
 * inserted into the error message, so the two always agree.
 */
export const BtcCustomInputs = ({ family, ...inputs }: Props & { family: CoinId }) => {
  const feeUnity = getFeeUnity(family);
  return (
    <Section>
      <FeeInput
        {...inputs}
        name="satsPerByte"
        label={feeUnity}
        errorText={withRange(
          t('send.feeSelector.customInputs.satsPerByteValidation', { feeUnity }),
          customFeeRange('satsPerByte', family),
        )}
        explanation={ALERT_TYPES.SATS_PER_BYTE_EXPLANATION}
      />
    </Section>
  );
};

/**
 * `assetId` decides the limits for gas: the chain's main coin and its tokens have different
 * minimum gas limits in the placeholder, and `customFeeRange` gets the same id for the range in
 * the error message. The placeholders are only hints. Whether a value is accepted is decided by
 * the caller, which sets `error`.
 */
export const EthCustomInputs = ({ assetId, ...inputs }: Props & { assetId: string }) => {
  const atLeast = (minimum: number) => `${t('send.feeSelector.customInputs.gasFieldPlaceholder')} ${minimum}`;
  return (
    <Section>
      <View style={styles.row}>
        <FeeInput
          {...inputs}
          name="gasPrice"
          label={t('send.feeSelector.customInputs.gasPrice')}
          placeholder={atLeast(GAS_PRICE_ETH_MIN)}
          errorText={t('send.feeSelector.customInputs.gasPriceValidation')}
          explanation={ALERT_TYPES.GAS_PRICE_EXPLANATION}
        />
        <FeeInput
          {...inputs}
          name="gasLimit"
          label={t('send.feeSelector.customInputs.gasLimit')}
          placeholder={atLeast(isMainToken(assetId) ? GAS_LIMIT_ETH_MIN : GAS_LIMIT_ETH_TOKENS_MIN)}
          errorText={withRange(
            t('send.feeSelector.customInputs.gasLimitValidation'),
            customFeeRange('gasLimit', assetId),
          )}
          explanation={ALERT_TYPES.GAS_LIMIT_EXPLANATION}
        />
      </View>
      <View style={styles.row}>
        <FeeInput
          {...inputs}
          name="nonce"
          label="Nonce"
          placeholder={t('send.feeSelector.customInputs.nonceFieldPlaceholder')}
          errorText={t('send.feeSelector.customInputs.nonceValidation')}
          explanation={ALERT_TYPES.NONCE}
        />
      </View>
    </Section>
  );
};

/**
 * Puts the heading and the general note on custom fees above the fields, so that both kinds of
 * chains show the same introduction.
 */
const Section = ({ children }: { children: ReactNode }) => (
  <View style={styles.section}>
    <Text role="heading" size="smaller">
      {t('send.feeSelector.customInputs.sectionTitle')}
    </Text>
    <Text size="tiny" font="regular" lineHeight={16} color="common.quietText">
      {t('send.step2.customFeeNote')}
    </Text>
    {children}
  </View>
);

/**
 * `name` ties a field together: it selects the entry in `values`, goes back to the caller with
 * each change, and ends the `testID`. For the nonce, that is "custom-fee-nonce".
 */
interface InputProps extends Props {
  name: keyof CustomFee;
  label: string;
  placeholder?: string;
  /**
   * Passed in even while the value is valid. It is shown only if the entry in `values` has `error`
   * set.
   */
  errorText: string;
  explanation: AlertType;
}

/**
 * One field with its info button and error message. It keeps no state, so the text on the screen
 * is the text in `values`. `disabled` blocks typing only; the explanation can still be opened. The
 * number pad is just a choice of keyboard and doesn't stop other characters from being pasted, so
 * the text still needs validation. The icon has no text of its own, so the button is named after
 * the label, for example "Nonce ?".
 */
const FeeInput = ({
  values,
  disabled = false,
  onChangeInputs,
  onPressInfo,
  name,
  label,
  placeholder,
  errorText,
  explanation,
}: InputProps) => (
  <View style={styles.input}>
    <LabeledTextInput
      label={label}
      placeholder={placeholder}
      value={values[name].value}
      onChangeText={(text) => onChangeInputs(text, name)}
      editable={!disabled}
      keyboardType="number-pad"
      testID={`custom-fee-${name}`}
      rightContent={() => (
        <Touchable aria-label={`${label} ?`} hitSlop={8} onPress={() => onPressInfo(explanation)}>
          <CVIcon name="info-ballon" size={24} color="common.quietText" />
        </Touchable>
      )}
    />
    {values[name].error && (
      <Text role="alert" size="tiny" color="common.errorText">
        {errorText}
      </Text>
    )}
  </View>
);

const styles = StyleSheet.create({
  section: { gap: 12, marginTop: 24 },
  row: { flexDirection: 'row', gap: 12 },
  input: { flex: 1 },
});
