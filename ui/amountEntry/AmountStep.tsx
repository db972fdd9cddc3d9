/**
 * The amount entry of a payment: shows the token and its balance, and lets the user type an amount in the token's unit
 * or in the display currency.
 */
import { useState } from 'react';
import { ScrollView, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { CRYPTO_PRECISION, convertCurrencyToToken, convertTokenToCurrency, displayCurrency } from '@/utils/amounts';
import { formatValue } from '../inputs';
import { Row, Text, View } from '../kit';
import { NumPad } from '../numpad/NumPad';
import { AmountDisplay } from './AmountDisplay';
import { adjustScreen } from './adjustScreen';
import { ButtonSelector } from './ButtonSelector';
import { SelectorTiles } from './SelectorTiles';
import { SelectTokenButton } from './SelectTokenButton';

export interface AmountToken {
  id: string;
  /** The account's balance in coins or tokens, such as "1.5", not in base units. */
  value: string;
  /** URL of the token's picture. */
  icon: string;
  name: string;
  abbr: string;
  /** Price of one token in the display currency. */
  price: number;
  precision: number;
}

interface Props {
  selectedToken?: AmountToken;
  /** True while the balance hasn't been fetched. */
  isBalanceUnknown?: boolean;
  /** Error message, if the amount can't be used. */
  problem?: string | false;
  /** The amount typed so far, in the chosen unit: digits and at most one dot. */
  amount: string;
  currency: string;
  currencySymbol: string;
  onChangeAmount: (currencyMode: boolean, key: string) => void;
  onDeleteAmount: (currencyMode: boolean, balance: string) => void;
  onClearAmount: () => void;
  setPercentage: (fraction: number, currencyMode: boolean) => void;
  onCurrencyTabChange: () => void;
  /** Called when the user chooses the display currency but the token has no price to convert with. */
  toastDisableCurrency: (tokenName: string) => void;
}

const PERCENTAGE_OPTIONS = [25, 50, 75, 100].map((percent) => ({
  label: `${percent}%`,
  value: percent / 100,
  testID: `${percent}-percentage-button`,
}));

export function AmountStep({ selectedToken, ...props }: Props) {
  // The `key` resets the entry, including the chosen unit, when another token is selected.
  return selectedToken ? <Entry key={selectedToken.id} token={selectedToken} {...props} /> : null;
}

function Entry({
  token,
  isBalanceUnknown,
  problem,
  amount,
  currency,
  currencySymbol,
  onChangeAmount,
  onDeleteAmount,
  onClearAmount,
  setPercentage,
  onCurrencyTabChange,
  toastDisableCurrency,
}: Omit<Props, 'selectedToken'> & { token: AmountToken }) {
  const [unit, setUnit] = useState('');
  const { heightContainer, heightKeyPad, marginButtons } = adjustScreen();

  const tokenName = token.abbr || token.name;
  const precision = Number.isInteger(token.precision) ? Math.min(token.precision, CRYPTO_PRECISION) : 6;
  const currencyMode = unit === currency;
  const inTokenForm = (value: string) => formatValue(value, true, 'float', precision);

  return (
    <ScrollView keyboardShouldPersistTaps="always" keyboardDismissMode="on-drag" contentContainerStyle={styles.content}>
      <SelectTokenButton
        value={token.value}
        isUnknown={isBalanceUnknown}
        precision={precision}
        icon={token.icon}
        name={tokenName}
        text={t('send.step1.balanceText')}
        placeholder={t('send.step1.placeholderText')}
        testID="select-token-dropdown-button"
      />
      <ButtonSelector
        itemsList={[tokenName, currency]}
        selectedItem={tokenName}
        price={token.price}
        currency={currency}
        onChange={(chosen, refused) => {
          if (refused) return toastDisableCurrency(tokenName);
          setUnit(String(chosen));
          onCurrencyTabChange();
        }}
      />
      <View flex={1} justify="center" marginX={16} paddingX="medium">
        <AmountDisplay value={inTokenForm(amount)} token={unit} />
        {problem && (
          <Text
            role="alert"
            size="smaller"
            font="regular"
            align="center"
            color="common.errorText"
            numberOfLines={1}
            adjustsFontSizeToFit
          >
            {problem}
          </Text>
        )}
        {!problem && token.price > 0 && (
          <Row justify="center">
            {!currencyMode && currencySymbol !== currency && (
              <Text size="smaller" font="regular" color="send.stepOne.text" marginRight="xsmall">
                {currencySymbol}
              </Text>
            )}
            <Text size="smaller" font="regular" color="send.stepOne.text" numberOfLines={1}>
              {currencyMode
                ? `${inTokenForm(convertCurrencyToToken(amount, token.price, precision))} ${tokenName}`
                : `${displayCurrency(convertTokenToCurrency(amount, token.price))} ${currency}`}
            </Text>
          </Row>
        )}
      </View>
      <View marginTop={marginButtons} marginX={12}>
        <SelectorTiles
          options={PERCENTAGE_OPTIONS}
          disabled={isBalanceUnknown}
          onItemPress={(fraction) => setPercentage(fraction, currencyMode)}
        />
      </View>
      <NumPad
        hasDot
        disabledDotButton={amount.includes('.') || precision === 0}
        height={heightKeyPad}
        heightContainer={heightContainer}
        testContainer="container-key-pad"
        onChange={(key) => onChangeAmount(currencyMode, key)}
        onDelete={() => onDeleteAmount(currencyMode, token.value)}
        onClear={onClearAmount}
      />
    </ScrollView>
  );
}

const styles = StyleSheet.create({ content: { flexGrow: 1 } });
