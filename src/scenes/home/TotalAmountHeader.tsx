import { _adjustsFontSizeToFit, ActivityIndicatorStyled, CVIcon, Row, Text, Touchable } from '@ui/kit';
import { FontSize, ScreenSize } from '@ui/tokens';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { UNKNOWN_AMOUNT } from '@/utils/amounts';
import { NotUpdated } from '../shared/NotUpdated';

interface Props {
  /** Formatted total without the currency symbol. Null while the total is unknown. */
  displayTotal?: string | number | null;
  currencySymbol?: string;
  totalAccounts?: number;
  totalCryptos?: number;
  isLoading?: boolean;
  amountVisible: boolean;
  /** Called when the user presses the eye icon, which shows or hides the amounts. */
  amountVisiblePress: () => void;
  /**
   * Set if the amounts may be outdated or incomplete. A notice then says so, and pressing the notice calls this
   * function.
   */
  onRetry?: () => void;
}

const ASTERISKS = ['1', '2', '3', '4', '5', '6', '7'];

/** Shows the total value of the wallet, with the number of accounts and of coins. */
export function TotalAmountHeader({
  displayTotal = '0.00',
  currencySymbol = '',
  totalAccounts = 0,
  totalCryptos = 0,
  isLoading = false,
  amountVisible,
  amountVisiblePress,
  onRetry,
}: Props) {
  const total = String(displayTotal ?? UNKNOWN_AMOUNT);
  const accounts = `${totalAccounts} ${t(totalAccounts > 1 ? 'portfolio.accounts' : 'portfolio.account')}`;
  const cryptos = `${totalCryptos} ${t(totalCryptos > 0 ? 'portfolio.cryptos' : 'portfolio.crypto')}`;
  return (
    <View style={styles.header}>
      <Row align="center">
        <View>
          <Text size="smaller" testID="home-total-amount-txt">
            {t('portfolio.totalAmount')}
          </Text>
          <Text size="tiny" font="regular" marginTop="xsmall" color="home.header.criptoDescription">
            {`${accounts} / ${cryptos}`}
          </Text>
        </View>
        <VisibleButton value={amountVisible} onPress={amountVisiblePress} />
      </Row>
      {amountVisible ? (
        <Row style={styles.amount}>
          {displayTotal === null && isLoading ? (
            <ActivityIndicatorStyled />
          ) : (
            <Text
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.1}
              // This text is large already. Enlarged further, it would cover the lines above and below.
              allowFontScaling={false}
              testID="home-amount-value"
              style={{ fontSize: _adjustsFontSizeToFit(ScreenSize.width, 24, total, FontSize) }}
            >
              {`${currencySymbol} ${total}`}
            </Text>
          )}
        </Row>
      ) : (
        <Row style={[styles.amount, styles.hidden]}>
          {ASTERISKS.map((place) => (
            <CVIcon key={place} name="asterisk" size={26} color="home.header.asteriskColor" />
          ))}
        </Row>
      )}
      {onRetry && (
        <View style={styles.notice}>
          <NotUpdated isLoading={isLoading} onPress={onRetry} />
        </View>
      )}
    </View>
  );
}

/**
 * Button that shows or hides the amounts. The icon stands for what a press will do, not for the current state. @public
 */
export const VisibleButton = ({ value = true, onPress }: { value?: boolean; onPress: () => void }) => (
  <Touchable
    testID="home-visible-amount-icon"
    aria-label={t(value ? 'home.hideAmounts' : 'home.showAmounts')}
    onPress={onPress}
    style={styles.eye}
  >
    <CVIcon
      name={value ? 'invisible' : 'visible'}
      size={26}
      color={value ? 'home.header.invisibleIcon' : 'common.icon'}
    />
  </Touchable>
);

const styles = StyleSheet.create({
  header: { paddingTop: 8, paddingBottom: 24 },
  amount: { height: 50, maxWidth: 350, alignItems: 'center' },
  hidden: { width: 200, justifyContent: 'space-between' },
  /**
   * Places the notice in the free space between the total and the banners. If the notice had a height of its own, the
   * rows of the list would move whenever it appears or disappears, and a tap at that moment would open another coin.
   */
  notice: { position: 'absolute', left: 0, right: 0, bottom: 7 },
  eye: { paddingHorizontal: 10, paddingVertical: 9 },
});
