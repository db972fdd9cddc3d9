/** Form fields for each way to add an account: create, restore, import a private key, or watch an address. */
import { InfoBalloon } from '@ui/feedback';
import { LabeledTextInput } from '@ui/inputs';
import { Row, Text, Touchable, View } from '@ui/kit';
import { Colors } from '@ui/theme';
import { Toggle } from '@ui/toggles';
import { useState } from 'react';
import { StyleSheet, View as ToolkitView } from 'react-native';
import { t } from '@/i18n/translator';
import { readClipboard } from '@/platform/clipboard';
import { decreaseAccountNumber, getNextAccountName, increaseAccountNumber } from '@/store/slices/addAccount';
import { useAppDispatch, useAppSelector } from '@/store/store';
import { IconSquareButton } from '../shared/IconSquareButton';
import { QrScannerModal } from '../shared/recipient/QrScannerModal';
import { scannedAddress } from '../shared/recipient/scannedAddress';
import type { AccountDraft } from './useAccountDraft';

/**
 * The draft comes from `useAccountDraft` in the screen above. The fields write straight into it
 * and keep no copy of an entry, so the screen's button sees each change.
 */
interface Props {
  draft: AccountDraft;
}

/**
 * Chooses the fields by the type of the draft, which also selects the texts: the type "watch"
 * gives the title key "addAccount.watch.formularyTitle". The type is passed to `CreateAccountForm`
 * separately because the comparison narrows it to the two values which that form accepts.
 */
export const AccountForm = ({ draft }: Props) => (
  <ToolkitView>
    <Text light size="average" lineHeight={28} style={styles.title}>
      {t(`addAccount.${draft.type}.formularyTitle`)}
    </Text>
    {draft.type === 'import' && <ImportAccountForm draft={draft} />}
    {draft.type === 'watch' && <WatchAccountForm draft={draft} />}
    {(draft.type === 'create' || draft.type === 'restore') && <CreateAccountForm draft={draft} type={draft.type} />}
  </ToolkitView>
);

/**
 * The suggested name is only a placeholder and never enters the draft. If the user leaves the
 * field empty, `name` stays an empty string, which the draft accepts as valid.
 */
const NameInput = ({ draft: { type, family, name, setName }, testID }: Props & { testID: string }) => (
  <LabeledTextInput
    label={t(`addAccount.${type}.inputName`)}
    placeholder={getNextAccountName(family, type)}
    value={name}
    onChangeText={setName}
    autoCapitalize="words"
    returnKeyType="done"
    testID={testID}
  />
);

/** Error message of the form. Keeps its height while there is no error, so that the button below doesn't move. */
const AccountFormError = ({ errorMsg }: { errorMsg: string }) => (
  <ToolkitView style={styles.error}>
    {errorMsg ? (
      <Text role="alert" font="regular" size="xsmall" lineHeight={18} color="common.errorText">
        {errorMsg}
      </Text>
    ) : null}
  </ToolkitView>
);

/**
 * Offers a name only for a single account. From two accounts on, a notice replaces the field,
 * because `addAccounts` then ignores the name. A name typed before stays in the draft and
 * reappears when the number returns to 1. Both variants sit in a box of fixed height, so switching
 * between them doesn't move what is below.
 */
function CreateAccountForm({ draft, type }: Props & { type: 'create' | 'restore' }) {
  const dispatch = useAppDispatch();
  // The same store value that the screen passes to `addAccounts` as `count`, so the number shown
  // is the number of accounts requested.
  const accountNumber = useAppSelector((state) => state.addAccount.accountNumber);
  return (
    <>
      <Row align="center" justify="space-between">
        <Text size="tiny" color="common.quietText">
          {t(`addAccount.${type}.numberAccounts`)}
        </Text>
        <AccountCounter
          number={accountNumber}
          onMinus={() => dispatch(decreaseAccountNumber())}
          onPlus={() => dispatch(increaseAccountNumber())}
        />
      </Row>
      <View height={80} justify="center" marginTop={8}>
        {accountNumber > 1 ? (
          <Text font="regular" size="xsmall" lineHeight={18}>
            {t(`addAccount.${type}.formularyAlert`)}
          </Text>
        ) : (
          <NameInput draft={draft} testID="add-account-name-input" />
        )}
      </View>
      <AccountFormError errorMsg={draft.error} />
      <InfoBalloon text={t(`addAccount.${type}.information`)} />
    </>
  );
}

/**
 * The counter keeps no number of its own and checks no limits. It shows `number` and reports taps;
 * the store actions behind the callbacks decide what the next number is.
 */
interface CounterProps {
  number: number;
  onMinus: () => void;
  onPlus: () => void;
}

/**
 * The number has the role "status", so that screen readers can announce the new value after a tap
 * on one of the buttons, while the focus stays on that button.
 */
const AccountCounter = ({ number, onMinus, onPlus }: CounterProps) => (
  <Row
    width={120}
    height={40}
    align="center"
    justify="space-around"
    borderWidth={1}
    borderRadius={8}
    borderColor="common.borderColor"
  >
    <CounterButton
      text="-"
      label={t('addAccount.fewer')}
      color={Colors.brightRed}
      testID="volume-less-btn"
      onPress={onMinus}
    />
    <Text size="smaller" role="status">
      {number}
    </Text>
    <CounterButton
      text="+"
      label={t('addAccount.more')}
      color={Colors.limeGreen}
      testID="volume-plus-btn"
      onPress={onPlus}
    />
  </Row>
);

