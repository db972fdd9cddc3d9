/** The text field of the wallet's forms, with a border and a label on it. */
import type { ComponentProps, ComponentPropsWithRef, ReactNode, Ref } from 'react';
import { TextInput as ToolkitInput, Text as ToolkitText, View } from 'react-native';
import { background, borderColor, textColor } from '../kit';
import { type Layer, styled } from '../kit/styled';
import { useActiveBorder } from '../kit/useActiveBorder';
import { type Theme, useTheme } from '../theme';
import { formatText, formatValue, type NumberType } from './numberText';

const FACES = {
  light: 'Rubik-Light',
  regular: 'Rubik-Regular',
  medium: 'Rubik-Medium',
  bold: 'Rubik-Bold',
  black: 'Rubik-Black',
};
const face = {
  defaults: { font: 'medium' },
  rules: { font: (name: keyof typeof FACES) => ({ fontFamily: FACES[name] }) },
} satisfies Layer;

export const Wrapper = styled(View, borderColor, {
  fixed: { width: '100%', position: 'relative', paddingVertical: 6 },
});

export const InputWrapper = styled(View, borderColor, {
  fixed: {
    paddingHorizontal: 8,
    paddingVertical: 4,
    borderRadius: 8,
    flexDirection: 'row',
    alignItems: 'center',
    borderWidth: 1,
    minHeight: 30,
  },
  rules: { noBorder: (_: true) => ({ borderWidth: 0 }) },
});

export const LabelWrapper = styled(View, background, {
  fixed: { position: 'absolute', top: -1, left: 5, zIndex: 999, paddingVertical: 2, paddingHorizontal: 4 },
});

export const Label = styled(ToolkitText, background, face, {
  fixed: (theme: Theme) => ({
    fontSize: 10,
    lineHeight: 11,
    letterSpacing: 0.55,
    color: theme.common.quietText,
  }),
});

const Field = (props: ComponentPropsWithRef<typeof ToolkitInput>) => (
  <ToolkitInput placeholderTextColor={useTheme().common.quietText} {...props} />
);
export const TextInput = styled(Field, textColor, face, {
  fixed: { flex: 1, minWidth: 0, height: 45, padding: 8, fontSize: 12, lineHeight: 18 },
  rules: { align: (textAlign: 'left' | 'center' | 'right') => ({ textAlign }) },
});

type FieldProps = ComponentProps<typeof TextInput>;

interface Props extends Omit<FieldProps, 'value' | 'onChangeText' | 'ref' | 'testID'> {
  /** Label, shown on the upper border. */
  label?: string;
  /** `leftContent` and `rightContent` are drawn inside the border, before and after the text. */
  leftContent?: () => ReactNode;
  rightContent?: () => ReactNode;
  value?: string | number;
  onChangeText?: (text: string) => void;
  /** Accepts numbers only. The field shows thousands separators, but `onChangeText` gets the number without them. */
  numbersOnly?: boolean;
  /** "int" accepts whole numbers only. */
  type?: NumberType;
  /** Maximum number of decimals. Further decimals are cut off. */
  precision?: number;
  noBorder?: boolean;
  innerRef?: Ref<ToolkitInput>;
  /** Test id of the box around the field. The text field itself always has the test id "text-input". */
  testID?: string;
}

export function LabeledTextInput({
  label,
  leftContent,
  rightContent,
  value,
  onChangeText,
  numbersOnly = false,
  type,
  precision = 6,
  noBorder,
  innerRef,
  testID,
  ...field
}: Props) {
  const { border, handlers } = useActiveBorder(field);
  const shown = formatValue(value, numbersOnly, type, precision)?.toString();
  return (
    <Wrapper testID={testID}>
      {label ? (
        <LabelWrapper background="common.background">
          <Label>{label}</Label>
        </LabelWrapper>
      ) : null}
      <InputWrapper borderColor="common.borderColor" noBorder={noBorder} style={border}>
        {leftContent?.()}
        <TextInput
          editable
          keyboardAppearance="dark"
          autoCapitalize="none"
          returnKeyType="send"
          {...field}
          {...handlers}
          ref={innerRef}
          value={shown}
          onChangeText={onChangeText && ((text) => formatText(text, numbersOnly, onChangeText, type, precision, shown))}
          autoCorrect={false}
          underlineColorAndroid="transparent"
          testID="text-input"
          aria-label={label || field.placeholder}
        />
        {rightContent?.()}
      </InputWrapper>
    </Wrapper>
  );
}
