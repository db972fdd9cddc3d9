/** The kit that screens and widgets are drawn with: `import { Row, Text } from '@ui/kit'`. */
export * from './boxes';
export { background, borderColor, gradientColors, iconColor, textColor } from './colors';
export * from './texts';
