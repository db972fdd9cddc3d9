/**
 * Form for the name and address of a contact or account. Doesn't save anything itself: the caller saves the result in
 * `onSubmit`.
 */
import { GradientButton } from '@ui/buttons';
import { NavigationHeader } from '@ui/header';
import { LabeledTextInput } from '@ui/inputs';
import { Container, Img } from '@ui/kit';
import { ErrorText } from '@ui/sendSummary';
import type { CoinId } from '@wallet-sdk/coins';
import { useRef, useState } from 'react';
import { Keyboard, StyleSheet, type TextInput, View } from 'react-native';
import { t } from '@/i18n/translator';
import type { ScreenProps } from '@/navigation/open';
import { readClipboard } from '@/platform/clipboard';
import { useBackKey } from '@/platform/navigation/useBackKey';
import { formatAlias, validateId } from '@/utils/texts';
import { TokenIcons } from '@/utils/tokenIcons';
import { AccountHelpers } from '@/wallet/accountHelpers';
import type { ContactDraft } from '@/wallet/saveContact';
import { contactNameError } from '../shared/contactNameError';
import { IconSquareButton } from '../shared/IconSquareButton';
import { KeyboardContainer } from '../shared/KeyboardContainer';
import { QrScannerModal } from '../shared/recipient/QrScannerModal';
import { scannedAddress } from '../shared/recipient/scannedAddress';
import { useCheck } from '../shared/useCheck';
import { addressError } from './addressError';

/**
 * `name` and `address` are only the starting values of the fields. `family` is declared again
 * because `Partial` would make it optional, and both checks need it.
 */
interface Props extends ScreenProps, Partial<ContactDraft> {
  family: CoinId;
  type: 'ADD' | 'EDIT';
  onSubmit: (contact: ContactDraft) => void;
}

/**
 * Milliseconds without a further edit before a name or address is checked. The button stays
 * disabled during this time unless the entry needs no check.
 */
const CHECK_DELAY = 300;
/** Longest address, in characters, that fits on one line of its field. Longer ones get two lines. */
const ONE_LINE = 35;

/**
 * Each check result carries the text it belongs to. The form uses a result only if that text
 * equals the current input, so an outdated result can neither show an error nor enable the button.
 */
