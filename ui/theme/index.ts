export { Colors, Family, type GradientColors, type LiteralColor } from '@/config/colors';
export * from './ThemeProvider';
export * from './theme';
