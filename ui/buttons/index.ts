export { GradientButton } from './GradientButton';
export { LegacyGradientButton } from './LegacyGradientButton';
export { OptionButton } from './OptionButton';
export { SecondaryButton } from './SecondaryButton';
