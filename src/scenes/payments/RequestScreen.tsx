/**
 * Creates a payment request for the current account in three steps: the amount, a description, and a QR code that the
 * payer scans.
 */
import { GradientButton } from '@ui/buttons';
import { AlertModal } from '@ui/feedback';
import { NavigationHeader } from '@ui/header';
import { DescriptionInput } from '@ui/inputs';
import { SafeAreaView, Text } from '@ui/kit';
import { RetryErrorBox } from '@ui/sendSummary';
import { Spacing } from '@ui/tokens';
import { BigNumber } from 'bignumber.js';
import { useState } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { showToast } from '@/platform/toast';
import { withReserve } from '@/services/chains/accountOpening';
import { ALERT_TYPES, type AlertType } from '@/services/chains/sendRules';
import { useAppSelector } from '@/store/store';
import { shortName } from '@/utils/texts';
import { deleteKey, NO_AMOUNT, typeKey } from '../shared/amountEntry';
import { ButtonBadge } from '../shared/ButtonBadge';
import { KeyboardFrame } from '../shared/KeyboardContainer';
import { Steps } from '../shared/Steps';
import { useAccountCheck } from '../shared/useAccountCheck';
import { AddValueStep } from './AddValueStep';
import { RequestDetail } from './RequestDetail';

const STEPS = { AMOUNT: 0, DESCRIPTION: 1, CARD: 2 };

export default function RequestScreen({ goBack }: ScreenProps) {
  const { family, currentAddress, selectedAsset: current } = useAppSelector((state) => state.assetControl);
  // The screen keeps the price with which it was opened. If the wallet's currency changes while the user types, the new
  // price would be in another currency than the typed amount.
  const [opened] = useState(current);
  const selectedAsset = opened.get('price') ? opened : current;
  const [index, setIndex] = useState(STEPS.AMOUNT);
  const [entered, setEntered] = useState(NO_AMOUNT);
  const [isCurrencySelected, setIsCurrencySelected] = useState(false);
  const [description, setDescription] = useState('');
  const [alertVisible, setAlertVisible] = useState<AlertType>(ALERT_TYPES.CLOSED);
  const { amount, amountToSend } = entered;
  const account = useAccountCheck(family, currentAddress, amountToSend, setAlertVisible);
  const isAsking = new BigNumber(amountToSend).gt(0);

  const step =
    index === STEPS.AMOUNT
      ? 'receive.amount'
      : index === STEPS.CARD
        ? 'receive.payment'
        : 'receive.descriptionOptional';

  const precision = selectedAsset.get('precision');
  const asset = {
    price: selectedAsset.get('price') ?? 0,
    precision: Number.isInteger(precision) ? Number(precision) : 6,
  };
  const request = {
    ...asset,
    amount,
    isCurrencySelected,
    tokenName: selectedAsset.get('abbr') || selectedAsset.get('name') || '',
    currency: selectedAsset.get('currency') ?? '',
  };

  /**
   * Changes the amount. `toNext` gets the newest amount, because several keys may be pressed before the screen
   * re-renders.
   *
   * If the wallet couldn't find out whether the current account exists on its chain, typing an amount tries that again.
   * The user can then continue as soon as the connection is back.
   */
  function change(toNext: (now: typeof entered) => typeof entered) {
    setEntered(toNext);
    if (account.alert === ALERT_TYPES.FETCH_ERROR) account.checkAgain();
  }

  function back() {
    Keyboard.dismiss();
    if (index === STEPS.AMOUNT) return goBack();
    if (index === STEPS.DESCRIPTION) setDescription('');
    setIndex(index - 1);
  }
  useBackKey(back);

  function next() {
    Keyboard.dismiss();
    if (account.alert) setAlertVisible(account.alert);
    else setIndex(index + 1);
  }

  return (
    <SafeAreaView>
      <NavigationHeader title={t('receive.requestTitle')} onBack={back} />
      <KeyboardFrame>
        <Steps index={index} name={t(step)}>
          <AddValueStep
            {...request}
            onChangeAmount={(isFiat, key) => change((now) => typeKey(now, key, isFiat, asset))}
            onDeleteAmount={(isFiat) => change((now) => deleteKey(now, isFiat, asset))}
            onClearAmount={() => setEntered(NO_AMOUNT)}
            onCurrencyTabChange={(isFiat) => {
              setIsCurrencySelected(isFiat);
              setEntered(NO_AMOUNT);
            }}
            toastDisableUSD={(token) => showToast(t('send.step1.error.withoutPrice', { token: shortName(token) }))}
          />
          <View style={styles.description}>
            <DescriptionInput
              label={t('receive.descriptionOptional')}
              placeholder={t('receive.addDescription')}
              value={description}
              onChangeText={setDescription}
            />
          </View>
          {index === STEPS.CARD && <RequestDetail {...request} description={description} />}
        </Steps>
        {index !== STEPS.CARD && (
          <View style={styles.actions}>
            <View>
              <GradientButton
                text={t('receive.nextButton')}
                disabled={!isAsking || account.isChecking}
                loading={account.isChecking}
                onPress={next}
                testID="request-next-button"
              />
              <ButtonBadge showAlert={isAsking && account.alert !== ALERT_TYPES.CLOSED} />
            </View>
          </View>
        )}
      </KeyboardFrame>
      <AccountAlert
        alertVisible={alertVisible}
        openingAmount={account.openingAmount}
        onClose={() => setAlertVisible(ALERT_TYPES.CLOSED)}
        onRetryCheckAccount={account.checkAgain}
      />
    </SafeAreaView>
  );
}

interface AccountAlertProps {
  alertVisible: AlertType;
  /** Lowest amount, in XRP, that the account must receive to become active. */
  openingAmount: string;
  onClose: () => void;
  onRetryCheckAccount: () => void;
}

/**
 * Explains why the user can't request the payment yet: the account isn't active and the amount is too low to activate
 * it, or that couldn't be checked.
 */
function AccountAlert({ alertVisible, openingAmount, onClose, onRetryCheckAccount }: AccountAlertProps) {
  const isUnknown = alertVisible === ALERT_TYPES.FETCH_ERROR;
  function retry() {
    onClose();
    onRetryCheckAccount();
  }
  return (
    <AlertModal
      showModal={alertVisible !== ALERT_TYPES.CLOSED}
      title={t(isUnknown ? 'receive.fetchErrorAlert.title' : 'receive.initializedAccountAlert.title')}
      message={
        isUnknown ? (
          <RetryErrorBox message={t('receive.fetchErrorAlert.message')} onPress={retry} />
        ) : (
          <View style={styles.paragraphs}>
            {(['message', 'message2'] as const).map((part) => (
              <Text key={part} size="smaller" font="regular" lineHeight={20} align="center" color="common.quietText">
                {withReserve(t(`receive.initializedAccountAlert.${part}`), openingAmount)}
              </Text>
            ))}
          </View>
        )
      }
      buttonText={t('send.step2.memoInfoAlert.button')}
      onPress={onClose}
    />
  );
}

const styles = StyleSheet.create({
  description: { padding: Spacing.medium },
  actions: { padding: Spacing.medium },
  paragraphs: { gap: 12 },
});
