/**
 * Would report the screens that the user opens, but sends nothing. Firebase's phone clients need files of the maker's
 * Firebase project in the build, and its web client runs code that it loads from outside.
 */
export function trackScreen(_name: string, _screenClass: string) {}
