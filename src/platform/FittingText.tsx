/** The toolkit's text. With `adjustsFontSizeToFit` a line that is too long takes a smaller font. */
import type { ComponentType } from 'react';
import { Text, type TextProps } from 'react-native';

export const FittingText: ComponentType<TextProps> = Text;
