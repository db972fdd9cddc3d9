/** One line of text whose font shrinks until the line fits. */
import { Text, type TextProps } from 'react-native';

export const FittedText = (props: TextProps) => (
  <Text numberOfLines={1} adjustsFontSizeToFit minimumFontScale={0.1} {...props} />
);
