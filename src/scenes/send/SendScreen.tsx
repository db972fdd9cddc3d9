/**
 * Sends a coin or token from the selected account in three steps: the amount, the recipient, and a summary to confirm.
 */
import { AmountStep } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { Container, Text } from '@ui/kit';
import { Spacing } from '@ui/tokens';
import dayjs from 'dayjs';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet, View } from 'react-native';
import { t } from '@/i18n/translator';
import { open, type ScreenProps } from '@/navigation/open';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { showToast } from '@/platform/toast';
import { useConstant } from '@/platform/useConstant';
import { ALERT_TYPES } from '@/services/chains/sendRules';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { shortName } from '@/utils/texts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { refreshBalanceSoon } from '../balance/accountActions';
import { AddressAlert } from '../shared/AddressAlert';
import { ButtonBadge } from '../shared/ButtonBadge';
import { chosenOption } from '../shared/fees/feeChoice';
import { KeyboardFrame } from '../shared/KeyboardContainer';
import { Steps } from '../shared/Steps';
import { RecipientStep } from './RecipientStep';
import { SendSummary } from './SendSummary';
import { createSend } from './sendFlow';
import { balanceProblem, isTooMuch, nextButton, routeTitle, STEPS } from './sendState';

interface Props extends ScreenProps {
  /** Preselected recipient. */
  address?: string;
  /** Called when the user leaves the screen without sending. */
  onCancel?: () => void;
}

/**
 * Draws the state of the send flow and passes the user's actions on to it. Which step is shown,
 * whether the user may go on and what will be signed is decided by the flow and the functions in
 * `sendState`, not here.
 */
export default function SendScreen({ address, onCancel, goBack }: Props) {
  const dispatch = useAppDispatch();
  const { family, currentAddress, selectedAsset } = useAppSelector((state) => state.assetControl);

  // The screen keeps the account, the asset and the price with which it was opened, even if another account or asset is
  // selected later.
  const [asset] = useState(selectedAsset);
  // Later changes to the props or the store don't reach the flow. The sender falls back to the
  // accounts store only if the selected address is null or undefined; an empty text would be kept.
  const send = useConstant(() =>
    createSend({
      family,
      sender: currentAddress ?? openAccountsStore().currentAddress ?? '',
      selectedAsset: asset,
      address,
      dispatch,
      // The result is spread first, so it can't replace the two settings that follow.
      onOutcome: (result) =>
        open('transactionresult', {
          ...result,
          forceDismissAll: true,
          // The balance is refreshed when the user closes the result page, not when the page
          // opens.
          onClose: () => dispatch(refreshBalanceSoon()),
        }),
    }),
  );
  // Fixed when the screen opens, so it doesn't change with each render. If the user opens the
  // screen at 09:00:00 and confirms at 09:05:00, the summary shows 09:00:00.
  const time = useConstant(() => dayjs().format('MM/DD/YYYY HH:mm:ss'));
  // The flow and its fees are two stores with their own subscriptions. React compares the
  // snapshots by identity, so both `get` functions must return the same object until something
  // changes; otherwise the screen would render endlessly.
  const state = useSyncExternalStore(send.subscribe, send.get);
  const fees = useSyncExternalStore(send.fees.subscribe, send.fees.get);
  // React treats the return value of `open` as the cleanup for when the screen closes, so it has
  // to be a function or nothing. The empty list makes it run once per mount.
  useEffect(() => send.open(), []);

  // Used by the header and the back key, so both act alike. The flow is asked first: if it handles
  // the step back itself, the screen stays open. Only otherwise does the screen close and
  // `onCancel` run.
  function back() {
    Keyboard.dismiss();
    if (send.back()) return;
    void goBack();
    onCancel?.();
  }
  useBackKey(back);

  // The promise isn't awaited. Progress reaches the button through the state of the flow, from
  // which `nextButton` derives its text and whether it is loading or disabled.
  function next() {
    Keyboard.dismiss();
    void send.next();
  }

  // The summary is rendered only once there is a `contract`. Its fee label is looked up with the
  // priority in the contract and not with the current selection, so that it describes the transfer
  // to be signed.
  const { index, blockSend, checkingAccount, selectedToken, contract } = state;
  const button = nextButton(state, fees);
  // The first two steps share a title. The name given to `Steps` adds the route title, which tells
  // them apart.
  const title = t(index === STEPS.SUMMARY ? 'send.details.title' : 'send.title');
  // Switching the currency tab uses the same action as clearing, so an amount typed in one
  // currency isn't carried over to the other. The badge on the button appears only in the
  // recipient step, and only after the account check has ended with sending blocked.
  return (
    <Container>
      <NavigationHeader
        title={title}
        rightComponent={
          <Text size="tiny" color="send.rightButton" letterSpacing={0.6}>
            {routeTitle(index)}
          </Text>
        }
        onBack={back}
      />
      <KeyboardFrame>
        <Steps index={index} name={`${title} ${routeTitle(index)}`.trim()}>
          <AmountStep
            currency={asset.get('currency') ?? ''}
            currencySymbol={asset.get('currencySymbol') ?? ''}
            amount={state.amount}
            selectedToken={selectedToken}
            isBalanceUnknown={selectedToken.isUnread}
            problem={balanceProblem(state, selectedToken, isTooMuch(state) ? t('send.error.insufficientBalance') : '')}
            onChangeAmount={send.onChangeAmount}
            onDeleteAmount={send.onDeleteAmount}
            onClearAmount={send.onClearAmount}
            setPercentage={send.setPercentage}
            onCurrencyTabChange={send.onClearAmount}
            toastDisableCurrency={(token) => showToast(t('send.step1.error.withoutPrice', { token: shortName(token) }))}
          />
          <RecipientStep send={send} state={state} fees={fees} />
          {contract && (
            <SendSummary
              family={state.family}
              contacts={state.contacts}
              contract={contract}
              feeToken={state.feeToken}
              selectedFeeLabel={chosenOption({ feeOptions: fees.feeOptions, txPriority: contract.txPriority }).label}
              time={time}
            />
          )}
        </Steps>
        <View style={styles.actions}>
          <View>
            <GradientButton
              text={t(button.text)}
              disabled={button.disabled}
              loading={button.loading}
              onPress={next}
              testID="send-next-button"
            />
            <ButtonBadge showAlert={index === STEPS.RECIPIENT && blockSend && !checkingAccount} />
          </View>
        </View>
      </KeyboardFrame>
      <AddressAlert
        texts="send.step2"
        alertVisible={state.alertVisible}
        openingAmount={state.openingAmount}
        onClose={() => send.showAlert(ALERT_TYPES.CLOSED)}
        onRetry={() => {
          // The alert is closed before the check is repeated, so that a new alert from the check
          // isn't closed by mistake.
          send.showAlert(ALERT_TYPES.CLOSED);
          void send.recipient.checkAccountStatus();
        }}
      />
    </Container>
  );
}

const styles = StyleSheet.create({
  actions: { padding: Spacing.medium },
});
