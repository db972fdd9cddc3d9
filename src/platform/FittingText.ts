/** The toolkit's text. With `adjustsFontSizeToFit` a line that is too long takes a smaller font. */
export { Text as FittingText } from 'react-native';
