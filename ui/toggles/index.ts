export { LabeledToggle } from './LabeledToggle';
export { Toggle } from './Toggle';
