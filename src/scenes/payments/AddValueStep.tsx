/** First step of a payment request: the user types the amount, in the selected asset or in a currency such as USD. */
import { AmountDisplay, adjustScreen, ButtonSelector } from '@ui/amountEntry';
import { formatValue } from '@ui/inputs';
import { Divisory, Text, View } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { ScrollView, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { CRYPTO_PRECISION, convertCurrencyToToken, convertTokenToCurrency, displayCurrency } from '@/utils/amounts';

/** A payment that the user requests from somebody else. */
export interface Request {
  /** The amount as the user typed it: in `currency` if `isCurrencySelected` is true, otherwise in the asset. */
  amount: string;
  isCurrencySelected: boolean;
  tokenName: string;
  price: number;
  precision: number;
  currency: string;
}

/** Returns the typed amount, formatted, and the same amount converted to the other unit. */
export function toShownAmounts({ amount, isCurrencySelected, tokenName, price, precision, currency }: Request) {
  const decimals = Math.min(precision, CRYPTO_PRECISION);
  const inTokenForm = (value: string) => formatValue(value, true, 'float', decimals);
  return {
    amountValue: inTokenForm(amount),
    counterValue: isCurrencySelected
      ? `${inTokenForm(convertCurrencyToToken(amount, price, decimals))} ${tokenName}`
      : `${displayCurrency(convertTokenToCurrency(amount, price))} ${currency}`,
  };
}

interface Props extends Request {
  onChangeAmount: (isCurrencySelected: boolean, key: string) => void;
  onDeleteAmount: (isCurrencySelected: boolean) => void;
  onClearAmount: () => void;
  onCurrencyTabChange: (isCurrencySelected: boolean) => void;
  /** Called if the user selects the currency, but the token has no price to convert with. */
  toastDisableUSD: (tokenName: string) => void;
}

export function AddValueStep({
  onChangeAmount,
  onDeleteAmount,
  onClearAmount,
  onCurrencyTabChange,
  toastDisableUSD,
  ...request
}: Props) {
  const { amount, isCurrencySelected, tokenName, price, precision, currency } = request;
  const { heightContainer, heightKeyPad } = adjustScreen();
  const { amountValue, counterValue } = toShownAmounts(request);
  return (
    <ScrollView keyboardShouldPersistTaps="always" contentContainerStyle={styles.content}>
      <Text size="xsmall" align="center" color="receive.addValue.amountLabel" marginBottom={16}>
        {t('receive.amount')}
      </Text>
      <ButtonSelector
        itemsList={[tokenName, currency]}
        selectedItem={tokenName}
        price={price}
        currency={currency}
        onChange={(chosen, refused) =>
          refused ? toastDisableUSD(tokenName) : onCurrencyTabChange(chosen === currency)
        }
      />
      <View flex={1} justify="center" align="center" paddingX="medium">
        <AmountDisplay value={amountValue} hideLabel />
        <View width="90%" marginTop={8} marginBottom={12}>
          <Divisory />
        </View>
        {price > 0 && (
          <>
            <Text size="smaller" font="regular" align="center" color="receive.addValue.howMuchLabel">
              {t('receive.howMuch')}
            </Text>
            <Text size="smaller" align="center" numberOfLines={1} marginTop="small" testID="request-counter-value">
              {counterValue}
            </Text>
          </>
        )}
      </View>
      <NumPad
        hasDot
        disabledDotButton={amount.includes('.') || precision === 0}
        height={heightKeyPad}
        heightContainer={heightContainer}
        testContainer="container-key-pad"
        onChange={(key) => onChangeAmount(isCurrencySelected, key)}
        onDelete={() => onDeleteAmount(isCurrencySelected)}
        onClear={onClearAmount}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({ content: { flexGrow: 1, paddingTop: 16 } });
