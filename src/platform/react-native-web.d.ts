/** The toolkit in a browser can draw any element of a page with the toolkit's styles. */
declare module 'react-native-web' {
  export function unstable_createElement(tag: string, props: object): import('react').ReactElement;
}
