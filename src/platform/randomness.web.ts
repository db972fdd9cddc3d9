/** Does nothing, because browsers already have `crypto.getRandomValues`. */
export function installRandomness() {}
