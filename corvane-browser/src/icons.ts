/** The wallet's icon font: both draw a glyph name the same way. @public */
export { CVIcon, CVIcon as default } from '@ui/icons/CVIcon';
