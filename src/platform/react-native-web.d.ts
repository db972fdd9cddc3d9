/** Creates any HTML element with the styles of React Native. */
declare module 'react-native-web' {
  export function unstable_createElement(tag: string, props: object): import('react').ReactElement;
}
