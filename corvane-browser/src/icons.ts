/** The wallet's icon font: both draw a glyph name the same way. */
export { CVIcon, CVIcon as default, type IconName } from '@ui/icons/CVIcon';
