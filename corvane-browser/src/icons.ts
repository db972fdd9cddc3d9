/** The wallet's icon font. Both exports are the same component. @public */
export { CVIcon, CVIcon as default } from '@ui/icons/CVIcon';
