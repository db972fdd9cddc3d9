import { Spacing, type SpacingStep } from '../tokens';

/** Layout units as a number, or a text such as "1px" or "34%". */
export type Length = number | `${number}px` | `${number}%`;

/** Converts "1px" to the number 1, because React Native accepts percentages but no "px". */
export const toLength = (value: Length) =>
  typeof value === 'string' && value.endsWith('px') ? Number.parseFloat(value) : (value as number | `${number}%`);

export const step = (name: SpacingStep) => Spacing[name];
