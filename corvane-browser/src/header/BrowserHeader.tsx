/*
 * Shows the URL strip of the browser and turns what the user does there into callbacks.
 * `BrowserHeader` owns the text, which the resting `URLView`, the editable `UrlField` and the
 * suggestions share. Pressing the URL opens the field inside `SuggestionsModal`, and `submit` is
 * the way out of editing: it either opens a URL or restores the previous one and reports a cancel.
 * While a page is shown, `PageMenu` stands beside the URL, and the bar gives up its room with an
 * animation.
 */
import { IconButton } from '@ui/header';
import { CVIcon, Text } from '@ui/kit';
import { useEffect, useEffectEvent, useState } from 'react';
import { Animated, Keyboard, StyleSheet, TextInput, View } from 'react-native';
import { motionTime } from '@/platform/motion';
import { RNCorvaneBrowser } from '@/platform/pageView/RNCorvaneBrowser';
import { useConstant } from '@/platform/useConstant';
import { useIsPortrait } from '@/platform/useIsPortrait';
import { latest } from '@/utils/latest';
import { CARD_TYPES } from '../base/constants';
import { useTerms, useTheme } from '../base/contexts';
import { createEditAnimate } from '../base/device';
import type { ListCategory } from '../lists/BrowserListModal';
import { ContextMenu, type MenuEntry } from './ContextMenu';
import { SuggestionsModal } from './SuggestionsModal';
import { fetchSuggestions, NO_SUGGESTIONS, urlOf } from './suggestions';
import { URLView } from './URLView';

/**
 * The menu button is centred by its offset in `styles.menu`: 5 above, 40 for the button and 5
 * below. Change them together.
 */
export const HEADER_HEIGHT = 50;
/** Width and height of the menu button, which is beside the URL of a page. */
const MENU_ROOM = 40;
/**
 * `ContextMenu` moves the menu left by this width less that of the button, 230 - 40 = 190, so that
 * their right edges meet.
 */
const MENU_WIDTH = 230;

interface Props {
  /** URL of the page. Empty on the start page. */
  value?: string;
  /**
   * True while a page is shown. Otherwise the strip has a heading above it, no menu and a bar of
   * full width.
   */
  browserMode?: boolean;
  /**
   * Increases with each request that the user has to answer. The menu then closes, because it would cover the question.
   */
  requestCount: number;
  /**
   * Gets the result of `urlOf`, not the text as it was typed.
   */
  onIputSubmit: (url: string) => void;
  onInputFocus: () => void;
  /**
   * Called when editing ends without a URL to open.
   */
  onInputCancel: () => void;
  onCopy: () => void;
  onShare: () => void;
  onRemove: () => void;
  onReload: () => void;
  onClear: () => void;
  onCallModal: (type: string, category: ListCategory) => void;
}

