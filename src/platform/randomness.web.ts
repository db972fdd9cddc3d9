/** Does nothing, because browsers have `crypto.getRandomValues`. */
export function installRandomness() {}
