/**
 * All ways to choose a recipient: type an address or a contact's name, pick an account or contact, paste an address, or
 * scan a QR code.
 */
import { SelectorTiles } from '@ui/amountEntry';
import { Text, View } from '@ui/kit';
import { ErrorText } from '@ui/sendSummary';
import { type ComponentProps, type ReactNode, useRef, useState } from 'react';
import { Keyboard, StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';
import { Modal } from '@/platform/navigation/Modal';
import { setCurrentTabIndex } from '@/store/slices/addressbook';
import { useAppDispatch } from '@/store/store';
import type { Contact2 } from '@/wallet/contactsStore';
import { SelectAccountModal } from '../SelectAccountModal';
import { type AccountSearch, AccountSearchModal } from './AccountSearchModal';
import { AddressSearchInput } from './AddressSearchInput';
import { QrScannerModal } from './QrScannerModal';

const BOOK = 1;
const PASTE = 2;
const SCAN = 3;

const options = () =>
  [
    { value: BOOK, icon: 'notebook', spokenName: t('settings.addressBook.title'), testID: 'address-button' },
    { value: PASTE, icon: 'copy', spokenName: t('buttons.paste'), testID: 'copy-button' },
    { value: SCAN, icon: 'pay', spokenName: t('buttons.scan'), testID: 'qrcode-button' },
  ] as const;

interface Props
  extends Pick<ComponentProps<typeof AddressSearchInput>, 'family' | 'label' | 'placeholder' | 'value' | 'testID'> {
  accounts: ComponentProps<typeof SelectAccountModal>['accounts'];
  contacts: readonly Contact2[];
  allowCurrentAddress?: boolean;
  /**
   * Called with the typed text. Must resolve with false if the text isn't an address. This component then opens a
   * dialog with the contacts whose name contains the text.
   */
  onType: (text: string) => Promise<boolean>;
  onChoose: (address: string) => void;
  /**
   * Called when the user pastes or scans a text. Both functions must resolve with false if the text isn't an address.
   * This component then shows an error message. If the caller has shown its own message, they must resolve with another
   * value.
   */
  onPaste: () => Promise<unknown>;
  onScan: (code: string) => Promise<unknown>;
  onClear: () => void;
  /** Shown between the text field and the buttons, for example an error message about the address. */
  children?: ReactNode;
}

export function RecipientInput({
  accounts,
  contacts,
  allowCurrentAddress = false,
  onType,
  onChoose,
  onPaste,
  onScan,
  onClear,
  children,
  ...input
}: Props) {
  const dispatch = useAppDispatch();
  const search = useRef<AccountSearch>(null);
  const [qrModalVisible, setQrModalVisible] = useState(false);
  const [selectAccountVisible, setSelectAccountVisible] = useState(false);

  /**
   * True if the last text that was typed, pasted or scanned isn't an address. The error message stays until the next
   * text.
   */
  const [isInvalid, setInvalid] = useState(false);
  const showResult = async (taking: Promise<unknown>) => setInvalid((await taking) === false);

  function closeSelectAccount() {
    setSelectAccountVisible(false);
    dispatch(setCurrentTabIndex(0));
  }
  async function type(text: string) {
    const typed = text.replace('@', '');
    if (!(await onType(typed))) search.current?.open(typed);
  }
  const open = (option: number) => {
    if (option === BOOK) setSelectAccountVisible(true);
    else if (option === PASTE) void showResult(onPaste());
    else setQrModalVisible(true);
  };

  return (
    <>
      <AddressSearchInput
        {...input}
        onSearch={type}
        onMistype={setInvalid}
        onClear={() => {
          Keyboard.dismiss();
          onClear();
        }}
      />
      {isInvalid && !input.value && <ErrorText role="alert">{t('swap.alert.invalidAddress')}</ErrorText>}
      {children}
      <SelectorTiles options={options()} borderRadius={4} onItemPress={open} />

      <AccountSearchModal ref={search} contacts={contacts} onSelect={({ address }) => onChoose(address)} />
      <Modal
        aria-label={t('selectAccount.title')}
        visible={selectAccountVisible}
        animationType="slide"
        onRequestClose={closeSelectAccount}
      >
        <SelectAccountModal
          family={input.family}
          accounts={accounts}
          contacts={contacts}
          blockCurrentAddress={!allowCurrentAddress}
          onClose={closeSelectAccount}
          onItemPress={({ address }) => {
            closeSelectAccount();
            onChoose(address);
          }}
        />
      </Modal>
      <QrScannerModal
        visible={qrModalVisible}
        onClose={() => setQrModalVisible(false)}
        onRead={({ data }) => {
          setQrModalVisible(false);
          void showResult(onScan(data));
        }}
      />
    </>
  );
}

/** Shows the address in the clipboard before the user pastes it. @public */
export const ClipboardTip = ({ address }: { address: string }) => (
  <View background="common.secondaryBackground" style={styles.tip}>
    <Text size="tiny">{t('pasteAddress')}</Text>
    <Text size="xsmall">{address}</Text>
  </View>
);

const styles = StyleSheet.create({ tip: { marginTop: 5, padding: 15, borderRadius: 8 } });