export function BrowserHeader({ value = '', browserMode = false, requestCount, ...on }: Props) {
  const { get } = useTerms();
  const { header } = useTheme().theme.browser;
  const isPortrait = useIsPortrait();
  const [isEditing, setEditing] = useState(false);
  // Follows `value` except during editing, when it holds what the user has typed.
  const [textValue, setTextValue] = useState(value);
  /** The URL to which the field returns if the user leaves it empty. */
  const [prevValue, setPrevValue] = useState(value);
  // The `value` that was last taken over into the state. It is needed only to notice a change.
  const [shownValue, setShownValue] = useState(value);
  const [{ suggestions, recents }, setSuggestions] = useState(NO_SUGGESTIONS);
  // Sets state during rendering, so React renders again at once and the old URL isn't shown first.
  // `shownValue` must be set here, or the condition would stay true and rendering would never end.
  // During editing only `prevValue` follows, so a user who then empties the field gets the URL of
  // the new page.
  if (value !== shownValue) {
    setShownValue(value);
    setPrevValue(value);
    // While the user is typing, a new URL of the page must not replace the typed text.
    if (!isEditing) setTextValue(value);
  }

  // 0 leaves room for the menu button, and 1 gives the bar the full width.
  const edit = useConstant(() => createEditAnimate(browserMode, value || null));
  const isWide = isEditing || !browserMode;
  useEffect(() => {
    // The native driver can't animate layout properties such as `marginRight`, so it must stay
    // off.
    Animated.timing(edit, { toValue: isWide ? 1 : 0, duration: motionTime(200), useNativeDriver: false }).start();
  }, [isWide]);

  const beginFetch = useConstant(latest);
  async function updateSuggestions() {
    // Must be called before the fetch. If another fetch begins meanwhile, `isLatest` tells this
    // one to drop its result, so a slow early answer can't replace a newer one.
    const isLatest = beginFetch();
    const found = await fetchSuggestions();
    if (isLatest()) setSuggestions(found);
  }
  /** Begins or ends editing. Fetches the suggestions each time, so that they are there when the user next types. */
  function changeEditing(isNow: boolean) {
    setEditing(isNow);
    void updateSuggestions();
  }
  // Lets the effect below run once on mounting, without naming the function as a dependency.
  const fetchFirst = useEffectEvent(updateSuggestions);
  // `void` keeps the promise from being returned, because React would take it for a cleanup
  // function.
  useEffect(() => void fetchFirst(), []);

  function startEditing() {
    changeEditing(true);
    // Remembers the text before the user changes it, so that `submit` can bring it back.
    setPrevValue(textValue);
    on.onInputFocus();
  }
  // Also called by `clear` with an empty text to end editing. If `urlOf` finds no URL, the field
  // returns to `prevValue` and the page stays as it is.
  function submit(typed: string) {
    changeEditing(false);
    // Needed because the field has `submitBehavior="submit"`, which keeps the focus after the
    // return key.
    Keyboard.dismiss();
    const url = urlOf(typed);
    setTextValue(url ?? prevValue);
    if (url) on.onIputSubmit(url);
    else on.onInputCancel();
  }
  /** Clears the field. If it is empty already, ends editing. */
  const clear = () => (textValue ? setTextValue('') : submit(''));

  // Halfway through the animation the margin is 20, half of `MENU_ROOM`.
  const marginRight = edit.interpolate({ inputRange: [0, 1], outputRange: [MENU_ROOM, 0] });
  // Only the start page in portrait lets its own background show through.
  const pageBackground = browserMode || !isPortrait ? header.background : 'transparent';
  return (
    <View style={[styles.strip, { backgroundColor: pageBackground }, !browserMode && styles.onStartPage]}>
      {!browserMode && (
        <Text size="small" align="center" numberOfLines={1} color="browser.header.explore" style={styles.explore}>
          {get('scene.placeholder')}
        </Text>
      )}
      <Animated.View style={[styles.bar, { marginRight }]}>
        <URLView url={textValue} onPress={startEditing} onReload={on.onReload} />
      </Animated.View>
      {browserMode && <PageMenu requestCount={requestCount} {...on} />}
      <SuggestionsModal
        visible={isEditing}
        text={textValue}
        onChangeText={setTextValue}
        onSubmit={submit}
        closeModal={clear}
        suggestions={suggestions}
        recents={recents}
      >
        <UrlField text={textValue} onChangeText={setTextValue} onSubmit={submit} onClear={clear} />
      </SuggestionsModal>
    </View>
  );
}
BrowserHeader.displayName = 'BrowserProvider-Header';

interface FieldProps {
  text: string;
  onChangeText: (text: string) => void;
  onSubmit: (text: string) => void;
  onClear: () => void;
}

/**
 * Keeps no text of its own. Each change goes up to `BrowserHeader` and comes back as `text`, so
 * the suggestions see the same text.
 */
function UrlField({ text, onChangeText, onSubmit, onClear }: FieldProps) {
  const { get } = useTerms();
  const { input, text: color } = useTheme().theme.browser;
  return (
    <View style={[styles.field, { backgroundColor: input.background, borderColor: input.borderColor }]}>
      <TextInput
        autoFocus
        selectTextOnFocus
        value={text}
        onChangeText={onChangeText}
        onSubmitEditing={() => onSubmit(text)}
        placeholder={get('header.input.placeholder')}
        placeholderTextColor={input.placeholderTextColor}
        inputMode="url"
        keyboardType="url"
        returnKeyType="go"
        autoCorrect={false}
        autoCapitalize="none"
        submitBehavior="submit"
        testID="browser-header-url-input-IsEditing"
        aria-label={get('header.input.placeholder')}
        style={[styles.typed, { color }]}
      />
      <IconButton
        name="close"
        size={18}
        padding={11}
        color="browser.input.iconColor"
        aria-label={get('buttons.clear')}
        onPress={onClear}
        testID="browser-header-clean-url-btn"
        style={styles.clear}
      />
    </View>
  );
}

