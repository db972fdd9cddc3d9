/** Inputs, their captions and errors, and the cells of a number pad. */
import type { ComponentProps } from 'react';
import { KeyboardAvoidingView, TextInput, Text as ToolkitText, View as ToolkitView } from 'react-native';
import { deviceOS } from '@/platform/device';
import { showActionSheet } from '@/platform/dialogs';
import { FittingText } from '@/platform/FittingText';
import { type LiteralColor, type Theme, useTheme } from '../theme';
import { Colors, FontSize, type FontSizeStep, Spacing } from '../tokens';
import { box, row } from './boxes';
import { step } from './lengths';
import { inputBorder, Touchable } from './pressables';
import { type Layer, styled } from './styled';
import { RUBIK } from './texts';
import { useActiveBorder } from './useActiveBorder';

/** Style of the text that users type: white in the dark theme, dark in the light one. */
const typedText = (theme: Theme) => ({ fontFamily: RUBIK.regular, color: theme.common.text });

/**
 * The order of the spreads matters. `placeholderTextColor` comes before `props`, so a caller can
 * replace it, while `handlers` comes after and replaces handlers of the same name. `border` comes
 * last in the style so that it wins over the element's own border.
 */
function Field({ style, ...props }: ComponentProps<typeof TextInput>) {
  const { border, handlers } = useActiveBorder(props);
  const { quietText } = useTheme().common;
  return <TextInput placeholderTextColor={quietText} {...props} {...handlers} style={[style, border]} />;
}

/**
 * `borderWidth` has to follow `...inputBorder`, which would otherwise reset it from 0.5 to 1.
 */
export const FormInput = styled(Field, {
  fixed: (theme: Theme) => ({
    ...typedText(theme),
    fontSize: FontSize.small,
    ...inputBorder,
    borderWidth: 0.5,
    // Android adds a padding of its own to inputs, even if the caller asks for 0.
    padding: 0,
  }),
  rules: {
    height: (height: number) => ({ height }),
    // A caller's 0 adds no style here, which is why the padding of 0 is declared in `fixed`.
    padding: (padding: number) => ({ padding }),
    marginBottom: (marginBottom: number) => ({ marginBottom }),
    marginTop: (marginTop: number) => ({ marginTop }),
  },
  defaults: { padding: Spacing.small, marginBottom: Spacing.medium, marginTop: Spacing.small },
});

export const RevisedFormInput = styled(Field, {
  fixed: (theme: Theme) => ({ position: 'relative', height: 70, ...typedText(theme), flex: 1 }),
  rules: {
    // Aligns the typed text, unlike `align` of the boxes, which places children.
    align: (textAlign: 'left' | 'center' | 'right') => ({ textAlign }),
    // The name of a font size step, not of a spacing step, although both scales have names such as
    // "small".
    size: (name: FontSizeStep) => ({ fontSize: FontSize[name] }),
    letterSpacing: (letterSpacing: number) => ({ letterSpacing }),
  },
  defaults: { size: 'average', align: 'left' },
});

/**
 * `KeyboardAvoidingView` makes room when the keyboard opens. `background` needs a literal colour
 * here, not a palette path.
 */
export const FormGroup = styled(KeyboardAvoidingView, {
  fixed: { padding: step('big') },
  rules: { background: (backgroundColor: LiteralColor) => ({ backgroundColor }) },
});

export const InputContainer = styled(ToolkitView, {
  fixed: { height: 90, justifyContent: 'center', position: 'relative' },
});

/**
 * Lays its children out in a row, through the `row` layer, inside one common border. That border
 * keeps the width of 1 from `inputBorder`.
 */
export const InputBorderContainer = styled(ToolkitView, box, row, {
  fixed: { ...inputBorder, position: 'relative', alignItems: 'center', height: 70, padding: 10 },
});

/**
 * Values are compared with `===`, so if they are objects, `selectedValue` must be the same object
 * as in `items`, not an equal copy.
 */
interface PickerProps<Value> {
  items: { label: string; value: Value }[];
  selectedValue: Value;
  onValueChange: (value: Value) => void;
  testID?: string;
}

