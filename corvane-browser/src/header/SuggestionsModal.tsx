/*
 * Shows the URL field in a modal over the browser, with a list of matching sites below it. The
 * modal only provides the frame. The inner list keeps the last clipboard report and rebuilds its
 * entries after each pause in typing, by handing the text, the sites and the clipboard to
 * matchSuggestions. Choosing a row goes through urlIn, which may have to read the clipboard first,
 * and then either submits the URL or puts it into the field.
 */
import { SafeAreaView } from '@ui/kit';
import { type ReactNode, useEffect, useState } from 'react';
import { FlatList, StyleSheet, View } from 'react-native';
import { onClipboardChange } from '@/platform/clipboard';
import { Modal } from '@/platform/navigation/Modal';
import { CARD_TYPES } from '../base/constants';
import { useTerms, useTheme } from '../base/contexts';
import { type ListedSite, ListItem } from '../lists/ListItem';
import { matchSuggestions, type Suggestions, urlIn } from './suggestions';

interface Props extends Suggestions {
  visible: boolean;
  text: string;
  onChangeText: (text: string) => void;
  onSubmit: (text: string) => void;
  closeModal: () => void;
  /** The row with the text field, which is shown above the suggestions. */
  children: ReactNode;
}

/**
 * Debounce time for typing, in milliseconds: the suggestions are updated when the text hasn't changed for this long.
 */
const PAUSE = 300;

export function SuggestionsModal({ visible, closeModal, children, ...list }: Props) {
  const { background } = useTheme().theme.browser.header;
  return (
    <Modal
      aria-label={useTerms().get('header.input.placeholder')}
      visible={visible}
      transparent
      animationType="fade"
      supportedOrientations={['portrait', 'landscape']}
      onRequestClose={closeModal}
    >
      <SafeAreaView style={{ backgroundColor: background }}>
        <View style={styles.input}>{children}</View>
        <List {...list} />
      </SafeAreaView>
    </Modal>
  );
}

function List({
  text,
  suggestions,
  recents,
  onChangeText,
  onSubmit,
}: Omit<Props, 'visible' | 'closeModal' | 'children'>) {
  const { get } = useTerms();
  const title = get('header.suggestions.clipboardLink');
  // Null means that the clipboard holds a link whose text hasn't been read. matchSuggestions still
  // offers an entry for it.
  const [copied, setCopied] = useState<string | null>('');
  const [entries, setEntries] = useState<ListedSite[]>([]);
  // The effect returns the result of onClipboardChange, which React calls on unmount to end the
  // subscription.
  useEffect(() => onClipboardChange(setCopied), []);
  useEffect(() => {
    const show = () => setEntries(matchSuggestions(text, { suggestions, recents }, { title, text: copied }));
    // Each change cancels the waiting timer, so typing "shop" with less than 300 ms between the
    // keys leads to one search, for the last text. New arrays for the suggestions or recents
    // restart the pause too.
    const timer = setTimeout(show, PAUSE);
    return () => clearTimeout(timer);
  }, [copied, suggestions, recents, text, title]);
  // Rows react to taps while the keyboard is open, so the first tap already chooses one. If urlIn
  // fails, for example because the clipboard can't be read, nothing is submitted and the field
  // keeps its text.
  return (
    <FlatList
      data={entries}
      keyboardShouldPersistTaps="handled"
      automaticallyAdjustKeyboardInsets
      keyExtractor={({ title: name, url }) => `${name}${url}`}
      renderItem={({ item, index }) => (
        <View style={styles.row}>
          <ListItem
            item={item}
            type={CARD_TYPES.suggestions}
            onPress={() => urlIn(item).then(onSubmit, () => {})}
            onChange={() => urlIn(item).then(onChangeText, () => {})}
            testID={`browser-favorite-item-${index}`}
          />
        </View>
      )}
      ItemSeparatorComponent={Separator}
      contentContainerStyle={styles.list}
    />
  );
}

const Separator = () => <View style={[styles.separator, { backgroundColor: useTheme().theme.common.divisoryTwo }]} />;

const styles = StyleSheet.create({
  input: { height: 58, justifyContent: 'center', paddingHorizontal: 8 },
  list: { paddingVertical: 8, paddingLeft: 16, paddingRight: 4 },
  row: { height: 50 },
  separator: { height: 1, marginVertical: 8 },
});