type MenuProps = Pick<Props, 'requestCount' | 'onCopy' | 'onShare' | 'onRemove' | 'onClear' | 'onCallModal'>;

function PageMenu({ requestCount, onCopy, onShare, onRemove, onClear, onCallModal }: MenuProps) {
  const { get } = useTerms();
  // Shown as the checkbox of the last menu entry. It starts unticked whenever the menu is mounted,
  // which happens on each change from the start page to a page.
  const [aware, setAware] = useState(false);
  const toggleAwake = () => {
    setAware(!aware);
    // `aware` still has its value from before the press, because `setAware` takes effect only in
    // the next render. True therefore means that it has to be switched off.
    if (aware) RNCorvaneBrowser.deactivate();
    else RNCorvaneBrowser.activate();
  };
  // The title serves twice, as the label of the entry and as the heading data given to
  // `onCallModal`.
  const list = (type: keyof typeof CARD_TYPES, title: string, testID: string): MenuEntry => ({
    title,
    onPress: () => onCallModal(type, { title }),
    testID,
  });
  return (
    <View style={styles.menu}>
      <ContextMenu
        label={get('buttons.more')}
        closeOn={requestCount}
        testID="browser-header-more-icon"
        containerWidth={MENU_WIDTH}
        btnSize={MENU_ROOM}
        optionTypes={{ top: 'row' }}
        options={{
          top: [
            { icon: 'copy', name: get('buttons.copy'), onPress: onCopy, testID: 'browser-header-copy-icon' },
            { icon: 'share', name: get('buttons.share'), onPress: onShare, testID: 'browser-header-share-icon' },
            { icon: 'close', name: get('buttons.close'), onPress: onRemove, testID: 'browser-header-close-icon' },
          ],
          group1: [
            list(CARD_TYPES.history, get('header.menu.history', 'History'), 'browser-header-history-btn'),
            list(CARD_TYPES.bookmark, get('header.menu.bookmark', 'Favorites'), 'browser-header-bookmark-btn'),
          ],
          group2: [
            { title: get('header.menu.clear'), onPress: onClear, testID: 'browser-header-clear-btn' },
            {
              title: get('header.menu.awake'),
              leftIcon: aware ? 'checkbox-outline' : 'square-outline',
              onPress: toggleAwake,
              testID: 'browser-header-awake-btn',
            },
          ],
        }}
      >
        <View style={styles.more}>
          <CVIcon name="more" size={22} color="browser.header.more" />
        </View>
      </ContextMenu>
    </View>
  );
}

/**
 * Some numbers depend on each other. The clear button is 18 + 2 × 11 = 40 wide, which is the right
 * padding of `typed`, so text doesn't run under it. Its `top` of 3 centres it in the 46 that the
 * borders leave of the field's height. `explore` has a `bottom` of 55, which puts the heading
 * above the strip of 50.
 */
const styles = StyleSheet.create({
  strip: { height: HEADER_HEIGHT, paddingHorizontal: 8, justifyContent: 'center' },
  onStartPage: { paddingHorizontal: 16 },
  explore: { position: 'absolute', left: 0, right: 0, bottom: 55 },
  bar: { height: '100%', flexDirection: 'row', alignItems: 'center' },
  menu: { position: 'absolute', right: 4, top: 5 },
  more: { width: MENU_ROOM, height: MENU_ROOM, alignItems: 'center', justifyContent: 'center' },
  field: { height: 48, flexDirection: 'row', borderWidth: 1, borderRadius: 12, overflow: 'hidden' },
  typed: {
    flex: 1,
    minWidth: 0,
    paddingLeft: 16,
    paddingRight: 40,
    fontFamily: 'Rubik-Regular',
    fontSize: 14,
  },
  clear: { position: 'absolute', right: 0, top: 3 },
});
