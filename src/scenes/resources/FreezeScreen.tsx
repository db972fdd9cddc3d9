/**
 * Freezes TRX of the selected account. In return, this account or another one gets bandwidth or energy, which pay for
 * transactions.
 */
import { SelectorTiles } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { LabeledTextInput } from '@ui/inputs';
import { Container, CVIcon, LightButton, Row, Text, View } from '@ui/kit';
import { ErrorText } from '@ui/sendSummary';
import { LabeledToggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import { ACCOUNT_TYPE, COIN } from '@wallet-sdk/coins';
import { useEffect, useSyncExternalStore } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { showToast } from '@/platform/toast';
import { useConstant } from '@/platform/useConstant';
import { useAppSelector } from '@/store/store';
import { formatNumber, UNKNOWN_AMOUNT } from '@/utils/amounts';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { LabelBadge } from '../shared/LabelBadge';
import { AddressInputWithOptions } from '../shared/recipient/AddressInputWithOptions';
import { createFreeze, freezeButton } from './freezeFlow';
import { GradientTiles } from './GradientTiles';
import { resourceOptions } from './resourceChoice';

/**
 * The label shows the percentage, while the value is a fraction of 1: 25 becomes "25%" and 0.25.
 */
const SHARES = [25, 50, 75, 100].map((percent) => ({
  label: `${percent}%`,
  value: percent / 100,
  testID: `${percent}-percentage-button`,
}));

/**
 * The state of the form lives outside React, in the object made by createFreeze. The screen draws
 * its latest snapshot and hands user input back to its methods. The receiver is the exception: it
 * is read from the address book state of the store.
 */
export default function FreezeScreen({ componentId, goBack }: ScreenProps) {
  const { accounts } = useAppSelector((state) => state.accounts);
  const { family, currentAddress, currentMode } = useAppSelector((state) => state.assetControl);
  const { freeze } = useAppSelector((state) => state.freeze);
  const { contact } = useAppSelector((state) => state.addressbook);
  // The TRX always come from the account that was selected when the screen opened, even if the selection changes later.
  const freezing = useConstant(() =>
    createFreeze({
      family,
      address: currentAddress ?? '',
      isWatchOnly: currentMode === ACCOUNT_TYPE.READONLY,
      // Opens the screen that submits the freeze, with the payload that the form hands over.
      onConfirm: (payload) => push(componentId, 'submitFreeze', { payload }),
    }),
  );
  // Both functions are passed without their object, so they must not rely on "this". The snapshot
  // has to stay the same object until something changes, or React would render again and again.
  const form = useSyncExternalStore(freezing.subscribe, freezing.get);
  // Runs once per screen. The arrow function returns the result of open, which React treats as the
  // cleanup, so that result must be a function or undefined.
  useEffect(() => freezing.open(), []);

  // The address comes from the form and not from the store, where it changes when the user selects
  // another account.
  const { address, isWatchOnly, trxBalance, isUnread, resource, isForAnother } = form;
  // The receiver isn't part of the form, so its address is passed in on each render.
  const { isToOneself, disabled } = freezeButton(form, contact.address);
  // Runs when the value changes, not on each render, so typing an amount doesn't repeat the toast.
  // The toast isn't spoken because the error text in the form has the alert role and is announced
  // itself.
  useEffect(() => {
    if (isToOneself) showToast(t('freeze.error.sameAddress'), { position: 'top', isSpoken: false });
  }, [isToOneself]);

  // The store may hold the record of a different account, for example after the selection has
  // changed. Such a record is ignored, so its amounts never appear under this form's address.
  const record = freeze?.address === address ? freeze : undefined;
  // Without a record, or without an entry for the chosen resource, the frozen amount is shown as
  // 0.
  const { frozen = '0' } = record?.[resource === 'BANDWIDTH' ? 'bandwidth' : 'energy'] ?? {};

  function submit() {
    Keyboard.dismiss();
    // The promise isn't awaited. Progress reaches the screen through the form instead, whose
    // isChecking turns the button into a spinner.
    void freezing.next();
  }

  // While the balance is unread, a placeholder stands in for it and the percentage tiles are
  // disabled, since a share of an unknown balance can't be computed. The user can still type an
  // amount.
  return (
    <Container>
      <NavigationHeader title={t('freeze.title')} onBack={goBack} />
      <KeyboardContainer ios={{ contentContainerStyle: styles.content }}>
        <GradientTiles options={resourceOptions()} itemSelected={resource} onItemPress={freezing.chooseResource} />
        <View align="center">
          <Text size="xsmall" color="common.quietText">
            {t('freeze.balance')}
          </Text>
          <Row align="center" style={styles.balance}>
            <Text size="xlarge" numberOfLines={1} adjustsFontSizeToFit testID="balance-freeze">
              {isUnread ? UNKNOWN_AMOUNT : formatNumber(trxBalance)}
            </Text>
            <LabelBadge content="TRX" />
          </Row>
        </View>
        <View>
          <LabeledTextInput
            label={t('freeze.amount')}
            value={form.amount}
            onChangeText={freezing.changeAmount}
            numbersOnly
            type="int"
            keyboardType="number-pad"
            returnKeyType="done"
            onSubmitEditing={Keyboard.dismiss}
            placeholder="0"
            align="right"
            leftContent={() => <CVIcon name="lock" size={12} />}
            testID="amount-freeze-input"
          />
          <SelectorTiles options={SHARES} disabled={isUnread} onItemPress={freezing.changeToShare} />
        </View>
        <Text size="smaller" align="center" color="common.quietText">
          {`${t('freeze.tronPower')}: ${formatNumber(frozen)}`}
        </Text>
        <View>
          {isForAnother && (
            <AddressInputWithOptions
              family={COIN.TRX}
              quoteAccounts={accounts}
              placeHolder={t('send.input.toPlaceholder')}
            />
          )}
          {isToOneself && <ErrorText role="alert">{t('freeze.error.sameAddress')}</ErrorText>}
          <LabeledToggle
            label={t('freeze.toggle')}
            value={isForAnother}
            onSyncPress={freezing.toggleReceiver}
            paddingY="small"
            testID="freeze-to-another-switch"
          />
        </View>
        <View>
          {isUnread && form.hasRefreshFailed && <ErrorText role="alert">{t('error.notUpdated')}</ErrorText>}
          <GradientButton
            text={t('freeze.freezeButton')}
            disabled={disabled}
            loading={form.isChecking}
            onPress={submit}
            testID="freeze-next-button"
          />
          {isWatchOnly && <WatchOnly>{t('freeze.error.cannotFreezeWatchMode')}</WatchOnly>}
          <Text size="tiny" align="center" color="common.quietText" marginTop="small">
            {t('freeze.freezeDescription')}
          </Text>
        </View>
        <View align="center">
          <LightButton
            paddingY="xaverage"
            hitSlop={4}
            disabled={isWatchOnly}
            onPress={() => push(componentId, 'unfreeze')}
            testID="unfreeze-next-button"
          >
            <Text color="white" font="bold" size="tiny">
              {t('freeze.unFreezeButton')}
            </Text>
          </LightButton>
          {isWatchOnly && <WatchOnly>{t('freeze.error.cannotUnfreezeWatchMode')}</WatchOnly>}
        </View>
      </KeyboardContainer>
    </Container>
  );
}

/**
 * Note under a button, explaining that a watch-only account can't use it. It takes plain text
 * because it puts it into a single text element.
 */
const WatchOnly = ({ children }: { children: string }) => (
  <Text size="tiny" align="center" color="common.errorText" marginTop="small">
    {children}
  </Text>
);

/**
 * The gap separates the direct children of the container. Parts that belong together, such as the
 * amount and its percentage tiles, are therefore wrapped in a view of their own, which keeps the
 * gap out from between them.
 */
const styles = StyleSheet.create({
  content: { gap: Spacing.medium, padding: Spacing.medium },
  balance: { gap: 8, marginTop: 4 },
});
