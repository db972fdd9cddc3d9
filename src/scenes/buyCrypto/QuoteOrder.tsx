/**
 * Step of a card purchase in which the user enters the amount, either in the asset or in a currency such as USD. The
 * other amount comes from the payment partner's quote.
 */
import { AmountDisplay, adjustScreen, ButtonSelector } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { formatValue } from '@ui/inputs';
import { CVIcon, Row, Text, TokenImage, Touchable } from '@ui/kit';
import { NumPad } from '@ui/numpad/NumPad';
import { Spacing } from '@ui/tokens';
import { useEffect, useEffectEvent, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { DEFAULT_CURRENCY } from '@/config/constants';
import { logError } from '@/config/logging';
import { t } from '@/i18n/translator';
import { showActionSheet } from '@/platform/dialogs';
import { fetchFiatLimits, fetchQuote, setQuoteError } from '@/store/slices/buyCrypto';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { CRYPTO_PRECISION } from '@/utils/amounts';
import { RetryError } from '../shared/RetryError';
import {
  deleteKey,
  emptyEntry,
  isWithoutAmount,
  limitOf,
  type QuoteEntry,
  quoteProblem,
  typedAmount,
  typedDecimals,
  typeKey,
} from './quoteEntry';
import type { BuyAsset } from './types';

interface Props {
  selectedCrypto: BuyAsset;
  onBtnPress: () => void;
  onOpenSelectAsset: () => void;
}

/** Debounce in milliseconds: a quote is requested when the amount hasn't changed for this long. */
const QUOTE_DELAY = 1200;

export function QuoteOrder({ selectedCrypto: { abbr, icon, precision }, onBtnPress, onOpenSelectAsset }: Props) {
  const dispatch = useAppDispatch();
  const currency = useAppSelector((state) => state.globals.currency);
  const { quote, isLoadingQuote, quoteError, fiatCurrencyLimits } = useAppSelector((state) => state.buyCrypto);
  const [entry, setEntry] = useState(() => emptyEntry(abbr, currency));
  const [hasChanged, setChanged] = useState(false);
  /** When the next quote is requested. Each change that needs a new quote puts this off. */
  const [quoteAt, setQuoteAt] = useState(() => Date.now() + QUOTE_DELAY);
  const { heightContainer, heightKeyPad } = adjustScreen();

  // The wallet can show prices in currencies that the payment partner doesn't accept. In that case, the user pays in
  // the default currency.
  const canPay = fiatCurrencyLimits.length === 0 || limitOf(entry.fiatSymbol, fiatCurrencyLimits);
  if (!canPay && !hasChanged && entry.fiatSymbol !== DEFAULT_CURRENCY) setEntry(emptyEntry(abbr, DEFAULT_CURRENCY));

  useEffect(() => {
    void dispatch(fetchFiatLimits());
  }, [dispatch]);

  const askForQuote = useEffectEvent(async () => {
    try {
      const { tokenSymbol, fiatSymbol, requestedSymbol } = entry;
      const landed = await dispatch(fetchQuote(tokenSymbol, fiatSymbol, requestedSymbol, typedAmount(entry)));
      if (!landed) return;
      const { digitalMoney, fiatMoney } = landed;
      setEntry((now) => ({ ...now, tokenAmount: digitalMoney.amount, fiatAmount: fiatMoney.totalAmount }));
    } catch (error) {
      logError('pe_fetch_quote', error);
    }
  });
  useEffect(() => {
    // The first request has no amount. It only removes the quote of an earlier purchase.
    const timer = setTimeout(() => askForQuote(), quoteAt - Date.now());
    return () => clearTimeout(timer);
  }, [quoteAt]);

  /** Changes the entry and schedules a new quote. The old quote's error no longer applies. */
  function change(changed: Partial<QuoteEntry>) {
    setEntry((now) => ({ ...now, ...changed }));
    setChanged(true);
    setQuoteAt(Date.now() + QUOTE_DELAY);
    dispatch(setQuoteError(''));
  }
  function type(key: string) {
    const changed = typeKey(entry, key, precision);
    if (changed !== entry) change(changed);
  }
  function deleteLast() {
    if (typedAmount(entry) === '0') dispatch(setQuoteError(''));
    else change(deleteKey(entry));
  }
  async function chooseCurrency() {
    const codes = fiatCurrencyLimits.map(({ fiatCurrency }) => fiatCurrency);
    const options = [t('buyCrypto.quoteOrder.cancel'), ...codes];
    const selectedIndex = codes.indexOf(entry.fiatSymbol) + 1 || undefined;
    const title = t('buyCrypto.quoteOrder.choose');
    const index = await showActionSheet({ title, options, cancelIndex: 0, selectedIndex });
    const fiatSymbol = codes[index - 1];
    if (fiatSymbol) change({ fiatSymbol, requestedSymbol: fiatSymbol });
  }

  /**
   * Requests a new quote and the payment limits. The limits may have failed to load for the same reason as the quote.
   */
  function askAgain() {
    void dispatch(fetchFiatLimits());
    change({});
  }

  const problem = quoteError ? quoteProblem(quoteError, entry, fiatCurrencyLimits) : null;
  const isReady = !isLoadingQuote && quote.quoteId !== '' && !quoteError && !isWithoutAmount(entry);
  return (
    <>
      <ScrollView contentContainerStyle={styles.content}>
        <SelectedTokenRow icon={icon} name={abbr} onPress={onOpenSelectAsset} />
        <ButtonSelector
          itemsList={[abbr, entry.fiatSymbol]}
          selectedItem={entry.fiatSymbol}
          currency={entry.fiatSymbol}
          onChange={(symbol) => setEntry((now) => ({ ...now, requestedSymbol: String(symbol) }))}
          allowChangeCurrency
          onOpenSelectCurrency={chooseCurrency}
        />
        <View style={styles.amount}>
          <AmountTokenAndCurrency {...entry} />
          {problem && !problem.isFinal ? (
            <RetryError message={problem.message} onPress={askAgain} />
          ) : (
            <Text
              role={problem ? 'alert' : undefined}
              size="xsmall"
              align="center"
              color={problem ? 'common.errorText' : 'buyCrypto.quoteOrder.text'}
              style={styles.message}
            >
              {problem?.message ?? t('buyCrypto.quoteOrder.feeIncluded')}
            </Text>
          )}
        </View>
        <NumPad
          hasDot
          disabled={isLoadingQuote}
          disabledDotButton={typedAmount(entry).includes('.') || typedDecimals(entry, precision) === 0}
          height={heightKeyPad}
          heightContainer={heightContainer}
          testContainer="container-key-pad"
          onChange={type}
          onDelete={deleteLast}
          onClear={() => setEntry({ ...entry, tokenAmount: '0', fiatAmount: '0' })}
        />
      </ScrollView>
      <View style={styles.action}>
        <GradientButton
          text={t('buyCrypto.quoteOrder.button')}
          disabled={!isReady}
          loading={isLoadingQuote}
          onPress={onBtnPress}
          testID="swap-convert-button"
        />
      </View>
    </>
  );
}

interface TokenProps {
  icon: string;
  name: string;
  onPress: () => void;
}

const SelectedTokenRow = ({ icon, name, onPress }: TokenProps) => (
  <Touchable onPress={onPress} aria-label={name} testID="buyCrypto-selected-token" style={styles.touchable}>
    <Row align="center" justify="space-between" borderWidth={1} borderColor="common.borderColor" style={styles.token}>
      <Row align="center" style={styles.name}>
        <TokenImage source={icon} width={28} height={28} />
        <Text numberOfLines={1}>{name}</Text>
      </Row>
      <CVIcon name="arrow-line-down" size={20} color="common.icon" />
    </Row>
  </Touchable>
);

/** Shows the amount that the user types in large digits, and the quoted amount below it. */
function AmountTokenAndCurrency({ requestedSymbol, tokenAmount, tokenSymbol, fiatAmount, fiatSymbol }: QuoteEntry) {
  const token = [formatValue(tokenAmount, true, 'float', CRYPTO_PRECISION), tokenSymbol] as const;
  const fiat = [formatValue(fiatAmount, true, 'float', 2), fiatSymbol] as const;
  const [typed, other] = requestedSymbol === tokenSymbol ? [token, fiat] : [fiat, token];
  return (
    <>
      <AmountDisplay text={t('buyCrypto.quoteOrder.amount')} value={typed[0]} token={typed[1]} />
      <Text size="smaller" font="regular" align="center" color="buyCrypto.quoteOrder.text" numberOfLines={1}>
        {other.join(' ')}
      </Text>
    </>
  );
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, paddingTop: Spacing.medium },
  touchable: { marginHorizontal: Spacing.medium, marginBottom: Spacing.medium },
  token: { borderRadius: 8, padding: 10 },
  name: { gap: 8, flexShrink: 1 },
  amount: { flex: 1, justifyContent: 'center', marginHorizontal: Spacing.medium },
  message: { minHeight: 36, marginTop: 8 },
  action: { padding: Spacing.medium },
});
