export { CenteredTitleHeader } from './CenteredTitleHeader';
export { ContactItem } from './ContactItem';
export { CustomTabs } from './CustomTabs';
export { DetailsTokenSection } from './DetailsTokenSection';
export { Badge, ErrorText, RetryErrorBox } from './errors';
export { type CustomFeeInputs, DetailsCustomFeeItems, DetailsCustomFeeValue } from './feeItems';
export { ItemWrapper } from './ItemWrapper';
export { TotalAmount } from './TotalAmount';
export { WholeAddress } from './WholeAddress';