/** Shows the chosen item. A press opens a list to choose another. */
export function PickerInput<Value>({ items, selectedValue, onValueChange, testID }: PickerProps<Value>) {
  // If no value matches, this is -1: the frame then shows no label, and each item that is picked
  // counts as a change.
  const selected = items.findIndex(({ value }) => value === selectedValue);
  const choose = async () => {
    // The current item doubles as the cancel entry, so an answer equal to `selected` changes
    // nothing. With three items and the second chosen, `selected` is 1: an answer of 2 reports the
    // third value, and an answer of 1 reports none. An index outside the list finds no item and is
    // ignored too.
    const index = await showActionSheet({ options: items.map(({ label }) => label), cancelIndex: selected });
    const item = items[index];
    if (item && index !== selected) onValueChange(item.value);
  };
  return (
    <PickerFrame testID={testID} onPress={choose}>
      <PickerText>{items[selected]?.label}</PickerText>
    </PickerFrame>
  );
}

/**
 * Declared below `PickerInput`, which works because the constant is read only when the component
 * renders, after the module has loaded. On iOS the spread receives `false` and adds nothing, so
 * the frame has no border, fixed width or side padding there.
 */
const PickerFrame = styled(Touchable, {
  fixed: {
    height: 50,
    justifyContent: 'center',
    ...(deviceOS !== 'ios' && { ...inputBorder, borderWidth: 0.5, width: 150, paddingHorizontal: step('small') }),
  },
});
const PickerText = styled(ToolkitText, { fixed: typedText });

/**
 * Sits over the top edge of its parent, 5 units above it. The page's background colour hides the
 * stretch of border behind the caption, and `zIndex` keeps it above its siblings.
 */
export const FormLabel = styled(ToolkitText, {
  fixed: ({ common }: Theme) => ({
    fontFamily: RUBIK.bold,
    position: 'absolute',
    left: 5,
    top: -5,
    padding: 5,
    backgroundColor: common.background,
    color: common.quietText,
    zIndex: 1,
  }),
});

/**
 * Shared by `ErrorText` and `Warning`. It is a function of the theme because the error colour
 * differs between themes.
 */
const errorText = {
  fixed: ({ common }: Theme) => ({
    fontFamily: RUBIK.regular,
    fontSize: FontSize.small,
    color: common.errorText,
    textAlign: 'center',
    marginVertical: 5,
  }),
} satisfies Layer;
export const ErrorText = styled(FittingText, errorText);
/**
 * The second layer must come after `errorText`: it replaces only the colour, and a later
 * declaration wins.
 */
export const Warning = styled(ToolkitText, errorText, {
  fixed: ({ common }: Theme) => ({ color: common.warningText }),
});
export const InputError = styled(FittingText, {
  fixed: ({ common }: Theme) => ({ fontFamily: RUBIK.regular, fontSize: FontSize.xsmall, color: common.errorText }),
  rules: { marginBottom: (marginBottom: number) => ({ marginBottom }) },
  defaults: { marginBottom: Spacing.small },
});

/**
 * Keys flow from left to right and wrap, so the rows result from the `flexBasis` of the key
 * wrappers. Changing one means checking the other.
 */
export const NumPadWrapper = styled(ToolkitView, {
  fixed: { flexDirection: 'row', flexWrap: 'wrap', margin: step('xsmall') },
});

export const NumKeyWrapper = styled(ToolkitView, {
  fixed: { flexGrow: 1, padding: step('xsmall'), alignItems: 'stretch', justifyContent: 'center' },
  rules: {
    // A value of 33 gives "33%". Three such keys take up 99% of a row, and `flexGrow` shares out
    // the rest, so the row is filled to the edge.
    flexBasis: (percent: number) => ({ flexBasis: `${percent}%` }),
    // Covers two columns of 33%. With `flexGrow: 2` it also receives two thirds of the remaining
    // 1%, so it lines up with two single keys in the rows above.
    double: (_: true) => ({ flexBasis: '66%', flexGrow: 2 }),
    // Only dims the cell. The key inside is a separate `Touchable` and has to be disabled itself.
    disabled: (_: true) => ({ opacity: 0.2 }),
  },
});

export const numKey = {
  rules: { double: (_: true) => ({ flexDirection: 'row', justifyContent: 'center' }) },
  fixed: { alignItems: 'center', padding: step('small'), borderRadius: 4, borderWidth: 0.5 },
} satisfies Layer;
/**
 * Border and background have the same colour, so the border does not show but still takes up its
 * 0.5 units.
 */
export const NumKey = styled(Touchable, numKey, {
  fixed: { backgroundColor: Colors.lightestBackground, borderColor: Colors.lightestBackground },
});
