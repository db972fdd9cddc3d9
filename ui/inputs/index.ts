export { DescriptionInput } from './DescriptionInput';
export { InputWrapper, Label, LabeledTextInput, LabelWrapper, TextInput, Wrapper } from './LabeledTextInput';
export { LeanInput } from './LeanInput';
export { formatText, formatValue } from './numberText';
