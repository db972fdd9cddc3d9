/** Dialog that finds contacts by name or alias. */
import { FadeIn } from '@ui/feedback';
import { IconButton } from '@ui/header';
import { TextInput } from '@ui/inputs';
import { CVIcon, Divisory, Empty, Row, View } from '@ui/kit';
import { ContactItem } from '@ui/sendSummary';
import { type Ref, useImperativeHandle, useState } from 'react';
import { FlatList, StyleSheet, View as ToolkitView } from 'react-native';
import { t } from '@/i18n/translator';
import { Modal } from '@/platform/navigation/Modal';
import type { Contact2 } from '@/wallet/contactsStore';
import { searchContacts } from './searchContacts';

/**
 * `Contact` is the caller's own type. It passes through the search unchanged, so `onSelect` gets
 * the caller's complete record back.
 */
interface Props<Contact> {
  contacts?: readonly Contact[];
  /** If set, these contacts are searched instead of `contacts`. */
  quoteContacts?: readonly Contact[];
  /**
   * Called after the dialog has been told to close, so the caller doesn't have to close it.
   */
  onSelect: (contact: Contact) => void;
  ref: Ref<AccountSearch>;
}

export interface AccountSearch {
  /** Opens the dialog and searches for this text. */
  open: (text: string) => void;
}

/**
 * What the dialog needs to know of a contact. A contact with `disabled` set is still found and
 * listed, and the flag is handed on to its row.
 */
type Listed = Contact2 & { disabled?: boolean };

/**
 * Holds the text and whether the dialog is open, while `Search` only draws them. The matches are
 * computed from the text on each render, so they also follow a change of the contacts.
 * `quoteContacts` falls back to `contacts` only if it is undefined; an empty list is searched as
 * it is and finds nothing.
 */
export function AccountSearchModal<Contact extends Listed>({
  contacts = [],
  quoteContacts = contacts,
  onSelect,
  ref,
}: Props<Contact>) {
  const [openSearch, setOpenSearch] = useState(false);
  const [value, setValue] = useState('');
  // The parent opens the dialog through this handle instead of a prop. Each opening replaces the
  // text, so what was typed last time doesn't come back, although closing leaves it in the state.
  useImperativeHandle(ref, () => ({
    open(text) {
      setValue(text);
      setOpenSearch(true);
    },
  }));
  const close = () => setOpenSearch(false);

  return (
    <Modal
      aria-label={t('buttons.search')}
      visible={openSearch}
      transparent
      statusBarTranslucent
      animationType="fade"
      onRequestClose={close}
    >
      <Search
        value={value}
        setValue={setValue}
        found={searchContacts(quoteContacts, value)}
        onClose={close}
        onSelect={(contact) => {
          // Closing comes first, so that the dialog also goes away if `onSelect` throws.
          close();
          onSelect(contact);
        }}
      />
    </Modal>
  );
}

interface SearchProps<Contact> {
  value: string;
  setValue: (text: string) => void;
  /**
   * Already filtered by `value`. The `id` of each contact must be unique, because the list uses it
   * as the key.
   */
  found: readonly Contact[];
  onClose: () => void;
  onSelect: (contact: Contact) => void;
}

/**
 * The content of the dialog. Typing keeps only the letters a to z and digits, so "ana-2 b" becomes
 * "ana2b". The list handles taps while the keyboard is open; otherwise the first tap on a contact
 * would only close the keyboard. Dragging the list hides it.
 */
function Search<Contact extends Listed>({ value, setValue, found, onClose, onSelect }: SearchProps<Contact>) {
  return (
    <ToolkitView style={styles.backdrop}>
      <View background="send.accountsSearch.background" borderRadius={8} style={styles.panel}>
        <Row align="center" justify="space-between" paddingX="medium" paddingY="small">
          <Row align="center" width="80%">
            <CVIcon name="search" size={16} color="send.accountsSearch.icon" />
            <TextInput
              autoFocus
              value={value}
              onChangeText={(text) => setValue(text.replace(/[^a-z\d]/gi, ''))}
              autoCorrect={false}
              autoCapitalize="none"
              keyboardAppearance="dark"
              underlineColorAndroid="transparent"
              testID="accounts-search-input"
              aria-label={t('buttons.search')}
            />
          </Row>
          <IconButton
            name="close"
            size={20}
            color="send.accountsSearch.icon"
            padding={10}
            aria-label={t('review.submitReview.closeButton')}
            onPress={onClose}
          />
        </Row>
        <Divisory borderColor="common.divisoryThree" />
        <FlatList
          data={found}
          keyExtractor={({ id }) => id}
          keyboardShouldPersistTaps="always"
          keyboardDismissMode="on-drag"
          contentContainerStyle={styles.results}
          ListEmptyComponent={
            <FadeIn style={styles.results}>
              <Empty text={t('send.step1.accountsSearch.noRecords')} />
            </FadeIn>
          }
          renderItem={({ item }) => (
            <ContactItem
              name={item.name}
              alias={item.alias}
              address={item.address}
              disabled={item.disabled}
              onPress={() => onSelect(item)}
            />
          )}
        />
      </View>
    </ToolkitView>
  );
}

/**
 * `flexGrow` lets the content fill the list even when it is short, which gives the message for an
 * empty result the whole height.
 */
const styles = StyleSheet.create({
  backdrop: { flex: 1, justifyContent: 'center', backgroundColor: 'rgba(0, 0, 0, 0.6)' },
  panel: { height: '80%', marginVertical: 32, marginHorizontal: 16, overflow: 'hidden' },
  results: { flexGrow: 1 },
});
