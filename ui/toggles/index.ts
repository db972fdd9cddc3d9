export { LabeledToggle, LegacyLabeledToggle } from './LabeledToggle';
export { Toggle } from './Toggle';
