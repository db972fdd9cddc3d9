/**
 * Where the names of the screens go that the user looks at: nowhere. Firebase's clients for phones need files of the
 * maker's Firebase project in the build, its client for pages runs code that it loads from outside.
 */
export function trackScreen(_name: string, _screenClass: string) {}
