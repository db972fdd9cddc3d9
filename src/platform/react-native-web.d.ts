/**
 * Declares the function with which React Native Web creates any HTML element. The element accepts React Native styles.
 */
declare module 'react-native-web' {
  export function unstable_createElement(tag: string, props: object): import('react').ReactElement;
}
