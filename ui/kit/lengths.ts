import { Spacing, type SpacingStep } from '../tokens';

/** Layout units, or a text as in "1px" and "34%". */
export type Length = number | `${number}px` | `${number}%`;

/** The toolkit knows percentages, but no "px". */
export const toLength = (value: Length) =>
  typeof value === 'string' && value.endsWith('px') ? Number.parseFloat(value) : (value as number | `${number}%`);

export const step = (name: SpacingStep) => Spacing[name];
