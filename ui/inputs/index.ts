export { DescriptionInput } from './DescriptionInput';
export { InputWrapper, Label, LabeledTextInput, LabelWrapper, TextInput, Wrapper } from './LabeledTextInput';
export { formatText, formatValue } from './numberText';