export default function ContactFormScreen({
  type = 'ADD',
  name: nameBefore = '',
  address: addressBefore = '',
  family,
  onSubmit,
  goBack,
}: Props) {
  const isNew = type === 'ADD';
  // Applies only to editing, where the address is fixed. An Ethereum address with 42 characters
  // exceeds 35 and gets two lines, while a TRON address with 34 stays on one.
  const isLong = !isNew && addressBefore.length > ONE_LINE;
  const [name, setName] = useState(nameBefore);
  const [address, setAddress] = useState(addressBefore);
  const [qrModalVisible, setQrModalVisible] = useState(false);
  const addressField = useRef<TextInput>(null);
  // A ref changes at once, whereas a state would keep its old value until the next render, too
  // late for a quick second tap. It is never set back, so a mounted form submits at most once.
  const isSubmitted = useRef(false);
  useBackKey(goBack);

  // An edited contact may keep its name, or change only its upper and lower case, although the address book already
  // contains that name.
  const isOwnName = !isNew && nameBefore !== '' && validateId(name.trim(), nameBefore);
  // The check gets the raw text and trims it only for the comparison with the rules. The result
  // therefore still carries the raw text, which is what the lines below compare with `name`.
  const nameCheck = useCheck(name, (text) => contactNameError(text.trim(), family), CHECK_DELAY);
  const addressCheck = useCheck(address, (text) => addressError(text, family), CHECK_DELAY);
  // Empty while the latest text is unchecked, so an old error disappears with the next keystroke.
  // This is separate from `isNameValid`, because an unchecked name shows no error but isn't valid
  // yet either.
  const wrongName = !isOwnName && nameCheck?.text === name ? nameCheck.result : '';
  const wrongAddress = isNew && addressCheck?.text === address ? addressCheck.result : '';
  // A contact's own name counts as valid at once, without waiting for the check, which would find
  // the name taken.
  const isNameValid = isOwnName || (nameCheck?.text === name && nameCheck.result === '');
  // When editing, the address can't be changed and would be found in the address book as already
  // taken, so its check is ignored.
  const isAddressValid = !isNew || (addressCheck?.text === address && addressCheck.result === '');

  // A failed read counts as an empty clipboard. In both cases the field keeps its content and the
  // keyboard stays open.
  async function paste() {
    const text = (await readClipboard().catch(() => '')).trim();
    if (!text) return;
    setAddress(text);
    Keyboard.dismiss();
  }

  function submit() {
    // Ignores the second tap of a double tap. Otherwise, `onSubmit` would be called twice.
    if (isSubmitted.current) return;
    isSubmitted.current = true;
    const given = name.trim();
    // Starts closing the form without waiting for it to finish, so the caller receives the contact
    // right away.
    void goBack();
    onSubmit({
      name: given,
      alias: formatAlias(given) ?? '',
      address: isNew ? AccountHelpers.formatAddress(address.trim(), family) : address,
      family,
    });
  }

  // The chain's icon appears beside the address only once the address is valid, so it also serves
  // as confirmation. When adding, the return key of the name field moves on to the address and
  // leaves the keyboard open; when editing, it closes the keyboard.
  return (
    <Container>
      <NavigationHeader
        title={t(isNew ? 'settings.addressBook.addContact' : 'settings.addressBook.editTitle')}
        onBack={goBack}
      />
      <KeyboardContainer
        ios={{ contentContainerStyle: styles.content }}
        footer={
          <GradientButton
            text={t(isNew ? 'settings.addressBook.shared.add' : 'settings.addressBook.shared.edit')}
            disabled={!address || !isAddressValid || !isNameValid}
            onPress={submit}
            testID="contact-submit-button"
          />
        }
      >
        <LabeledTextInput
          autoFocus={!nameBefore}
          label={t('settings.addressBook.name')}
          value={name}
          onChangeText={setName}
          autoCapitalize="words"
          returnKeyType={isNew ? 'next' : 'done'}
          submitBehavior={isNew ? 'submit' : 'blurAndSubmit'}
          onSubmitEditing={() => addressField.current?.focus()}
          testID="contact-name-input"
        />
        <FieldError text={wrongName} />
        <LabeledTextInput
          innerRef={addressField}
          label={t('settings.addressBook.address')}
          value={address}
          onChangeText={setAddress}
          editable={isNew}
          multiline={isLong}
          style={isLong && styles.whole}
          spellCheck={false}
          returnKeyType="done"
          testID="contact-address-input"
          leftContent={() =>
            address && isAddressValid ? (
              <Img source={TokenIcons.getFamilyIcon(family)} style={styles.familyLogo} />
            ) : null
          }
          rightContent={() =>
            isNew ? (
              <View style={styles.buttons}>
                <IconSquareButton icon="copy" aria-label={t('buttons.paste')} testID="paste-button" onPress={paste} />
                <IconSquareButton
                  icon="maximize-window"
                  aria-label={t('buttons.scan')}
                  testID="qr-code-button"
                  onPress={() => setQrModalVisible(true)}
                />
              </View>
            ) : null
          }
        />
        <FieldError text={wrongAddress} />
      </KeyboardContainer>
      <QrScannerModal
        visible={qrModalVisible}
        onClose={() => setQrModalVisible(false)}
        onRead={({ data }) => {
          setQrModalVisible(false);
          // Replaces whatever was in the field. The scanned text then goes through the same
          // delayed check as typed text before it can be submitted.
          setAddress(scannedAddress(data));
        }}
      />
    </Container>
  );
}

/** Error message below a field. Keeps its height while there is no error, so that the fields below don't move. */
const FieldError = ({ text }: { text: string }) => (
  <View style={styles.error}>
    {text ? (
      <ErrorText role="alert" style={styles.errorText}>
        {text}
      </ErrorText>
    ) : null}
  </View>
);

/**
 * The error box has a height of 35 and a top padding of 1. With lines of 11, a message of three
 * lines needs 34 and still fits without moving the fields.
 */
const styles = StyleSheet.create({
  content: { paddingHorizontal: 16, paddingTop: 35, paddingBottom: 16 },
  familyLogo: { width: 24, height: 24, marginLeft: 8, borderRadius: 4 },
  buttons: { flexDirection: 'row', gap: 8 },
  error: { minHeight: 35, paddingTop: 1 },
  errorText: { fontSize: 10, lineHeight: 11, marginBottom: 0 },
  /** Height of two lines, so that a long address that can't be edited is shown in full. */
  whole: { height: 52 },
});
