import { StyleSheet, TextInput } from 'react-native';
import { Text, View } from '../kit';
import { useActiveBorder } from '../kit/useActiveBorder';
import { useTheme } from '../theme';

interface Props {
  label?: string;
  placeholder: string;
  value?: string;
  onChangeText?: (text: string) => void;
  height?: number;
  maxLength?: number;
}

/** A text field with several lines. */
export function DescriptionInput({ label, placeholder, value, onChangeText, height = 120, maxLength = 500 }: Props) {
  const { inputText, inputPlaceholder } = useTheme().receive.description;
  const { border, handlers } = useActiveBorder();
  return (
    <View
      height={height}
      justify="flex-start"
      align="flex-start"
      paddingX="medium"
      paddingY="tiny"
      background="transparent"
      borderWidth={1}
      borderRadius={8}
      borderColor="receive.description.inputBorder"
      style={border}
    >
      <Text size="mediumTiny" lineHeight={16} letterSpacing={0.02} color="receive.description.inputLabel">
        {label}
      </Text>
      <TextInput
        {...handlers}
        style={[styles.field, { height, color: inputText }]}
        placeholder={placeholder}
        placeholderTextColor={inputPlaceholder}
        value={value}
        onChangeText={onChangeText}
        maxLength={maxLength}
        multiline
        numberOfLines={4}
        autoCorrect={false}
        autoCapitalize="none"
        keyboardAppearance="dark"
        underlineColorAndroid="transparent"
        aria-label={label || placeholder}
        blurOnSubmit
        onSubmitEditing={keepLine}
      />
    </View>
  );
}

/**
 * Set as `onSubmitEditing` although there is nothing to do. Without a handler, when the wallet runs in a web browser,
 * Enter would insert a line break before the field loses the focus.
 */
const keepLine = () => {};

const styles = StyleSheet.create({
  field: {
    flexGrow: 1,
    flexShrink: 1,
    width: '100%',
    padding: 0,
    fontFamily: 'Rubik-Regular',
    fontSize: 14,
    textAlignVertical: 'top',
  },
});
