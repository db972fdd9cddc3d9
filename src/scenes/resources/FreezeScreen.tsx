/** Locks TRX of the selected account for bandwidth or energy, which another account may have the use of. */
import { SelectorTiles } from '@ui/amountEntry';
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { LabeledTextInput } from '@ui/inputs';
import { Container, CVIcon, LightButton, Row, Text, View } from '@ui/kit';
import { ErrorText } from '@ui/sendSummary';
import { LabeledToggle } from '@ui/toggles';
import { Spacing } from '@ui/tokens';
import { isAddress } from '@wallet-sdk/addresses';
import { ACCOUNT_TYPE, COIN, OPERATION, RESOURCE } from '@wallet-sdk/coins';
import { BigNumber } from 'bignumber.js';
import { useEffect, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { FREEZE_PERIOD } from '@/config/constants';
import { t } from '@/i18n/translator';
import { push, type ScreenProps } from '@/navigation/open';
import { showAlert } from '@/platform/dialogs';
import { showToast } from '@/platform/toast';
import { syncFreeze } from '@/store/slices/freeze';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { formatNumber } from '@/utils/amounts';
import { openAccountsStore } from '@/wallet/accountsStore';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { AddressInputWithOptions } from '../shared/recipient/AddressInputWithOptions';
import { type FreezePayload, timeOfNow } from '../shared/tronOperation';
import { GradientTiles } from './GradientTiles';
import { type ResourceName, resourceOptions } from './resourceChoice';

const SHARES = [25, 50, 75, 100].map((percent) => ({
  label: `${percent}%`,
  value: percent / 100,
  testID: `${percent}-percentage-button`,
}));

export default function FreezeScreen({ componentId, goBack }: ScreenProps) {
  const dispatch = useAppDispatch();
  const { accounts } = useAppSelector((state) => state.accounts);
  const { family, currentAddress, currentMode } = useAppSelector((state) => state.assetControl);
  const { freeze } = useAppSelector((state) => state.freeze);
  const { contact } = useAppSelector((state) => state.addressbook);
  const address = currentAddress ?? '';
  const [trxBalance] = useState(() =>
    openAccountsStore().getBalancesController(address, family).value(String(COIN.TRX), true),
  );
  const [amount, setAmount] = useState('');
  const [resourceSelected, setResourceSelected] = useState<ResourceName>('BANDWIDTH');
  const [freezeToAnotherAddress, setFreezeToAnotherAddress] = useState(false);
  useEffect(() => {
    dispatch(syncFreeze(address, family));
  }, []);

  const isWatchOnly = currentMode === ACCOUNT_TYPE.READONLY;
  const isAffordable = new BigNumber(amount || 0).gt(0) && new BigNumber(trxBalance).gte(amount);
  const isReady = !isWatchOnly && isAffordable && !(freezeToAnotherAddress && !contact.address);
  const isToOneself = isReady && freezeToAnotherAddress && contact.address === address;
  useEffect(() => {
    if (isToOneself) showToast(t('freeze.error.sameAddress'), { position: 'top' });
  }, [isToOneself]);

  const record = freeze?.address === address ? freeze : undefined;
  const { frozen = '0' } = record?.[resourceSelected === 'BANDWIDTH' ? 'bandwidth' : 'energy'] ?? {};

  const changeAmount = (text: string) => setAmount(text.replace(/^0(?=\d)/, ''));
  const changeToShare = (share: number) =>
    changeAmount(new BigNumber(trxBalance).times(share).toFixed(0, BigNumber.ROUND_DOWN));

  function submit() {
    Keyboard.dismiss();
    if (freezeToAnotherAddress && !isAddress(COIN.TRX, contact.address ?? '')) {
      showAlert({ title: t('settings.warning'), message: t('freeze.error.invalidContactAddress') });
      return;
    }
    const payload: FreezePayload = {
      family,
      address,
      amount,
      duration: FREEZE_PERIOD,
      type: OPERATION.FREEZE,
      resource: RESOURCE[resourceSelected],
      time: timeOfNow(),
      ...(freezeToAnotherAddress && { delegateTo: contact.address }),
    };
    push(componentId, 'submitFreeze', { payload });
  }

  return (
    <Container>
      <NavigationHeader title={t('freeze.title')} onBack={goBack} />
      <KeyboardContainer ios={{ contentContainerStyle: styles.content }}>
        <GradientTiles options={resourceOptions()} itemSelected={resourceSelected} onItemPress={setResourceSelected} />
        <View align="center">
          <Text size="xsmall" color="common.quietText">
            {t('freeze.balance')}
          </Text>
          <Row align="center" style={styles.balance}>
            <Text size="xlarge" numberOfLines={1} adjustsFontSizeToFit testID="balance-freeze">
              {formatNumber(trxBalance)}
            </Text>
            <LabelBadge text="TRX" />
          </Row>
        </View>
        <View>
          <LabeledTextInput
            label={t('freeze.amount')}
            value={amount}
            onChangeText={changeAmount}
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
          <SelectorTiles options={SHARES} onItemPress={changeToShare} />
        </View>
        <Text size="smaller" align="center" color="common.quietText">
          {`${t('freeze.tronPower')}: ${formatNumber(frozen)}`}
        </Text>
        <View>
          {freezeToAnotherAddress && (
            <AddressInputWithOptions
              family={COIN.TRX}
              quoteAccounts={accounts}
              placeHolder={t('send.input.toPlaceholder')}
            />
          )}
          {isToOneself && <ErrorText>{t('freeze.error.sameAddress')}</ErrorText>}
          <LabeledToggle
            label={t('freeze.toggle')}
            value={freezeToAnotherAddress}
            onSyncPress={() => setFreezeToAnotherAddress(!freezeToAnotherAddress)}
            paddingY="small"
            testID="freeze-to-another-switch"
          />
        </View>
        <View>
          <GradientButton
            text={t('freeze.freezeButton')}
            disabled={!isReady || isToOneself}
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

const LabelBadge = ({ text }: { text: string }) => (
  <View background="common.secondaryBackground" style={styles.badge}>
    <Text size="xsmall" numberOfLines={1}>
      {text}
    </Text>
  </View>
);

const WatchOnly = ({ children }: { children: string }) => (
  <Text size="tiny" align="center" color="common.errorText" marginTop="small">
    {children}
  </Text>
);

const styles = StyleSheet.create({
  content: { gap: Spacing.medium, padding: Spacing.medium },
  balance: { gap: 8, marginTop: 4 },
  badge: { borderRadius: 2, paddingHorizontal: 6, paddingVertical: 3, boxShadow: '0 1px 2px rgba(0, 0, 0, 0.2)' },
});