/**
 * The visible text is just a plus or minus sign, which says little when read aloud. That is why
 * the label is a separate, required property.
 */
interface CounterButtonProps {
  text: string;
  /** Read out by screen readers. */
  label: string;
  /**
   * Colors only the border; the sign itself keeps the default text color.
   */
  color: string;
  testID: string;
  onPress: () => void;
}

/**
 * The square is 24 wide and high. The hit slop adds 12 on each side, so the area that reacts to
 * touch is 48 by 48. Keep this in mind when changing the size or the spacing in the counter.
 */
const CounterButton = ({ text, label, color, testID, onPress }: CounterButtonProps) => (
  <Touchable
    aria-label={label}
    testID={testID}
    hitSlop={12}
    onPress={onPress}
    style={[styles.counterButton, { borderColor: color }]}
  >
    <Text size="smaller" lineHeight={18}>
      {text}
    </Text>
  </Touchable>
);

/**
 * Passes on the trimmed text, so a line break copied along with a key or address does no harm.
 * Text of nothing but spaces arrives as an empty string and clears the field. The second argument
 * of `then` handles only a failed read, not an error thrown by `onPaste`.
 */
const PasteButton = ({ onPaste }: { onPaste: (text: string) => void }) => (
  <IconSquareButton
    icon="copy"
    aria-label={t('buttons.paste')}
    testID="paste-button"
    onPress={() =>
      readClipboard().then(
        (text) => onPaste(text.trim()),
        () => {}, // Does nothing if the user denied access to the clipboard.
      )
    }
  />
);

/**
 * The address field is read-only and shows what the draft derived from the private key. It is
 * empty until the current key has been checked, and empty again after each edit. For a key whose
 * account already exists, it shows the address together with the error.
 */
const ImportAccountForm = ({ draft }: Props) => (
  <>
    <NameInput draft={draft} testID="import-account-name-input" />
    <LabeledTextInput
      label={t('addAccount.import.inputPrivateKey')}
      value={draft.source}
      onChangeText={draft.setSource}
      // Keeps the private key away from spelling services and from the keyboard's suggestions, which could leak it.
      spellCheck={false}
      autoComplete="off"
      returnKeyType="done"
      testID="private-key-input"
      rightContent={() => <PasteButton onPaste={draft.setSource} />}
    />
    <LabeledTextInput
      label={t('addAccount.import.inputAddress')}
      value={draft.address}
      editable={false}
      testID="import-address-input"
    />
    <AccountFormError errorMsg={draft.error} />
    <InfoBalloon text={t('addAccount.import.information')} />
  </>
);

/**
 * Typing, pasting and scanning all end in `setSource`, so an address goes through the same check
 * in the draft whichever way it was entered.
 */
function WatchAccountForm({ draft }: Props) {
  const [qrModalVisible, setQrModalVisible] = useState(false);
  return (
    <>
      <NameInput draft={draft} testID="watch-account-name-input" />
      <LabeledTextInput
        label={t('addAccount.watch.inputAddress')}
        value={draft.source}
        onChangeText={draft.setSource}
        spellCheck={false}
        returnKeyType="done"
        testID="watch-address-input"
        rightContent={() => (
          <ToolkitView style={styles.buttons}>
            <PasteButton onPaste={draft.setSource} />
            <IconSquareButton
              icon="pay"
              aria-label={t('buttons.scan')}
              testID="qr-code-button"
              onPress={() => setQrModalVisible(true)}
            />
          </ToolkitView>
        )}
      />
      <AccountFormError errorMsg={draft.error} />
      <QrScannerModal
        visible={qrModalVisible}
        onClose={() => setQrModalVisible(false)}
        onRead={({ data }) => {
          // Must come before `setSource`: `reset` empties the source too, and of two updates in
          // the same handler the later one wins. In the opposite order the scanned address would
          // be lost. A name typed before the scan is cleared as well, while the portfolio switch
          // keeps its position.
          draft.reset();
          draft.setSource(scannedAddress(data));
          setQrModalVisible(false);
        }}
      />
    </>
  );
}

/** Switch for whether a watched account counts towards the portfolio. All other new accounts count by default. */
export const ToggleLabel = ({ draft: { showOnHome, setShowOnHome } }: Props) => (
  <Row
    justify="space-between"
    align="flex-start"
    borderTopWidth={1}
    borderColor="common.borderColor"
    paddingTop="xaverage"
  >
    <View flex={1} style={styles.toggleTexts}>
      <Text size="smaller" color="common.quietText" numberOfLines={1}>
        {t('addAccount.watch.addToPortfolioTitle')}
      </Text>
      <Text font="regular" size="xsmall" numberOfLines={1}>
        {t('addAccount.watch.addToPortfolioText')}
      </Text>
    </View>
    <Toggle name={t('addAccount.watch.addToPortfolioTitle')} value={showOnHome} onSyncPress={setShowOnHome} />
  </Row>
);

/**
 * The error box is 44 high and its text has lines of 18, so two lines (36) fit before the box
 * grows and pushes the content below it down.
 */
const styles = StyleSheet.create({
  title: { marginBottom: 12 },
  error: { minHeight: 44, justifyContent: 'center' },
  counterButton: {
    width: 24,
    height: 24,
    borderWidth: 1,
    borderRadius: 8,
    alignItems: 'center',
    justifyContent: 'center',
  },
  buttons: { flexDirection: 'row', gap: 8 },
  toggleTexts: { gap: 4, paddingRight: 16 },
});
