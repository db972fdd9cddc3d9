/**
 * Variant of `LabeledTextInput`: the caller can set the colour behind the label, and the test id belongs to the text
 * field itself.
 */
import type { ComponentProps } from 'react';
import type { Color } from '../theme';
import { InputWrapper, Label, type LabeledTextInput, LabelWrapper, TextInput, Wrapper } from './LabeledTextInput';
import { formatText, formatValue } from './numberText';

interface Props extends ComponentProps<typeof LabeledTextInput> {
  /** Colour behind the label, which covers a part of the border. */
  labelWrapperColor?: Color;
}

export const LeanInput = ({
  label,
  labelWrapperColor = 'common.background',
  leftContent,
  rightContent,
  value,
  onChangeText,
  numbersOnly = false,
  type,
  precision = 6,
  noBorder,
  editable = true,
  innerRef,
  testID,
  ...field
}: Props) => {
  const shown = formatValue(value, numbersOnly, type, precision)?.toString();
  return (
    <Wrapper>
      {label ? (
        <LabelWrapper background={labelWrapperColor}>
          <Label>{label}</Label>
        </LabelWrapper>
      ) : null}
      <InputWrapper borderColor="common.borderColor" noBorder={noBorder}>
        {leftContent?.()}
        <TextInput
          keyboardAppearance="dark"
          autoCapitalize="none"
          returnKeyType="send"
          {...field}
          ref={innerRef}
          editable={editable}
          color={editable ? 'common.text' : 'common.quietText'}
          value={shown}
          onChangeText={onChangeText && ((text) => formatText(text, numbersOnly, onChangeText, type, precision, shown))}
          autoCorrect={false}
          underlineColorAndroid="transparent"
          testID={testID}
          aria-label={label || field.placeholder}
        />
        {rightContent?.()}
      </InputWrapper>
    </Wrapper>
  );
};
