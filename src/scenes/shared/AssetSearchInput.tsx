/*
 * Draws a search field whose text is held by the parent: pressing the clear button only calls
 * `onClear`, so the parent must empty `value` itself.
 */
import { LabeledTextInput } from '@ui/inputs';
import { CVIcon, Touchable } from '@ui/kit';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n/translator';

interface Props {
  placeholder: string;
  value: string;
  onChangeText: (text: string) => void;
  onClear: () => void;
}

/** Search field. Shows a magnifying glass while empty, and a button that clears the text otherwise. */
export const AssetSearchInput = ({ onClear, ...input }: Props) => (
  <LabeledTextInput
    testID="inputSearch"
    returnKeyType="search"
    rightContent={() =>
      input.value ? (
        <Touchable aria-label={t('settings.cancel')} hitSlop={6} onPress={onClear} style={styles.clear}>
          <CVIcon name="close" size={20} color="home.body.inputIcon" />
        </Touchable>
      ) : (
        <CVIcon name="search" size={20} color="home.body.inputIcon" />
      )
    }
    {...input}
  />
);

/**
 * With a `hitSlop` of 6 on each side, the button reacts to touches in a square of 44 pixels.
 */
const styles = StyleSheet.create({
  clear: { width: 32, height: 32, alignItems: 'center', justifyContent: 'center' },
});
