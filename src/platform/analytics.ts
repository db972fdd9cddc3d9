/**
 * Called for each screen that the user opens, but does nothing. Reporting the screens to Firebase isn't possible: its
 * client for phones needs configuration files of a Firebase project in the build, and its web client would run code
 * loaded from another server.
 */
export function trackScreen(_name: string, _screenClass: string) {}
